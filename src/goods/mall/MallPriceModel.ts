import type { MallPriceMap } from '../props/GoodsPropsAdjustApi';

/** How one of the mall's prices follows from a price of the shop. */
export class MallPriceModel implements MallPriceMap {
  id = 0;
  ver?: number;
  flag = 1;
  /** The price of the mall that is made here. */
  mallPriceTypeId = 0;
  mallPriceTypeName = '';
  localPriceTypeId?: number;
  percentage?: number;
  addition?: number;
  pricedec?: number;

  constructor(row: Partial<MallPriceModel>) {
    Object.assign(this, row);
  }
}
