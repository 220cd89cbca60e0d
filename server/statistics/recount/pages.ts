/*
 * Asks the pages for their figures, works out the same ones again from papers, and puts both side
 * by side in a Told under a readable name. The home page and the accounts take just the first of
 * the shops, while the diary adds up as many as it gets. Sales come from soldOn, stock from
 * goodsMoved and worthOf, and the money of accounts from moneyMoved. Nothing is compared here: the
 * pairs go back to the caller as they are.
 */
import { divide, minus, plus, round } from '../../../src/core/DecimalMath';
import type { Form } from '../../core/session';
import { moneyMoved } from './accounts';
import type { Papers } from './papers';
import { soldOn } from './sold';
import { goodsMoved, worthOf } from './stock';
import { sumOf } from './sums';

/** What a page says of each figure, and what the bills say. */
export type Told = Record<string, [says: number | undefined, bills: number]>;

/** Somebody at work in a shop, who asks as its pages do. */
export interface Reader {
  shopId: number;
  ask(method: string, jsonParam?: unknown, fields?: Form): Form;
}

export interface Asked {
  at: Reader;
  /** The shops that the page is about. */
  shops: number[];
  papers: Papers;
}

/**
 * The 0 is what a day without sales gives, where Math.max without numbers would be -Infinity; it
 * also keeps the result from falling below 0.
 */
const most = (numbers: number[]) => Math.max(0, ...numbers);

export function home({ at, shops: [shopId], papers }: Asked): Told {
  const { day } = papers;
  const page = at.ask('vx-rofa-index-diary', { startDate: day, endDate: day, shopId });
  const { salesDiary: sales, userCustSumDiary: people, invDiary: goods } = page;
  const sold = soldOn(papers, [shopId]);
  const bought = papers.of('purchase', [shopId]).filter(({ proDate }) => proDate === day);
  // There is no limit of days here: stock is the sum of all that moved in the shop, and just the
  // change of stock below keeps to the day.
  const moved = goodsMoved(papers).filter((one) => one.shopId === shopId);
  const stock = worthOf(moved, papers);
  // This count covers the whole business and isn't narrowed to the shop; the new customers are, by
  // the shop on their record.
  const known = papers.every('sc_user_cust').filter(({ flag }) => flag === 1);
  return {
    sales: [sales.salesMoney, sumOf(sold, ({ money }) => money)],
    pieces: [sales.salesNum, sumOf(sold, ({ num }) => num)],
    bills: [sales.salesBillNum, sold.length],
    'largest sale': [sales.maxSalesMoney, most(sold.map(({ money }) => money))],
    'most pieces': [sales.maxSalesNum, most(sold.map(({ num }) => num))],
    'new customers': [people.addNum, addedOn(day, known, [shopId]).length],
    customers: [people.sumNum, known.length],
    stock: [goods.stockNum, stock.num],
    'value of stock': [goods.stockMoney, round(stock.money, 2)],
    'change of stock': [
      goods.addNum,
      sumOf(
        moved.filter((one) => one.day === day),
        ({ num }) => num,
      ),
    ],
    purchases: [goods.purBillNum, bought.length],
    'pieces bought': [goods.purNum, sumOf(bought, ({ totalNum }) => totalNum)],
    'money for purchases': [goods.purMoney, sumOf(bought, ({ totalMoney }) => totalMoney)],
  };
}

/**
 * Only the beginning of createdDate is compared, so a time that follows the day in it does no
 * harm.
 */
const addedOn = (day: string, customers: Form[], shops: number[]) =>
  customers.filter(
    ({ shopId, createdDate }) => shops.includes(shopId) && createdDate.startsWith(day),
  );

const GIFT_LINE = 2;

