/*
 * Checks who may pay for goods, and which goods the money given to a supplier counts for. The
 * keeper may pay at once for what he takes in, but not for debts, deposits, services or returns,
 * while the boss may do all of that. The tests share one shop, one cash account and mostly one
 * supplier, so they compare totals before and after. Where older debts would disturb the sums, a
 * test makes a new supplier first.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { RoleParamKeys } from '../../../src/core/parameters/RoleParamKeys';
import { saveParam } from '../../core/params';
import type { Form, Session } from '../../core/people/session';
import { transaction } from '../../core/records/db';
import { total } from '../../core/records/ledger';
import { dateText, find, records } from '../../core/records/record';
import { closeTestShop, logIn, openTestShop } from '../../testShop';

const SESSION = { unitId: 1, shopId: 11 } as Session;
const PURCHASE = 'vx-rofa-savePurchaseBill';
const ORDER = 'vx-rofa-savePurchaseOrder';

let boss: ReturnType<typeof logIn>;
/** Buys goods, sees what they cost, and may neither pay suppliers nor date payments. */
let keeper: ReturnType<typeof logIn>;
let cash: number;
let compId: number;
let sku: Form;

beforeAll(() => {
  openTestShop();
  boss = logIn();
  keeper = logIn('13800000008');
  const [role] = records('role', { code: 'warehouse' }, SESSION);
  // Both roles lose the right to date bills, so that the keeper is held to the day whichever of
  // them he has.
  for (const { id } of [role, ...records('role', { code: 'clerk' }, SESSION)]) {
    const code = RoleParamKeys.PERMIT_MODIFYING_BILL_PRO_DATE;
    transaction(() => saveParam('role', id, code, '0', SESSION));
  }
  // The account, supplier and goods are looked up once and used by all tests, and each purchase
  // adds to their totals.
  cash = boss.ask('vx-fin-acct-list-by-tenantReal', { shopId: 11, name: '现金' }).rows[0].id;
  compId = boss.ask('vx-syncdata', { table: 'sc_org_supp' }).rows[0].id;
  const [line] = boss.ask('vx-syncdata', { table: 'dres_style_detail' }).rows;
  sku = { tenantSpuId: line.tenantSpuId, colorId: line.colorId, sizeId: line.sizeId };
});
afterAll(closeTestShop);

/** So many pieces for 100 each, with what is paid at once. */
const bought = (num: number, paid: number, main: Form = {}) => ({
  isPend: 0,
  details: [{ ...sku, num, price: 100, realPrice: 100, money: num * 100 }],
  payways: paid ? [{ typeId: 1, accountId: cash, money: paid, payFlag: 1, tallyType: 1 }] : [],
  fin: { balance: 0 },
  main: {
    hashKey: randomUUID(),
    shopId: 11,
    compId,
    proDate: dateText(),
    totalMoney: num * 100,
    ...main,
  },
});

// A row gives the pieces, what is paid at once and changes to the main part; the last value tells
// whether the keeper may do it. With [3, 300] three pieces at 100 are paid in full, with [3, 800]
// there are 500 too much.
test.each<[string, string, [num: number, paid: number, main?: Form], boolean]>([
  ['goods are paid by who buys them', PURCHASE, [3, 300], true],
  ['also a part of them', PURCHASE, [3, 100], true],
  ['nothing pays nobody', PURCHASE, [0, 500], false],
  ['nor do costs of nothing', PURCHASE, [0, 500, { otherCost: 500, totalMoney: 500 }], false],
  ['nor do goods pay more than they cost', PURCHASE, [3, 800], false],
  ['nor those that go back', PURCHASE, [-3, 100], false],
  ['an order is free', ORDER, [3, 0], true],
  ['its deposit is not', ORDER, [3, 100], false],
  ['goods may have come on an earlier day', PURCHASE, [3, 0, { proDate: '2021-10-01' }], true],
  ['money of a counted day stays', PURCHASE, [3, 300, { proDate: '2021-10-01' }], false],
])('%s', (_reason, save, form, isAllowed) => {
  const before = total('account', cash);
  expect(keeper.post(save, bought(...form)).code === 0).toBe(isAllowed);
  // A refusal must also leave the cash as it was, not just answer with an error.
  if (!isAllowed) expect(total('account', cash)).toBe(before);
  // The boss succeeds with every row, so a refusal comes from the keeper's rights and not from a
  // malformed form. Each call of bought makes a new hashKey, so this is a second bill.
  expect(boss.post(save, bought(...form)).code).toBe(0);
});

