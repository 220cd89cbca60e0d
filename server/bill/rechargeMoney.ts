import type { Bill } from '../core/billKinds';
import type { Fields } from '../core/forms/form';
import { amount, sum } from '../core/records/amounts';
import { rows } from '../core/records/db';
import type { Flow } from '../core/records/ledger';
import { accountMoney } from './billMoney';

/** What was paid stands together with its gift in one sum, all of which is gift money. */
export const isAllIn = (rechargeMoney: unknown, payways: readonly Fields<'money'>[]) =>
  !amount(rechargeMoney) && payways.some(({ money }) => amount(money) !== 0);

/** Nothing is to come online any more, and nothing went back. */
export const isPaidUp = ({ form }: Bill) =>
  form.payways.every(({ payFlag }) => Number(payFlag) === 1);

/** What of the money on a recharge paid debts. */
export const debtPaidOn = ({ payMoney, paidDebt = 0 }: Pick<Bill, 'payMoney' | 'paidDebt'>) =>
  Math.max(0, Math.min(amount(payMoney), paidDebt));

/** What was really recharged, with all that comes of it; below 0 what was paid out. */
export const rechargedOn = (bill: Pick<Bill, 'payMoney' | 'paidDebt'>) =>
  sum([amount(bill.payMoney), -debtPaidOn(bill)]);

/** A customer's recharges in force, and other bills with which such money went out, or came in without bringing anything. */
const rechargesOf = (compId: number, before: number) =>
  rows<{ data: string }>(
    `SELECT data FROM rec WHERE flag = 1 AND id < ?2 AND json_extract(data, '$.compId') = ?1
     AND (kind = 'recharge' OR kind = 'sale' AND json_extract(data, '$.rechargeOut') <> 0) ORDER BY id`,
    compId,
    before,
  ).map(({ data }): Bill => JSON.parse(data));

/** Money that is paid out is what came in last: what of which recharges that is, and how much is left of all. */
export function payOut(left: Map<number, number>, money: number) {
  const parts = new Map<number, number>();
  let open = money;
  for (const [id, had] of [...left].reverse()) {
    const part = Math.min(open, had);
    if (part <= 0) continue;
    parts.set(id, part);
    left.set(id, sum([had, -part]));
    open = sum([open, -part]);
  }
  return parts;
}

/** What was left of each recharge of a customer before some bill, or is by now, and of what else had come into his purse. */
export function rechargesLeft(compId: number, before = Number.MAX_SAFE_INTEGER) {
  const left = new Map<number, number>();
  for (const bill of rechargesOf(compId, before)) {
    const money = bill.kind === 'recharge' ? rechargedOn(bill) : -bill.rechargeOut;
    if (money > 0) left.set(bill.id, money);
    else payOut(left, -money);
  }
  return left;
}

/** What a recharge brings its customer: all that comes on top only when all of it is paid. */
export function rechargeFlows(bill: Bill): Flow[] {
  const { compId, form, giftsMoney, giftsScore, score, rechargeMoney } = bill;
  const paid = accountMoney(form.payways);
  const hasAll = isPaidUp(bill);
  const isOneSum = isAllIn(rechargeMoney, form.payways);
  const gift = hasAll ? amount(giftsMoney) : isOneSum ? paid : 0;
  const debt = debtPaidOn(bill);
  const recharged = sum([paid, -debt]);
  return [
    { what: 'balance', a: compId, num: debt },
    { what: 'stored', a: compId, num: isOneSum ? 0 : recharged },
    { what: 'gift', a: compId, num: isOneSum ? sum([gift, -debt]) : gift },
    { what: 'score', a: compId, num: hasAll ? amount(score) + amount(giftsScore) : 0 },
  ];
}
