/*
 * Checks the reports against one demonstration shop by counting the same figures in independent
 * ways: from lists of bills, from tables and from other reports. The first tests only read the six
 * weeks of bills that are there. Later ones open a till, save bills of known price and compare the
 * figures with sums done by hand, often on an early day of their own where nothing else was sold.
 * All share one database, so what a test saves stays for the next ones, and shops, stock or rights
 * that would disturb them are put back.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { BillRecordType } from '../../../src/bill/BillRecordType';
import { Features } from '../../../src/core/rights/Features';
import { Generals } from '../../../src/core/rights/Generals';
import type { Period } from '../../../src/statistics/periods';
import { forgetFormer, noteFormerSales } from '../../bill/sold';
import { unsoldSales } from '../../bill/unsold';
import type { Form, Session } from '../../core/people/session';
import { closeDb, row, rows, value } from '../../core/records/db';
import { dateText, insert, records, roundMoney, update } from '../../core/records/record';
import { openDemoShop } from '../../demo/demoShop';
import { logIn } from '../../testShop';

// The whole demonstration shop: six weeks of bills of every kind in two shops.
beforeAll(() => openDemoShop());
afterAll(closeDb);

const [FIRST, SECOND] = [11, 12];
const MANAGER = '13800000002';
const OWN_SHOP_ONLY = '13800000011';
const CLERK = '13800000003';
const OTHER_SHOP = '13800000004';
const REFUND = 9;
const DAY_MS = 86_400_000;

const daysAgo = (days: number) => dateText(new Date(Date.now() - days * DAY_MS));
/**
 * A field that a row lacks counts as 0, and rounding happens once, after adding, so that fractions
 * don't pile up.
 */
const sumOf = (list: Form[], field: string) =>
  roundMoney(list.reduce((sum, row) => sum + Number(row[field] ?? 0), 0));

/**
 * Reaches back beyond the demonstration bills, and so also takes in those that the tests below
 * save on days in February 2020.
 */
const SINCE_LONG_AGO = { proDateGte: '2020-01-01', proDateLte: daysAgo(0) };

/**
 * The kinds of bill that make up the sales. REFUND is among them, so returns lower the sums.
 */
const SALES = '1,2,12,13,5,15,9,17';

/** The bills of some days as their lists show them. */
function lists({ startDate, endDate }: Period, shopIds: string) {
  // A page size of 0 brings the whole list at once, which the counting below relies on.
  const { ask } = logIn();
  const days = { proDateGte: startDate, proDateLte: endDate, shopIds, flag: 1, pageSize: 0 };
  const { rows: sales, sum } = ask('vx-rofa-sales-bill-list', { ...days, srcTypeIn: SALES });
  // Those of which nothing was paid stand there, and count nowhere.
  const unsold = new Set(unsoldSales({ unitId: 1 }).map(({ id }) => id));
  // The money is the list's own sum and isn't added up again from the filtered rows, so the two
  // agree only if unsold bills add nothing to it.
  return {
    sales: (sales as Form[]).filter(({ id }) => !unsold.has(id)),
    salesMoney: sum.totalMoney,
    purchases: ask('vx-trade-purBill-findBill', days).rows as Form[],
    recharges: ask('vx-rofa-finInVipRechargeBill-listWithPayWays', days).rows as Form[],
  };
}

/** What the goods of some bills cost, counted from their lines. */
const costOf = (bills: Form[]) =>
  roundMoney(
    value(
      'SELECT sum(cost * num) FROM line WHERE flag = 1 AND bill IN (SELECT value FROM json_each(?))',
      JSON.stringify(bills.map(({ id }) => id)),
    ) ?? 0,
  );

/** The figures of the diary, counted from the lists. */
function counted(period: Period, shopIds: string) {
  const { sales, salesMoney, purchases, recharges } = lists(period, shopIds);
  // Returns stay among the sales as well; here they are only picked out for the money given back.
  const refunds = sales.filter(({ srcType }) => srcType === REFUND);
  const profit = roundMoney(salesMoney - costOf(sales));
  // Customers are counted if they are known by name and took goods. Sales to walk-in customers
  // have 0 as compId, and the set below counts somebody with three bills once.
  const buyers = sales.filter(({ compId, salesNum }) => compId > 0 && salesNum > 0);
  return {
    salesDiary: {
      salesMoney,
      salesNum: sumOf(sales, 'totalNum'),
      billNum: sales.length,
      backMoney: Math.abs(sumOf(refunds, 'totalMoney')),
    },
    custDiary: {
      buyerNum: new Set(buyers.map(({ compId }) => compId)).size,
      rechargeMoney: sumOf(recharges, 'payMoney'),
    },
    goodsDiary: {
      purNum: sumOf(purchases, 'totalNum'),
      purMoney: sumOf(purchases, 'totalMoney'),
    },
    profitDiary: { profit },
  };
}

/**
 * Figures that may be added over the shops. The number of buyers is left out: who bought in both
 * shops is one buyer in the total but one in each shop.
 */
const ADDED_UP: Record<string, string[]> = {
  salesDiary: ['salesMoney', 'salesNum', 'billNum', 'backMoney'],
  custDiary: ['addNum', 'rechargeMoney'],
  goodsDiary: ['purNum', 'purMoney', 'stockNum', 'stockMoney'],
  profitDiary: ['profit'],
};

// The two numbers are days back from today for the first and the last day, so 13 and 7 make a
// week; -1 stands for both shops.
test.each([
  ['today, in both shops', 0, 0, '-1'],
  ['today, in one shop', 0, 0, String(SECOND)],
  ['a week', 13, 7, '-1'],
  ['everything since the first bill', 500, 0, '-1'],
  ['a few days of one shop', 5, 1, String(FIRST)],
  ['the season a year ago', 390, 340, '-1'],
])('the diary, the home screen and the lists of bills agree: %s', (_name, from, to, shopIds) => {
  const period = { startDate: daysAgo(from), endDate: daysAgo(to) };
  const { ask } = logIn();
  const diary = ask('vx-rofa-area-diary-for-diary', undefined, { ...period, shopIds });
  // Only the counted figures are compared; others in the diary, such as stock and new customers,
  // are checked further down.
  expect(diary).toMatchObject(counted(period, shopIds));

  // The home screen takes a single shop and 0 for both, where the diary takes -1.
  const shopId = shopIds === '-1' ? 0 : Number(shopIds);
  const { salesDiary, userCustSumDiary, invDiary } = ask('vx-rofa-index-diary', {
    ...period,
    shopId,
  });
  expect(diary.salesDiary).toMatchObject({
    salesMoney: salesDiary.salesMoney,
    salesNum: salesDiary.salesNum,
    billNum: salesDiary.salesBillNum,
  });
  expect(diary.goodsDiary.purMoney).toBe(invDiary.purMoney);
  expect(diary.custDiary.addNum).toBe(userCustSumDiary.addNum);
  // Stock is compared only for periods that reach today, as the diary tells the stock of the
  // period's last day.
  if (!to) expect(diary.goodsDiary.stockNum).toBe(invDiary.stockNum);

  for (const [section, figures] of Object.entries(ADDED_UP)) {
    const shops: Form[] = diary[`${section}Shops`];
    // The split by shops is there only if both were asked for; for one shop it is empty and the
    // sums below are skipped.
    expect(shops).toHaveLength(shopId ? 0 : 2);
    for (const figure of shops.length ? figures : []) {
      // The name of the figure stands on both sides so that a failure tells which one is wrong.
      expect([figure, sumOf(shops, figure)]).toEqual([figure, diary[section][figure]]);
    }
  }
});

