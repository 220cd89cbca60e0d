import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { isCancel } from '../../net/isCancel';
import type { KZError } from '../../net/KZError';
import type { Params } from '../../net/NetClient';
import { NetErrorType } from '../../net/NetErrorType';
import { deviceIdentity } from '../../platform/deviceIdentity';
import { LocationReader } from '../../platform/location';
import { speech } from '../../platform/speech';
import { BillType } from '../BillType';
import type { MoneyDay } from '../saleForm';
import { announcePayment } from './announcePayment';
import type { OnlinePayModel } from './OnlinePayModel';
import { onlinePayApi } from './onlinePayApi';
import { ScanPayGuard } from './ScanPayGuard';

interface Methods {
  launch: string;
  status: string;
  /** What asks for the bill itself. */
  bill?: (id: unknown) => Params;
}

const SALE_METHODS: Methods = {
  launch: 'vx-rofa-salesbill-launchMisOnlinePay',
  status: 'vx-rofa-salesbill-checkMisPayFlag',
  bill: (id) => ({
    apiKey: 'vx-rofa-getBillFull',
    wrapper: true,
    jsonParam: { id, isPend: 0 },
  }),
};

const METHODS: Partial<Record<BillType, Methods>> = {
  [BillType.RECHARGE]: {
    launch: 'vx-rofa-viprecharge-launchMisOnlinePay',
    status: 'vx-rofa-viprecharge-checkMisPayFlag',
    bill: (id) => ({
      apiKey: 'vx-rofa-finInVipRechargeBill-getBillFull',
      wrapper: true,
      id,
      jsonParam: { id },
    }),
  },
  [BillType.TIMES_CARD]: {
    launch: 'vx-rofa-cardRechargeBill-launchMisOnlinePay',
    status: 'vx-rofa-cardRechargeBill-checkOnlinePayFlag',
  },
  [BillType.OPEN_SVIP]: {
    launch: 'vx-rofa-svipBill-launchMisOnlinePay',
    status: 'vx-rofa-svipBill-checkMisPayFlag',
  },
};

const methodsOf = ({ billType }: OnlinePayModel) => (billType && METHODS[billType]) ?? SALE_METHODS;

/** The server is still waiting for the customer, who types his password. */
const STILL_PAYING = -11;
const PERIOD_MS = 30_000;
const PAUSE_MS = 1500;

const sleep = () => new Promise((resolve) => setTimeout(resolve, PAUSE_MS));

/** The request may have arrived, and the customer may have paid. */
function isUndecided({ type, errorCode, response }: KZError) {
  if (errorCode === STILL_PAYING || Number(response?.status) >= 500) return true;
  return type === NetErrorType.TimeOut || type === NetErrorType.UnknownError;
}

/** `unclear` where nobody can say. `void`: the bill was cancelled, or its goods came back, so its money goes back. */
export type PaymentState = 'paid' | 'unpaid' | 'unclear' | 'void';

/** What is asked before money goes back. */
export interface RefundAnswers {
  securityCode?: string;
  consent?: string;
  moneyDay?: MoneyDay;
}

/** Nobody has to wait any more: there is nothing left to pay. */
export class MoneyGoesBack extends Error {}

