import { stores } from '../../core/stores';
import type { GoodsItem } from '../../db/GoodsItem';

const RETAIL = 1;

export const priceOfType = (goodsItem: GoodsItem, type: number) =>
  Number(goodsItem.skuItem?.[`stdprice${type as 1}`] ?? goodsItem[`price${type as 1}`] ?? 0);

/** The type of price that a sale at `billPriceType` asks for the goods. */
export function wantedPriceType({ special }: GoodsItem, billPriceType: number) {
  const { enableMultiplePrice, systemParam, defaultPriceType } = stores.commonStore;
  if (!enableMultiplePrice) return RETAIL;
  return special === 1
    ? Number(systemParam.sales_special_stdprice || defaultPriceType)
    : billPriceType;
}

/** The type at which they are sold: where nobody has entered the wanted price, they cost the retail one. */
export function salePriceType(goodsItem: GoodsItem, billPriceType: number) {
  const wanted = wantedPriceType(goodsItem, billPriceType);
  return priceOfType(goodsItem, wanted) > 0 ? wanted : RETAIL;
}
