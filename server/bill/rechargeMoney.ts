import type { Bill } from '../core/billKinds';
import type { Fields } from '../core/forms/form';
import { amount, sum } from '../core/records/amounts';
import type { Flow } from '../core/records/ledger';
import { accountMoney } from './billMoney';

/** What was paid stands together with its gift in one sum, all of which is gift money. */
export const isAllIn = (rechargeMoney: unknown, payways: readonly Fields<'money'>[]) =>
  !amount(rechargeMoney) && payways.some(({ money }) => amount(money) !== 0);

/** What the shop gives on top of what was paid, in whichever way it is written. */
export const giftOn = (
  { rechargeMoney, giftsMoney, payMoney }: Fields<'rechargeMoney' | 'giftsMoney' | 'payMoney'>,
  payways: readonly Fields<'money'>[] = [],
) => sum([amount(giftsMoney), isAllIn(rechargeMoney, payways) ? -amount(payMoney) : 0]);

/** Nothing is to come online any more, and nothing went back. */
export const isPaidUp = ({ form }: Bill) =>
  form.payways.every(({ payFlag }) => Number(payFlag) === 1);

/** What of the money on a recharge paid debts. */
export const debtPaidOn = ({ payMoney, paidDebt = 0 }: Pick<Bill, 'payMoney' | 'paidDebt'>) =>
  Math.max(0, Math.min(amount(payMoney), paidDebt));

/** What was really recharged, with all that comes of it; below 0 what was paid out. */
export const rechargedOn = (bill: Pick<Bill, 'payMoney' | 'paidDebt'>) =>
  sum([amount(bill.payMoney), -debtPaidOn(bill)]);

/** What a recharge brings its customer: all that comes on top only when all of it is paid. */
export function rechargeFlows(bill: Bill): Flow[] {
  const { compId, form, giftsMoney, giftsScore, score, rechargeMoney } = bill;
  const { giftsLess = 0, scoreLess = 0 } = bill;
  const paid = accountMoney(form.payways);
  const hasAll = isPaidUp(bill);
  const isOneSum = isAllIn(rechargeMoney, form.payways);
  const gift = hasAll ? amount(giftsMoney) - giftsLess : isOneSum ? paid : 0;
  const debt = debtPaidOn(bill);
  const recharged = sum([paid, -debt]);
  return [
    { what: 'balance', a: compId, num: debt },
    { what: 'stored', a: compId, num: isOneSum ? 0 : recharged },
    { what: 'gift', a: compId, num: isOneSum ? sum([gift, -debt]) : gift },
    { what: 'score', a: compId, num: hasAll ? amount(score) + amount(giftsScore) - scoreLess : 0 },
  ];
}
