/*
 * Checks that money a shop has been paid can't be taken out again by changing the bill, and that
 * honest corrections still go through. Three people act on one test shop: a boss, a clerk who may
 * change bills but not cancel them, and a trainee who only sells. Many cases run through
 * `corrected`, which saves a bill, changes it as the same person, and reports the refusal and what
 * the cash account lost. Shop and customers are shared by all the tests, so they compare
 * differences or make customers of their own.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { BillRecordType } from '../../src/bill/BillRecordType';
import { Features } from '../../src/core/rights/Features';
import { saveParam } from '../core/params';
import type { Form, Session } from '../core/people/session';
import { post, total } from '../core/records/ledger';
import { dateText, get, insert, records, update } from '../core/records/record';
import { closeTestShop, logIn, openTestShop } from '../testShop';

/**
 * Used where records are prepared directly, without going through a login.
 */
const OWNER: Session = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

const SALE = 'vx-rofa-saveBill';
const ORDER = 'vx-rofa-saveSaleOrder';
const RECHARGE = 'vx-mdm-payForRechargeMoney';
const CARD = 'vx-rofa-timesCardRecharge-saveBill';

let boss: ReturnType<typeof logIn>;
/** He may change what is saved, but cancel nothing. */
let clerk: ReturnType<typeof logIn>;
/** He only sells. */
let trainee: ReturnType<typeof logIn>;
/**
 * One colour and size of a style, which `goods` sells in every bill.
 */
let sku: Form;
/**
 * Ids of the shop's accounts by their names, such as 现金 for the drawer.
 */
let accounts: Record<string, number>;
let compId: number;
/**
 * Nobody recharges him in these tests, so a debt of his stays a debt. The usual customer gets 500
 * in one of them, which could pay for what is meant to be owed.
 */
let penniless: number;
let friend: number;

beforeAll(() => {
  openTestShop();
  boss = logIn();
  clerk = logIn('13800000003');
  trainee = logIn('13800000005');
  const of = (who: typeof boss) =>
    get('role', Number(get('hr_staff', who.record.userId, OWNER).roleIds), OWNER);
  const { chargeEdit, chargeAdd, charge } = Features.customer;
  const { id, funcs } = of(clerk);
  // Only the right to cancel orders is taken away here. The cases below also count on the clerk's
  // role not having the other cancelling rights.
  const mayNotCancel = (funcs as Form[]).filter(
    (right) => right.id !== Features.saleOrder.invalidate,
  );
  update('role', id, { funcs: [...mayNotCancel, { id: chargeEdit }] }, OWNER);
  const role = of(trainee);
  // Without these the trainee couldn't save a recharge or a visit pass at all, and the cases would
  // fail before the change that they are about.
  const more = [chargeAdd, charge, Features.timesCard.timesCard].map((code) => ({ id: code }));
  update('role', role.id, { funcs: [...(role.funcs as Form[]), ...more] }, OWNER);
  [sku] = boss.ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 1 }).rows as Form[];
  const prices = { stdprice1: 69, stdprice2: 69, priceBySku: 0, special: 0, discount: 1 };
  // Fixes the style at 69 without any discount, so that the 69 that `goods` sends is its regular
  // price.
  update('dres_style', sku.tenantSpuId, prices, OWNER);
  const found = boss.ask('vx-fin-acct-list-by-tenantReal', { shopId: 11 }).rows as Form[];
  // `id` is already the clerk's role here, hence the other name.
  accounts = Object.fromEntries(found.map(({ name, id: own }) => [name, own]));
  compId = boss.ask('vx-mdm-saveCustomer', { userName: '熟客', discount: 1 }).val;
  penniless = boss.ask('vx-mdm-saveCustomer', { userName: '新客', discount: 1 }).val;
  friend = boss.ask('vx-mdm-saveCustomer', { userName: '朋友', discount: 1 }).val;
});
afterAll(closeTestShop);

const cash = (money: number) => ({
  typeId: 1,
  accountId: accounts.现金,
  money,
  payFlag: 1,
  tallyType: 1,
});
/**
 * `payFlag` 0 marks a payment that was asked for and hasn't arrived. It must not count as money
 * the shop has.
 */
const phone = (money: number) => ({
  typeId: 16384,
  accountId: accounts.扫码收款,
  money,
  payFlag: 0,
  tallyType: 2,
});
const wallet = (money: number) => ({ ...cash(money), typeId: 256, accountId: accounts.微信 });
/**
 * Names no account, since it is paid from the customer's balance and no drawer gets anything.
 */
