/*
 * Checks who may enter opening balances, scores and recharge gifts for customers and suppliers,
 * and who may correct them later. One test shop serves all tests, so records and role settings
 * outlast the test that made them. Requests go out either through the default login, which stands
 * for the owner, or through `clerk`, whose rights `position` rewrites before he acts. The recharge
 * tests build a customer and a gift rule with `shopWithRule` and pass the result to `recharge`.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { BillCustomPayModelType } from '../../../src/bill/BillCustomPayModelType';
import { Features } from '../../../src/core/rights/Features';
import { Generals } from '../../../src/core/rights/Generals';
import type { Form } from '../../core/people/session';
import { value } from '../../core/records/db';
import { dateText, get, insert, update } from '../../core/records/record';
import { closeTestShop, logIn, openTestShop } from '../../testShop';

/**
 * A session for the record functions called directly, which lets a test write roles and customers
 * without sending a request.
 */
const OWNER = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };
const { customer, provider } = Features;

/**
 * Filled in `beforeAll`, because logging in needs the shop to be open.
 */
let clerk: ReturnType<typeof logIn>;
beforeAll(() => {
  openTestShop();
  clerk = logIn('13800000003');
});
afterAll(closeTestShop);

/**
 * Overwrites the rights of every role the clerk holds; `roleIds` is a comma-separated text, so
 * "3,5" would change roles 3 and 5. The list replaces the former one, so a test has to name every
 * right it needs. The clerk logs in just once, so the tests count on a changed role taking effect
 * for a login that already exists.
 */
function position(funcs: string[], seesBalance: boolean) {
  const { roleIds } = get('hr_staff', clerk.record.userId, OWNER);
  const cols = [{ colAlias: Generals.providerBalance, mode: Number(seesBalance) }];
  for (const id of String(roleIds).split(',')) {
    update('role', Number(id), { funcs: funcs.map((code) => ({ id: code })), cols }, OWNER);
  }
}

const [CUSTOMER, SUPPLIER] = ['vx-mdm-saveCustomer', 'vx-mdm-saveSupplier'];

// A positive customer balance is refused even with the recharge rights, while a debt of -50 needs
// nothing extra. A score needs `adjustScore`. For a supplier it matters whether the clerk sees
// balances: 500 fails when he doesn't, but 0 passes.
test.each<[method: string, form: Form, rights: string[], seesBalance: boolean, isSaved: boolean]>([
  [CUSTOMER, { balance: 5000 }, [], true, false],
  [CUSTOMER, { balance: '5000' }, [customer.adjustScore], true, false],
  [CUSTOMER, { balance: 5000 }, [customer.charge, customer.chargeAdd], true, false],
  [CUSTOMER, { balance: -50, initScore: 0 }, [], true, true],
  [CUSTOMER, { initScore: 99_999 }, [customer.charge], true, false],
  [CUSTOMER, { initScore: 99_999 }, [customer.adjustScore], true, true],
  [SUPPLIER, { balance: 500 }, [], false, false],
  [SUPPLIER, { balance: 500 }, [], true, true],
  [SUPPLIER, { balance: 0 }, [], false, true],
])('%s with %o by who may also %j', (method, form, rights, seesBalance, isSaved) => {
  // Both rights to add are granted in each row, so a refusal can come only from the opening
  // amounts.
  position([customer.add, provider.add, ...rights], seesBalance);
  const name = `新来的${Math.random()}`;
  // The two methods nest the name differently, but the opening amounts sit at the top level of the
  // form for both.
  const fields = method === CUSTOMER ? { userCust: { userName: name } } : { org: { name } };
  const { code, msg } = clerk.post(method, { ...fields, ...form });
  expect(code === 0).toBe(isSaved);
  // The text has to speak of rights or of the boss; a refusal for some other reason would
  // otherwise pass for the expected one.
  if (!isSaved) expect(msg).toMatch(/权限|老板/);
});

test('an owner enters what a customer has from before', () => {
  const { val: traderId } = logIn().ask(CUSTOMER, { userName: '老顾客', balance: 900 });
  const form = { traderKind: 2, traderId };
  expect(logIn().ask('vx-acct-get-balanceAndScore', form).balance).toBe(900);
});

