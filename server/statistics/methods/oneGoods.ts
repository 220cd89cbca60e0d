import { Features } from '../../../src/core/rights/Features';
import { Generals } from '../../../src/core/rights/Generals';
import { LINE_WORTH } from '../../bill/sold';
import { allow, may, maySee, type Right } from '../../core/people/rights';
import { type Form, type Handler, refuse, type Session } from '../../core/people/session';
import { withCaptions } from '../../core/records/captions';
import { row, rows } from '../../core/records/db';
import { ranked, rounded } from '../../core/records/ranking';
import { get, page, pageOf } from '../../core/records/record';
import { bound, boundDays, IN_SCOPE as REPORTED } from '../../core/records/reportScope';
import { allStyles } from '../../goods/styleFilter';
import { openBy, openGoods, skuKey } from '../../stock/openGoods';
import { stockShops } from '../../stock/stockShops';
import { BIZ_TYPE } from './stockFlow';

const { goods } = Features;

/** Stock is open to whoever may look at it anywhere. */
const maySeeStock = (session: Session) =>
  may(goods.statisticalStock, session) || may(goods.checkInv, session);

const stockRight: Right = (_form, session) => (maySeeStock(session) ? [] : goods.statisticalStock);

interface Scope {
  styleId: number;
  shops: number[];
  /** Bound in `IN_SCOPE`. */
  given: (number | string)[];
  /** Bound in `SOLD`. */
  sold: (number | string)[];
  /** The days asked for, however far back the person may look. */
  days: string[];
}

/** The goods, some days and some shops as a condition. */
const IN_SCOPE = `tenantSpuId = ? AND unitId = ? AND substr(proDate, 1, 10) BETWEEN ? AND ?
  AND shopId IN (SELECT value FROM json_each(?))`;

/** The same for sales, of which some people see only their own. */
const SOLD = `tenantSpuId = ? AND ${REPORTED}`;

function scopeOf(form: Form, session: Session): Scope {
  const styleId = Number(form.tenantSpuId);
  if (!allStyles(session).has(styleId)) refuse('货品不存在');
  const shops = stockShops(form, session);
  const days = [form.proDateGte || '0', form.proDateLte || '9'].map((day) =>
    String(day).slice(0, 10),
  );
  const scope = { period: { startDate: days[0], endDate: days[1] }, shops, session };
  return {
    styleId,
    shops,
    days,
    given: [styleId, ...boundDays(scope)],
    sold: [styleId, ...bound(scope)],
  };
}

/** Only numbers of money that the person may see. */
const open = (found: Form, session: Session) => {
  const sums = rounded(found);
  if (maySee(Generals.purprice, session)) return sums;
  const { price: _price, purMoney: _paid, backMoney: _back, ...others } = sums;
  return others;
};

// --- The tiles and the lists below them ----------------------------------------------------------

