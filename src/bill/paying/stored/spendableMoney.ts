import { BillCustomPayModelType } from '../../BillCustomPayModelType';
import type { CustomPayModel } from '../../payment/payItems';
import type { SaleEditorStore } from '../../sale/SaleEditorStore';

/** What the customer has of the money that a way to pay takes; one purse may hold both kinds. */
export function spendableMoney(
  { customer, storedPayment }: SaleEditorStore,
  { type }: CustomPayModel,
) {
  const isGift = type === BillCustomPayModelType.storedGiftPay;
  return isGift ? Number(customer?.giftBalance) || 0 : storedPayment.purse;
}
