/*
 * Checks how credit left by a return, recharged money and debts share one purse, and which bills
 * stay open for another to settle. Before every test a new customer pays 1000 in cash for two
 * pieces and returns both without taking money, which leaves 1000 of credit. The tests then spend,
 * settle or pay out that credit and read the outcome from the open bills and the sales list. The
 * shop is opened once for all tests, so a parameter set in one stays set for those after it.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { Features } from '../../src/core/rights/Features';
import { saveParam } from '../core/params';
import type { Form } from '../core/people/session';
import { dateText, get, records, update } from '../core/records/record';
import { sessionOf } from '../everyForm';
import { closeTestShop, logIn, openTestShop } from '../testShop';

const PRICE = 500;

let boss: ReturnType<typeof logIn>;
let goods: Form;
let cash: number;
let compId: number;
/** The return whose money he left with the shop. */
let credit: number;

const inCash = (money: number) => [{ typeId: 1, accountId: cash, money, payFlag: 1, tallyType: 1 }];
const fromPurse = (money: number) => [{ typeId: 16, money, payFlag: 1, tallyType: 1 }];

/**
 * `settled` is the open balance of the bill named by `settles`: credit is positive and lowers the
 * total, debt is negative and raises it. One piece that also settles a debt of 1000 gives 500 -
 * (-1000) = 1500 to pay.
 */
function bill(num: number, payways: Form[], settles = 0, settled = 0): Form {
  const totalMoney = num * PRICE - settled;
  const head = { hashKey: randomUUID(), shopId: 11, compId, proDate: dateText() };
  const line = { ...goods, num, price: PRICE, realPrice: PRICE, money: num * PRICE };
  const fin = { balance: 0, verifyBillIds: settles ? String(settles) : '' };
  return { isPend: 0, main: { ...head, totalMoney }, details: [line], payways, fin };
}

const save = (form: Form, who = boss) => who.post('vx-rofa-saveBill', form);
const openBills = () => boss.ask('vx-rofa-salesbill-openBills', { compId }).rows;

beforeAll(() => {
  openTestShop();
  boss = logIn();
  const owner = sessionOf('13800000001');
  const [{ tenantSpuId, colorId, sizeId }] = records('dres_style_detail', {}, owner);
  goods = { tenantSpuId, colorId, sizeId };
  cash = records('account', { shopId: 11, name: '现金' }, owner)[0].id;
});
afterAll(closeTestShop);

beforeEach(() => {
  // A new customer keeps the credit and debts of earlier tests out of the sums, as the shop itself
  // is shared.
  compId = boss.ask('vx-mdm-saveCustomer', { userName: '留了余额的客户' }).val;
  save(bill(2, inCash(2 * PRICE)));
  credit = save(bill(-2, [])).data.val;
});

// Spending 500 from the purse leaves 500 of the return's 1000 open, and another 500 closes it. The
// last bill still claims 500 from that return, where nothing is open any more, so its total
// doesn't match and it is refused.
test('credit that a customer has spent as stored money pays no other bill as well', () => {
  save(bill(1, fromPurse(PRICE)));
  expect(openBills()).toMatchObject([{ id: credit, balance: PRICE }]);

  save(bill(1, fromPurse(PRICE)));
  expect(openBills()).toEqual([]);
  expect(save(bill(1, [], credit, PRICE)).msg).toContain('应收金额不符');
});

// The purse holds 1000 of credit and 500 recharged. The 500 spent come out of the credit, so the
// return shows 500 left.
test('it is spent before what he recharged', () => {
  const main = { hashKey: randomUUID(), shopId: 11, compId, rechargeMoney: PRICE };
  boss.ask('vx-mdm-payForRechargeMoney', { main, payways: inCash(PRICE) });
  save(bill(1, fromPurse(PRICE)));
  expect(openBills()).toMatchObject([{ id: credit, balance: PRICE }]);
});

// Against 1000 of credit, one piece owes 500 and two owe 1000; neither debt may count as settled
// by the credit alone.
test.each([1, 2])('what he owes beside as much credit or more isn’t settled', (num) => {
  const keepApart = (val: string) =>
    saveParam('shop', 11, 'rofa_enable_verification', val, sessionOf('13800000001'));
  keepApart('1');
  const { val: id } = save(bill(num, [])).data;
  // 0 lists sales that wait to be settled, 1 those that another bill has settled. The bills from
  // beforeEach appear in neither.
  const listed = (verifyFlag: number): Form[] =>
    boss.ask('vx-rofa-sales-bill-list', { compId, flag: 1, verifyFlag }).rows;
  expect(listed(0)).toMatchObject([{ id }]);
  expect(listed(1)).toEqual([]);
  // The shop is shared, so without this the later tests would run with the changed parameter.
  keepApart('0');
});

test('goods whose recharge was cancelled are unsettled until somebody pays them', () => {
  saveParam('shop', 11, 'sales_bill_allow_balance', '1', sessionOf('13800000001'));
  const main = { hashKey: randomUUID(), shopId: 11, compId, rechargeMoney: 2 * PRICE };
  const { val: recharge } = boss.ask('vx-mdm-payForRechargeMoney', {
    main,
    payways: inCash(2 * PRICE),
  });
  // The 2000 come from 1000 of credit and 1000 recharged. Without the recharge, 1000 of them are
  // no longer covered, and openToSettle puts that on this sale as a balance of -1000.
  const { val: id } = save(bill(4, fromPurse(4 * PRICE))).data;
  const cancel = (consent?: string) =>
    boss.post('vx-rofa-finInVipRechargeBill-deleteBill', { id: recharge, consent });
  // The first call only brings back the question; sending its text as consent carries the
  // cancellation out.
  cancel(cancel().msg);
  const listed = (verifyFlag: number): Form[] =>
    boss.ask('vx-rofa-sales-bill-list', { compId, flag: 1, verifyFlag }).rows;
  expect(openBills()).toMatchObject([{ id, balance: -2 * PRICE }]);
  expect([listed(0), listed(1)]).toMatchObject([[{ id }], []]);
  // 1500 in cash pays 500 for the new piece and the 1000 still owed, which moves the sale to the
  // settled list.
  save(bill(1, inCash(3 * PRICE), id, -2 * PRICE));
  expect([listed(0), listed(1)]).toMatchObject([[], [{ id }]]);
});

test('where customers may owe, no cashier pays it out once it is spent', () => {
  const owner = sessionOf('13800000001');
  saveParam('shop', 11, 'sales_bill_allow_balance', '1', owner);
  const clerk = logIn('13800000003');
  // Number() gives a usable id only while the clerk has a single role.
  const role = Number(get('hr_staff', clerk.record.userId, owner).roleIds);
  const funcs = [Features.sale.add, Features.sale.refund].map((id) => ({ id }));
  update('role', role, { funcs }, owner);
  // 1000 from the purse uses up the credit, and 500 in cash pays the rest.
  save(bill(3, fromPurse(2 * PRICE).concat(inCash(PRICE) as never)));

  // One returned piece is worth 500. Paying out 1500 would hand over the spent 1000 as well, so it
  // is refused, while exactly 500 passes.
  const { msg } = save(bill(-1, inCash(-3 * PRICE)), clerk);
  expect(msg).toBe('退款金额超过可退金额');
  expect(save(bill(-1, inCash(-PRICE)), clerk).msg).toBe('');
});