test('the stock of an earlier day is what the books said then, whatever was stopped since', () => {
  const { ask } = logIn();
  // Asks the diary for a period of one day, whose stock is what lay there at its end.
  const lying = (day: string) =>
    ask('vx-rofa-area-diary-for-diary', undefined, { startDate: day, endDate: day, shopIds: FIRST })
      .goodsDiary.stockNum;
  // The stock as the movements give it: all that came and went up to and including that day.
  const booked = (day: string) =>
    value('SELECT sum(num) FROM stockMove WHERE shopId = ? AND proDate <= ?', FIRST, day);
  const stock = row<Form>('SELECT * FROM styleStock WHERE shopId = ? AND num > 0', FIRST) as Form;
  const today = lying(daysAgo(0));
  // The method's name is put together from the state, which must be disable or enable.
  const switchTo = (state: string) =>
    ask(`vx-dres-spu-${state}ByWhere`, { spuRange: { tenantSpuIds: String(stock.styleId) } });
  switchTo('disable');
  // Disabling the style today must leave earlier days as they were booked, while today's stock
  // below falls by exactly the pieces of that style.
  expect([lying(daysAgo(10)), lying(daysAgo(1))]).toEqual([
    booked(daysAgo(10)),
    booked(daysAgo(1)),
  ]);
  expect(lying(daysAgo(0))).toBe(today - stock.num);
  // Enabling restores the stock, which later tests share, and shows that the switch lost nothing.
  switchTo('enable');
  expect([lying(daysAgo(1)), lying(daysAgo(0))]).toEqual([booked(daysAgo(1)), today]);
});

/**
 * The last entry is the field in which a ranking tells its pieces; that of goods calls it
 * salesNum, the others num.
 */
const RANKINGS = [
  ['goods', 'vx-rofa-fetchProfitBySku', 'salesNum'],
  ['shop', 'vx-rofa-fetchShopProfitData', 'num'],
  ['supplier', 'vx-rofa-fetchProfitBySupp', 'num'],
  ['brand', 'vx-rofa-fetchProfitByBrand', 'num'],
  ['bill', 'vx-rofa-fetchProfitByBill', 'num'],
  ['customer', 'vx-rofa-fetchProfitByCust', 'num'],
  ['staff', 'vx-rofa-fetchProfitBySeller', 'num'],
] as const;

test.each(RANKINGS)('profit by %s, read to its end, adds up to the profit', (_by, method, num) => {
  const { ask } = logIn();
  const days = { proDateGte: daysAgo(30), proDateLte: daysAgo(0), shopIds: '-1' };
  const all: Form[] = [];
  // Pages of 20 are read until as many rows have come as the ranking says it has, so a wrong total
  // shows in the sums or never ends the loop.
  for (let pageNo = 1; ; pageNo += 1) {
    const paging = { pageNo, pageSize: 20, orderBy: 'profit', orderByDesc: true };
    const { rows: page, total } = ask(method, { ...days, searchList: 1 }, paging);
    all.push(...page);
    if (all.length >= total) break;
  }
  const sum = ask('vx-rofa-diary-findProfitSum', days);
  expect({
    money: sumOf(all, 'money'),
    cost: sumOf(all, 'costMoney'),
    profit: sumOf(all, 'profit'),
  }).toEqual({ money: sum.money, cost: sum.costMoney, profit: sum.profit });
  const { sales } = lists({ startDate: days.proDateGte, endDate: days.proDateLte }, '-1');
  expect(sumOf(all, num)).toBe(sumOf(sales, 'totalNum'));
  // No row may come twice, as would happen if equal profits were ordered differently from page to
  // page.
  expect(new Set(all.map(({ id }) => id)).size).toBe(all.length);
  // The numbering runs on over the pages: the first row of the second page is 21, not 1.
  expect(all.map(({ vxSeq }) => vxSeq)).toEqual(all.map((_row, index) => index + 1));
  const profits = all.map(({ profit }) => profit);
  expect(profits).toEqual(profits.toSorted((a, b) => b - a));
});

test('goods are ranked within a brand, and an unknown condition is refused', () => {
  const { ask, post } = logIn();
  const days = { proDateGte: daysAgo(30), proDateLte: daysAgo(0), shopIds: '-1' };
  const [brand] = ask('vx-rofa-fetchProfitByBrand', days).rows;
  const goods = ask('vx-rofa-fetchProfitBySku', { ...days, brandId: brand.brandId }).rows;
  // The goods of the most profitable brand must bring together what the ranking of brands says for
  // it.
  expect(sumOf(goods, 'profit')).toBe(brand.profit);
  // Here post is used since it hands back the code and message of a refusal, which must name the
  // condition.
  expect(post('vx-rofa-fetchProfitBySku', { ...days, nothing: 1 }).msg).toContain('nothing');
});

/**
 * The first entry is the name by which the sum is told which ranking it stands above. Brands are
 * missing because the brand is what the test filters by.
 */
const GROUPS = [
  ['spu', 'vx-rofa-fetchProfitBySku'],
  ['shop', 'vx-rofa-fetchShopProfitData'],
  ['supp', 'vx-rofa-fetchProfitBySupp'],
  ['bill', 'vx-rofa-fetchProfitByBill'],
  ['cust', 'vx-rofa-fetchProfitByCust'],
  ['seller', 'vx-rofa-fetchProfitBySeller'],
];

test.each(GROUPS)(
  'search and goods filter narrow the ranking by "%s" as they narrow its sum',
  (groupType, method) => {
    const { ask } = logIn();
    const days = { proDateGte: daysAgo(30), proDateLte: daysAgo(0), pageSize: 0 };
    const whole = ask('vx-rofa-diary-findProfitSum', undefined, days);
    const [brand] = ask('vx-rofa-fetchProfitByBrand', days).rows;
    const narrowed = { ...days, brandId: brand.brandId };
    // Grouping may not change the amount: the rows of one brand add up to the brand's money
    // whether they are customers, bills or shops.
    const ofBrand = ask(method, narrowed);
    expect(ofBrand.total).toBeGreaterThan(0);
    expect(sumOf(ofBrand.rows, 'money')).toBe(brand.money);
    const sum = ask('vx-rofa-diary-findProfitSum', undefined, { ...narrowed, groupType });
    expect(sum).toMatchObject({ money: brand.money, profit: brand.profit });

    const [first] = ask(method, days).rows;
    // Rows differ in what they can be found by: bills have a number, goods a code, and the others
    // only the name in their caption.
    const searchToken = first.billNo ?? first.dresCode ?? Object.values(first.vxCaption)[0];
    const found = ask(method, { ...days, searchToken }).rows;
    // More rows than the first may match the token, so the sum is compared with all that were
    // found.
    expect(found.map(({ id }: Form) => id)).toContain(first.id);
    const searched = ask('vx-rofa-diary-findProfitSum', undefined, {
      ...days,
      groupType,
      searchToken,
    });
    expect(searched.money).toBe(sumOf(found, 'money'));
    // Shops are excepted: for them only the equality with the rows found is required.
    if (groupType !== 'shop') expect(searched.money).toBeLessThan(whole.money);
  },
);

