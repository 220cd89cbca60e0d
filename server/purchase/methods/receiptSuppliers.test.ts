/*
 * Tests the suppliers that send receipts and the ranking of suppliers by purchases, through
 * requests to one test shop that all the tests share. The first test puts back the subscription it
 * cancels, while the bindings and bills of the later ones stay. The ranking test builds its
 * figures step by step, so each expectation rests on all the bills saved before it.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { Form } from '../../core/people/session';
import { dateText } from '../../core/records/record';
import { closeTestShop, logIn, openTestShop } from '../../testShop';

const LIST = 'vx-rofa-receiptSupp-list';
const RANK = 'vx-rofa-purRank';

let boss: ReturnType<typeof logIn>;
let receiver: ReturnType<typeof logIn>;

beforeAll(() => {
  openTestShop();
  boss = logIn();
  receiver = logIn('13800000009');
});
afterAll(closeTestShop);

const receipts = () => boss.ask('vx-rofa-ticketBrief-list', { ignoreTicketAlbum: 1 }).total;

test('receipts come from those who are subscribed', () => {
  const subscribed = () => boss.ask(LIST, { tab: 'subscribed' }).rows as Form[];
  const [seller] = subscribed();
  // Two of the four senders are subscribed at the start; without a tab the list has them all.
  expect([subscribed().length, boss.ask(LIST).total]).toEqual([2, 4]);
  const others = boss.ask(LIST, { tab: 'unsubscribed' });
  expect([others.total, others.sum]).toEqual([2, { subCount: 2, unsubCount: 2 }]);
  const before = receipts();
  boss.ask('vx-rofa-receiptSupp-cancel', { id: seller.id });
  // Every receipt listed before came from this one seller, so cancelling him empties the list
  // although another stays subscribed.
  expect([subscribed().length, receipts()]).toEqual([1, 0]);
  boss.ask('vx-rofa-receiptSupp-subscribe', { ids: [seller.id] });
  // The old total is back: cancelling hides the receipts and does not delete them.
  expect([subscribed().length, receipts()]).toEqual([2, before]);
});

test('a supplier of the own books stands for one that sends receipts, and for no other', () => {
  const [first, second] = boss.ask(LIST).rows as Form[];
  const suppliers = boss.ask('vx-syncdata', { table: 'sc_org_supp' }).rows as Form[];
  const other = suppliers.find(({ id }) => id !== first.suppId) as Form;
  // Uses post and reads the code, because a refusal is one of the expected answers here.
  const bind = (id: number, suppId: number) =>
    boss.post('vx-rofa-receiptSupp-bindLocal', { id, suppId }).code;
  const bound = () => (boss.ask(LIST).rows as Form[]).slice(0, 2).map(({ suppId }) => suppId);
  // The supplier still stands for the first sender, so the second cannot have him. Once the first
  // is bound to another, the same request succeeds below.
  expect(bind(second.id, first.suppId)).toBeLessThan(0);
  expect(bind(first.id, other.id)).toBe(0);
  expect(bound()).toEqual([other.id, 0]);
  expect(bind(second.id, first.suppId)).toBe(0);
  expect(bound()).toEqual([other.id, first.suppId]);
});

test('suppliers are ranked by what the shop bought of them, and what of it was sold', () => {
  const before = boss.ask(RANK, { days: 1 }).rows;
  expect(before).toEqual([]);
  const [{ tenantSpuId, colorId, sizeId }] = boss.ask('vx-syncdata', {
    table: 'dres_style_detail',
  }).rows;
  const [one, two] = boss.ask('vx-syncdata', { table: 'sc_org_supp' }).rows as Form[];
  // Nothing is paid, so the balance is the whole sum with the opposite sign. The key is made of
  // supplier, pieces and price, so bills that are to count separately must differ in one of these.
  const form = (compId: number, num: number, price: number) => ({
    isPend: 0,
    details: [{ tenantSpuId, colorId, sizeId, num, price, realPrice: price, money: num * price }],
    payways: [],
    fin: { balance: -num * price },
    main: {
      hashKey: `${compId} ${num} ${price}`,
      shopId: 11,
      compId,
      proDate: dateText(),
      totalMoney: num * price,
    },
  });
  boss.ask('vx-rofa-savePurchaseBill', form(one.id, 8, 10));
  // Two pieces go back: 8 - 2 = 6 pieces and 80 - 20 = 60 in money. With 3 sold, the rate is 3 / 6
  // = 0.5.
  boss.ask('vx-rofa-savePurchaseBill', form(one.id, -2, 10));
  const customer = boss.ask('vx-syncdata', { table: 'sc_user_cust' }).rows[0].id;
  boss.ask('vx-rofa-saveBill', form(customer, 3, 30));
  const [first] = boss.ask(RANK, { days: 1, orderBy: 'totalMoney' }).rows;
  expect(first).toMatchObject({
    idx: 1,
    suppName: one.name,
    totalNum: 6,
    totalMoney: 60,
    salesNum: 3,
    sellThroughRate: 0.5,
  });
  // Ten pieces for 10 in all: more pieces than the first supplier's 6, but less money than his 60,
  // so the two orders must differ.
  boss.ask('vx-rofa-savePurchaseBill', form(two.id, 10, 1));
  const order = (orderBy: string) =>
    boss.ask(RANK, { days: 1, orderBy }).rows.map(({ id }: Form) => id);
  expect([order('totalNum'), order('totalMoney')]).toEqual([
    [two.id, one.id],
    [one.id, two.id],
  ]);
  // Of what one brought no more is sold than came from him, and together as much as was sold.
  const soldNums = () =>
    Object.fromEntries(
      boss.ask(RANK, { days: 1 }).rows.map(({ id, salesNum }: Form) => [id, salesNum]),
    );
  // Of 16 pieces that came 3 are sold: 6 × 3/16 = 1.125 rounds to 1, and the other supplier gets
  // the remaining 2.
  expect(soldNums()).toEqual({ [one.id]: 1, [two.id]: 2 });
  boss.ask('vx-rofa-saveBill', form(customer, 90, 30));
  // Now 93 are sold but only 16 came, so each supplier is credited with no more than he brought.
  expect(soldNums()).toEqual({ [one.id]: 6, [two.id]: 10 });
  // Neither by a figure nor by the order.
  expect(receiver.ask(RANK, { days: 1 }).rows[0].totalMoney).toBeUndefined();
  // Sorting by money would tell who got more of it even with the figure left out, so the request
  // itself is refused.
  expect(receiver.post(RANK, { days: 1, orderBy: 'totalMoney' }).code).toBeLessThan(0);
});
