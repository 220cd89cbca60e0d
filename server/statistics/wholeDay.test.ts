/*
 * Plays a whole day of trade in two shops from a seed and then checks that all places that show a
 * figure agree on it. The functions sales, money, stock, customer, supplier, sellers and goods
 * each ask many reports and return, for every figure, what each place says; disagreements keeps
 * only those with more than one answer, and the test expects none. Agreement alone could still be
 * agreement on a wrong number, so the sales are also held against what the played day itself
 * counted. Last, the clock moves on a day and the closed day must read the same.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { RoundMode } from '../../src/bill/RoundMode';
import { minus, plus } from '../../src/core/numbers/DecimalMath';
import { unsoldSales } from '../bill/unsold';
import { saveParam } from '../core/params';
import type { Form } from '../core/people/session';
import { dateText, roundMoney } from '../core/records/record';
import { EXPECTED, FIRST, SECOND, type Worker, workIn } from '../demo/busyDay/busyShop';
import { workThrough } from '../demo/busyDay/workThrough';
import { closeTestShop, openTestShop } from '../testShop';

beforeAll(() => openTestShop());
afterAll(closeTestShop);

const DAY_MS = 24 * 60 * 60 * 1000;
/**
 * Stands for all shops wherever a shopId or shopIds is asked.
 */
const ALL = -1;
const STEPS = 200;
/** The kinds of sales that the list of sales shows: collections are none. */
const SALES = '1,2,12,13,5,15,9,17';

/** What each place says of the same figure. */
type Figures = Record<string, Record<string, number | undefined>>;

/** Adds up a column, and in trees that of all branches. */
const sumOf = (rows: readonly Form[], field: string): number =>
  plus(0, ...rows.map((row) => plus(row[field] ?? 0, sumOf(row.subRows ?? [], field))));

/** Figures on which places disagree, with what each group of them says. */
function disagreements(figures: Figures) {
  // With home 200, list 200 and staff 150, the figure is kept as 200: home, list and 150: staff,
  // so a failing test names the places on each side. A figure on which all agree vanishes.
  const found = Object.entries(figures).flatMap(([figure, told]) => {
    const places = new Map<number, string[]>();
    // An undefined figure goes on as NaN and not as 0, so that a field that is gone from an answer
    // is not taken for a day without trade.
    for (const [place, num = Number.NaN] of Object.entries(told)) {
      // The rounded number is the key, so places whose sums differ only by less than the rounding
      // fall into one group.
      const own = roundMoney(num);
      places.set(own, [...(places.get(own) ?? []), place]);
    }
    return places.size > 1 ? [[figure, Object.fromEntries(places)]] : [];
  });
  return Object.fromEntries(found);
}

/**
 * Ends of method names, put after vx-rofa-fetch. Each splits the same trade in another way, so the
 * sums over their rows have to be equal.
 */
const RANKINGS = {
  goods: 'ProfitBySku',
  shops: 'ShopProfitData',
  suppliers: 'ProfitBySupp',
  brands: 'ProfitByBrand',
  bills: 'ProfitByBill',
  customers: 'ProfitByCust',
  sellers: 'ProfitBySeller',
};
const SHARES = { colours: 1, sizes: 2, brandShares: 3, classes: 4, supplierShares: 5 };
const PROPERTIES = ['class', 'color', 'size', 'supp', 'brand', 'season'];

/**
 * Keeps the names and swaps each value for a number, so the result can be spread into a figure as
 * further places.
 */
const each = <Key extends string, Value>(
  keys: Record<Key, Value>,
  told: (value: Value) => number,
) => Object.fromEntries(Object.entries(keys).map(([name, value]) => [name, told(value as Value)]));

/**
 * Passes the form as the third argument of at.ask and leaves the second undefined; customer and
 * supplier below pass theirs as the second.
 */
const asked = (at: Worker) => (method: string, form: Form) => at.ask(method, undefined, form);

