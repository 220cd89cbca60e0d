import { sightOfPrice } from '../../src/goods/editor/goodsRights';
import { functionsOf } from '../core/people/rights';
import { type Form, refuse, type Session } from '../core/people/session';

function hiddenPrices(session: Session) {
  const rights = new Set(functionsOf(session));
  return Object.keys(sightOfPrice).filter((price) => !rights.has(sightOfPrice[price]));
}

/** Takes the list prices off goods that the person may not see; what goods cost is another matter. */
export function seenPrices(session: Session) {
  const hidden = hiddenPrices(session);
  return <Goods extends Form>(goods: Goods): Goods => {
    if (!hidden.length) return goods;
    const seen = { ...goods };
    for (const price of hidden) delete seen[price];
    return seen;
  };
}

/** The order of goods, or those between two prices, would tell these as well. */
export function checkPricesAsked({ orderBy, stdpriceGte, stdpriceLte }: Form, session: Session) {
  const asked = `${orderBy ?? ''} ${stdpriceGte || stdpriceLte ? 'stdprice1' : ''}`;
  if (hiddenPrices(session).some((price) => asked.includes(price))) refuse('您当前暂无该权限');
}
