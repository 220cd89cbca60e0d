/*
 * Sends the requests a till would send and checks which payments the server takes, how it refuses
 * the others and what reaches the cash account. One test shop serves the whole run, so the tests
 * share its records, the logged-in `boss`, the ids found in `beforeAll` and the counter `key`. The
 * first tests build their requests with `kinds`; later ones put them together from `piece` and
 * `cashOf`, often through `drawerAfter`, which measures one request by the ledger total before and
 * after it. A test that changes an account or a setting sets it again at its end, because the next
 * one meets the same shop.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { AccountsTypes } from '../../src/bill/AccountsTypes';
import { ParameterOwner } from '../../src/core/parameters/parameters';
import type { Form } from '../core/people/session';
import { total } from '../core/records/ledger';
import { dateText, roundMoney, update } from '../core/records/record';
import { closeTestShop, logIn, openTestShop } from '../testShop';

const DAY_MS = 24 * 60 * 60 * 1000;
/**
 * `checkDay` accepts days up to tomorrow, so `inDays(1)` is the last that passes and `inDays(2)`
 * is already refused.
 */
const inDays = (days: number) => dateText(new Date(Date.now() + days * DAY_MS));

let boss: ReturnType<typeof logIn>;
let sku: Form;
let compId: number;
let cash: number;
let wechat: number;
/**
 * Raised before a form takes its `hashKey` from it, so that no new bill passes for a repeat of an
 * earlier one.
 */
let key = 0;

beforeAll(() => {
  openTestShop();
  boss = logIn();
  [sku] = boss.ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 1 }).rows;
  compId = boss.ask('vx-mdm-saveCustomer', { userName: '付款客户' }).val;
  const accounts = boss.ask('vx-fin-acct-list-by-tenantReal', { shopId: 11 }).rows as Form[];
  cash = accounts.find(({ name }) => name === '现金')?.id;
  wechat = accounts.find(({ chanId }) => chanId === AccountsTypes.WECHAT)?.id;
});
afterAll(closeTestShop);

/**
 * Each entry turns the same head and payment into a request of its kind, and the pair is spread
 * into `boss.post` or `boss.ask`. One table row can so try a rule on all of them.
 */
const kinds: Record<string, (main: Form, way: Form) => [method: string, form: Form]> = {
  sale: (main, way) => {
    const { money } = way;
    const { tenantSpuId, colorId, sizeId } = sku;
    // The size goes to the price and the sign to the count: -10 becomes -1 piece at 10, so count
    // times price still gives the line's money.
    const price = Math.abs(money);
    const num = Math.sign(money);
    const line = { tenantSpuId, colorId, sizeId, num, price, realPrice: price, money };
    return ['vx-rofa-saveBill', { main, details: [line], payways: [way], fin: {} }];
  },
  recharge: (main, way) => [
    'vx-mdm-payForRechargeMoney',
    { main: { ...main, rechargeMoney: way.money }, payways: [way] },
  ],
  // The account and the amount stand in the form itself here, not in a list of payways. The
  // supplier's id follows `...main` because it has to replace the customer in `compId`.
  payment: (main, way) => {
    const [{ id }] = boss.ask('vx-mdm-fetchSupplierList', {}).rows;
    const { money: payMoney, accountId } = way;
    return ['vx-mdm-payForGiveMoney', { ...main, compId: id, accountId, payMoney }];
  },
};

