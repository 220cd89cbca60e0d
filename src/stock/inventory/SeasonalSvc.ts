/*
 * Names the server calls for seasonal stock: one lists its goods, the others move goods there and
 * back.
 */
import type { GoodsRow } from '../../goods/GoodsRow';
import { operation, type Rows } from '../../net/operation';

/**
 * Both moves get a minute; the list has no timeout of its own here.
 */
const MOVE_TIMEOUT_MS = 60_000;

export const SeasonalSvc = {
  list: operation<Rows<GoodsRow>>('vx-dres-spu-listInSeasonalInv'),
  putAway: operation<{ totalNum: number }>('vx-inv-trans-toSeasonalInv', {
    timeout: MOVE_TIMEOUT_MS,
  }),
  bringBack: operation<{ totalNum: number }>('vx-inv-trans-backFromSeasonalInv', {
    timeout: MOVE_TIMEOUT_MS,
  }),
};
