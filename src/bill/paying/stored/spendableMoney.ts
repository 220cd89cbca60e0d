import { plus } from '../../../core/DecimalMath';
import { BillCustomPayModelType } from '../../BillCustomPayModelType';
import type { CustomPayModel } from '../../editor/payAccounts';
import { PayMode } from '../../StoredPayRules';
import type { SaleEditorStore } from '../../sale/SaleEditorStore';
import { isVerified } from '../balanceText';

const amount = (given: unknown) => Number(given) || 0;

/** What the customer has of the money that a way to pay takes; one purse may hold both kinds. */
export function spendableMoney(
  { customer, storedPayment }: SaleEditorStore,
  model: CustomPayModel,
) {
  const { balance, storedBalance, giftBalance } = customer ?? {};
  const gift = amount(giftBalance);
  if (model.type === BillCustomPayModelType.storedGiftPay) return gift;
  const principal = amount(isVerified() ? storedBalance : balance);
  const isSeparate = storedPayment.rechargePayMode?.payMode === PayMode.SeparatePay;
  return Math.max(0, isSeparate ? principal : plus(principal, gift));
}
