/*
 * Works out the sales, customer, goods and profit figures of some days and shops, and besides them
 * the stock at a day's end and the course of the sales money. diaryFigures reads the sales once
 * and hands them to the sections that the person may see. Each section fetches its numbers by
 * shop, which are added up by name, and only then are averages and shares derived from the sums.
 * Buyers are the exception: their total is counted separately, because one customer can buy in
 * several shops.
 */
import { divide, round } from '../../src/core/numbers/DecimalMath';
import { Features } from '../../src/core/rights/Features';
import { Generals } from '../../src/core/rights/Generals';
import { IS_PURCHASE } from '../bill/sold';
import { countsGifts } from '../core/params';
import { may, maySee } from '../core/people/rights';
import type { Session } from '../core/people/session';
import { rows } from '../core/records/db';
import { dateText, find, roundMoney } from '../core/records/record';
import { bound, boundDays, SALES_IN_SCOPE, type Scope } from '../core/records/reportScope';
import { extraWorth } from '../goods/extraWorth';
import { allStyles } from '../goods/styleFilter';

/** Figures by their names. */
export type Figures = Record<string, number>;

/** Numbers of each shop that add up to those of all. */
type ByShop = Map<number, Figures>;

const { diary } = Features;

const byShop = (found: Figures[]): ByShop =>
  new Map(found.map(({ shopId, ...numbers }) => [shopId, numbers]));

/**
 * A shop that sold nothing gets no row here and so no entry; its zeros come from the defaults in
 * the sections.
 */
const soldIn = (scope: Scope) =>
  byShop(
    rows<Figures>(
      `SELECT shopId, sum(billNum) bills, sum(money) money, sum(num) num, sum(cost) cost,
         sum(giftNum) giftNum, sum(backMoney) backMoney
       FROM soldDay WHERE ${SALES_IN_SCOPE} GROUP BY shopId`,
      ...bound(scope),
    ),
  );

/** On how many of their bills somebody bought something. */
const purchasesIn = (scope: Scope) =>
  byShop(
    rows<Figures>(
      `SELECT shopId, count(*) purchases FROM sold WHERE ${IS_PURCHASE} AND ${SALES_IN_SCOPE}
       GROUP BY shopId`,
      ...bound(scope),
    ),
  );

/**
 * The first placeholder is the kind, the other four are filled by boundDays in its order: unit,
 * first day, last day, shops as JSON. SQLite refuses a query whose INDEXED BY index is missing or
 * of no use to it, so a change to these conditions has to suit rec_heads.
 */
const BILLS = `FROM rec INDEXED BY rec_heads WHERE kind = ? AND flag = 1 AND unitId = ?
  AND json_extract(data, '$.proDate') BETWEEN ? AND ?
  AND shopId IN (SELECT value FROM json_each(?)) GROUP BY shopId`;

const boughtIn = (scope: Scope) =>
  byShop(
    rows<Figures>(
      `SELECT shopId, sum(json_extract(data, '$.totalNum')) purNum,
         sum(json_extract(data, '$.totalMoney')) purMoney ${BILLS}`,
      'purchase',
      ...boundDays(scope),
    ),
  );

const rechargedIn = (scope: Scope) =>
  byShop(
    rows<Figures>(
      `SELECT shopId, sum(json_extract(data, '$.payMoney')) rechargeMoney ${BILLS}`,
      'recharge',
      ...boundDays(scope),
    ),
  );

/** Customers that these shops added, whatever became of them. */
export const newCustomersOf = (scope: Scope) => {
  // createdDate has a time of day, and such a text sorts after the bare date. Without the time
  // added to endDate below, customers added on the last day would be left out.
  const [unitId, startDate, endDate, shops] = boundDays(scope);
  return byShop(
    rows<Figures>(
      `SELECT shopId, count(*) addNum FROM rec
       WHERE kind = 'sc_user_cust' AND unitId = ? AND flag >= 0
       AND json_extract(data, '$.createdDate') BETWEEN ? AND ?
       AND shopId IN (SELECT value FROM json_each(?)) GROUP BY shopId`,
      unitId,
      startDate,
      `${endDate} 23:59:59`,
      shops,
    ),
  );
};

