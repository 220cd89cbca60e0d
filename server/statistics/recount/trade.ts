import { divide, minus, plus, round } from '../../../src/core/numbers/DecimalMath';
import { OWN_TRANSFER } from '../../../src/finance/inExp/InExpType';
import type { Bill } from '../../core/billKinds';
import { type Asked, report } from './asked';
import { worthOf } from './goodsMoved';
import { moneyTaken } from './moneyTaken';
import { isPurchase } from './sold';
import { type Figures, grouped, sumOf, type Told, told } from './sums';

const CENTS = 2;

const average = (whole: number, parts: number) => round(divide(whole, parts), CENTS);

/** Sales less what the goods had cost; what only came back has no margin. */
export function profitOf(money: number, cost: number) {
  const earned = minus(money, cost);
  return { profit: earned, grossProfitMargin: money > 0 ? round(divide(earned, money), 6) : 0 };
}

function salesOf({ at, papers, sold }: Asked) {
  const salesMoney = sumOf(sold, ({ money }) => money);
  const salesNum = sumOf(sold, ({ num }) => num);
  const countsGifts = papers.setting('buy_sum_avg_inc_gift', at.shopId) !== '0';
  const gifts = sumOf(sold, (sale) => sale.gifts);
  const purchases = sold.filter(({ bill }) => isPurchase(bill, papers)).length;
  return {
    salesMoney,
    salesNum,
    billNum: sold.length,
    purchaseNum: purchases,
    moneyPerBill: average(salesMoney, purchases),
    numPerBill: average(countsGifts ? salesNum : minus(salesNum, gifts), purchases),
    backMoney: sumOf(sold, ({ back }) => back),
  };
}

const added = ({ shops, papers }: Asked) =>
  papers
    .inForce('sc_user_cust')
    .filter(
      ({ shopId, createdDate }) => shops.includes(shopId) && createdDate.startsWith(papers.day),
    ).length;

function customersOf(asked: Asked) {
  const { papers, shops } = asked;
  const bought = (bill: Bill) => bill.compId && isPurchase(bill, papers);
  const buyersOf = (bills: Bill[]) => new Set(bills.filter(bought).map(({ compId }) => compId));
  const buyers = buyersOf(asked.sold.map(({ bill }) => bill));
  const former = buyersOf(papers.inForce('sale').filter(({ proDate }) => proDate < papers.day));
  return {
    addNum: added(asked),
    buyerNum: buyers.size,
    oldBuyerNum: [...buyers].filter((id) => former.has(id)).length,
    rechargeMoney: sumOf(papers.today('recharge', shops), ({ payMoney }) => payMoney),
  };
}

function goodsOf({ papers, shops, pieces }: Asked) {
  const bought = papers.today('purchase', shops);
  const lying = worthOf(
    pieces.filter(({ day }) => day <= papers.day),
    papers,
    papers.switchedSince(),
  );
  return {
    purNum: sumOf(bought, ({ totalNum }) => totalNum),
    purMoney: sumOf(bought, ({ totalMoney }) => totalMoney),
    stockNum: lying.num,
    stockMoney: lying.money,
  };
}

/** The home screen of one shop. */
export function home(asked: Asked): Told {
  const { at, shops, papers, sold, pieces } = asked;
  const { day } = papers;
  const form = { startDate: day, endDate: day, shopId: shops[0] };
  const page = at.ask('vx-rofa-index-diary', form);
  const { salesMoney, salesNum, billNum } = salesOf(asked);
  const today = pieces.filter((moved) => moved.day === day);
  return {
    ...told(page.salesDiary, {
      salesMoney,
      salesNum,
      salesBillNum: billNum,
      maxSalesMoney: Math.max(0, ...sold.map(({ money }) => money)),
    }),
    ...told(page.userCustSumDiary, {
      addNum: added(asked),
      sumNum: papers.inForce('sc_user_cust').length,
    }),
    ...told(page.invDiary, {
      ...goodsOf(asked),
      purBillNum: papers.today('purchase', shops).length,
    }),
    'change of stock': [page.invDiary.addNum, sumOf(today, ({ num }) => num)],
  };
}

export function diary(asked: Asked): Told {
  const form = { now: asked.papers.day, timeKind: 1, trendKind: 1, shopIds: asked.shops.join() };
  const page = asked.at.ask('vx-rofa-trend-diary', undefined, form);
  const current = (section: Record<string, { current: number }>) =>
    Object.fromEntries(Object.entries(section).map(([name, figure]) => [name, figure.current]));
  const sales = salesOf(asked);
  const hours = grouped(asked.sold, ({ bill }) => `${bill.createdDate.slice(11, 13)}:00`);
  const byHour: Figures = Object.fromEntries(
    Object.keys(page.salesMoneyTrendQuota).map((hour) => [
      hour,
      sumOf(hours.get(hour) ?? [], ({ money }) => money),
    ]),
  );
  return {
    ...told(current(page.salesQuota), sales),
    ...told(current(page.custQuota), customersOf(asked)),
    ...told(current(page.goodsQuota), goodsOf(asked)),
    ...told(
      current(page.profitQuota),
      profitOf(
        sales.salesMoney,
        sumOf(asked.sold, ({ cost }) => cost),
      ),
    ),
    ...told(page.salesMoneyTrendQuota, byHour),
    'all hours': [sumOf(Object.values(byHour), Number), sales.salesMoney],
  };
}

