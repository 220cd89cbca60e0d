import type { Session } from '../core/people/session';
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
    ...records('chainTransfer', { flag: 1, inOutFlag: 1, inShopId: toShop }, session),
  ];
  return moves.flatMap(({ otherShopId, inShopId, billDetails }) =>
    (billDetails as SentLine[]).map((line) => ({
      ...line,
      tenantSpuId: Number(line.tenantSpuId),
      toShop: otherShopId ?? inShopId,
    })),
  );
}
