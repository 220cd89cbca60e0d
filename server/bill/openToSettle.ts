import type { SaleForm } from '../../src/bill/saleForm';
import type { Bill } from '../core/billKinds';
import type { Session } from '../core/people/session';
import { sum } from '../core/records/amounts';
import { rows } from '../core/records/db';
import { find, get, idsIn } from '../core/records/record';
import { openDeposits } from '../orders/orderDeliveries';
import { openBalancesOf } from '../standing/standingOf';
import { balancesOf, keepsDebtApart } from './billMoney';

/** The sales that a customer paid with money that he had with the shop, the latest first. */
const paidFromPurse = (compId: number, editedBill: number) =>
  rows<{ id: number; money: number }>(
    `SELECT id, json_extract(data, '$.storedPaid') money FROM rec
     WHERE kind = 'sale' AND json_extract(data, '$.compId') > 0 AND json_extract(data, '$.compId') = ?1
     AND flag = 1 AND id <> ?2 AND json_extract(data, '$.storedPaid') > 0 ORDER BY id DESC`,
    compId,
    editedBill,
  );

/** The bill with which another one stands by now: itself, as long as none has settled it. */
function standsWith(id: number, editedBill: number, session: Session): number {
  const { verifiedBy } = get('sale', id, session) as Bill;
  return verifiedBy && verifiedBy !== editedBill ? standsWith(verifiedBy, editedBill, session) : id;
}

/**
 * What a customer's bills leave open for another one to settle; while one is edited, as if it had never been. Where
 * credit and recharged money are one purse, the oldest credit has paid what he spent of it. What he spent beyond all of
 * it, which is `lent`, he owes for the goods that it paid last.
 */
export function openToSettle(compId: number, session: Session, editedBill = 0) {
  const open = openBalancesOf(compId, editedBill);
  if (keepsDebtApart(session)) return { open, lent: 0 };
  // What is left of a recharge whose debts have ended is stored money again.
  for (const [id, money] of open) if (money > 0 && find('recharge', id, session)) open.delete(id);
  const bound = openDeposits(compId, editedBill);
  const { balance } = balancesOf(compId, session, editedBill);
  let spent = sum([...open.values(), bound, -balance]);
  for (const [id, money] of [...open].sort(([a], [b]) => a - b)) {
    const part = Math.min(Math.max(0, money), Math.max(0, spent));
    open.set(id, sum([money, -part]));
    spent = sum([spent, -part]);
  }
  const lent = Math.max(0, spent);
  let owed = lent;
  for (const { id, money } of owed ? paidFromPurse(compId, editedBill) : []) {
    const part = Math.min(money, owed);
    const own = standsWith(id, editedBill, session);
    open.set(own, sum([open.get(own) ?? 0, -part]));
    owed = sum([owed, -part]);
  }
  return { open, lent };
}

/** Whether a changed bill is to settle more of what earlier ones had left to the customer's credit. */
export function settlesMoreCredit(
  { fin }: SaleForm,
  verified: number,
  old: Bill,
  session: Session,
) {
  const named = idsIn({ ids: fin?.verifyBillIds });
  if (!named.length) return false;
  const known = verified > (old.verified ?? 0) ? [] : idsIn({ ids: old.form.fin?.verifyBillIds });
  const { open } = openToSettle(old.compId, session, old.id);
  return named.some((id) => !known.includes(id) && (open.get(id) ?? 0) > 0);
}
