import type { Session } from '../core/people/session';
import { rows } from '../core/records/db';
import { annotate } from '../core/records/record';

/**
 * A supplier can give a bill to another customer when its goods are in stock: then the note of it has a flag of 0, and
 * the bill waits for whoever it is meant for now. That can be another shop of the same business. Without an id this
 * looks at all bills.
 */
export function followCustomers(billId = 0) {
  for (const { id, unitId, isMeant } of rows<{ id: number; unitId: number; isMeant: number }>(
    `SELECT * FROM (
      SELECT done.id, done.unitId, done.flag, buyer.id IS NOT NULL isMeant
      FROM rec done JOIN rec sale ON sale.id = json_extract(done.data, '$.billId')
      LEFT JOIN rec buyer ON buyer.id = json_extract(sale.data, '$.compId')
        AND buyer.kind = 'sc_user_cust' AND json_extract(buyer.data, '$.buyerUnitId') = done.unitId
        AND ifnull(json_extract(buyer.data, '$.buyerShopId'), done.shopId) IN (0, done.shopId)
      WHERE done.kind = 'receiptDone' AND done.flag IN (0, 1) AND sale.kind IN ('sale', 'order')
      AND (?1 = 0 OR sale.id = ?1)
    ) WHERE flag <> isMeant`,
    billId,
  )) {
    annotate('receiptDone', id, { flag: isMeant }, { unitId } as Session);
  }
}