/** Who bought something, and who of them had done so before, in whichever shop of the business. */
function buyersIn(scope: Scope, isByShop: boolean) {
  // The text goes into both column lists: 'shopId,' gives a row for each shop, nothing gives a
  // single row for all. The start date is bound first since its placeholder comes first. Whoever
  // bought before that day, in whatever shop, is an old buyer. Putting "former." before
  // IS_PURCHASE works only while that condition begins with its column.
  const count = (shopId = '') =>
    rows<Figures>(
      `SELECT ${shopId} count(*) buyerNum, sum(EXISTS(
         SELECT 1 FROM sold former INDEXED BY sold_of_party
         WHERE former.compId = buyer.compId AND former.compId > 0 AND former.proDate < ?
         AND former.${IS_PURCHASE})) oldBuyerNum
       FROM (SELECT DISTINCT ${shopId} compId FROM sold
         WHERE ${SALES_IN_SCOPE} AND compId > 0 AND ${IS_PURCHASE}) buyer
       ${shopId && 'GROUP BY shopId'}`,
      scope.period.startDate,
      ...bound(scope),
    );
  // A customer of two shops is one customer.
  return { shops: isByShop ? byShop(count('shopId,')) : new Map(), all: count()[0] };
}

/** Which goods were in use when a day was over, whatever became of them since. */
function inUseAt(day: string, session: Session) {
  // The earliest entry after the day tells the state in which the day ended; SQLite takes the bare
  // flag from the very row that has min(id). A style with flag -1 today whose first later entry
  // says 1 was therefore still in use.
  const styles = allStyles(session);
  const former = new Map(
    rows<{ styleId: number; flag: number }>(
      'SELECT styleId, flag, min(id) FROM formerState WHERE day > ? GROUP BY styleId',
      day,
    ).map(({ styleId, flag }) => [styleId, flag]),
  );
  // Without a later entry the present flag holds. A style found in neither place isn't in use.
  return (id: number) => (former.get(id) ?? styles.get(id)?.flag) === 1;
}

/** What lay in the shops when a day was over, at today's purchase prices. */
export function stockAt({ period, shops, session }: Scope): ByShop {
  const styles = allStyles(session);
  const isInUse = inUseAt(period.endDate, session);
  const list = JSON.stringify(shops);
  // Counts back from today: the present stock less all that moved after the day. If 10 lie there
  // now and 3 came and 5 went since, the moves sum to -2, and 10 + 2 = 12 lay there then.
  const moved = rows<{ shopId: number; styleId: number; num: number }>(
    `SELECT shopId, styleId, num FROM styleStock WHERE shopId IN (SELECT value FROM json_each(?))
     UNION ALL
     SELECT shopId, tenantSpuId, -sum(num) FROM stockMoveByDay
     WHERE proDate > ? AND shopId IN (SELECT value FROM json_each(?)) GROUP BY 1, 2`,
    list,
    period.endDate,
    list,
  );
  // Each shop starts with zeros, so one without goods still has an entry. The rows below are asked
  // for these same shops, which is what the casts rely on.
  const found: ByShop = new Map(shops.map((id) => [id, { stockNum: 0, stockMoney: 0 }]));
  for (const { shopId, styleId, num } of moved) {
    const stock = found.get(shopId) as Figures;
    if (!isInUse(styleId)) continue;
    stock.stockNum += num;
    // A style without a usable purchase price adds its number but no money; NaN would spoil the
    // whole sum.
    stock.stockMoney += num * (Number(styles.get(styleId)?.purPrice) || 0);
  }
  // This changes only the money, as the pieces were already counted above.
  for (const { shopId, styleId, money } of extraWorth(
    { shops, endDate: period.endDate },
    session,
  )) {
    if (isInUse(styleId)) (found.get(shopId) as Figures).stockMoney += money;
  }
  return found;
}

