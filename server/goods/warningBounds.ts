import type { Session } from '../core/people/session';
import { onWrite, rows } from '../core/records/db';

export interface SkuBounds {
  tenantSpuId: number;
  colorId: number;
  sizeId: number;
  /** 0 where there is no such bound. */
  lower: number;
  upper: number;
}

let known = new Map<number, Map<number, SkuBounds>>();

const boundsIn = (record: Record<string, unknown>): SkuBounds => ({
  tenantSpuId: Number(record.tenantSpuId),
  colorId: Number(record.colorId) || 0,
  sizeId: Number(record.sizeId) || 0,
  lower: Number(record.invWarningLower) || 0,
  upper: Number(record.invWarningUpper) || 0,
});

onWrite((kind, record) => {
  if (kind === '') known = new Map();
  const bounds = kind === 'dres_style_detail' && record && known.get(Number(record.unitId));
  if (!bounds) return;
  const found = boundsIn(record);
  if (record.flag === 1 && (found.lower || found.upper)) bounds.set(Number(record.id), found);
  else bounds.delete(Number(record.id));
});

/** Between which numbers the stock of colours and sizes should stay: only those that have a bound. */
export function skuBounds({ unitId }: Session): SkuBounds[] {
  let bounds = known.get(unitId);
  if (!bounds) {
    const found = rows<{ id: number; data: string }>(
      `SELECT id, data FROM rec WHERE kind = 'dres_style_detail' AND unitId = ? AND flag = 1
       AND (json_extract(data, '$.invWarningLower') > 0 OR json_extract(data, '$.invWarningUpper') > 0)`,
      unitId,
    );
    bounds = new Map(found.map(({ id, data }) => [id, boundsIn(JSON.parse(data))]));
    known.set(unitId, bounds);
  }
  return [...bounds.values()];
}
