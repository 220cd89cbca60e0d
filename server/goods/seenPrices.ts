import {
  PRICE_FIELDS,
  type PriceField,
  type Prices,
  priceField,
} from '../../src/goods/editor/GoodsDetail';
import { sightOfPrice } from '../../src/goods/editor/goodsRights';
import { soldPrice } from '../../src/goods/prices/soldPrice';
import type { Fields } from '../core/forms/form';
import { shopParam } from '../core/params';
import { functionsOf } from '../core/people/rights';
import { refuse, type Session } from '../core/people/session';

function hiddenPrices(session: Session) {
  const rights = new Set(functionsOf(session));
  return PRICE_FIELDS.filter((price) => sightOfPrice[price] && !rights.has(sightOfPrice[price]));
}

const typeOf = (priceType: unknown) => (/^[1-5]$/.test(String(priceType)) ? Number(priceType) : 1);

/** The types of price at which lists show goods: those on special offer may have another than the others. */
function shownTypes(session: Session) {
  const hasTypes = shopParam('enable_multiple_stdprice', session) === '1';
  if (!hasTypes && !hiddenPrices(session).includes('stdprice1')) return { usual: 1, special: 1 };
  const usual = shopParam('default_stdprice', session);
  const special = shopParam('sales_special_stdprice', session) || usual;
  return { usual: typeOf(usual), special: typeOf(special) };
}

type Priced = Fields<PriceField | 'special'>;

/** Finds the field in which lists look for the price of goods, and what the till asks for them. */
function listPrice(session: Session) {
  const { usual, special } = shownTypes(session);
  return (goods: Priced) => {
    const type = goods.special === 1 ? special : usual;
    return { field: priceField(type), price: soldPrice(goods, type, usual) };
  };
}

/** Tells the price that lists show of goods; nothing where the person may not see it. */
export function shownPrice(session: Session) {
  const hidden = new Set(hiddenPrices(session));
  const priceOf = listPrice(session);
  return (goods: Priced): number | undefined => {
    const { field, price } = priceOf(goods);
    return hidden.has(field) ? undefined : price;
  };
}

/**
 * The prices of goods for a list, which finds there what the till asks. Those that the person may not see are
 * taken off; what goods cost is another matter.
 */
export function seenPrices(session: Session) {
  const hidden = hiddenPrices(session);
  const priceOf = listPrice(session);
  return <Goods extends Prices>(goods: Goods): Goods => {
    const { field, price } = priceOf(goods);
    const seen = { ...goods, [field]: price };
    for (const own of hidden) delete seen[own];
    return seen;
  };
}

/** The order of goods, or those between two prices, would tell these as well. */
export function checkPricesAsked(
  { orderBy, stdpriceGte, stdpriceLte }: Fields<'orderBy' | 'stdpriceGte' | 'stdpriceLte'>,
  session: Session,
) {
  const shown = stdpriceGte || stdpriceLte ? priceField(shownTypes(session).usual) : '';
  const asked = `${orderBy ?? ''} ${shown}`;
  if (hiddenPrices(session).some((price) => asked.includes(price))) refuse('您当前暂无该权限');
}
