import { BillRecordType } from '../../src/bill/BillRecordType';
import { billBalance } from '../bill/billMoney';
import type { Bill } from '../core/billKinds';
import type { Session } from '../core/people/session';
import { sum } from '../core/records/amounts';
import { row, rows, value } from '../core/records/db';
import { countedBy, type Flow } from '../core/records/ledger';
import { find, records } from '../core/records/record';
import { isRefund } from '../points/points';
import { originsOf } from './lastBought';

interface Settled {
  /** The bill that did it. */
  bill: number;
  /** Not 0 where the debt stood on another sale, whose goods were exchanged for those of this one. */
  isOtherDebt: number;
  num: number;
}

/** What was let off of the price of a sale's goods. */
export const letOffOf = (saleId: number) =>
  rows<Settled>(
    "SELECT bill, isOtherDebt, num FROM debtMark WHERE what = 'letOff' AND sale = ?",
    saleId,
  );

/** What later bills have paid or let off of a debt, so that only the rest is owed. One of them can be left out. */
export const settledMoney = (billId: number, without = 0) =>
  sum([
    value(
      `SELECT sum(num) FROM debtMark
       WHERE sale = ? AND NOT isOtherDebt AND NOT isNoDebt AND bill <> ?`,
      billId,
      without,
    ) ?? 0,
  ]);

/**
 * Paid less due, without what has settled older debts or was settled since; while a bill is edited, as if it had
 * never been.
 */
export function openBalance(bill: Bill, editedBill = 0) {
  const given =
    value(
      `SELECT sum(num) FROM debtMark
       WHERE bill = ? AND NOT isOtherDebt AND NOT isNoDebt AND sale <> ?`,
      bill.id,
      editedBill,
    ) ?? 0;
  return sum([billBalance(bill), settledMoney(bill.id, editedBill), -given]);
}

const marksOf = (billId: number) =>
  rows<Flow>(
    "SELECT what, a, c, num FROM flow WHERE bill = ? AND b = 0 AND what IN ('repaid', 'letOff')",
    billId,
  );

/** A debt that another bill has settled for good is part of it, and so is what had been paid of it before. */
export const isVerified = ({ id, verifiedBy }: Bill) =>
  Boolean(
    verifiedBy ||
      value(
        `SELECT count(*) FROM rec WHERE json_extract(data, '$.verifiedBy') NOT IN (0, ?1) AND id IN (
           SELECT sale FROM debtMark WHERE bill = ?1
           UNION ALL SELECT bill FROM debtMark WHERE sale = ?1)`,
        id,
      ),
  );

/** What a customer owed when a bill was made, the oldest debt first. */
function debtsBefore({ id, compId, form }: Bill, session: Session) {
  const chosen = String(form.fin?.verifyBillIds ?? '').split(',');
  const open = new Map([[compId, -Math.min(0, countedBy(compId, 'balance', compId))]]);
  for (const bill of records('sale', { compId, flag: 1, idLt: id }, session) as Bill[]) {
    // What the bill had settled before it was changed is open again.
    const isSettled = bill.verifiedBy && bill.verifiedBy !== id;
    if (isSettled || chosen.includes(String(bill.id))) continue;
    // Goods that came back are owed no more.
    const debt = isRefund(bill) ? bill.relBillId : bill.id;
    if (debt === bill.id || open.has(debt)) {
      open.set(debt, sum([open.get(debt) ?? 0, -billBalance(bill)]));
    }
  }
  return Array.from(open, ([a, num]) => ({
    a,
    num: num > 0 ? sum([num, -settledMoney(a, id)]) : 0,
  }));
}

/** The sales of goods that came back with a bill, and those of others for which they had been exchanged. */
function soldBefore({ id, relBillId }: Bill, used: readonly Flow[]) {
  const lines = JSON.stringify(used.map(({ a }) => a));
  const sales = new Set([
    relBillId,
    ...rows<{ bill: number }>(
      'SELECT bill FROM line WHERE id IN (SELECT value FROM json_each(?))',
      lines,
    ).map(({ bill }) => bill),
  ]);
  // A set also hands out what is added while it is gone through.
  for (const sale of sales) {
    if (sale && sale !== id) for (const origin of originsOf(sale)) sales.add(origin.sale);
  }
  return sales;
}

const usedBy = (billId: number) =>
  rows<Flow>("SELECT what, a, b, num FROM flow WHERE bill = ? AND what = 'returned'", billId);

/**
 * Money that a customer leaves beyond what a bill costs settles his debts: first those for goods that came
 * back on it, then the oldest. What is let off with it is missing from the newest ones.
 */
export function settledDebts(bill: Bill, session: Session, used = usedBy(bill.id)): Flow[] {
  const credit = billBalance(bill);
  if (credit <= 0) return [];
  const debts = debtsBefore(bill, session);
  const take = (what: 'repaid' | 'letOff', money: number, from: typeof debts) => {
    let rest = money;
    return from.flatMap((debt): Flow[] => {
      const num = Math.min(rest, Math.max(0, debt.num));
      rest = sum([rest, -num]);
      debt.num = sum([debt.num, -num]);
      return num > 0 ? [{ what, a: debt.a, num }] : [];
    });
  };
  const own = isRefund(bill) ? debts.filter(({ a }) => a === bill.relBillId) : [];
  const ownDebt = sum(take('repaid', credit, own).map(({ num }) => num));
  const origins = soldBefore(bill, used);
  const isCollection = bill.srcType === BillRecordType.CollectionBill;
  const off = isCollection ? Math.min(credit, -bill.due) : 0;
  const fixed = marksOf(bill.id).filter(({ a }) => find('sale', a, session)?.verifiedBy);
  const left = (what: 'repaid' | 'letOff', money: number) =>
    sum([money, ...fixed.filter((mark) => mark.what === what).map(({ num }) => -num)]);
  return [
    ...fixed,
    ...take('letOff', left('letOff', off), debts.toReversed()),
    ...take('repaid', left('repaid', sum([credit, -off, -ownDebt])), [
      ...debts.filter(({ a }) => origins.has(a)),
      ...debts,
    ]),
  ];
}

/**
 * A bill on which goods came back after some of their price had been let off, by this bill, or by a later one only
 * of what hadn't come back with this one.
 */
export const returnedSinceLetOff = (billId: number) =>
  row<{ billNo: string }>(
    `SELECT json_extract(rec.data, '$.billNo') billNo FROM debtMark off
     JOIN line bought ON bought.bill = off.sale
     JOIN rec ON rec.id > off.bill AND rec.id IN (
       SELECT bill FROM line WHERE relId = bought.id AND relId > 0 AND flag = 1
       UNION ALL SELECT bill FROM returnedPiece WHERE soldLine = bought.id)
     WHERE off.what = 'letOff' AND (off.bill = ?1
       OR off.bill > ?1 AND off.sale IN (SELECT value FROM json_each(?2))) LIMIT 1`,
    billId,
    JSON.stringify(originsOf(billId).map(({ sale }) => sale)),
  )?.billNo;
