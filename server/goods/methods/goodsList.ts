/*
 * Answers the goods list in a fixed order: rights are checked first, then styles are picked by the
 * conditions, sorted, cut to a page and given their figures. `total` and the sums describe the
 * whole selection, while sales and captions are looked up just for the page. Stock, moving goods
 * and extra worth are read lazily through one `Figures` object, which filter, order, rows and sums
 * share. Who lacks a right gets rows without the field in question, but an order that would give
 * it away is refused, or replaced in the case of sales. A small second method counts the styles
 * whose sale ends soon.
 */
import { Features } from '../../../src/core/rights/Features';
import { Generals } from '../../../src/core/rights/Generals';
import type { Fields } from '../../core/forms/form';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { allow, everybody, may, maySee, need } from '../../core/people/rights';
import { refuse, type Session } from '../../core/people/session';
import { caption, withCaptions } from '../../core/records/captions';
import { rows, value } from '../../core/records/db';
import { stockOf } from '../../core/records/ledger';
import { pageOf, roundMoney } from '../../core/records/record';
import { byStyle, extraWorth } from '../extraWorth';
import { findLikeness } from '../likeness';
import { checkPricesAsked, seenPrices } from '../seenPrices';
import { seesTrade } from '../seesTrade';
import { fieldOf } from '../styleDetail';
import {
  type GoodsQuery,
  isOn,
  type Style,
  searchedWords,
  stockNums,
  stylesFor,
} from '../styleFilter';
import { goodsUnderWay } from '../underWay';

const NEWEST_FIRST = 'marketDate desc';

/** Pieces that were sold in the shop and in all shops, ever or in some days. */
const soldNums = (
  shopId: number,
  styles: readonly Style[],
  { salesDateS, salesDateE }: GoodsQuery,
) =>
  new Map(
    rows<{ id: number; own: number; all: number }>(
      `SELECT tenantSpuId id, sum(CASE WHEN shopId = ? THEN num ELSE 0 END) own, sum(num) "all"
       FROM line WHERE kind = 'sale' AND flag = 1 AND substr(proDate, 1, 10) BETWEEN ? AND ?
       AND tenantSpuId IN (SELECT value FROM json_each(?)) GROUP BY tenantSpuId`,
      shopId,
      String(salesDateS || '0'),
      String(salesDateE || '9'),
      JSON.stringify(styles.map(({ id }) => id)),
    ).map((sold) => [sold.id, sold]),
  );

/** What a shop paid for some styles, less what it sent back. */
const paidFor = (shopId: number, styles: readonly Style[]) =>
  value(
    `SELECT sum(money) FROM line WHERE kind = 'purchase' AND flag = 1 AND shopId = ?
     AND tenantSpuId IN (SELECT value FROM json_each(?))`,
    shopId,
    JSON.stringify(styles.map(({ id }) => id)),
  ) ?? 0;

/** Pieces that other shops have sent and this one hasn't received. */
function movingNums(shopId: number, session: Session) {
  // A style can be under way in several colours, sizes or parcels, so its pieces are added up.
  // `Number` keeps `+` from joining texts, and rounding after each step stops errors such as 0.1 +
  // 0.2 = 0.30000000000000004 from piling up.
  const nums = new Map<number, number>();
  for (const { tenantSpuId, commitNum } of goodsUnderWay(session, shopId)) {
    nums.set(tenantSpuId, roundMoney((nums.get(tenantSpuId) ?? 0) + Number(commitNum)));
  }
  return nums;
}

/** Each question is put to the database once, and only if somebody wants to know. */
function once<T>(ask: () => T) {
  // The answer is wrapped in an object so that 0 or undefined also counts as answered. If `ask`
  // throws, nothing is kept and the next call tries again.
  let answer: { value: T } | undefined;
  return () => {
    answer ??= { value: ask() };
    return answer.value;
  };
}

/**
 * Made anew for each request, since stock moves between requests. Creating it reads nothing; a
 * figure is fetched when its function is first called.
 */
function figuresOf(shopId: number, session: Session) {
  return {
    stock: once(() => stockNums(shopId)),
    moving: once(() => movingNums(shopId, session)),
    extraWorth: once(() => byStyle(extraWorth({ shops: [shopId] }, session))),
  };
}

type Figures = ReturnType<typeof figuresOf>;
type Value = string | number;

