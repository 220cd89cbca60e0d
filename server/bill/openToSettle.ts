import type { Session } from '../core/people/session';
import { sum } from '../core/records/amounts';
import { openDeposits } from '../orders/orderDeliveries';
import { openBalancesOf } from '../standing/standingOf';
import { balancesOf, keepsDebtApart } from './billMoney';

/**
 * What a customer's bills leave open for another one to settle; while one is edited, as if it had never been. Where
 * credit and recharged money are one purse, the oldest credit has paid what he spent of it. `lent` is what he has had
 * beyond all of it.
 */
export function openToSettle(compId: number, session: Session, editedBill = 0) {
  const open = openBalancesOf(compId, editedBill);
  if (keepsDebtApart(session)) return { open, lent: 0 };
  const bound = openDeposits(compId, editedBill);
  const { balance } = balancesOf(compId, session, editedBill);
  let spent = sum([...open.values(), bound, -balance]);
  for (const [id, money] of [...open].sort(([a], [b]) => a - b)) {
    const part = Math.min(Math.max(0, money), Math.max(0, spent));
    open.set(id, sum([money, -part]));
    spent = sum([spent, -part]);
  }
  return { open, lent: Math.max(0, spent) };
}