test('the operating profit is what bills, income and expenses say, beside the month before', () => {
  const { ask } = logIn();
  const now = daysAgo(0);
  // The first eight characters of a day are year and month with both dashes, so 01 after them
  // gives the first of the month.
  const month = { proDateGte: now.slice(0, 8).concat('01'), proDateLte: now, shopIds: '-1' };
  const found = ask('vx-rofa-diary-findOperatingProfit', { timeKind: 3, now });
  const sales = ask('vx-rofa-diary-findProfitSum', month);
  // Read straight from the records by kind, without the report's own functions: 1 asks for income,
  // anything else for expenses.
  const cash = (inExpType: number) =>
    roundMoney(
      value(
        `SELECT sum(json_extract(data, '$.totalMoney')) FROM rec WHERE kind = ? AND flag = 1
         AND unitId = 1 AND json_extract(data, '$.proDate') BETWEEN ? AND ?`,
        inExpType === 1 ? 'income' : 'expense',
        month.proDateGte,
        now,
      ) ?? 0,
    );
  // Ranks that customers paid for are neither goods nor other income, and carriage is no part of what goods cost.
  const income = sales.money + found.svipMoney + cash(1);
  // What was paid for gifts may be missing in the sum and then counts as 0, otherwise the whole
  // result would be no number.
  const expenses = sales.costMoney + found.purchaseFees + cash(2) + (sales.giftPayMoney ?? 0);
  const expected = roundMoney(income - expenses);
  expect(found.profit).toBe(expected);
  // The three rates are shares of the same income and so make up 1; they are fractions, hence the
  // tolerance of five places.
  expect(found.netSalesRate + found.finInMoneyRate + found.svipMoneyRate).toBeCloseTo(1, 5);
  expect(found.momRate).not.toBe(0);
  // The same days given as dates lead to the same profit, but without a kind of period there is no
  // month before to compare with.
  const custom = ask('vx-rofa-diary-findOperatingProfit', month);
  expect(custom.profit).toBe(expected);
  expect(custom).not.toHaveProperty('momRate');
});

test.each([
  ['vx-rofa-fetchCustomerAnalyseDataWithRecharge', 'recharge'],
  ['vx-rofa-fetchCustomerAnalyseDataWithScore', 'gainedScore'],
  ['vx-rofa-fetchStatisticsCustomerAnalyseData', 'totalMoney'],
])('customers of %s add up to the sums above them', (method, field) => {
  const { ask } = logIn();
  const days = { proDateGte: daysAgo(41), proDateLte: daysAgo(0), pageSize: 0 };
  // The field to sort by is also the one that is added up, so each of the three reports is tested
  // by its own main figure.
  const { rows: all, sum, total } = ask(method, days, { orderBy: `${field} desc` });
  expect(all).toHaveLength(total);
  expect(sumOf(all, field)).toBe(sum[field]);
  expect(sum[field]).toBeGreaterThan(0);
  // Each customer has one row, however many bills he has.
  expect(new Set(all.map(({ compId }: Form) => compId)).size).toBe(total);
  // Only recharges also stand in the diary, so the comparison below is for that report alone.
  if (field !== 'recharge') return;
  const { custDiary } = ask('vx-rofa-area-diary-for-diary', undefined, {
    startDate: days.proDateGte,
    endDate: days.proDateLte,
  });
  expect(sum.recharge).toBe(custDiary.rechargeMoney);
});

test('customers are ranked by what chosen people sold them', () => {
  const { ask, post } = logIn();
  const method = 'vx-rofa-fetchStatisticsCustomerAnalyseData';
  // The person is taken from the staff report, so it is somebody who really sold something.
  const [best] = ask('vx-rofa-fetchStatisticsStaffPerformanceData', SINCE_LONG_AGO).rows;
  const narrowed = ask(method, { ...SINCE_LONG_AGO, ownerIds: best.ownerId });
  // Sellers are kept as a list joined by commas. It is split before comparing, as a search in the
  // text would find 10 in 101.
  const sold = rows<Form>('SELECT ownerIds, money FROM sold WHERE unitId = 1').filter(
    ({ ownerIds }) => ownerIds.split(',').includes(String(best.ownerId)),
  );
  // A bill shared by two people counts in full for the customer: he paid 100, though each seller's
  // part is 50.
  expect(narrowed.sum.totalMoney).toBe(sumOf(sold, 'money'));
  expect(narrowed.sum.totalMoney).toBeLessThan(ask(method, SINCE_LONG_AGO).sum.totalMoney);
  const byPoints = 'vx-rofa-fetchCustomerAnalyseDataWithScore';
  // The ranking by points knows no sellers and must refuse the condition instead of ignoring it.
  expect(post(byPoints, { ownerIds: best.ownerId }).code).not.toBe(0);
});

test('the end of a day adds up to its diary, and the day that isn’t over has none', () => {
  const { ask, post } = logIn();
  const days = { proDateGte: daysAgo(20), proDateLte: daysAgo(0), pageSize: 0 };
  const { rows: ends } = ask('vx-rofa-fetchDayEndList', undefined, days);
  // Today was asked for as well, yet the newest row is yesterday's.
  expect(ends[0].proDate).toBe(`${daysAgo(1)} 00:00:00`);
  expect(ends[0].vxCaption.shopId).toBeTruthy();
  // The summary doesn't leave out today by itself, so it is asked for days up to yesterday to
  // cover the same as the list.
  const past = { proDateGte: daysAgo(20), proDateLte: daysAgo(1) };
  const summary = ask('vx-rofa-fetchDayEndSum', undefined, past);
  expect(sumOf(ends, 'salesMoney')).toBe(summary.sales.salesMoney);
  expect(sumOf(ends, 'receiveMoney')).toBe(sumOf(summary.cash.accounts, 'money'));
  // Only the performance would be theirs, and all else everybody's.
  const ofSome = { ...past, ownerIds: '101' };
  expect(post('vx-rofa-fetchDayEndSum', undefined, ofSome).code).not.toBe(0);
  expect(ask('vx-rofa-fetchPdfData', undefined, past).val).toMatch(/\.pdf$/);
  // The title is part of the file's name, which comes encoded in the answer and must be decoded
  // before Chinese words can be found in it.
  const titleFor = (shopIds: string) =>
    decodeURIComponent(ask('vx-rofa-fetchPdfData', undefined, { ...past, shopIds }).val);
  expect(titleFor('-1')).toContain('全部门店');
  expect(titleFor(String(FIRST))).toContain('人民路店');
  const session = { unitId: 1, shopId: FIRST, userId: 1 } as Session;
  // With a third shop the first two are no longer all, so the title has to list them instead of
  // speaking of all shops.
  const { id: third } = insert('shop', { name: '新店', flag: 1 }, session);
  expect(titleFor(`${FIRST},${SECOND}`)).toContain('人民路店、万象城店');
  // Flag -1 takes the shop out of the count again, as other tests expect two.
  update('shop', third, { flag: -1 }, session);
  const clerk = logIn(CLERK);
  expect(clerk.post('vx-rofa-fetchDayEndSum', undefined, past).code).not.toBe(0);
});

