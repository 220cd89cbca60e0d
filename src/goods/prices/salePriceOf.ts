import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { shownPriceType } from '../../core/rights/shownPriceType';
import { stores } from '../../core/stores';
import { HIDDEN } from '../../core/texts/hidden';
import { moneyText } from '../../core/texts/moneyText';
import type { GoodsRow } from '../GoodsRow';
import { soldPrice } from './soldPrice';

export type PricedGoods = Pick<
  GoodsRow,
  'special' | 'stdprice1' | 'stdprice2' | 'stdprice3' | 'stdprice4' | 'stdprice5'
>;

/** The price that a goods list shows, if the user may see it. */
export function salePriceOf(goods: PricedGoods): number | string {
  const field = `stdprice${shownPriceType(goods)}` as const;
  return PermissionSvc.hasPermission(Features.goods[field]) ? goods[field] : HIDDEN;
}

/** Goods that no list of the server gave, with what the till asks for them where lists show it. */
export function asListed<Goods extends PricedGoods>(goods: Goods): Goods {
  const type = shownPriceType(goods);
  const price = soldPrice(goods, type, stores.commonStore.sellingPriceType);
  return { ...goods, [`stdprice${type}`]: price };
}

/** The same to read. */
export function salePriceText(goods: PricedGoods): string {
  const price = salePriceOf(goods);
  return price === HIDDEN ? price : moneyText(Number(price));
}

/** What may stand on a picture for customers: nothing where the user may not see the price, or there is none. */
export function priceForCustomers(goods: PricedGoods): string {
  const price = Number(salePriceOf(goods));
  return price ? moneyText(price) : '';
}