function stockRows(form: Form, session: Session): Form[] {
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

const soldRows = (form: Form, session: Session) =>
  rows<Form>(
    `SELECT colorId, sizeId, sum(max(num, 0)) salesNum, -sum(min(num, 0)) backNum,
       sum(CASE WHEN num >= 0 THEN money ELSE 0 END) salesMoney,
       -sum(CASE WHEN num < 0 THEN money ELSE 0 END) backMoney
     FROM soldLine WHERE ${SOLD} GROUP BY colorId, sizeId`,
    ...scopeOf(form, session).sold,
  ).map(rounded);

const boughtRows = (form: Form, session: Session) =>
  rows<Form>(
    `SELECT colorId, sizeId, sum(max(num, 0)) purNum, -sum(min(num, 0)) backNum,
       sum(max(money, 0)) purMoney, -sum(min(money, 0)) backMoney
     FROM line WHERE kind = 'purchase' AND flag = 1 AND ${IN_SCOPE} GROUP BY colorId, sizeId`,
    ...scopeOf(form, session).given,
  ).map((sums) => open(sums, session));

/** What known customers got of the goods, at what it came to in the end. */
const SOLD_TO = `FROM soldLine JOIN sold USING(unitId, proDate, bill, shopId)
  WHERE compId > 0 AND ${SOLD}`;

/** Who only brings back what he had bought hasn't bought once more. */
const customerRows = (form: Form, session: Session) =>
  rows<Form>(
    `SELECT compId id, compId, sum(soldLine.num) totalNum,
       count(DISTINCT iif(soldLine.num > 0, bill, NULL)) buyCnt ${SOLD_TO} GROUP BY compId`,
    ...scopeOf(form, session).sold,
  );

/** What the goods brought, by the price at which they were sold. */
const profitRows = (form: Form, session: Session) =>
  rows<Form>(
    `SELECT ifnull(round(money / num, 2), 0) price, sum(num) totalNum, sum(money - cost) profit
     FROM soldLine WHERE ${SOLD} GROUP BY 1 ORDER BY 1 DESC`,
    ...scopeOf(form, session).sold,
  ).map((sums, id) => ({ id, ...rounded(sums) }));

const OUT = 1;
const IN = 2;

const MOVE_IN_SCOPE = `move.tenantSpuId = ? AND bill.unitId = ? AND move.proDate BETWEEN ? AND ?
  AND move.shopId IN (SELECT value FROM json_each(?))`;

/** Pieces that were sent to another shop or received from one, as the ledger has them. */
const MOVES = `FROM stockMove move JOIN rec bill ON bill.id = move.bill
    AND bill.kind IN ('transfer', 'chainTransfer')
  WHERE ${MOVE_IN_SCOPE}`;

const OTHER_SHOP = `CASE WHEN move.num < 0
    THEN json_extract(bill.data, iif(bill.kind = 'transfer', '$.otherShopId', '$.inShopId'))
    ELSE json_extract(bill.data, iif(bill.kind = 'transfer', '$.shopId', '$.outShopId')) END`;

const moveRows = (form: Form, session: Session) =>
  rows<Form>(
    `SELECT move.shopId, ${OTHER_SHOP} otherShopId, iif(move.num < 0, ${OUT}, ${IN}) inOutType,
       sum(abs(move.num)) moveNum ${MOVES} GROUP BY 1, 2, 3 ORDER BY 1, 2`,
    ...scopeOf(form, session).given,
  ).map(rounded);

const sumOf = (found: Form[], field: string) =>
  rounded({ sum: found.reduce((sum, own) => sum + (own[field] ?? 0), 0) }).sum;

/** One figure for each list that the person may open. */
const totals: Handler = (form, session) => {
  const moves = may(goods.statisticalTransfer, session) ? moveRows(form, session) : [];
  const moved = (type: number) =>
    sumOf(
      moves.filter(({ inOutType }) => inOutType === type),
      'moveNum',
    );
  return {
    ...(maySeeStock(session) && { stockNum: sumOf(stockRows(form, session), 'stockNum') }),
    ...(may(goods.statisticalSale, session) && {
      salesNum: sumOf(soldRows(form, session), 'salesNum'),
    }),
    ...(may(goods.statisticalPurchase, session) && {
      purNum: sumOf(boughtRows(form, session), 'purNum'),
    }),
    ...(may(goods.statisticalCust, session) && { custNum: customerRows(form, session).length }),
    ...(may(goods.statisticalTransfer, session) && {
      moveOutNum: moved(OUT),
      moveInNum: moved(IN),
    }),
    ...(may(goods.statisticalProfit, session) && {
      profit: sumOf(profitRows(form, session), 'profit'),
    }),
  };
};

/** All rows of a list, each with the names of what it is about. */
const whole =
  (read: (form: Form, session: Session) => Form[]): Handler =>
  (form, session) => {
    const found = read(form, session);
    return { rows: withCaptions(found, session), total: found.length };
  };

const customers: Handler = (form, session) => {
  const { rows: shown, total } = ranked(customerRows(form, session), form, 'totalNum desc');
  return { rows: withCaptions(shown, session), total };
};

const profits: Handler = (form, session) => {
  const found = profitRows(form, session);
  return {
    rows: pageOf(found, form),
    total: found.length,
    sum: { totalNum: sumOf(found, 'totalNum'), profit: sumOf(found, 'profit') },
  };
};

// --- The records behind a figure -----------------------------------------------------------------

interface Records {
  columns: string;
  source: string;
  given: Scope['given'];
}

/** One page of records, the newest first, with how many there are; of one colour and size if asked for. */
function recordsOf({ columns, source, given }: Records, form: Form) {
  const { size, offset } = page(form);
  const isOfSku = form.colorId !== undefined;
  const found = isOfSku ? `${source} AND colorId = ? AND sizeId = ?` : source;
  const values = isOfSku ? [...given, Number(form.colorId), Number(form.sizeId) || 0] : given;
  const [{ total }] = rows<{ total: number }>(`SELECT count(*) total ${found}`, ...values);
  const shown = rows<Form>(
    `SELECT ${columns} ${found} ORDER BY 2 DESC, 1 DESC LIMIT ? OFFSET ?`,
    ...values,
    size,
    offset,
  );
  return { found: shown, total };
}

const flowRecords: Handler = (form, session) => {
  const { styleId, shops, days } = scopeOf(form, session);
  const given = [styleId, session.unitId, ...days, JSON.stringify(shops)];
  const { found, total } = recordsOf(
    {
      columns: `move.id, move.proDate bizDate, move.bill billId, move.shopId, colorId, sizeId,
     move.num, ${BIZ_TYPE} bizType, bill.kind kind,
     ifnull(json_extract(bill.data, '$.ownerId'), json_extract(bill.data, '$.createdBy')) ownerId`,
      source: `FROM stockMove move JOIN rec bill ON bill.id = move.bill WHERE ${MOVE_IN_SCOPE}`,
      given,
    },
    form,
  );
  return { rows: withCaptions(found, session), total };
};

/** The lines of sales or purchases with these goods: those that went out, or those that came back. */
const lineRecords =
  (kind: 'sale' | 'purchase', isBack: boolean): Handler =>
  (form, session) => {
    const { given, sold } = scopeOf(form, session);
    const isPurchase = kind === 'purchase';
    const price = isPurchase ? 'realPrice' : `${LINE_WORTH} / num`;
    const num = isBack ? 'backNum' : { sale: 'salesNum', purchase: 'purNum' }[kind];
    const { found, total } = recordsOf(
      {
        columns: `id, proDate, bill billId, shopId, compId, colorId, sizeId, abs(num) ${num}, ${price} price`,
        source: `FROM line WHERE kind = '${kind}' AND flag = 1 AND num ${isBack ? '<' : '>'} 0 AND ${isPurchase ? IN_SCOPE : SOLD}`,
        given: isPurchase ? given : sold,
      },
      form,
    );
    const bizType = isPurchase ? 1300 : 1112;
    const shown = found.map(
      (line): Form => ({
        ...(isPurchase ? open(line, session) : rounded(line)),
        bizType,
        ...(isPurchase && !maySee(Generals.provider, session) && { compId: undefined }),
      }),
    );
    return { rows: withCaptions(shown, session), total };
  };

/** The sales to one customer in which he bought the goods or brought them back. */
const customerRecords: Handler = (form, session) => {
  const { sold } = scopeOf(form, session);
  const source = `${SOLD_TO} AND compId = ?`;
  const asked = [...sold, Number(form.compId) || 0];
  const { size, offset } = page(form);
  const found = rows<Form>(
    `SELECT bill id, bill billId, proDate, shopId, sum(soldLine.num) totalNum,
       sum(soldLine.money) totalMoney ${source}
     GROUP BY bill ORDER BY proDate DESC, bill DESC LIMIT ? OFFSET ?`,
    ...asked,
    size,
    offset,
  );
  const { total = 0 } = row<Form>(`SELECT count(DISTINCT bill) total ${source}`, ...asked) ?? {};
  const shown = found.map((sums) => {
    const { billNo, ownerId } = get('sale', sums.id, session);
    return { ...rounded(sums), billNo, ownerId, bizType: 1112 };
  });
  return { rows: withCaptions(shown, session), total };
};

const moveRecords =
  (type: number): Handler =>
  (form, session) => {
    const { given } = scopeOf(form, session);
    const { found, total } = recordsOf(
      {
        columns: `move.id, move.proDate, move.bill billId, bill.kind kind, move.shopId,
       ${OTHER_SHOP} otherShopId, abs(move.num) num, colorId, sizeId, ${BIZ_TYPE} bizType`,
        source: `${MOVES} AND move.num ${type === OUT ? '<' : '>'} 0`,
        given,
      },
      form,
    );
    return { rows: withCaptions(found, session), total };
  };

const { statisticalSale, statisticalPurchase, statisticalCust } = goods;
const { statisticalProfit, statisticalTransfer } = goods;

export default {
  'vx-dres-loadGoodsStatisticalSum': totals,
  'vx-dres-loadGoodsStatisticalInv': allow(stockRight, whole(stockRows)),
  'vx-dres-loadGoodsStatisticalSale': allow(statisticalSale, whole(soldRows)),
  'vx-dres-loadGoodsStatisticalPur': allow(statisticalPurchase, whole(boughtRows)),
  'vx-dres-loadGoodsStatisticalCust': allow(statisticalCust, customers),
  'vx-dres-loadGoodsStatisticalProfit': allow(statisticalProfit, profits),
  'vx-dres-loadGoodsStatisticalMove': allow(statisticalTransfer, whole(moveRows)),
  'vx-dres-loadGoodsStatisticalInvFlow': allow(stockRight, flowRecords),
  'vx-dres-loadGoodsStatisticalSaleDetail': allow(statisticalSale, lineRecords('sale', false)),
  'vx-dres-loadGoodsStatisticalSaleBackDetail': allow(statisticalSale, lineRecords('sale', true)),
  'vx-dres-loadGoodsStatisticalPurDetail': allow(
    statisticalPurchase,
    lineRecords('purchase', false),
  ),
  'vx-dres-loadGoodsStatisticalPurBackDetail': allow(
    statisticalPurchase,
    lineRecords('purchase', true),
  ),
  'vx-dres-loadGoodsStatisticalCustDetails': allow(statisticalCust, customerRecords),
  'vx-dres-loadGoodsStatisticalMoveOutDetails': allow(statisticalTransfer, moveRecords(OUT)),
  'vx-dres-loadGoodsStatisticalMoveInDetails': allow(statisticalTransfer, moveRecords(IN)),
} satisfies Record<string, Handler>;
