import { Toast } from '../components/popup/Toast';
import { AppStorage } from '../core/AppStorage';
import { EventBus } from '../core/events/EventBus';
import { EventConst } from '../core/events/EventConst';
import { captureSession } from '../core/loading/captureSession';
import { loadInBackground } from '../core/loading/loadAgain';
import { AppMarketConfig } from '../core/market/AppMarketConfig';
import { loadFuncByCode, loadFunctions } from '../core/parameters/parameterLoaders';
import { stores } from '../core/stores';
import { AppLogger } from '../core/usage/AppLogger';
import { LogTypeEnum } from '../core/usage/LogTypeEnum';
import { DbSyncCore } from '../db/DbSyncCore';
import { DbSyncSvc } from '../db/DbSyncSvc';
import { DictType } from '../db/DictType';
import { isCancel } from '../net/isCancel';
import { asyncTaskNotifier } from './asyncTaskNotifier';
import { KZMessageType } from './KZMessageType';
import { loginInOtherDevice } from './loginInOtherDevice';
import { type PushMessage, pushMessageCenter } from './pushMessageCenter';

const PRICE_TYPES = `sc_dict_type_${DictType.priceType}`;

/** They decide whether the shops of a unit have the same customers and suppliers. */
const SHARING_CODES = [
  'client_search_diffby_shop',
  'sales_diff_client_byinvid',
  'supp_search_diffby_shop',
];

/** With the limits the rule changes too by which points pay, and that is no parameter. */
const POINTS_CODES = ['usescore', 'sale_bill_score_mode', 'sale_bill_score_config'];

const logFailure = (error: Error) => kzlog(`-->消息处理出错: ${error.message}`);

/** The other shops of the unit drop their copies at their next start. */
function renewParties() {
  const { unitId, shopId } = stores.commonStore;
  DbSyncCore.syncDataWithTypes(['sc_user_cust', 'sc_org_supp'], true).catch(logFailure);
  AppStorage.save({ key: `needClearCustAndSupp-${unitId}`, data: [shopId] }).catch(logFailure);
}

/** What else to read when a parameter, or what the server calls one, has changed. */
const LOADS: [codes: string[], load: () => Promise<unknown>][] = [
  [POINTS_CODES, () => stores.commonStore.loadScoreGenerateRules()],
  [['functions'], loadFunctions],
  [['currency'], () => stores.commonStore.loadPriceUnit()],
  [['enable_vip_card'], () => AppMarketConfig.loadVipCardSate()],
  [['accounts'], () => stores.accountsStore.refresh()],
];

function dealSysParamsUpdate(messages: PushMessage[]) {
  const codes = messages.map(({ msgBean }) => String(msgBean?.body?.code));
  const isAmong = (code: string) => codes.includes(code);
  for (const code of codes) loadInBackground(() => loadFuncByCode(code));
  for (const [named, load] of LOADS) if (named.some(isAmong)) loadInBackground(load);
  if (SHARING_CODES.some(isAmong)) renewParties();
}

async function uploadLogFile() {
  try {
    for (const key of await AppLogger.allFilesInfo()) {
      AppLogger.uploadLogFile(key).catch(() => undefined);
    }
  } catch (error) {
    AppLogger.log(LogTypeEnum.CrashLog, (error as Error).message);
  }
}

async function renewTable(type: string) {
  try {
    await DbSyncCore.syncDataWithType(type, true);
  } catch (error) {
    const { message } = error as Error;
    if (!isCancel(error)) Toast.show(message);
    kzlog(`-->消息同步出错: table: ${type} error: ${message}`);
  }
}

function dbUpdate(messages: PushMessage[]) {
  const changed = new Map<string, number>();
  for (const { body, msgBean } of messages) {
    const { val, clearFlag = 0 } = body ?? msgBean?.body ?? {};
    if (val && !changed.has(val)) changed.set(val, clearFlag);
  }
  for (const [val, clearFlag] of changed) {
    const type = val.startsWith('sc_dict') ? 'sc_dict' : val;
    if (val === PRICE_TYPES) stores.priceTypeStore.getPriceItems();
    else if (clearFlag) renewTable(type);
    else DbSyncSvc.pushTask(type, true);
    if (type === 'sc_dict') stores.goodPropsStore.fetchDefUnit();
  }
}

function asyncTaskFinish(messages: PushMessage[]) {
  for (const { msgBean } of messages) if (msgBean?.body) asyncTaskNotifier.triggerMsg(msgBean.body);
}

/** Tells whether customers can pay online only now: another application may have been refused. */
async function readPayState() {
  const isSameSession = captureSession();
  const { onlinePay } = stores.commonStore;
  const wasClosed = onlinePay.isOpen === false;
  const response = await onlinePay.load();
  if (!response?.data || !isSameSession()) return;
  EventBus.emit(EventConst.EPaymentStatus, [wasClosed && Boolean(response.data.val)]);
}

function ePayStateChange() {
  loadInBackground(() => stores.accountsStore.refresh());
  loadInBackground(readPayState);
}

/** Money that a refund lacked was paid in: whoever waits for this bill goes on. */
const refundRecharge = (messages: PushMessage[]) =>
  EventBus.emit(
    EventConst.RefundRecharge,
    messages.flatMap(({ body, msgBean }) => body ?? msgBean?.body ?? []),
  );

/** Acts on the server's messages that need no screen. */
export const MessageObsSvc = {
  /** Gives the handles by which the observers can be removed. */
  addNoUIObs: () => [
    pushMessageCenter.addObserver(dealSysParamsUpdate, KZMessageType.KZMessageSysParamsUpdate),
    pushMessageCenter.addObserver(uploadLogFile, KZMessageType.KZMessageUploadLogFile),
    pushMessageCenter.addObserver(dbUpdate, KZMessageType.KZMessageSyncTableData),
    pushMessageCenter.addObserver(asyncTaskFinish, KZMessageType.KZMessageAsyncTaskFinish),
    pushMessageCenter.addObserver(refundRecharge, KZMessageType.KZMessageRefundRecharge),
    pushMessageCenter.addObserver(ePayStateChange, KZMessageType.KZMessageEPaymentResult),
    pushMessageCenter.addObserver(loginInOtherDevice, KZMessageType.KZMessageLoginInOtherDevice),
  ],
};
