/*
 * Keeps the list of industries and the one the shop works in, and carries out the first choice and
 * the later change. loadList finds the current one through the code in the user's extProps, so
 * selectedIndustry writes a new choice there as well. A change ends the session instead of
 * updating the store.
 */
import { makeAutoObservable, runInAction } from 'mobx';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { captureSession } from '../../core/loading/captureSession';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import type { KZError } from '../../net/KZError';
import { forgetSession, stopSessionServices } from '../logOut';
import { userLogout } from '../sessionSvc';
import { IndustrySvc } from './IndustrySvc';

/**
 * Adds the property to the Stores type only; the instance has to be put there elsewhere.
 */
declare module '../../core/stores' {
  interface Stores {
    industrySelectionStore: IndustrySelectionStore;
  }
}

export class IndustryItem {
  code = 0;
  name = '';
}

const CLOTHES = 1;

function showFailure(error: unknown) {
  Toast.dismiss();
  showError(error);
}

/** The industry that the unit works in. */
export class IndustrySelectionStore {
  selectedItem: IndustryItem | null = null;
  list: IndustryItem[] = [];
  private isLoading = false;

  constructor() {
    // isLoading stays unobserved because currentIndustry, a computed value, sets it through
    // loadList while it is evaluated, where MobX forbids changes to observables.
    makeAutoObservable<IndustrySelectionStore, 'isLoading'>(this, { isLoading: false });
  }

  /** Unknown at first: then asking starts the load. */
  get currentIndustry() {
    if (this.selectedItem) return this.selectedItem;
    if (!this.isLoading) this.loadList();
    // A placeholder with code 0, so isClothesIndustry is false until the load has filled
    // selectedItem.
    return new IndustryItem();
  }

  get isClothesIndustry() {
    return this.currentIndustry.code === CLOTHES;
  }

  async loadList(onLoaded?: () => void, onFailed?: (error: KZError) => void) {
    // Taken before the request, so that an answer arriving in another session is dropped and does
    // not fill its list.
    const isSameSession = captureSession();
    this.isLoading = true;
    try {
      const list = await IndustrySvc.list();
      onLoaded?.();
      if (!isSameSession()) return;
      runInAction(() => {
        this.list = list;
        const code = stores.userStore.user?.extProps?.commonIndustry;
        // Without a match the former selection stays.
        this.selectedItem = this.list.find((item) => item.code === code) ?? this.selectedItem;
      });
    } catch (error) {
      onFailed?.(error as KZError);
    } finally {
      this.isLoading = false;
    }
  }

  /** The first choice, without which no shop opens. */
  async selectedIndustry(option: IndustryItem, onDone?: () => void) {
    Toast.loading();
    try {
      await IndustrySvc.choose(option.code);
    } catch (error) {
      showFailure(error);
      return;
    }
    Toast.success(t('operateSuccess'));
    const { userStore, commonStore } = stores;
    runInAction(() => {
      this.selectedItem = option;
      commonStore.hasIndustry = true;
      const { user } = userStore;
      if (!user) return;
      // Copies extProps and replaces one field, so the other properties of the user are kept.
      const extProps = { ...user.extProps, commonIndustry: option.code };
      userStore.saveUser({ ...user, extProps });
    });
    onDone?.();
  }

  /** The server clears the unit for its new industry, and everybody logs in again. */
  async confirmChangedIndustry(verifyCode: string, option: IndustryItem, onDone?: () => void) {
    Toast.loading();
    try {
      await IndustrySvc.change(option.code, stores.userStore.user?.loginName ?? '', verifyCode);
    } catch (error) {
      showFailure(error);
      return;
    }
    Toast.success(t('waitOperateLoginAgain'));
    stopSessionServices();
    // Not awaited, and its failure is swallowed: the local session ends even if the server cannot
    // be reached.
    userLogout().catch(() => undefined);
    forgetSession();
    onDone?.();
  }

  endSession() {
    this.selectedItem = null;
    this.list = [];
  }
}
