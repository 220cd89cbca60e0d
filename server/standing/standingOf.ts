import { BillRecordType } from '../../src/bill/BillRecordType';
import { billBalance } from '../bill/billMoney';
import type { Bill } from '../core/billKinds';
import { sum } from '../core/records/amounts';
import { total } from '../core/records/ledger';
import { returnsOf } from '../sale/goodsLeft';
import { accountOf, openBalances, type Standing, settlingOf } from './account';
import { entriesOf } from './entries';
import { letOffOf } from './letOff';

/** What a customer has and owes, with the goods of the sales that are named. */
export const customerAccount = (compId: number, named: readonly number[] = []) =>
  accountOf(entriesOf(compId, named));

/** What is left by now of each of his recharges. */
export const rechargesLeft = (compId: number) => customerAccount(compId).recharges;

/** The same as it was before a bill. */
export function accountBefore(compId: number, bill: number, named: readonly number[] = []) {
  const entries = entriesOf(compId, named);
  const isLast = (entries.at(-1)?.id ?? 0) < bill;
  return accountOf(isLast ? entries : entries.filter(({ id }) => id < bill));
}

/** It only sells, for money: no other bill's goods come back with it, and no other one's debts are paid. */
export const isPlain = (bill: Bill) =>
  bill.srcType !== BillRecordType.CollectionBill &&
  !(bill.backNum < 0) &&
  !bill.form.fin?.verifyBillIds &&
  !bill.storedPaid &&
  !bill.depositUsed &&
  billBalance(bill) === 0;

/** Whoever owes nothing owes nothing for what he has paid. */
const owesNothing = (compId: number) => {
  const balance = total('balance', compId);
  return Math.min(balance, sum([balance, total('stored', compId)])) >= 0;
};

/** What became of a sale, with the other bills of its customer where these may concern it: there may be thousands. */
export function standingsAround(sale: Bill) {
  const { id, compId } = sale;
  const isAlone =
    isPlain(sale) && owesNothing(compId) && !returnsOf(id).length && !letOffOf(id).length;
  return customerAccount(isAlone ? 0 : compId, [id]).bills;
}

/** What became of a sale in force, whatever other bills its customer has. */
export const standingOf = (sale: Bill) => standingsAround(sale).get(sale.id);

/** What a customer's bills leave open; while one is edited, what they did before it. */
export const openBalancesOf = (compId: number, editedBill = 0) =>
  openBalances(editedBill ? accountBefore(compId, editedBill) : customerAccount(compId));

/**
 * A debt that another bill has settled for good is part of it, and so is what had been paid of it before, or what the
 * debt's own payment had left. What is paid later is free: that bill knows nothing of it.
 */
export function isSettled({ id, kind, compId, verifiedBy }: Bill) {
  if (verifiedBy) return true;
  if (kind !== 'sale' || !compId) return false;
  const { bills } = customerAccount(compId);
  const settlingId = (standing?: Standing) =>
    standing?.settledBy ? settlingOf(standing, bills).id : 0;
  const isOthers = (bill: number) => ![0, id].includes(settlingId(bills.get(bill)));
  return (
    [...(bills.get(id)?.paidBy.keys() ?? [])].some(isOthers) ||
    [...bills.values()].some((debt) => debt.paidBy.has(id) && settlingId(debt) > id)
  );
}
