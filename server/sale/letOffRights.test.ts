/*
 * Checks how much of a debt may be let off and how much cash may be paid out, depending on who
 * saves the bill. The owner sets up debts, credit and orders; then the clerk, who may refund, or
 * the trainee, who may not, tries a bill through `post`, and the test reads its message, where an
 * empty one means that it was saved. A refused bill leaves nothing behind, so many tests try the
 * amount that is just too high first and the highest allowed one right after it. Parameters and
 * roles outlive a test, whereas the customer is new for each.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { BillRecordType } from '../../src/bill/BillRecordType';
import { ParameterOwner } from '../../src/core/parameters/parameters';
import { FORBID_MODIFY_FAVOR_MONEY_PARAM_CODE as FORBIDDEN } from '../../src/core/parameters/RoleParamKeys';
import { Features } from '../../src/core/rights/Features';
import type { Form, Session } from '../core/people/session';
import { total } from '../core/records/ledger';
import { get, update } from '../core/records/record';
import { closeTestShop, logIn, openTestShop } from '../testShop';

const OWNER: Session = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };
const SAVE = 'vx-rofa-saveBill';

let boss: ReturnType<typeof logIn>;
/** He may wipe change off, and refund. */
let clerk: ReturnType<typeof logIn>;
let trainee: ReturnType<typeof logIn>;
let sku: Form;
/** Another one, which nobody has bought yet. */
let unsold: Form;
let accountId: number;
let compId: number;

beforeAll(() => {
  openTestShop();
  boss = logIn();
  clerk = logIn('13800000003');
  trainee = logIn('13800000005');
  const role = get('role', Number(clerk.record.roleIds), OWNER);
  // `update` gets the whole list, so the functions that the role has already are spread into it.
  // The trainee isn't given this one, on which the test of refunds without a named sale relies.
  update('role', role.id, { funcs: [...role.funcs, { id: Features.sale.refund }] }, OWNER);
  const skus = boss.ask('vx-syncdata', { table: 'dres_style_detail' }).rows as Form[];
  [sku] = skus;
  unsold = skus.find(({ tenantSpuId }) => tenantSpuId !== sku.tenantSpuId) as Form;
  // Both goods cost 100 at a discount of 1, just as the lines of `goods` say, so that what is let
  // off comes from `favorMoney` and not from the price.
  const prices = { stdprice1: 100, stdprice2: 100, priceBySku: 0, special: 0, discount: 1 };
  for (const { tenantSpuId } of [sku, unsold]) update('dres_style', tenantSpuId, prices, OWNER);
  const accounts = boss.ask('vx-fin-acct-list-by-tenantReal', { shopId: 11 }).rows as Form[];
  accountId = accounts.find(({ name }) => name === '现金')?.id;
});
beforeEach(() => {
  // High enough that the 500 in the first table is refused for want of a debt and not because of
  // the limit. Tests about the limit lower it themselves.
  limit('1000');
  compId = boss.ask('vx-mdm-saveCustomer', { userName: `客户${Math.random()}`, discount: 1 }).val;
});
afterAll(closeTestShop);

/**
 * A negative amount is cash that leaves the drawer. Zero gives no payment at all.
 */
const ways = (money: number) =>
  money ? [{ typeId: 1, accountId, money, payFlag: 1, tallyType: 1 }] : [];

/**
 * What is paid doesn't follow from the goods: goods(1, 0) leaves a debt of 100, goods(1, 150) a
 * credit of 50, and goods(-1, -100) takes a piece back for 100 in cash. The total is worked out
 * from `num` and `favorMoney` unless `main` brings its own; changes through `line` don't reach it.
 */
function goods(num: number, paid: number, main: Form = {}, line: Form = {}) {
  const { tenantSpuId, colorId, sizeId } = sku;
  const own = { tenantSpuId, colorId, sizeId, num, price: 100, realPrice: 100, money: num * 100 };
  const totalMoney = num * 100 - (main.favorMoney ?? 0);
  const head = { hashKey: randomUUID(), shopId: 11, compId, totalMoney, ...main };
  return { isPend: 0, main: head, details: [{ ...own, ...line }], payways: ways(paid), fin: {} };
}

