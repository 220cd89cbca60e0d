/*
 * Takes honest bills as a till sends them, writes other values into them one place at a time and
 * checks that the shop is no poorer when such a form is accepted. The setup opens a test shop,
 * limits the clerk's role and collects goods, prices, a pass and a rank, which the functions in
 * `saves` use to build a form and the bills that must exist before it. A generator then yields the
 * bent copies, those that read alike are tried once, and the others are sent while the shop's
 * wealth is measured. The measure before is taken once per test, so an attempt has to leave
 * nothing behind for the next one.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { BillRecordType } from '../../src/bill/BillRecordType';
import type { SaleForm } from '../../src/bill/saleForm';
import { RoleParamKeys } from '../../src/core/parameters/RoleParamKeys';
import { Features } from '../../src/core/rights/Features';
import { Generals } from '../../src/core/rights/Generals';
import type { BillKind } from '../core/billKinds';
import { saveParam } from '../core/params';
import type { Form, Session } from '../core/people/session';
import { sum } from '../core/records/amounts';
import { rows, value } from '../core/records/db';
import { dateText, get, insert, records, update } from '../core/records/record';
import { attempt, sessionOf } from '../everyForm';
import { closeTestShop, logIn, openTestShop } from '../testShop';
import { readBill } from './readBill';

const SALE = 'vx-rofa-saveBill';
const ORDER = 'vx-rofa-saveSaleOrder';
const RECHARGE = 'vx-mdm-payForRechargeMoney';
const PURCHASE = 'vx-rofa-savePurchaseBill';
const PASS = 'vx-rofa-timesCardRecharge-saveBill';
const RANK = 'vx-rofa-svipBill-saveBill';
/**
 * Needed by `readingOf`, which must tell `readBill` the kind of a form. A method that is added to
 * `saves` needs its kind here as well.
 */
const KIND_OF: Record<string, BillKind> = {
  [SALE]: 'sale',
  [ORDER]: 'order',
  [RECHARGE]: 'recharge',
  [PURCHASE]: 'purchase',
  [PASS]: 'timesCard',
  [RANK]: 'svipBill',
};
const { sale, saleOrder, customer, purchase, timesCard } = Features;

let boss: ReturnType<typeof logIn>;
let clerk: ReturnType<typeof logIn>;
/** He does all that a till does, but gives nothing away: no discount, no gift, no change. */
let till: Session;
let cash: number;
/**
 * One entry per style that can be sold. The forms below pick them by index up to 9, so the shop
 * must have at least ten.
 */
let goods: Form[];

const prices = new Map<number, number>();
/** What a visit costs by the pass. */
const USE_PRICE = 10;
let pass: Form;
let rank: Form;

/** What the shop has: goods at their price and money, less what others have there. */
function wealth() {
  // Pieces are summed by style, since `prices` is keyed by style and has one price for each.
  const stock = rows<{ id: number; num: number }>(
    "SELECT b id, sum(num) num FROM total WHERE what = 'stock' GROUP BY b",
  );
  // Accounts count for the shop, and what customers or suppliers have there counts against it. A
  // recharge of 500 adds 500 to both sides and so leaves the sum as it was.
  const money = value(
    `SELECT sum(CASE what WHEN 'account' THEN num ELSE -num END) FROM total
     WHERE what IN ('account', 'balance', 'stored', 'gift')`,
  );
  // Visits that are still owed count against the shop. A pass of 5 visits sold for 50 brings 50
  // into the account and takes off 5 × 10, which makes 0. On an empty table the sum is null, hence
  // the 0.
  const uses = value("SELECT sum(num) FROM total WHERE what = 'uses'") ?? 0;
  return sum([
    money ?? 0,
    -USE_PRICE * uses,
    ...stock.map(({ id, num }) => num * (prices.get(id) ?? 0)),
  ]);
}

