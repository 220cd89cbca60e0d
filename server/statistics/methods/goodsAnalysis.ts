/*
 * Answers the goods analysis forms: sales divided by a property, sales for each style with or
 * without its colours and sizes, and goods that no longer sell. Sales come from `sold`, which
 * filters by scope, style, colour and size in SQL and by the other properties of the style in
 * code; resting goods come from unsalableGoods and pass the same goodsTest. The rows are then
 * ranked and paged, and only those shown are described, while totals are added up over the rows
 * before paging. Class sales are the exception: they come back as a whole tree.
 */
import { Features } from '../../../src/core/rights/Features';
import { Generals } from '../../../src/core/rights/Generals';
import type { Fields } from '../../core/forms/form';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { allow, maySee } from '../../core/people/rights';
import { refuse, type Session } from '../../core/people/session';
import { sum } from '../../core/records/amounts';
import { withCaptions } from '../../core/records/captions';
import { rows } from '../../core/records/db';
import { stockIn } from '../../core/records/ledger';
import { conditionsIn, gather, ranked, rounded } from '../../core/records/ranking';
import { records, roundMoney } from '../../core/records/record';
import { bound, IN_SCOPE, reportShops, scopeOf } from '../../core/records/reportScope';
import { extraWorth, byStyle as worthByStyle } from '../../goods/extraWorth';
import {
  allStyles,
  isOn,
  propertyFilter,
  type Style,
  searchedWords,
  textTest,
} from '../../goods/styleFilter';
import { unsalableGoods } from '../../goods/unsalable';
import { type Sku, skuKey } from '../../stock/openGoods';
import type { AskedDays, AskedGoods, AskedRows } from '../askedReport';
import { describeGoods } from '../describeGoods';
import type { Figures } from '../diaryFigures';

/** A fee that no goods came to has none of their properties. */
const FEE = { id: 0, code: '', name: '其他费用' } as unknown as Style;

/**
 * How far colorId and sizeId can be relied on depends on the grouping: when rows are grouped by
 * style alone, they come from some one line of the group and say nothing about the rest.
 */
interface Sold extends Sku {
  actualSalesMoney: number;
  actualSalesNum: number;
}

/**
 * Turns "3,5" or the single number 3 into a set of numbers.
 */
const idsIn = (given: unknown) => new Set(String(given).split(',').map(Number));

/**
 * A -1 anywhere in the list lifts the filter, so "3,-1" chooses nothing in particular. The list is
 * split before the search, so -11 is not taken for -1. Other negative ids, such as -99, do count
 * as a choice.
 */
const isChosen = (given: unknown) =>
  given !== undefined && given !== null && given !== '' && !String(given).split(',').includes('-1');

/** Whoever may not see suppliers or brands learns nothing of them by asking for one. */
export function checkSight({ suppId, brandId }: Fields<'suppId' | 'brandId'>, session: Session) {
  if (isChosen(suppId) && !maySee(Generals.provider, session)) refuse('您没有查看供应商的权限');
  if (isChosen(brandId) && !maySee(Generals.brand, session)) refuse('您没有查看品牌的权限');
}

/** The goods that a form asks for by what they are and are called. */
export function goodsTest(form: AskedGoods, session: Session) {
  checkSight(form, session);
  // The fields removed below are no conditions on a style's record: the words get tests of their
  // own, colours and sizes are filtered in the SQL of `sold`, typeId names the division, and
  // hideNonSaleSku matters only to skusOf.
  const asked = conditionsIn(form);
  for (const name of ['searchToken', 'typeId', 'colorId', 'sizeId', 'hideNonSaleSku']) {
    delete asked[name];
  }
  const isAsked = propertyFilter(asked, session);
  const tests = [isAsked, ...searchedWords(form).map(textTest)];
  return (style: Style) => tests.every((test) => test(style));
}

/**
 * All three columns are selected whatever the grouping. As a grouping itself, this gives one row
 * for each style, colour and size.
 */
