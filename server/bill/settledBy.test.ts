/*
 * Checks that what a sale tells as settled later is the sum of the bills that settled it. Each
 * case starts from a fresh shop and a sale with a debt, settles that in its own way and returns
 * the bills with the money expected from each. settled() then reads the same facts from the bill,
 * the list of sales and the list of settling bills.
 */
import { expect, test } from 'vitest';
import { saveParam } from '../core/params';
import { type Bill, bringBack, cancel, collect, correct, recharge, sell } from '../stories/deeds';
import { planShop } from '../stories/openStory';
import { ask, HERE } from '../stories/people';

const open = planShop();
const OWNER = { id: '', unitId: 1, shopId: HERE, userId: 101, isBoss: true, origin: '' };

/** What the page of a sale says was settled, and what the bills settled to which that leads. */
function settled({ id }: Bill) {
  const { rows } = ask('vx-rofa-findVerifyBills', { billId: id });
  const bills = rows.map((row: { id: number; totalMoney: number }) => [row.id, row.totalMoney]);
  const { settledLater } = ask('vx-rofa-getBillFull', { id }).main;
  const [listed] = ask('vx-rofa-sales-bill-list', { id }).rows;
  expect(listed.settledLater).toBe(settledLater);
  // Keyed by bill, so the order in which the page lists them doesn't matter.
  return [settledLater, Object.fromEntries(bills)];
}

// The sale comes to 300 with 100 paid, so 200 are open. After 40 in cash, a dress for 200 that
// comes back can settle only the other 160.
test.each<[string, (sale: Bill) => [bill: Bill, money: number][]]>([
  [
    'a payment, and goods that come back',
    (sale) => [
      [collect({ cash: 40 }), 40],
      [bringBack(sale, { goods: { dress: 1 } }), 160],
    ],
  ],
  ['goods that come back alone', (sale) => [[bringBack(sale), 200]]],
  [
    'a sale that has goods of its own',
    () => [[sell({ goods: { belt: 1 }, settles: true, pay: { cash: 250 } }), 200]],
  ],
  [
    'two sales, of which the second pays what the first one left open',
    () => {
      // A belt costs 50: 130 leave 80 for the old debt, and 170 leave the other 120.
      const first = sell({ goods: { belt: 1 }, settles: true, pay: { cash: 130 } });
      return [
        [first, 80],
        [sell({ goods: { belt: 1 }, settles: true, pay: { cash: 170 } }), 120],
      ];
    },
  ],
  ['a payment that lets something off', () => [[collect({ cash: 190, letOff: 10 }), 200]]],
  ['money that the customer recharges', () => [[recharge({ cash: 500 }), 200]]],
  [
    'a payment, of which the sale names a part as his own money since',
    (sale) => {
      const payment = collect({ cash: 200 });
      // The sale now takes 50 of the payment as the customer's own money, so it stands in its own
      // list with -50, and 150 remain as settled.
      correct(sale, { pay: { cash: 100, own: 50 } });
      return [
        [payment, 200],
        [sale, -50],
      ];
    },
  ],
  [
    'no payment that was cancelled',
    () => {
      // Neither money nor a row may stay behind: the expected answer is 0 with no bills.
      cancel(collect({ cash: 200 }));
      return [];
    },
  ],
])('what was settled later is the sum of what settled it: %s', (_way, settle) => {
  open();
  const sale = sell({ goods: { dress: 1, shirt: 1 }, pay: { cash: 100 } });
  const bills = settle(sale);
  const all = bills.reduce((sum, [, money]) => sum + money, 0);
  expect(settled(sale)).toEqual([
    all,
    Object.fromEntries(bills.map(([{ id }, money]) => [id, money])),
  ]);
});

test('a debt that waits with a later sale for its payment is settled by what pays that one', () => {
  open();
  saveParam('shop', HERE, 'rofa_enable_verification', '1', OWNER);
  const sale = sell({ goods: { dress: 1 }, pay: {} });
  const later = sell({ goods: { belt: 1 }, settles: true, pay: {} });
  // The later sale took the debt along but brought no money, so it is listed with 0.
  expect(settled(sale)).toEqual([0, { [later.id]: 0 }]);
  // 260 pay 10 for the socks, 50 for the belt and 200 for the dress. The later sale therefore
  // tells 250, its own 50 and the debt it carries, while the first one tells 200.
  const payment = sell({ goods: { socks: 1 }, settles: true, pay: { cash: 260 } });
  expect(settled(later)).toEqual([250, { [payment.id]: 250 }]);
  expect(settled(sale)).toEqual([200, { [later.id]: 0, [payment.id]: 200 }]);
});