/** What today's sales brought that have no goods, such as a fee: no list of sold goods has a line for it. */
function withoutGoods(at: Worker, shopId: number, isMeant = (_main: Form) => true) {
  const days = { proDateGte: dateText(), proDateLte: dateText(), pageSize: 0 };
  const { rows } = asked(at)('vx-rofa-fetchProfitByBill', { ...days, shopIds: shopId });
  // The bill is fetched only for rows without goods, since isMeant needs its main part to decide;
  // without a test of its own every such row counts.
  const found = (rows as Form[]).filter(
    ({ billId, tenantSpuId }) =>
      !tenantSpuId && isMeant(at.ask('vx-rofa-getBillFull', { id: billId }).main),
  );
  return sumOf(found, 'money');
}

/** The trade of today: all that was sold and what it brought. */
function sales(at: Worker, shopId: number): Figures {
  const ask = asked(at);
  const day = dateText();
  const days = { proDateGte: day, proDateLte: day, pageSize: 0 };
  const report = (method: string, more: Form = {}) =>
    ask(`vx-rofa-${method}`, { ...days, shopIds: shopId, ...more });
  const period = { startDate: day, endDate: day };
  // This page is asked with 0 for all shops, not with -1: Math.max turns ALL into 0 and leaves a
  // real shop's id as it is.
  const home = ask('vx-rofa-index-diary', { ...period, shopId: Math.max(shopId, 0) }).salesDiary;
  const diary = ask('vx-rofa-area-diary-for-diary', { ...period, shopIds: shopId });
  const trend = { now: day, timeKind: 1, trendKind: 1, shopIds: shopId };
  const { salesMoneyTrendQuota: hours } = ask('vx-rofa-trend-diary', trend);
  const dayEnd = report('fetchDayEndSum');
  const profit = report('diary-findProfitSum');
  const operating = report('diary-findOperatingProfit');
  const staff = report('fetchStatisticsStaffPerformanceData');
  const customers = report('fetchStatisticsCustomerAnalyseData').sum;
  const table = report('fetchMatStatisticsSalesData').sum;
  const goods = report('fetchStatSpuStates').sum;
  const lines = ask('vx-rofa-loadSeleDetailBill', { ...days, shopId }).sum;
  const listed = { ...days, shopId, flag: 1, srcTypeIn: SALES };
  const list = ask('vx-rofa-sales-bill-list', listed);
  // Sales of today that are not paid yet, of the asked shop or, with ALL, of every shop. The list
  // of sales counts them among its bills and the other places do not, so they are taken off below.
  const unpaid = unsoldSales({ unitId: 1 }).filter(
    (sale) => sale.proDate === day && [ALL, sale.shopId].includes(shopId),
  );
  // Bills that count as a purchase: some goods were sold on them and they are paid. Their number
  // is held against salesCount of the customer report.
  const bought = (list.rows as Form[]).filter(
    (row) => row.salesNum > 0 && !unpaid.some(({ id }) => id === row.id),
  );
  const rankings = Object.fromEntries(
    Object.entries(RANKINGS).map(([name, method]) => [
      name,
      report(`fetch${method}`).rows as Form[],
    ]),
  );
  const ranked = (field: string) => each(rankings, (rows) => sumOf(rows, field));
  const shares = (field: string) =>
    each(SHARES, (typeId) => sumOf(report('fetchMatPercentData', { typeId }).rows, field));
  // The outer keys are figures and the inner ones places. The list of sold lines has no line for a
  // fee, so withoutGoods is added to its money; num needs no such addition.
  return {
    money: {
      home: home.salesMoney,
      diary: diary.salesDiary.salesMoney,
      hours: plus(0, ...Object.values<number>(hours)),
      dayEnd: dayEnd.sales.salesMoney,
      profit: profit.money,
      operating: operating.netSales,
      staff: staff.sum.totalMoney,
      person: sumOf(staff.rows, 'totalMoney'),
      customer: customers.totalMoney,
      table: table.totalMoney,
      style: goods.actualSalesMoney,
      lines: plus(lines.actualMoney, withoutGoods(at, shopId)),
      list: list.sum.totalMoney,
      ...ranked('money'),
      ...shares('actualSalesMoney'),
    },
    num: {
      home: home.salesNum,
      diary: diary.salesDiary.salesNum,
      dayEnd: dayEnd.sales.salesNum,
      staff: staff.sum.totalNum,
      customer: customers.totalNum,
      table: table.totalNum,
      style: goods.actualSalesNum,
      lines: lines.num,
      list: list.sum.totalNum,
      ...ranked('num'),
      ...shares('actualSalesNum'),
    },
    bills: {
      home: home.salesBillNum,
      diary: diary.salesDiary.billNum,
      // It also shows what nobody has paid yet.
      list: list.total - unpaid.length,
      dayEnd: dayEnd.sales.billNum,
      profit: rankings.bills.length,
    },
    purchases: {
      customers: customers.salesCount,
      list: bought.length,
    },
    cost: {
      profit: profit.costMoney,
      operating: operating.costMoney,
      dayEnd: dayEnd.profit.costMoney,
      ...ranked('costMoney'),
    },
    profit: {
      diary: diary.profitDiary.profit,
      profit: profit.profit,
      dayEnd: dayEnd.profit.profit,
      ...ranked('profit'),
    },
    left: { dayEnd: dayEnd.profit.operatingProfit, operating: operating.profit },
    performance: { dayEnd: dayEnd.staff.performance, staff: staff.sum.performance },
  };
}