/**
 * A bill without goods, which only moves the balance: `paid` and `favorMoney` both lessen the
 * debt, and a negative `paid` hands money to the customer.
 */
const collection = (paid: number, favorMoney: number, more: Form = {}) => ({
  isPend: 0,
  main: {
    hashKey: randomUUID(),
    shopId: 11,
    compId,
    srcType: BillRecordType.CollectionBill,
    totalMoney: 0,
    favorMoney,
    ...more,
  },
  details: [],
  payways: ways(paid),
  fin: {},
});

const set = (ownerKind: string, ownerId: number, code: string, val: unknown) =>
  boss.ask('vx-config-saveSystemParam', { ownerKind, data: [{ ownerId, code, val }] });
const limit = (val: string) => set('9', 11, 'favor_money_ceil', val);
/**
 * Goes by role, so it holds for whoever shares the clerk's. '1' forbids and '0' allows again.
 */
const forbid = (val: string) =>
  set(ParameterOwner.role, Number(clerk.record.roleIds), FORBIDDEN, val);

// What is paid on the same bill counts first: of 100 with 60 paid, 40 can be let off and 41 can't.
// With 130 paid no debt remains, so even 1 is too much.
test.each<[owed: number, paid: number, favorMoney: number, message: string]>([
  [0, 0, 500, '欠款'],
  [100, 0, 100, ''],
  [100, 0, 101, '欠款'],
  [100, 60, 40, ''],
  [100, 60, 41, '欠款'],
  [100, 130, 0, ''],
  [100, 130, 1, '欠款'],
])('of a debt of %i, with %i paid, a clerk lets %i off', (owed, paid, favorMoney, message) => {
  // Each piece costs 100, so the debts in the table have to be multiples of that.
  if (owed) boss.ask(SAVE, goods(owed / 100, 0));
  const { msg } = clerk.post(SAVE, collection(paid, favorMoney));
  expect(msg).toEqual(message ? expect.stringContaining(message) : '');
  // A debt is a negative balance: 130 paid on 100 leaves 30. It says `0 - owed` because `-owed`
  // would be -0 for no debt, which `toBe` tells apart from 0.
  expect(total('balance', compId)).toBe(message ? 0 - owed : paid + favorMoney - owed);
});

test('the deposit of an order lessens no debt that may be let off', () => {
  boss.ask(SAVE, goods(1, 0));
  // The order is worth 300 and has 100 paid on it. The debt of 100 from the sale before it remains
  // open in full, so 100 can be let off and 101 can't.
  boss.ask('vx-rofa-saveSaleOrder', goods(3, 100));
  expect(clerk.post(SAVE, collection(0, 101)).msg).toContain('欠款');
  expect(clerk.post(SAVE, collection(0, 100)).msg).toBe('');
});

test.each<[what: string, balance: number, paid: number, favorMoney: number, isRefused: boolean]>([
  ['nothing', 0, -500, 0, true],
  ['what is let off by the same bill', 0, -500, 500, true],
  ['a debt that grows and is let off', -100, -100, 100, true],
  ['more than he has', 200, -201, 0, true],
  ['what he has', 200, -200, 0, false],
])('a clerk pays a customer out of %s', (_what, balance, paid, favorMoney, isRefused) => {
  if (balance > 0) boss.ask(SAVE, collection(balance, 0));
  if (balance < 0) boss.ask(SAVE, goods(-balance / 100, 0));
  // Read once the balance has been set up, as that may have put cash in the drawer itself.
  const drawer = total('account', accountId);
  const { msg } = clerk.post(SAVE, collection(paid, favorMoney));
  expect(msg).toEqual(isRefused ? expect.any(String) : '');
  expect(total('account', accountId) - drawer).toBe(isRefused ? 0 : paid);
  expect(Boolean(msg)).toBe(isRefused);
});