/** Orders by what isn't written in the style itself. */
function workedOut(
  form: GoodsQuery,
  field: string,
  styles: Style[],
  shopId: number,
  figures: Figures,
) {
  // Covers the styles found, not one page, because the order needs them all. Without sales dates
  // the limits are the texts '0' and '9', which enclose dates whose year begins with 1 or 2.
  const sold = once(() => soldNums(shopId, styles, form));
  const everywhere = once(() => stockNums());
  // A style without stock has no entry in the map and counts as 0, so it takes part in the order
  // like the others.
  const inShop = ({ id }: Style) => figures.stock().get(id) ?? 0;
  const values: Record<string, (style: Style) => number> = {
    stockNum: inShop,
    invNum: inShop,
    inStockNum: inShop,
    stockNumAllShop: ({ id }) => everywhere().get(id) ?? 0,
    salesNum: ({ id }) => sold().get(id)?.own ?? 0,
    salesNumAllShop: ({ id }) => sold().get(id)?.all ?? 0,
    movingNum: ({ id }) => figures.moving().get(id) ?? 0,
  };
  // `hasOwn` keeps inherited names such as `toString` from passing as a figure. Undefined tells
  // `sorted` to look in the style itself.
  return Object.hasOwn(values, field) ? values[field] : undefined;
}

/**
 * Compares with `<` because the values may be texts, for which a subtraction would give NaN.
 */
const byValue = (a: Value, b: Value) => (a === b ? 0 : a < b ? -1 : 1);

/**
 * Turns each part of `orderBy` into a map of values and a sign, then compares two styles part by
 * part until one differs. With 'season,stdprice1 desc' the price decides just between styles of
 * the same season.
 */
function sorted(styles: Style[], form: GoodsQuery, shopId: number, figures: Figures) {
  const orders = String(form.orderBy || NEWEST_FIRST)
    .split(',')
    .map((part) => {
      // A direction written after the field wins over `orderByDesc`, which applies to the parts
      // that have none.
      const [field, direction = isOn(form.orderByDesc) ? 'desc' : 'asc'] = part.trim().split(/\s+/);
      const known = workedOut(form, field, styles, shopId, figures);
      // A field is unknown if no style has it. An empty selection can't show that, so it is
      // returned empty without complaint.
      if (!known && styles.length && !styles.some((style) => field in style)) {
        refuse(`不能按此排序：${field}`);
      }
      const read = known ?? ((style: Style): Value => style[fieldOf(field)] ?? '');
      // Each value is read once per style here, so the comparisons, which are far more numerous,
      // are mere lookups.
      const values = new Map(styles.map((style) => [style.id, read(style)]));
      return { values, sign: direction.toLowerCase() === 'desc' ? -1 : 1 };
    });
  // Sorts a copy, as the caller goes on using the styles it passed in.
  return [...styles].sort((a, b) => {
    for (const { values, sign } of orders) {
      const [first, second] = [values.get(a.id) as Value, values.get(b.id) as Value];
      // What has no such date or text comes last either way.
      if (first === '' || second === '') {
        // The sign isn't applied here, which is what keeps blanks at the end in both directions.
        // If both are blank, the next part decides.
        if (first !== second) return first === '' ? 1 : -1;
      } else if (first !== second) return sign * byValue(first, second);
    }
    // Ids differ, so no two styles tie. Without this a style could appear on two pages or on none.
    return b.id - a.id;
  });
}

const worthOf = (styles: Style[], { stock, extraWorth: extra }: Figures) => {
  let num = 0;
  let cost = 0;
  for (const { id, purPrice } of styles) {
    const own = stock().get(id) ?? 0;
    num += own;
    // 4 pieces at 30 with an extra worth of 5 give 4 × 30 + 5 = 125. The extra worth counts even
    // if no piece is left, and a missing price counts as 0.
    cost += own * Number(purPrice ?? 0) + (extra().get(id) ?? 0);
  }
  return { num: roundMoney(num), cost: roundMoney(cost) };
};

function sumsOf(
  form: GoodsQuery,
  styles: Style[],
  shopId: number,
  figures: Figures,
  session: Session,
) {
  const seesCosts = maySee(Generals.purprice, session);
  const all = worthOf(styles, figures);
  // `flags` is taken out and `flag` overwritten, so the second selection holds stopped goods under
  // otherwise the same conditions: a list of one class tells what is left of stopped goods in that
  // class.
  const { flags: _flags, ...others } = form;
  const stopped = worthOf(stylesFor({ ...others, flag: 0 }, session, figures.stock), figures);
  return {
    styleCount: styles.length,
    goodsCount: all.num,
    invTotalNum: all.num,
    ...(seesCosts && {
      invTotalCost: all.cost,
      goodsTotalPurchaseCost: roundMoney(paidFor(shopId, styles)),
      goodsCostPriceAll: all.cost,
      inValidSpuInvTotalCost: stopped.cost,
    }),
    goodsMovingNum: roundMoney(
      styles.reduce((sum, { id }) => sum + (figures.moving().get(id) ?? 0), 0),
    ),
    inValidSpuInvTotalNum: stopped.num,
  };
}

