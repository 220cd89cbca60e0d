import { row } from '../core/db';
import type { Session } from '../core/session';

const GIFT = 2;

export interface Wanted {
  tenantSpuId: unknown;
  colorId?: unknown;
  sizeId?: unknown;
  compId?: unknown;
  /** Only bills older than this one count. */
  before?: number;
}

/** The line of the sale with which the customer last got a piece that he still has. */
export const lastBought = (
  { tenantSpuId, colorId, sizeId, compId, before = Number.MAX_SAFE_INTEGER }: Wanted,
  { unitId }: Session,
) =>
  row<{ bill: number; id: number }>(
    `SELECT bill, id FROM line WHERE tenantSpuId = ? AND unitId = ? AND kind = 'sale' AND flag = 1
     AND num > 0 AND colorId = ? AND sizeId = ? AND compId = ? AND compId > 0
     AND bill < ?
     AND num > (SELECT ifnull(-sum(back.num), 0) FROM line back
       WHERE back.relId > 0 AND back.relId = line.id AND back.flag = 1)
     ORDER BY typeId = ${GIFT}, id DESC LIMIT 1`,
    Number(tenantSpuId),
    unitId,
    Number(colorId) || 0,
    Number(sizeId) || 0,
    Number(compId) || 0,
    before,
  );
