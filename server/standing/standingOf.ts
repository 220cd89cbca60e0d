import type { Bill } from '../core/billKinds';
import { accountOf, openBalances } from './account';
import { entriesOf } from './entries';

/** What a customer has and owes, with the goods of the sales that are named. */
export const customerAccount = (compId: number, named: readonly number[] = []) =>
  accountOf(entriesOf(compId, named));

/** What is left by now of each of his recharges. */
export const rechargesLeft = (compId: number) => customerAccount(compId).money.recharges;

/** The same as it was before a bill. */
export function accountBefore(compId: number, bill: number, named: readonly number[] = []) {
  const entries = entriesOf(compId, named);
  const isLast = (entries.at(-1)?.id ?? 0) < bill;
  return accountOf(isLast ? entries : entries.filter(({ id }) => id < bill));
}

/** What became of a sale in force. */
export const standingOf = ({ id, compId }: Bill) => customerAccount(compId, [id]).bills.get(id);

/** What a customer's bills leave open; while one is edited, what they did before it. */
export const openBalancesOf = (compId: number, editedBill = 0) =>
  openBalances(editedBill ? accountBefore(compId, editedBill) : customerAccount(compId));