const stored = (money: number) => ({ typeId: 16, money, payFlag: 1, tallyType: 1 });

/** A sale, or an order, of pieces at 69. */
function goods(num: number, payways: Form[], main: Form = {}) {
  const { tenantSpuId, colorId, sizeId } = sku;
  const money = num * 69;
  const line = { tenantSpuId, colorId, sizeId, num, price: 69, realPrice: 69, money };
  // `main` comes last, so a case can replace the customer or the total, and a change can bring the
  // id, version and key of the saved bill.
  const head = { hashKey: randomUUID(), shopId: 11, compId, totalMoney: money, ...main };
  return { isPend: 0, main: head, details: [line], payways, fin: { balance: 0 } };
}

const recharge = (money: number, main: Form = {}) => ({
  isPend: 0,
  main: { hashKey: randomUUID(), shopId: 11, compId, rechargeMoney: money, ...main },
  payways: money ? [cash(money)] : [],
  fin: {},
});

/** One of a friend, who tells its code. */
function voucher() {
  // A new code for each call, so that no case meets a voucher that an earlier one has used up.
  const code = randomUUID();
  const sold = { code, title: '团购券', dealMarketPrice: 69, count: 1, flag: 1 };
  const { id } = insert('grouponCoupon', sold, OWNER);
  return { deductionMoney: 69, coupons: [{ coupon: { id, code }, useCount: 1 }] };
}

/** A pass of ten visits. */
function pass(payways: Form[], main: Form = {}) {
  // The card is made on the first call and found by its title afterwards, so all passes are of the
  // same card.
  const [known] = records('offeredCard', { title: '洗衣卡' }, OWNER);
  const card = { title: '洗衣卡', price: 100, times: 10, flag: 1, servGoods: {}, shopIds: '-1' };
  const { id: timesCardId } = known ?? insert('offeredCard', card, OWNER);
  return {
    main: { hashKey: randomUUID(), shopId: 11, compId, totalMoney: 100, ...main },
    details: [{ timesCardId, price: 100, num: 1, money: 100 }],
    payways,
  };
}

/**
 * Gets the id, version and `hashKey` of the saved bill and builds the form that is sent in its
 * place.
 */
type Change = (main: Form) => Form;

/** What of the drawer is left after somebody has changed what he had just been paid. */
function corrected(who: typeof boss, method: string, first: Form, change: Change) {
  const { val: id, ver } = who.ask(method, first);
  // Read after the first save, so that `lost` is the work of the change alone: 69 moved to another
  // account gives 69, a deposit raised from 5 to 50 gives -45, and a refusal gives 0.
  const before = total('account', accounts.现金);
  const { hashKey } = first.main;
  // Goes back with the first form's `hashKey`, so it counts as the same bill being corrected.
  // `post` is used because the refusal's text is wanted.
  const { msg } = who.post(method, change({ id, ver, hashKey }));
  return { id, msg, lost: before - total('account', accounts.现金) };
}

const paidSale = () => goods(1, [cash(69)]);

// The bills are functions for two reasons: the table is built before `beforeAll` has filled
// `accounts` and `sku`, and each person needs a bill with a key of its own. In the rows with 138
// in cash for one piece the money looks unchanged, but of a stranger's payment only the price of
// the goods counts as kept, which falls from 138 to 69.
test.each<[string, string, () => Form, Change]>([
  ['a phone that never pays', SALE, paidSale, (main) => goods(1, [phone(69)], main)],
  ['1 in cash and a phone', SALE, paidSale, (main) => goods(1, [cash(1), phone(68)], main)],
  ['a debt', SALE, paidSale, (main) => goods(1, [], main)],
  [
    'fewer goods',
    SALE,
    () => goods(2, [cash(138)], { compId: 0 }),
    (main) => goods(1, [cash(69)], { ...main, compId: 0 }),
  ],
  [
    'fewer goods, and change for the rest',
    SALE,
    () => goods(2, [cash(138)], { compId: 0 }),
    (main) => goods(1, [cash(138)], { ...main, compId: 0 }),
  ],
  [
    'the credit of a friend',
    SALE,
    () => goods(2, [cash(138)], { compId: 0 }),
    (main) => goods(1, [cash(138)], main),
  ],
  [
    'a voucher',
    SALE,
    () => goods(1, [cash(69)], { compId: 0 }),
    (main) => ({ ...goods(1, [], { ...main, compId: 0 }), billGroupon: voucher() }),
  ],
  [
    'a voucher that is free again',
    SALE,
    () => ({ ...goods(1, [], { compId: 0 }), billGroupon: voucher() }),
    (main) => goods(1, [phone(69)], { ...main, compId: 0 }),
  ],
  [
    'the stored money of a friend',
    SALE,
    () => {
      boss.ask(RECHARGE, recharge(69, { compId: friend }));
      return goods(1, [cash(69)], { compId: 0 });
    },
    (main) => goods(1, [stored(69)], { ...main, compId: friend }),
  ],
  ['a smaller deposit', ORDER, () => goods(1, [cash(50)]), (main) => goods(1, [cash(5)], main)],
  ['no deposit', ORDER, () => goods(1, [cash(50)]), (main) => goods(1, [], main)],
  ['a smaller recharge', RECHARGE, () => recharge(200), (main) => recharge(5, main)],
])('who may not cancel doesn’t turn money into %s', (_what, method, first, change) => {
  // Being allowed to change bills doesn't help here: the clerk is refused just as the trainee is,
  // and the drawer stays as it was.
  for (const who of [clerk, trainee]) {
    expect(corrected(who, method, first(), change)).toMatchObject({
      msg: expect.stringContaining('作废'),
      lost: 0,
    });
  }
  // The same change by someone who may cancel goes through, which shows that the form itself was
  // valid.
  expect(corrected(boss, method, first(), change).msg).toBe('');
});