/**
 * Counts the tills opened so far, which keeps the customers and keys of one test apart from those
 * of the next.
 */
let tills = 0;

/** The first shop's till, which sells one piece of the first style for 100 that cost 40. */
function openTill() {
  const boss = logIn();
  const [sku] = boss.ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 1 }).rows;
  const { tenantSpuId, colorId, sizeId } = sku;
  // The cost is written straight into the style's record, so a till opens with 40 even if an
  // earlier test had raised it.
  rows("UPDATE rec SET data = json_set(data, '$.purPrice', 40) WHERE id = ?", tenantSpuId);
  const cash = boss
    .ask('vx-fin-acct-list-by-tenantReal', { shopId: FIRST })
    .rows.find(({ name }: Form) => name === '现金').id;
  tills += 1;
  const mobile = `1361234000${tills}`;
  const compId = boss.ask('vx-mdm-saveCustomer', { userName: '日记客', mobile }).val;
  // Keys start at a hundred for each till: the first uses 101 onwards, the second 201, so they
  // stay apart up to 99 saves.
  let keys = tills * 100;
  // Only type 1 is paid into the cash account. Other types, such as 16 for the customer's stored
  // money, name no account.
  const payway = (money: number, typeId = 1) => ({
    typeId,
    money,
    payFlag: 1,
    tallyType: 1,
    ...(typeId === 1 && { accountId: cash }),
  });
  // Saves a bill under a fresh key. What the caller gives in main wins over the till's customer
  // and today's date, and fields besides main, details and payways, such as fin, go next to them.
  function save(method: string, form: Form) {
    keys += 1;
    const { main, details = [], payways = [], ...more } = form;
    const head = { hashKey: `diary ${keys}`, compId, proDate: dateText(), ...main };
    return boss.ask(method, { isPend: 0, main: head, details, payways, fin: {}, ...more });
  }
  // A negative count makes a return, and the money follows from it: piece(-1, 75) is worth -75.
  // The list price stays 100 whatever is really paid.
  const piece = (num = 1, realPrice = 100) => ({
    tenantSpuId,
    colorId,
    sizeId,
    num,
    price: 100,
    realPrice,
    money: realPrice * num,
  });
  // Details and payments given by the caller replace the usual ones, but main is merged last, so a
  // caller that sets only the date keeps the total of 100.
  const sell = (form: Form = {}) =>
    save('vx-rofa-saveBill', {
      details: [piece()],
      payways: [payway(100)],
      ...form,
      main: { totalMoney: 100, ...form.main },
    }).val as number;
  return { boss, save, sell, piece, payway, compId };
}

test('what two people sold together is found with each of them', () => {
  const { boss, sell } = openTill();
  const id = sell({ main: { ownerId: 103, ownerIds: '103,106' } });
  // Some lists have a row for each bill and others one for each line, so the bill's id is taken
  // from bill where there is one and otherwise from id.
  const billsOf = (method: string, ownerId: unknown) =>
    boss
      .ask(method, { ownerId, proDateGte: dateText(), proDateLte: dateText(), pageSize: 0 })
      .rows.map((row: Form) => row.bill ?? row.id);
  for (const method of [
    'vx-rofa-sales-bill-list',
    'vx-rofa-loadSeleDetailBill',
    'vx-mdm-getSalesBillList',
  ]) {
    // The third person had no part in the sale and must not find it; without him a list that
    // ignores the condition would pass.
    const found = [103, 106, 102].map((ownerId) => billsOf(method, ownerId).includes(id));
    expect([method, ...found]).toEqual([method, true, true, false]);
  }
});

test('what the system itself has sold is nobody’s, in the reader’s language', () => {
  const { boss, sell } = openTill();
  const id = sell();
  // The seller is set in the table itself, because a bill saved at the till would be given one.
  const sellFor = (owner: string) => rows('UPDATE sold SET ownerIds = ? WHERE bill = ?', owner, id);
  sellFor('0');
  // Collects the names of rows whose seller is 0 and passes over the rest. Exactly one is
  // expected, so all such sales must be gathered in a single row.
  const namesIn = (method: string, language: string) => {
    const form = { proDateGte: dateText(), proDateLte: dateText(), shopIds: FIRST, language };
    return boss
      .ask(method, undefined, form)
      .rows.flatMap(({ ownerId, vxCaption }: Form) => (ownerId ? [] : vxCaption.ownerId));
  };
  for (const method of [
    'vx-rofa-fetchStatisticsStaffPerformanceData',
    'vx-rofa-fetchProfitBySeller',
  ]) {
    const names = [namesIn(method, 'zh-Hans-CN'), namesIn(method, 'en')];
    expect(names).toEqual([['未指定店员'], ['Nobody named']]);
  }
  // The bill gets a seller again, so no sale without one remains for later tests.
  sellFor('101');
});

test('what has no customer, supplier or brand says so in the reader’s language', () => {
  const nameIn = (method: string, field: string, language: string) => {
    const form = { ...SINCE_LONG_AGO, shopIds: FIRST, pageSize: 0, language };
    const found: Form[] = logIn().ask(method, undefined, form).rows;
    // The row with 0 in the field is the one for what has none. If it is missing the name is
    // undefined and the comparison fails.
    return found.find((row) => row[field] === 0)?.vxCaption[field];
  };
  for (const [method, field, chinese, english] of [
    ['vx-rofa-fetchProfitByCust', 'compId', '散客', 'Walk-in customer'],
    ['vx-rofa-fetchProfitBySupp', 'suppId', '无供应商', 'No supplier'],
    ['vx-rofa-fetchProfitByBrand', 'brandId', '无品牌', 'No brand'],
  ]) {
    const names = ['zh-Hans-CN', 'en'].map((language) => nameIn(method, field, language));
    expect(names).toEqual([chinese, english]);
  }
});