const share = (part = 0, whole = 0, digits = 2) => round(divide(part, whole), digits);

/**
 * A part of the report: the right that opens it, the queries that feed it and the step from sums
 * to figures.
 */
interface Section {
  name: 'sales' | 'cust' | 'goods' | 'profit';
  right: string;
  /**
   * A plain map is added up over its shops for the total. A source whose numbers can't be added
   * that way brings its own total as "all".
   */
  sums(scope: Scope, sold: ByShop, isByShop: boolean): (ByShop | { shops: ByShop; all: Figures })[];
  /** What is shown, in this order, of the numbers that add up. */
  figures(sums: Figures, session: Session): Figures;
}

/** The one meaning that the figures of the business have in every report. */
const SECTIONS: Section[] = [
  {
    name: 'sales',
    right: diary.sale,
    sums: (scope, sold) => [sold, purchasesIn(scope)],
    // Averages divide by purchases, not by all bills. With 12 pieces, 2 of them gifts, on 5
    // purchases, numPerBill is 2.4 if gifts count and 2 if they don't.
    figures: ({ money, num = 0, giftNum = 0, bills, purchases = 0, backMoney }, session) => ({
      salesMoney: money ?? 0,
      salesNum: num,
      billNum: bills ?? 0,
      purchaseNum: purchases,
      moneyPerBill: share(money, purchases),
      numPerBill: share(countsGifts(session) ? num : num - giftNum, purchases),
      backMoney: backMoney ?? 0,
    }),
  },
  {
    name: 'cust',
    right: diary.customer,
    sums: (scope, _sold, isByShop) => [
      newCustomersOf(scope),
      buyersIn(scope, isByShop),
      rechargedIn(scope),
    ],
    figures: ({ addNum, buyerNum, oldBuyerNum, rechargeMoney }) => ({
      addNum: addNum ?? 0,
      buyerNum: buyerNum ?? 0,
      oldBuyerNum: oldBuyerNum ?? 0,
      rechargeMoney: rechargeMoney ?? 0,
    }),
  },
  {
    name: 'goods',
    right: diary.goods,
    sums: (scope) => [boughtIn(scope), stockAt(scope)],
    figures: ({ purNum, purMoney, stockNum, stockMoney }, session) => {
      // Without this right the money fields are left out altogether, not shown as zero.
      const isMoneySeen = maySee(Generals.purprice, session);
      return {
        purNum: purNum ?? 0,
        ...(isMoneySeen && { purMoney: purMoney ?? 0 }),
        stockNum: stockNum ?? 0,
        ...(isMoneySeen && { stockMoney: stockMoney ?? 0 }),
      };
    },
  },
  {
    name: 'profit',
    right: diary.profit,
    sums: (_scope, sold) => [sold],
    figures: ({ money = 0, cost = 0 }) => profitOf(money, cost),
  },
];

/** Sales money less what the goods cost, and its share of the sales money. What came back alone has none. */
export function profitOf(money: number, cost: number) {
  // Sales of 200 that cost 150 give a profit of 50 and a margin of 0.25. The lower bound of 0
  // keeps returns that outweigh the sales from turning the margin's sign.
  const profit = roundMoney(money - cost);
  return { profit, grossProfitMargin: share(profit, Math.max(0, roundMoney(money)), 6) };
}

/**
 * Changes the sums it is given. A missing source adds nothing and null counts as 0, as SQL sums
 * over no rows are null.
 */
function add(sums: Figures, more: Figures = {}) {
  for (const [name, number] of Object.entries(more)) sums[name] = (sums[name] ?? 0) + (number ?? 0);
  return sums;
}

const rounded = (figures: Figures): Figures =>
  Object.fromEntries(Object.entries(figures).map(([name, number]) => [name, roundMoney(number)]));