/** Every account of these shops with its balance, and what moved it today. */
const accountsOf = (at: Worker, shops: number[]) =>
  shops
    .flatMap((shopId) => at.ask('vx-fin-acct-list-by-tenantReal', { shopId }).rows as Form[])
    .map((account): Form => {
      // The sums of the flow are laid over the account, which so carries its own balMoney next to
      // the in, out and closing of its records.
      const day = { accId: account.id, proDateGte: dateText(), proDateLte: dateText() };
      return { ...account, ...at.ask('vx-fin-acct-flow-list-report', day).sum };
    });

/** The money of today, from the bills to the accounts. */
function money(at: Worker, shopId: number): Figures {
  const ask = asked(at);
  const days = { proDateGte: dateText(), proDateLte: dateText(), pageSize: 0 };
  const scope = { ...days, shopIds: shopId };
  // All lists of bills are asked with the same conditions, so their sums cover the same day and
  // shop as the day-end report.
  const bills = (method: string) =>
    // A key would be a condition of the list.
    ask(method, { ...days, shopId, flag: 1, accountSummary: 1, hashKey: '' });
  // Of what there never was, a list has no sum.
  const paid = (method: string): number => bills(method).sum.payMoney ?? 0;
  const { cash, cust } = ask('vx-rofa-fetchDayEndSum', scope);
  const operating = ask('vx-rofa-diary-findOperatingProfit', scope);
  const recharges = bills('vx-rofa-finInVipRechargeBill-listWithPayWays');
  const collected = bills('vx-mdm-searchCollectMoneyList').sum;
  const ranks = paid('vx-rofa-svipBill-list');
  const staff = ask('vx-rofa-fetchRechargeRankingData', scope);
  const customers = ask('vx-rofa-fetchCustomerAnalyseDataWithRecharge', scope).sum;
  // The accounts are listed shop by shop, so ALL has to be spelled out as the two shops that trade
  // in this day.
  const accounts = accountsOf(at, shopId === ALL ? [FIRST, SECOND] : [shopId]);
  const received = sumOf(cash.accounts, 'money');
  // The payMoney of these lists is money that left the shop, so it is subtracted from what came
  // in.
  const suppliers = [
    'vx-trade-purBill-findBill',
    'vx-rofa-loadPurOrderBills',
    'vx-mdm-payMoneyList',
  ];
  // Without a single shop this is false, and spreading false adds no place, so income and expenses
  // are then compared without the cash book. The form names no shop; where one shop is asked for,
  // the caller passes a worker of that same shop.
  const cashBook = shopId !== ALL && ask('vx-rofa-finInExpBill-findBillWithOneDet', days).sum;
  // What the accounts moved must follow from the bills: 500 received, 50 other income, 30 expenses
  // and 200 paid to suppliers make 320, which has to equal in less out over all accounts.
  return {
    balances: { list: sumOf(accounts, 'balMoney'), records: sumOf(accounts, 'closing') },
    moved: {
      accounts: minus(sumOf(accounts, 'in'), sumOf(accounts, 'out')),
      bills: plus(received, cash.inMoney, -cash.outMoney, ...suppliers.map((m) => -paid(m))),
    },
    received: {
      dayEnd: received,
      lists: plus(
        sumOf(bills('vx-rofa-sales-bill-accountPaySum').rows, 'money'),
        recharges.sum.payMoney,
        paid('vx-rofa-sales-order-list'),
        // Passes and memberships.
        sumOf(staff.rows, 'cardRechargeMoney'),
      ),
    },
    recharged: {
      dayEnd: cust.rechargeMoney,
      list: recharges.sum.payMoney,
      accounts: sumOf(recharges.accountSummary.rows, 'money'),
      staff: staff.sum.rechargeMoney,
      customers: customers.recharge,
    },
    given: {
      list: recharges.sum.giftsMoney,
      staff: plus(staff.sum.giftsMoney, staff.sum.cashBackMoney),
    },
    collected: {
      list: collected.payMoney,
      staff: staff.sum.receiveMoney,
      customers: customers.receiveMoney,
    },
    ranks: { list: ranks, operating: operating.svipMoney },
    income: {
      dayEnd: cash.inMoney,
      operating: operating.finInMoney,
      ...(cashBook && { cashBook: cashBook.inMoney }),
    },
    expenses: {
      dayEnd: cash.outMoney,
      operating: operating.finExpMoney,
      ...(cashBook && { cashBook: cashBook.outMoney }),
    },
  };
}

