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

type PriceField = 'stdprice1' | 'stdprice2' | 'stdprice3' | 'stdprice4' | 'stdprice5';

const fieldOf = (priceType: unknown): PriceField =>
  /^[1-5]$/.test(String(priceType)) ? (`stdprice${priceType}` as PriceField) : 'stdprice1';

/** The price that a goods list shows, if the user may see it. */
export function salePriceOf(goods: PricedGoods): number | string {
  const { defaultPriceType, enableMultiplePrice, systemParam } = stores.commonStore;
  const { stdprice1 } = Features.goods;
  if (!enableMultiplePrice && PermissionSvc.hasPermission(stdprice1)) {
    return goods.stdprice1;
  }
  const special = goods.special === 1 && systemParam[SystemParamKeys.SALE_SPECIAL_STD_PRICE];
  const field = fieldOf(special || defaultPriceType);
  return PermissionSvc.hasPermission(Features.goods[field]) ? goods[field] : HIDDEN;
}

/** The same to read. */
export function salePriceText(goods: PricedGoods): string {
  const price = salePriceOf(goods);
  return price === HIDDEN ? price : moneyText(Number(price));
}
