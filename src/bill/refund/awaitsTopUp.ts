import { EventBus } from '../../core/events/EventBus';
import { EventConst } from '../../core/events/EventConst';
import { captureSession } from '../../core/loading/captureSession';
import { t } from '../../core/texts/i18n';
import type { ServerResponse } from '../../net/NetClient';
import { OrderQRCodePayDialog } from './OrderQRCodePayDialog';

/** Bills that are cancelled as soon as the shop has paid in what their refund lacks. */
const waiting = new Map<string, () => void>();

EventBus.on(EventConst.RefundRecharge, (refunds) => {
  for (const { billId } of refunds) waiting.get(String(billId))?.();
});

export const stopAwaiting = (billId: string) => waiting.delete(billId);

/**
 * Whether the answer to a cancellation says that the shop's online balance is too low to give the money
 * back. Then the user sees where to pay it in, and the server cancels by itself when it has come.
 */
export function awaitsTopUp(billId: string, reply: ServerResponse<unknown>, finish: () => void) {
  const { rechargeUrl } = (reply.data ?? {}) as { rechargeUrl?: string };
  if (reply.code !== 400 || reply.subCode !== 401 || !rechargeUrl) return false;
  const isSameSession = captureSession();
  waiting.set(billId, () => {
    waiting.delete(billId);
    if (!isSameSession()) return;
    OrderQRCodePayDialog.dismiss();
    finish();
  });
  OrderQRCodePayDialog.show({
    qrcodeURL: rechargeUrl,
    title: t('payFail'),
    subtitle: t('balanceNotEnough'),
    canDismissOnClickBg: true,
  });
  return true;
}
