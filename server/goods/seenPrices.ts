import { sightOfPrice } from '../../src/goods/editor/goodsRights';
import { functionsOf } from '../core/rights';
import type { Form, Session } from '../core/session';

/** Takes the list prices off goods that the person may not see; what goods cost is another matter. */
export function seenPrices(session: Session) {
  const rights = new Set(functionsOf(session));
  const hidden = Object.keys(sightOfPrice).filter((price) => !rights.has(sightOfPrice[price]));
  return <Goods extends Form>(goods: Goods): Goods => {
    if (!hidden.length) return goods;
    const seen = { ...goods };
    for (const price of hidden) delete seen[price];
    return seen;
  };
}
