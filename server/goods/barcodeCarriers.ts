/*
 * Finds the goods that hold given barcodes within one unit, and words the message for a barcode
 * that is taken.
 */
import type { Session } from '../core/people/session';
import { rows } from '../core/records/db';
import { find } from '../core/records/record';

/** Which goods carry some barcodes; deleted ones have given theirs back. */
export function barcodeCarriers(barcodes: string[], { unitId }: Session) {
  // `CROSS JOIN` makes SQLite start from the wanted barcodes and look each up in the index.
  // Stopped goods (flag 0) still hold theirs.
  const found = rows<{ barcode: string; id: number }>(
    `SELECT json_extract(detail.data, '$.barcode') barcode, style.id
     FROM json_each(?) wanted CROSS JOIN rec detail INDEXED BY rec_by_barcode
       ON detail.kind = 'dres_style_detail' AND json_extract(detail.data, '$.barcode') = wanted.value
     JOIN rec style ON style.id = json_extract(detail.data, '$.tenantSpuId')
     WHERE detail.unitId = ? AND detail.flag = 1 AND style.flag >= 0`,
    JSON.stringify(barcodes),
    unitId,
  );
  // A barcode without a carrier has no entry; if several goods carry one, the last row counts.
  return new Map(found.map(({ barcode, id }) => [barcode, id]));
}

/** Says whose barcode it is. */
export function barcodeTaken(barcode: string, carrier: number, session: Session) {
  const style = find('dres_style', carrier, session);
  return `条码${barcode}已被其他货品使用：${style?.name}（${style?.code}）`;
}
