import { makeAutoObservable, observable, observableRef, runInAction } from 'mobx';
import { AppAlert } from '../components/popup/AppAlert';
import { AppStorage } from '../core/AppStorage';
import { captureSession } from '../core/captureSession';
import { t } from '../core/i18n';
import { stores } from '../core/stores';
import type { KZError } from '../net/KZError';
import { type Account, accountApi } from './accountApi';
import { getAccountType, isOnlinePayAccount } from './accountType';

declare module '../core/stores' {
  interface Stores {
    accountsStore: AccountsStore;
  }
}

type AccountsByPosition = Record<number, Account>;

/** The money accounts of the current shop, which every bill that takes or pays money names. */
export class AccountsStore {
  isLoading = false;
  refreshing = false;
  /** Stopped accounts are listed too. */
  flag = false;
  listMap = observable.map<number, Account>({}, { deep: false });
  /** By position; unset until a list was loaded. */
  listData?: AccountsByPosition = undefined;
  /** The ids in the order that `saveAccountsOrder` sends. */
  finalSortList: number[] = [];
  selectedAccount?: Account = undefined;
  selectedID?: number = undefined;

  private newestLoad = 0;

  constructor() {
    makeAutoObservable<AccountsStore, 'newestLoad'>(
      this,
      {
        listData: observableRef,
        selectedAccount: observableRef,
        newestLoad: false,
        getAccountInfo: false,
        getAccountType: false,
        isOnlinePayAccount: false,
      },
      { autoBind: true },
    );
  }

  get onlinePayAccount(): Account | null {
    return this.filterAccounts.findLast((account) => isOnlinePayAccount(account.acctType)) ?? null;
  }

  /** The accounts without the online-pay account, under their positions in the whole list. */
  get tallyListData(): AccountsByPosition {
    return Object.fromEntries(
      Object.entries(this.listData ?? {}).filter(
        ([, account]) => !isOnlinePayAccount(account.acctType),
      ),
    );
  }

  get tallyOrders(): string[] {
    return Object.keys(this.tallyListData);
  }

  get filterAccounts(): Account[] {
    return Object.values(this.listData ?? {});
  }

  get availableAccounts(): Account[] {
    return this.filterAccounts.filter((account) => account.flag === 1);
  }

  getAccountType = getAccountType;

  isOnlinePayAccount = isOnlinePayAccount;

  getAccountInfo(accountId: number | string) {
    return this.listMap.get(Number(accountId));
  }

  /** Settles when the list is there or its failure was shown. */
  async loadAccountsList(callback?: (accounts: Map<number, Account>) => void) {
    this.newestLoad += 1;
    const load = this.newestLoad;
    const isSameSession = captureSession();
    const isCurrent = () => load === this.newestLoad && isSameSession();
    const { shopId } = stores.commonStore;
    this.isLoading = true;
    this.refreshing = true;
    try {
      const [response, isOnlinePayOpen] = await Promise.all([
        accountApi.getAccountsList({ shopId, ...(!this.flag && { flag: 1 }) }),
        this.checkOnlinePay(),
      ]);
      if (!isCurrent()) return;
      const rows: Account[] = response.data.rows ?? [];
      this.apply(
        rows.filter((account) => isOnlinePayOpen || !isOnlinePayAccount(account.acctType)),
      );
      AppStorage.save({ key: this.cacheKey, data: this.filterAccounts }).catch(() => undefined);
      callback?.(this.listMap);
    } catch (error) {
      if (!isCurrent()) return;
      const cached = this.listData ? undefined : await this.readCache();
      if (!isCurrent()) return;
      if (cached) this.apply(cached);
      else AppAlert.alert(t('hint'), (error as KZError).message);
    } finally {
      if (load === this.newestLoad) {
        runInAction(() => {
          this.isLoading = false;
          this.refreshing = false;
        });
      }
    }
  }

  /** Loads one account, stopped or not, to be shown; a screen that has gone away gets nothing. */
  async loadAccountDetail(accountId: number | string, isCurrent: () => boolean = () => true) {
    const isSameSession = captureSession();
    const isWanted = () => {
      try {
        return isCurrent() === true && isSameSession();
      } catch {
        return false;
      }
    };
    if (!isWanted()) return;
    try {
      const { data } = await accountApi.getAccountsList({
        shopId: stores.commonStore.shopId,
        jsonParam: { id: accountId },
      });
      const [account] = data.rows ?? [];
      if (!account || !isWanted()) return;
      runInAction(() => {
        this.selectedAccount = account;
      });
    } catch (error) {
      if (isWanted()) AppAlert.alert(t('hint'), (error as KZError).message);
    }
  }

  async saveAccountsOrder(onSuccess?: () => void, onFailure?: (error: KZError) => void) {
    try {
      await accountApi.updateAccountsOrder({
        wrapper: true,
        jsonParam: this.finalSortList.slice(),
      });
    } catch (error) {
      onFailure?.(error as KZError);
      return;
    }
    this.loadAccountsList();
    onSuccess?.();
  }

  /** The accounts in use; loads them first when none were loaded yet. */
  async getAvailableAccountsSync() {
    if (!this.listData) await this.loadAccountsList();
    return this.availableAccounts;
  }

  /** No account of the former shop may take money in the next one. */
  reset() {
    this.newestLoad += 1;
    this.isLoading = false;
    this.refreshing = false;
    this.flag = false;
    this.listMap.clear();
    this.listData = undefined;
    this.finalSortList = [];
    this.selectedAccount = undefined;
    this.selectedID = undefined;
  }

  private get cacheKey() {
    const { unitId, shopId, userId } = stores.commonStore;
    return `accounts-${unitId}-${shopId}-${userId}`;
  }

  private readCache(): Promise<Account[] | undefined> {
    return AppStorage.load({ key: this.cacheKey }).catch(() => undefined);
  }

  /** Whether online pay is open; without an answer, as it was known last. */
  private async checkOnlinePay(): Promise<boolean> {
    const { commonStore } = stores;
    try {
      return Boolean((await commonStore.checkOnlinePayOpenStatus())?.data?.val);
    } catch {
      return Boolean(commonStore.enableOnlinePayTypeStatus);
    }
  }

  private apply(accounts: Account[]) {
    this.listMap.replace(accounts.map((account) => [account.id, account]));
    this.listData = { ...accounts };
    this.finalSortList = accounts.map((account) => account.id);
  }
}