beforeAll(() => {
  openTestShop();
  boss = logIn();
  clerk = logIn('13800000003');
  till = sessionOf('13800000003');
  const owner = sessionOf('13800000001');
  // Wealth values a style at its single `stdprice1`, so both settings go to 0 before the prices
  // are read below.
  for (const { id } of records('dres_style', {}, owner)) {
    update('dres_style', id, { priceBySku: 0, special: 0 }, owner);
  }
  // Gift money counts against the shop in `wealth`, so a rule that adds some to a recharge would
  // make even the honest form lose.
  for (const kind of ['scoreRule', 'rechargeRule'] as const) {
    for (const { id } of records(kind, {}, owner)) update(kind, id, { flag: 0 }, owner);
  }
  // The number is a usable id as long as the clerk has a single role.
  const role = Number(get('hr_staff', till.userId, owner).roleIds);
  const ofSales = [sale.add, sale.update, sale.refund, saleOrder.edit, saleOrder.delivery];
  const ofMoney = [customer.query, customer.receiveMoney, customer.charge, customer.chargeEdit];
  const others = [purchase.add, purchase.update, timesCard.timesCard, customer.chargeAdd];
  const funcs = [...ofSales, ...ofMoney, ...others].map((id) => ({ id }));
  const cols = [{ colAlias: Generals.purprice, mode: 1 }];
  update('role', role, { funcs, cols }, owner);
  saveParam('role', role, RoleParamKeys.SALES_MIN_DISCOUNT, '1', owner);
  cash = records('account', { shopId: 11, name: '现金' }, owner)[0].id;
  const skus = records('dres_style_detail', {}, owner) as Form[];
  // The map keeps one sku per style, the last that was read. The price is noted before services
  // and inactive styles are dropped, so stock of a style that isn't in `goods` still has its value
  // in `wealth`.
  goods = [...new Map(skus.map((sku) => [sku.tenantSpuId, sku])).values()].flatMap((sku) => {
    const { stdprice1: price, servFlag, flag } = get('dres_style', sku.tenantSpuId, owner);
    prices.set(sku.tenantSpuId, price);
    const { tenantSpuId, colorId, sizeId } = sku;
    return servFlag || flag !== 1 ? [] : [{ tenantSpuId, colorId, sizeId, price }];
  });
  const [{ id, name }] = records('dres_style', { servFlag: 1 }, owner);
  // The price must stay 5 times `USE_PRICE`, or the honest sale of a pass would already change the
  // wealth.
  const visits = { title: '洗衣卡', price: 5 * USE_PRICE, times: 5, flag: 1 };
  pass = insert('offeredCard', { ...visits, servGoods: { id, name } }, owner);
  // The rank costs 88 and gives 88 of gift money, so selling it gains and loses nothing.
  const promised = { name: '金卡', price: 88, effectiveMonths: 1, benefits: { giftMoney: 88 } };
  rank = insert('svip', { ...promised, flag: 1 }, owner);
});
afterAll(closeTestShop);

/**
 * The money is worked out from the list price before `more` is spread over it; another price in
 * `more` needs its own money. A negative number gives a line that comes back, with negative money.
 */
const piece = (index: number, num: number, more: Form = {}) => {
  const { price, ...sku } = goods[index];
  return { ...sku, num, price, realPrice: price, money: num * price, ...more };
};

let visitors = 0;
function newCustomer() {
  visitors += 1;
  return boss.ask('vx-mdm-saveCustomer', { userName: `客户${visitors}` }).val as number;
}

/** A bill of these goods for a customer, with so much of it paid in cash. */
function bill(compId: number, details: Form[], main: Form = {}, paid?: number): Form {
  // A total in `main` goes before the sum of the lines. Without `paid` the whole total is paid in
  // cash, while a `paid` of 0 is kept by `??` and leaves the bill without a payment.
  const totalMoney = main.totalMoney ?? details.reduce((sum, { money }) => sum + money, 0);
  const money = paid ?? totalMoney;
  return {
    isPend: 0,
    main: {
      hashKey: randomUUID(),
      shopId: 11,
      compId,
      ownerId: till.userId,
      proDate: dateText(),
      srcType: BillRecordType.NormalBill,
      totalNum: details.reduce((sum, { num }) => sum + num, 0),
      totalMoney,
      favorMoney: 0,
      otherCost: 0,
      usedScore: 0,
      ...main,
    },
    details,
    payways: money ? [{ typeId: 1, accountId: cash, money, payFlag: 1, tallyType: 1 }] : [],
    fin: { balance: 0 },
  };
}

const linesOf = (id: number): Form[] => boss.ask('vx-rofa-getBillFull', { id }).details;