/** What lies in a shop, came and went today, and is still to come. */
function stock(at: Worker, shopId: number): Figures {
  const ask = asked(at);
  const day = dateText();
  const days = { proDateGte: day, proDateLte: day, pageSize: 0 };
  const diaryOf = (date: string) =>
    ask('vx-rofa-area-diary-for-diary', { startDate: date, endDate: date, shopIds: shopId });
  const { goodsDiary } = diaryOf(day);
  // The stock at the end of yesterday, from which today's is worked out a second time by way of
  // the flow.
  const before = diaryOf(dateText(new Date(Date.now() - DAY_MS))).goodsDiary;
  const home = ask('vx-rofa-index-diary', { startDate: day, shopId }).invDiary;
  const { goods } = ask('vx-rofa-fetchDayEndSum', { ...days, shopIds: shopId });
  const list = ask('vx-dres-spu-list', { flags: '1', pageSize: 0 });
  // Also has the styles that are stopped, whose pieces are missing from the list above but were
  // part of yesterday's stock.
  const all = ask('vx-dres-spu-list', { flags: '0,1', pageSize: 0 });
  const flow = ask('vx-inv-stat-flowList', { ...days, shopId });
  const figures = ask('vx-inv-stat-spuInvNumList', { shopId, flags: '0,1' }).sum;
  const properties = (field: string) =>
    Object.fromEntries(
      PROPERTIES.map((type) => {
        // Every property divides the same stock, so each of them must add up to the whole, both in
        // pieces and in worth.
        const form = { type, shopId, flag: 1 };
        return [type, sumOf(ask('vx-inv-stat-propList', form).rows, field)];
      }),
    );
  // The form comes last and may add days. Orders are asked without days, because what is still
  // undelivered can stem from any day.
  const bills = (method: string, form: Form = {}) => ask(method, { shopId, flag: 1, ...form });
  const purchases = bills('vx-trade-purBill-findBill', days);
  const orders = bills('vx-rofa-sales-order-list');
  // For sinceYesterday, 100 pieces yesterday, a flow of -8 and 5 pieces in stopped styles give 87,
  // which must be what the shop holds now.
  return {
    num: {
      home: home.stockNum,
      diary: goodsDiary.stockNum,
      dayEnd: goods.stockNum,
      list: list.sum.goodsCount,
      rows: sumOf(list.rows, 'invNum'),
      // What was stopped today lay there yesterday.
      sinceYesterday: plus(before.stockNum, flow.sum.num, -all.sum.inValidSpuInvTotalNum),
      ...properties('stockNum'),
    },
    worth: {
      home: home.stockMoney,
      diary: goodsDiary.stockMoney,
      list: list.sum.invTotalCost,
      ...properties('stockMoney'),
    },
    change: { home: home.addNum, flow: flow.sum.num },
    bought: {
      home: home.purNum,
      diary: goodsDiary.purNum,
      list: purchases.sum.totalNum,
      lines: ask('vx-rofa-loadPurchaseDetailBill', { ...days, shopId }).sum.num,
      flow: ask('vx-inv-stat-flowList', { ...days, shopId, bizType: 1300 }).sum.num,
    },
    boughtFor: {
      home: home.purMoney,
      diary: goodsDiary.purMoney,
      list: purchases.sum.totalMoney,
    },
    ordered: {
      figures: figures.orderNum,
      list: minus(orders.sum.totalNum, orders.sum.deliverNum),
      goods: sumOf(bills('vx-rofa-sales-order-goodsSum').rows, 'undeliverNum'),
    },
    toCome: {
      figures: figures.puringNum,
      list: bills('vx-rofa-loadPurOrderBills').sum.diffNum,
      waiting: ask('vx-rofa-waitStorageGoods', {}).sum.unDeliverNum,
    },
    onTheWay: {
      figures: figures.movingNum,
      goods: all.sum.goodsMovingNum,
      transfers: ask('vx-inv-move-bill-list', { inOutType: 2, flagIn: 1, shopId }).sum.totalNum,
    },
  };
}

