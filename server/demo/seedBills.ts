/*
 * Makes up the trade of a shop by sending bills through the same calls that the application uses,
 * so stock, balances and accounts follow from them. seedBills holds the shared state, and its
 * inner functions use it: one random source, a session for each shop, a running number for the
 * keys and the stored money of customers. Goods are bought first, then customers pay in, then the
 * sales of each day follow, oldest first. Special cases come last and only without a number of
 * sales; with missedDays there are sales and what follows from them, nothing else.
 */
import { BillCustomPayModelType } from '../../src/bill/BillCustomPayModelType';
import { BillRecordType } from '../../src/bill/BillRecordType';
import { PayTypes, UN_PAY_ONLINE_TYPEID } from '../../src/bill/PayTypes';
import type { SaleFormLine, SaleFormPayWay } from '../../src/bill/saleForm';
import { DictType } from '../../src/db/DictType';
import { enteredAt } from '../bill/bill';
import { call } from '../call';
import type { Line } from '../core/billKinds';
import { authorizations, shopsOf } from '../core/people/authorizations';
import type { Session } from '../core/people/session';
import { endSession, openSession } from '../core/people/sessions';
import { seededRandom } from '../core/random';
import { run } from '../core/records/db';
import { total } from '../core/records/ledger';
import {
  annotate,
  dateText,
  get,
  insert,
  type Rec,
  records,
  roundMoney,
  update,
} from '../core/records/record';
import { discountOf } from '../customer/discountOf';
import { issueCoupons } from '../marketing/grantCoupons';
import type { Sku } from '../stock/openGoods';
import { type Payment, payByScan } from './payByScan';
import { seedCashBook } from './seedCashBook';
import { seedOrders } from './seedOrders';
import { seedRequisitions } from './seedRequisitions';
import { demoSecurityCode } from './seedUnit';
import type { Entered, PricedSku } from './till';

const DAY_MS = 24 * 60 * 60 * 1000;
/**
 * Purchases are dated 42 days ago, recharges 41, and sales run from 40 days ago to today, so
 * nothing is sold before it came in.
 */
const DAYS = 42;
const PIECES = 3;
const PUT_AWAY_DAYS = 6;

/** From so many days ago the sales of the year before go on for six weeks. */
const LAST_YEAR_START = 390;
/**
 * With 120 sales over 42 days the last one falls on day 390 - floor(119 * 42 / 120) = 349.
 */
const LAST_YEAR_DAYS = 42;
const LAST_YEAR_SALES = 120;

/**
 * Without either option the whole demonstration is made. missedDays is looked at first, and the
 * number of sales then has no effect.
 */
export interface BillOptions {
  /** Sales in all; without a number about twenty a day and shop. */
  sales?: number;
  /** Only sales, on so many days up to today: the shop is there, and nobody worked in it. */
  missedDays?: number;
}

const SALES_A_DAY = 20;

/**
 * The order of this list matters: later code takes fixed positions from it, such as the first line
 * for single sales and the last twelve for goods put away.
 */
function skusOf(session: Session) {
  const styles = new Map(
    records('dres_style', { flag: 1, servFlag: 0 }, session).map((style) => [style.id, style]),
  );
  return records('dres_style_detail', {}, session).flatMap(
    ({ tenantSpuId, colorId, sizeId }): PricedSku[] => {
      const style = styles.get(tenantSpuId);
      // Lines of services and of styles no longer sold are dropped.
      if (!style) return [];
      const { stdprice1: price, purPrice, suppId } = style;
      return [{ tenantSpuId, colorId, sizeId, price, purPrice, suppId }];
    },
  );
}

const DAY_MINUTES = 24 * 60;
const OPENS = 9 * 60;

/**
 * Minutes since midnight as a time: 605 gives 10:05:00.
 */
const clockText = (minute: number) =>
  `${[Math.floor(minute / 60), minute % 60].map((part) => String(part).padStart(2, '0')).join(':')}:00`;

/** Today's business is that of the hours since the shop has opened. */
function alreadyPassed(minute: number) {
  // Squeezes the whole day into the time from nine until now, so no bill of today lies in the
  // future. At 15:00, a draw of 18:00 (1080) gives 540 + 0.75 * 360 = 810, which is 13:30. Before
  // nine both ends are the present minute, and each bill gets that.
  const now = new Date();
  const passed = now.getHours() * 60 + now.getMinutes();
  const opened = Math.min(OPENS, passed);
  return opened + Math.floor((minute / DAY_MINUTES) * (passed - opened));
}