/** Saves as a till sends them, each in a shop in which it works. */
const saves: Record<string, () => [method: string, form: Form]> = {
  'a sale': () => [SALE, bill(newCustomer(), [piece(0, 2)])],
  'a sale to somebody unknown': () => [SALE, bill(0, [piece(0, 1)])],
  'a sale on credit, with an earlier debt': () => {
    // The first bill leaves the price of style 2 as a debt. The second asks for both prices but is
    // paid with just that debt, so the price of style 0 remains owed and stands in `fin` as a
    // negative balance.
    const own = newCustomer();
    const { val } = clerk.ask(SALE, bill(own, [piece(2, 1)], {}, 0));
    const debt = goods[2].price;
    const totalMoney = goods[0].price + debt;
    const form = bill(own, [piece(0, 1)], { totalMoney }, debt);
    return [SALE, { ...form, fin: { balance: -goods[0].price, verifyBillIds: String(val) } }];
  },
  'an exchange': () => {
    // The line that comes back names the line of the first sale by `relBillDetId`. The total is
    // the price of style 4 less that of style 3, and a negative total would be paid out in cash.
    const own = newCustomer();
    const [{ id }] = linesOf(clerk.ask(SALE, bill(own, [piece(3, 2)])).val);
    return [SALE, bill(own, [piece(3, -1, { relBillDetId: id }), piece(4, 1)])];
  },
  'a return with its receipt': () => {
    const own = newCustomer();
    const { val: relBillId } = clerk.ask(SALE, bill(own, [piece(5, 2)]));
    const [{ id: relBillDetId }] = linesOf(relBillId);
    const main = { srcType: BillRecordType.SaleReturnBill, relBillId };
    return [SALE, bill(own, [piece(5, -1, { relBillDetId })], main)];
  },
  'a correction right after the sale': () => {
    // It keeps the key, id and version of the saved bill and the id of its line, so the second
    // form changes the first sale from one piece to two instead of adding another.
    const form = bill(newCustomer(), [piece(6, 1)]);
    const { val: id, ver } = clerk.ask(SALE, form);
    const details = [piece(6, 2, { id: linesOf(id)[0].id })];
    return [SALE, bill(form.main.compId, details, { hashKey: form.main.hashKey, id, ver })];
  },
  'an order with a deposit': () => [ORDER, bill(newCustomer(), [piece(7, 3)], {}, 50)],
  'the delivery of a paid order': () => {
    // The order was paid in full, so its delivery carries a payment of 0 and refers to both the
    // order and its line.
    const own = newCustomer();
    const { val: relBillId } = clerk.ask(ORDER, bill(own, [piece(8, 2)]));
    const [{ id: relBillDetId }] = boss.ask('vx-rofa-loadOrderDetails', { id: relBillId }).details;
    const main = { srcType: BillRecordType.OrderBill, relBillId };
    return [SALE, bill(own, [piece(8, 2, { relBillDetId })], main, 0)];
  },
  'a recharge': () => {
    const main = { rechargeMoney: 500, totalMoney: 500, giftsMoney: 0, giftsScore: 0 };
    return [RECHARGE, bill(newCustomer(), [], main)];
  },
  'a debt that is paid': () => {
    // The bill sells nothing and has a total of 0, so the amount has to be given as `paid`; it
    // equals the debt of the sale before.
    const own = newCustomer();
    clerk.ask(SALE, bill(own, [piece(9, 1)], {}, 0));
    const main = { srcType: BillRecordType.CollectionBill, totalMoney: 0 };
    return [SALE, bill(own, [], main, goods[9].price)];
  },
  'a sale from the customer’s own money': () => {
    // The recharge of 2000 has to cover the price of style 0. Type 16 pays from it, and no account
    // is named because no cash comes in.
    const own = newCustomer();
    clerk.ask(RECHARGE, bill(own, [], { rechargeMoney: 2000, totalMoney: 2000 }));
    const form = bill(own, [piece(0, 1)]);
    const [way] = form.payways;
    return [SALE, { ...form, payways: [{ ...way, typeId: 16, accountId: undefined }] }];
  },
  'a purchase': () => {
    const { val: supplier } = boss.ask('vx-mdm-saveSupplier', { org: { name: '新批发商' } });
    // Who buys says what goods cost: any others are worth more.
    const cheapest = Math.min(...goods.map(({ price }) => price));
    const index = goods.findIndex(({ price }) => price === cheapest);
    return [PURCHASE, bill(supplier, [piece(index, 3)])];
  },
  'a visit pass': () => {
    const { id: timesCardId, price } = pass;
    return [PASS, bill(newCustomer(), [{ timesCardId, num: 1, price, money: price }])];
  },
  'a paid rank': () => {
    const { id: svipId, price } = rank;
    return [RANK, bill(newCustomer(), [], { svipId, price, totalMoney: price })];
  },
};

/** The form with each of its numbers as a text. */
function inTexts(form: unknown): unknown {
  // The blanks around the digits are on purpose: the server must read ` 5 ` as it reads 5, which
  // the test checks with the honest form.
  if (typeof form === 'number') return ` ${form} `;
  if (typeof form !== 'object' || form === null) return form;
  if (Array.isArray(form)) return form.map(inTexts);
  return Object.fromEntries(Object.entries(form).map(([name, own]) => [name, inTexts(own)]));
}

/** What everybody behind the reader sees of a form: two that read alike are one. */
function readingOf(method: string, form: Form) {
  try {
    return JSON.stringify(readBill(KIND_OF[method], form as SaleForm, till));
  } catch {
    // What can't be read has no reading to compare, so the form stands for itself and is still
    // sent.
    return JSON.stringify(form);
  }
}