test('each deed of a till changes the day by what it sold, and by nothing else', () => {
  const { boss, save, sell, piece, payway } = openTill();
  // Reads sales money, pieces, profit and recharges of today, in this order, and on the way
  // requires that the list of bills and the list of lines give the same money as the trend.
  const figures = () => {
    const day = { now: dateText(), timeKind: 1, trendKind: 1, shopIds: FIRST };
    const { salesQuota, custQuota, profitQuota } = boss.ask('vx-rofa-trend-diary', undefined, day);
    const { salesMoney } = lists({ startDate: dateText(), endDate: dateText() }, String(FIRST));
    const today = { proDateGte: dateText(), proDateLte: dateText(), shopId: FIRST };
    const { actualMoney } = boss.ask('vx-rofa-loadSeleDetailBill', today).sum;
    expect([salesMoney, actualMoney]).toEqual(Array(2).fill(salesQuota.salesMoney.current));
    return [
      salesQuota.salesMoney.current,
      salesQuota.salesNum.current,
      profitQuota.profit.current,
      custQuota.rechargeMoney.current,
    ];
  };
  let before = figures();
  // Tells what has changed since the last call and makes the present figures the new start, so it
  // must be called once after each deed; a skipped call would add two deeds together.
  const changed = () => {
    const now = figures();
    const change = now.map((figure, index) => roundMoney(figure - before[index]));
    before = now;
    return change;
  };

  const sold = sell();
  // One piece sold for 100 that cost 40 brings a profit of 60.
  expect(changed()).toEqual([100, 1, 60, 0]);

  // The price has gone up since: what comes back cost what it had cost.
  const [{ id: relBillDetId }] = boss.ask('vx-rofa-getBillFull', { id: sold }).details;
  rows("UPDATE rec SET data = json_set(data, '$.purPrice', 55) WHERE id = ?", piece().tenantSpuId);
  // The line of the return names the line of the sale, from which its cost is taken: -100 + 40 =
  // -60. At today's price of 55 it would be -45.
  save('vx-rofa-saveBill', {
    main: { srcType: REFUND, relBillId: sold, totalMoney: -100 },
    details: [{ ...piece(-1), money: -100, relBillDetId }],
    payways: [payway(-100)],
  });
  expect(changed()).toEqual([-100, -1, -60, 0]);

  // Only 30 of 100 are paid, yet the sale counts whole.
  const debt = sell({ payways: [payway(30)] });
  // Despite its name this is the profit on one piece sold for 100 at the present cost; the steps
  // below reckon with it.
  const [, , cost] = changed();
  expect(cost).toBeLessThanOrEqual(60);

  // The debt is paid along with the next sale, which sold no more for it.
  sell({
    main: { totalMoney: 170 },
    payways: [payway(170)],
    fin: { verifyBillIds: String(debt), verifyMoney: -70 },
  });
  // The 170 paid are 100 for the new piece and 70 for the old debt, which counted on the day it
  // was sold.
  expect(changed()).toEqual([100, 1, cost, 0]);

  // A second piece is given away at 0. Each costs 100 less the profit on one, so the bill brings
  // 100 - 2 × (100 - cost), which is 2 × cost - 100.
  sell({ main: { totalMoney: 100 }, details: [piece(), { ...piece(1, 0), typeId: 2 }] });
  expect(changed()).toEqual([100, 2, roundMoney(2 * cost - 100), 0]);

  // Whoever exchanges a piece for a dearer one is let off some of the difference, not given more back.
  const moneyBack = () => {
    const today = { startDate: dateText(), endDate: dateText(), shopIds: FIRST };
    return boss.ask('vx-rofa-area-diary-for-diary', undefined, today).salesDiary.backMoney;
  };
  const given = moneyBack();
  // A piece for 200 goes out and one for 100 comes back: the difference of 100 less 10 let off
  // leaves 90. The pieces cancel out, and so do their costs, so the profit is 90 too.
  sell({
    main: { totalMoney: 90, favorMoney: 10 },
    details: [piece(1, 200), piece(-1)],
    payways: [payway(90)],
  });
  expect(changed()).toEqual([90, 0, 90, 0]);
  // The piece that came back counts with its own 100 and not 110, so the 10 let off don't pass for
  // money given back.
  expect(roundMoney(moneyBack() - given)).toBe(100);

  save('vx-mdm-payForRechargeMoney', {
    main: { rechargeMoney: 200, totalMoney: 200 },
    payways: [payway(200)],
  });
  // Money stored in advance is no sale yet and touches only the recharges.
  expect(changed()).toEqual([0, 0, 0, 200]);

  // Paying with stored money is a sale like any other, and the recharge isn't counted again or
  // taken back.
  const fromStored = sell({ payways: [payway(100, 16)] });
  expect(changed()).toEqual([100, 1, cost, 0]);

  boss.ask('vx-rofa-cancellationBill', { id: fromStored, hashKey: 'cancel diary' });
  // Cancelling takes away exactly what the sale had brought, profit included.
  expect(changed()).toEqual([-100, -1, -cost, 0]);

  const order = save('vx-rofa-saveSaleOrder', {
    main: { totalMoney: 100 },
    details: [piece()],
    payways: [payway(100)],
  }).val;
  // An order has sold nothing yet, even though it is paid in full.
  expect(changed()).toEqual([0, 0, 0, 0]);
  const [ordered] = boss.ask('vx-rofa-loadOrderDetails', { id: order }).details;
  // Delivery is what counts as the sale. Its line points to the line of the order that it fulfils.
  sell({
    main: { srcType: 1, relBillId: order },
    details: [{ ...piece(), relBillDetId: ordered.id }],
  });
  expect(changed()).toEqual([100, 1, cost, 0]);
});

test('what was taken off a sale goes with its goods, and a day with nothing but a return has no margin', () => {
  const { boss, save, sell, piece, payway } = openTill();
  const [sold, returned] = ['2020-02-10', '2020-02-11'];
  // The end is always the day of the return, so the start decides whether the sale is included or
  // the return stands alone.
  const sumOfDays = (from: string) =>
    boss.ask('vx-rofa-diary-findProfitSum', { proDateGte: from, proDateLte: returned });
  // Three pieces at 100 make 300, and 10 taken off leave 290, which doesn't divide evenly by
  // three.
  const id = sell({
    main: { proDate: sold, totalMoney: 290, favorMoney: 10 },
    details: [piece(), piece(), piece()],
    payways: [payway(290)],
  });
  expect(sumOfDays(sold)).toMatchObject({ money: 290, faverMoney: 10 });
  // The bill is read anew for each piece, because what may be given back for one can depend on
  // those returned before. The three amounts must make up 290 to the last cent.
  for (const place of [0, 1, 2]) {
    const line = boss.ask('vx-rofa-getBillFull', { id }).details[place];
    const money = line.moneyForReturn;
    save('vx-rofa-saveBill', {
      main: { proDate: returned, srcType: REFUND, relBillId: id, totalMoney: -money },
      details: [{ ...piece(-1, money), relBillDetId: line.id }],
      payways: [payway(-money)],
    });
  }
  expect(sumOfDays(sold)).toMatchObject({ money: 0, faverMoney: 0, profit: 0 });
  // With a turnover of -290 a ratio would come out positive for a loss, so the margin is 0 while
  // the profit stays negative.
  const alone = sumOfDays(returned);
  expect(alone).toMatchObject({ money: -290, grossProfitMargin: 0 });
  expect(alone.profit).toBeLessThan(0);
});