/** Charges a customer through the code on his phone, and gives such money back. */
export const OnlinePaySvc = {
  /** By the key of a polling period: whether it still asks. */
  taskFlag: new Map<string, boolean>(),
  cancelHandle: new AbortController(),
  lastPeriod: 0,

  /** The voices take a moment to load; the first payment needn't wait for them. */
  config() {
    speech.engines().catch(() => undefined);
  },

  /** Resolves when the bill is paid. */
  async onlinePay(payCode: string, model: OnlinePayModel): Promise<void> {
    await OnlinePaySvc.launch(payCode, model);
    await OnlinePaySvc.pollPayStatus(model);
  },

  /** Charges the customer, who may have to type his password before the money comes. */
  async launch(payCode: string, model: OnlinePayModel): Promise<void> {
    ScanPayGuard.assertScanPayAvailable();
    const [{ longitude, latitude }, identity] = await Promise.all([
      LocationReader.getLocation(),
      deviceIdentity(),
    ]);
    ScanPayGuard.assertScanPayAvailable();
    try {
      await onlinePayApi.onlinePay({
        apiKey: methodsOf(model).launch,
        billId: model.billId,
        payCode,
        ...identity,
        ...(longitude && latitude && { longitude, latitude }),
      });
    } catch (error) {
      if (!isUndecided(error as KZError)) throw error;
    }
  },

  /** How far the payment of a bill is now. */
  async paymentState(model: OnlinePayModel, more: Params = {}): Promise<PaymentState> {
    const apiKey = methodsOf(model).status;
    try {
      const reply = await onlinePayApi.checkPayStatus({ apiKey, billId: model.billId, ...more });
      const { val, isVoid } = reply.data ?? {};
      if (val === true && !isVoid) return 'paid';
      return (isVoid ?? (await OnlinePaySvc.isCancelled(model))) ? 'void' : 'unpaid';
    } catch {
      return 'unclear';
    }
  },

  /** Looks for the last time: what isn't paid by now, its customer owes. Some servers say so from the start. */
  lastPaymentState: (model: OnlinePayModel) => OnlinePaySvc.paymentState(model, { becomesDebt: 1 }),

  /** Whether the bill was cancelled, where the state of its payment doesn't tell it. */
  async isCancelled(model: OnlinePayModel): Promise<boolean> {
    const form = methodsOf(model).bill?.(model.billId);
    return Boolean(form) && (await onlinePayApi.loadBill(form)).data.main.flag === -1;
  },

  /** Whoever waits for a payment gets the cancellation as its failure. */
  cancel() {
    OnlinePaySvc.cancelHandle.abort();
    OnlinePaySvc.cancelHandle = new AbortController();
  },

  /** Asks for a while whether the bill is paid, then the user whether to ask on. */
  async pollPayStatus(model: OnlinePayModel): Promise<void> {
    const message = t('onlinePayTimeOut');
    while (!(await OnlinePaySvc.isPaidSoon(model))) {
      const asksOn = await asyncConfirmAlert({
        title: t('alertNoticeTitle'),
        message,
        confirmBtnTxt: t('retry'),
        showCancelBtn: true,
      });
      if (!asksOn) throw new Error(message);
    }
    OnlinePaySvc.dealPollingResult(model, true);
  },

  /** Whether the money comes within one period. */
  async isPaidSoon(model: OnlinePayModel): Promise<boolean> {
    OnlinePaySvc.lastPeriod += 1;
    const key = `${model.billId}-${OnlinePaySvc.lastPeriod}`;
    OnlinePaySvc.taskFlag.set(key, true);
    let timer: ReturnType<typeof setTimeout> | undefined;
    const timeout = new Promise<false>((resolve) => {
      timer = setTimeout(() => resolve(false), PERIOD_MS);
    });
    const payment = OnlinePaySvc.requestPayStatus(key, model).then(() => true);
    try {
      return await Promise.race([payment, timeout]);
    } finally {
      clearTimeout(timer);
      OnlinePaySvc.taskFlag.delete(key);
    }
  },

  /** Ends when the bill is paid or its period is over; only a cancellation is a failure. */
  async requestPayStatus(key: string, model: OnlinePayModel) {
    const { status: apiKey } = methodsOf(model);
    const { cancelHandle, taskFlag } = OnlinePaySvc;
    while (taskFlag.get(key)) {
      const reply = await onlinePayApi
        .checkPayStatus({ apiKey, billId: model.billId }, cancelHandle)
        .catch((error) => {
          if (isCancel(error)) throw error;
        });
      if (reply?.data?.isVoid) throw new MoneyGoesBack(t('paidBillIsVoid'));
      if (reply?.data?.val === true) {
        taskFlag.delete(key);
        return;
      }
      await sleep();
    }
  },

  dealPollingResult(model: OnlinePayModel, isPaid = false) {
    if (isPaid) announcePayment(model.successMsg).catch(() => undefined);
  },

  /** The reply is the server's own: it may say that the shop has to top up first. */
  async refund(billId?: number, finIoId?: number, billType?: BillType, answers?: RefundAnswers) {
    ScanPayGuard.assertScanPayAvailable(true);
    const params = {
      ...(billId && { billId }),
      ...(finIoId && { finIoId }),
      ...answers,
    };
    const reply = await onlinePayApi.refund(params, billType === BillType.RECHARGE);
    if (reply.code === 0) OnlinePaySvc.dealRefound();
    return reply;
  },

  /** Money has left an account of the shop. */
  dealRefound() {
    stores.accountsStore.loadAccountsList();
  },
};
