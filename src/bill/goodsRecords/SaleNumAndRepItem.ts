import type { Json } from '../../core/Json';

/** What a customer bought before of one colour and size. */
export class SaleNumAndRepItem {
  tenantSpuId = 0;
  colorId = 0;
  sizeId = 0;
  /** In how many sales. */
  salesRecordNum = 0;
  /** Pieces that weren't brought back. */
  num = 0;

  constructor(row: Json) {
    Object.assign(this, row);
  }

  get key() {
    return [this.tenantSpuId, this.colorId || 0, this.sizeId || 0].join('_');
  }
}