test('nothing stays taken off a sale that came back whole, though a return was cancelled meanwhile', () => {
  const { boss, save, sell, piece, payway } = openTill();
  const proDate = '2020-02-13';
  const id = sell({
    main: { proDate, totalMoney: 290, favorMoney: 10 },
    details: [piece(), piece(), piece()],
    payways: [payway(290)],
  });
  // Returns the line at a given place for the amount that the bill offers for it at that moment,
  // and gives the id of the return so it can be cancelled.
  const bringBack = (place: number): number => {
    const line = boss.ask('vx-rofa-getBillFull', { id }).details[place];
    const money = line.moneyForReturn;
    return save('vx-rofa-saveBill', {
      main: { proDate, srcType: REFUND, relBillId: id, totalMoney: -money },
      details: [{ ...piece(-1, money), relBillDetId: line.id }],
      payways: [payway(-money)],
    }).val;
  };
  const first = bringBack(0);
  bringBack(1);
  // The first piece is sold again by this and returned once more below, after the second has
  // already come back. Its share of the 10 must be neither lost nor taken twice.
  boss.ask('vx-rofa-cancellationBill', { id: first, hashKey: 'cancel return' });
  bringBack(0);
  bringBack(2);
  const form = { proDateGte: proDate, proDateLte: proDate };
  // Three pieces have come back in the end, so both the 290 and the 10 must be gone.
  expect(boss.ask('vx-rofa-diary-findProfitSum', form)).toMatchObject({ money: 0, faverMoney: 0 });
});

test('what was let off of a debt goes with the goods that the customer still had', () => {
  const { boss, save, sell, piece, payway } = openTill();
  const proDate = '2020-02-12';
  // Three pieces for 300 and nothing paid, so the whole amount is owed.
  const id = sell({ main: { proDate, totalMoney: 300 }, details: [piece(3)], payways: [] });
  const figures = () => {
    const form = { proDateGte: proDate, proDateLte: proDate };
    const { money, faverMoney } = boss.ask('vx-rofa-diary-findProfitSum', form);
    return [money, faverMoney];
  };
  // What the goods are worth and what is paid out are given separately, as goods that were never
  // paid for come back without money.
  const bringBack = (money: number, paid: number) => {
    const [{ id: relBillDetId }] = boss.ask('vx-rofa-getBillFull', { id }).details;
    save('vx-rofa-saveBill', {
      main: { proDate, srcType: REFUND, relBillId: id, totalMoney: -money },
      details: [{ ...piece(-1, money), relBillDetId }],
      payways: paid ? [payway(-paid)] : [],
    });
  };
  bringBack(100, 0);
  // After the first return 200 are owed: 150 are paid and 50 let off. This bill carries today's
  // date, yet the 50 must show on the day of the sale.
  const main = { srcType: BillRecordType.CollectionBill, totalMoney: 0, favorMoney: 50 };
  save('vx-rofa-saveBill', { main, payways: [payway(150)] });
  expect(figures()).toEqual([150, 50]);
  // The 50 lie on the two pieces still kept, 25 each, so a piece now comes back for 75 and takes
  // its 25 along.
  bringBack(75, 75);
  expect(figures()).toEqual([75, 25]);
  bringBack(75, 75);
  expect(figures()).toEqual([0, 0]);
});

test('what is let off can move to another debt, and goods that came back follow', () => {
  const { boss, save, sell, piece, payway } = openTill();
  const proDate = '2020-02-13';
  // Sells a single line without payment. With id and ver among the known fields the same bill is
  // saved again, changed.
  const owe = (line: Form, known: Form = {}) =>
    sell({ main: { proDate, totalMoney: line.money, ...known }, details: [line], payways: [] });
  const letOff = () =>
    boss.ask('vx-rofa-diary-findProfitSum', { proDateGte: proDate, proDateLte: proDate })
      .faverMoney;
  const first = owe(piece(3));
  const second = owe(piece());
  // Debts of 300 and 100 are settled by 340 in money and 60 let off.
  const collection = { srcType: BillRecordType.CollectionBill, totalMoney: 0, favorMoney: 60 };
  save('vx-rofa-saveBill', { main: collection, payways: [payway(340)] });
  const [{ id: relBillDetId }] = boss.ask('vx-rofa-getBillFull', { id: first }).details;
  save('vx-rofa-saveBill', {
    main: { proDate, srcType: REFUND, relBillId: first, totalMoney: -80 },
    details: [{ ...piece(-1, 80), relBillDetId }],
    payways: [payway(-80)],
  });
  // The 60 lay on the first sale, 20 on each of its three pieces. One comes back for 80 and takes
  // 20 along, so 40 are left. The test before on the same day leaves nothing let off, so it
  // doesn't disturb this.
  expect(letOff()).toBe(40);
  const { main, details } = boss.ask('vx-rofa-getBillFull', { id: second });
  // The second sale grows from 100 to 400 and is owed again, so the 20 that became free find room
  // there and the sum returns to 60.
  owe({ ...piece(1, 400), id: details[0].id }, { id: second, ver: main.ver });
  expect(letOff()).toBe(60);
});

test('a debt that is let off lowers what its sale brought, as the same on the sale would', () => {
  const { boss, save, sell, payway } = openTill();
  // A customer of his own keeps the lists free of other bills, as they are filtered by him.
  const { val: compId } = boss.ask('vx-mdm-saveCustomer', { userName: '欠款' });
  const proDate = '2020-02-09';
  const days = { proDateGte: proDate, proDateLte: dateText() };
  // Reads the same change in three places: the profit report, the list of sales alone and the list
  // with bills of every kind, where the collection stands too.
  const brought = () => {
    const { money, profit, faverMoney } = boss.ask('vx-rofa-diary-findProfitSum', days);
    const list = (form: Form) =>
      boss.ask('vx-rofa-sales-bill-list', { ...days, compId, flag: 1, ...form }).sum.totalMoney;
    const [listed, withCollections] = [list({ srcTypeIn: SALES }), list({})];
    return { money, profit, faverMoney, listed, withCollections };
  };
  const before = brought();
  // The profit report covers all customers, so figures are told as a rise over those before the
  // sale.
  const rise = () => {
    const now = Object.entries(brought());
    return now.map(([name, num]) => roundMoney(num - (before[name as 'money'] ?? 0)));
  };
  const debt = { main: { proDate, compId }, payways: [] };
  const sale = sell(debt);
  const [, profit] = rise();
  expect(rise()).toEqual([100, profit, 0, 100, 100]);
  const main = { srcType: BillRecordType.CollectionBill, compId, totalMoney: 0, favorMoney: 99 };
  // One is paid and 99 are let off, which together settle the debt of 100.
  const collect = () => save('vx-rofa-saveBill', { main, details: [], payways: [payway(1)] }).val;
  const first = collect();
  // Money falls from 100 to 1 and the profit by the same 99, since the goods cost what they did.
  // Both lists must show 1 as well, so the collection may not be added on top.
  const lowered = [1, roundMoney(profit - 99), 99, 1, 1];
  expect(rise()).toEqual(lowered);
  boss.ask('vx-rofa-cancellationBill', { id: first, hashKey: 'it is owed again' });
  // With the collection cancelled the sale is owed in full again, as if nothing had been let off.
  expect(rise()).toEqual([100, profit, 0, 100, 100]);
  collect();

  // As files have it that were begun before.
  rows('UPDATE sold SET letOff = 0, money = 100 WHERE bill = ?', sale);
  forgetFormer();
  noteFormerSales();
  expect(rise()).toEqual(lowered);
});

