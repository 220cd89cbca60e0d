/*
 * Holds the state of online payment and derives the texts for it. `restore` fills it from the
 * device and `load` from the server, both through `take`, so the getters see one set of fields
 * whichever came first. `load` first asks which service applies, then for the state, and then,
 * unless an account with CITIC is open, for the status of the application. Each wait may outlast
 * the session, which is why it is compared again afterwards.
 */
import { makeAutoObservable } from 'mobx';
import { AppStorage } from '../AppStorage';
import { CommonSvc, type OnlinePayState } from '../CommonSvc';
import { EventBus } from '../events/EventBus';
import { EventTypes } from '../events/EventTypes';
import { captureSession } from '../loading/captureSession';
import { sessionKey } from '../loading/lazyLoadRequest';
import { loadForSession } from '../loading/loadForSession';
import { ParameterSvc } from '../parameters/ParameterSvc';
import { keep } from '../saving/keep';
import { stores } from '../stores';
import { t } from '../texts/i18n';
import { captioned } from '../texts/punctuation';
import { EPayApplyStatus, EPayBankType } from './ePayStates';

type KnownState = OnlinePayState & { isNewService: boolean };

const NEW_SERVICE = 'enable_new_pay_service_v2';
const { WRITING, APPLYING, FAIL } = EPayApplyStatus;

const storageKey = () => sessionKey('OnlinePay', stores.userStore.user);

/** Whether the shop's customers can pay online, and how far it has come with its application. */
export class OnlinePay {
  /** Nothing while that isn't known. */
  isOpen?: boolean = undefined;
  bankType = '';
  /** One of `EPayApplyStatus`, once an application was begun. */
  applyStatus?: number = undefined;
  isNewService = false;
  isShowWallet = false;

  constructor() {
    makeAutoObservable(this);
  }

  /** What is left to do, if an application was begun. */
  get prompt() {
    // Whoever has closed it himself isn't asked to open it.
    if (this.isOpen || stores.commonStore.scanPayClosed) return undefined;
    const titles: Record<number, string> = {
      [WRITING]: t('onlinePayNotSubmitted'),
      [FAIL]: t('onlinePayRefused'),
    };
    // Without a status the lookup uses 0, which has no title because the states start at 1. Status
    // 2, under review, has none either, so neither prompts.
    const title = titles[this.applyStatus ?? 0];
    return title ? { title, action: t('goToComplete') } : undefined;
  }

  /** How far an application that was begun has come, and what leads there. */
  get progress() {
    if (this.isOpen || this.applyStatus !== APPLYING) return this.prompt;
    return { title: captioned(t('scanPayTitle'), this.description), action: t('lookOver') };
  }

  get description() {
    // The order decides: a boss with several merchants gets their entry whatever the status, and
    // an open account outranks an old refusal. Open with status 3 reads as `checkPass`, not
    // `checkFail`.
    if (stores.userStore.isBoss() && stores.commonStore.systemParam.use_multi_merchant === '1') {
      return t('merchantManage');
    }
    if (this.isOpen) return t('checkPass');
    if (this.applyStatus === APPLYING) return t('checking');
    if (this.applyStatus === FAIL) return t('checkFail');
    return t('OpenCollectionAccount');
  }

  async load() {
    const isSameSession = captureSession();
    // Taken before the first wait, so that the answer is kept under the user who asked for it.
    const key = storageKey();
    const { code, data: service } = await ParameterSvc.ofTenant({
      ownerId: stores.userStore.user?.tenantId ?? '',
      codes: NEW_SERVICE,
    });
    if (code !== 0 || !service || !isSameSession()) return;
    const response = await loadForSession(CommonSvc.onlinePay(), (answer) => {
      if (answer.code !== 0 || !answer.data) return;
      const state = { ...answer.data, isNewService: service[NEW_SERVICE] === '1' };
      this.take(state);
      keep(key, state);
    });
    const { val, type } = response.data ?? {};
    kzlog(`在线支付开通状态：${Boolean(val)}，银行：${type}`);
    if (!response.data || !isSameSession()) return response;
    if (val) EventBus.emit(EventTypes.ONLINE_PAY_OPEN);
    // The status asked for here replaces the `flag` that `take` has just set; if that request
    // answers with another code than 0, the flag stays.
    if (!val || type !== EPayBankType.CITIC) await this.loadApplyStatus();
    return response;
  }

  /** As it was known last, until the server says more. */
  async restore() {
    const known = AppStorage.load<KnownState>({ key: storageKey() }).catch(() => undefined);
    await loadForSession(known, (state) => {
      // If `load` was faster, `isOpen` is already set, and the older kept state must not overwrite
      // it.
      if (state && this.isOpen === undefined) this.take(state);
    });
  }

  private loadApplyStatus() {
    return loadForSession(CommonSvc.merchant(), ({ code, data }) => {
      if (code === 0) this.applyStatus = data?.flag;
    });
  }

  private take({ val, type, flag, enableWalletFunc, isNewService }: KnownState) {
    this.isNewService = isNewService;
    this.isOpen = val;
    this.bankType = type;
    this.isShowWallet = isNewService && Boolean(enableWalletFunc);
    this.applyStatus = flag;
  }
}
