import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { asSeen } from '../../core/saving/asSeen';
import { saveStep } from '../../core/saving/saveStep';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { operation } from '../../net/operation';
import { BillSubType } from '../BillSubType';
import { BillType } from '../BillType';
import { OnlinePayType } from '../payment/OnlinePayType';
import { ScanPayGuard } from '../payment/ScanPayGuard';
import { awaitsTopUp, stopAwaiting } from './awaitsTopUp';
import { BillCancellationModal } from './BillCancellationModal';
import { cancelQuestion, depositBack, moneyToSend, type PaidBill } from './cancelQuestion';
import { isOwnUnpaid } from './mayCancelBill';
import { SecurityCodePrompt } from './SecurityCodePrompt';
import { withConsent } from './withConsent';

/** What has to be known of a saved bill before it is cancelled; the rows of bill lists say it. */
export interface CancellableBill extends PaidBill {
  /** The id. */
  key: string | number;
  ver?: number;
  createdBy?: number;
  isSold?: boolean;
  billNo: string;
  isCurrShopDocuments: boolean;
  containOnlinePay?: boolean;
  onlinePayFlag?: number;
  onlinePayMoney?: number;
  /** An `OnlinePayType`. */
  onlinePayType?: string;
  usedCoupon?: boolean;
  hasGrantCoupon?: boolean;
  hasBillGroupon?: boolean;
  hasBilledCash?: boolean;
}

type CancellableType = typeof BillType.SALE | typeof BillType.PURCHASE;

/** What ends with the bill; nothing chosen where it had no such effect. */
interface Choices {
  returnUsedCoupons?: boolean;
  deleteGrantCoupons?: boolean;
  revokeGroupon?: boolean;
  deleteBilledCash?: boolean;
  securityCode?: string;
}

const kinds = {
  [BillType.SALE]: {
    right: Features.sale.invalidate,
    send: operation('vx-rofa-cancellationBill'),
    party: 'customer',
  },
  [BillType.PURCHASE]: {
    right: Features.purchase.invalidate,
    send: operation('vx-rofa-cancelPurchaseBill'),
    party: 'supplier',
  },
} as const;

/** Online payments in these states have money to give back, or may still get some. */
const STATES_TO_REFUND = [0, 1, -1];
const PAID = 1;

/** Whether money goes back by itself, which asks for the shop's security code. */
export function refundsByItself({
  containOnlinePay,
  onlinePayFlag,
  onlinePayMoney = 0,
  onlinePayType,
}: CancellableBill) {
  // Below 0 it went to the customer already.
  const isOpen =
    Boolean(containOnlinePay) &&
    onlinePayMoney >= 0 &&
    STATES_TO_REFUND.includes(Number(onlinePayFlag));
  return isOpen && onlinePayType !== OnlinePayType.UnCodeScan;
}

/**
 * Cancels a saved bill after all that has to be asked first, and tells what went wrong. `onCancelled`
 * runs once the bill is out of force, which can be long after: then the shop had to pay in money first.
 * `renew` shows what somebody else has made of it meanwhile.
 */
