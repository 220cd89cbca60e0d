/*
 * Checks who may take money out of a customer's purse, and how much. Boss and clerk post sales,
 * orders, payments and recharges as forms, while the owner's session reads and writes records
 * directly. Most tests first leave the customer some credit or a deposit, then try to pay it out,
 * change it or cancel what brought it, and compare the refusal with the drawer and the purse. The
 * shop is opened once, so money stays in its drawer from test to test; the customer is a new one
 * each time.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { BillRecordType } from '../../src/bill/BillRecordType';
import { saveParam } from '../core/params';
import type { Form, Session } from '../core/people/session';
import { total } from '../core/records/ledger';
import { get, records, update } from '../core/records/record';
import { sessionOf } from '../everyForm';
import { closeTestShop, logIn, openTestShop } from '../testShop';

const SALE = 'vx-rofa-saveBill';
const ORDER = 'vx-rofa-saveSaleOrder';
const RECHARGE = 'vx-mdm-payForRechargeMoney';

let owner: Session;
let boss: ReturnType<typeof logIn>;
/** He sells and takes debts in, but neither cancels nor refunds. */
let clerk: ReturnType<typeof logIn>;
let sku: Form;
let accountId: number;
let compId: number;

beforeAll(() => {
  openTestShop();
  owner = sessionOf('13800000001');
  boss = logIn();
  clerk = logIn('13800000003');
  const [{ tenantSpuId, colorId, sizeId }] = records('dres_style_detail', {}, owner);
  sku = { tenantSpuId, colorId, sizeId };
  // Without special prices or discounts a piece costs 100, on which all sums below rest.
  const prices = { stdprice1: 100, stdprice2: 100, priceBySku: 0, special: 0, discount: 1 };
  update('dres_style', tenantSpuId, prices, owner);
  accountId = records('account', { shopId: 11, name: '现金' }, owner)[0].id;
});
afterAll(closeTestShop);

const customer = () =>
  boss.ask('vx-mdm-saveCustomer', { userName: randomUUID(), discount: 1 }).val as number;
beforeEach(() => {
  // Some tests set this to '0' to forbid debts, so it has to be put back before the next one.
  saveParam('shop', 11, 'sales_bill_allow_balance', '1', owner);
  compId = customer();
});

/**
 * Money below 0 leaves the drawer; 0 gives no payway at all, so the whole sum stays owed or
 * becomes credit.
 */
const cash = (money: number) =>
  money ? [{ typeId: 1, accountId, money, payFlag: 1, tallyType: 1 }] : [];
/**
 * Paid out of the purse, so it names no account and the drawer doesn't change.
 */
const stored = (money: number) => [{ typeId: 16, money, payFlag: 1, tallyType: 1 }];

/** A sale, or an order, of pieces at 100. */
function goods(num: number, payways: Form[], main: Form = {}, line: Form = {}) {
  const own = { ...sku, num, price: 100, realPrice: 100, money: num * 100, ...line };
  // With num below 0 it is a return, and its total is below 0, too. main comes last, so that a
  // test can set another customer, or the id and ver of a bill to change.
  const head = { hashKey: randomUUID(), shopId: 11, compId, totalMoney: num * 100, ...main };
  return { isPend: 0, main: head, details: [own], payways, fin: {} };
}

/**
 * A CollectionBill without details is what isPayment takes for a payment. It sells nothing, so all
 * its money goes to the customer's debts or credit, or out of it when below 0.
 */
const payment = (money: number, main: Form = {}) => ({
  isPend: 0,
  main: {
    hashKey: randomUUID(),
    shopId: 11,
    compId,
    srcType: BillRecordType.CollectionBill,
    totalMoney: 0,
    ...main,
  },
  details: [],
  payways: cash(money),
  fin: {},
});

const recharge = (money: number, main: Form = {}) => ({
  isPend: 0,
  main: { hashKey: randomUUID(), shopId: 11, compId, rechargeMoney: money, ...main },
  payways: cash(money),
  fin: {},
});

/**
 * Compare it only with an earlier reading, since other tests leave money there.
 */
const inDrawer = () => total('account', accountId);