/** Six weeks of business. Every bill takes the way that the application's bills take. */
export function seedBills(owner: Session, { sales, missedDays = 0 }: BillOptions = {}) {
  // The same seed gives the same business. Draws come from one sequence, so an added or removed
  // one changes the bills after it.
  const random = seededRandom(23 + missedDays);
  // The date keeps the keys of a later run apart from those of the first, whose numbers start at 1
  // as well. isDemo in the seeding of the shop looks for the common beginning.
  const keys = missedDays ? `demo ${dateText()}` : 'demo';
  const shops = records('shop', {}, owner);
  const authorized = authorizations({}, owner);
  const customers = records('sc_user_cust', { flag: 1 }, owner);
  const skus = skusOf(owner);
  const accounts = new Map(
    shops.map(({ id }) => [id, records('account', { shopId: id, flag: 1 }, owner)]),
  );
  const loginTime = `${dateText()} 00:00:00`;
  // Calls are made by a session that belongs to the shop of the bill, so each shop gets one. They
  // are ended on both ways out of seedBills.
  const sessions = new Map(
    shops.map(({ id, unitId }) => [
      id,
      openSession(owner.userId, { unitId, shopId: id, loginTime }),
    ]),
  );
  // Raised by send as well as by head, so a key isn't used twice within a run.
  let number = 0;

  const send = (shop: Rec<'shop'>, apiKey: string, form: object) => {
    number += 1;
    // The date is taken from the form itself or else from its main part. Forms with neither are
    // entered at the present moment.
    const { main, createdDate = main?.createdDate }: { main?: Entered; createdDate?: string } =
      form;
    // A form with a main part has its key there, from head. For the others one is added here, and
    // a hashKey of their own still wins because the form is spread later.
    const key = main ? {} : { hashKey: `${keys} ${number}` };
    const jsonParam = JSON.stringify({ ...key, ...form });
    const ask = () => call({ apiKey, sessionId: sessions.get(shop.id), jsonParam });
    const reply = createdDate ? enteredAt(createdDate, ask) : ask();
    // A refused bill ends the seeding, so a wrong form shows at once. Only goOn catches this.
    if (reply.code !== 0) throw new Error(`${apiKey}: ${reply.msg}`);
    return reply.data;
  };

  const payway = (shop: Rec<'shop'>, money: number, name?: string): SaleFormPayWay => {
    const own = accounts.get(shop.id) as Rec<'account'>[];
    // Without a name, or with one that the shop doesn't have, one of the first four accounts is
    // drawn. A shop therefore needs at least four.
    const account = own.find((one) => one.name === name) ?? own[random.int(0, 3)];
    const typeId = PayTypes[account.chanId] ?? 0;
    return { typeId, accountId: account.id, money, payFlag: 1, tallyType: 1 };
  };

  const head = (shop: Rec<'shop'>, daysAgo: number, hour: number) => {
    number += 1;
    const day = new Date(Date.now() - daysAgo * DAY_MS);
    const proDate = dateText(day);
    const minute = hour * 60 + random.int(0, 59);
    // Past days take the drawn time as it is; today's has to be moved before the present.
    const time = clockText(daysAgo > 0 ? minute : alreadyPassed(minute));
    return {
      hashKey: `${keys} ${number}`,
      shopId: shop.id,
      proDate,
      createdDate: `${proDate} ${time}`,
    };
  };

  const clerkOf = (shop: Rec<'shop'>) =>
    random.pick(authorized.filter((one) => shopsOf(one).includes(shop.id))).staffId;

  const line = (
    { tenantSpuId, colorId, sizeId }: Sku,
    num: number,
    price: number,
    discount = 1,
  ) => {
    // The price after discount is rounded to whole units before it is multiplied: 129 * 0.94 =
    // 121.26 becomes 121, and two pieces cost 242. A negative number of pieces gives negative
    // money, as returns to a supplier need it.
    const realPrice = roundMoney(Math.round(price * discount));
    return {
      tenantSpuId,
      colorId,
      sizeId,
      num,
      price,
      realPrice,
      money: roundMoney(realPrice * num),
    };
  };

  const moneyOf = (lines: { money: number }[]) =>
    roundMoney(lines.reduce((sum, { money }) => sum + money, 0));
  const numOf = (lines: { num: number }[]) => lines.reduce((sum, { num }) => sum + num, 0);

  function buy(
    shop: Rec<'shop'>,
    suppId: number,
    wanted: PricedSku[],
    daysAgo: number,
    isPaid: boolean,
  ) {
    const details = wanted.map((sku) => line(sku, random.int(3, 8), sku.purPrice));
    const totalMoney = moneyOf(details);
    // Unpaid purchases are paid to 60%: of 1000 there are 600 paid, and the balance becomes -400,
    // which the shop owes the supplier.
    const paid = isPaid ? totalMoney : Math.round(totalMoney * 0.6);
    send(shop, 'vx-rofa-savePurchaseBill', {
      isPend: 0,
      main: { ...head(shop, daysAgo, 9), compId: suppId, totalMoney, totalNum: numOf(details) },
      details,
      payways: [payway(shop, paid, '银行卡')],
      fin: { balance: roundMoney(paid - totalMoney) },
    });
  }

  function recharge(shop: Rec<'shop'>, customer: Rec<'sc_user_cust'>, daysAgo: number) {
    const money = random.pick([300, 500, 1000]);
    // A tenth is given on top, so 500 paid in raises the balance by 550.
    return send(shop, 'vx-mdm-payForRechargeMoney', {
      isPend: '0',
      main: {
        ...head(shop, daysAgo, 11),
        compId: customer.id,
        rechargeMoney: money,
        giftsMoney: money / 10,
      },
      payways: [payway(shop, money)],
      fin: { balance: money * 1.1 },
    });
  }

  // What a customer may still spend from paid-in money, by customer id. It is the seeder's own
  // count, kept so that sell doesn't spend more than was paid in.
  const stored = new Map<number, number>();

  function sell(shop: Rec<'shop'>, daysAgo: number, hour: number) {
    const customer = random.chance(0.55) ? random.pick(customers) : undefined;
    // Sales without a customer have no discount; for the others the general rule decides, which
    // also covers a customer's discount of 0.
    const discount = customer ? discountOf(customer, owner) : 1;
    const details = Array.from({ length: random.pick([1, 1, 1, 2, 2, 3]) }, () => {
      const sku = random.pick(skus);
      return line(sku, random.chance(0.9) ? 1 : 2, sku.price, discount);
    });
    const totalMoney = moneyOf(details);
    const main = {
      ...head(shop, daysAgo, hour),
      compId: customer?.id ?? 0,
      ownerId: clerkOf(shop),
      totalMoney,
      totalNum: numOf(details),
    };
    // Who gets only what his level gives pays all in cash, and keeps what he buys.
    const inCash = customer?.discount === 0;
    // Stored money is used up first, as far as it goes. With 300 stored and a bill of 420, 300
    // come from there and 120 are paid.
    const own = (customer && !inCash && stored.get(customer.id)) || 0;
    const fromStored = Math.min(own, totalMoney);
    if (customer && fromStored) stored.set(customer.id, own - fromStored);
    // A debt needs a customer who can be asked for it later, so sales to unknown people are paid
    // in full.
    const isDebt = customer && !fromStored && random.chance(0.05);
    const paid = isDebt && !inCash ? Math.floor(totalMoney / 2) : totalMoney - fromStored;
    // Nothing is added when stored money covers the whole bill, as a payment of 0 has no place
    // there.
    const payways: SaleFormPayWay[] = paid ? [payway(shop, paid, inCash ? '现金' : undefined)] : [];
    if (fromStored) {
      const typeId = BillCustomPayModelType.balancePay;
      payways.push({ typeId, money: fromStored, payFlag: 1, tallyType: 1 });
    }
    // Zero when the bill is settled, negative by what is owed: with a total of 301 half is
    // floor(150.5) = 150, and the balance is -151.
    const fin = { balance: roundMoney(paid + fromStored - totalMoney) };
    const { val } = send(shop, 'vx-rofa-saveBill', { isPend: 0, main, details, payways, fin });
    if (isDebt && random.chance(0.5)) collect(shop, customer, -fin.balance, daysAgo);
    // The return is dated a day after the sale, so sales of today have none.
    if (daysAgo > 0 && random.chance(0.04) && !inCash) takeBack(shop, val, daysAgo - 1);
  }

  /** A sale whose price was lowered twice. */
  function correct(shop: Rec<'shop'>) {
    const sku = random.pick(skus);
    // One head for all three saves: key and date stay, so it remains one bill.
    const main = {
      ...head(shop, 1, 15),
      compId: random.pick(customers).id,
      ownerId: clerkOf(shop),
    };
    let saved: { id?: number; ver?: number } = {};
    for (const discount of [1, 0.95, 0.9]) {
      // From the second round on, the saved line is fetched for its id, so the line is changed and
      // no second one is added. A price of 200 goes to 190 and then to 180.
      const [former] = saved.id ? send(shop, 'vx-rofa-getBillFull', { id: saved.id }).details : [];
      const details = [{ ...line(sku, 1, sku.price, discount), id: former?.id }];
      const totalMoney = moneyOf(details);
      const { val: id, ver } = send(shop, 'vx-rofa-saveBill', {
        isPend: 0,
        main: { ...main, ...saved, totalMoney, totalNum: 1 },
        details,
        payways: [payway(shop, totalMoney, '现金')],
        fin: { balance: 0 },
      });
      // Each change has to name the version it builds on, so id and ver of the last reply go into
      // the next form.
      saved = { id, ver };
    }
  }

  function collect(
    shop: Rec<'shop'>,
    customer: Rec<'sc_user_cust'>,
    money: number,
    daysAgo: number,
  ) {
    // A bill without goods: its total is 0, and what is paid becomes a positive balance that makes
    // up for the debt.
    const main = { ...head(shop, daysAgo, 20), compId: customer.id, totalMoney: 0, totalNum: 0 };
    send(shop, 'vx-rofa-saveBill', {
      isPend: 0,
      main: { ...main, srcType: BillRecordType.CollectionBill },
      details: [],
      payways: [payway(shop, money)],
      fin: { balance: money },
    });
  }

  function takeBack(shop: Rec<'shop'>, billId: number, daysAgo: number) {
    // The bill is read back because the return needs the id of the sold line and what may still be
    // given back for it.
    const bill = send(shop, 'vx-rofa-getBillFull', { id: billId, isPend: 0 });
    const [sold] = bill.details;
    // No more is returned than was paid on the bill. With 242 returnable and 121 paid, 121 go
    // back, and two pieces then count 60.50 each. If nothing was paid, no return is made.
    const money = Math.min(sold.moneyForReturn, Math.max(bill.main.payMoney, 0));
    if (!money) return;
    const { tenantSpuId, colorId, sizeId, num, price } = sold;
    const realPrice = roundMoney(money / num);
    send(shop, 'vx-rofa-saveBill', {
      isPend: 0,
      main: {
        ...head(shop, daysAgo, 16),
        compId: bill.main.compId,
        srcType: BillRecordType.SaleReturnBill,
        relBillId: billId,
        totalMoney: -money,
        totalNum: -num,
      },
      details: [
        {
          relBillDetId: sold.id,
          tenantSpuId,
          colorId,
          sizeId,
          num: -num,
          price,
          realPrice,
          money: -money,
        },
      ],
      payways: [payway(shop, -money, '现金')],
      fin: { balance: 0 },
    });
  }

  function suspend(shop: Rec<'shop'>) {
    // The goods are drawn first and turned into lines afterwards, two in number, though both may
    // be the same.
    const details = Array.from({ length: 2 }, () => random.pick(skus)).map((sku) =>
      line(sku, 1, sku.price),
    );
    const main = { ...head(shop, 0, 10), compId: customers[3].id, totalMoney: moneyOf(details) };
    send(shop, 'vx-rofa-saveBill', { isPend: 1, main, details, payways: [], fin: { balance: 0 } });
  }

  function order(shop: Rec<'shop'>, daysAgo: number): number {
    const details = Array.from({ length: 3 }, () => random.pick(skus)).map((sku) =>
      line(sku, 2, sku.price),
    );
    const totalMoney = moneyOf(details);
    const main = { ...head(shop, daysAgo, 15), compId: random.pick(customers).id, totalMoney };
    // A deposit of 100 whatever the order is worth.
    const payways = [payway(shop, 100)];
    const form = { isPend: 0, main, details, payways, fin: { balance: 0 } };
    return send(shop, 'vx-rofa-saveSaleOrder', form).val;
  }

  /** Hands over the first lines of an order. */
  function deliver(shop: Rec<'shop'>, orderId: number, lineCount: number, daysAgo: number) {
    const { main, details } = send(shop, 'vx-rofa-loadOrderDetails', { id: orderId });
    // The id of the ordered line becomes relBillDetId, which ties what is handed over to the
    // order. Each line is delivered with its full number.
    const goods = details.slice(0, lineCount).map(({ id: relBillDetId, ...sold }: Line) => ({
      ...line(sold, sold.num, sold.price),
      relBillDetId,
    }));
    const totalMoney = moneyOf(goods);
    const origin = { srcType: BillRecordType.OrderBill, relBillId: orderId };
    send(shop, 'vx-rofa-saveBill', {
      isPend: 0,
      main: { ...head(shop, daysAgo, 17), ...origin, compId: main.compId, totalMoney },
      details: goods,
      payways: [payway(shop, totalMoney)],
      fin: { balance: 0 },
    });
  }

  /** Orders of which a part or all was handed over, and one that was closed early. */
  function deliverOrders(shop: Rec<'shop'>) {
    // Each order has three lines. One of them is delivered here, all three of the next, and two of
    // the last before it is closed. Deliveries are dated later than their orders.
    deliver(shop, order(shop, 6), 1, 2);
    deliver(shop, order(shop, 8), 3, 3);
    const closed = order(shop, 10);
    deliver(shop, closed, 2, 4);
    send(shop, 'vx-rofa-orderDone', { id: closed });
  }

  function spend(shop: Rec<'shop'>, daysAgo: number, rem: string, money: number) {
    // Found by its Chinese name. If the unit had no such expense category, the next statement
    // would throw.
    const category = records('sc_dict', { typeId: DictType.expense, codeName: rem }, owner)[0];
    send(shop, 'vx-rofa-finExpBill-saveBill', {
      main: { ...head(shop, daysAgo, 18), rem },
      details: [{ catId: category.bizCode, money }],
      payways: [payway(shop, money, '现金')],
    });
  }

  interface More {
    sku?: PricedSku;
    /** What is taken off their price. */
    off?: number;
    /**
     * Spread over the bill before the main part is set, so it can add fields but not replace main.
     */
    form?: object;
  }

  /** Some pieces for a customer, paid as given: enough to get cash back. */
  function sellOne(shop: Rec<'shop'>, pay: (money: number) => SaleFormPayWay, more?: More) {
    const sku: PricedSku = more?.sku ?? skus[0];
    const details = [line(sku, PIECES, sku.price)];
    // The total after the reduction is what pay receives, so the bill and its payment agree.
    const totalMoney = moneyOf(details) - (more?.off ?? 0);
    // The customer is the same one who gets the coupon in rareBills, which is needed to redeem it.
    const main = { ...head(shop, 1, 14), compId: customers[5].id, ownerId: clerkOf(shop) };
    const form = { isPend: 0, details, payways: [pay(totalMoney)], fin: { balance: 0 } };
    const sold = { ...form, ...more?.form, main: { ...main, totalMoney, totalNum: PIECES } };
    return send(shop, 'vx-rofa-saveBill', sold).val as number;
  }

  function paySupplier(shop: Rec<'shop'>) {
    const account = (accounts.get(shop.id) as Rec<'account'>[]).find(
      ({ name }) => name === '银行卡',
    ) as Rec<'account'>;
    const form = { ...head(shop, 1, 11), compId: skus[0].suppId, payMoney: 500 };
    // Sent without a main part, so send takes the date from the form itself.
    send(shop, 'vx-mdm-payForGiveMoney', { ...form, accountId: account.id, payCap: 4 });
  }

  /** A recharge of today, and two by scan: one that failed, one whose money hasn't come yet. */
  function rechargeToday(
    shop: Rec<'shop'>,
    scanned: (money: number, payFlag: number) => SaleFormPayWay,
  ) {
    recharge(shop, customers[7], 0);
    // Yesterday's recharge is made only to be deleted again.
    const { val: id } = recharge(shop, customers[8], 1);
    send(shop, 'vx-rofa-finInVipRechargeBill-deleteBill', { id });
    const score = { traderId: customers[7].id, score: 50, rem: '生日赠送' };
    send(shop, 'vx-mdm-saveScoreChange', { ...score, hashKey: `score ${shop.id}` });
    // The flag is all that differs: -1 for the payment that failed, 0 for the one still open.
    // Neither goes through payByScan, so they stay that way.
    for (const payFlag of [-1, 0]) {
      const main = { ...head(shop, 0, 9), compId: customers[6].id, rechargeMoney: 200 };
      const payways = [scanned(200, payFlag)];
      const form = { isPend: '0', main, payways, fin: { balance: 200 } };
      send(shop, 'vx-mdm-payForRechargeMoney', form);
    }
  }

  /** The money comes when the bill is written, not when it is made up. */
  function payAtOnce(shop: Rec<'shop'>, billId: number, payment: Payment) {
    // payByScan asks through send, so its calls are checked and made in the session of this shop.
    payByScan((apiKey, fields) => send(shop, apiKey, fields), billId, payment);
    // The default must be the one that payByScan has, or the payment would be noted on a record of
    // another kind.
    const { kind = 'sale' } = payment;
    const { form, createdDate } = get(kind, billId, owner);
    // The payment was just confirmed, but the bill is dated in the past. Its own date becomes the
    // time of payment, so the two fit together.
    annotate(kind, billId, { form: { ...form, payTime: createdDate } }, owner);
    return billId;
  }

  /** Paid in by scan, some weeks ago and today; the last one went back. */
  function rechargeOnline(shop: Rec<'shop'>, scanned: (money: number) => SaleFormPayWay) {
    const compId = customers.at(-1)?.id;
    // The first, 500, is dated 20 days ago, the other two today. The id of the third, 200, is kept
    // to be sent back.
    const [, , finIoId] = [500, 300, 200].map((money, index) => {
      const main = { ...head(shop, index ? 0 : 20, 9), compId, rechargeMoney: money };
      const form = { isPend: '0', main, payways: [scanned(money)], fin: { balance: money } };
      const { val } = send(shop, 'vx-mdm-payForRechargeMoney', form);
      return payAtOnce(shop, val, { kind: 'recharge' });
    });
    send(shop, 'vx-rofa-viprecharge-refound', { finIoId, securityCode: demoSecurityCode });
  }

  /** What happens now and then: paid by scan, with a coupon, cash back, cancelled, of deleted goods, sent back. */
  function rareBills(shop: Rec<'shop'>) {
    const online = (accounts.get(shop.id) as Rec<'account'>[]).find(
      ({ name }) => name === '扫码收款',
    ) as Rec<'account'>;
    // A flag of 0 means that the money hasn't come. payAtOnce brings it in; the sale without it,
    // further down, stays open.
    const scanned = (money: number, payFlag = 0) => ({
      typeId: UN_PAY_ONLINE_TYPEID,
      accountId: online.id,
      money,
      payFlag,
      tallyType: 2,
    });
    const cash = (money: number) => payway(shop, money, '现金');
    for (const wallet of ['alipay', 'wechat'] as const) {
      payAtOnce(shop, sellOne(shop, scanned), { wallet });
    }
    sellOne(shop, scanned);
    sellOne(shop, cash, { form: { giveBilledCash: 1 } });
    paySupplier(shop);
    rechargeToday(shop, scanned);
    rechargeOnline(shop, scanned);

    const [voucher] = records('grouponCoupon', {}, owner);
    // The voucher pays its worth and cash the rest: a bill of 600 with one of 100 leaves 500 in
    // cash, while its total stays 600.
    const worth = voucher.dealMarketPrice;
    const coupons = [{ coupon: { id: voucher.id, code: voucher.code }, useCount: 1 }];
    const withVoucher = { form: { billGroupon: { deductionMoney: worth, coupons } } };
    sellOne(shop, (money) => cash(money - worth), withVoucher);

    const kind = { bizType: 0, sendType: 1, spuRange: 1, shopIds: [-1], groupValueLimit: 0 };
    const terms = { ...kind, execDto: { execType: 5, execNum: 20 } };
    const life = {
      effectPeriodType: 0,
      effectiveDate: dateText(new Date(Date.now() - 7 * DAY_MS)),
      expiresDate: dateText(new Date(Date.now() + 90 * DAY_MS)),
    };
    // Issued to a single customer below. The 20 in its terms is the same 20 that the sale takes
    // off, so the two must be changed together.
    const coupon = insert('coupon', { title: '满减券', ...terms, ...life, flag: 0 }, owner);
    issueCoupons([{ couponId: coupon.id, custIds: [customers[5].id] }], owner);
    const planned = [{ treshold: 500, coupons: [{ id: coupon.id, num: 2 }] }];
    insert('couponPlan', { planKind: 'rechargeCoupsPlan', rules: planned }, owner);
    // The customer's own copy of the coupon has an id of its own, and that is the one a bill
    // redeems.
    const mineId = records('custCoupon', { coupId: coupon.id }, owner)[0].id;
    sellOne(shop, cash, { off: 20, form: { couponKeys: [{ mineId }] } });

    send(shop, 'vx-rofa-cancellationBill', { id: sellOne(shop, cash) });

    const [style] = records('dres_style', { id: skus[0].tenantSpuId }, owner);
    // Without id and version the copy becomes a new record. Its code gets an ending so that it
    // differs from the original.
    const { id: _id, ver: _ver, ...copy } = style;
    const gone = insert('dres_style', { ...copy, code: `${copy.code}-X`, name: '往季样衣' }, owner);
    sellOne(shop, cash, { sku: { ...skus[0], tenantSpuId: gone.id } });
    // Deleted only after the sale, which has to find the style. The bill then shows goods that no
    // longer exist.
    update('dres_style', gone.id, { flag: -1 }, owner);

    const [sku] = skus.filter(({ suppId }) => suppId);
    // Two pieces bought and cancelled, then one sent back to the supplier; for that one the
    // number, total and payment are negative.
    for (const num of [2, -1]) {
      const details = [line(sku, num, sku.purPrice)];
      const totalMoney = moneyOf(details);
      const form = {
        isPend: 0,
        main: { ...head(shop, 2, 9), compId: sku.suppId, totalMoney, totalNum: num },
        details,
        payways: [payway(shop, totalMoney, '银行卡')],
        fin: { balance: 0 },
      };
      const { val } = send(shop, 'vx-rofa-savePurchaseBill', form);
      if (num > 0) send(shop, 'vx-rofa-cancelPurchaseBill', { id: val });
    }
  }

  /** Orders of which nothing, some or all has come, one that was closed early and one cancelled. */
  function orderGoods(shop: Rec<'shop'>) {
    // An order goes to one supplier, so the goods are limited to those of the first line's
    // supplier, four at most.
    const ordered = skus.filter(({ suppId }) => suppId === skus[0].suppId).slice(0, 4);
    // The given main part is spread last and may replace the supplier or the totals computed here.
    const bill = (details: SaleFormLine[], main: object, money = 0) => ({
      isPend: 0,
      details,
      payways: money ? [payway(shop, money, '银行卡')] : [],
      fin: { balance: 0 },
      main: {
        compId: skus[0].suppId,
        totalMoney: moneyOf(details),
        totalNum: numOf(details),
        ...main,
      },
    });
    const lines = () => ordered.map((sku) => line(sku, 10, sku.purPrice));
    const place = (daysAgo: number, paid = 0) =>
      send(shop, 'vx-rofa-savePurchaseOrder', bill(lines(), head(shop, daysAgo, 10), paid)).val;

    function receive(id: number, num: number, daysAgo: number) {
      const { main, details } = send(shop, 'vx-rofa-loadPurchaseUnDeliveryData', { id });
      // Each line comes with the same number of pieces and names the ordered line it belongs to.
      const come = details.map(({ id: relBillDetId, ...ofOrder }: Line) => ({
        ...line(ofOrder, num, ofOrder.price),
        relBillDetId,
      }));
      const origin = { srcType: BillRecordType.OrderBill, relBillId: id, relBillVer: main.ver };
      const form = bill(come, { ...head(shop, daysAgo, 11), ...origin });
      send(shop, 'vx-rofa-savePurchaseBill', form);
    }

    // Ten pieces a line are ordered each time. This order gets none, the next 6, the one after 7
    // and 3 = 10, and the closed one 4.
    place(0);
    receive(place(6, 200), 6, 3);
    // Kept by id because two deliveries follow, dated 7 and 5 days ago, after the order of 9 days
    // ago.
    const complete = place(9);
    receive(complete, 7, 7);
    receive(complete, 3, 5);
    const closed = place(12);
    receive(closed, 4, 8);
    send(shop, 'vx-rofa-purchaseOrderDone', { id: closed });
    send(shop, 'vx-rofa-purchaseOrderCancellation', { id: place(4) });
    // Not an order but a purchase bill that is left pending.
    const form = bill(lines().slice(0, 2), head(shop, 0, 9));
    send(shop, 'vx-rofa-savePurchaseBill', { ...form, isPend: 1 });
  }

  function move(from: Rec<'shop'>, to: Rec<'shop'>, isReceived: boolean, goods = skus) {
    const billDetails = Array.from({ length: 4 }, () => random.pick(goods)).map((sku) => ({
      ...line(sku, 1, sku.purPrice),
      commitNum: 1,
    }));
    // Only the key and the day are taken from head. The form has no createdDate, so the bill is
    // entered now although its business date is three days ago.
    const { hashKey, proDate: bizDate } = head(from, 3, 12);
    const form = {
      hashKey,
      shopId: from.id,
      otherShopId: to.id,
      bizDate,
      deliver: clerkOf(from),
      billDetails,
    };
    const { val } = send(from, 'vx-rofa-saveTransfersBill', form);
    // Received by a session of the other shop, since the goods arrive there.
    if (isReceived) send(to, 'vx-inv-move-in-bill-receive', { id: val, receiver: clerkOf(to) });
    return val as number;
  }

  function check(shop: Rec<'shop'>) {
    const { val } = send(shop, 'vx-rofa-saveCheckPlan', { shopId: shop.id, checkType: '5' });
    // The count is 4 whatever the stock is, so differences are likely. The plan isn't dealt with
    // afterwards and stays open.
    const billDetails = skus.slice(40, 52).map((sku) => ({ ...sku, commitNum: 4 }));
    send(shop, 'vx-rofa-saveCheckBill', { planId: val, billDetails });
  }

  /** A brand that two people count, a check that changed the stock, and one that was given up. */
  function checkMore(shop: Rec<'shop'>) {
    const plan = (form: object): number =>
      send(shop, 'vx-rofa-saveCheckPlan', { shopId: shop.id, ...form }).val;
    const counted = (planId: number, some: PricedSku[], staffId?: number) => {
      // Counts run 3, 4, 5, 3, 4, 5 along the lines.
      const billDetails = some.map((sku, index) => ({ ...sku, commitNum: 3 + (index % 3) }));
      send(shop, 'vx-rofa-saveCheckBill', { planId, billDetails, deliver: staffId });
    };
    const givenUp = plan({ checkType: 5 });
    counted(givenUp, skus.slice(60, 64));
    // Cancelled before the next plan of the same type begins.
    send(shop, 'vx-rofa-cancellationCheckPlan', { id: givenUp });
    const done = plan({ checkType: 5 });
    counted(done, skus.slice(64, 70));
    send(shop, 'vx-rofa-dealCheckPlan', { id: done, bizDate: dateText() });
    const { brandId } = records('dres_style', { id: skus[0].tenantSpuId }, owner)[0];
    const ofBrand = records('dres_style', { brandId, servFlag: 0, flag: 1 }, owner);
    const styles = new Set(ofBrand.map(({ id }) => id));
    // Picked from the known lines by style, as a line itself doesn't carry the brand.
    const offered = skus.filter(({ tenantSpuId }) => styles.has(tenantSpuId));
    const shared = plan({ checkType: 2, spuBrandIds: [brandId] });
    const people = authorized.filter((one) => shopsOf(one).includes(shop.id));
    // The first two people of the shop count separate lines, 0 to 7 and 8 to 13. A shop with fewer
    // than two would fail here.
    counted(shared, offered.slice(0, 8), people[0].staffId);
    counted(shared, offered.slice(8, 14), people[1].staffId);
  }

  /** Last winter's goods, which nobody asks for now. Today's figures are those of a usual day. */
  function putAwaySeason(shop: Rec<'shop'>) {
    // Several of the last twelve lines can belong to one style, so the set removes repeated ids.
    const tenantSpuIds = [...new Set(skus.slice(-12).map(({ tenantSpuId }) => tenantSpuId))].join();
    const { val } = send(shop, 'vx-inv-trans-toSeasonalInv', { spuRange: { tenantSpuIds } });
    const proDate = dateText(new Date(Date.now() - PUT_AWAY_DAYS * DAY_MS));
    // The call books the move under today. Its stock entries and the record itself are dated back
    // six days, both to the same day.
    run('UPDATE flow SET proDate = ? WHERE bill = ?', proDate, val);
    annotate('seasonalMove', val, { proDate, createdDate: `${proDate} 18:10:00` }, owner);
  }

  /** Two people sold something with a gift, of which a part came back. */
  function sellTogether(shop: Rec<'shop'>) {
    const [first, second] = authorized
      .filter((one) => shopsOf(one).includes(shop.id))
      .map(({ staffId }) => staffId);
    const [sold, given] = skus.slice(30, 32);
    // A discount of 0 makes the price paid 0 while the list price stays. The gift adds nothing to
    // the total, but it counts among the three pieces.
    const gift = { ...line(given, 1, given.price, 0), typeId: 2 };
    const details = [line(sold, 2, sold.price), gift];
    const totalMoney = moneyOf(details);
    const owners = { ownerId: first, ownerIds: `${first},${second}` };
    const { val } = send(shop, 'vx-rofa-saveBill', {
      isPend: 0,
      main: { ...head(shop, 3, 15), compId: customers[9].id, ...owners, totalMoney, totalNum: 3 },
      details,
      payways: [payway(shop, totalMoney, '现金')],
      fin: { balance: 0 },
    });
    // takeBack looks at the first line, so what comes back is the sold goods and not the gift.
    takeBack(shop, val, 2);
  }

  /** The same season a year ago, when the shop was smaller. What it sold had come in just before. */
  function sellLastYear(shop: Rec<'shop'>) {
    const offered = skus.filter(({ suppId }) => suppId === skus[0].suppId).slice(0, 30);
    const formerSales = Array.from({ length: LAST_YEAR_SALES }, (_, index) => ({
      sku: random.pick(offered),
      day: LAST_YEAR_START - Math.floor((index * LAST_YEAR_DAYS) / LAST_YEAR_SALES),
    }));
    const nums = new Map<PricedSku, number>();
    // Counts how often each line was drawn. Just as many are bought the day before the first sale,
    // so last year's trade leaves the present stock unchanged.
    for (const { sku } of formerSales) nums.set(sku, (nums.get(sku) ?? 0) + 1);
    const bought = [...nums].map(([sku, num]) => line(sku, num, sku.purPrice));
    const paid = moneyOf(bought);
    send(shop, 'vx-rofa-savePurchaseBill', {
      isPend: 0,
      main: {
        ...head(shop, LAST_YEAR_START + 1, 9),
        compId: skus[0].suppId,
        totalMoney: paid,
        totalNum: formerSales.length,
      },
      details: bought,
      payways: [payway(shop, paid, '银行卡')],
      fin: { balance: 0 },
    });
    for (const { sku, day } of formerSales) {
      const details = [line(sku, 1, sku.price)];
      const totalMoney = moneyOf(details);
      const main = { ...head(shop, day, random.int(10, 20)), ownerId: clerkOf(shop) };
      send(shop, 'vx-rofa-saveBill', {
        isPend: 0,
        main: { ...main, totalMoney, totalNum: 1 },
        details,
        payways: [payway(shop, totalMoney, '现金')],
        fin: { balance: 0 },
      });
    }
  }

  /** Goods may have sold out by now, or be on offer: such a sale doesn't come about. */
  function goOn() {
    // Ends with today: two missed days give the sales of yesterday and of today.
    for (let daysAgo = missedDays - 1; daysAgo >= 0; daysAgo -= 1) {
      for (const shop of shops) {
        for (let sale = 0; sale < SALES_A_DAY; sale += 1) {
          // One try for each sale, so a refusal costs that sale alone and the rest of the day goes
          // on.
          try {
            sell(shop, daysAgo, random.int(10, 21));
          } catch {}
        }
      }
    }
    for (const id of sessions.values()) endSession(id);
  }
  // Leaves before anything is bought, so these sales live on the stock that is there.
  if (missedDays) return goOn();

  const bySupplier = new Map<number, PricedSku[]>();
  for (const sku of skus) {
    // Lines without a supplier aren't bought.
    if (sku.suppId) bySupplier.set(sku.suppId, [...(bySupplier.get(sku.suppId) ?? []), sku]);
  }
  // A shop for benchmarks has more goods than anybody could buy at once.
  const share = Math.min(0.6, 4000 / skus.length);
  for (const shop of shops) {
    for (const [suppId, offered] of bySupplier) {
      const wanted = offered.filter(() => random.chance(share));
      if (wanted.length) buy(shop, suppId, wanted, DAYS, random.chance(0.7));
    }
    for (const customer of customers.filter(() => random.chance(0.08))) {
      recharge(shop, customer, DAYS - 1);
      // 300 is the least that recharge draws, so the count can't exceed what was paid in. It is
      // set and not added, even if the customer pays in at both shops.
      stored.set(customer.id, 300);
    }
  }
  const perDay = sales === undefined ? SALES_A_DAY : sales / (DAYS * shops.length);
  let due = 0;
  for (let daysAgo = DAYS - 2; daysAgo >= 0; daysAgo -= 1) {
    for (const shop of shops) {
      // Fractions are carried over to the next shop and day. The days sold are 41, not 42, and the
      // factor 42 / 41 makes up for it: 30 sales in one shop give about 0.73 a day and 30 in all.
      // Without a number a day brings 16 to 24.
      due += perDay * (sales === undefined ? 0.8 + random.next() * 0.4 : DAYS / (DAYS - 1));
      for (; due >= 1; due -= 1) {
        const hour = random.int(10, 21);
        sell(shop, daysAgo, hour);
      }
      if (daysAgo % 7 === 0) spend(shop, daysAgo, '包装物料', random.int(30, 90));
    }
  }
  for (const shop of shops) {
    spend(shop, 20, '水电费', 640);
    suspend(shop);
    order(shop, 5);
  }
  // The first shop gets a second suspended bill.
  suspend(shops[0]);
  if (shops.length > 1) {
    move(shops[0], shops[1], true);
    // This transfer isn't received, so it stays on its way.
    move(shops[1], shops[0], false);
  }
  check(shops[0]);
  // Left out for benchmarks and for the second unit, which both come with a number of sales.
  if (sales === undefined) {
    correct(shops[0]);
    checkMore(shops[0]);
    putAwaySeason(shops[0]);
    if (shops.length > 1) {
      send(shops[0], 'vx-inv-move-out-bill-cancel', { id: move(shops[0], shops[1], false) });
      // Read from the ledger after the earlier moves. Lines already below zero in the second shop
      // are left out, because the receipt there is cancelled again.
      const there = skus.filter(
        ({ tenantSpuId, colorId, sizeId }) =>
          total('stock', shops[1].id, tenantSpuId, colorId, sizeId) >= 0,
      );
      send(shops[1], 'vx-inv-move-in-bill-cancel', { id: move(shops[0], shops[1], true, there) });
      rareBills(shops[0]);
      const own = accounts.get(shops[0].id) as Rec<'account'>[];
      // Gets the same send and head, so its bills share the keys, the sessions and the random
      // sequence.
      seedCashBook(shops[0], { owner, send, head, accounts: own });
      deliverOrders(shops[0]);
      orderGoods(shops[0]);
      sellTogether(shops[0]);
      for (const shop of shops) sellLastYear(shop);
      const tools = { owner, send, head, line, payway, customers, skus };
      seedOrders(shops[0], tools as Parameters<typeof seedOrders>[1]);
      seedRequisitions(shops, { send, skus });
    }
  }
  // Sessions were opened for the seeding alone and mustn't outlive it.
  for (const id of sessions.values()) endSession(id);
}