test('what a supplier got pays his oldest goods, and new ones owe nothing for them', () => {
  const { val: supplier } = boss.ask('vx-mdm-saveSupplier', { name: '老陈制衣' });
  // Nothing is paid at once here, so each purchase is a debt that later payments can settle.
  const buy = (num: number): number => boss.ask(PURCHASE, bought(num, 0, { compId: supplier })).val;
  const [first, second] = [buy(3), buy(2)];
  const pay = (payMoney: number) =>
    boss.ask('vx-mdm-payForGiveMoney', { compId: supplier, accountId: cash, payMoney });
  const paidOf = (...ids: number[]) =>
    ids.map((id) => boss.ask('vx-rofa-loadOrderDetail', { id }).main.settledLater);
  pay(400);
  // The goods cost 300 and 200. Of the 400, 300 settle the first purchase and the remaining 100 go
  // to the second.
  expect(paidOf(first, second)).toEqual([300, 100]);
  pay(100);
  const third = buy(5);
  // The next 100 complete the second purchase. Nothing is left over, so the third starts with 0.
  expect(paidOf(first, second, third)).toEqual([300, 200, 0]);

  // Neither a deposit nor goods that go back pay it.
  const { val: relBillId } = boss.ask(ORDER, bought(3, 300, { compId: supplier }));
  // The 300 belong to the order, so the older debt of 500 stays unsettled although its supplier
  // has got money.
  expect(paidOf(third)).toEqual([0]);
  boss.ask(PURCHASE, bought(3, 0, { compId: supplier, relBillId }));
  const cancelled = buy(4);
  // Goods for 400 go back, which lowers what is owed but isn't money the supplier got, so the
  // third purchase shows no payment.
  buy(-4);
  expect(paidOf(third)).toEqual([0]);
  boss.ask('vx-rofa-cancelPurchaseBill', { id: cancelled });
  expect(paidOf(cancelled)).toEqual([0]);
});

test('nothing is paid in advance to nobody, also by who may pay suppliers', () => {
  expect(boss.post(ORDER, bought(3, 300, { compId: 0 })).msg).toContain('请先选择供应商');
  // Without a supplier an order is fine as long as no deposit goes with it, and so is a purchase
  // that is paid in full, as nothing stays open with anybody.
  expect(boss.post(ORDER, bought(3, 0, { compId: 0 })).code).toBe(0);
  expect(boss.post(PURCHASE, bought(3, 300, { compId: 0 })).code).toBe(0);
  const { val: id, ver } = boss.ask(ORDER, bought(3, 300));
  // An order with a deposit can't lose its supplier by a correction either.
  expect(boss.post(ORDER, bought(3, 300, { id, ver, compId: 0 })).msg).toContain('请先选择供应商');
});

test('the deposit that one supplier has got pays no goods of another', () => {
  const { val: relBillId } = boss.ask(ORDER, bought(3, 300));
  const { val: id, ver } = boss.ask(PURCHASE, bought(3, 0, { relBillId }));
  // Reads the stored purchase itself, to see how much of the order's deposit was counted for it.
  const prepaid = () => find('purchase', id, SESSION)?.prepaid;
  expect(prepaid()).toBe(300);
  const other = boss.ask('vx-syncdata', { table: 'sc_org_supp' }).rows[1].id;
  boss.ask(PURCHASE, bought(3, 0, { id, ver, relBillId, compId: other }));
  // The purchase still names the order, but now has another supplier, so the 300 no longer count
  // for it.
  expect(prepaid()).toBe(0);
});

