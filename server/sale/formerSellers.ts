import { BillRecordType } from '../../src/bill/BillRecordType';
import { noteSold } from '../bill/sold';
import type { Bill } from '../core/billKinds';
import { rows, run } from '../core/records/db';
import { annotate, get } from '../core/records/record';

/** Returns counted once against whoever had taken the goods back. Those that somebody was given stay his. */
export function giveFormerReturns() {
  for (const { id, unitId, sale } of rows<{ id: number; unitId: number; sale: number }>(
    `SELECT id, unitId, json_extract(data, '$.relBillId') sale FROM rec
     WHERE kind = 'sale' AND flag = 1 AND json_extract(data, '$.relBillId') > 0
     AND json_extract(data, '$.srcType') = ${BillRecordType.SaleReturnBill}
     AND json_extract(data, '$.ownerId') = json_extract(data, '$.createdBy')`,
  )) {
    const session = { id: '', unitId, shopId: 0, userId: 0, isBoss: true, origin: '' };
    const { ownerId, ownerIds } = get('sale', sale, session);
    const refund = annotate('sale', id, { ownerId, ownerIds }, session) as Bill;
    run('UPDATE line SET ownerId = ? WHERE bill = ?', ownerId, id);
    noteSold(refund, session);
  }
}