// A row overrides the head or the payment, and an empty refusal means that the bill is saved.
// February 31 fails whether the parser gives up on it or rolls it over to March, since the parsed
// day must begin with the text that was sent. 10.004 fails because it is 0.004 away from its value
// at two decimals.
test.each<[string, Form, Form, string]>([
  ['no day', { proDate: 'abc' }, {}, '日期不正确'],
  ['a day that no month has', { proDate: '2026-02-31' }, {}, '日期不正确'],
  ['a day ahead', { proDate: inDays(2) }, {}, '不能晚于今天'],
  ['tomorrow, where it is tomorrow', { proDate: inDays(1) }, {}, ''],
  ['a part of a cent', {}, { money: 10.004 }, '最多2位小数'],
  ['no account', {}, { accountId: undefined }, '请选择资金账户'],
])(
  'every bill that is paid asks for a day, an amount and an account: %s',
  (_, main, way, refusal) => {
    const refusals = Object.values(kinds).map((formOf) => {
      key += 1;
      const head = {
        hashKey: `paid ${key}`,
        shopId: 11,
        compId,
        proDate: dateText(),
        totalMoney: 10,
      };
      // `...way` comes last, so a row's `accountId: undefined` really takes the cash account away.
      const payway = { typeId: 1, accountId: cash, money: 10, payFlag: 1, tallyType: 1, ...way };
      const { code, msg } = boss.post(...formOf({ ...head, ...main }, payway));
      return code === 0 ? '' : msg;
    });
    const expected = refusal ? expect.stringContaining(refusal) : '';
    expect(refusals).toEqual(refusals.map(() => expected));
  },
);

test('what a bill was saved with before stays as it is', () => {
  key += 1;
  const main = { hashKey: `paid ${key}`, shopId: 11, compId, totalMoney: 10 };
  const way = { typeId: 1, accountId: cash, money: 10, payFlag: 1, tallyType: 1 };
  const { val: id } = boss.ask(...kinds.sale(main, way));
  const own = { unitId: 1, userId: 101, shopId: 11, id: '', isBoss: true, origin: '' };
  // Written straight to the record, since `checkDay` refuses such a day in a request. The edit
  // below sends it back with payways that `checkPayments` finds among the saved ones and therefore
  // doesn't check again.
  update('sale', id, { proDate: '2099-01-01' }, own);
  const { details, payways, ...full } = boss.ask('vx-rofa-getBillFull', { id });
  const edited = { ...full.main, hashKey: 'again', rem: '改备注' };
  boss.ask('vx-rofa-saveBill', { main: edited, details, payways, fin: {} });
});

test('a stopped account takes nothing new; what it got before stays, or goes back', () => {
  // Uses the `bank` that is set further down in this test, not the function of that name, so it
  // can't be called before that line has run.
  const saleOf = (money: number, more: Form = {}) => {
    key += 1;
    const main = { hashKey: `paid ${key}`, shopId: 11, compId, totalMoney: money, ...more };
    return kinds.sale(main, { typeId: 1, accountId: bank, money, payFlag: 1, tallyType: 1 });
  };
  const accounts = boss.ask('vx-fin-acct-list-by-tenantReal', { shopId: 11 }).rows as Form[];
  const bank: number = accounts.find(({ acctType }) => acctType === 13)?.id;
  const { val: id, ver } = boss.ask(...saleOf(10));
  boss.ask('vx-fin-acct-disable', { id: bank });
  expect(boss.post(...saleOf(10)).msg).toContain('已停用');
  // The saved bill already used this account, so `wasUsed` lets 12 through although the account is
  // stopped. The -10 after it passes even on a new bill, because money that goes back skips the
  // look at the account.
  expect(boss.post(...saleOf(12, { id, ver })).msg).toBe('');
  expect(boss.post(...saleOf(-10)).msg).toBe('');
  boss.ask('vx-fin-acct-enable', { id: bank });
});

test('goods leave a shop on a day that there is', () => {
  const { tenantSpuId, colorId, sizeId } = sku;
  const billDetails = [{ tenantSpuId, colorId, sizeId, commitNum: 1 }];
  const send = (bizDate: string) =>
    boss.post('vx-rofa-saveTransfersBill', {
      hashKey: `moved ${bizDate}`,
      otherShopId: 12,
      bizDate,
      billDetails,
    }).msg;
  expect(['abc', inDays(2), dateText()].map(send)).toEqual([
    '单据日期不正确',
    '单据日期不能晚于今天',
    '',
  ]);
});

const piece = (num: number, price: number) => {
  const { tenantSpuId, colorId, sizeId } = sku;
  return { tenantSpuId, colorId, sizeId, num, price, realPrice: price, money: num * price };
};
const cashOf = (money: number, more: Form = {}) => {
  return { typeId: 1, accountId: cash, money, payFlag: 1, tallyType: 1, ...more };
};

