import { timeLimitPrice, timeLimitRulesOf } from '../../src/bill/editor/linePrice';
import { GIFT_LINE } from '../../src/bill/giftLine';
import { Features } from '../../src/core/rights/Features';
import { DictType } from '../../src/db/DictType';
import type { Prices } from '../../src/goods/editor/GoodsDetail';
import { soldPrice } from '../../src/goods/prices/soldPrice';
import { ActivityType } from '../../src/marketing/activities/activityRule';
import type { Fields, NamedSku } from '../core/forms/form';
import { roundPrice, sellingPriceType, shopParam, specialPriceType } from '../core/params';
import { functionsOf } from '../core/people/rights';
import type { Session } from '../core/people/session';
import { sum } from '../core/records/amounts';
import { rows } from '../core/records/db';
import { dateText, find, type Rec, records } from '../core/records/record';
import { discountOf } from '../customer/discountOf';
import { skuRecords } from '../goods/styleDetail';
import { styleOf } from '../goods/styles';
import { matchActs, runningActs } from '../marketing/promotions';

const RETAIL = 1;

/** The numbers of the prices at which the person sells: the usual one, that of special offers, his own, and the customer's. */
export function priceTypes(customer: Rec<'sc_user_cust'> | undefined, session: Session): number[] {
  if (shopParam('enable_multiple_stdprice', session) !== '1') return [RETAIL];
  const usual = sellingPriceType(session);
  const rights = functionsOf(session);
  const own = records('sc_dict', { typeId: DictType.priceType, flag: 1 }, session)
    .map(({ codeValue }) => Number(codeValue))
    .filter(
      (type) =>
        type === Number(customer?.priceType) ||
        rights.includes(Features.goods[`stdprice${type}` as 'stdprice1']),
    );
  return [usual, specialPriceType(session), ...own];
}

/** What goods of a colour and size are listed at. */
export const listPrices = (style: Rec<'dres_style'>, { colorId, sizeId }: NamedSku): Prices =>
  (style.priceBySku
    ? skuRecords('dres_shop_sku', style.id).find(
        (sku) => sku.colorId === Number(colorId) && sku.sizeId === Number(sizeId),
      )
    : undefined) ?? style;

/** The time-limited discounts of a day, by style. */
export const timeLimitsOn = (day: string, session: Session) =>
  timeLimitRulesOf(
    runningActs(day, session).filter(({ actType }) => actType === ActivityType.timeLimitDiscount),
  );

/** The discount that goods have before anybody types one. */
export function usualDiscount(
  style: Rec<'dres_style'>,
  customer: Rec<'sc_user_cust'> | undefined,
  session: Session,
) {
  const mode = shopParam('sales_discount_mode', session);
  if (mode === '2') return Number(style.discount) || 1;
  if (mode === '3') return Number(shopParam('unified_sales_discount', session)) || 1;
  const guests = Number(shopParam('discount_for_guest', session)) || 1;
  // Nobody pays more for having said his name.
  return customer ? Math.min(discountOf(customer, session) || 1, guests) : guests;
}

/** What the customer paid last for the goods, and for their colour and size, where that is his price. */
export function lastPrices(
  { tenantSpuId, colorId, sizeId }: NamedSku,
  customer: Rec<'sc_user_cust'> | undefined,
  session: Session,
) {
  if (!customer || shopParam('sales_use_lastsaleprice', session) !== '1') return [];
  return ['1 = 1', 'colorId = ? AND sizeId = ?'].flatMap((which, index) =>
    rows<{ realPrice: number }>(
      `SELECT realPrice FROM line INDEXED BY line_by_party
       WHERE kind = 'sale' AND flag = 1 AND num > 0 AND typeId <> ${GIFT_LINE}
       AND compId = ? AND unitId = ? AND tenantSpuId = ? AND ${which}
       ORDER BY proDate DESC, id DESC LIMIT 1`,
      customer.id,
      session.unitId,
      Number(tenantSpuId),
      ...(index ? [Number(colorId) || 0, Number(sizeId) || 0] : []),
    ).map(({ realPrice }) => realPrice),
  );
}

type Asked = NamedSku & Fields<'compId'>;

/** What a piece is listed at for a customer, and what it costs him today; nothing where goods have no price. */
function pricesFor(asked: Asked, session: Session) {
  const style = styleOf(asked.tenantSpuId, session);
  if (!style) return undefined;
  const customer = find('sc_user_cust', asked.compId, session);
  const types = priceTypes(customer, session);
  const [usualType, specialType] = types;
  const isSpecial = style.special === 1;
  const ownType = Number(customer?.priceType);
  const wanted = isSpecial ? specialType : types.includes(ownType) ? ownType : usualType;
  const listed = soldPrice(listPrices(style, asked), wanted, usualType);
  if (!listed) return undefined;
  const rounded = (price: number) => roundPrice(price, session);
  if (isSpecial) return { listed: rounded(listed), now: rounded(listed) };
  const offer = timeLimitsOn(dateText(), session).get(style.id);
  const last = lastPrices(asked, customer, session).at(style.priceBySku ? -1 : 0);
  const usual = last || listed * usualDiscount(style, customer, session);
  const exact = offer ? Math.min(usual, timeLimitPrice(offer, listed)) : usual;
  return { listed: rounded(listed), now: rounded(exact) };
}

/** What a customer, or somebody whom nobody knows, pays for a piece today. */
export const priceNow = (asked: Asked, session: Session) => pricesFor(asked, session)?.now;

/** The same for each of so many, with the shop's activities. Some hold for goods at their list price alone. */
export function offeredNow({ compId, ...sku }: Asked, num: number, session: Session) {
  const prices = pricesFor({ compId, ...sku }, session);
  if (!prices) return undefined;
  const main = { compId, proDate: dateText() };
  const each = [prices.now, prices.listed].map((price) => {
    const { tenantSpuId, colorId, sizeId } = sku;
    const money = price * num;
    const line = { tenantSpuId, colorId, sizeId, num, price, realPrice: price, money };
    const acts = matchActs({ main, details: [line] }, session);
    return sum([money, ...acts.map(({ actMoney }) => -actMoney)]) / num;
  });
  return Math.max(0, Math.min(...each));
}