test('goods that come back bring what they are worth, with what their customer has beside it', () => {
  const bring = (by: typeof boss, money: number) => by.post(SAVE, goods(-1, -money)).msg;
  // In the second round 150 was paid for goods worth 100, so returning them brings 150 and 151 is
  // refused. Each round ends with nothing owed on either side, which the next one starts from.
  for (const beside of [0, 50]) {
    boss.ask(SAVE, goods(1, 100 + beside));
    const most = 100 + beside;
    expect([most + 1, most].map((money) => bring(clerk, money))).toEqual([
      '退款金额超过可退金额',
      '',
    ]);
  }
  // What he had paid for goods that he keeps stays paid, unless somebody lends it to him who may.
  boss.ask(SAVE, goods(2, 200));
  // One piece of two comes back, worth 100, and 200 is asked for. The clerk has to try first, as
  // the owner's bill is saved.
  expect([clerk, boss].map((by) => bring(by, 200))).toEqual(['退款金额超过可退金额', '']);
});

test('a clerk pays out what is left of the deposit of an order that was ended', () => {
  // Of the 100 that the order is worth, 60 is paid; once it is ended, that 60 is the most that can
  // be paid out.
  const { val: id } = boss.ask('vx-rofa-saveSaleOrder', goods(1, 60));
  boss.ask('vx-rofa-orderDone', { id });
  const pay = (money: number) => clerk.post(SAVE, collection(money, 0)).msg;
  expect([pay(-61), pay(-60)]).toEqual(['退款金额超过可退金额', '']);
});

test('what goods brought as gift money isn’t paid out as well once it is spent', () => {
  boss.ask(SAVE, goods(1, 100));
  const gift = (money: number) => [{ typeId: 33554432, money, payFlag: 1, tallyType: 1 }];
  // The piece comes back for 100 of gift money, which the next bill spends on another piece.
  const { val: id, ver } = clerk.ask(SAVE, { ...goods(-1, 0), payways: gift(-100) });
  clerk.ask(SAVE, { ...goods(1, 0), payways: gift(100) });
  const [line] = clerk.ask('vx-rofa-getBillFull', { id }).details as Form[];
  // The same return again, now for 100 in cash. The ids of bill and line with `ver` make it a
  // change of the saved bill and not a second return.
  const { main, ...form } = goods(-1, -100, {}, { id: line.id });
  expect(clerk.post(SAVE, { ...form, main: { ...main, id, ver } }).msg).toContain('赠送金已使用');
  expect(total('gift', compId)).toBe(0);
});

test('goods that nobody had paid for bring no cash, nor does their debt stand in for it', () => {
  boss.ask(SAVE, goods(2, 100));
  const bring = (by: typeof boss, money: number) => by.post(SAVE, goods(-1, -money)).msg;
  // One of them was paid; for the other one nobody gets anything.
  expect([bring(clerk, 100), bring(clerk, 100), bring(clerk, 0)]).toEqual([
    '',
    '退款金额超过可退金额',
    '',
  ]);
  // The debt of 100 is gone although only 100 was ever paid: the second piece came back for
  // nothing and settled it.
  expect(total('balance', compId)).toBe(0);
});

test('who may not refund gets nobody cash for goods whose sale he doesn’t name', () => {
  // Goods that no earlier test has sold, so the only sale of them is the one below, whose 100 is
  // then paid by a separate bill.
  const { tenantSpuId, colorId, sizeId } = unsold;
  const own = { tenantSpuId, colorId, sizeId };
  boss.ask(SAVE, goods(1, 0, {}, own));
  boss.ask(SAVE, collection(100, 0));
  const bring = (by: typeof boss, main: Form) => by.post(SAVE, goods(-1, -100, main, own)).msg;
  const refused = expect.stringContaining('“退款”权限');
  // Refused both without a customer and with the very one who bought and paid for the goods.
  expect([{ compId: 0 }, {}].map((main) => bring(trainee, main))).toEqual([refused, refused]);
  // Nor does it become his credit. He can put the bill aside for a colleague, or exchange the goods.
  const credit = goods(-1, 0, {}, own);
  expect(trainee.post(SAVE, credit).msg).toEqual(refused);
  expect(trainee.post(SAVE, { ...credit, isPend: 1 }).msg).toBe('');
  // The total has to be given as 0, since `goods` would work out -100 from the returned piece and
  // knows nothing of the line added next.
  const exchange = goods(-1, 0, { totalMoney: 0 }, own);
  exchange.details.push({ ...exchange.details[0], ...own, num: 1, money: 100 });
  expect(trainee.post(SAVE, exchange).msg).toBe('');
  expect(bring(clerk, {})).toBe('');
});

