import type { SoldGoods } from '../editor/BillApiSvc';
import { goodsKeyOf } from '../editor/styleMap';

/** What a customer bought before of one colour and size. */
export class SaleNumAndRepItem {
  tenantSpuId = 0;
  colorId = 0;
  sizeId = 0;
  /** In how many sales. */
  salesRecordNum = 0;
  /** Pieces that weren't brought back, where the server counts them. */
  num?: number = undefined;

  constructor(row: SoldGoods) {
    Object.assign(this, row);
  }

  get key() {
    return goodsKeyOf(this);
  }
}
