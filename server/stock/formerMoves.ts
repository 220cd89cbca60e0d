import { CHANGE } from '../bill/billChanges';
import { UNSOLD } from '../bill/unsold';
import { run } from '../core/records/db';

/** Of a line in the list of changes: a former value (`ov`) or a new one (`nv`), as a number. */
const noted = (field: string, side: string) =>
  `CAST(json_extract(line.value, '$.${field}.${side}.val') AS REAL)`;
const numIn = (side: string) => `ifnull(${noted('num', side)}, 0)`;

const SKU_FIELDS = ['tenantSpuId', 'colorId', 'sizeId'];
const changedSku = SKU_FIELDS.map(
  (field) => `coalesce(${noted(field, 'nv')}, ${noted(field, 'ov')}, 0)`,
);
const sentSku = SKU_FIELDS.map((field) => `ifnull(json_extract(line.value, '$.${field}'), 0)`);

/** What older bills gave a shop during a check that it began with a former program, as far as that noted it. */
export function noteFormerMoves() {
  run(`INSERT INTO checkMove
    WITH changed AS (
      SELECT bill.id bill, bill.shopId, iif(bill.kind = 'sale', 1, -1) direction, change.data,
        json_extract(change.data, '$.createdDate') at,
        json_extract(change.data, '$.typeId') = ${CHANGE.invalidate} isCancelled
      FROM rec change JOIN rec bill ON bill.id = json_extract(change.data, '$.modelId')
      WHERE change.kind = 'billChange' AND change.flag = 1 AND bill.kind IN ('sale', 'purchase')
        AND ifnull(json_extract(bill.data, '$.settledAs'), '') <> '${UNSOLD}'
    ), transfer AS (
      SELECT id, shopId, flag, data, json_extract(data, '$.updatedDate') at FROM rec
      WHERE kind IN ('transfer', 'chainTransfer')
    ), moved(shopId, at, tenantSpuId, colorId, sizeId, bill, num) AS (
      SELECT changed.shopId, at, tenantSpuId, colorId, sizeId, bill, direction * num
      FROM changed JOIN line USING(bill) WHERE isCancelled
      UNION ALL
      SELECT shopId, at, ${changedSku.join()}, bill, direction * (${numIn('ov')} - ${numIn('nv')})
      FROM changed, json_each(data, '$.details') part, json_each(part.value) line
      WHERE NOT isCancelled
      UNION ALL
      SELECT shopId, at, ${sentSku.join()}, transfer.id, json_extract(line.value, '$.commitNum')
      FROM transfer, json_each(data, '$.billDetails') line
      WHERE flag < 0 AND ifnull(json_extract(data, '$.side'), 'out') = 'out'
      UNION ALL
      SELECT move.shopId, at, tenantSpuId, colorId, sizeId, bill, num
      FROM transfer JOIN stockMove move ON bill = transfer.id WHERE num > 0
    )
    SELECT plan, tenantSpuId, colorId, sizeId, bill, total(num) FROM (
      SELECT *, (SELECT max(id) FROM rec WHERE kind = 'checkPlan' AND rec.shopId = moved.shopId
        AND json_extract(data, '$.createdDate') <= at) plan
      FROM moved
    ) WHERE plan > bill GROUP BY plan, tenantSpuId, colorId, sizeId, bill
    -- Bringing the file up to date can have moved some, too.
    ON CONFLICT DO UPDATE SET num = num + excluded.num`);
}
