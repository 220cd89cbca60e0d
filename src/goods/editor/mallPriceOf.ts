import { stores } from '../../core/stores';
import { methodOfCode } from '../mall/mallRounding';
import { derivedPrice } from '../prices/derivedPrice';
import { PriceIntegerMethod } from '../prices/PriceIntegerMethod';
import type { GoodsEditStore } from './GoodsEditStore';

/** The shop's price from which that of the mall follows; nothing while the shop has chosen none. */
export const baseOfMallPrice = () => {
  const { localPriceTypeId } = stores.priceTypeStore.mallPriceItem;
  return localPriceTypeId ? `stdprice${localPriceTypeId}` : undefined;
};

/** What goods cost in the shop's mall, by its rule for all goods. */
export function mallPriceOf(store: Pick<GoodsEditStore, 'getPropertyFormValue'>) {
  const base = store.getPropertyFormValue(baseOfMallPrice() ?? '');
  if (base === undefined) return undefined;
  const { percentage: ratio, addition: amount, pricedec } = stores.priceTypeStore.mallPriceItem;
  const method = pricedec ? methodOfCode(Number(pricedec)) : PriceIntegerMethod.None;
  return derivedPrice(Number(base), { ratio, amount, method }, stores.commonStore.priceScale);
}
