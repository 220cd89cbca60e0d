import { BillRecordType } from '../../src/bill/BillRecordType';
import { isGivenBack, isWaiting } from '../../src/bill/payment/onlineWays';
import type { SaleForm } from '../../src/bill/saleForm';
import type { Bill } from '../core/billKinds';
import type { Session } from '../core/people/session';
import { amount, CENT, moneyOf, sum } from '../core/records/amounts';
import { rows, run } from '../core/records/db';
import { dateText } from '../core/records/record';
import { isStored } from './billMoney';

/**
 * Stands in `settledAs` of a sale that a phone was to pay, as long as nothing came of it: its goods lie in the
 * shop, nobody owes anything, and no report counts it.
 */
export const UNSOLD = '?';

export const isUnsold = ({ settledAs }: Pick<Bill, 'settledAs'>) => settledAs === UNSOLD;

/** What a sale brings, and how it is paid. */
type Sold = Pick<SaleForm, 'details' | 'payways'> & { main: Pick<SaleForm['main'], 'srcType'> };

/**
 * Whether a phone is to pay all that is open of a sale, and its customer has brought nothing for it. His vouchers, his
 * stored money and what is left of earlier bills pay it only once it is sold; earlier debts stay open until then, and
 * nothing is let off of them.
 */
export function isAllToCome({ main, details = [], payways = [] }: Sold, bill: Partial<Bill>) {
  const { due = 0, grouponPaid = 0, depositUsed } = bill;
  const ways = payways.filter((way) => !isStored(way) && !isGivenBack(way) && Number(way.money));
  const toCome = moneyOf(ways);
  const gaveGoods = details.some(({ num }) => amount(num) < 0);
  const open = sum([due, -grouponPaid, -moneyOf(payways.filter(isStored))]);
  const isCovered = toCome > 0 && toCome >= open - CENT;
  const isDue = due > 0 || Number(main.srcType) === BillRecordType.CollectionBill;
  return isDue && ways.every(isWaiting) && isCovered && !gaveGoods && !depositUsed;
}

/** Whether earlier debts are all that is open of a bill: as long as nobody pays, they would only stand on another one. */
export const isOnlyDebt = ({ salesNum, backNum, verified = 0 }: Bill, open: number) =>
  !salesNum && !backNum && Math.abs(open + verified) <= CENT;

/** What becomes of the mark once something was paid: nothing is booked yet of what the sale promises, if it does. */
export const soldState = ({ terms }: Pick<Bill, 'terms'>) => (terms ? '+' : undefined);

/** Sold is a sale on the day on which it is paid: the books of the day on which it was made are closed. */
export const dayOfSale = ({ proDate, createdDate }: Pick<Bill, 'proDate' | 'createdDate'>) =>
  createdDate.slice(0, 10) < dateText() ? dateText() : proDate;

/** Lines with a flag of 0 are on a bill, and no more. */
export const markLines = ({ id, proDate, settledAs }: Bill) =>
  run(
    'UPDATE line SET flag = ?, proDate = ? WHERE bill = ?',
    isUnsold({ settledAs }) ? 0 : 1,
    proDate,
    id,
  );

/** The few sales of a business of which nothing was paid yet. */
export const UNSOLD_IDS = `SELECT id FROM rec INDEXED BY rec_unsold
  WHERE kind = 'sale' AND json_extract(data, '$.settledAs') = '${UNSOLD}' AND flag = 1`;

export const unsoldSales = ({ unitId }: Pick<Session, 'unitId'>): Bill[] =>
  rows<{ data: string }>(
    `SELECT data FROM rec WHERE unitId = ? AND id IN (${UNSOLD_IDS})`,
    unitId,
  ).map(({ data }) => JSON.parse(data));
