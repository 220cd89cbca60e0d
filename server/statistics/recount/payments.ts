import type { SaleFormPayWay } from '../../../src/bill/saleForm';
import { plus } from '../../../src/core/numbers/DecimalMath';
import type { PaperBill } from './papers';
import { sumOf } from './sums';

const STORED = [16, 33554432];

/** Money that has come, without what customers had paid in before. */
export const moneyWays = (ways: SaleFormPayWay[]) =>
  ways.filter(({ payFlag, typeId }) => Number(payFlag) === 1 && !STORED.includes(Number(typeId)));

/** Paid less due: what somebody has left beyond a bill, or below 0 what he still owes for it. */
export function balanceOf(bill: PaperBill) {
  const { form, due, storedPaid, giftPaid, grouponPaid, prepaid, lapsed = 0 } = bill;
  const paid = sumOf(moneyWays(form.payways), ({ money }) => money);
  return plus(paid, storedPaid, giftPaid, grouponPaid, prepaid, -due, -lapsed);
}
