import { BillRecordType } from '../../src/bill/BillRecordType';
import { linesOf } from '../bill/billLines';
import { billBalance } from '../bill/billMoney';
import type { Bill } from '../core/billKinds';
import type { Session } from '../core/people/session';
import { sum } from '../core/records/amounts';
import { rows, run } from '../core/records/db';
import { addFlows, type Flow } from '../core/records/ledger';
import { get, records } from '../core/records/record';
import { goodsLeft } from './goodsLeft';
import { moneyLeft } from './moneyBack';
import { settledDebts } from './settledDebts';

/** The bills on which goods of a sale were exchanged for others, and where these went, before another one. */
function exchangedOn(saleId: number, before: number) {
  const bills = new Set([saleId]);
  // A set also hands out what is added while it is gone through.
  for (const bill of bills) {
    for (const later of rows<{ bill: number }>(
      `SELECT DISTINCT used.bill FROM line JOIN returnedPiece used ON used.soldLine = line.id
       WHERE line.bill = ? AND used.bill < ?`,
      bill,
      before,
    )) {
      bills.add(later.bill);
    }
  }
  return bills;
}

/**
 * Whatever is let off, goods bring back less. Where those of the debt are gone, these are the goods that the
 * customer got for them. Who has spent a recharge that was cancelled owes it for what he bought with it.
 */
function cheaperGoods(bill: Bill, marks: readonly Flow[], session: Session): Flow[] {
  if (bill.srcType !== BillRecordType.CollectionBill) return [];
  const letOff = marks.filter(({ what }) => what === 'letOff');
  const sales = records('sale', { compId: bill.compId, flag: 1, idLt: bill.id }, session) as Bill[];
  const rooms = new Map<number, number>();
  const roomIn = (sale: Bill) => {
    const known = rooms.get(sale.id);
    if (known !== undefined) return known;
    const { left } = goodsLeft(sale, linesOf(sale.id), session, bill.id);
    // Gift money comes back whole.
    const gift = -moneyLeft(sale, session).gift;
    return Math.max(0, sum([...[...left.values()].map(({ money }) => money), gift]));
  };
  const lower = (money: number, from: readonly Bill[], mark: Pick<Flow, 'b' | 'c'>) => {
    let rest = money;
    const parts = from.flatMap((sale): Flow[] => {
      const room = rest > 0 ? roomIn(sale) : 0;
      const num = Math.min(rest, room);
      if (num <= 0) return [];
      rest = sum([rest, -num]);
      rooms.set(sale.id, sum([room, -num]));
      return [{ what: 'letOff', a: sale.id, ...mark, num }];
    });
    return { parts, rest };
  };
  const latest = sales.toReversed();
  const gone = letOff.flatMap(({ a, num }) => {
    const own = sales.filter(({ id }) => id === a);
    return own.length ? { a, num: lower(num, own, {}).rest } : [];
  });
  const beyond = sum([Math.min(billBalance(bill), -bill.due), ...letOff.map(({ num }) => -num)]);
  return [
    ...gone.flatMap(({ a, num }) => {
      const bills = num > 0 ? exchangedOn(a, bill.id) : new Set<number>();
      const followers = latest.filter(({ id }) => bills.has(id));
      return lower(num, [...followers, ...latest], { b: 1 }).parts;
    }),
    ...lower(beyond, latest, { c: 1 }).parts,
  ];
}

/** What a bill pays and lets off of older debts, and which goods are cheaper for it. */
export function debtMarks(bill: Bill, session: Session, used?: Flow[]) {
  const marks = settledDebts(bill, session, used);
  return [...marks, ...cheaperGoods(bill, marks, session)];
}

/**
 * A debt has changed: what had settled it is there for others again. What it has paid itself may be owed again,
 * and later money may have gone to other debts, or to none, only because of that. What another bill has settled
 * for good stays part of it.
 */
export function settleAnew({ id, compId }: Bill, session: Session) {
  // What it settles itself is part of it with all its money, and hasn't paid any of it before.
  run(
    `DELETE FROM flow WHERE what = 'repaid' AND a = ?1 AND bill IN (
       SELECT id FROM rec WHERE json_extract(data, '$.verifiedBy') = ?1)`,
    id,
  );
  for (const { bill } of rows<{ bill: number }>(
    `SELECT bill FROM debtMark WHERE sale = ?1
     UNION SELECT id FROM rec WHERE kind = 'sale' AND json_extract(data, '$.compId') = ?2 AND flag = 1
     AND id > ?1 AND ?2 > 0 AND NOT ifnull(json_extract(data, '$.verifiedBy'), 0)
     AND EXISTS (SELECT 1 FROM flow WHERE bill = rec.id AND what IN ('balance', 'repaid'))
     AND NOT EXISTS (SELECT 1 FROM flow WHERE bill = rec.id AND what = 'letOff')
     ORDER BY bill`,
    id,
    compId,
  )) {
    const settling = get('sale', bill, session) as Bill;
    const marks = settledDebts(settling, session);
    run("DELETE FROM flow WHERE bill = ? AND what IN ('repaid', 'letOff')", bill);
    addFlows(bill, settling.proDate, [...marks, ...cheaperGoods(settling, marks, session)]);
  }
}
