import { Features } from '../../src/core/rights/Features';
import { sellingPriceType } from '../core/params';
import type { Session } from '../core/people/session';

type PriceField = Extract<keyof typeof Features.goods, `stdprice${number}`>;

/** The price of goods at which the shop sells: its field, and the function that shows it. */
export function sellingPrice(session: Session) {
  const field = `stdprice${sellingPriceType(session)}` as PriceField;
  return { field, right: Features.goods[field] };
}
