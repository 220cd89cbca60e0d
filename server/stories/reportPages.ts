/*
 * Reads the report pages for a span of days and boils them down to one flat map of named figures.
 * readPeriod turns a period's name into its first and last day, lets readDays fetch the figures,
 * and adds what the trend page says of earlier periods. readDays ties the dates and the person
 * into one report function, which the helpers share, so that they all ask about the same days. On
 * the way it expects the pages to agree on the sales, so a story fails on a contradiction even
 * where it names no figure of it.
 */
import { expect } from 'vitest';
import { periodOf } from '../../src/statistics/periods';
import { CompareChooseMode, DateChooseMode } from '../../src/statistics/statisticsConstants';
import type { Form } from '../core/people/session';
import { dateText } from '../core/records/record';
import { cents, sumOf } from './deeds';
import type { Figures } from './figures';
import { as, HERE, type Name, SELLERS, THERE } from './people';

/** The old year ends on a Friday. */
export const [EVE, NEW_YEAR] = ['2027-12-31', '2028-01-01'];

const { day, week, month, year } = DateChooseMode;

/** What the owner looks at, by a day in it. */
const PERIODS = {
  Eve: [EVE, day],
  'New Year': [NEW_YEAR, day],
  'that week': [EVE, week],
  'the next week': ['2028-01-03', week],
  December: [EVE, month],
  January: [NEW_YEAR, month],
  'the old year': [EVE, year],
  'the new year': [NEW_YEAR, year],
  'the next February': ['2029-02-28', month],
  'the next December': ['2028-12-22', month],
  'the next Christmas': ['2028-12-22', week],
} as const;

export type PeriodName = keyof typeof PERIODS;
/**
 * Object.keys gives plain strings; filtering by this guard makes them period names again without a
 * cast.
 */
export const isPeriod = (name: string): name is PeriodName => name in PERIODS;

const ALL_SHOPS = -1;
/** The list of sales shows no collections. */
const SALES = '1,2,12,13,5,15,9,17';
/** By what shares are told. */
const [COLORS, CLASSES] = [1, 4];
/**
 * The stories put these codes on the goods' cards and readDays filters by them, so both sides have
 * to use the same ones.
 */
export const SEASONS = { winter: 632004, summer: 632002 };

/**
 * Sellers and shops share one table, which works as long as their numbers differ. An id without an
 * entry would be listed under the key "undefined".
 */
const NAMES: Record<number, string> = {
  [SELLERS.Mei]: 'Mei',
  [SELLERS.Tom]: 'Tom',
  [HERE]: 'here',
  [THERE]: 'there',
};

type Report = (method: string, form?: Form) => Form;

/**
 * The form is spread last, so a single page can override a default, as the list of sales does with
 * its own filters.
 */
const reporting =
  (proDateGte: string, proDateLte: string, who: Name): Report =>
  (method, form = {}) =>
    as(who).ask(method, undefined, {
      proDateGte,
      proDateLte,
      shopIds: ALL_SHOPS,
      pageSize: 0,
      ...form,
    });

/** The rankings by profit, each with all that was sold. */
const rankingsOf = (report: Report) => {
  const by = (name: string): Form[] => report(`vx-rofa-fetch${name}`).rows;
  return {
    goods: by('ProfitBySku'),
    suppliers: by('ProfitBySupp'),
    brands: by('ProfitByBrand'),
    customers: by('ProfitByCust'),
    sellers: by('ProfitBySeller'),
    shops: by('ShopProfitData'),
    bills: by('ProfitByBill'),
  };
};

/** What each goods brought, as its own page says. */
const soldByPage = (goods: Form[], report: Report) =>
  goods.flatMap(({ id: tenantSpuId }) =>
    tenantSpuId ? report('vx-dres-loadGoodsStatisticalSale', { tenantSpuId, shopId: '' }).rows : [],
  );

/** What the days that are over brought, as the calendar of the summary says, and today. */
function dayByDay(first: string, last: string, who: Name) {
  const { rows } = reporting(first, last, who)('vx-rofa-fetchDayEndList');
  const today = dateText();
  // Comparing the dates as text needs them written year first. The inner readDays covers a single
  // day and so never comes back here, which ends the recursion after one step. With the clock on
  // 2028-01-01, the old year gets nothing added, the new year gets that day.
  const now = first <= today && today <= last ? readDays(today, today, who) : undefined;
  return {
    sales: cents(sumOf(rows, 'salesMoney') + (now?.sales ?? 0)),
    taken: cents(sumOf(rows, 'receiveMoney') + (now?.taken ?? 0)),
  };
}

