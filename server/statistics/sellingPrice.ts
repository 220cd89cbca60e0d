import { Features } from '../../src/core/rights/Features';
import { soldPrice } from '../../src/goods/prices/soldPrice';
import { sellingPriceType, specialPriceType } from '../core/params';
import type { Session } from '../core/people/session';
import type { Style } from '../goods/styleFilter';

/** What the shop's tills ask for goods, and the function that shows it. */
export function sellingPrice(session: Session) {
  const usual = sellingPriceType(session);
  const special = specialPriceType(session);
  return {
    priceOf: (style: Style) => soldPrice(style, style.special === 1 ? special : usual, usual),
    right: Features.goods[`stdprice${usual as 1}`],
  };
}
