import { BillRecordType } from '../../src/bill/BillRecordType';
import type { Bill } from '../core/billKinds';
import { returnsOf } from '../sale/goodsLeft';
import { factsFor } from './facts';
import { letOffOf } from './letOff';
import {
  openBalances,
  openBalancesWithout,
  type Standing,
  settlingOf,
  standingsOf,
} from './standing';

/** What became of each bill of a customer; of the sales that are named also by the line. */
export const customerStandings = (compId: number, named: readonly number[] = []) =>
  standingsOf(factsFor(compId, named));

/** It only sells: no other bill's goods come back with it, and no other one's debts are paid. */
export const isPlain = ({ srcType, backNum, form }: Bill) =>
  srcType !== BillRecordType.CollectionBill && !(backNum < 0) && !form.fin?.verifyBillIds;

/** What became of a sale that is paid, and that no other bill concerns: thousands of these needn't be read for it. */
function standingAlone(sale: Bill) {
  const { id } = sale;
  if (!isPlain(sale) || returnsOf(id).length || letOffOf(id).length) return undefined;
  const standings = standingsOf(factsFor(0, [id]));
  return standings.get(id)?.owed ? undefined : standings;
}

/** What became of a sale, with the other bills of its customer where these may concern it. */
export const standingsAround = (sale: Bill) =>
  standingAlone(sale) ?? customerStandings(sale.compId, [sale.id]);

/** What became of a sale in force, whatever other bills its customer has. */
export const standingOf = (sale: Bill) => standingsAround(sale).get(sale.id);

/** What a customer's bills leave open; while one is edited, as if it had never been. */
export function openBalancesOf(compId: number, editedBill = 0) {
  const facts = factsFor(compId);
  return editedBill ? openBalancesWithout(editedBill, facts) : openBalances(standingsOf(facts));
}

/**
 * A debt that another bill has settled for good is part of it, and so is what had been paid of it before, or what the
 * debt's own payment had left. What is paid later is free: that bill knows nothing of it.
 */
export function isSettled({ id, kind, compId, verifiedBy }: Bill) {
  if (verifiedBy) return true;
  if (kind !== 'sale' || !compId) return false;
  const standings = customerStandings(compId);
  const settlingId = (standing?: Standing) =>
    standing?.settledBy ? settlingOf(standing, standings).id : 0;
  const isOthers = (bill: number) => ![0, id].includes(settlingId(standings.get(bill)));
  return (
    [...(standings.get(id)?.paidBy.keys() ?? [])].some(isOthers) ||
    [...standings.values()].some((debt) => debt.paidBy.has(id) && settlingId(debt) > id)
  );
}
