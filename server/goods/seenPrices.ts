import { PRICE_FIELDS, type PriceField, type Prices } from '../../src/goods/editor/GoodsDetail';
import { sightOfPrice } from '../../src/goods/editor/goodsRights';
import type { Fields } from '../core/forms/form';
import { shopParam } from '../core/params';
import { functionsOf } from '../core/people/rights';
import { refuse, type Session } from '../core/people/session';

function hiddenPrices(session: Session) {
  const rights = new Set(functionsOf(session));
  return PRICE_FIELDS.filter((price) => sightOfPrice[price] && !rights.has(sightOfPrice[price]));
}

/** Takes the list prices off goods that the person may not see; what goods cost is another matter. */
export function seenPrices(session: Session) {
  const hidden = hiddenPrices(session);
  return <Goods extends Prices>(goods: Goods): Goods => {
    if (!hidden.length) return goods;
    const seen = { ...goods };
    for (const price of hidden) delete seen[price];
    return seen;
  };
}

const fieldOf = (priceType: unknown) =>
  (/^[1-5]$/.test(String(priceType)) ? `stdprice${priceType}` : 'stdprice1') as PriceField;

/** The prices at which lists show goods: those on special offer may have another than the others. */
function shownFields(session: Session): Record<'usual' | 'special', PriceField> {
  const hidden = hiddenPrices(session);
  const hasTypes = shopParam('enable_multiple_stdprice', session) === '1';
  if (!hasTypes && !hidden.includes('stdprice1'))
    return { usual: 'stdprice1', special: 'stdprice1' };
  const usual = shopParam('default_stdprice', session);
  const special = shopParam('sales_special_stdprice', session) || usual;
  return { usual: fieldOf(usual), special: fieldOf(special) };
}

/** Tells the price that lists show of goods; nothing where the person may not see it. */
export function shownPrice(session: Session) {
  const { usual, special } = shownFields(session);
  const hidden = new Set(hiddenPrices(session));
  return (goods: Fields<PriceField | 'special'>): number | undefined => {
    const field = goods.special === 1 ? special : usual;
    return hidden.has(field) ? undefined : Number(goods[field] ?? 0);
  };
}

/** The order of goods, or those between two prices, would tell these as well. */
export function checkPricesAsked(
  { orderBy, stdpriceGte, stdpriceLte }: Fields<'orderBy' | 'stdpriceGte' | 'stdpriceLte'>,
  session: Session,
) {
  const shown = stdpriceGte || stdpriceLte ? shownFields(session).usual : '';
  const asked = `${orderBy ?? ''} ${shown}`;
  if (hiddenPrices(session).some((price) => asked.includes(price))) refuse('您当前暂无该权限');
}
