import { SystemParamKeys } from '../../core/parameters/SystemParamKeys';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { moneyText } from '../../core/texts/moneyText';
import type { GoodsRow } from '../GoodsRow';

const HIDDEN = '***';

export type PricedGoods = Pick<
  GoodsRow,
  'special' | 'stdprice1' | 'stdprice2' | 'stdprice3' | 'stdprice4' | 'stdprice5'
>;

type PriceType = 1 | 2 | 3 | 4 | 5;

/** The type of the price that a goods list shows: goods on special offer may have one of their own. */
export function shownPriceType({ special }: Pick<PricedGoods, 'special'>): PriceType {
  const { defaultPriceType, enableMultiplePrice, systemParam } = stores.commonStore;
  if (!enableMultiplePrice && PermissionSvc.hasPermission(Features.goods.stdprice1)) return 1;
  const ofSpecials = special === 1 && systemParam[SystemParamKeys.SALE_SPECIAL_STD_PRICE];
  const type = ofSpecials || defaultPriceType;
  return /^[1-5]$/.test(String(type)) ? (Number(type) as PriceType) : 1;
}

/** The price that a goods list shows, if the user may see it. */
export function salePriceOf(goods: PricedGoods): number | string {
  const field = `stdprice${shownPriceType(goods)}` as const;
  return PermissionSvc.hasPermission(Features.goods[field]) ? goods[field] : HIDDEN;
}

/** The same to read. */
export function salePriceText(goods: PricedGoods): string {
  const price = salePriceOf(goods);
  return price === HIDDEN ? price : moneyText(Number(price));
}
