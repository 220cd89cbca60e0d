import { BillRecordType } from '../../src/bill/BillRecordType';
import { isWaiting } from '../../src/bill/payment/onlineWays';
import type { Bill, BillKind } from '../core/billKinds';
import type { Session } from '../core/people/session';
import { moneyOf, sum } from '../core/records/amounts';
import { annotate, idsIn } from '../core/records/record';
import { openBalances } from '../standing/account';
import { customerAccount, openBalancesOf } from '../standing/standingOf';
import { isUnsold } from './unsold';

/** What a phone is still to pay of a bill. */
export const waitingMoney = ({ form: { payways } }: Bill) => moneyOf(payways.filter(isWaiting));

/** What a customer owes of the bills before one. */
export const owedBefore = (compId: number, id = Number.POSITIVE_INFINITY) =>
  sum([...customerAccount(compId).bills.values()].map((one) => (one.id < id ? one.owed : 0)));

/** What of the debts that a collection was to pay was paid otherwise since, or isn't owed for other reasons. */
function collectedElsewhere(collection: Bill) {
  const { id, compId, due, payMoney, debtsThen = 0 } = collection;
  const meant = Math.min(sum([payMoney, waitingMoney(collection), -due]), debtsThen);
  const done = isUnsold(collection) ? 0 : sum([payMoney, -due]);
  return Math.max(0, sum([meant, -done, -owedBefore(compId, id)]));
}

/** A sale that nobody has paid yet, with what is left by now of the earlier bills that it is to settle. */
function withOpenDebts(sale: Bill): Bill {
  const { form, compId, verified = 0 } = sale;
  if (!form.fin?.verifyBillIds) return sale;
  const open = openBalancesOf(compId);
  const ids = idsIn({ ids: form.fin.verifyBillIds }).filter((id) => open.get(id));
  const verifyMoney = sum(ids.map((id) => open.get(id) ?? 0));
  const due = sum([sale.due, verified, -verifyMoney]);
  const fin = { ...form.fin, verifyBillIds: ids.join(), verifyMoney };
  return { ...sale, due, totalMoney: due, verified: verifyMoney, form: { ...form, fin } };
}

/** A sale settles what is open of earlier bills when it is sold, not what was open when somebody made it. */
export function renewDebts(sale: Bill, session: Session) {
  const { due, totalMoney, verified, form } = withOpenDebts(sale);
  return annotate('sale', sale.id, { due, totalMoney, verified, form }, session) as Bill;
}

/**
 * What of a late payment the shop may keep, or still waits for: meanwhile its bill may have been cancelled, its goods
 * given back, or what it was to pay may have been paid otherwise. The rest goes back to the customer.
 */
export function stillOwed(kind: BillKind, bill: Bill) {
  if (bill.flag !== 1 || bill.verifiedBy) return 0;
  const waiting = waitingMoney(bill);
  if (kind !== 'sale') return waiting;
  if (bill.srcType === BillRecordType.CollectionBill) {
    return Math.max(0, sum([waiting, -collectedElsewhere(bill)]));
  }
  if (isUnsold(bill)) {
    const paidSince = sum([bill.due, -withOpenDebts(bill).due]);
    return Math.max(0, sum([waiting, -Math.max(0, paidSince)]));
  }
  const account = customerAccount(bill.compId, [bill.id]);
  const { returns = [], paidBy, letOff = [] } = account.bills.get(bill.id) ?? {};
  const isReduced = returns.length || paidBy?.size || letOff.length;
  const open = openBalances(account).get(bill.id) ?? 0;
  return isReduced ? Math.min(waiting, Math.max(0, -open)) : waiting;
}
