import { BillRecordType } from '../../src/bill/BillRecordType';
import type { Bill } from '../core/billKinds';
import { rows } from '../core/records/db';
import { returnsOf } from '../sale/goodsLeft';
import { factsFor } from './facts';
import { letOffOf } from './letOff';
import { openBalances, type Standing, standingsOf } from './standing';

/** What became of each bill of a customer; of the sales that are named also by the line. */
export const customerStandings = (compId: number, named: readonly number[] = []) =>
  standingsOf(factsFor(compId, named));

/** What became of a sale that is paid, and that no other bill concerns: thousands of these needn't be read for it. */
function standingAlone({ id, srcType, backNum, form }: Bill) {
  const isPlain = srcType !== BillRecordType.CollectionBill && !(backNum < 0);
  if (!isPlain || form.fin?.verifyBillIds) return undefined;
  if (returnsOf(id).length || letOffOf(id).length) return undefined;
  const standing = standingsOf(factsFor(0, [id])).get(id);
  return standing?.owed ? undefined : standing;
}

/** What became of a sale in force, whatever other bills its customer has. */
export const standingOf = (sale: Bill) =>
  standingAlone(sale) ?? customerStandings(sale.compId, [sale.id]).get(sale.id);

/** What each of the bills that one has settled had left open then. */
const settledWith = (billId: number) =>
  rows<{ id: number; money: number | null }>(
    `SELECT id, json_extract(data, '$.settledMoney') money FROM rec
     WHERE json_extract(data, '$.verifiedBy') = ?`,
    billId,
  );

/** What a customer's bills leave open; while one is edited, as if it had never been. */
export function openBalancesOf(compId: number, editedBill = 0) {
  const others = factsFor(compId).filter(({ id }) => id !== editedBill);
  const settled = editedBill ? settledWith(editedBill) : [];
  for (const bill of others) if (bill.settledBy === editedBill) bill.settledBy = 0;
  const open = openBalances(standingsOf(others));
  // Whatever came later, that is what it has settled.
  for (const { id, money } of settled) if (money !== null) open.set(id, money);
  return open;
}

/**
 * A debt that another bill has settled for good is part of it, and so is what had been paid of it before, or what the
 * debt's own payment had left.
 */
export function isSettled({ id, kind, compId, verifiedBy }: Bill) {
  if (verifiedBy) return true;
  if (kind !== 'sale' || !compId) return false;
  const standings = customerStandings(compId);
  const isOthers = (standing?: Standing) =>
    Boolean(standing?.settledBy) && standing?.settledBy !== id;
  const own = standings.get(id);
  return (
    own?.paidBy.some((payment) => isOthers(standings.get(payment))) ||
    [...standings.values()].some((standing) => isOthers(standing) && standing.paidBy.includes(id))
  );
}