const SKU = 'tenantSpuId, colorId, sizeId';

type AskedSales = AskedGoods & AskedDays & Fields<'colorId' | 'sizeId' | 'hideNonSaleSku'>;

/** What was sold of each style, or of finer `parts` of it, as far as the form asks for it. */
function sold(
  form: AskedSales,
  session: Session,
  parts = 'tenantSpuId',
  styleIds?: number[],
): Sold[] {
  const isAsked = goodsTest(form, session);
  const styles = allStyles(session);
  // Grouping by colour or size brings the same style up many times, so the verdict on each style
  // is kept after the first test.
  const known = new Map<number, boolean>();
  // Gives json_each its text, "3,5" becoming [3,5], or null where the form sets no limit.
  const chosen = (given: unknown) => (isChosen(given) ? JSON.stringify([...idsIn(given)]) : null);
  // An empty styleIds joins to an empty text, which isChosen takes for no choice, so it would let
  // all styles through. A caller with a list that may be empty has to check that first, as skusOf
  // does.
  const [ids, colors, sizes] = [styleIds?.join(), form.colorId, form.sizeId].map(chosen);
  // Each condition has two placeholders, one for the null test and one for the list. That is why
  // every value is bound twice below, after those of the scope and in the order of the conditions.
  const isIn = (field: string) => `iif(? IS NULL, 1, ${field} IN (SELECT value FROM json_each(?)))`;
  return rows<Sold>(
    `SELECT ${SKU}, sum(money) actualSalesMoney, sum(num) actualSalesNum FROM soldLine
     WHERE ${IN_SCOPE} AND ${isIn('tenantSpuId')} AND ${isIn('colorId')} AND ${isIn('sizeId')}
     GROUP BY ${parts}`,
    ...bound(scopeOf(form, session)),
    ids,
    ids,
    colors,
    colors,
    sizes,
    sizes,
  ).filter(({ tenantSpuId }) => {
    if (!known.has(tenantSpuId)) {
      // Sold lines whose style is not found are judged as FEE, so they drop out once the form asks
      // for a property that FEE lacks.
      known.set(tenantSpuId, isAsked(styles.get(tenantSpuId) ?? FEE));
    }
    return known.get(tenantSpuId);
  });
}

const NOTHING = { actualSalesMoney: 0, actualSalesNum: 0 };

const sumOf = (goods: (typeof NOTHING)[]) => ({
  actualSalesMoney: sum(goods.map(({ actualSalesMoney }) => actualSalesMoney)),
  actualSalesNum: sum(goods.map(({ actualSalesNum }) => actualSalesNum)),
});

/**
 * Cuts a row down to its two sums, leaving behind the ids and other fields it carries.
 */
const figures = (goods: typeof NOTHING) => sumOf([goods]);

/** The properties by which sales are divided, by their number in the form. */
const PROPERTIES: Record<string, { field: string; idOf: (sku: Sold, style: Style) => unknown }> = {
  1: { field: 'colorId', idOf: ({ colorId }) => colorId },
  2: { field: 'sizeId', idOf: ({ sizeId }) => sizeId },
  3: { field: 'brandId', idOf: (_sku, style) => style.brandId },
  4: { field: 'classId', idOf: (_sku, style) => style.classId },
  5: { field: 'suppId', idOf: (_sku, style) => style.suppId },
};

/**
 * Level 1 is the top. The rows also carry the figures named by `nothing` in classTree, which this
 * type does not list.
 */
interface ClassRow {
  classId: number;
  level: number;
  subRows: ClassRow[];
}

