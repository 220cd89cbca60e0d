import { Features } from '../../../src/core/rights/Features';
import type { Fields, Paged } from '../../core/forms/form';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { allow } from '../../core/people/rights';
import { refuse, type Session } from '../../core/people/session';
import { caption, withCaptions } from '../../core/records/captions';
import { rows } from '../../core/records/db';
import { stockIn } from '../../core/records/ledger';
import { conditionsIn, ranked } from '../../core/records/ranking';
import { page, pageOf, roundMoney } from '../../core/records/record';
import { type Style, searchedWords, stylesFor } from '../../goods/styleFilter';
import { type OpenSku, openBy, openGoods, type Sku, skuKey } from '../../stock/openGoods';
import { stockShops } from '../../stock/stockShops';
import type { AskedGoods } from '../askedReport';
import { checkSight } from './goodsAnalysis';

/** Where the pieces of some goods are. */
interface Figures {
  stockNum: number;
  puringNum: number;
  orderNum: number;
  movingNum: number;
}

const FIGURES = ['stockNum', 'puringNum', 'orderNum', 'movingNum'] as const;

type SkuRow = Sku & Figures;

const figures = (stockNum = 0, open?: OpenSku): Figures => ({
  stockNum: roundMoney(stockNum),
  puringNum: roundMoney(open?.puringNum ?? 0),
  orderNum: roundMoney(open?.orderNum ?? 0),
  movingNum: roundMoney(open?.movingNum ?? 0),
});

export type AskedStock = AskedGoods & Fields<'shopId' | 'flag'>;

/** The goods that a form asks for; those of one shop only if that shop has them. */
export function askedStyles(given: AskedStock, shops: number[], session: Session) {
  const { shopId: _asked, ...form } = conditionsIn(given);
  checkSight(form, session);
  const [shopId] = shops.length > 1 ? [-1] : shops;
  return stylesFor({ ...form, shopId }, session);
}

export const namesOf = ({ id, name, code, docId }: Style) => ({
  tenantSpuId: id,
  name,
  code,
  docId,
});

const sumOf = (open: Iterable<OpenSku>, stockNum: number): Figures => {
  const all = openBy([...open], () => 0).get(0);
  return figures(stockNum, all);
};

/** The same figures for each shop, so that a row can be opened into them. */
function byShop(styleIds: number[], shops: number[], open: OpenSku[], session: Session) {
  const found = new Map<string, Figures & { key: string; shopId: number }>();
  const keep = (key: string, shopId: number, part: Partial<Figures>) => {
    const own = [key, shopId].join(' ');
    const known = found.get(own) ?? { key, shopId, ...figures() };
    for (const name of FIGURES) known[name] = roundMoney(known[name] + (part[name] ?? 0));
    found.set(own, known);
  };
  const wanted = new Set(styleIds);
  for (const { shopId, num: stockNum, ...sku } of rows<Sku & { shopId: number; num: number }>(
    `SELECT shopId, tenantSpuId, colorId, sizeId, num FROM stock
     WHERE tenantSpuId IN (SELECT value FROM json_each(?))
     AND shopId IN (SELECT value FROM json_each(?))`,
    JSON.stringify(styleIds),
    JSON.stringify(shops),
  )) {
    for (const key of [skuKey(sku), String(sku.tenantSpuId)]) keep(key, shopId, { stockNum });
  }
  for (const { shopId, puringNum, orderNum, movingNum, ...sku } of open) {
    if (!wanted.has(sku.tenantSpuId)) continue;
    const part = { puringNum, orderNum, movingNum };
    for (const key of [skuKey(sku), String(sku.tenantSpuId)]) keep(key, shopId, part);
  }
  return (key: string) =>
    shops.map((shopId) => {
      const { key: _key, ...own } = found.get([key, shopId].join(' ')) ?? {
        key,
        shopId,
        ...figures(),
      };
      return { ...own, shopName: caption('shopId', shopId, session) };
    });
}

const styleStock: HandlerOf<'vx-inv-stat-spuInvNumList'> = (form, session) => {
  const shops = stockShops(form, session);
  const styles = new Map(askedStyles(form, shops, session).map((style) => [style.id, style]));
  const stock = stockIn(shops);
  const open = openGoods(shops, session).filter(({ tenantSpuId }) => styles.has(tenantSpuId));
  const openOf = openBy(open, ({ tenantSpuId }) => tenantSpuId);
  const all = [...styles.keys()].map((id) => ({ id, ...figures(stock.get(id), openOf.get(id)) }));
  const { rows: shown, total } = ranked(all, form, 'stockNum desc');
  const ids = shown.map(({ id }) => id);
  const shopsOf = shops.length > 1 ? byShop(ids, shops, open, session) : undefined;
  const matchedTokens = searchedWords(form);
  const described = shown.map((row) => ({
    ...namesOf(styles.get(row.id) as Style),
    ...row,
    matchedTokens,
    shopInvNums: shopsOf?.(String(row.id)) ?? [],
  }));
  return {
    rows: withCaptions(described, session),
    total,
    sum: sumOf(
      open,
      all.reduce((sum, { stockNum }) => sum + stockNum, 0),
    ),
  };
};

