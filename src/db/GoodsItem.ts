import type { Sku } from './tables/Sku';

/**
 * A style, or one colour and size of it, as pickers show it and bill lines keep it: a plain record
 * that survives a draft stored as JSON.
 */
export class GoodsItem {
  /** Style, colour and size id joined by "_"; a missing colour or size is 0. */
  key = '';
  spuID = 0;
  tenantSpuId = 0;
  code = '';
  name = '';
  /** The style's colours and sizes: code values joined by ",". */
  colorIDs = '';
  sizeIDs = '';
  price1 = 0;
  price2 = 0;
  price3 = 0;
  price4 = 0;
  price5 = 0;
  purchasePrice = 0;
  docId = '';
  classId = 0;
  suppId = 0;
  brandId = 0;
  seasonId = 0;
  unit = 0;
  unitName = '';
  special = 0;
  isSpecialPrice = false;
  discount: number | null = null;
  marketDate: number | null = null;
  servFlag = 0;
  isServGoods = false;
  priceBySku = false;
  colorID?: number;
  colorName?: string;
  sizeID = 0;
  sizeName?: string;
  skuItem?: Sku;
  providerName?: string;
  barcode?: string;

  /** Filled by the bill editors and pickers. */
  lastPrice?: number | string | null;
  returnPrice?: number | null;
  /** How many of 1 are taken for others that come back, and what part of their list price those had cost beside offers. */
  exchanged?: { share: number; rate: number };
  buyCount?: number;
  stockNum?: number;
  soldNum?: number;
  repFlag?: number;
  imageURL?: string;
  vxDocCaptions?: unknown;

  constructor(values: Partial<GoodsItem> = {}) {
    Object.assign(this, values);
    this.key = `${this.spuID}_${this.colorID ?? 0}_${this.sizeID}`;
    this.isSpecialPrice = this.special === 1;
    this.isServGoods = this.servFlag === 1;
  }

  /** An independent copy, on wish of another colour or size. */
  static copy(item: Partial<GoodsItem>, changes?: Partial<GoodsItem>) {
    return new GoodsItem({ ...item, ...changes });
  }
}