/**
 * A style holds its colours as one text, so '3,7' is split, named one by one and joined again in
 * the same order.
 */
const colorNames = (colorIds: unknown, session: Session) =>
  String(colorIds)
    .split(',')
    .map((id) => caption('colorId', id, session))
    .join();

export function shopAskedFor({ shopId }: Fields<'shopId'>, session: Session) {
  // A missing, zero, negative or unreadable shop means the session's own one, since NaN > 0 is
  // false too. Another shop needs the right to see its stock.
  const asked = Number(shopId) > 0 ? Number(shopId) : session.shopId;
  if (asked !== session.shopId) need(Features.other.showMultiShopStock, session);
  return asked;
}

/** Goods with what the shop has, sold and is about to receive. */
export const listGoods: HandlerOf<'vx-dres-spu-list', 'orderBy'> = (form, session) => {
  const shopId = shopAskedFor(form, session);
  const seesCosts = maySee(Generals.purprice, session);
  // Their order would tell them as well.
  const seesShops = may(Features.other.showMultiShopStock, session);
  const seesSales = seesTrade(shopId, session);
  const seesAllSales = seesShops && may(Features.diary.multiShop, session);
  // Words that may not occur in the order. 'AllShop' covers both figures of all shops;
  // `salesNumAllShop` stands on its own for those who may see the stock of other shops but not
  // their trade.
  const hidden = [
    ...(seesCosts ? [] : ['purPrice']),
    ...(seesShops ? [] : ['AllShop']),
    ...(seesAllSales ? [] : ['salesNumAllShop']),
  ];
  // Without an order the text is 'undefined', which contains none of these words.
  if (hidden.some((word) => String(form.orderBy).includes(word))) refuse('您当前暂无该权限');
  checkPricesAsked(form, session);
  const figures = figuresOf(shopId, session);
  // Gets the same `stock` function as the order and the sums, so a stock condition doesn't cost a
  // second reading.
  const found = stylesFor(form, session, figures.stock);
  // Who looks at another shop with the order of her own list gets the usual one.
  const isBySales = /^salesNum\b/.test(String(form.orderBy));
  const order = isBySales && !seesSales ? { ...form, orderBy: undefined } : form;
  const shown = pageOf(sorted(found, order, shopId, figures), form);
  const sold = soldNums(shopId, shown, form);
  const matchedTokens = searchedWords(form);
  const seen = seenPrices(session);
  // `purPrice` is split off first, so spreading the style can't carry it along; it returns just
  // for those who may see costs.
  const list = withCaptions(shown, session).map(({ purPrice, ...style }) => {
    const stock = stockOf(style.id);
    const numOf = (some: typeof stock) => roundMoney(some.reduce((sum, { num }) => sum + num, 0));
    const own = numOf(stock.filter((sku) => sku.shopId === shopId));
    return {
      ...seen(style),
      ...(seesCosts && { purPrice }),
      ...(matchedTokens.length && { matchedTokens }),
      invNum: own,
      inStockNum: own,
      ...(seesShops && { stockNumAllShop: numOf(stock) }),
      ...(seesAllSales && { salesNumAllShop: sold.get(style.id)?.all ?? 0 }),
      ...(seesSales && { salesNum: sold.get(style.id)?.own ?? 0 }),
      movingNum: figures.moving().get(style.id) ?? 0,
      vxCaption: { ...style.vxCaption, colorIds: colorNames(style.colorIds, session) },
    };
  });
  // Sums are given unless the form says 0, as text or number. They also need a right of their own,
  // without which the field is missing altogether.
  const wantsSums = String(form.searchSum ?? 1) !== '0';
  return {
    total: found.length,
    rows: list,
    ...(wantsSums &&
      may(Features.homePage.goodsSum, session) && {
        sum: sumsOf(form, found, shopId, figures, session),
      }),
  };
};

/** How many styles the home screen warns of, since the end of their sale is near. */
const endingStyles: HandlerOf<'vx-config-getSalesEndDateCount'> = (_form, session) => ({
  val: stylesFor({ flag: 1, showWarning: 1 }, session).length,
});

/**
 * `listGoods` isn't wrapped in `allow`: it checks rights itself, since most of them decide about
 * single fields.
 */
export default {
  'vx-dres-findSpuByImage': allow(everybody, ({ docId }, session) => ({
    rows: findLikeness(docId, session),
  })),
  'vx-dres-spu-list': listGoods,
  'vx-config-getSalesEndDateCount': endingStyles,
} satisfies Handlers;
