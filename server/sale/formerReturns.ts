import type { Bill } from '../core/billKinds';
import { ownerOfShop } from '../core/people/session';
import { rows } from '../core/records/db';
import { addFlows } from '../core/records/ledger';
import { get } from '../core/records/record';
import { usedPurchases } from './lastBought';

/** Sales didn't know once which of their goods came back on other bills. Their money goes back by it. */
export function noteFormerReturns() {
  for (const { id, unitId, shopId } of rows<Pick<Bill, 'id' | 'unitId' | 'shopId'>>(
    `SELECT id, unitId, shopId FROM rec WHERE kind = 'sale' AND flag = 1
     AND json_extract(data, '$.compId') > 0 ORDER BY id`,
  )) {
    const session = ownerOfShop({ unitId, shopId });
    const bill = get('sale', id, session) as Bill;
    addFlows(id, bill.proDate, usedPurchases(bill, session));
  }
}