const idsIn = (given: unknown) =>
  String(given ?? '')
    .split(',')
    .filter((id) => id && id !== '-1')
    .map(Number);

/** A condition for the colours or sizes asked for, and what is bound in it. */
const oneOf = (column: 'colorId' | 'sizeId', given: unknown): [sql: string, ids?: string] => {
  const ids = idsIn(given);
  return ids.length
    ? [`AND ${column} IN (SELECT value FROM json_each(?))`, JSON.stringify(ids)]
    : [''];
};

function orderOf(form: Fields<'orderBy'>) {
  const [field = '', direction] = String(form.orderBy || 'stockNum desc')
    .trim()
    .split(/\s+/);
  const known = FIGURES.find((name) => name === field) ?? refuse(`不能按“${field}”排序`);
  return { field: known, sign: direction === 'asc' ? 1 : -1 };
}

/**
 * One page of the colours and sizes, of which there can be a hundred thousand. Few have something open:
 * those are looked at one by one, and of all others the database gives no more than the page can need.
 */
function skuPage(
  styles: Map<number, Style>,
  shops: number[],
  form: Fields<'colorIds' | 'sizeIds' | 'orderBy'> & Paged,
  session: Session,
) {
  const { field, sign } = orderOf(form);
  const { size, offset } = page(form);
  const [colors, sizes] = [oneOf('colorId', form.colorIds), oneOf('sizeId', form.sizeIds)];
  const [colorIds, sizeIds] = [idsIn(form.colorIds), idsIn(form.sizeIds)];
  const open = openGoods(shops, session).filter(
    ({ tenantSpuId, colorId, sizeId }) =>
      styles.has(tenantSpuId) &&
      (!colorIds.length || colorIds.includes(colorId)) &&
      (!sizeIds.length || sizeIds.includes(sizeId)),
  );
  const openOf = openBy(open, skuKey);
  const grouped = `SELECT tenantSpuId, colorId, sizeId, sum(num) stockNum FROM stock
    WHERE tenantSpuId IN (SELECT value FROM json_each(?))
    AND shopId IN (SELECT value FROM json_each(?))
    ${colors[0]} ${sizes[0]} GROUP BY tenantSpuId, colorId, sizeId`;
  const values = (ids: Iterable<number>) => [
    JSON.stringify([...ids]),
    JSON.stringify(shops),
    ...[colors[1], sizes[1]].filter((given) => given !== undefined),
  ];
  const lying = new Map(
    rows<Sku & { stockNum: number }>(
      grouped,
      ...values(new Set(open.map(({ tenantSpuId }) => tenantSpuId))),
    ).map((sku) => [skuKey(sku), sku.stockNum]),
  );
  const order = field === 'stockNum' ? `ORDER BY 4 ${sign < 0 ? 'DESC' : 'ASC'}, 1, 2, 3` : '';
  const found = rows<Sku & { stockNum: number }>(
    `${grouped} ${order} LIMIT ?`,
    ...values(styles.keys()),
    size > 0 ? offset + size + openOf.size : -1,
  ).filter((sku) => !openOf.has(skuKey(sku)));
  const candidates: SkuRow[] = [
    ...[...openOf].map(([key, sku]) => ({
      tenantSpuId: sku.tenantSpuId,
      colorId: sku.colorId,
      sizeId: sku.sizeId,
      ...figures(lying.get(key), sku),
    })),
    ...found.map((sku) => ({ ...sku, ...figures(sku.stockNum) })),
  ];
  candidates.sort(
    (a, b) =>
      sign * (a[field] - b[field]) ||
      a.tenantSpuId - b.tenantSpuId ||
      a.colorId - b.colorId ||
      a.sizeId - b.sizeId,
  );
  const [all] = rows<{ count: number; num: number }>(
    `SELECT count(*) count, sum(stockNum) num FROM (${grouped})`,
    ...values(styles.keys()),
  );
  const onlyOpen = [...openOf.keys()].filter((key) => !lying.has(key)).length;
  return {
    open,
    total: all.count + onlyOpen,
    sum: sumOf(open, all.num ?? 0),
    shown: pageOf(candidates, form),
  };
}

const skuStock: HandlerOf<'vx-inv-stat-skuInvNumList'> = (form, session) => {
  const shops = stockShops(form, session);
  const styles = new Map(askedStyles(form, shops, session).map((style) => [style.id, style]));
  const { open, shown, total, sum } = skuPage(styles, shops, form, session);
  const ids = [...new Set(shown.map(({ tenantSpuId }) => tenantSpuId))];
  const shopsOf = shops.length > 1 ? byShop(ids, shops, open, session) : undefined;
  const matchedTokens = searchedWords(form);
  const described = shown.map((row) => ({
    ...namesOf(styles.get(row.tenantSpuId) as Style),
    ...row,
    id: skuKey(row),
    matchedTokens,
    shopInvNums: shopsOf?.(skuKey(row)) ?? [],
  }));
  return { rows: withCaptions(described, session), total, sum };
};

const { goods } = Features;

export default {
  'vx-inv-stat-spuInvNumList': allow(goods.query, styleStock),
  'vx-inv-stat-skuInvNumList': allow(goods.query, skuStock),
} satisfies Handlers;