test('who entered an old debt can correct it at once, and not wipe it out later', () => {
  position([customer.add], true);
  // Each save below spreads this form, so all of them carry the same `hashKey` and differ only in
  // the fields named after it.
  const form = { hashKey: randomUUID(), userName: '老欠款', balance: -500 };
  const { val: id } = clerk.ask(CUSTOMER, form);
  const balance = () =>
    logIn().ask('vx-acct-get-balanceAndScore', { traderKind: 2, traderId: id }).balance;
  const { ver } = clerk.ask(CUSTOMER, { ...form, id, balance: -400 });
  expect(balance()).toBe(-400);
  // Only `Date` is faked, so real timers keep running; advancing by 11 minutes moves the date that
  // the server code reads.
  vi.useFakeTimers({ toFake: ['Date'] });
  vi.advanceTimersByTime(11 * 60_000);
  // Both late saves send the same `ver`: the refused one must leave the record untouched for the
  // second to go through. That one repeats the balance of -400 and changes only the remark.
  const late = clerk.post(CUSTOMER, { ...form, id, ver, balance: 0 });
  const other = clerk.post(CUSTOMER, { ...form, id, ver, balance: -400, rem: '老街坊' });
  // The real clock returns before the expectations, so a failing one can't leave later tests with
  // a shifted date.
  vi.useRealTimers();
  // Whoever reads "saved" would take the debt for gone.
  expect([late.msg, other.msg]).toEqual(['期初余额和积分已入账，不能修改', '']);
  expect(balance()).toBe(-400);
});

test.each([
  ['a customer', CUSTOMER, 2, 'vx-mdm-user-cust-list'],
  ['a supplier', SUPPLIER, 1, 'vx-mdm-fetchSupplierList'],
])('an owner corrects what %s owed from before at any time, and nobody else does', (...row) => {
  const [, method, traderKind, list] = row;
  const boss = logIn();
  const name = `旧账${traderKind}`;
  // Sends both `name` and `userName`, so that one form fits the customer method as well as the
  // supplier method.
  const { val: id } = boss.ask(method, { name, userName: name, balance: -150 });
  const found = () => boss.ask(list, { id }).rows[0];
  const balance = () =>
    boss.ask('vx-acct-get-balanceAndScore', { traderKind, traderId: id }).balance;
  // The balance was entered under the real clock; from here on it is 40 days old.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 40 * 24 * 60 * 60_000 });
  onTestFinished(() => void vi.useRealTimers());
  expect(found().openingMoney).toBe(-150);
  // A correction goes in as `openingMoney`, not as `balance`. With no other bills, both the
  // balance and the opening amount move from -150 to -180.
  boss.ask(method, { id, openingMoney: -180 });
  expect([balance(), found().openingMoney]).toEqual([-180, -180]);
  position([customer.add, provider.update], true);
  expect(clerk.post(method, { id, openingMoney: 0 }).msg).toContain('老板');
  // The clerk has the right to change the record, as the remark shows; only the opening amount is
  // closed to him.
  expect(clerk.post(method, { id, rem: '老街坊' }).msg).toBe('');
  expect(balance()).toBe(-180);
  // It keeps its day.
  const day = value<string>('SELECT proDate FROM flow WHERE bill = ?', id);
  // The clock is still 40 days ahead, so subtracting 40 days gives the day on which the balance
  // was first entered.
  expect(day).toBe(dateText(new Date(Date.now() - 40 * 24 * 60 * 60_000)));
});

test('prepaid money from before is no less than what the customer has spent of it', () => {
  const boss = logIn();
  const { val: compId } = boss.ask(CUSTOMER, { userName: '老储值', balance: 500 });
  const [{ tenantSpuId, colorId, sizeId }] = boss.ask('vx-syncdata', {
    table: 'dres_style_detail',
    pageSize: 1,
  }).rows;
  const typeId = BillCustomPayModelType.balancePay;
  // Pays the whole 300 out of the prepaid 500, which leaves 200.
  boss.ask('vx-rofa-saveBill', {
    main: { hashKey: randomUUID(), shopId: 11, compId, totalMoney: 300 },
    details: [{ tenantSpuId, colorId, sizeId, num: 1, price: 300, realPrice: 300, money: 300 }],
    payways: [{ typeId, money: 300, payFlag: 1, tallyType: 1 }],
    fin: {},
  });
  const correct = (openingMoney: number) => boss.post(CUSTOMER, { id: compId, openingMoney }).msg;
  const balance = () =>
    boss.ask('vx-acct-get-balanceAndScore', { traderKind: 2, traderId: compId }).balance;
  // The elements are evaluated from left to right, so each balance is read after its correction.
  // 299 is below the 300 spent and changes nothing; 350 leaves 350 - 300 = 50.
  expect([correct(299), balance()]).toEqual(['期初余额不能少于客户已用掉的钱', 200]);
  expect([correct(350), balance()]).toEqual(['', 50]);
});