/**
 * A customer whom a report does not show gives an empty row, and the ?? 0 in customer below turns
 * its missing fields into zeros. A missing row thus agrees with pages that say 0.
 */
const rowOf = (rows: Form[], compId: number): Form =>
  rows.find((row) => row.compId === compId) ?? {};

/** A customer wherever he is shown. */
function customer(at: Worker, compId: number): Figures {
  const ask = (method: string, form: Form = { compId }) => at.ask(method, form);
  // The customer's file is asked without any dates, so the reports that need a period get one that
  // begins long before the played day.
  const ever = { proDateGte: '2020-01-01', proDateLte: dateText(), shopIds: ALL, pageSize: 0 };
  const report = (method: string) => rowOf(ask(`vx-rofa-fetch${method}`, ever).rows, compId);
  const purse = ask('vx-acct-get-balanceAndScore', { traderKind: 2, traderId: compId });
  const [row] = ask('vx-mdm-user-cust-list', { id: compId }).rows;
  const note = ask('vx-mdm-searchCustomerBalanceNoteList');
  const points = ask('vx-score-scoreAcctFlow-listByFlowCust', { traderId: compId }).rows as Form[];
  const byPoints = report('CustomerAnalyseDataWithScore');
  const [bought, profit] = [report('StatisticsCustomerAnalyseData'), report('ProfitByCust')];
  const file = ask('vx-mdm-user-cust-stat');
  const { salesTrend } = ask('vx-bi-cust-impression-combDataForSaas');
  const held = { custId: compId, flags: '1' };
  const { rechargeMoney, payMoney, prepaid, totalMoney } = note.sum;
  // Money put in raises the balance and goods bought lower it: 500 recharged, 200 paid and 300
  // bought change it by 400. Added to beginMoney, this must give the endMoney of the note.
  const changes = plus(rechargeMoney, payMoney, prepaid, -totalMoney);
  // Points are told in several ways: as a balance, as the sum of all records, as gained less
  // exchanged, and as the balance on the first record, which holds only while the newest record
  // comes first.
  return {
    // Deposits pay their goods alone.
    balance: {
      purse: minus(purse.balance, purse.orderRestMoney),
      list: minus(row.balance, row.orderRestMoney),
      note: note.endMoney,
      bills: plus(note.beginMoney, changes),
    },
    gift: { purse: purse.giftBalance, list: row.giftBalance },
    points: {
      purse: purse.score,
      list: row.score,
      records: sumOf(points, 'score'),
      last: points[0]?.balScore ?? 0,
      report: byPoints.balScore ?? 0,
      gained: minus(byPoints.gainedScore ?? 0, byPoints.exchangeScore ?? 0),
    },
    money: {
      report: bought.totalMoney ?? 0,
      profit: profit.money ?? 0,
      file: file.totalMoney,
      months: sumOf(salesTrend, 'buyMoney'),
    },
    num: {
      report: bought.totalNum ?? 0,
      profit: profit.num ?? 0,
      file: minus(file.buySum, file.backNum),
      months: sumOf(salesTrend, 'buyNum'),
    },
    profit: { report: profit.profit ?? 0, file: file.profit },
    coupons: {
      file: file.couponsNum,
      list: ask('vx-rofa-getListBuyerCouponsForSeller', held).total,
      counted: ask('vx-rofa-getStatisticBuyerCouponsForSeller', held)[1],
    },
  };
}