/** Sends a bill, and gives the refusal or what the drawer has of it. */
function drawerAfter(method: string, main: Form, details: Form[], payways: Form[]) {
  key += 1;
  // Earlier tests leave their money in the drawer, so only the difference tells what this bill
  // did.
  const before = total('account', cash);
  const head = { hashKey: `drawer ${key}`, shopId: 11, compId, proDate: dateText(), ...main };
  const { code, msg } = boss.post(method, { main: head, details, payways, fin: {} });
  return code === 0 ? roundMoney(total('account', cash) - before) : msg;
}

const WRONG_WAY = '支付方式有误';
const SALE = 'vx-rofa-saveBill';
const ORDER = 'vx-rofa-saveSaleOrder';
const RECHARGE = 'vx-mdm-payForRechargeMoney';
const at100 = { totalMoney: 100 };
const gone = { compId: 0, totalMoney: -100 };
const bank = (money: number) => cashOf(money, { accountId: wechat, typeId: 256 });
const purse = (money: number) => ({ typeId: 16, money, payFlag: 1, tallyType: 1 });

// The parts are functions because the table is built before `beforeAll` has set `sku`, `cash` and
// `wechat`. In "more by one way", -4900 and 5000 add up to the 100 due, yet one way would pay out
// what the other takes in, so the bill is refused. In "two ways" the drawer gets 60 of the 100, as
// the other 40 go to another account.
test.each<[string, string, Form, () => [Form[], Form[]], number | string]>([
  ['a sale', SALE, at100, () => [[piece(1, 100)], [cashOf(100)]], 100],
  [
    'cash "still to come"',
    SALE,
    at100,
    () => [[piece(1, 100)], [cashOf(100, { payFlag: 0 })]],
    100,
  ],
  ['cash "given back"', SALE, at100, () => [[piece(1, 100)], [cashOf(100, { payFlag: 2 })]], 100],
  [
    'cash "by a phone"',
    SALE,
    at100,
    () => [[piece(1, 100)], [cashOf(100, { payFlag: 0, tallyType: 2 })]],
    100,
  ],
  ['two ways', SALE, at100, () => [[piece(1, 100)], [cashOf(60), bank(40)]], 60],
  ['more by one way', SALE, at100, () => [[piece(1, 100)], [cashOf(-4900), bank(5000)]], WRONG_WAY],
  ['a return', SALE, gone, () => [[piece(-1, 100)], [cashOf(-100)]], -100],
  ['a return for more', SALE, gone, () => [[piece(-1, 100)], [cashOf(-500)]], '没有选择客户'],
  ['a return, too', SALE, gone, () => [[piece(-1, 100)], [cashOf(-600), bank(500)]], WRONG_WAY],
  ['a deposit', ORDER, at100, () => [[piece(1, 100)], [cashOf(50)]], 50],
  ['a deposit below 0', ORDER, at100, () => [[piece(1, 100)], [cashOf(-500)]], WRONG_WAY],
  ['a recharge', RECHARGE, { rechargeMoney: 100 }, () => [[], [cashOf(100)]], 100],
  [
    'one of two ways',
    RECHARGE,
    { rechargeMoney: 100 },
    () => [[], [cashOf(-400), bank(500)]],
    WRONG_WAY,
  ],
  ['one from itself', RECHARGE, { rechargeMoney: 50 }, () => [[], [purse(50)]], WRONG_WAY],
])('the drawer has what was paid on %s', (_what, method, main, parts, expected) => {
  const result = drawerAfter(method, main, ...parts());
  expect(result).toEqual(
    typeof expected === 'string' ? expect.stringContaining(expected) : expected,
  );
});