test.each<[way: string, pay: (by: typeof boss, money: number) => string, debts?: string[]]>([
  ['a payment below 0', (by, money) => by.post(SALE, payment(-money)).msg],
  ['a recharge below 0', (by, money) => by.post(RECHARGE, recharge(-money)).msg],
  [
    'goods that bring too much',
    (by, money) => by.post(SALE, goods(-1, cash(-100 - money))).msg,
    // Elsewhere they never do.
    ['1'],
  ],
])(
  '%s pays out no deposit of an order that still waits, whoever does it',
  (_way, pay, debts = ['1', '0']) => {
    for (const mayOwe of debts) {
      compId = customer();
      saveParam('shop', 11, 'sales_bill_allow_balance', mayOwe, owner);
      // This sale is fully paid, so it leaves neither debt nor credit. The purse then holds 50
      // recharged and 379 of deposit.
      boss.ask(SALE, goods(1, cash(100)));
      boss.ask(RECHARGE, recharge(50));
      const { val: id, billNo } = boss.ask(ORDER, goods(4, cash(379)));
      const before = inDrawer();
      const refused = expect.stringContaining(billNo);
      // Of these 429 only 50 are free: 51 is refused with the order's number, 50 goes out, and
      // then not even 1 is left to pay.
      expect([51, 50, 1].map((money) => pay(boss, money))).toEqual([refused, '', refused]);

      // Cancelled, the order gives it back itself.
      boss.ask('vx-rofa-orderCancellation', { id });
      // The 50 paid out and the deposit of 379 make 429; where goods came back, another 100 went
      // out for them.
      expect(inDrawer() - before).toBeLessThanOrEqual(-429);
      expect(total('balance', compId) + total('stored', compId)).toBe(0);
    }
  },
);

test('what was paid out to one customer isn’t noted later for another one, whose order waits', () => {
  // 400 paid for one piece leave a credit of 300, which the next form pays out.
  boss.ask(SALE, goods(1, cash(400)));
  const form = payment(-300);
  const { val: id, ver } = boss.ask(SALE, form);
  const other = customer();
  const { billNo } = boss.ask(ORDER, goods(4, cash(379), { compId: other }));
  // That the bill had already paid 300 out counts only for its former customer. From the other one
  // it would take 300 out of a deposit of 379.
  const changed = payment(-300, { ...form.main, id, ver, compId: other });
  expect(boss.post(SALE, changed).msg).toContain(billNo);
});

test('a recharge that is spent isn’t paid back out of a deposit', () => {
  const { val: id } = boss.ask(RECHARGE, recharge(100));
  boss.ask(ORDER, goods(4, cash(379)));
  boss.ask(SALE, goods(1, stored(100)));
  // Sent without consent, the first attempt only asks and changes nothing, so the second one finds
  // the same recharge. Where nobody may owe, it is refused instead of asked.
  const cancel = () => boss.post('vx-rofa-finInVipRechargeBill-deleteBill', { id }).msg;
  expect(cancel()).toContain('欠款100元');
  saveParam('shop', 11, 'sales_bill_allow_balance', '0', owner);
  expect(cancel()).toContain('储值已使用');
});

test('what a customer paid of his debts stays, unless somebody takes it back who may cancel sales', () => {
  boss.ask(SALE, goods(4, []));
  const form = payment(400);
  const { val: id, ver } = clerk.ask(SALE, form);
  const change = (money: number, main: Form = {}, by = clerk) =>
    by.post(SALE, payment(money, { ...form.main, id, ver, ...main })).msg;
  const refused = expect.stringContaining('作废');
  // Either change would take money back from the customer who paid: 399 of his 400, or all of it.
  expect([change(1), change(400, { compId: customer() })]).toEqual([refused, refused]);
  expect(clerk.post('vx-mdm-canclePayForCollectMoney', { id }).msg).toContain('权限');
  expect(get('sale', id, owner).payMoney).toBe(400);
  // He still corrects what nobody loses by.
  expect(change(400, { rem: '现金' })).toBe('');
  expect(boss.post('vx-mdm-canclePayForCollectMoney', { id }).msg).toBe('');
});

