import { ScanPayGuard } from '../../bill/payment/ScanPayGuard';
import { awaitsTopUp } from '../../bill/refund/awaitsTopUp';
import { SecurityCodePrompt } from '../../bill/refund/SecurityCodePrompt';
import { withConsent } from '../../bill/refund/withConsent';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { asSeen } from '../../core/saving/asSeen';
import { t } from '../../core/texts/i18n';
import { tellMoneyChanged } from '../../customer/pay/tellMoneyChanged';
import type { OrderDetailStore } from './OrderDetailStore';

/**
 * Gives a payment back and cancels it, after all that has to be asked first. `onRefunded` can come long
 * after, without another tap, when the shop had to top up its online balance.
 */
export async function refundOrder(store: OrderDetailStore, onRefunded: () => void) {
  const { hasScanPay, isPaidOnline, detailInfo } = store;
  if (!detailInfo) return;
  const { id, ver, compId } = detailInfo.main;
  const finish = () => {
    tellMoneyChanged(store.kind, compId);
    onRefunded();
  };
  try {
    if (!(await ScanPayGuard.checkScanRecordRefund(hasScanPay))) return;
    const message = t('refundAndCancel');
    if (!(await asyncConfirmAlert({ message, showCancelBtn: true }))) return;
    const securityCode = isPaidOnline ? await SecurityCodePrompt.show() : undefined;
    if (isPaidOnline && !securityCode) return;
    // The shop may have closed scan pay while the questions stood there.
    if (!ScanPayGuard.allowScanRecordRefund(hasScanPay)) return;
    const reply = await withConsent((consent, moneyDay) =>
      withLoading(() =>
        asSeen(
          () => store.refund({ seen: { id, ver }, securityCode, consent, moneyDay }),
          () => store.loadOrderDetail(),
        ),
      ),
    );
    if (awaitsTopUp(String(id), reply, finish)) return;
    if (reply.code) throw new Error(reply.msg);
    finish();
  } catch (error) {
    showError(error);
  }
}
