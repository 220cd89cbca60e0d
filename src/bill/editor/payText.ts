/*
 * Puts into one comma-separated line how a bill is paid: first the accounts that hold money, then
 * the balance, the custom pay models and what coupons cover.
 */
import { t } from '../../core/i18n';
import { BillCustomPayModelType } from '../BillCustomPayModelType';
import { billKind } from '../billKinds';
import type { CoreBillEditorStore } from './CoreBillEditorStore';

function balanceText({ balance, isReturn, billType }: CoreBillEditorStore) {
  if (isReturn && balance > 0) return [`${t('takenFromBalance')} ${balance}`];
  // A negative balance is shown without its sign: -5 on a return reads as 5. A balance of 0 says
  // nothing.
  if (isReturn) return balance < 0 ? [`${t('balanceReturn')} ${-balance}`] : [];
  if (balance > 0) return [`${t('chargeMoney')} ${balance}`];
  const { debtTitle = 'balancePaying' } = billKind(billType);
  return balance < 0 ? [`${t(debtTitle)} ${-balance}`] : [];
}

/** How a bill is paid, in words. */
export function payText(bill: CoreBillEditorStore) {
  const accounts = bill.payAccounts
    .filter(({ value }) => Number(value) !== 0)
    .map(({ account, value }) => `${account.name} ${value}`);
  // An empty or zero value is dropped here, and the sign of the others is taken off.
  const models = bill.customPayModels
    .filter(({ type, value }) => Number(value) && type !== BillCustomPayModelType.allReturn)
    .map(({ title, value }) => `${title} ${Math.abs(Number(value))}`);
  const { platformCouponsTotalMoney: covered } = bill;
  const vouchers = covered ? [`${t('Check of certificate')} ${covered}`] : [];
  return [...accounts, ...balanceText(bill), ...models, ...vouchers].join(', ');
}
