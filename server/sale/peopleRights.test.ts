/*
 * Checks what a clerk's position lets him do with the two people on a bill, its salesperson and
 * its customer. Before each test the clerk's role gets its rights and usual parameters again and a
 * new customer is made; a test then tightens the role with `position` and sends bills built by
 * `saleOf`. The boss makes the bills that the clerk goes on with, as nothing here limits him.
 * Refusals are read from the reply's `msg`, which is empty when the bill was saved.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { BillRecordType } from '../../src/bill/BillRecordType';
import { RoleParamKeys } from '../../src/core/parameters/RoleParamKeys';
import { Features } from '../../src/core/rights/Features';
import { saveParam } from '../core/params';
import type { Form } from '../core/people/session';
import { dateText, get, insert, update } from '../core/records/record';
import { closeTestShop, logIn, openTestShop } from '../testShop';

const OWNER = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };
const COLLEAGUE = 105;
const { MODIFY_SALE_BILL_OWNER, MODIFY_SALE_BILL_OWNER_ON_EDIT, MODIFY_SELECT_CUSTOMER } =
  RoleParamKeys;

let boss: ReturnType<typeof logIn>;
let clerk: ReturnType<typeof logIn>;
let role: number;
let cash: number;
let customer: number;

beforeAll(() => {
  openTestShop();
  boss = logIn();
  clerk = logIn('13800000003');
  // roleIds can hold several ids parted by commas; the first is the role that the tests change.
  role = Number(String(get('hr_staff', clerk.record.userId, OWNER).roleIds).split(',')[0]);
  const accounts: Form[] = boss.ask('vx-fin-acct-list-by-tenantReal', { shopId: 11 }).rows;
  cash = accounts.find(({ name }) => name === '现金')?.id;
});
afterAll(closeTestShop);

beforeEach(() => {
  // A customer of each test's own: a card that was shown in one test must not open sales in
  // another.
  customer = insert('sc_user_cust', { userName: '老客', cardNo: randomUUID() }, OWNER).id;
  const { sale, customer: customers } = Features;
  const rights = [...Object.values(sale), customers.chargeAdd, customers.receiveMoney];
  update('role', role, { funcs: rights.map((id) => ({ id })) }, OWNER);
  position({});
});

function position(params: Record<string, string>) {
  // The values don't all point the same way: '1' allows the clerk to name the salesperson, but
  // forbids him to choose the customer. What a test passes is spread last and wins.
  const usual = {
    [MODIFY_SALE_BILL_OWNER]: '1',
    [MODIFY_SALE_BILL_OWNER_ON_EDIT]: '1',
    [MODIFY_SELECT_CUSTOMER]: '0',
  };
  for (const [code, val] of Object.entries({ ...usual, ...params })) {
    saveParam('role', role, code, val, OWNER);
  }
}

/**
 * One piece at its list price, paid in full in cash. `main` is laid over the head field by field,
 * while `more` replaces whole parts of the form, such as `isPend`.
 */
function saleOf(main: Form = {}, more: Form = {}) {
  const [{ tenantSpuId, colorId, sizeId }] = boss.ask('vx-syncdata', {
    table: 'dres_style_detail',
    pageSize: 1,
  }).rows;
  const price = get('dres_style', tenantSpuId, OWNER).stdprice1;
  const line = { tenantSpuId, colorId, sizeId, num: 1, price, realPrice: price, money: price };
  const way = { typeId: 1, accountId: cash, money: price, payFlag: 1, tallyType: 1 };
  const head = { hashKey: randomUUID(), shopId: 11, compId: 0, proDate: dateText() };
  return {
    isPend: 0,
    main: { ...head, totalMoney: price, ...main },
    details: [line],
    payways: [way],
    fin: { balance: 0 },
    ...more,
  };
}

const save = (who: typeof boss, main?: Form, more?: Form) =>
  who.post('vx-rofa-saveBill', saleOf(main, more));