/** Each class with its own sales and those below it as rows of their own; adding up is the reader's. */
export function classTree(
  own: Map<number, Figures>,
  session: Session,
  nothing: Figures = NOTHING,
): ClassRow[] {
  // Takes only the names that `nothing` has, so an id or other extra field in the sums never
  // reaches the row.
  const figuresOf = (sums: Figures) =>
    rounded(Object.fromEntries(Object.keys(nothing).map((name) => [name, sums[name]])));
  const classes = records('dres_style_class', {}, session);
  const known = new Set(classes.map(({ id }) => id));
  const rowOf = (classId: number, level: number): ClassRow[] => {
    const subRows = classes
      .filter(({ parentId }) => parentId === classId)
      .flatMap(({ id }) => rowOf(id, level + 1));
    const sums = own.get(classId);
    // A class without sales stays if something below it sold, or its sub-rows would hang nowhere.
    // If class 1 sold nothing and its child 2 sold 80, class 1 appears with zeros and 2 in its
    // subRows. Only a branch with no sales at all goes.
    if (!sums && !subRows.length) return [];
    return [{ classId, level, ...figuresOf(sums ?? nothing), subRows }];
  };
  // A class whose parent is not among the classes starts a tree of its own, so its sales are not
  // lost.
  const tops = classes.filter(({ parentId }) => !known.has(parentId));
  // Goods whose class is gone have none.
  const lost = [...own.values()].filter(({ id }) => !known.has(id));
  // Puts all of them into one group, shown as class 0 at the end; with nothing lost, `without` is
  // undefined and no row is added. The test above reads the id inside each value and not the map's
  // key, so callers must put it there.
  const [without] = gather(lost, () => 0);
  return [
    ...tops.flatMap(({ id }) => rowOf(id, 1)),
    ...(without ? [{ classId: 0, level: 1, ...figuresOf(without), subRows: [] }] : []),
  ];
}

/** Names the classes of a tree, however deep. */
export const withNames = (tree: ClassRow[], session: Session): ClassRow[] =>
  withCaptions(tree, session).map((row) => ({ ...row, subRows: withNames(row.subRows, session) }));

const shares: HandlerOf<'vx-rofa-fetchMatPercentData'> = (form, session) => {
  const { field, idOf } = PROPERTIES[form.typeId] ?? refuse('统计方式不正确');
  // The 1 stands for any id: dividing by supplier or brand shows them all, so it needs the same
  // right as filtering by one. Filters in the form itself are checked by goodsTest, on the way
  // through `sold`.
  checkSight({ [field]: 1 }, session);
  const styles = allStyles(session);
  // Colour and size belong to the piece and must be in the grouping. The others follow from the
  // style, so one row for each style is enough.
  const isOfSku = field === 'colorId' || field === 'sizeId';
  // `sold` keeps the style in its grouping because the filter needs it, so the parts are added up
  // here. Style 7 in colour 2 for 30 and style 9 in colour 2 for 20 make one part 2 with 50. A
  // missing property or a FEE goes to part 0.
  const parts = gather(
    sold(form, session, isOfSku ? `tenantSpuId, ${field}` : undefined).map(
      ({ tenantSpuId, colorId, sizeId, ...sums }) => ({
        ...sums,
        group: String(
          idOf({ tenantSpuId, colorId, sizeId, ...sums }, styles.get(tenantSpuId) ?? FEE),
        ),
      }),
    ),
    ({ group }) => Number(group) || 0,
  );
  // The tree is neither ranked nor cut into pages, and `total` counts only its top rows.
  if (field === 'classId') {
    const tree = classTree(new Map(parts.map((part) => [part.id, part])), session);
    return { rows: withNames(tree, session), total: tree.length };
  }
  // Ranking works on `id`; afterwards the id goes back under the property's own name, such as
  // colorId.
  const { rows: shown, total } = ranked(
    parts.map((part) => ({ id: part.id, ...figures(part) })),
    form,
    'actualSalesMoney desc',
  );
  return {
    rows: withCaptions(
      shown.map(({ id, ...row }) => ({ [field]: id, ...row })),
      session,
    ),
    total,
  };
};

