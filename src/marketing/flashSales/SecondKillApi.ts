import type { GoodsRow } from '../../goods/GoodsRow';
import type { PricedGoods } from '../../goods/prices/salePriceOf';
import { operation, type Rows } from '../../net/operation';
import type { ActGroupFlag } from '../activities/ActivityApi';

export type FlashGoods = Pick<GoodsRow, 'tenantSpuId' | 'name' | 'code' | 'docId'> & PricedGoods;

/** One of the goods at a price for some hours. */
export interface FlashSale {
  id: number;
  ver?: number;
  groupFlag: ActGroupFlag;
  /** "YYYY-MM-DD HH:mm:ss". */
  startDate: string;
  endDate: string;
  /** "1" limits what one customer can buy. */
  limitFlag: string;
  limitNum: string;
  goodsItem: FlashGoods;
  execNum: number;
  stockNum: number;
}

export interface SaleFigure {
  title: string;
  value: number | string;
}

export const SecondKillApi = {
  page: operation<Rows<FlashSale>>('vx-act-secondKill-list'),
  load: operation<FlashSale>('vx-act-secondKill-get'),
  save: operation<{ val: number; ver?: number }>('vx-act-secondKill-save'),
  end: operation('vx-act-secondKill-disable'),
  figures: operation<Rows<SaleFigure>>('vx-act-secondKill-stat'),
};