test('who may not say who sells leaves the salesperson whom the page proposes', () => {
  position({ [MODIFY_SALE_BILL_OWNER]: '0' });
  const own = clerk.record.userId;
  expect(save(clerk, { ownerId: COLLEAGUE }).msg).toContain('经办人');
  // Naming himself first doesn't help: a colleague further down in `ownerIds` is refused as well.
  expect(save(clerk, { ownerId: own, ownerIds: `${own},${COLLEAGUE}` }).msg).toContain('经办人');
  expect(save(clerk, { ownerId: own }).msg).toBe('');
  const rank = saleOf({ compId: customer, ownerId: COLLEAGUE });
  expect(clerk.post('vx-rofa-svipBill-saveBill', rank).msg).toContain('经办人');

  // A copy and a suspended bill have their own, and so has the next sale after them.
  const copyOf = save(boss, { ownerId: COLLEAGUE }).data.val;
  // With isPend 1 the boss only puts the bill aside; the clerk finishes it below by naming it as
  // `pendId`.
  const pendId = save(boss, { ownerId: COLLEAGUE }, { isPend: 1 }).data.val;
  expect(save(clerk, { ownerId: COLLEAGUE, copyOf }).msg).toBe('');
  expect(save(clerk, { ownerId: COLLEAGUE }, { pendId }).msg).toBe('');
  expect(save(clerk, { ownerId: COLLEAGUE }).msg).toBe('');
});

test('whoever takes money for no goods says from whom, and who took it', () => {
  position({ [MODIFY_SALE_BILL_OWNER]: '0', [MODIFY_SELECT_CUSTOMER]: '1' });
  const { main, payways } = saleOf({ compId: customer, ownerId: COLLEAGUE });
  const [{ money }] = payways;
  const payment = { isPend: 0, details: [], payways, fin: { balance: money } };
  const recharge = { ...payment, main: { ...main, rechargeMoney: money } };
  expect(clerk.post('vx-mdm-payForRechargeMoney', recharge).msg).toBe('');
  const head = { ...main, hashKey: randomUUID(), srcType: BillRecordType.CollectionBill };
  const collection = { ...payment, main: { ...head, totalMoney: 0 } };
  expect(clerk.post('vx-rofa-saveBill', collection).msg).toBe('');
  // With goods it is a sale, also as long as it waits.
  const waiting = saleOf({ ...head, hashKey: randomUUID(), ownerId: 0 }, { isPend: 1 });
  // The head still carries the srcType of a collection, so it is the goods in `details` that bring
  // the customer's check back.
  expect(clerk.post('vx-rofa-saveBill', waiting).msg).toContain('会员卡');
});

test('who may not change the salesperson of a saved sale changes the rest of it', () => {
  position({ [MODIFY_SALE_BILL_OWNER_ON_EDIT]: '0' });
  const { val: id, ver } = save(boss, { ownerId: COLLEAGUE }).data;
  // Id and version make this an edit of the saved bill. It passes as long as `ownerId` is the one
  // already saved.
  const edit = (ownerId: number) => save(clerk, { id, ver, ownerId, rem: '改' }).msg;
  expect(edit(clerk.record.userId)).toContain('经办人');
  expect(edit(COLLEAGUE)).toBe('');
});

test('who may not choose customers sells to those who show a card, or stand on a begun bill', () => {
  position({ [MODIFY_SELECT_CUSTOMER]: '1' });
  const sell = (main: Form = {}, more?: Form) => save(clerk, { compId: customer, ...main }, more);
  expect(sell().msg).toContain('会员卡');
  expect(sell({}, { isPend: 1 }).msg).toContain('会员卡');
  // Without a customer (compId 0) there is nobody to check, so the sale passes under the strict
  // setting too.
  expect(save(clerk).msg).toBe('');
  const copyOf = save(boss, { compId: customer }).data.val;
  const { val: pendId } = save(boss, { compId: customer }, { isPend: 1 }).data;
  expect(sell({ copyOf }).msg).toBe('');
  expect(sell({}, { pendId }).msg).toBe('');
  // What was put aside elsewhere names nobody for a sale.
  const other = { ...saleOf({ compId: customer }), isPend: 1 };
  const { val: wrongId } = boss.ask('vx-rofa-savePurchaseOrder', other);
  expect(sell({}, { pendId: wrongId }).msg).toContain('会员卡');
  // Asked again after the copy and the bill put aside went through: they opened the customer for
  // themselves, not for the next sale. Fetching him by his card number is what does that.
  expect(sell().msg).toContain('会员卡');
  clerk.ask('vx-amkt-fetchCustomer', { cardNo: get('sc_user_cust', customer, OWNER).cardNo });
  expect(sell().msg).toBe('');
});