test.each<[string, string, () => Form, Change]>([
  ['another account', SALE, paidSale, (main) => goods(1, [wallet(69)], main)],
  ['the customer’s own money', SALE, paidSale, (main) => goods(1, [stored(69)], main)],
  ['a deposit on another account', ORDER, paidSale, (main) => goods(1, [wallet(69)], main)],
])('who may change bills moves money to %s, who only sells leaves it where it lies', (...given) => {
  const [, method, first, change] = given;
  // Gives the customer enough for the row that pays with his stored money.
  boss.ask(RECHARGE, recharge(500));
  // The shop keeps the same 69, only not in the drawer, so `lost` is 69 although nothing was given
  // back.
  expect(corrected(clerk, method, first(), change)).toMatchObject({ msg: '', lost: 69 });
  expect(corrected(trainee, method, first(), change)).toMatchObject({
    msg: expect.stringContaining('权限'),
    lost: 0,
  });
});

// The last column is what the drawer gains. It is 0 where only a phone is asked to pay, as nothing
// has come in yet.
test.each<[string, string, () => Form, Change, number]>([
  ['another piece', SALE, paidSale, (main) => goods(2, [cash(138)], main), 69],
  ['what was owed', SALE, () => goods(1, []), (main) => goods(1, [cash(69)], main), 69],
  [
    'cash in place of a phone',
    SALE,
    () => goods(1, [phone(69)]),
    (main) => goods(1, [cash(69)], main),
    69,
  ],
  [
    'a phone in place of a debt',
    SALE,
    () => goods(1, [], { compId: penniless }),
    (main) => goods(1, [phone(69)], { ...main, compId: penniless }),
    0,
  ],
  ['more of a deposit', ORDER, () => goods(1, [cash(5)]), (main) => goods(1, [cash(50)], main), 45],
  ['more of a recharge', RECHARGE, () => recharge(5), (main) => recharge(50, main), 45],
])('who has just saved it corrects it: %s', (_what, method, first, change, more) => {
  for (const who of [clerk, trainee]) {
    // `0 - more` and not `-more`: for 0 the latter is -0, which the matcher tells apart from 0.
    expect(corrected(who, method, first(), change)).toMatchObject({ msg: '', lost: 0 - more });
  }
});

test('an order of somebody unknown ends with its deposit only by who may give that back', () => {
  // Somebody unknown has no balance that could take the deposit, so ending the order means handing
  // out the 50.
  const { val: id } = clerk.ask(ORDER, goods(1, [cash(50)], { compId: 0 }));
  const before = total('account', accounts.现金);
  const end = (by: typeof boss) => by.post('vx-rofa-orderDone', { id }).msg;
  // The parts of the array are worked out in order, so the drawer is read after the attempt and
  // shows that a refused end moved nothing.
  expect([end(clerk), total('account', accounts.现金)]).toEqual([
    expect.stringContaining('退款'),
    before,
  ]);
  // The boss ends the very same order, which also shows that the clerk's attempt left it open.
  expect([end(boss), total('account', accounts.现金)]).toEqual(['', before - 50]);
});

