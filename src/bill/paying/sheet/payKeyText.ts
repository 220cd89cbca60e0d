import { t } from '../../../core/texts/i18n';
import type { BillPayingScreenStore } from '../BillPayingScreenStore';

/** Names the key that ends the payment: of a changed bill money may go the other way. */
export function payKeyText({
  handedOver,
  bill,
}: Pick<BillPayingScreenStore, 'handedOver' | 'bill'>) {
  if (!handedOver) return t('save');
  return t(handedOver < 0 === bill.isReturn ? 'salePayment' : 'refundPayment');
}