test('a debt is let off up to the shop’s limit, and only by who may wipe change off by hand', () => {
  boss.ask(SAVE, goods(3, 0));
  set('9', 11, 'rofa_sales_auto_favor_config', JSON.stringify({ enable: 1, rule: 1 }));
  limit('5');
  const letOff = (by: typeof boss, favorMoney: number) =>
    by.post(SAVE, collection(0, favorMoney)).msg;
  // This leaves 295 of the debt, so what is refused further on isn't refused for want of one.
  expect([letOff(clerk, 5), letOff(clerk, 6)]).toEqual(['', expect.stringContaining('不能超过5')]);
  // Without one it is change of what is paid.
  limit('0');
  const pay = (paid: number, favorMoney: number) =>
    clerk.post(SAVE, collection(paid, favorMoney)).msg;
  const tooMuch = expect.stringContaining('不能超过');
  // What is let off has to be small beside what is paid: 5 passes with 95 paid, but not with
  // nothing paid, nor does 90 with 10 paid.
  expect([pay(0, 5), pay(10, 90), pay(95, 5)]).toEqual([tooMuch, tooMuch, '']);
  forbid('1');
  expect([letOff(clerk, 1), letOff(boss, 100)]).toEqual([expect.stringContaining('抹零'), '']);

  // What the owner let off stays when somebody else changes the remark.
  const form = collection(50, 50);
  const { val: id, ver } = boss.ask(SAVE, form);
  // Saves the owner's bill again under its `id` and `ver`. The refused try changes nothing, so the
  // same `ver` still fits the second one.
  const again = (main: Form, paid = 50) =>
    clerk.post(SAVE, { ...form, payways: ways(paid), main: { ...form.main, id, ver, ...main } });
  // One more than the owner had let off counts as the clerk's own doing, while the 50 that was
  // there already passes with the new remark.
  expect(again({ favorMoney: 51 }).msg).toContain('抹零');
  expect(again({ rem: '已说明' }).msg).toBe('');
  // The role is shared with the tests that follow, and `beforeEach` resets only the limit.
  forbid('0');
});

test('a delivery costs no less than its order had left', () => {
  limit('5');
  // Four pieces for 400, less the 30 that the order takes off. Its deliveries may take off that 30
  // and, beyond it, no more than the shop's limit of 5.
  const { val: relBillId } = boss.ask('vx-rofa-saveSaleOrder', goods(4, 0, { favorMoney: 30 }));
  const [{ id: relBillDetId }] = boss.ask('vx-rofa-loadOrderDetails', { id: relBillId }).details;
  const deliver = (num: number, favorMoney: number, agreedMoney?: number) => {
    const main = { srcType: BillRecordType.OrderBill, relBillId, favorMoney, agreedMoney };
    // Each delivery is paid in full for what it comes to, so that no debt plays a part.
    const form = goods(num, num * 100 - favorMoney, main, { relBillDetId });
    return clerk.post(SAVE, form).msg;
  };
  const refused = expect.stringContaining('不能超过5');
  expect(deliver(1, 99)).toEqual(refused);
  // Its till says what it comes to by the order, and no more than that.
  expect(deliver(1, 0, 300)).toBe('');
  // These 5 are the clerk's own favour and use up the limit for the whole order.
  expect(deliver(1, 5, 100)).toBe('');
  // What its order takes off isn't his own favour, to be had again with the rest.
  expect(deliver(1, 30, 100)).toEqual(refused);
  // The order's 30 is still to be had, but the fifth unit of his own favour is spent: 31 would
  // make it 5 + 1 = 6. With 30 the four pieces have 35 off in all.
  expect(deliver(2, 31)).toEqual(refused);
  expect(deliver(2, 30)).toBe('');
});
