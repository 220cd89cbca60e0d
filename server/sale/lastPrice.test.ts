/*
 * Checks what the server answers when asked for the price of goods dealt in before, what a return
 * of them brings, and whether their customer is a repeat buyer. The tests save bills through
 * `boss.ask` or `boss.post` and then read the answer of a second call, so the order in which bills
 * are entered is part of each case. One shop and one `sku` serve them all, which is why a test
 * makes a customer of its own to keep earlier sales out of his history. The rounding parameter
 * belongs to that shared shop too, so a test that sets it puts it back to '0'.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { round } from '../../src/core/numbers/DecimalMath';
import { saveParam } from '../core/params';
import type { Form } from '../core/people/session';
import { dateText } from '../core/records/record';
import { closeTestShop, logIn, openTestShop } from '../testShop';

let boss: ReturnType<typeof logIn>;
let sku: Form;

beforeAll(() => {
  openTestShop();
  boss = logIn();
  const { rows } = boss.ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 1 });
  // Only the three ids are kept, so that `sku` can be spread into a line or a query without
  // bringing other columns along.
  const [{ tenantSpuId, colorId, sizeId }] = rows;
  sku = { tenantSpuId, colorId, sizeId };
});
afterAll(closeTestShop);

const DAY_MS = 86_400_000;
const daysAgo = (days: number) => dateText(new Date(Date.now() - days * DAY_MS));

const KINDS = {
  sale: 'vx-rofa-saveBill',
  purchase: 'vx-rofa-savePurchaseBill',
};

/**
 * Saves a bill of one line on which nothing is paid, so the whole amount goes to the balance. A
 * negative `num` makes it a return: -1 at 120 gives `money` -120 and a balance of 120. A `compId`
 * of 0 leaves the customer unnamed. The id of the new bill is `val` of the answer.
 */
function trade(
  kind: keyof typeof KINDS,
  compId: number,
  realPrice: number,
  proDate: string,
  num = 1,
) {
  const money = num * realPrice;
  const line = { ...sku, num, price: 200, realPrice, money };
  const main = { hashKey: randomUUID(), shopId: 11, compId, proDate, totalMoney: money };
  const form = { isPend: 0, main, details: [line], payways: [], fin: { balance: -money } };
  return boss.ask(KINDS[kind], form);
}

// The partners are functions because this table is built before `beforeAll` has set `boss`.
test.each([
  ['sale', () => boss.ask('vx-mdm-saveCustomer', { userName: '张三', mobile: '13800990077' }).val],
  ['purchase', () => boss.ask('vx-syncdata', { table: 'sc_org_supp', pageSize: 1 }).rows[0].id],
] as const)(
  'the last price of a %s is that of the last day, whenever it was entered',
  (type, partner) => {
    const compId = partner();
    trade(type, compId, 80, daysAgo(1));
    // The older bill is entered second: going by the order of entry would give 120 instead of 80.
    trade(type, compId, 120, daysAgo(3));
    const asked = { type, compId, tenantSpuIds: sku.tenantSpuId };
    const prices = ['vx-rofa-fetchLastPrice', 'vx-rofa-salesBillDetail-getSkuLastPrice'].map(
      (method) => boss.ask(method, asked).rows[0].price,
    );
    expect(prices).toEqual([80, 80]);
    if (type === 'purchase') return;
    expect(boss.ask('vx-config-loadReturnPrice', { ...sku, compId, num: -1 }).val).toBe(80);
    // On the same day as the sale at 80, so here the later entry decides.
    trade(type, compId, 90, daysAgo(1));
    expect(boss.ask('vx-rofa-fetchLastPrice', asked).rows[0].price).toBe(90);
  },
);

test('a return that is changed later brings what its goods had cost, whatever their customer has bought since', () => {
  const compId = boss.ask('vx-mdm-saveCustomer', { userName: '赵六' }).val;
  const today = dateText();
  trade('sale', compId, 120, today);
  const { val: id } = trade('sale', compId, 120, today, -1);
  trade('sale', compId, 50, today);
  const asked = { ...sku, compId, num: -1 };
  // With the `id` of the saved return the answer stays at the 120 of the sale before it. Without
  // one it is a new return and gets the 50 sold last.
  const prices = [{ ...asked, id }, asked].map(
    (form) => boss.ask('vx-config-loadReturnPrice', form).val,
  );
  expect(prices).toEqual([120, 50]);
});