/** Somebody new in a shop that adds 80 to 800. */
function shopWithRule() {
  const boss = logIn();
  const execVal = { execType: 32, execOther: [{ num: 800, value: 80 }] };
  boss.ask('vx-act-recharge-addAndStopOther', { shopId: 11, execVal });
  const accounts: Form[] = boss.ask('vx-fin-acct-list-by-tenantReal', { shopId: 11 }).rows;
  const accountId = accounts.find(({ name }) => name === '现金')?.id;
  // Each call inserts a new customer, so no gift from an earlier test counts towards this one.
  return { accountId, compId: insert('sc_user_cust', { userName: '充值' }, OWNER).id };
}

/**
 * With nothing paid the list of payments is empty, as for a mere gift. `gifts` is spread last into
 * `main`, so it can also carry the `id` and `ver` of a recharge to correct. A new `hashKey` each
 * time makes two equal calls two separate requests.
 */
const recharge = (
  { accountId, compId }: ReturnType<typeof shopWithRule>,
  { paid, gifts }: { paid: number; gifts: Form },
) =>
  clerk.post('vx-mdm-payForRechargeMoney', {
    isPend: 0,
    main: { hashKey: randomUUID(), shopId: 11, compId, rechargeMoney: paid, ...gifts },
    payways: paid ? [{ typeId: 1, accountId, money: paid, payFlag: 1, tallyType: 1 }] : [],
    fin: {},
  });

// The rule gives 80 for 800, so 80 passes and 81 doesn't. Paying 1 doesn't open the way to a gift
// of 500, whereas `adjustScore` allows it with no payment at all.
test.each<[form: Form, paid: number, rights: string[], isSaved: boolean]>([
  [{ giftsMoney: 500 }, 0, [], false],
  [{ giftsScore: 500 }, 0, [], false],
  [{ giftsMoney: 500 }, 0, [customer.adjustScore], true],
  [{ giftsMoney: 500 }, 1, [], false],
  [{ giftsMoney: 80 }, 800, [], true],
  [{ giftsMoney: 81 }, 800, [], false],
  [{}, 800, [], true],
])('a recharge with %o for %i by who may also %j', (gifts, paid, rights, isSaved) => {
  position([customer.chargeAdd, ...rights], true);
  const { code, msg } = recharge(shopWithRule(), { paid, gifts });
  expect(code === 0).toBe(isSaved);
  if (!isSaved) expect(msg).toContain('按充值规则');
});

test('a gift doesn’t stay when the money for it is taken back', () => {
  position([customer.chargeAdd, customer.chargeEdit, customer.chargeCancel], true);
  const shop = shopWithRule();
  const { val: id, ver } = recharge(shop, { paid: 800, gifts: { giftsMoney: 80 } }).data;
  const correct = (paid: number, giftsMoney: number) =>
    recharge(shop, { paid, gifts: { id, ver, giftsMoney } });
  // Lowering the payment from 800 to 1 while keeping the gift of 80 is refused; with the gift set
  // to 0 the same correction passes.
  expect(correct(1, 80).msg).toContain('按充值规则');
  expect(correct(1, 0).msg).toBe('');
});

test('who may not cancel recharges pays none of their money out, and leaves the gift', () => {
  position([customer.chargeAdd], true);
  const shop = shopWithRule();
  recharge(shop, { paid: 800, gifts: { giftsMoney: 80 } });
  // A payout is a recharge with a negative amount. Without `chargeCancel` it fails on rights; with
  // it, it fails until the gift of 80 is taken back in the same request.
  const payOut = () => recharge(shop, { paid: -800, gifts: {} });
  expect(payOut().msg).toContain('权限');
  position([customer.chargeAdd, customer.chargeCancel], true);
  expect(payOut().msg).toContain('赠送金还有80元没有收回');
  expect(recharge(shop, { paid: -800, gifts: { giftsMoney: -80 } }).msg).toBe('');
});
