import { billBalance } from '../bill/billMoney';
import type { Bill } from '../core/billKinds';
import { sum } from '../core/records/amounts';
import { rows, run } from '../core/records/db';
import { addFlows } from '../core/records/ledger';
import { get } from '../core/records/record';
import { debtMarks } from './debtMarks';
import { usedPurchases } from './lastBought';
import { settledMoney } from './settledDebts';

/**
 * Sales didn't know once which of their goods came back on other bills, and what was paid or let off of
 * their debts later. Their money goes back by it.
 */
export function noteFormerMarks() {
  for (const { id, unitId, shopId } of rows<Pick<Bill, 'id' | 'unitId' | 'shopId'>>(
    `SELECT id, unitId, shopId FROM rec WHERE kind = 'sale' AND flag = 1
     AND json_extract(data, '$.compId') > 0 ORDER BY id`,
  )) {
    const session = { id: '', unitId, shopId, userId: 0, isBoss: true, origin: '' };
    const bill = get('sale', id, session) as Bill;
    const used = usedPurchases(bill, session);
    addFlows(id, bill.proDate, [...used, ...debtMarks(bill, session, used)]);
  }
}

/**
 * What was let off beyond a debt counted as part of it once. It came last, when nothing was owed any more. Where the
 * collection is settled already, it was settled without that money: then it stays with the sale.
 */
export function noteFormerExcess() {
  for (const { id, unitId } of rows<Pick<Bill, 'id' | 'unitId'>>(
    `SELECT id, unitId FROM rec WHERE kind = 'sale'
     AND id IN (SELECT sale FROM debtMark WHERE what = 'letOff' AND NOT isOtherDebt AND NOT isNoDebt)`,
  )) {
    const session = { id: '', unitId, shopId: 0, userId: 0, isBoss: true, origin: '' };
    const owed = Math.max(0, -billBalance(get('sale', id, session) as Bill));
    let excess = sum([settledMoney(id), -owed]);
    const marks = "what = 'letOff' AND a = ? AND b = 0 AND c = 0";
    for (const { bill, proDate, num } of rows<{ bill: number; proDate: string; num: number }>(
      `SELECT bill, proDate, sum(num) num FROM flow WHERE ${marks} AND NOT EXISTS (
         SELECT 1 FROM rec WHERE id = flow.bill AND json_extract(data, '$.verifiedBy') > 0)
       GROUP BY bill ORDER BY bill DESC`,
      id,
    )) {
      const part = Math.min(num, excess);
      if (part <= 0) break;
      excess = sum([excess, -part]);
      run(`DELETE FROM flow WHERE ${marks} AND bill = ?`, id, bill);
      addFlows(bill, proDate, [
        { what: 'letOff', a: id, num: sum([num, -part]) },
        { what: 'letOff', a: id, c: 1, num: part },
      ]);
    }
  }
}
