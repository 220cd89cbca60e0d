import type { Session } from '../core/people/session';
import { rows } from '../core/records/db';
import { type Rec, records } from '../core/records/record';

interface SentLine {
  tenantSpuId: number;
  colorId: number;
  sizeId: number;
  commitNum: number;
  /** Where they are awaited. */
  toShop: number;
}

/** Goods that have left one shop and not reached the other: no shop's stock counts them meanwhile. */
export function goodsUnderWay(session: Session, toShop?: number): SentLine[] {
  const moves: Rec<'transfer' | 'chainTransfer'>[] = [
    ...records('transfer', { flag: 1, otherShopId: toShop }, session),
    // What a shop has sent back doesn't come to it any more.
    ...records('chainTransfer', { flag: 1, inOutFlag: 1, inShopId: toShop }, session).filter(
      ({ side, receivedDate }) => side !== 'in' || !receivedDate,
    ),
  ];
  return moves.flatMap(({ otherShopId, inShopId, billDetails }) =>
    (billDetails as SentLine[]).map((line) => ({
      ...line,
      tenantSpuId: Number(line.tenantSpuId),
      toShop: otherShopId ?? inShopId,
    })),
  );
}

/** The styles on orders of which something is still to come, or to go out. */
export const orderedGoods = ({ unitId }: Session) =>
  rows<{ id: number }>(
    `SELECT DISTINCT line.tenantSpuId id FROM line JOIN rec ON rec.id = line.bill
     WHERE line.kind IN ('purchaseOrder', 'order') AND line.unitId = ? AND rec.flag = 1
     AND ifnull(json_extract(rec.data, '$.doneFlag'), 0) IN (0, 1)`,
    unitId,
  ).map(({ id }) => id);
