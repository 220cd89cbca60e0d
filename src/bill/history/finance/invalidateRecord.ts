import { asyncConfirmAlert } from '../../../components/popup/asyncConfirmAlert';
import { showError } from '../../../components/popup/showError';
import { Toast } from '../../../components/popup/Toast';
import { withLoading } from '../../../components/popup/withLoading';
import { Features } from '../../../core/rights/Features';
import { PermissionSvc } from '../../../core/rights/PermissionSvc';
import { asSeen } from '../../../core/saving/asSeen';
import { saveStep } from '../../../core/saving/saveStep';
import { t } from '../../../core/texts/i18n';
import { CustomerApiSvc } from '../../../customer/CustomerApiSvc';
import { tellMoneyChanged } from '../../../customer/pay/tellMoneyChanged';
import { timesCardApi } from '../../../customer/timesCards/timesCardApi';
import { isPaidOnline } from '../../payment/onlineWays';
import { ScanPayGuard } from '../../payment/ScanPayGuard';
import { awaitsTopUp } from '../../refund/awaitsTopUp';
import { cancelQuestion } from '../../refund/cancelQuestion';
import type { CancellableBill } from '../../refund/cancelSavedBill';
import { SecurityCodePrompt } from '../../refund/SecurityCodePrompt';
import { withConsent } from '../../refund/withConsent';

const kinds = {
  recharge: {
    right: Features.customer.chargeCancel,
    send: CustomerApiSvc.cancelPayForRechargeMoney,
  },
  receipt: {
    right: Features.sale.invalidate,
    send: CustomerApiSvc.cancelPayForCollectMoney,
  },
  time_card: { right: Features.customer.chargeCancel, send: timesCardApi.cancel },
  pay: { right: Features.provider.payingMoney, send: CustomerApiSvc.cancelPayForGiveMoney },
};

type PaidRecord = Pick<
  CancellableBill,
  'key' | 'ver' | 'compId' | 'isCurrShopDocuments' | 'containOnlinePay' | 'payways'
>;

/** It goes back by itself, which asks for the shop's security code. */
const hasOnlineMoney = ({ payways = [] }: PaidRecord) => payways.some(isPaidOnline);

/**
 * Takes back what was paid, after asking. `onCancelled` may have to wait until the shop has topped up;
 * `renew` shows what somebody else has made of it meanwhile.
 */
export async function invalidateRecord(
  kind: keyof typeof kinds,
  record: PaidRecord,
  onCancelled?: () => void,
  renew?: () => Promise<unknown>,
) {
  const { right, send } = kinds[kind];
  const { compId, containOnlinePay = false } = record;
  if (!PermissionSvc.hasPermissionAndShowMessage(right)) return;
  if (!record.isCurrShopDocuments) {
    Toast.show(t('pleaseSwitchShopToControl'));
    return;
  }
  const id = String(record.key);
  const tell = () => {
    tellMoneyChanged(kind, compId);
    onCancelled?.();
  };
  try {
    if (!(await ScanPayGuard.checkScanRecordRefund(containOnlinePay))) return;
    const needsCode = hasOnlineMoney(record);
    const question = needsCode ? 'cancelOrderAutoRefund' : 'isSureCancelBill';
    const message = cancelQuestion(question, record, kind === 'pay');
    const confirmBtnTxt = t('voidBill');
    if (!(await asyncConfirmAlert({ message, confirmBtnTxt, showCancelBtn: true }))) return;
    const securityCode = needsCode ? await SecurityCodePrompt.show() : undefined;
    if (needsCode && !securityCode) return;
    const reply = await withConsent((consent, moneyDay) => {
      const cancel = (hashKey: string) =>
        send({
          jsonParam: { isPend: 0, id, ver: record.ver, hashKey, securityCode, consent, moneyDay },
        });
      return withLoading(() =>
        asSeen(
          () => saveStep(`${kind} bill ${id}`, 'cancel', cancel, tell),
          async () => renew?.(),
        ),
      );
    });
    const isWaiting = awaitsTopUp(id, reply, () => {
      Toast.show(t('billCancelled'));
      tell();
    });
    if (isWaiting) return;
    if (reply.code) throw new Error(reply.msg);
    Toast.show(t('billCancelled'));
  } catch (error) {
    showError(error);
  }
}
