import { stores } from '../../core/stores';
import type { GoodsItem } from '../../db/GoodsItem';
import { soldPriceType } from '../../goods/prices/soldPrice';

const RETAIL = 1;

export const priceOfType = (goodsItem: GoodsItem, type: number) =>
  Number(goodsItem.skuItem?.[`stdprice${type as 1}`] ?? goodsItem[`price${type as 1}`] ?? 0);

/** The type of price that somebody has chosen once, or the usual one where it was stopped since. */
export function priceTypeInUse(chosen: number) {
  const { commonStore, priceTypeStore } = stores;
  const isStopped = priceTypeStore.priceList.some(
    ({ codeValue, flag }) => Number(codeValue) === chosen && flag !== 1,
  );
  return isStopped ? commonStore.sellingPriceType : chosen;
}

/** The type of price that a sale at `billPriceType` asks for the goods. */
export function wantedPriceType({ special }: GoodsItem, billPriceType: number) {
  const { enableMultiplePrice, systemParam, sellingPriceType } = stores.commonStore;
  if (!enableMultiplePrice) return RETAIL;
  return special === 1
    ? priceTypeInUse(Number(systemParam.sales_special_stdprice || sellingPriceType))
    : priceTypeInUse(billPriceType);
}

/** The type at which it sells them: not all goods have a price of the wanted one. */
export function salePriceType(goodsItem: GoodsItem, billPriceType: number) {
  const wanted = wantedPriceType(goodsItem, billPriceType);
  const priceOf = (type: number) => priceOfType(goodsItem, type);
  return soldPriceType(priceOf, wanted, stores.commonStore.sellingPriceType);
}