test.each<[credit: string, leave: () => number, pay: (id: number) => Form]>([
  ['was paid too much', () => boss.ask(SALE, goods(1, cash(400))).val, () => payment(-300)],
  [
    'is settled with another sale',
    () => boss.ask(SALE, goods(1, cash(400))).val,
    (id) => ({
      ...goods(1, cash(-200), { totalMoney: -200 }),
      fin: { verifyBillIds: String(id), verifyMoney: 300 },
    }),
  ],
  [
    'was a deposit, until somebody ended its order',
    () => {
      const { val: id } = boss.ask(ORDER, goods(4, cash(300)));
      // Once the order has ended, its 300 are no longer held as a deposit and become plain credit.
      clerk.ask('vx-rofa-orderDone', { id });
      return id;
    },
    () => payment(-300),
  ],
])('a customer’s credit that %s goes out by who may refund', (_credit, leave, pay) => {
  const id = leave();
  const before = inDrawer();
  expect(clerk.post(SALE, pay(id)).msg).toContain('退款');
  expect(inDrawer()).toBe(before);
  expect(boss.post(SALE, pay(id)).msg).toBe('');
  expect(inDrawer()).toBeLessThan(before);
});

// first is the cash in the boss's return and then the cash in the clerk's change of it, at a piece
// worth 100. With 0 paid out, the 100 become credit; with -100, none is left. The last row changes
// only whose goods they were, so neither money nor credit moves.
test.each<[change: string, first: number, bought: boolean, then: number, refusal: string]>([
  ['credit into cash', 0, true, -100, '退款'],
  ['cash into credit', -100, true, 0, '退款'],
  ['nobody’s goods into credit', 0, false, 0, '退款'],
  ['nobody’s goods that were paid out into a customer’s', -100, false, -100, ''],
])(
  'who may not refund changes a colleague’s return: %s',
  (_change, first, bought, then, refusal) => {
    const buyer = bought ? compId : 0;
    boss.ask(SALE, goods(1, cash(100), { compId: buyer }));
    const { main, ...form } = goods(-1, cash(first), { compId: buyer });
    const { val: id, ver } = boss.ask(SALE, { ...form, main });
    const books = () => [inDrawer(), total('balance', compId) + total('stored', compId)];
    const before = books();
    // The new hashKey marks this as another save than the boss's, whose main is spread here.
    const change = { ...main, id, ver, compId, hashKey: randomUUID() };
    expect(clerk.post(SALE, { ...form, payways: cash(then), main: change }).msg).toContain(refusal);
    // Holds for the refused changes and for the last one alike.
    expect(books()).toEqual(before);
  },
);

// Each form leaves 300 more than its goods cost when it is given 400, which is why the payment
// takes 100 off.
test.each<[string, string, (money: number) => Form, string]>([
  ['a sale', SALE, (money) => goods(1, cash(money)), 'vx-rofa-cancellationBill'],
  ['an order', ORDER, (money) => goods(1, cash(money)), 'vx-rofa-orderCancellation'],
  ['a payment', SALE, (money) => payment(money - 100), 'vx-mdm-canclePayForCollectMoney'],
])(
  'who cancels %s hears what its customer has spent of the money that goes back',
  (_what, save, form, cancel) => {
    const paid = (money: number) => boss.ask(save, form(money)).val as number;
    // Consent is the text of the question itself, sent back with the same request.
    const end = (id: number, consent?: string) => boss.post(cancel, { id, consent });
    // As long as he has all of it, there is nothing to ask, nor where it had also paid an older debt.
    expect(end(paid(400)).msg).toBe('');
    boss.ask(SALE, goods(1, []));
    const { val: order } = boss.ask(ORDER, goods(3, cash(300)));
    expect(end(paid(400)).msg).toBe('');
    boss.ask('vx-rofa-orderCancellation', { id: order });
    // The order is cancelled and the older debt paid, so the purse starts from 0 again for what
    // follows.
    boss.ask(SALE, payment(100));

    const id = paid(400);
    // Of the credit of 300 only 50 are left, so cancelling, which takes the 300 back, leaves a
    // debt of 250.
    boss.ask(RECHARGE, recharge(-250));
    const before = inDrawer();
    const { msg } = end(id);
    expect(msg).toBe('余额已使用，客户将欠款250元。\n是否继续？');
    expect(inDrawer()).toBe(before);
    expect(end(id, msg).msg).toBe('');
    expect(total('balance', compId) + total('stored', compId)).toBe(-250);

    // The former customer now owes 250, which would distort the last case.
    compId = customer();
    const spent = paid(400);
    boss.ask(RECHARGE, recharge(-250));
    // Set only after the money is spent: now the debt can't be agreed to, and the cancellation is
    // refused outright.
    saveParam('shop', 11, 'sales_bill_allow_balance', '0', owner);
    expect(end(spent).msg).toBe('储值已使用，不能撤回');
  },
);