test('a return whose customer is named later brings the same, whatever he has bought since', () => {
  const { val: id } = trade('sale', 0, 120, dateText(), -1);
  const compId = boss.ask('vx-mdm-saveCustomer', { userName: '孙七' }).val;
  const price = () => boss.ask('vx-config-loadReturnPrice', { ...sku, compId, id, num: -1 }).val;
  const before = price();
  trade('sale', compId, 30, dateText());
  // Compared with the earlier answer, not with a fixed price: all that counts is that the sale at
  // 30 changes nothing.
  expect(price()).toBe(before);
});

test('where the smallest coin is 0.05, pieces that come back one by one without a receipt bring what they cost', () => {
  const compId = boss.ask('vx-mdm-saveCustomer', { userName: '李四' }).val;
  const own = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };
  saveParam('shop', 11, 'sales_roundoff_mode', '4', own);
  const pay = (num: number, realPrice: number, totalMoney: number) => {
    const money = round(num * realPrice, 2);
    const line = { ...sku, num, price: 20, realPrice, money };
    const main = { hashKey: randomUUID(), shopId: 11, compId, totalMoney };
    const fin = { balance: -totalMoney };
    boss.ask(KINDS.sale, { isPend: 0, main, details: [line], payways: [], fin });
  };
  // The goods come to 3 × 10.99 = 32.97, of which 32.95 is paid.
  pay(3, 10.99, 32.95);
  const prices = [1, 2, 3].map(() => {
    const price = boss.ask('vx-config-loadReturnPrice', { ...sku, compId, num: -1 }).val;
    // Each piece is saved as returned before the next price is asked, because that price depends
    // on what has come back already: 11 + 11 + 10.95 = 32.95, where three times 11 would be 33.
    pay(-1, price, -price);
    return price;
  });
  expect(prices).toEqual([11, 11, 10.95]);
  saveParam('shop', 11, 'sales_roundoff_mode', '0', own);
});

test('where bills are rounded, goods bring what was paid for them, also beside a free gift', () => {
  const own = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };
  const compId = boss.ask('vx-mdm-saveCustomer', { userName: '周八' }).val;
  // Sold before rounding is switched on, so its total stays 39.96. Two pieces, because both
  // returns below take one.
  trade('sale', compId, 19.98, dateText(), 2);
  saveParam('shop', 11, 'sales_roundoff_mode', '4', own);
  const back = { ...sku, num: -1, price: 20, realPrice: 19.98, money: -19.98 };
  const gift = { ...sku, num: 1, price: 20, realPrice: 0, money: 0 };
  const bringBack = (details: Form[]) => {
    const main = { hashKey: randomUUID(), shopId: 11, compId, totalMoney: -19.98 };
    const form = { isPend: 0, main, details, payways: [], fin: { balance: 19.98 } };
    return boss.post(KINDS.sale, form).msg;
  };
  expect([bringBack([back]), bringBack([back, gift])]).toEqual(['', '']);
  saveParam('shop', 11, 'sales_roundoff_mode', '0', own);
});

test('a sale marks goods that its customer had bought before it, and none that he has bought since', () => {
  const compId = boss.ask('vx-mdm-saveCustomer', { userName: '回头客' }).val;
  const sales = [1, 2].map(() => trade('sale', compId, 100, dateText()).val);
  // With `isPend` 1 the number doesn't place the bill among the sales: a smaller one than that of
  // the first sale is marked all the same.
  const isMarked = (billId: number, isPend = 0) => {
    const asked = { compId, billId, isPend, bizType: 1311, details: [{ ...sku, num: 1 }] };
    return boss.ask('vx-dres-fetchGoodRepFlag', asked).rows[0].repFlag;
  };
  expect(sales.map((id) => isMarked(id))).toEqual([0, 1]);
  // What was put aside before them is sold now.
  expect(isMarked(sales[0] - 1, 1)).toBe(1);
});