test('who corrects an order leaves the deposit that somebody else has paid', () => {
  const { val: id, ver } = boss.ask(ORDER, bought(3, 100));
  const change = (num: number, paid: number, at: number) =>
    keeper.post(ORDER, bought(num, paid, { id, ver: at }));
  // Raising the deposit from 100 to 150 would be a payment of 50. The refusal leaves the version
  // alone, so the next change can use it again.
  expect(change(4, 150, ver).code).toBeLessThan(0);
  expect(change(4, 100, ver).code).toBe(0);
});

test('a service, which no stock has, is paid by who may pay suppliers', () => {
  const [{ id: tenantSpuId }] = records('dres_style', { servFlag: 1 }, SESSION);
  const { colorId, sizeId } = records('dres_style_detail', { tenantSpuId }, SESSION)[0] as Form;
  const buy = (who: typeof boss, paid: number) => {
    // Three pieces make 300 and the service 100 more, hence a total of 400. The keeper may pay the
    // 300 for the pieces, but not the rest.
    const form = bought(3, paid, { totalMoney: 400 });
    const service = { ...form.details[0], tenantSpuId, colorId, sizeId, num: 1, money: 100 };
    return who.post(PURCHASE, { ...form, details: [...form.details, service] }).msg;
  };
  expect(buy(keeper, 400)).toContain('付款的权限');
  expect([buy(keeper, 300), buy(boss, 400)]).toEqual(['', '']);
});

test('what was bought before is a debt, and paid by who may pay suppliers', () => {
  const { val: id, ver } = boss.ask(PURCHASE, bought(3, 0));
  const change = (num: number, paid: number, at: number) =>
    keeper.post(PURCHASE, bought(num, paid, { id, ver: at }));
  // The three pieces came earlier without payment, so paying their 300 now settles a debt.
  expect(change(3, 300, ver).msg).toContain('付款的权限');
  // Who takes in one more piece pays that.
  const more = change(4, 100, ver);
  expect(more.msg).toBe('');
  // Sent again with the new version, the 100 are already paid and aren't held against the keeper.
  expect(change(4, 100, more.data.ver).msg).toBe('');
});

test('who may not pay suppliers corrects what has come: what was paid for the rest is credit', () => {
  const before = [total('account', cash), total('balance', compId)];
  const { val: id, ver } = keeper.ask(PURCHASE, bought(10, 1000));
  expect(keeper.post(PURCHASE, bought(9, 1000, { id, ver })).msg).toBe('');
  // Nine pieces cost 900 and 1000 were paid. The cash stays 1000 lower, and the 100 too much
  // become a balance in the shop's favour.
  expect([total('account', cash), total('balance', compId)]).toEqual([
    before[0] - 1000,
    before[1] + 100,
  ]);
});

test('who may not see what a supplier has got is told as much of it as pays the goods', () => {
  const { val: traderId } = boss.ask('vx-mdm-saveSupplier', { name: '新供应商' });
  // The new supplier has got 60 and delivered nothing, so all of it is credit.
  const paying = { shopId: 11, compId: traderId, accountId: cash, payCap: 1, payMoney: 60 };
  boss.ask('vx-mdm-payForGiveMoney', paying);
  const receiver = logIn('13800000009');
  const told = (due?: number) =>
    receiver.ask('vx-acct-get-balanceAndScore', { traderKind: 1, traderId, due }).balance;
  // The answer is the smaller of the credit and the sum due: 50 of 60 for goods of 50, all 60 for
  // goods of 500. Without a sum the receiver is told nothing.
  expect([told(), told(50), told(500)]).toEqual([undefined, 50, 60]);
});

test('who takes goods in hears of their order, without what was paid for it', () => {
  const { val: traderId } = boss.ask('vx-mdm-saveSupplier', { name: '婚纱厂' });
  const { val: id } = boss.ask('vx-rofa-savePurchaseOrder', bought(1, 60, { compId: traderId }));
  const asked = { traderKind: 1, traderId };
  const ordersFor = (who: typeof boss) => who.ask('vx-acct-get-balanceAndScore', asked).openOrders;
  expect(ordersFor(boss)).toMatchObject([{ id, money: 60 }]);
  // The order itself is listed for both, and only its deposit is 0 for the receiver.
  expect(ordersFor(logIn('13800000009'))).toMatchObject([{ id, money: 0 }]);
});