export async function cancelSavedBill(
  billType: CancellableType,
  bill: CancellableBill,
  onCancelled?: () => unknown,
  renew = onCancelled,
): Promise<void> {
  const { right } = kinds[billType];
  const mayCancelAny = PermissionSvc.hasPermission(right);
  const isOwn = !mayCancelAny && billType === BillType.SALE && isOwnUnpaid(bill);
  const needsCode = !isOwn && refundsByItself(bill);
  const hasOnlinePay = Boolean(bill.containOnlinePay);
  if (!isOwn && !PermissionSvc.hasPermissionAndShowMessage(right)) return;
  kzlog(
    `作废判定->单号${bill.billNo} id${bill.key} 含在线支付${hasOnlinePay} 在线支付金额${bill.onlinePayMoney} 支付状态${bill.onlinePayFlag} 支付类型${bill.onlinePayType} 分支${needsCode ? '需安全码' : '直接作废'}`,
  );
  if (!bill.isCurrShopDocuments) {
    Toast.show(t('pleaseSwitchShopToControl'));
    return;
  }
  try {
    if (!(await ScanPayGuard.checkScanRecordRefund(hasOnlinePay))) return;
    const isPaidOnline = needsCode && Number(bill.onlinePayFlag) === PAID;
    const key = isPaidOnline ? 'cancelOrderAutoRefund' : 'isSureCancelBill';
    const question = cancelQuestion(key, bill, billType === BillType.PURCHASE);
    const choices = await askWhatEnds(bill, question);
    if (!choices) return;
    const securityCode = needsCode ? await SecurityCodePrompt.show() : undefined;
    if (needsCode && !securityCode) return;
    // The shop may have closed scan pay while the questions stood there.
    if (!ScanPayGuard.allowScanRecordRefund(hasOnlinePay)) return;
    await asSeen(
      () => cancel(billType, bill, { ...choices, securityCode }, onCancelled),
      async () => renew?.(),
    );
  } catch (error) {
    showError(error);
  }
}

async function askWhatEnds(bill: CancellableBill, question: string): Promise<Choices | undefined> {
  const { usedCoupon, hasGrantCoupon, hasBillGroupon, hasBilledCash } = bill;
  if (usedCoupon || hasGrantCoupon || hasBillGroupon || hasBilledCash) {
    return new Promise((resolve) => {
      BillCancellationModal.show({
        item: bill,
        title: question,
        onConfirmCb: ({ returnChecked, invalidChecked, revokeGroupon, deleteBilledCash }) =>
          resolve({
            returnUsedCoupons: returnChecked,
            deleteGrantCoupons: invalidChecked,
            revokeGroupon,
            deleteBilledCash,
          }),
      });
    });
  }
  const isSure = await asyncConfirmAlert({
    message: question,
    showCancelBtn: true,
    confirmBtnTxt: t('voidBill'),
  });
  return isSure ? {} : undefined;
}

async function cancel(
  billType: CancellableType,
  bill: CancellableBill,
  choices: Choices,
  onCancelled?: () => unknown,
) {
  const id = String(bill.key);
  const tell = () => {
    tellCancelled(billType, bill);
    onCancelled?.();
  };
  const reply = await withConsent((consent, moneyDay) => {
    const send = (hashKey: string) =>
      kinds[billType].send({
        jsonParam: { id: bill.key, ver: bill.ver, hashKey, ...choices, consent, moneyDay },
      });
    return withLoading(() => saveStep(`${billType} ${id}`, 'cancel', send, tell));
  });
  if (awaitsTopUp(id, reply, tell)) return;
  if (reply.code) throw new Error(reply.msg);
  stopAwaiting(id);
  const isPurchase = billType === BillType.PURCHASE;
  const told = [...depositBack(bill), ...moneyToSend(bill, isPurchase)];
  Toast.show([t('billCancelled'), ...told].join('\n'));
}

/** The cancellation stands, whether or not the lists can be loaded again: they say themselves what they lack. */
function tellCancelled(billType: CancellableType, { compId }: CancellableBill) {
  const { partyLists, saleBillHistoryStore, purchaseHistoryStore, saleEditorStore } = stores;
  EventBus.emit(EventTypes.SYNC_RCBILL);
  EventBus.emit(EventTypes.REFRESH_GOODS_INV);
  if (compId) {
    partyLists?.renewParty(compId, kinds[billType].party);
  }
  if (billType === BillType.SALE) {
    if (compId) saleEditorStore?.buyer.renewBalance(compId);
    saleBillHistoryStore?.reloadBillWithBillSubType(BillSubType.SALE);
    saleBillHistoryStore?.reloadBillWithBillSubType(BillSubType.SALE_DETAILS);
  } else {
    EventBus.emit(EventTypes.SYNC_PURCHASE);
    purchaseHistoryStore?.reloadBillWithBillSubType(BillSubType.PURCHASE_DETAILS);
  }
}
