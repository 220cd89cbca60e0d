import type { Bill } from '../core/billKinds';
import { rows } from '../core/db';
import { addFlows } from '../core/ledger';
import { get } from '../core/record';
import { debtMarks } from './debtMarks';
import { usedPurchases } from './lastBought';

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
