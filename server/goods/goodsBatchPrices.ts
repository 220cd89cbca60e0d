import { minus, plus, times } from '../../src/core/numbers/DecimalMath';
import { Features } from '../../src/core/rights/Features';
import { PRICE_FIELDS, type PriceField, type Prices } from '../../src/goods/editor/GoodsDetail';
import { calcPrice, NO_MANTISSA } from '../../src/goods/prices/profitPrice';
import type { Fields } from '../core/forms/form';
import { shopParam, toPrice } from '../core/params';
import { need } from '../core/people/rights';
import { refuse, type Session } from '../core/people/session';
import { amount } from '../core/records/amounts';
import type { Rec } from '../core/records/record';
import { say } from '../core/texts/say';
import { adjustGoods, change, goodsOfBatch, type Outcome } from './goodsAdjust';
import { derivedPrices, type PriceSource, pricesAfter } from './goodsPrices';
import { goodsOfChoice } from './goodsRange';
import { maySeeRow, skuRecords } from './styleDetail';
import type { Style, StyleFields } from './styleFilter';
import { type GoodsKind, isKnownIn } from './styleShops';
import { tellCosts } from './tellCosts';

const NO_COST = '没有采购价';
const NO_RULE = '没有可用的价格规则';

/** How a batch makes the new prices. */
const PriceWay = { fixed: 0, added: 1, multiplied: 2, profit: 3, rules: 4 } as const;

/** What was done by a profit rate, without the rate for whom it would tell the purchase prices. */
export const withoutRates = (
  adjustment: Rec<'goodsAdjust'>,
  session: Session,
): Rec<'goodsAdjust'> =>
  Number(adjustment.typeid) === PriceWay.profit && !maySeeRow('purPrice', session)
    ? (Object.fromEntries(
        Object.entries(adjustment).filter(([name]) => !name.startsWith('stdprice')),
      ) as Rec<'goodsAdjust'>)
    : adjustment;

const WAYS = ['统一价格', '统一加减', '统一乘以', '按利润率', '按价格规则'];

export const wayCaption = (typeid: unknown) => say(WAYS[Number(typeid)] ?? WAYS[0]);

/** The digit with which the shop's worked out prices end. */
function ownMantissa(session: Session) {
  try {
    const { status, value } = JSON.parse(
      shopParam('profit_margin_calculator_config', session) ?? '',
    );
    return status && value !== '' ? value : NO_MANTISSA;
  } catch {
    return NO_MANTISSA;
  }
}

const CHECKS: Record<number, (value: number) => string | false> = {
  [PriceWay.fixed]: (value) => value <= 0 && '统一价格必须大于0',
  [PriceWay.multiplied]: (value) => value <= 0 && '统一乘以的数值必须大于0',
  [PriceWay.profit]: (value) => (value < 0 || value > 0.999) && '利润率须在0到99.9之间',
};

/** The price types that the form names, with what it says about each. */
function wantedPrices(form: Fields<PriceField>, way: number, session: Session) {
  const wanted = PRICE_FIELDS.flatMap((field): [PriceField, number][] => {
    const given = form[field];
    if (given === undefined || given === '') return [];
    if (field === 'purPrice' && way !== PriceWay.rules) refuse('不能批量修改采购价');
    if (!maySeeRow(field, session)) refuse('您当前暂无该权限');
    if (field !== 'purPrice') need(Features.goods[field], session);
    const value = way === PriceWay.rules ? 0 : amount(given);
    const fault = CHECKS[way]?.(value);
    if (fault) refuse(fault);
    return [[field, value]];
  });
  return wanted.length ? wanted : refuse('请输入价格');
}

/** The new price of a style, or of one of its colours and sizes; nothing where none follows. */
function newPrice(way: number, session: Session) {
  const mantissa = ownMantissa(session);
  return (field: PriceField, value: number, prices: PriceSource): number | undefined => {
    const old = Number(prices[field]) || 0;
    if (way === PriceWay.added) return toPrice(plus(old, value), session);
    if (way === PriceWay.multiplied) return toPrice(times(old, value), session);
    if (way === PriceWay.rules) return derivedPrices({ ...prices, [field]: 0 }, session)[field];
    if (way === PriceWay.fixed) return toPrice(value, session);
    const cost = Number(prices.purPrice) || 0;
    return cost > 0 ? calcPrice(cost, value, 0, mantissa) : undefined;
  };
}

type Priced = Readonly<Rec<GoodsKind>>;