const PAID_BY_CUSTOMERS = ['sale', 'recharge', 'order', 'timesCard', 'svipBill'];

const PAID_TO_SUPPLIERS = ['purchase', 'purchaseOrder', 'supplierPayment'];

const totalOf = (bills: Bill[]) => sumOf(bills, ({ totalMoney }) => totalMoney);

/** What came in or went out beside trade; what only went from one own account to another did neither. */
const cashToday = ({ papers, shops }: Asked, kind: 'income' | 'expense') =>
  totalOf(papers.today(kind, shops).filter(({ catId }) => catId !== OWN_TRANSFER));

/** The business summary. */
export function summary(asked: Asked): Told {
  const { papers, sold, money } = asked;
  const page = report(asked, 'fetchDayEndSum');
  const { moneyPerBill: _money, numPerBill: _num, ...sales } = salesOf(asked);
  const costMoney = sumOf(sold, ({ cost }) => cost);
  const pieces = sold.flatMap(({ parts }) => parts).filter(({ tenantSpuId }) => tenantSpuId);
  const styles = [...grouped(pieces, ({ tenantSpuId }) => tenantSpuId).values()];
  const stayedSold = styles.filter((parts) => sumOf(parts, ({ num }) => num) > 0);
  const names = new Map(papers.every('account').map(({ id, name }) => [id, name]));
  const ofToday = (kinds: string[]) =>
    money.filter(({ day, kind }) => day === papers.day && kinds.includes(kind));
  const received = grouped(ofToday(PAID_BY_CUSTOMERS), ({ account }) => names.get(account));
  const accounts = Object.fromEntries(
    page.cash.accounts.map(({ name, money: own }: { name: string; money: number }) => [name, own]),
  );
  const byName = [...received].map(([name, own]) => [name, sumOf(own, (moved) => moved.money)]);
  return {
    ...told(page.sales, sales),
    ...told(page.cust, customersOf(asked)),
    ...told(page.profit, { costMoney, ...profitOf(sales.salesMoney, costMoney) }),
    ...told(page.goods, { ...goodsOf(asked), soldStyleNum: stayedSold.length }),
    ...told(accounts, Object.fromEntries(byName)),
    ...told(page.cash, {
      supplierMoney: -sumOf(ofToday(PAID_TO_SUPPLIERS), (moved) => moved.money),
      inMoney: cashToday(asked, 'income'),
      outMoney: cashToday(asked, 'expense'),
    }),
  };
}

/** What sales brought, what was taken off them, and by what one can put them together. */
export function profit(asked: Asked): Told {
  const { at, papers, shops, sold } = asked;
  const all = (worth: (sale: (typeof sold)[number]) => number) => sumOf(sold, worth);
  const [money, costMoney] = [all((sale) => sale.money), all(({ cost }) => cost)];
  const giftMoney = all((sale) => sale.giftMoney);
  const ranks = sumOf(papers.today('svipBill', shops), ({ payMoney }) => payMoney);
  const [income, expense] = (['income', 'expense'] as const).map((kind) => cashToday(asked, kind));
  const fees = sumOf(papers.today('purchase', shops), ({ otherCost = 0, totalMoney }) =>
    totalMoney < 0 ? -otherCost : otherCost,
  );
  // Mixed with what customers had paid in, a gift is an expense when they get it.
  const isMixed = papers.setting('recharge_allin_give_account', at.shopId) === '1';
  const given = sumOf(moneyTaken(asked), ({ sums }) => plus(sums.giftsMoney, sums.cashBackMoney));
  const gifts = isMixed ? given : giftMoney;
  const [gained, spent] = [plus(money, ranks, income), plus(costMoney, fees, expense, gifts)];
  const kept = minus(gained, spent);
  return {
    ...told(report(asked, 'diary-findProfitSum'), {
      money,
      costMoney,
      ...profitOf(money, costMoney),
      faverMoney: all(({ favor }) => favor),
      scoreDedu: all(({ points }) => points),
      actMoney: all(({ activities }) => activities),
      coupMoney: all(({ coupons }) => coupons),
      giftPayMoney: giftMoney,
    }),
    ...Object.fromEntries(
      Object.entries(
        told(report(asked, 'diary-findOperatingProfit'), {
          netSales: money,
          svipMoney: ranks,
          finInMoney: income,
          costMoney,
          purchaseFees: fees,
          finExpMoney: expense,
          giftMoney: gifts,
          profit: kept,
          grossProfitMargin: gained > 0 ? round(divide(kept, gained), 6) : 0,
        }),
      ).map(([name, pair]) => [`operating ${name}`, pair]),
    ),
  };
}