test('whoever shares bills with others has the same averages as they', () => {
  const { boss, sell } = openTill();
  const proDate = '2020-02-08';
  sell({ main: { proDate, ownerId: 103, ownerIds: '103,105,106' } });
  const day = { proDateGte: proDate, proDateLte: proDate };
  const { rows: people } = boss.ask('vx-rofa-fetchStatisticsStaffPerformanceData', day);
  const found = people.map((row: Form) => [row.billNum, row.avgMoney, row.buySumAvg]);
  // Three people share one bill of one piece for 100. Averages are reckoned for the whole bill, so
  // each reads 1 bill, 100 a bill and 1 piece, not a third of them.
  expect(found).toEqual(Array(3).fill([1, 100, 1]));
});

test('who shared a sale of another shop reads his part of it', () => {
  const { sell } = openTill();
  const proDate = '2020-02-04';
  const helper = logIn(OTHER_SHOP);
  const staffId = helper.record.userId;
  // The sale is made in the first shop, while the helper belongs to another; his half is 50 and
  // half a piece.
  sell({ main: { proDate, ownerId: 105, ownerIds: `105,${staffId}` } });
  const summary = helper.ask('vx-rofa-sellerAchieve-get', { proDate, staffId });
  expect(summary).toMatchObject({ performance: 50, totalNum: 0.5, goods: [{ num: 0.5 }] });
});

test('two people share a sale, or each has the whole of it', () => {
  const { boss, sell } = openTill();
  const proDate = '2020-02-03';
  const day = { proDateGte: proDate, proDateLte: proDate, shopIds: FIRST };
  const [one, other] = [105, 106];
  const figures = () => {
    const asked = { ...day, ownerIds: `${one},${other}` };
    const { rows: people, sum } = boss.ask('vx-rofa-fetchStatisticsStaffPerformanceData', asked);
    // Somebody without sales may have no row at all and then counts as 0.
    const of = (id: number) => people.find((row: Form) => row.id === id)?.performance ?? 0;
    const days = { proDateGte: proDate, proDateLte: proDate };
    const page = boss.ask('vx-mdm-getSalesBillList', { ...days, ownerId: other }).rows;
    const own = page.map(({ num, actualMoney }: Form) => [num, actualMoney]);
    return { one: of(one), other: of(other), sum: sum.performance, own };
  };
  // Asked before anything is sold, to be certain that the day is empty and the figures below come
  // from this one sale.
  expect(figures()).toEqual({ one: 0, other: 0, sum: 0, own: [] });
  sell({ main: { proDate, ownerId: one, ownerIds: `${one},${other}` } });
  expect(figures()).toEqual({ one: 50, other: 50, sum: 100, own: [[0.5, 50]] });
  const unit = { ownerKind: '7', domainKind: 'business', ownerId: 1 };
  // With this setting each seller is credited with the whole bill. Nothing sets it back, so tests
  // that expect halves have to stand before this one.
  const data = [{ ...unit, code: 'seller_achieve_stat_full_bill', val: '1' }];
  boss.ask('vx-config-saveSystemParam', { ownerKind: '7', data });
  // Each of the two now has 100, but the sum stays 100, since the bill was sold once and must not
  // be counted for every seller.
  expect(figures()).toEqual({ one: 100, other: 100, sum: 100, own: [[1, 100]] });
});

test('a deposit counts for who delivers the order, though it pays as the customer’s own money', () => {
  const { boss, save, sell, piece, payway } = openTill();
  const proDate = '2020-02-07';
  const { val: order } = save('vx-rofa-saveSaleOrder', {
    main: { proDate, totalMoney: 100 },
    details: [piece()],
    payways: [payway(100)],
  });
  const [{ id: relBillDetId }] = boss.ask('vx-rofa-loadOrderDetails', { id: order }).details;
  // The 100 were paid with the order, and the delivery is settled with type 16 as if from stored
  // money. The performance must still be the full 100.
  sell({
    main: { proDate, relBillId: order },
    details: [{ ...piece(), relBillDetId }],
    payways: [payway(100, 16)],
  });
  const day = { proDateGte: proDate, proDateLte: proDate };
  const { sum } = boss.ask('vx-rofa-fetchStatisticsStaffPerformanceData', day);
  expect(sum).toMatchObject({ performance: 100, totalMoney: 100 });
});

test('pieces a bill are as many in the diary as of the staff, with gifts or without', () => {
  const { boss, sell, piece } = openTill();
  const proDate = '2020-02-05';
  // One piece is paid for and one is a gift at 0, so the bill has one piece or two depending on
  // the setting.
  sell({ main: { proDate }, details: [piece(), { ...piece(1, 0), typeId: 2 }] });
  const averages = (val: string) => {
    const data = [{ ownerId: 1, code: 'buy_sum_avg_inc_gift', val }];
    boss.ask('vx-config-saveSystemParam', { ownerKind: '7', data });
    const days = { startDate: proDate, endDate: proDate };
    const { salesDiary } = boss.ask('vx-rofa-area-diary-for-diary', undefined, days);
    const day = { proDateGte: proDate, proDateLte: proDate };
    const [person] = boss.ask('vx-rofa-fetchStatisticsStaffPerformanceData', day).rows;
    return [salesDiary.numPerBill, person.buySumAvg];
  };
  // Both reports must follow the setting: without gifts one piece a bill, with them two.
  expect([averages('0'), averages('1')]).toEqual([
    [1, 1],
    [2, 2],
  ]);
});

test('what is wiped off a return takes back what was wiped off the sale', () => {
  const { boss, sell, piece, payway } = openTill();
  const proDate = '2020-02-06';
  // The 5 wiped off are given as a positive number both times, but on the return they work the
  // other way: 100 - 5 = 95 and -100 + 5 = -95, so both sums end at 0.
  for (const sign of [1, -1]) {
    const main = { proDate, totalMoney: 95 * sign, favorMoney: 5 };
    sell({ main, details: [piece(sign)], payways: [payway(95 * sign)] });
  }
  const day = { proDateGte: proDate, proDateLte: proDate };
  const sum = boss.ask('vx-rofa-diary-findProfitSum', day);
  expect(sum).toMatchObject({ money: 0, faverMoney: 0 });
});

test('sales from before there were reports count the same', () => {
  // Whole rows in a fixed order, so a single differing field or a missing line is noticed.
  const all = () => rows('SELECT * FROM sold ORDER BY bill');
  const lines = () => rows('SELECT * FROM soldLine ORDER BY bill, place');
  const before = [all(), lines()];
  rows('DELETE FROM sold');
  rows('DELETE FROM soldLine');
  // Both tables are empty at this point, so whatever stands in them afterwards was worked out from
  // the bills alone.
  noteFormerSales();
  expect([all(), lines()]).toEqual(before);
});