function supplier(at: Worker, compId: number): Figures {
  const purse = at.ask('vx-acct-get-balanceAndScore', { traderKind: 1, traderId: compId });
  const [row] = at.ask('vx-mdm-fetchSupplierList', { id: compId, fillData: 1 }).rows;
  const note = at.ask('vx-mdm-searchSupplierBalanceNoteList', { compId });
  const bills = at.ask('vx-trade-purBill-findBill', { compId, flag: 1, shopId: ALL }).sum;
  // Here payments raise the balance and deliveries lower it: with nothing at the beginning, 200
  // paid and goods for 500 it ends at -300, so a debt to the supplier is negative.
  return {
    balance: {
      purse: purse.balance,
      list: row.balance,
      note: note.endMoney,
      bills: plus(note.beginMoney, note.sum.payMoney, -note.sum.totalMoney),
    },
    money: { list: row.totalSum, bills: bills.totalMoney },
    num: { list: row.totalNum, bills: bills.totalNum },
  };
}

/** What each of the staff sold, in the ranking and on the page about him; together with others as a whole. */
function sellers(at: Worker): Figures {
  const days = { proDateGte: dateText(), proDateLte: dateText() };
  const form = { ...days, shopIds: ALL, pageSize: 0 };
  const ranking = at.ask('vx-rofa-fetchStatisticsStaffPerformanceData', undefined, form).rows;
  return Object.fromEntries(
    (ranking as Form[]).flatMap(({ ownerId, totalMoney, totalNum }) => {
      // This page lists sold goods, so sales without goods are missing from its money and are
      // added from the bills.
      const { rows } = at.ask('vx-mdm-getSalesBillList', { ...days, ownerId }, { pageSize: 0 });
      // A bill may name several sellers, such as 101,103, and otherwise has its single ownerId.
      // The list is split before comparing, so that 10 is not found in 103. Each seller named gets
      // the whole amount and not a share.
      const rest = withoutGoods(at, ALL, (main) =>
        String(main.ownerIds || main.ownerId)
          .split(',')
          .includes(String(ownerId)),
      );
      return [
        [
          `money of ${ownerId}`,
          { ranking: totalMoney, page: plus(sumOf(rows, 'actualMoney'), rest) },
        ],
        [`num of ${ownerId}`, { ranking: totalNum, page: sumOf(rows, 'num') }],
      ];
    }),
  );
}

