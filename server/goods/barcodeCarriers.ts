import { rows } from '../core/db';
import type { Session } from '../core/session';

/** Which goods carry some barcodes; deleted ones have given theirs back. */
export function barcodeCarriers(barcodes: string[], { unitId }: Session) {
  const found = rows<{ barcode: string; id: number }>(
    `SELECT json_extract(detail.data, '$.barcode') barcode, style.id
     FROM json_each(?) wanted JOIN rec detail
       ON detail.kind = 'dres_style_detail' AND json_extract(detail.data, '$.barcode') = wanted.value
     JOIN rec style ON style.id = json_extract(detail.data, '$.tenantSpuId')
     WHERE detail.unitId = ? AND detail.flag = 1 AND style.flag >= 0`,
    JSON.stringify(barcodes),
    unitId,
  );
  return new Map(found.map(({ barcode, id }) => [barcode, id]));
}