/** What has the prices of a style: itself, or each of its colours and sizes. */
function pricedRecords(style: Style): Priced[] {
  const skus = style.priceBySku ? skuRecords('dres_shop_sku', style.id) : [];
  return skus.length ? skus : [style];
}

/** Changes a style and the prices that it, or its colours and sizes, have. */
export function changePrices(
  style: Style,
  fields: StyleFields,
  newPrices: (record: Priced) => Prices,
  session: Session,
) {
  const priced = pricedRecords(style).map((record) => ({ record, after: newPrices(record) }));
  const changes = priced
    .filter(({ record, after }) => record !== style && Object.keys(after).length > 0)
    .map(({ record, after }) => change('dres_shop_sku', record, after, session));
  // The lowest of the prices stands for the style in lists.
  const lowest = Object.fromEntries(
    PRICE_FIELDS.filter((field) => priced.some(({ after }) => field in after)).map((field) => [
      field,
      Math.min(...priced.map(({ record, after }) => Number(after[field] ?? record[field]) || 0)),
    ]),
  );
  // Once colours and sizes get prices of their own, or lose them, nothing can be put back.
  const { priceBySku } = style;
  const own = Object.keys(lowest).length ? { ...lowest, priceBySku } : {};
  changes.push(change('dres_style', style, { ...fields, ...own }, session));
  if ('purPrice' in lowest) tellCosts(style.id, session);
  return changes;
}

/**
 * Changes a style, such as its supplier, or prices that are typed for it or its colours and sizes, with all prices that
 * follow from that.
 */
export const changeWithPrices = (
  style: Style,
  fields: StyleFields,
  session: Session,
  typedFor: ReadonlyMap<number, Prices> = new Map(),
) =>
  changePrices(
    style,
    fields,
    (record) => {
      const typed = typedFor.get(record.id);
      const before = { ...style, ...pricesOf(record) };
      return { ...pricesAfter({ ...fields, ...typed }, before, session), ...typed };
    },
    session,
  );

const isLess = (price: number) => minus(price, 0) < 0;

/** How many goods that a batch would reach have another price of a type than the rules give now. */
export function countOtherPrices({ codeValue }: Fields<'codeValue'>, session: Session) {
  const field = `stdprice${Number(codeValue)}` as PriceField;
  if (!maySeeRow(field, session)) refuse('您当前暂无该权限');
  const isOther = (style: Style) => {
    const price = derivedPrices({ ...style, [field]: 0 }, session)[field];
    return price !== undefined && price !== Number(style[field]);
  };
  // The very goods that a batch lists: prices of a chain's goods are its own.
  const { shopId } = session;
  const spuQryParam = { flag: '1', ignoreChainSpu: 1, shopId, ownerShopId: shopId };
  const found = goodsOfChoice({ spuQryParam }, session).filter(
    (style) => isKnownIn(style, shopId) && isOther(style),
  );
  return { val: found.length };
}

/** Changes the prices of many goods, those by colour and size as well. */
export function adjustPrices(form: Fields<PriceField | 'typeid' | 'spuRange'>, session: Session) {
  const way = Number(form.typeid) || PriceWay.fixed;
  if (way === PriceWay.profit && !maySeeRow('purPrice', session)) refuse('您当前暂无该权限');
  const wanted = wantedPrices(form, way, session);
  const priceOf = newPrice(way, session);

  /** There is a way to the price, and only what the goods cost is missing. */
  const isWithoutCost = (field: PriceField, prices: PriceSource) =>
    !(Number(prices.purPrice) > 0) && priceOf(field, 0, { ...prices, purPrice: 1 }) !== undefined;

  function adjust(style: Style): Outcome {
    const typed = new Map<number, Prices>();
    for (const record of pricedRecords(style)) {
      const before = { ...style, ...pricesOf(record) };
      const after: Prices = {};
      for (const [field, value] of wanted) {
        const price = priceOf(field, value, before);
        if (price === undefined) {
          return { cause: isWithoutCost(field, before) ? NO_COST : NO_RULE };
        }
        if (isLess(price)) return { cause: '价格不能小于0' };
        after[field] = price;
      }
      typed.set(record.id, after);
    }
    return { changes: changeWithPrices(style, {}, session, typed) };
  }

  const head = { propName: 'price', typeid: way, jobType: 'batchAdjustSpuPrice' as const };
  const values = Object.fromEntries(wanted);
  return adjustGoods(goodsOfBatch(form.spuRange, session), { ...head, ...values }, adjust, session);
}

export const pricesOf = (record: Prices): Prices =>
  Object.fromEntries(PRICE_FIELDS.map((field) => [field, record[field]]));