/** What was sold and bought of each goods today, in the reports and on the page about it. */
function goods(at: Worker): Figures {
  const days = { proDateGte: dateText(), proDateLte: dateText() };
  const report = (method: string, form: Form = {}): Form[] =>
    at.ask(`vx-rofa-fetch${method}`, { ...days, shopIds: ALL, pageSize: 0, ...form }).rows;
  const profits = report('ProfitBySku');
  const purchases = { ...days, shopId: ALL, bizType: 1300, pageSize: 0 };
  const arrived: Form[] = at.ask('vx-inv-stat-flowList', purchases).rows;
  return Object.fromEntries(
    report('StatSpuStates').flatMap(({ id, dresName, actualSalesMoney, actualSalesNum }) => {
      // A row without an id belongs to no style, so there is no page to hold it against.
      if (!id) return [];
      const own = (list: string, form: Form = {}) =>
        at.ask(`vx-dres-loadGoodsStatistical${list}`, {
          ...days,
          tenantSpuId: id,
          pageSize: 0,
          ...form,
        });
      // Goods that the profit ranking lacks give undefined figures, which count as a disagreement
      // with the numbers of the other places.
      const ranked = profits.find((row) => row.id === id) ?? {};
      const [sold, bought] = [own('Sale').rows, own('Pur').rows];
      // Sales to nobody in particular are left out, because the other side is gathered customer by
      // customer from the page about the goods.
      const known = report('ProfitByCust', { tenantSpuId: id }).filter(({ compId }) => compId);
      const toCustomers: Form[] = own('Cust').rows.flatMap(
        ({ compId }: Form) => own('CustDetails', { compId }).rows,
      );
      const came = arrived.filter(({ tenantSpuId }) => tenantSpuId === id);
      // Sold and returned pieces stand in separate columns there, while the reports give the net:
      // 5 sold and 2 back are 3.
      const net = (rows: Form[], out: string, back: string) =>
        minus(sumOf(rows, out), sumOf(rows, back));
      const figures: Figures = {
        num: {
          analysis: actualSalesNum,
          profit: ranked.salesNum,
          own: net(sold, 'salesNum', 'backNum'),
          prices: own('Profit').sum.totalNum,
        },
        money: {
          analysis: actualSalesMoney,
          profit: ranked.money,
          own: net(sold, 'salesMoney', 'backMoney'),
        },
        profit: { profit: ranked.profit, own: own('Sum').profit },
        toCustomers: { ranking: sumOf(known, 'money'), bills: sumOf(toCustomers, 'totalMoney') },
        bought: { own: net(bought, 'purNum', 'backNum'), flow: sumOf(came, 'num') },
      };
      return Object.entries(figures).map(([name, told]) => [`${name} of ${dresName}`, told]);
    }),
  );
}

const endOf = (day: string, shopId: number) =>
  workIn(shopId).ask('vx-rofa-fetchDayEndSum', undefined, {
    proDateGte: day,
    proDateLte: day,
    shopIds: shopId,
  });