/** What was sold, wherever it is told. */
function salesByPage(report: Report, rankings: ReturnType<typeof rankingsOf>) {
  const share = (typeId: number) =>
    sumOf(report('vx-rofa-fetchMatPercentData', { typeId }).rows, 'actualSalesMoney');
  // These pages tell sales and returns apart, so the returns are taken off below to match the
  // other totals.
  const pages = soldByPage(rankings.goods, report);
  const listed = { shopId: ALL_SHOPS, flag: 1, srcTypeIn: SALES };
  // The keys are only labels for a failing comparison: "profit" holds the money of the profit
  // page, not its profit. Each ranking is added up as well, so a sale that one of them leaves out
  // shows.
  return {
    profit: report('vx-rofa-diary-findProfitSum').money,
    'what is left': report('vx-rofa-diary-findOperatingProfit').netSales,
    'list of sales': report('vx-rofa-sales-bill-list', listed).sum.totalMoney ?? 0,
    colours: share(COLORS),
    classes: share(CLASSES),
    'pages of the goods': cents(sumOf(pages, 'salesMoney') - sumOf(pages, 'backMoney')),
    ...Object.fromEntries(
      Object.entries(rankings).map(([name, rows]) => [name, sumOf(rows, 'money')]),
    ),
  };
}

/**
 * Rows of the same name don't add up: the last one wins.
 */
const byName = (rows: Form[], nameOf: (row: Form) => string, figure = 'money'): Figures =>
  Object.fromEntries(rows.map((row) => [nameOf(row), row[figure]]));

/** What the pages say of some days: where several tell a figure, they tell the same. */
export function readDays(first: string, last = first, who: Name = 'the owner'): Figures {
  const report = reporting(first, last, who);
  const { sales, cust, profit, goods, cash, staff } = report('vx-rofa-fetchDayEndSum');
  const { salesMoney } = sales;
  const taken = sumOf(cash.accounts, 'money');
  const rankings = rankingsOf(report);
  const period = { startDate: first, endDate: last };
  const { salesDiary: diary } = report('vx-rofa-area-diary-for-diary', period);
  const told = {
    home: report('vx-rofa-index-diary', { ...period, shopId: 0 }).salesDiary.salesMoney,
    diary: diary.salesMoney,
    ...salesByPage(report, rankings),
  };
  // The expected object has the same keys, each with the sales of the day-end summary, so a
  // failure names the page that differs.
  expect(told).toEqual(Object.fromEntries(Object.keys(told).map((page) => [page, salesMoney])));
  if (first < last) expect(dayByDay(first, last, who)).toEqual({ sales: salesMoney, taken });
  const ofSeason = (season: number) =>
    report('vx-rofa-fetchStatSpuStates', { season }).sum.actualSalesMoney;
  const sellers = report('vx-rofa-fetchStatisticsStaffPerformanceData').rows;
  const customers = report('vx-rofa-fetchStatisticsCustomerAnalyseData').rows;
  // Later entries replace earlier ones of the same name, so no goods, brand or person may be
  // called like a figure. The averages get a prefix to stay apart from the totals: "Mei" and
  // "average of Mei".
  return {
    sales: salesMoney,
    profit: profit.profit,
    taken,
    income: cash.inMoney,
    expenses: cash.outMoney,
    left: profit.operatingProfit,
    performance: staff.performance,
    margin: cents(profit.grossProfitMargin * 100),
    bills: sales.billNum,
    'average sale': diary.moneyPerBill,
    'pieces per sale': diary.numPerBill,
    buyers: cust.buyerNum,
    'buyers who came back': cust.oldBuyerNum,
    pieces: goods.stockNum,
    worth: goods.stockMoney,
    winter: ofSeason(SEASONS.winter),
    summer: ofSeason(SEASONS.summer),
    ...byName(rankings.goods, ({ dresName }) => dresName),
    ...byName(rankings.brands, ({ vxCaption }) => vxCaption.brandId),
    ...byName(rankings.suppliers, ({ vxCaption }) => vxCaption.suppId),
    ...byName(rankings.customers, ({ vxCaption }) => vxCaption.compId),
    ...byName([...rankings.sellers, ...rankings.shops], ({ id }) => NAMES[id]),
    ...byName(customers, ({ vxCaption }) => `average of ${vxCaption.compId}`, 'avgTransValue'),
    ...byName(sellers, ({ id }) => `average of ${NAMES[id]}`, 'avgMoney'),
  };
}

/** A day, week, month or year as the diary shows it, beside the one before and the same one a year ago. */
export function readPeriod(name: PeriodName): Figures {
  const [now, mode] = PERIODS[name];
  const { startDate, endDate } = periodOf(now, mode);
  const beside = (compare: CompareChooseMode) => {
    // The trend page gets a day and the kind of period instead of two dates, and both enum values
    // go out one higher than they are here.
    const form = { now, timeKind: mode + 1, trendKind: compare + 1, shopIds: ALL_SHOPS };
    return as('the owner').ask('vx-rofa-trend-diary', undefined, form);
  };
  // Despite its name, lastPeriod is the comparison with a year ago; chain is the one with the
  // period just before.
  const { salesQuota, salesMoneyTrendQuota: hours } = beside(CompareChooseMode.chain);
  const { last, linkRatio } = salesQuota.salesMoney;
  // The ratio is a fraction: 100 after 600 is -0.8333 and becomes -83.33; without a ratio the
  // change is 0. Figures by the hour are added for a day only, as spreading false adds nothing.
  return {
    ...readDays(startDate, endDate),
    before: last,
    change: cents((linkRatio ?? 0) * 100),
    'a year ago': beside(CompareChooseMode.lastPeriod).salesQuota.salesMoney.last,
    ...(mode === day && hours),
  };
}