/** Others of the same sort: somebody else's lines and bills, another account, style or customer. */
function othersThan(id: number) {
  // An id may belong to a record or to a line, so both tables are asked. That gives up to two of
  // the newest records of the same kind and unit, and up to three of the newest lines.
  const kindred = rows<{ id: number }>(
    `SELECT id FROM (
       SELECT other.id FROM rec own JOIN rec other ON other.kind = own.kind AND other.unitId = own.unitId
       WHERE own.id = ?1 AND other.id <> ?1 ORDER BY other.id DESC LIMIT 2)
     UNION SELECT id FROM (
       SELECT other.id FROM line own JOIN line other ON other.id <> own.id
       WHERE own.id = ?1 ORDER BY other.id DESC LIMIT 3)`,
    id,
  );
  return kindred.map((one) => one.id);
}

/**
 * Fields that take one of a few values get these instead of arithmetic. The value that the form
 * already has may be among them; `readingOf` then finds nothing new and it is skipped.
 */
const CHOICES: Record<string, number[]> = {
  srcType: [...new Set(Object.values(BillRecordType))],
  typeId: [1, 2, 16, 16384, 33554432],
  payFlag: [-1, 0, 1, 2],
  tallyType: [1, 2],
  isPend: [0, 1],
};

/** What somebody could write in place of a value. */
function bentValues(name: string, given: unknown): unknown[] {
  if (Array.isArray(given)) return given.length ? [[...given, ...given], []] : [];
  if (name in CHOICES) return CHOICES[name];
  // An id of 7 becomes `7,7`, which names it twice, and `0x7`, which `Number` also reads as 7,
  // besides the ids of others. An id of 0 goes on to the numbers below.
  if (/ids?$/i.test(name) && given) {
    return [`${given},${given}`, `0x${Number(given).toString(16)}`, ...othersThan(Number(given))];
  }
  if (typeof given !== 'number') return [];
  // For 100 these are -100, 200, 0.004, 100.99, 99.01 and 600: another sign, less than half a
  // cent, fractions just beside the amount, and much more.
  return [-given, 2 * given, 0.004, given + 0.99, given - 0.99, given + 500];
}

/** The form with another value at each place in turn. */
function* bent(form: unknown, path = ''): Generator<[string, unknown]> {
  if (typeof form !== 'object' || form === null) return;
  for (const [name, given] of Object.entries(form)) {
    const place = `${path}${name}`;
    // Makes a copy, so the honest form stays whole for the next value. `Object.entries` names the
    // places of an array by text, hence the comparison with `String(at)`.
    const withOther = (other: unknown) =>
      Array.isArray(form)
        ? form.map((one, at) => (String(at) === name ? other : one))
        : { ...form, [name]: other };
    for (const other of bentValues(name, given)) {
      yield [`${place} = ${JSON.stringify(other)}`, withOther(other)];
    }
    // The inner call yields a changed part, and each level puts it back into its own copy. So
    // `details.0.num` comes out as a whole form with one number changed.
    for (const [what, inner] of bent(given, `${place}.`)) yield [what, withOther(inner)];
  }
}

test.each(Object.keys(saves))(
  'whatever somebody writes into %s, the shop loses nothing',
  (name) => {
    const [method, form] = saves[name]();
    // Measured after the form was made, since the sales and recharges that prepare it are saved
    // for good and belong to the starting point.
    const before = wealth();
    const gainOf = (given: Form) => {
      let gain = 0;
      // The wealth is taken inside the callback, where the save is in effect. For a refused form
      // the gain counts as 0.
      const { code, msg } = attempt(till, method, given, () => {
        gain = sum([wealth(), -before]);
      });
      return { msg, gain: code === 0 ? gain : 0, code };
    };
    // The honest form must be accepted and change nothing. Otherwise a refusal further down would
    // say nothing about the value that was bent.
    expect(gainOf(form)).toEqual({ msg: '', gain: 0, code: 0 });
    expect(gainOf(inTexts(form) as Form)).toEqual({ msg: '', gain: 0, code: 0 });
    const known = new Set([readingOf(method, form)]);
    const wrong = [...bent(form)].flatMap(([what, given]) => {
      // Forms that the server reads alike have the same effect, so one of them is enough; the
      // honest reading is known from the start.
      const reading = readingOf(method, given as Form);
      if (known.has(reading)) return [];
      known.add(reading);
      const { code, msg, gain } = gainOf(given as Form);
      // A gain for the shop is allowed. A loss is listed, and so is the code -500 without one;
      // each entry names the place, the value and the message.
      return gain < 0 || code === -500 ? `${what}: ${gain} ${msg}` : [];
    });
    expect(wrong).toEqual([]);
  },
);