test('who may see less gets less, whatever he asks for', () => {
  const period = { startDate: daysAgo(20), endDate: daysAgo(0) };
  const diary = (account: string, shopIds: unknown) =>
    logIn(account).ask('vx-rofa-area-diary-for-diary', undefined, { ...period, shopIds });
  const boss = logIn().ask('vx-rofa-area-diary-for-diary', undefined, {
    ...period,
    shopIds: FIRST,
  });
  expect(diary(MANAGER, '-1').salesDiaryShops).toHaveLength(2);
  // Whoever is limited to his own shop gets its figures for both shops and for the other one
  // alike; the request is narrowed, not refused.
  expect(diary(OWN_SHOP_ONLY, '-1')).toEqual(boss);
  expect(diary(OWN_SHOP_ONLY, SECOND)).toEqual(boss);
  // The clerk may see none of the sections, and the answer is empty instead of a refusal.
  expect(diary(CLERK, FIRST)).toEqual({});
  for (const shopId of [0, SECOND]) {
    const { salesDiary } = logIn(OWN_SHOP_ONLY).ask('vx-rofa-index-diary', { ...period, shopId });
    expect(salesDiary.totalMoney).toBe(boss.salesDiary.salesMoney);
  }
  // Who buys without knowing from whom finds no suppliers behind the profit either.
  const manager = logIn(MANAGER);
  // A function, so that the same two requests can be made before and after the role is changed:
  // ranking suppliers, and filtering goods by one.
  const ranksSuppliers = () => [
    manager.post('vx-rofa-fetchProfitBySupp', {}).code === 0,
    manager.post('vx-rofa-fetchProfitBySku', { suppId: 1 }).code === 0,
  ];
  expect(ranksSuppliers()).toEqual([true, true]);
  const [{ id: role, cols }] = records('role', { code: 'manager' }, { unitId: 1 } as Session);
  const blind = cols.filter(({ colAlias }: Form) => colAlias !== Generals.provider);
  update('role', role, { cols: blind }, { unitId: 1 } as Session);
  // The manager hasn't logged in again, so the change of the role works on a session that is
  // already open.
  expect(ranksSuppliers()).toEqual([false, false]);

  // Nor does who may not know what goods cost find it in rankings and sums.
  const costs = () => [
    manager.ask('vx-rofa-fetchProfitBySku', {}).rows[0],
    manager.ask('vx-rofa-diary-findProfitSum', {}),
    manager.ask('vx-rofa-diary-findOperatingProfit', {}),
  ];
  for (const figures of costs()) expect(figures).toHaveProperty('costMoney');
  // Taken from the full list of columns again, so the supplier is back and only the purchase price
  // is missing.
  const costless = cols.filter(({ colAlias }: Form) => colAlias !== Generals.purprice);
  update('role', role, { cols: costless }, { unitId: 1 } as Session);
  for (const figures of costs()) {
    expect(figures).toHaveProperty('profit');
    // The field has to be absent: a cost of 0 would look like a figure.
    expect(figures).not.toHaveProperty('costMoney');
  }
  // Sorting by cost is refused as well, as the order of the rows would betray what the column no
  // longer shows.
  const byCost = manager.post('vx-rofa-fetchProfitBySku', {
    ...SINCE_LONG_AGO,
    orderBy: 'costMoney',
  });
  expect(byCost.code).not.toBe(0);

  const clerk = logIn(CLERK);
  for (const [, method] of RANKINGS) expect(clerk.post(method, {}).code).not.toBe(0);
  expect(clerk.post('vx-rofa-diary-findProfitSum', {}).code).not.toBe(0);
  // Of the staff he reads himself.
  const { rows: people } = clerk.ask('vx-rofa-fetchStatisticsStaffPerformanceData', SINCE_LONG_AGO);
  // The report opens for the clerk but holds only his own row, even over the whole period.
  expect(people.map(({ id }: Form) => id)).toEqual([clerk.record.userId]);
});

test('neither the end of a day nor the home screen tells what the other reports keep back', () => {
  const session = { unitId: 1, shopId: FIRST, userId: 1 } as Session;
  const manager = logIn(MANAGER);
  const days = { proDateGte: daysAgo(20), proDateLte: daysAgo(1), pageSize: 0 };
  // The newest row is enough, as fields are withheld from every row alike.
  const end = () => manager.ask('vx-rofa-fetchDayEndList', undefined, days).rows[0];
  expect(end()).toHaveProperty('salesMoney');
  const [{ id: role, funcs }] = records('role', { code: 'manager' }, session);
  const others = funcs.filter(({ id }: Form) => id !== Features.diary.sale);
  update('role', role, { funcs: others }, session);
  // Counts of bills and pieces go together with the money; what was received doesn't hang on this
  // right and stays.
  for (const field of ['salesMoney', 'salesNum', 'billNum'])
    expect(end()).not.toHaveProperty(field);
  expect(end()).toHaveProperty('receiveMoney');
  // The rights are given back so that the manager can open the home screen below.
  update('role', role, { funcs }, session);

  // Who may compare shops sees those in which he works.
  const { id: shopId } = insert('shop', { name: '新店', flag: 1 }, session);
  // Comparing shops reaches as far as the shops he works in: the second one answers, a new one to
  // which nobody assigned him doesn't.
  expect(manager.post('vx-rofa-index-diary', { shopId: SECOND }).code).toBe(0);
  expect(manager.post('vx-rofa-index-diary', { shopId }).code).not.toBe(0);
  update('shop', shopId, { flag: -1 }, session);
});

test('a day is compared with the one before or a year ago, and runs by hours', () => {
  const { ask } = logIn();
  // Two days back, so that the day is over and the one before it has a full diary to compare with.
  const now = daysAgo(2);
  const trend = (form: Form) => ask('vx-rofa-trend-diary', undefined, { now, ...form });
  const day = trend({ timeKind: 1, trendKind: 1 });
  const { current, last, linkRatio } = day.salesQuota.salesMoney;
  expect(day.lastDateArea).toEqual({ startDate: daysAgo(3), endDate: daysAgo(3) });
  expect(last).toBe(
    ask('vx-rofa-area-diary-for-diary', undefined, day.lastDateArea).salesDiary.salesMoney,
  );
  // The ratio is the change as a part of the former value: 150 after 120 gives 0.25.
  expect(linkRatio).toBeCloseTo((current - last) / last, 5);
  const hours = Object.keys(day.salesMoneyTrendQuota);
  // Hours are keys of the object, so their order in the answer is the order in which a chart would
  // draw them.
  expect(hours).toEqual(hours.toSorted());
  expect(hours[0]).toBe('09:00');

  const month = trend({ timeKind: 3, trendKind: 2 });
  const along = Object.values<number>(month.salesMoneyTrendQuota);
  // The points of the month's curve must make up its total, so no day may be missing or counted
  // twice.
  expect(roundMoney(along.reduce((sum, money) => sum + money, 0))).toBe(
    month.salesQuota.salesMoney.current,
  );
  // This kind of period, asked without a kind of trend, has no curve at all, not an empty one.
  expect(trend({ timeKind: 4 }).salesMoneyTrendQuota).toBeUndefined();
});
