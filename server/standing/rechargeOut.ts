import { BillRecordType } from '../../src/bill/BillRecordType';
import { keepsDebtApart } from '../bill/billMoney';
import type { Bill } from '../core/billKinds';
import type { Session } from '../core/people/session';
import { sum } from '../core/records/amounts';
import { total } from '../core/records/ledger';
import { get } from '../core/records/record';
import { returnsOf } from '../sale/goodsLeft';
import { factsFor } from './facts';
import { salesBehind } from './settle';
import { standingsOf } from './standing';

/**
 * How much recharged money had paid for goods that came back with a bill, and has gone out for them: at once, or later as
 * credit. Below 0 what other money for them lies in the purse.
 */
function paidOutFor(id: number, compId: number, later: number, session: Session) {
  const sales = [...salesBehind(id)];
  const returns = sales.flatMap((sale) => returnsOf(sale).map(({ bill }) => bill));
  const bills = Array.from(
    new Set([id, ...sales, ...returns]),
    (bill) => get('sale', bill, session) as Bill,
  ).filter((bill) => bill.compId === compId);
  const paid = bills.flatMap(({ payMoney, prepaid = 0 }) => [payMoney, prepaid]);
  const recharged = sum(bills.map(({ storedPaid }) => storedPaid));
  return Math.min(recharged, Math.max(0, sum([later, -sum(paid)])));
}

/** The same for the credit that a payment pays out. */
function paidOutOfCredit({ id, compId }: Bill, session: Session) {
  const facts = factsFor(compId);
  const now = standingsOf(facts);
  const before = standingsOf(facts.filter((fact) => fact.id !== id));
  const creditOf = (standings: typeof now, bill: number) => standings.get(bill)?.credit ?? 0;
  const parts = facts.map(({ id: from, returned }) => {
    const money = returned.length ? sum([creditOf(before, from), -creditOf(now, from)]) : 0;
    return money > 0 ? Math.max(0, Math.min(money, paidOutFor(from, compId, money, session))) : 0;
  });
  return sum(parts);
}

/** How much recharged money goes out with a sale or a payment, and not with a recharge; below 0 what comes in beside it. */
export function rechargeOut(bill: Bill, session: Session) {
  const { id, compId, srcType, payMoney, storedPaid } = bill;
  if (!(compId > 0) || (payMoney >= 0 && storedPaid >= 0)) return 0;
  if (srcType !== BillRecordType.CollectionBill) {
    const out = Math.min(Math.max(0, -payMoney), paidOutFor(id, compId, 0, session));
    return Math.max(Math.min(0, storedPaid), out);
  }
  // What isn't credit lies there as recharged money.
  const stored = keepsDebtApart(session) ? 0 : Math.max(0, -total('balance', compId));
  return Math.min(-payMoney, sum([stored, paidOutOfCredit(bill, session)]));
}