export function salesTable(form: AskedSales & AskedRows, session: Session) {
  // Stock is counted in the same shops as the sales, so both columns of a row speak of the same
  // place.
  const stock = stockIn(scopeOf(form, session).shops);
  const all = sold(form, session).map(({ tenantSpuId: id, actualSalesMoney, actualSalesNum }) => ({
    id,
    totalMoney: roundMoney(actualSalesMoney),
    totalNum: roundMoney(actualSalesNum),
    invNum: roundMoney(stock.get(id) ?? 0),
  }));
  // Only the page is described, but `sum` below runs over `all`, so the totals stay the same from
  // page to page.
  const { rows: shown, total } = ranked(all, form, 'totalMoney desc');
  const matchedTokens = searchedWords(form);
  return {
    rows: shown.map((row) => ({ ...describeGoods(row.id, session), ...row, matchedTokens })),
    total,
    sum: {
      totalMoney: sum(all.map(({ totalMoney }) => totalMoney)),
      totalNum: sum(all.map(({ totalNum }) => totalNum)),
      invNum: sum(all.map(({ invNum }) => invNum)),
    },
  };
}

/** What the pieces of some goods did by colour and size, beside what is left of them. */
function skusOf(ids: number[], form: AskedSales, shops: number[], session: Session) {
  const skus = new Map<string, Sold>();
  // Unless the form says otherwise, only colours and sizes that sold are shown. When the others
  // are wanted too, they go in first with zeros, and the sales then replace those entries under
  // the same key. This query looks at stock in all shops, so a piece kept only elsewhere can
  // appear with a stockNum of 0.
  if (!isOn(form.hideNonSaleSku ?? true)) {
    for (const { tenantSpuId, colorId, sizeId } of rows<Sold>(
      `SELECT DISTINCT tenantSpuId, colorId, sizeId FROM stock
       WHERE tenantSpuId IN (SELECT value FROM json_each(?))`,
      JSON.stringify(ids),
    )) {
      const sku = { tenantSpuId, colorId, sizeId, ...NOTHING };
      skus.set(skuKey(sku), sku);
    }
  }
  // Without ids `sold` would not limit the styles at all, so an empty page skips the query.
  for (const sku of ids.length ? sold(form, session, SKU, ids) : []) {
    skus.set(skuKey(sku), { ...sku, ...figures(sku) });
  }
  // Adds up the pieces over the given shops; a key missing here counts as 0 below.
  const stock = new Map(
    rows<Sold & { num: number }>(
      `SELECT tenantSpuId, colorId, sizeId, sum(num) num FROM stock
       WHERE shopId IN (SELECT value FROM json_each(?))
       AND tenantSpuId IN (SELECT value FROM json_each(?))
       GROUP BY tenantSpuId, colorId, sizeId`,
      JSON.stringify(shops),
      JSON.stringify(ids),
    ).map((sku) => [skuKey(sku), sku.num]),
  );
  const found = [...skus].map(([key, sku]) => ({
    ...sku,
    stockNum: roundMoney(stock.get(key) ?? 0),
  }));
  const named = withCaptions(found, session);
  const byStyle = new Map<number, typeof named>();
  // Sorts the named rows into lists by style, keeping their order. A style without rows gets no
  // entry, so the reader needs a fallback.
  for (const sku of named) {
    byStyle.set(sku.tenantSpuId, [...(byStyle.get(sku.tenantSpuId) ?? []), sku]);
  }
  return byStyle;
}

const goodsSold: HandlerOf<'vx-rofa-fetchStatSpuStates'> = (form, session) => {
  const { shops } = scopeOf(form, session);
  const goods = sold(form, session);
  const all = goods.map((row) => ({ id: row.tenantSpuId, ...figures(row) }));
  const { rows: shown, total } = ranked(all, form, 'actualSalesMoney desc');
  // Colours and sizes are looked up only for the styles on this page, while `sum` covers all goods
  // found.
  const ids = shown.map(({ id }) => id);
  const skus = skusOf(ids, form, shops, session);
  const stock = stockIn(shops);
  return {
    rows: shown.map((row) => ({
      ...describeGoods(row.id, session),
      ...row,
      stockNum: roundMoney(stock.get(row.id) ?? 0),
      skus: skus.get(row.id) ?? [],
    })),
    total,
    sum: sumOf(goods),
  };
};