test('a visit pass that was paid doesn’t become one that a phone is to pay', () => {
  // The price stays 100, but the phone's 100 haven't arrived, so what the shop has would fall from
  // 100 to 0.
  const change: Change = (main) => pass([phone(100)], main);
  expect(corrected(clerk, CARD, pass([cash(100)]), change)).toMatchObject({
    msg: expect.stringContaining('作废'),
    lost: 0,
  });
});

test('only a sale that never counted as sold is taken back by who made it', () => {
  const cancel = (id: number) => clerk.post('vx-rofa-cancellationBill', { id }).msg;
  // Saved with nothing but a waiting phone payment, so it hasn't counted as sold so far.
  const unpaid = clerk.ask(SALE, goods(1, [phone(69)])).val;
  const his = { compId: penniless };
  const byPhone: Change = (main) => goods(1, [phone(69)], { ...main, ...his });
  // Starts as a debt, which already counts as sold. Asking a phone for the money later doesn't
  // undo that, so the clerk can't cancel it, and the list still shows it as sold.
  const owed = corrected(clerk, SALE, goods(1, [], his), byPhone);
  expect(owed.msg).toBe('');
  expect([cancel(unpaid), cancel(owed.id)]).toEqual(['', expect.stringContaining('权限')]);
  const listed = clerk.ask('vx-rofa-sales-bill-list', { srcType: BillRecordType.NormalBill }).rows;
  expect(listed.find(({ id }: Form) => id === owed.id).isSold).toBe(true);
});

test('what a customer has spent of a bill isn’t given to the next one by moving it', () => {
  const customer = () =>
    boss.ask('vx-mdm-saveCustomer', { userName: randomUUID(), discount: 1 }).val as number;
  const benefits = { giftMoney: 69, score: 0 };
  const rank = { name: '金卡', price: 100, effectiveMonths: 1, benefits };
  const { val: svipId } = boss.ask('vx-rofa-svip-save', rank);
  const sold = (main: Form) => ({ ...recharge(100, { svipId, price: 100, ...main }) });
  const moved = (
    method: string,
    form: (main: Form) => Form,
    spends: boolean,
    by: typeof boss = clerk,
  ) => {
    // New customers each time: money left from an earlier round would cover the 69 and hide that
    // the bill's own gift was spent.
    const [first, next] = [customer(), customer()];
    const given = form({ hashKey: randomUUID(), compId: first });
    const { val: id, ver } = clerk.ask(method, given);
    // With `spends` the first customer uses 69 before the bill is moved to the next one; without
    // it the same move has to succeed.
    if (spends) clerk.ask(SALE, goods(1, [stored(69)], { compId: first }));
    return by.post(method, form({ hashKey: given.main.hashKey, id, ver, compId: next })).msg;
  };
  const refusal = expect.stringContaining('已使用');
  const RANK = 'vx-rofa-svipBill-saveBill';
  expect([moved(RANK, sold, true), moved(RANK, sold, false)]).toEqual([refusal, '']);

  // Where nobody may owe, that goes for his own money, too.
  const collected = (main: Form) => ({
    ...recharge(69, { srcType: BillRecordType.CollectionBill, totalMoney: 0, ...main }),
    details: [],
  });
  const charged = (main: Form) => recharge(69, main);
  // While customers may owe, the boss can move even a spent payment; the first customer is then
  // left with a debt.
  expect(moved(SALE, collected, true, boss)).toBe('');
  // From here on nobody may owe. This check comes before the one for rights, so the boss is
  // refused as well.
  saveParam('shop', 11, 'sales_bill_allow_balance', '0', OWNER);
  for (const [method, form] of [
    [SALE, collected],
    [RECHARGE, charged],
  ] as const) {
    expect([true, false].map((spends) => moved(method, form, spends, boss))).toEqual([refusal, '']);
  }
  // Cancelling follows the same rule as moving: refused while the 69 are spent, possible once the
  // sale that used them is cancelled.
  const own = { compId: customer(), hashKey: randomUUID() };
  const { val: id } = clerk.ask(SALE, collected(own));
  const { val: spent } = clerk.ask(SALE, goods(1, [stored(69)], { compId: own.compId }));
  const cancel = () => boss.post('vx-mdm-canclePayForCollectMoney', { id }).msg;
  expect(cancel()).toEqual(refusal);
  boss.ask('vx-rofa-cancellationBill', { id: spent });
  expect(cancel()).toBe('');
  // Put back because later tests use the same shop, and one of them saves a debt.
  saveParam('shop', 11, 'sales_bill_allow_balance', '1', OWNER);
});