export function diary({ at, shops, papers }: Asked): Told {
  const { day } = papers;
  const form = { now: day, timeKind: 1, trendKind: 1, shopIds: shops.join() };
  const page = at.ask('vx-rofa-trend-diary', undefined, form);
  // With 'sales' and 'billNum' this reads page.salesQuota.billNum.current.
  const says = (section: string, figure: string) => page[`${section}Quota`][figure].current;
  const sold = soldOn(papers, shops);
  const money = sumOf(sold, (sale) => sale.money);
  const num = sumOf(sold, (sale) => sale.num);
  const cost = sumOf(sold, (sale) => sale.cost);
  // The margin below is this over the money: 200 sold at a cost of 150 gives 50 and 0.25. It is 0
  // when the money isn't above 0, as after a day of returns.
  const profit = minus(money, cost);
  const gifts = sumOf(
    sold.flatMap((sale) => sale.lines).filter(({ typeId }) => typeId === GIFT_LINE),
    (line) => line.num,
  );
  // Gifts are left out of the items per sale alone, and only when the setting is '0': 10 pieces
  // with 2 gifts among them on 4 sales give 2, otherwise 2.5. The count of pieces keeps them.
  const counted =
    papers.setting('buy_sum_avg_inc_gift', at.shopId) === '0' ? minus(num, gifts) : num;
  // A customer with several sales counts once. Sales without a customer, or without a line above 0
  // pieces, make no buyer.
  const buyers = new Set(
    sold
      .filter(({ compId, lines: own }) => compId && own.some((line) => line.num > 0))
      .map(({ compId }) => compId),
  );
  // Sales of the whole business count here, so somebody who bought in another shop before is
  // returning too. The day itself must stay out, or its own sales would make their buyers
  // returning ones.
  const before = new Set(
    papers
      .every('sale')
      .filter(({ flag, proDate }) => flag === 1 && proDate < day)
      .filter((sale) => papers.linesOf(sale).some((line) => line.num > 0))
      .map(({ compId }) => compId),
  );
  const customers = papers.every('sc_user_cust').filter(({ flag }) => flag === 1);
  const today = (kind: string) => papers.of(kind, shops).filter(({ proDate }) => proDate === day);
  // Unlike on the home page, what moved after the day is left out, so that an earlier day can
  // still be recounted later on.
  const lying = goodsMoved(papers).filter((one) => shops.includes(one.shopId) && one.day <= day);
  const stock = worthOf(lying, papers);
  return {
    sales: [says('sales', 'salesMoney'), money],
    pieces: [says('sales', 'salesNum'), num],
    bills: [says('sales', 'billNum'), sold.length],
    'average sale': [says('sales', 'moneyPerBill'), round(divide(money, sold.length), 2)],
    'items per sale': [says('sales', 'numPerBill'), round(divide(counted, sold.length), 2)],
    'sales by hours': [sumOf(Object.values<number>(page.salesMoneyTrendQuota), Number), money],
    'new customers': [says('cust', 'addNum'), addedOn(day, customers, shops).length],
    buyers: [says('cust', 'buyerNum'), buyers.size],
    returning: [
      says('cust', 'oldBuyerNum'),
      [...buyers].filter((compId) => before.has(compId)).length,
    ],
    'topped up': [says('cust', 'rechargeMoney'), sumOf(today('recharge'), (one) => one.payMoney)],
    'pieces bought': [says('goods', 'purNum'), sumOf(today('purchase'), (one) => one.totalNum)],
    purchases: [says('goods', 'purMoney'), sumOf(today('purchase'), (one) => one.totalMoney)],
    stock: [says('goods', 'stockNum'), stock.num],
    'value of stock': [says('goods', 'stockMoney'), stock.money],
    profit: [says('profit', 'profit'), profit],
    margin: [says('profit', 'grossProfitMargin'), money > 0 ? round(divide(profit, money), 6) : 0],
  };
}

/** What each account holds, and what came and went on the day. */
export function accounts({ at, shops: [shopId], papers }: Asked): Told {
  const { day } = papers;
  const moved = moneyMoved(papers);
  const list: Form[] = at.ask('vx-fin-acct-list-by-tenantReal', { shopId }).rows;
  return Object.fromEntries(
    list.flatMap(({ id, name, balMoney }) => {
      // Both ends are the same day, so the flow that the page sums up is that of the day alone.
      const form = { accId: id, proDateGte: day, proDateLte: day };
      const { sum } = at.ask('vx-fin-acct-flow-list-report', undefined, form);
      const own = moved.filter(({ account }) => account === id);
      // The balance adds up all movements of the account, the evening only those up to the day;
      // they part as soon as money moves on a later day.
      const until = own.filter((one) => one.day <= day);
      // Movements of one record are put together before they are split into in and out: 100 taken
      // and 20 given back on one bill are 80 in and 0 out, not 100 in and 20 out.
      const byRecord = new Map<number, number>();
      for (const { record, money } of until.filter((one) => one.day === day)) {
        byRecord.set(record.id, plus(byRecord.get(record.id) ?? 0, money));
      }
      const today = [...byRecord.values()];
      return Object.entries<[number | undefined, number]>({
        balance: [balMoney, sumOf(own, ({ money }) => money)],
        evening: [sum.closing, sumOf(until, ({ money }) => money)],
        in: [sum.in, sumOf(today, (money) => Math.max(0, money))],
        out: [sum.out, -sumOf(today, (money) => Math.min(0, money))],
      }).map(([figure, told]) => [`${name}: ${figure}`, told]);
    }),
  );
}
