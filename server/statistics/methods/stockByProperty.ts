import { Features } from '../../../src/core/rights/Features';
import { Generals } from '../../../src/core/rights/Generals';
import type { Handlers } from '../../core/forms/handlers';
import { sellingPriceType } from '../../core/params';
import { allow, may, maySee } from '../../core/people/rights';
import { type Form, type Handler, refuse, type Session } from '../../core/people/session';
import { withCaptions } from '../../core/records/captions';
import { rows } from '../../core/records/db';
import { gather, rounded } from '../../core/records/ranking';
import { extraWorth } from '../../goods/ownCosts';
import type { Style } from '../../goods/styleFilter';
import { stockShops } from '../../stock/stockShops';
import { checkSight, classTree, withNames } from './goodsAnalysis';
import { askedStyles } from './stockFigures';

interface Property {
  field: string;
  /** The part of a colour and size that has the property; without it the style has it. */
  column?: 'colorId' | 'sizeId';
}

const PROPERTIES: Record<string, Property> = {
  class: { field: 'classId' },
  color: { field: 'colorId', column: 'colorId' },
  size: { field: 'sizeId', column: 'sizeId' },
  supp: { field: 'suppId' },
  brand: { field: 'brandId' },
  season: { field: 'season' },
};

/** The price at which the shop sells. */
const salePriceOf = (session: Session) => `stdprice${sellingPriceType(session)}`;

interface Part {
  styleId: number;
  /** Of the colour or size. */
  spec: number;
  num: number;
}

/** What lies in the shops, what it is worth and what was sold, by style and by colour or size. */
function partsOf(styles: Style[], shops: number[], { column }: Property, session: Session) {
  const byId = new Map(styles.map((style) => [style.id, style]));
  const inShops = JSON.stringify(shops);
  // Who may look at the stock of other shops needn't know what they sold.
  const reported = shops.filter(
    (id) => id === session.shopId || may(Features.diary.multiShop, session),
  );
  const price = salePriceOf(session);
  const found: Form[] = [];
  const add = (styleId: number, spec: number, numbers: Form) => {
    const style = byId.get(styleId);
    if (style) found.push({ style, spec, numbers });
  };
  for (const { styleId, spec, num } of rows<Part>(
    `SELECT tenantSpuId styleId, ${column ?? 0} spec, sum(num) num FROM stock
     WHERE shopId IN (SELECT value FROM json_each(?)) GROUP BY 1, 2`,
    inShops,
  )) {
    const { purPrice = 0, [price]: salePrice = 0 }: Form = byId.get(styleId) ?? {};
    const worth = { stockMoney: num * purPrice, salesValue: num * salePrice };
    add(styleId, spec, { stockNum: num, ...worth });
  }
  for (const [name, own] of [
    ['stockMoney', 'purPrice'],
    ['salesValue', price],
  ]) {
    for (const sku of extraWorth({ shops, price: own }, session)) {
      add(sku.styleId, column ? sku[column] : 0, { [name]: sku.money });
    }
  }
  for (const { styleId, spec, num } of rows<Part>(
    `SELECT tenantSpuId styleId, ${column ?? 0} spec, sum(num) num FROM soldLine
     WHERE unitId = ? AND shopId IN (SELECT value FROM json_each(?))
     GROUP BY 1, 2`,
    session.unitId,
    JSON.stringify(reported),
  )) {
    add(styleId, spec, { salesNum: num });
  }
  return found;
}

/** The figures that the person may see, under the names by which they are also sorted. */
function open(
  { stockNum = 0, salesNum = 0, stockMoney = 0, salesValue = 0 }: Form,
  session: Session,
) {
  const right = (Features.goods as Record<string, string>)[salePriceOf(session)];
  return rounded({
    stockNum,
    salesNum,
    ...(maySee(Generals.purprice, session) && { stockMoney, invCost: stockMoney }),
    ...(may(right, session) && { salesValue, invSalesCost: salesValue }),
  });
}

const propertyOf = ({ type }: Form, session: Session) => {
  const property = PROPERTIES[type] ?? refuse('统计方式不正确');
  checkSight({ [property.field]: 1 }, session);
  return property;
};

const asked = ({ type: _type, id: _id, sumIds: _sumIds, ...form }: Form) => form;

const byProperty: Handler = (form, session) => {
  const property = propertyOf(form, session);
  const { field, column } = property;
  const shops = stockShops(form, session);
  const styles = askedStyles(asked(form), shops, session);
  const parts = partsOf(styles, shops, property, session).map(({ style, spec, numbers }) => ({
    ...numbers,
    group: String((column ? spec : style[field]) || 0),
  }));
  const sums = gather(parts, ({ group }) => Number(group));
  if (field === 'classId') {
    const own = new Map(sums.map((sum) => [sum.id, { id: sum.id, ...open(sum, session) }]));
    const tree = classTree(own, session, open({}, session));
    return { rows: withNames(tree, session), total: tree.length };
  }
  const found = sums.map((sum): Form => ({ [field]: sum.id, ...open(sum, session) }));
  return { rows: withCaptions(found, session), total: found.length };
};

/** One value of a property, shop by shop; of a class also with others that belong to it. */
const inEachShop: Handler = (form, session) => {
  const property = propertyOf(form, session);
  const { field, column } = property;
  const ids = new Set(
    [form.id, ...[form.sumIds ?? []].flat()].flatMap((id) => String(id).split(',')),
  );
  const found = stockShops(form, session).map((shopId) => {
    const styles = askedStyles({ ...asked(form), shopId }, [shopId], session).filter(
      (style: Form) => column || ids.has(String(style[field] || 0)),
    );
    const [sum = {}] = gather(
      partsOf(styles, [shopId], property, session)
        .filter(({ spec }) => !column || ids.has(String(spec || 0)))
        .map(({ numbers }) => numbers),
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