export interface SectionFigures {
  name: Section['name'];
  all: Figures;
  shops: { shopId: number; shopName: string; figures: Figures }[];
}

/**
 * The sections that the person may see: all shops together, and each one when there are several, unless
 * nobody asks for them.
 */
export function diaryFigures(scope: Scope, isByShop = scope.shops.length > 1): SectionFigures[] {
  const { shops, session } = scope;
  // Read once for both the sales and the profit section.
  const sold = soldIn(scope);
  // Filtering comes first, so that the queries of a section that stays hidden aren't run.
  return SECTIONS.filter(({ right }) => may(right, session)).map((section) => {
    const sources = section.sums(scope, sold, isByShop);
    // Rounds the sums before anything is derived from them, and the results once more.
    const figures = (sums: Figures) => rounded(section.figures(rounded(sums), session));
    const all: Figures = {};
    for (const source of sources) {
      if (source instanceof Map) for (const numbers of source.values()) add(all, numbers);
      else add(all, source.all);
    }
    // Uses the sources already fetched, so a further shop costs no further query of the sums.
    const ofShop = (id: number) => {
      const sums: Figures = {};
      for (const source of sources) {
        add(sums, (source instanceof Map ? source : source.shops).get(id));
      }
      const shopName = String(find('shop', id, session)?.name ?? '');
      return { shopId: id, shopName, figures: figures(sums) };
    };
    return {
      name: section.name,
      all: figures(all),
      shops: isByShop ? shops.map(ofShop) : [],
    };
  });
}

/**
 * A day's trend spans at least these hours, if they have come already; sales outside them widen
 * it.
 */
const OPENING = 9;
const CLOSING = 21;
const twoDigits = (number: number) => String(number).padStart(2, '0');

/** The sales money along a period: of a day by hours, otherwise by days, up to now. */
export function salesTrend(scope: Scope): Figures {
  const now = new Date();
  const today = dateText(now);
  const { startDate, endDate } = scope.period;
  const isDay = startDate === endDate;
  const found = new Map(
    rows<{ label: string | number; money: number }>(
      `SELECT ${isDay ? 'hour' : 'proDate'} label, sum(money) money
       FROM ${isDay ? 'sold' : 'soldDay'} WHERE ${SALES_IN_SCOPE} GROUP BY label`,
      ...bound(scope),
    ).map(({ label, money }) => [label, roundMoney(money)]),
  );
  if (isDay) {
    // Today ends with the current hour, any other day at closing. At 8 o'clock, with no sales yet,
    // both bounds are 8 and only "08:00" is shown; a past day with a sale at 7 runs from 7 to 21,
    // which makes 15 entries.
    const latest = startDate === today ? now.getHours() : CLOSING;
    const hours = [...(found.keys() as Iterable<number>), Math.min(OPENING, latest), latest];
    const first = Math.min(...hours);
    const length = Math.max(...hours) - first + 1;
    // Never whole numbers: an object puts these into an order of their own.
    return Object.fromEntries(
      Array.from({ length }, (_, index) => first + index).map((hour) => [
        `${twoDigits(hour)}:00`,
        found.get(hour) ?? 0,
      ]),
    );
  }
  // Only a period that today falls into is cut short; one that is over or lies ahead runs to its
  // end.
  const last = today >= startDate && today < endDate ? today : endDate;
  const trend: Figures = {};
  // Starts at noon UTC and steps in UTC, so neither the server's time zone nor a change of clocks
  // can skip or repeat a day.
  for (const day = new Date(`${startDate}T12:00:00Z`); ; day.setUTCDate(day.getUTCDate() + 1)) {
    const text = day.toISOString().slice(0, 10);
    if (text > last) return trend;
    // Days without sales are kept as 0, so the line has no gaps.
    trend[text.slice(5)] = found.get(text) ?? 0;
  }
}