// Another day is tried with DAY=7 npx vitest run server/statistics/wholeDay
test.each([process.env.DAY ?? 3].map(Number))(
  'on the evening of day %i every page tells the same of two shops, their customers and suppliers',
  (seed) => {
    // The seed also picks the rounding: day 3 rounds down, day 4 has no mode and saves an empty
    // text, day 5 rounds and day 6 rounds up.
    const roundMode = [undefined, RoundMode.Round, RoundMode.Ceil, RoundMode.Floor][seed % 4];
    const boss = { id: '', unitId: 1, shopId: FIRST, userId: 101, isBoss: true, origin: '' };
    for (const shopId of [FIRST, SECOND]) {
      saveParam('shop', shopId, 'sales_roundoff_mode', String(roundMode ?? ''), boss);
    }
    // The played day gets the same mode that was just saved for both shops, so its own count
    // rounds as the tills do.
    const day = workThrough(seed, STEPS, roundMode as RoundMode);
    // Some refusals belong to a day's random steps. Any other is shown with its text and stops the
    // test before figures are compared.
    expect(day.refusals.filter((refusal) => !EXPECTED.test(refusal))).toEqual([]);

    const at = workIn(FIRST);
    const all = sales(at, ALL);
    const figures = {
      sales: all,
      salesOfFirst: sales(at, FIRST),
      salesOfSecond: sales(at, SECOND),
      money: money(at, ALL),
      moneyOfFirst: money(at, FIRST),
      stockOfFirst: stock(at, FIRST),
      stockOfSecond: stock(workIn(SECOND), SECOND),
      goods: goods(at),
      ...Object.fromEntries(day.customers.map((id) => [`customer ${id}`, customer(at, id)])),
      ...Object.fromEntries(day.suppliers.map((id) => [`supplier ${id}`, supplier(at, id)])),
    };
    // The sellers' figures are gathered with this param at 1, as sellers adds a bill in full to
    // everybody named on it. All figures above are taken before the change, and it goes back to 0
    // before the two evenings are compared.
    for (const shopId of [FIRST, SECOND]) {
      saveParam('shop', shopId, 'seller_achieve_stat_full_bill', '1', boss);
    }
    Object.assign(figures, { sellers: sellers(at) });
    const found = Object.entries(figures).map(([name, own]) => [name, disagreements(own)]);
    const nothing = Object.keys(figures).map((name) => [name, {}]);
    // The seed stands in both lists, so it never fails the test but shows in the output which day
    // to play again.
    expect([seed, ...found]).toEqual([seed, ...nothing]);
    const today = dateText();
    const listed = { proDateGte: today, proDateLte: today, shopId: ALL, flag: 1, pageSize: 0 };
    const bills: Form[] = at.ask('vx-rofa-sales-bill-list', { ...listed, srcTypeIn: SALES }).rows;
    // No cashier has taken off his sale what was let off of its debt later.
    const taken = plus(all.money.home ?? 0, sumOf(bills, 'letOff'));
    const unpaid = unsoldSales({ unitId: 1 }).filter(({ proDate }) => proDate === today);
    // The played day counts a sale when it is made, the pages only once it is paid, so what is
    // still unpaid comes off here.
    const sold = {
      money: minus(day.sold.money, sumOf(unpaid, 'totalMoney')),
      num: day.sold.num - sumOf(unpaid, 'totalNum'),
    };
    // If home says 190 and 10 was let off later, 200 were taken; a day that counted 250 with 50
    // unpaid gives the same 200.
    expect({ money: taken, num: all.num.home }).toEqual(sold);

    for (const shopId of [FIRST, SECOND]) {
      saveParam('shop', shopId, 'seller_achieve_stat_full_bill', '0', boss);
    }
    // The day looks the same from the next one, and stands in the list of those that are over.
    const evening = [FIRST, SECOND].map((shopId) => endOf(today, shopId));
    // Only Date is replaced, so timers go on as usual. The name today was set before and still
    // means the played day, while dateText would now give the next one.
    vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + DAY_MS });
    try {
      expect([FIRST, SECOND].map((shopId) => endOf(today, shopId))).toEqual(evening);
      const days = { proDateGte: today, proDateLte: today, shopIds: ALL };
      const ends = workIn(FIRST).ask('vx-rofa-fetchDayEndList', undefined, days).rows;
      // The list may have more fields than these, but must have exactly one row per shop, the
      // first shop before the second.
      expect(ends).toMatchObject(
        evening.map(({ sales: { salesMoney, salesNum, billNum }, cash }) => ({
          salesMoney,
          salesNum,
          billNum,
          receiveMoney: sumOf(cash.accounts, 'money'),
        })),
      );
    } finally {
      // Runs even when an expectation fails, so that what follows does not work with a clock that
      // is a day ahead.
      vi.useRealTimers();
    }
  },
);