type AskedResting = AskedGoods & Fields<'shopIds'>;

/** Unsalable goods as far as the form asks for them. The day of the last sale orders as a number. */
function resting(form: AskedResting, session: Session) {
  // Goods with no last sale get the time 0, which puts them before every dated one when the oldest
  // come first.
  const isAsked = goodsTest(form, session);
  return unsalableGoods(reportShops(form, session), session)
    .filter(({ style }) => isAsked(style))
    .map(({ style, ...row }) => ({
      ...row,
      id: style.id,
      style,
      lastSalesTime: row.lastSalesDate ? Date.parse(row.lastSalesDate) : 0,
    }));
}

function restingPage(form: AskedResting & AskedRows, session: Session) {
  const all = resting(form, session);
  // The form orders by the field it sees, so "lastSalesDate desc" becomes "lastSalesTime desc" and
  // ranks by number. The helper field is taken out again before the rows are returned.
  const orderBy = String(form.orderBy || 'unsalableDay desc').replace(
    'lastSalesDate',
    'lastSalesTime',
  );
  const { rows: shown, total } = ranked(all, { ...form, orderBy }, 'unsalableDay desc');
  const matchedTokens = searchedWords(form);
  const described = shown.map(({ style, lastSalesTime: _time, ...row }) => ({
    ...describeGoods(style.id, session),
    ...row,
    matchedTokens,
    code: style.code,
    name: style.name,
    docId: style.docId,
    marketDate: style.marketDate,
  }));
  // `all` goes along because the sums need every resting style, not just those on the page.
  return { all, shown: described, total };
}

export function unsalesTable(form: AskedResting & AskedRows, session: Session) {
  const { shown, total } = restingPage(form, session);
  // The table reads the day of the last sale under another name, so it is given twice.
  return { rows: shown.map((row) => ({ ...row, lastOutOpTime: row.lastSalesDate })), total };
}

const unsalable: HandlerOf<'vx-rofa-fetchStatUnsalableDataV2'> = (form, session) => {
  const { all, shown, total } = restingPage(form, session);
  // Purchase price times pieces, plus the extra worth of the style: 3 pieces at 20 with 5 extra
  // make 65. A missing price counts as 0. It is a function so that nothing is worked out for
  // someone who may not see purchase prices; their answer has no stockMoney at all.
  const worth = () => {
    const extra = worthByStyle(extraWorth({ shops: reportShops(form, session) }, session));
    const parts = all.map(
      (row) => (Number(row.style.purPrice) || 0) * row.stockNum + (extra.get(row.id) ?? 0),
    );
    return { stockMoney: sum(parts) };
  };
  const cost = maySee(Generals.purprice, session) ? worth() : {};
  // A form that wants only the sums sends searchList 0, as number or text, and gets no rows but
  // the full count.
  return {
    rows: String(form.searchList) === '0' ? [] : shown,
    total,
    count: total,
    sum: { stockNum: sum(all.map(({ stockNum }) => stockNum)), ...cost },
  };
};

/**
 * One right guards all the methods below. The two exported tables carry no such check themselves,
 * so another caller has to see to it.
 */
const { goodsAnalyze } = Features.diary;

export default {
  'vx-rofa-fetchMatPercentData': allow(goodsAnalyze, shares),
  'vx-rofa-fetchMatStatisticsSalesData': allow(goodsAnalyze, salesTable),
  'vx-rofa-fetchMatStatisticsUnsalesData': allow(goodsAnalyze, unsalesTable),
  'vx-rofa-fetchStatUnsalableDataV2': allow(goodsAnalyze, unsalable),
  'vx-rofa-fetchStatSpuStates': allow(goodsAnalyze, goodsSold),
} satisfies Handlers;
