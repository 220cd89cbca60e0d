import { plus } from '../../../core/numbers/DecimalMath';
import { BillCustomPayModelType } from '../../BillCustomPayModelType';
import type { CustomPayModel } from '../../payment/payItems';
import { PayMode } from '../../StoredPayRules';
import type { SaleEditorStore } from '../../sale/SaleEditorStore';

/** What the customer has of the money that a way to pay takes; one purse may hold both kinds. */
export function spendableMoney(
  { customer, buyer, storedPayment }: SaleEditorStore,
  model: CustomPayModel,
) {
  const gift = Number(customer?.giftBalance) || 0;
  if (model.type === BillCustomPayModelType.storedGiftPay) return gift;
  const isSeparate = storedPayment.rechargePayMode?.payMode === PayMode.SeparatePay;
  return Math.max(0, isSeparate ? buyer.principal : plus(buyer.principal, gift));
}
