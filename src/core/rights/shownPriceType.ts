import { SystemParamKeys } from '../parameters/SystemParamKeys';
import { stores } from '../stores';
import { Features } from './Features';

type PriceType = 1 | 2 | 3 | 4 | 5;

/** The type of the price that a goods list shows: goods on special offer may have one of their own. */
export function shownPriceType({ special }: { special?: number } = {}): PriceType {
  const { commonStore } = stores;
  const { defaultPriceType, enableMultiplePrice, systemParam } = commonStore;
  if (!enableMultiplePrice && commonStore.hasPermission(Features.goods.stdprice1)) return 1;
  const ofSpecials = special === 1 && systemParam[SystemParamKeys.SALE_SPECIAL_STD_PRICE];
  const type = ofSpecials || defaultPriceType;
  return /^[1-5]$/.test(String(type)) ? (Number(type) as PriceType) : 1;
}
