import { expect, test } from 'vitest';
import { ordersOf } from '../testOrders';
import { type Deed, paidIn, payingStories } from './payingStories';

test.each(payingStories())('$title', (story) => {
  expect(paidIn(story)).toEqual(story.right);
});

const PRICE = 80;
/** What somebody says while 80 are due, what he sets by it, and how much it names. */
const DEEDS: Record<string, Deed & { sets?: string; names?: number }> = {
  more: { name: 'costs', num: 2 * PRICE, sets: 'goods' },
  back: { name: 'back' },
  off: { name: 'off', num: 2, sets: 'off', names: 2 },
  'cash 20': { name: 'cash', num: 20, sets: 'cash', names: 20 },
  'cash 200': { name: 'cash', num: 200, sets: 'cash' },
  'WeChat 30': { name: 'WeChat', num: 30, sets: 'WeChat', names: 30 },
  card: { name: 'card', sets: 'the rest' },
  Alipay: { name: 'Alipay', sets: 'the rest' },
  purse: { name: 'purse', sets: 'purse', names: 30 },
  gifts: { name: 'gifts', sets: 'gifts', names: 10 },
  points: { name: 'points', sets: 'points', names: 10 },
  voucher: { name: 'voucher', sets: 'voucher', names: 20 },
  debt: { name: 'debt', sets: 'debt' },
};

/** Where more is named than is due, two ways want the same money: the later one has it. */
function isClear(order: string[]) {
  const named = order.reduce((sum, name) => sum + (DEEDS[name].names ?? 0), 0);
  const hasNotes = order.includes('cash 200');
  return named < PRICE && !(hasNotes && /card|Alipay|cash 20,/.test(`${order},`));
}

test.each<[Record<string, number>, string[]]>([
  [{ has: 30, gifts: 10, points: 1000 }, ['debt']],
  [{ owes: 40 }, ['purse', 'gifts', 'points', 'voucher']],
])('for a customer who %o, the order of up to four deeds changes no sum', (has, without) => {
  const names = Object.keys(DEEDS).filter((name) => !without.includes(name));
  const bills = new Map<string, object>();
  const orders = [1, 2, 3, 4].flatMap((num) => ordersOf(names, num)).filter(isClear);
  for (const order of orders) {
    const deeds = order.map((name) => DEEDS[name]);
    const inForce = new Map(order.map((name) => [DEEDS[name].sets, name]));
    inForce.delete(undefined);
    const key = [...inForce.values()].sort().join();
    const story = { title: key, kind: 'sale', price: PRICE, has, isStranger: false, deeds };
    const paid = paidIn({ ...story, right: {} });
    expect(paid, order.join()).toEqual(bills.get(key) ?? paid);
    bills.set(key, paid);
  }
  expect(orders.length).toBeGreaterThan(1000);
});
