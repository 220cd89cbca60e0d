import { Features } from '../../../src/core/rights/Features';
import type { SkuId } from '../../../src/goods/editor/GoodsDetail';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { allow, may } from '../../core/people/rights';
import type { Handler, Session } from '../../core/people/session';
import { sum } from '../../core/records/amounts';
import { withCaptions } from '../../core/records/captions';
import { rows } from '../../core/records/db';
import { ranked, rounded } from '../../core/records/ranking';
import { pageOf, roundMoney } from '../../core/records/record';
import { specOrder } from '../../goods/specOrder';
import { openBy, openGoods, skuKey } from '../../stock/openGoods';
import {
  type AskedStyle,
  IN,
  IN_SCOPE,
  MOVES,
  maySeeStock,
  OTHER_SHOP,
  OUT,
  open,
  SOLD,
  SOLD_TO,
  scopeOf,
  stockRight,
} from '../oneGoodsScope';

const { goods } = Features;

function stockRows(form: AskedStyle, session: Session) {
  const { styleId, shops } = scopeOf(form, session);
  const awaited = openGoods(shops, session).filter(({ tenantSpuId }) => tenantSpuId === styleId);
  const found = new Map(
    rows<{ colorId: number; sizeId: number; num: number }>(
      `SELECT colorId, sizeId, sum(num) num FROM stock
       WHERE tenantSpuId = ? AND shopId IN (SELECT value FROM json_each(?))
       GROUP BY colorId, sizeId`,
      styleId,
      JSON.stringify(shops),
    ).map((sku) => [skuKey({ ...sku, tenantSpuId: styleId }), sku]),
  );
  const openOf = openBy(awaited, skuKey);
  for (const [key, { colorId, sizeId }] of openOf) {
    if (!found.has(key)) found.set(key, { colorId, sizeId, num: 0 });
  }
  return [...found].map(([key, { colorId, sizeId, num }]) => {
    const { puringNum = 0, orderNum = 0 } = openOf.get(key) ?? {};
    return rounded({ colorId, sizeId, stockNum: num, puringNum, orderNum });
  });
}

interface SoldSku {
  colorId: number;
  sizeId: number;
  salesNum: number;
  backNum: number;
  salesMoney: number;
  backMoney: number;
}

const soldRows = (form: AskedStyle, session: Session) =>
  rows<SoldSku>(
    `SELECT colorId, sizeId, sum(max(num, 0)) salesNum, -sum(min(num, 0)) backNum,
       sum(CASE WHEN num >= 0 THEN money ELSE 0 END) salesMoney,
       -sum(CASE WHEN num < 0 THEN money ELSE 0 END) backMoney
     FROM soldLine WHERE ${SOLD} GROUP BY colorId, sizeId`,
    ...scopeOf(form, session).sold,
  ).map(rounded);

interface BoughtSku {
  colorId: number;
  sizeId: number;
  purNum: number;
  backNum: number;
  purMoney: number;
  backMoney: number;
}

const boughtRows = (form: AskedStyle, session: Session) =>
  rows<BoughtSku>(
    `SELECT colorId, sizeId, sum(max(num, 0)) purNum, -sum(min(num, 0)) backNum,
       sum(max(money, 0)) purMoney, -sum(min(money, 0)) backMoney
     FROM line WHERE kind = 'purchase' AND flag = 1 AND ${IN_SCOPE} GROUP BY colorId, sizeId`,
    ...scopeOf(form, session).bought,
  ).map((sums) => open(sums, session));

/** Who only brings back what he had bought hasn't bought once more. */
const customerRows = (form: AskedStyle, session: Session) =>
  rows<{ id: number; compId: number; totalNum: number; buyCnt: number }>(
    `SELECT compId id, compId, sum(soldLine.num) totalNum,
       count(DISTINCT iif(soldLine.num > 0, bill, NULL)) buyCnt ${SOLD_TO} GROUP BY compId`,
    ...scopeOf(form, session).sold,
  );

/** What the goods brought, by the price at which they were sold. */
const profitRows = (form: AskedStyle, session: Session) =>
  rows<{ price: number; totalNum: number; profit: number }>(
    `SELECT ifnull(round(money / num, 2), 0) price, sum(num) totalNum, sum(money - cost) profit
     FROM soldLine WHERE ${SOLD} GROUP BY 1 ORDER BY 1 DESC`,
    ...scopeOf(form, session).sold,
  ).map(({ price, totalNum, profit }, id) => ({
    id,
    price,
    totalNum: roundMoney(totalNum),
    profit: roundMoney(profit),
  }));