// All of these are paid in advance, so the money belongs to the customer. A plain sale isn't among
// them: the trainee may move one, as the last test shows. `compId: 0` stands before `...main` so
// that the change can still name a customer.
test.each<[what: string, method: string, first: (main: Form) => Form]>([
  ['a recharge', RECHARGE, (main) => recharge(100, main)],
  ['a paid order', ORDER, (main) => goods(1, [cash(69)], main)],
  ['a visit pass', CARD, (main) => pass([cash(100)], main)],
  ['an order of somebody unknown', ORDER, (main) => goods(1, [cash(69)], { compId: 0, ...main })],
])('who only sells makes %s nobody else’s', (_what, method, first) => {
  const friend = boss.ask('vx-mdm-saveCustomer', { userName: randomUUID(), discount: 1 }).val;
  const change: Change = (main) => first({ ...main, compId: friend });
  expect(corrected(trainee, method, first({}), change).msg).toContain('权限');
  // A fresh bill for the boss, as `first` makes a new key with every call.
  expect(corrected(boss, method, first({}), change).msg).toBe('');
});

test('a visit pass that is moved takes all its visits along, and a used one stays', () => {
  const friend = boss.ask('vx-mdm-saveCustomer', { userName: randomUUID(), discount: 1 }).val;
  const visits = (custId: number) =>
    (boss.ask('vx-rofa-custTimesCard-list', { compId: custId, flag: 1 }).rows as Form[]).map(
      ({ id, remainTimes }) => [id, remainTimes],
    );
  const toFriend: Change = (main) => pass([cash(100)], { ...main, compId: friend });
  const { id, msg } = corrected(boss, CARD, pass([cash(100)]), toFriend);
  expect(msg).toBe('');
  // The pass keeps its id and all ten visits; only its holder changes.
  expect(visits(friend)).toEqual([[id, 10]]);
  expect(visits(compId)).not.toContainEqual([id, 10]);

  const form = pass([cash(100)]);
  const { val: used, ver } = boss.ask(CARD, form);
  // Books one used visit straight into the ledger under an empty record, which leaves 9 of 10.
  post(insert('scoreChange', {}, OWNER).id, dateText(), [{ what: 'uses', a: used, num: -1 }]);
  const { hashKey } = form.main;
  // Even the boss is refused, since the visit was used by the one who holds the pass now.
  expect(boss.post(CARD, toFriend({ id: used, ver, hashKey })).msg).toContain('已使用');
  expect(visits(compId)).toContainEqual([used, 9]);
});

test('what a stranger has paid for dear goods doesn’t settle a friend’s debt beside cheap ones', () => {
  const friend = boss.ask('vx-mdm-saveCustomer', { userName: randomUUID(), discount: 1 }).val;
  // Four pieces, so 4 × 69 = 276 are owed.
  const { val: debt } = boss.ask(SALE, goods(4, [], { compId: friend }));
  // Both bills take 345 in cash, so the sums alone show nothing. But the goods shrink from 345 to
  // 69, and the other 276 would pay the friend's debt with the stranger's money.
  const settling: Change = (main) => ({
    ...goods(1, [cash(5 * 69)], { ...main, compId: friend, totalMoney: 5 * 69 }),
    fin: { balance: 0, verifyBillIds: String(debt) },
  });
  const stranger = goods(5, [cash(5 * 69)], { compId: 0 });
  expect(corrected(trainee, SALE, stranger, settling).msg).toContain('作废');
});

test('points of a sale that were spent stay with it', () => {
  const customer = () =>
    boss.ask('vx-mdm-saveCustomer', { userName: randomUUID(), discount: 1 }).val as number;
  const [first, next] = [customer(), customer()];
  // Ten pieces for 690 earn the first customer points, which the move would take from him and give
  // to the next.
  const form = goods(10, [cash(690)], { compId: first });
  const { val: id, ver } = trainee.ask(SALE, form);
  const correct = () =>
    trainee.post(SALE, { ...form, main: { ...form.main, id, ver, compId: next } }).msg;
  const spent = insert('scoreChange', { custId: first, score: -600 }, OWNER);
  // With 600 points gone he has fewer than the sale gave him, so it can't be moved.
  post(spent.id, dateText(), [{ what: 'score', a: first, num: -600 }]);
  expect(correct()).toContain('已使用');
  // Booking an empty list under the same id takes the earlier entry away. The points are there
  // again, and the same change now succeeds.
  post(spent.id, dateText(), []);
  expect(correct()).toBe('');
});
