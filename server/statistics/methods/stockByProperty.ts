import { Features } from '../../../src/core/rights/Features';
import { Generals } from '../../../src/core/rights/Generals';
import type { Fields } from '../../core/forms/form';
import type { Handlers } from '../../core/forms/handlers';
import { allow, may, maySee } from '../../core/people/rights';
import { type Handler, refuse, type Session } from '../../core/people/session';
import { withCaptions } from '../../core/records/captions';
import { rows } from '../../core/records/db';
import { gather, rounded } from '../../core/records/ranking';
import { extraWorth } from '../../goods/extraWorth';
import type { Style } from '../../goods/styleFilter';
import { stockShops } from '../../stock/stockShops';
import { tradersAmong } from '../oneGoodsScope';
import { sellingPrice } from '../sellingPrice';
import { checkSight, classTree, withNames } from './goodsAnalysis';
import { type AskedStock, askedStyles } from './stockFigures';

/** Either a style has the property, or each of its colours or sizes. */
type Property = 'classId' | 'suppId' | 'brandId' | 'season' | 'colorId' | 'sizeId';

const PROPERTIES: Record<string, Property> = {
  class: 'classId',
  color: 'colorId',
  size: 'sizeId',
  supp: 'suppId',
  brand: 'brandId',
  season: 'season',
};

const isOfSku = (property: Property): property is 'colorId' | 'sizeId' =>
  property === 'colorId' || property === 'sizeId';

interface Part {
  styleId: number;
  /** The colour or size, where these have the property. */
  spec: number;
  num: number;
}

type Sums = Partial<Record<'stockNum' | 'stockMoney' | 'salesValue' | 'salesNum', number>>;

/** What lies in the shops, what it is worth and what was sold, by style and by colour or size. */
function partsOf(styles: Style[], shops: number[], property: Property, session: Session) {
  const byId = new Map(styles.map((style) => [style.id, style]));
  const inShops = JSON.stringify(shops);
  const { priceOf } = sellingPrice(session);
  const column = isOfSku(property) ? property : undefined;
  const found: { value: number; sums: Sums }[] = [];
  const add = (styleId: number, spec: number, sums: Sums) => {
    const style = byId.get(styleId);
    const value = isOfSku(property) ? spec : style?.[property];
    if (style) found.push({ value: Number(value) || 0, sums });
  };
  for (const { styleId, spec, num } of rows<Part>(
    `SELECT tenantSpuId styleId, ${column ?? 0} spec, sum(num) num FROM stock
     WHERE shopId IN (SELECT value FROM json_each(?)) GROUP BY 1, 2`,
    inShops,
  )) {
    const style = byId.get(styleId);
    if (!style) continue;
    const worth = { stockMoney: num * (style.purPrice ?? 0), salesValue: num * priceOf(style) };
    add(styleId, spec, { stockNum: num, ...worth });
  }
  for (const [name, own] of [
    ['stockMoney', undefined],
    ['salesValue', priceOf],
  ] as const) {
    for (const sku of extraWorth({ shops, priceOf: own }, session)) {
      add(sku.styleId, column ? sku[column] : 0, { [name]: sku.money });
    }
  }
  for (const { styleId, spec, num } of rows<Part>(
    `SELECT tenantSpuId styleId, ${column ?? 0} spec, sum(num) num FROM soldLine
     WHERE unitId = ? AND shopId IN (SELECT value FROM json_each(?))
     GROUP BY 1, 2`,
    session.unitId,
    JSON.stringify(tradersAmong(shops, session)),
  )) {
    add(styleId, spec, { salesNum: num });
  }
  return found;
}

/** The figures that the person may see, under the names by which they are also sorted. */
function open(
  { stockNum = 0, salesNum = 0, stockMoney = 0, salesValue = 0 }: Sums,
  session: Session,
) {
  return rounded({
    stockNum,
    salesNum,
    ...(maySee(Generals.purprice, session) && { stockMoney, invCost: stockMoney }),
    ...(may(sellingPrice(session).right, session) && { salesValue, invSalesCost: salesValue }),
  });
}

type AskedProperty = AskedStock & Fields<'type' | 'id' | 'sumIds'>;

const propertyOf = ({ type }: AskedProperty, session: Session) => {
  const property = PROPERTIES[type] ?? refuse('统计方式不正确');
  checkSight({ [property]: 1 }, session);
  return property;
};

const asked = ({ type: _type, id: _id, sumIds: _sumIds, ...form }: AskedProperty) => form;

const byProperty: Handler<AskedProperty> = (form, session) => {
  const property = propertyOf(form, session);
  const shops = stockShops(form, session);
  const styles = askedStyles(asked(form), shops, session);
  const parts = partsOf(styles, shops, property, session);
  const sums = gather(
    parts.map(({ value: id, sums: own }) => ({ id, ...own })),
    ({ id }) => id,
  );
  if (property === 'classId') {
    const own = new Map(sums.map((sum) => [sum.id, { id: sum.id, ...open(sum, session) }]));
    const tree = classTree(own, session, open({}, session));
    return { rows: withNames(tree, session), total: tree.length };
  }
  const found = sums.map((sum) => ({ [property]: sum.id, ...open(sum, session) }));
  return { rows: withCaptions(found, session), total: found.length };
};

/** One value of a property, shop by shop; of a class also with others that belong to it. */
const inEachShop: Handler<AskedProperty> = (form, session) => {
  const property = propertyOf(form, session);
  const ids = new Set(
    [form.id, ...[form.sumIds ?? []].flat()].flatMap((id) => String(id).split(',')),
  );
  const found = stockShops(form, session).map((shopId) => {
    const styles = askedStyles({ ...asked(form), shopId }, [shopId], session);
    const own = partsOf(styles, [shopId], property, session).filter(({ value }) =>
      ids.has(String(value)),
    );
    const [sum = {}] = gather(
      own.map(({ sums }) => sums),
      () => 0,
    );
    return { id: shopId, shopId, ...open(sum, session) };
  });
  return { rows: withCaptions(found, session), total: found.length };
};

const { goods } = Features;

export default {
  'vx-inv-stat-propList': allow(goods.query, byProperty),
  'vx-inv-stat-propShops': allow(goods.query, inEachShop),
} satisfies Handlers;