test('what went out for goods that came back stays on their bill when it brings some instead', () => {
  const boughtFor = (paid: number, num: number, changed: Form = {}) => {
    key += 1;
    const { id: supplier } = boss.ask('vx-mdm-fetchSupplierList', {}).rows[0];
    const head = { hashKey: `turned ${key}`, shopId: 11, compId: supplier, totalMoney: num * 100 };
    const form = { details: [piece(num, 100)], payways: [cashOf(paid)], fin: {} };
    return boss.post('vx-rofa-savePurchaseBill', { main: { ...head, ...changed }, ...form });
  };
  const before = total('account', cash);
  const { val: id } = boughtFor(-100, -1).data;
  // The bill got 100 back for one returned piece and now brings three. With goods to pay for, -101
  // is below the saved -100 and is refused, while -100 is the saved payment itself and stays. The
  // refused try leaves the version at 1, so the next one sends it again.
  expect(boughtFor(-101, 3, { id, ver: 1 }).msg).toBe(WRONG_WAY);
  expect(boughtFor(-100, 3, { id, ver: 1 }).msg).toBe('');
  expect(roundMoney(total('account', cash) - before)).toBe(100);
});

test('a supplier is paid with the shop’s money, not with what customers have there', () => {
  const pay = (payCap: number) => {
    const [{ id }] = boss.ask('vx-mdm-fetchSupplierList', {}).rows;
    key += 1;
    const main = { hashKey: `supplier ${key}`, compId: id, accountId: cash };
    return boss.post('vx-mdm-payForGiveMoney', { ...main, payMoney: 10, payCap }).msg;
  };
  // 16 is the type that `purse` pays with, and only sales and orders may be paid that way.
  expect([pay(16), pay(1)]).toEqual([WRONG_WAY, '']);
});

test('where nobody may owe, a customer gets back what he has to his credit, and no more', () => {
  const allow = (val: string) =>
    boss.ask('vx-config-saveSystemParam', {
      ownerKind: ParameterOwner.unit,
      data: [{ ownerId: 1, code: 'sales_bill_allow_balance', val }],
    });
  const { val: own } = boss.ask('vx-mdm-saveCustomer', { userName: '新客户' });
  const collect = (money: number) =>
    drawerAfter(SALE, { srcType: 8, compId: own, totalMoney: 0 }, [], [cashOf(money)]);
  allow('0');
  // The order matters: the new customer has nothing, so -200 is refused; 150 becomes his credit;
  // -200 would still leave him at -50; -150 brings him to 0.
  expect([collect(-200), collect(150), collect(-200), collect(-150)]).toEqual([
    '不允许欠款，请收齐款项',
    150,
    '不允许欠款，请收齐款项',
    -150,
  ]);
  allow('1');
});

test('a line costs what its pieces do, to the cent or as the shop rounds lines', () => {
  const sell = (line: Form, count = 1) => {
    const details = Array.from({ length: count }, () => ({ ...piece(1, 9.6), ...line }));
    // The total is the sum of the lines and is paid in full, so the line's own amount is what can
    // be refused.
    const totalMoney = details.reduce((sum, { money }) => sum + money, 0);
    return drawerAfter(SALE, { compId: 0, totalMoney }, details, [cashOf(totalMoney)]);
  };
  const round = (val: string) =>
    boss.ask('vx-config-saveSystemParam', {
      ownerKind: ParameterOwner.shop,
      data: [{ ownerId: 11, code: 'sales_detail_roundoff_mode', val }],
    });
  const nothing = { num: 0, money: -0.99 };
  // Each line is less than 1 off, but 500 of them would take 495 from the bill, so a small
  // difference per line must not pass.
  expect(sell(nothing, 500)).toContain('金额与单价、数量不符');
  expect([sell({}), sell({ money: 9 })]).toEqual([9.6, expect.stringContaining('不符')]);
  // Metres of cloth: 4.995 is paid as 5.
  expect(sell({ num: 0.5, realPrice: 9.99, money: 5 })).toBe(5);
  round('3');
  // With lines rounded, 9 is accepted for a piece at 9.6, which was refused just before; 8.7 is
  // still too far off.
  expect([sell({ money: 9 }), sell({ money: 8.7 })]).toEqual([9, expect.stringContaining('不符')]);
  round('0');
});