interface Moved {
  shopId: number;
  otherShopId: number;
  inOutType: number;
  moveNum: number;
}

const moveRows = (form: AskedStyle, session: Session) =>
  rows<Moved>(
    `SELECT move.shopId, ${OTHER_SHOP} otherShopId, iif(move.num < 0, ${OUT}, ${IN}) inOutType,
       sum(abs(move.num)) moveNum ${MOVES} GROUP BY 1, 2, 3 ORDER BY 1, 2`,
    ...scopeOf(form, session).given,
  ).map(rounded);

const sumOf = <Name extends string>(found: Partial<Record<Name, number>>[], field: Name) =>
  sum(found.map((own) => own[field] ?? 0));

/** Less what came back, or was sent back, as lists of goods and stock have it. */
const netOf = <Name extends string>(
  found: Partial<Record<Name | 'backNum', number>>[],
  field: Name,
) => roundMoney(sumOf(found, field) - sumOf(found, 'backNum'));

/** One figure for each list that the person may open. */
const totals: HandlerOf<'vx-dres-loadGoodsStatisticalSum'> = (form, session) => {
  const moves = may(goods.statisticalTransfer, session) ? moveRows(form, session) : [];
  const moved = (type: number) =>
    sumOf(
      moves.filter(({ inOutType }) => inOutType === type),
      'moveNum',
    );
  const hasTrade = scopeOf(form, session).traders.length > 0;
  const sees = (right: string) => hasTrade && may(right, session);
  return {
    ...(maySeeStock(session) && { stockNum: sumOf(stockRows(form, session), 'stockNum') }),
    ...(sees(goods.statisticalSale) && {
      salesNum: netOf(soldRows(form, session), 'salesNum'),
    }),
    ...(sees(goods.statisticalPurchase) && {
      purNum: netOf(boughtRows(form, session), 'purNum'),
    }),
    ...(sees(goods.statisticalCust) && { custNum: customerRows(form, session).length }),
    ...(may(goods.statisticalTransfer, session) && {
      moveOutNum: moved(OUT),
      moveInNum: moved(IN),
    }),
    ...(sees(goods.statisticalProfit) && {
      profit: sumOf(profitRows(form, session), 'profit'),
    }),
  };
};

/** All rows of a list, each with the names of what it is about. */
const whole =
  (read: (form: AskedStyle, session: Session) => object[]): Handler<AskedStyle> =>
  (form, session) => {
    const found = read(form, session);
    return { rows: withCaptions(found, session), total: found.length };
  };

/** The same by colour and size. */
const bySku = (read: (form: AskedStyle, session: Session) => Partial<SkuId>[]) =>
  whole((form, session) => read(form, session).sort(specOrder(session)));

const customers: HandlerOf<'vx-dres-loadGoodsStatisticalCust'> = (form, session) => {
  const { rows: shown, total } = ranked(customerRows(form, session), form, 'totalNum desc');
  return { rows: withCaptions(shown, session), total };
};

const profits: HandlerOf<'vx-dres-loadGoodsStatisticalProfit'> = (form, session) => {
  const found = profitRows(form, session);
  return {
    rows: pageOf(found, form),
    total: found.length,
    sum: { totalNum: sumOf(found, 'totalNum'), profit: sumOf(found, 'profit') },
  };
};

const { statisticalSale, statisticalPurchase, statisticalCust } = goods;
const { statisticalProfit, statisticalTransfer } = goods;

export default {
  'vx-dres-loadGoodsStatisticalSum': totals,
  'vx-dres-loadGoodsStatisticalInv': allow(stockRight, bySku(stockRows)),
  'vx-dres-loadGoodsStatisticalSale': allow(statisticalSale, bySku(soldRows)),
  'vx-dres-loadGoodsStatisticalPur': allow(statisticalPurchase, bySku(boughtRows)),
  'vx-dres-loadGoodsStatisticalCust': allow(statisticalCust, customers),
  'vx-dres-loadGoodsStatisticalProfit': allow(statisticalProfit, profits),
  'vx-dres-loadGoodsStatisticalMove': allow(statisticalTransfer, whole(moveRows)),
} satisfies Handlers;
