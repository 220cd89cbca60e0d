import { BillRecordType } from '../../src/bill/BillRecordType';
import type { Bill } from '../core/billKinds';
import { ownerOfShop } from '../core/people/session';
import { rows } from '../core/records/db';
import { get } from '../core/records/record';
import { giveReturn } from './sellers';

/** Returns counted once against whoever had taken the goods back. Those that somebody was given stay his. */
export function giveFormerReturns() {
  for (const { id, unitId, sale } of rows<{ id: number; unitId: number; sale: number }>(
    `SELECT id, unitId, json_extract(data, '$.relBillId') sale FROM rec
     WHERE kind = 'sale' AND flag = 1 AND json_extract(data, '$.relBillId') > 0
     AND json_extract(data, '$.srcType') = ${BillRecordType.SaleReturnBill}
     AND json_extract(data, '$.ownerId') = json_extract(data, '$.createdBy')`,
  )) {
    const session = ownerOfShop({ unitId });
    giveReturn(id, get('sale', sale, session) as Bill, session);
  }
}
