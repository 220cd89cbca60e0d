import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { BillCustomPayModelType } from '../../src/bill/BillCustomPayModelType';
import { BillRecordType } from '../../src/bill/BillRecordType';
import { divide, plus, times } from '../../src/core/numbers/DecimalMath';
import { saveParam } from '../core/params';
import type { Form, Session } from '../core/people/session';
import { total } from '../core/records/ledger';
import { annotate, dateText, get, insert } from '../core/records/record';
import { payByScan } from '../demo/payByScan';
import { walletOf } from '../finance/wallet';
import { testCoupon } from '../testCoupon';
import { closeTestShop, logIn, openTestShop } from '../testShop';

const SAVE = 'vx-rofa-saveBill';
const CANCEL = 'vx-rofa-cancellationBill';
const BOSS = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

let ask: ReturnType<typeof logIn>['ask'];
let goods: Form[];
let accountId: number;
let card: number;
let coupon: number;

beforeAll(() => {
  openTestShop();
  ({ ask } = logIn());
  const { rows } = ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 60 });
  goods = (rows as Form[]).filter(
    ({ tenantSpuId }, index, all) =>
      all.findIndex((other) => other.tenantSpuId === tenantSpuId) === index,
  );
  const accounts = ask('vx-fin-acct-list-by-tenantReal', { shopId: 11 }).rows as Form[];
  accountId = accounts.find(({ name }) => name === '现金')?.id;
  card = accounts.find(({ acctType }) => acctType === 13)?.id;
  coupon = ask('vx-rofa-saveCoup', testCoupon(10)).val;
  const tenPercent = { execType: 31, execOther: [{ num: 100, value: 10 }] };
  ask('vx-act-billedCashPlan-save', { execVal: tenPercent, roundMode: -1 });
  const { id, flag } = ask('vx-act-billedCashPlan-get');
  if (flag !== 1) ask('vx-act-billedCashPlan-enable', { id });
  const rules = [{ treshold: 400, coupons: [{ id: coupon, num: 1 }] }];
  ask('vx-rofa-billedCoupsPlan-save', { rules });
  const off = { flag: false, couponFlag: false, scoreFlag: false, giftMoneyFlag: false };
  const none = { ...off, coupon: [], score: 0, giftMoney: 0, delayDays: 0 };
  const consume = { flag: true, giftMoneyFlag: true, giftMoney: 5 };
  const rewards = ['referral', 'consume', 'recharge'].map((key) => ({
    ...none,
    key,
    ...(key === 'consume' && consume),
  }));
  ask('vx-rofa-referral-rewardConfig-save', { roundMode: '-1', rewards });
  const { id: welcome } = ask('vx-rofa-getNewUserCouponPlan');
  if (welcome) ask('vx-rofa-disableNewUserCouponPlan', {}, { id: welcome });
});
afterAll(closeTestShop);

/** Pieces of one of the shop's styles. */
const pieces = (style: number, num: number, price = 100): Form => {
  const { tenantSpuId, colorId, sizeId } = goods[style];
  return { tenantSpuId, colorId, sizeId, num, price, realPrice: price, money: times(num, price) };
};

const newCustomer = (referrerId = 0) =>
  ask('vx-mdm-saveCustomer', { userName: `客人${randomUUID()}`, referrerId }).val as number;

const cash = (money: number) =>
  money ? [{ typeId: 1, accountId, money, payFlag: 1, tallyType: 1 }] : [];

function save(compId: number, details: Form[], paid: number, more: Form = {}) {
  const { main, ...parts } = more;
  const totalMoney = plus(0, ...details.map(({ money }) => money));
  const head = { hashKey: randomUUID(), shopId: 11, compId, totalMoney, ...main };
  const gifts = { giveBilledCash: 1, giveCoupons: 1 };
  const form = { isPend: 0, main: head, details, payways: cash(paid), fin: {}, ...gifts, ...parts };
  return ask(SAVE, form).val as number;
}

const collect = (compId: number, money: number, more: Form = {}) =>
  save(compId, [], money, { main: { srcType: 8 }, ...more });

const load = (id: number) => ask('vx-rofa-getBillFull', { id });

/** So many pieces of a sale's first line come back on its own page, with all that belongs to them. */
function giveBack(id: number, num: number, paidOut?: number) {
  const { main, details } = load(id);
  const [{ id: relBillDetId, num: sold, returnNum, moneyForReturn, ...line }] = details;
  const realPrice = divide(moneyForReturn, sold - returnNum);
  const money = -Math.round(times(num, realPrice) * 100) / 100;
  const back = { ...line, relBillDetId, num: -num, realPrice, money };
  const isLast = num === sold - returnNum;
  const { hasRefundableCoupons, billGivenCoupons, billedCash } = load(id);
  const ticks = {
    returnUsedCoupons: isLast && hasRefundableCoupons,
    deleteGrantCoupons: isLast && billGivenCoupons.length > 0,
    deleteBilledCash: billedCash && true,
  };
  const head = { srcType: 9, relBillId: id };
  return save(main.compId, [back], paidOut ?? money, { main: head, ...ticks });
}

const unpaid = (...ids: number[]) => ids.map((id) => load(id).main.unpaidMoney);
const coupons = (compId: number) =>
  ask('vx-rofa-salesbill-usableCoups', { main: { compId }, details: [] }).usableCoups as Form[];

test('the shop pays out no money that it never got, whichever goods on credit are exchanged', () => {
  const compId = newCustomer();
  const first = save(compId, [pieces(0, 2), pieces(2, 3)], 0);
  const second = save(compId, [pieces(0, -1), pieces(1, 2)], 100);
  expect(unpaid(first, second)).toEqual([400, 100]);
  save(compId, [pieces(2, -1)], 0);
  expect(unpaid(first, second)).toEqual([300, 100]);
  expect(load(second).waysBack).toMatchObject([{ money: 100 }]);
});

test('what was bought since comes back on a bill of its own: an earlier return would leave its debt', () => {
  const compId = newCustomer();
  save(compId, [pieces(0, 2)], 200);
  const main = { id: save(compId, [pieces(0, -1)], -100) };
  const since = save(compId, [pieces(0, 1)], 0);
  const returned = (num: number) => save(compId, [pieces(0, -num)], -100 * num, { main });
  expect(() => returned(3)).toThrow('由后来的单据');
  returned(2);
  save(compId, [pieces(0, -1)], 0);
  expect(unpaid(since)).toEqual([0]);
});

test('goods that came back stay those of their own sale when the bill is corrected, whatever is free by then', () => {
  const compId = newCustomer();
  const dear = save(compId, [pieces(0, 1)], 100);
  const cheap = save(compId, [pieces(0, 1, 40)], 40);
  const refund = giveBack(cheap, 1);
  const id = save(compId, [pieces(0, -1)], -100);
  ask(CANCEL, { id: refund });
  save(compId, [pieces(0, -1)], -100, { main: { id, rem: '改备注' } });
  expect([dear, cheap].map((sale) => load(sale).details[0].returnNum)).toEqual([1, 0]);
});

test('gift money pays the goods of its own bill, and not the debts that this settles', () => {
  const compId = newCustomer();
  save(compId, [pieces(2, 2)], 200);
  const debt = save(compId, [pieces(0, 3)], 0);
  const gifts = [
    { typeId: BillCustomPayModelType.storedGiftPay, money: 20, payFlag: 1, tallyType: 1 },
  ];
  const fin = { verifyMoney: -300, verifyBillIds: String(debt) };
  const own = save(compId, [pieces(1, 1)], 0, { main: { totalMoney: 400 }, payways: gifts, fin });
  const giftsBack = [debt, own].map((id) => load(id).waysBack.map(({ money }: Form) => money));
  expect(giftsBack).toEqual([[], [20]]);
});

test('a sale’s page says what is left of it, also after another size and a new piece by an offer', () => {
  const { val: actId } = ask('vx-act-saveFull', {
    actName: '满100减20',
    shopIds: '-1',
    spuRange: 3,
    spuList: [{ spuId: goods[2].tenantSpuId }],
    ruleType: 2,
    execVal: { execType: 22, execOther: [{ num: '100', value: '20' }] },
    startDate: `${dateText()} 00:00:00`,
    endDate: `${dateText()} 23:59:59`,
  });
  const compId = newCustomer();
  const none = { giveBilledCash: 0, giveCoupons: 0 };
  const sale = save(compId, [pieces(1, 2)], 200, none);
  const { large } = sizesAt(100);
  const offer = { actIds: [actId], main: { totalMoney: 80 }, ...none };
  save(compId, [pieces(1, -1), large, pieces(2, 1)], 80, offer);
  ask('vx-act-disable', { id: actId });
  expect(load(sale).details[0]).toMatchObject({ returnNum: 1, moneyForReturn: 100 });
});

test('a sale that is done with brings nothing new by the key of its save', () => {
  const compId = newCustomer();
  const main = { hashKey: randomUUID() };
  const none = { giveBilledCash: 0, giveCoupons: 0 };
  const id = save(compId, [pieces(0, 4)], 400, { main, ...none });
  vi.useFakeTimers({ toFake: ['Date'] });
  vi.advanceTimersByTime(11 * 60_000);
  save(compId, [pieces(0, 4)], 400, { main: { ...main, id } });
  vi.useRealTimers();
  expect([total('gift', compId), coupons(compId)]).toEqual([0, []]);
});

test('the coupon for a debt that was paid goes with the payment', () => {
  const compId = newCustomer();
  save(compId, [pieces(0, 4)], 0);
  const payment = collect(compId, 400);
  const paid = coupons(compId).length;
  ask(CANCEL, { id: payment });
  expect([paid, coupons(compId).length]).toEqual([1, 0]);
});

test('a coupon is spent as long as its customer has goods of the sale', () => {
  const compId = newCustomer();
  save(compId, [pieces(0, 4)], 400);
  const [{ coupId, mineId }] = coupons(compId);
  const couponKeys = [{ coupId, mineId }];
  const sale = save(compId, [pieces(1, 2)], 190, { couponKeys, main: { totalMoney: 190 } });
  const first = giveBack(sale, 1);
  giveBack(sale, 1);
  const allBack = coupons(compId).length;
  ask(CANCEL, { id: first });
  expect([allBack, coupons(compId).length]).toEqual([1, 0]);
});

/** Somebody with a coupon for 10, and how he buys with it. */
function couponHolder(bought = 4) {
  const compId = newCustomer();
  save(compId, [pieces(0, bought)], 100 * bought);
  const [{ coupId, mineId }] = coupons(compId);
  const buyAll = (details: Form[], id?: number, paid?: number) => {
    const totalMoney = Math.max(0, plus(-10, ...details.map(({ money }) => money)));
    const more = { couponKeys: [{ coupId, mineId }], main: { id, totalMoney } };
    return save(compId, details, paid ?? totalMoney, more);
  };
  const buy = (price: number, id?: number, paid?: number) =>
    buyAll([pieces(1, 1, price)], id, paid);
  const bringBack = (details: Form[], paid: number, id?: number) =>
    save(compId, details, paid, { main: { id } });
  return { compId, buy, buyAll, bringBack, hasCoupon: () => coupons(compId).length > 0 };
}

/** A piece of what he buys with it, as it comes back, and others of its style that are listed at 100. */
function sizesAt(price: number) {
  const { rows } = ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 60 });
  const small: Form = { ...pieces(1, -1, 90), price: 100 };
  const [large, larger] = (rows as Form[])
    .filter(({ tenantSpuId, id }) => tenantSpuId === small.tenantSpuId && id !== goods[1].id)
    .map(({ colorId, sizeId }) => ({ ...pieces(1, 1, price), price: 100, colorId, sizeId }));
  return { small, large, larger };
}

const back = ({ num, money, ...line }: Form) => ({ ...line, num: -num, money: -money });

function cancelReturn(id: number) {
  const { msg: consent } = logIn().post(CANCEL, { id });
  if (consent) ask(CANCEL, { id, consent });
}

test.each([
  ['is cancelled', (sale: number) => ask(CANCEL, { id: sale, returnUsedCoupons: true })],
  ['comes back', (sale: number) => giveBack(sale, 1)],
])(
  'a coupon that paid two sales, since a return was cancelled, isn’t free when one of them %s',
  (_, end) => {
    const { buy, hasCoupon } = couponHolder();
    const first = buy(100);
    const back = giveBack(first, 1);
    const second = buy(50);
    cancelReturn(back);
    end(second);
    const isFree = hasCoupon();
    giveBack(first, 1);
    expect([isFree, hasCoupon()]).toEqual([false, true]);
  },
);

test('a coupon that paid two sales is free once the goods of both are back, also those of the first one first', () => {
  const { buy, hasCoupon } = couponHolder();
  const first = buy(100);
  const back = giveBack(first, 1);
  const second = buy(50);
  cancelReturn(back);
  giveBack(first, 1);
  const isFree = hasCoupon();
  giveBack(second, 1);
  expect([isFree, hasCoupon()]).toEqual([false, true]);
});

test.each([
  ['another size costs what the first one did', 90],
  ['another size costs its own price', 100],
])('a coupon is spent until other goods come for those that it paid: %s', (_case, price) => {
  const { buy, bringBack, hasCoupon } = couponHolder();
  buy(100);
  const { small, large } = sizesAt(price);
  bringBack([small, large], price - 90);
  const isFree = hasCoupon();
  bringBack([back(large), pieces(2, 1)], 100 - price);
  expect([isFree, hasCoupon()]).toEqual([false, true]);
});

test('a coupon stays spent while another size is owed for what the first one was', () => {
  const { buy, bringBack, hasCoupon } = couponHolder();
  buy(100, undefined, 0);
  const { small, large } = sizesAt(90);
  bringBack([small, large], 0);
  const isFree = hasCoupon();
  bringBack([back(large)], 0);
  expect([isFree, hasCoupon()]).toEqual([false, true]);
});

test('the first of two sales that one coupon paid can be changed, and keeps its money off', () => {
  const { buy, hasCoupon } = couponHolder();
  const first = buy(100);
  const returned = giveBack(first, 1);
  const second = buy(50);
  cancelReturn(returned);
  buy(120, first);
  giveBack(second, 1);
  const isFree = hasCoupon();
  giveBack(first, 1);
  expect([load(first).main.totalMoney, isFree, hasCoupon()]).toEqual([110, false, true]);
});

test('a coupon that pays its first sale again takes off what it did there, and the sale can be changed', () => {
  const { buy, hasCoupon } = couponHolder();
  const first = buy(100);
  const back = giveBack(first, 1);
  giveBack(buy(6), 1);
  cancelReturn(back);
  buy(100, first);
  expect(hasCoupon()).toBe(false);
});

test('a coupon stays spent while a piece is left that came free with the goods', () => {
  const compId = newCustomer();
  save(compId, [pieces(0, 4)], 400);
  const [{ coupId, mineId }] = coupons(compId);
  const free = { ...pieces(2, 1), typeId: 2, realPrice: 0, money: 0 };
  const more = { couponKeys: [{ coupId, mineId }], main: { totalMoney: 90 } };
  save(compId, [pieces(1, 1), free], 90, more);
  save(compId, [pieces(1, -1, 90)], -90);
  const withPiece = coupons(compId).length;
  save(compId, [{ ...free, num: -1 }], 0);
  expect([withPiece, coupons(compId).length]).toEqual([0, 1]);
});

test.each([
  ['the same price', 100, 0, [50, 1]],
  ['more', 200, 500, [100, 2]],
  ['less', 40, -300, [20, 0]],
])(
  'who exchanges goods for others that cost %s has the cash and the coupon for what he has paid of these',
  (_price, price, paid, earned) => {
    const compId = newCustomer();
    const has = () => [total('gift', compId), coupons(compId).length];
    save(compId, [pieces(0, 5)], 500);
    const exchange = save(compId, [pieces(1, 5, price), pieces(0, -5)], paid);
    const seen = [has()];
    for (const num of [2, 3]) {
      giveBack(exchange, num);
      seen.push(has());
    }
    expect(seen).toEqual([earned, [earned[0] * 0.6, expect.anything()], [0, 0]]);
  },
);

test('who exchanges goods again and again keeps all of their cash, though gift money had paid a part', () => {
  const compId = newCustomer();
  save(compId, [pieces(0, 5)], 500);
  const gift = { typeId: 33554432, money: 50, payFlag: 1, tallyType: 1 };
  const seen = [save(compId, [pieces(1, 5)], 0, { payways: [...cash(450), gift] })].map(() =>
    total('gift', compId),
  );
  const exchange = (details: Form[], paid: number) => {
    save(compId, details, paid);
    seen.push(total('gift', compId));
  };
  exchange([pieces(2, 5), pieces(1, -5)], 0);
  exchange([pieces(3, 5, 200), pieces(2, -5)], 500);
  exchange([pieces(4, 5, 200), pieces(3, -5, 200)], 0);
  expect(seen).toEqual([45, 45, 95, 95]);
});

test.each([
  ['paid in two parts', (id: number) => [collect(id, 500), collect(id, 500)], 50],
  ['of which a half came back unpaid', (id: number) => save(id, [pieces(0, -5)], 0), 0],
])(
  'a friend’s reward goes by what is paid of the goods that stay: 1,000 on credit, %s',
  (_, act, money) => {
    const friend = newCustomer();
    const compId = newCustomer(friend);
    save(compId, [pieces(0, 10)], 0);
    act(compId);
    expect(total('gift', friend)).toBe(money);
  },
);

test('cash for the half that is paid stays, though the payment of the other half is cancelled', () => {
  const compId = newCustomer();
  const sale = save(compId, [pieces(0, 2, 256)], 256);
  const payment = collect(compId, 256);
  giveBack(sale, 1, 0);
  ask(CANCEL, { id: payment });
  expect(total('gift', compId)).toBe(25.6);
});

test.each([
  ['before they are paid', () => {}],
  ['when their payment was cancelled', (id: number) => ask(CANCEL, { id: collect(id, 500) })],
])('goods that come back %s bring neither cash nor coupons, though no box was ticked', (_, act) => {
  const compId = newCustomer();
  const sale = save(compId, [pieces(0, 5)], 0);
  act(compId);
  giveBack(sale, 5, 0);
  expect([total('gift', compId), coupons(compId).length]).toEqual([0, 0]);
});

test('what a phone is still to pay brings neither cash nor coupons yet', () => {
  const compId = newCustomer();
  const wallet = walletOf(11, { unitId: 1 } as Session)?.id;
  const phone = { typeId: 16384, accountId: wallet, money: 300, payFlag: 0, tallyType: 2 };
  const id = save(compId, [pieces(0, 4)], 0, { payways: [...cash(100), phone] });
  const held = () => [total('gift', compId), coupons(compId).length];
  const before = held();
  payByScan(ask, id);
  expect([before, held()]).toEqual([
    [10, 0],
    [40, 1],
  ]);
});

test('a deposit that its own goods leave over pays an older sale, which brings its cash at once', () => {
  const compId = newCustomer();
  save(compId, [pieces(0, 2)], 0);
  const main = { hashKey: randomUUID(), shopId: 11, compId, totalMoney: 300 };
  const order = { isPend: 0, main, details: [pieces(1, 3)], payways: cash(300), fin: {} };
  const { val: relBillId } = ask('vx-rofa-saveSaleOrder', order);
  const [{ id: relBillDetId }] = ask('vx-rofa-loadOrderDetails', { id: relBillId }).details;
  const srcType = BillRecordType.OrderBill;
  save(compId, [{ ...pieces(1, 3), relBillDetId }], 300, { main: { srcType, relBillId } });
  expect(total('gift', compId)).toBe(50);
});

test('a friend’s reward knows when goods have paid less of a later sale than it seemed', () => {
  const friend = newCustomer();
  const compId = newCustomer(friend);
  save(compId, [pieces(0, 2)], 0);
  const payment = collect(compId, 200);
  save(compId, [pieces(1, 3), pieces(0, -1)], 200);
  ask(CANCEL, { id: payment });
  collect(compId, 200);
  // He has goods for 400, and has paid them.
  expect(total('gift', friend)).toBe(20);
});

test('in a shop without decimals goods bring back whole money', () => {
  saveParam('shop', 11, 'price_scale', '0', BOSS);
  const compId = newCustomer();
  const sale = save(compId, [pieces(0, 1, 59), pieces(1, 1, 60)], 0, { main: { totalMoney: 119 } });
  collectLess(compId, 41);
  const { details } = load(sale);
  const worth = (details as Form[]).map(({ moneyForReturn }) => moneyForReturn);
  expect([plus(...(worth as [number, number])), worth.every(Number.isInteger)]).toEqual([78, true]);
  saveParam('shop', 11, 'price_scale', '2', BOSS);
});

/** A debt of which so much is let off. */
const collectLess = (compId: number, favorMoney: number, paid = 0) =>
  save(compId, [], paid, { main: { srcType: 8, favorMoney } });

test('cash is for what was paid of a sale in the end, also once it shows that what was let off was no debt of it', () => {
  const compId = newCustomer();
  const first = save(compId, [pieces(0, 1)], 0);
  save(compId, [pieces(1, 2)], 0);
  collect(compId, 200);
  collectLess(compId, 10, 90);
  const before = total('gift', compId);
  ask(CANCEL, { id: first });
  expect([before, total('gift', compId)]).toEqual([29, 20]);
});

test('letting off a debt leaves what gift money had paid of its goods: cash is for the rest alone', () => {
  const compId = newCustomer();
  save(compId, [pieces(0, 5)], 500);
  const gift = { typeId: BillCustomPayModelType.storedGiftPay, payFlag: 1, tallyType: 1 };
  save(compId, [pieces(1, 3)], 0, { payways: [{ ...gift, money: 50 }] });
  collectLess(compId, 100, 150);
  expect(total('gift', compId)).toBe(15);
});

test('a bill in a shop whose prices have no decimals changes nothing that others have given', () => {
  const session = { ...BOSS, shopId: 12 };
  saveParam('shop', 12, 'price_scale', '0', session);
  const compId = newCustomer();
  giveBack(save(compId, [pieces(0, 1, 33.5), pieces(1, 1, 166.5)], 200), 1);
  const before = total('gift', compId);
  const elsewhere = logIn();
  elsewhere.ask('vx-mdm-rofa-change-unit', { unitId: 1, shopId: 12 });
  const main = { hashKey: randomUUID(), shopId: 12, compId, totalMoney: 100 };
  elsewhere.ask(SAVE, { isPend: 0, main, details: [pieces(0, 1)], payways: [], fin: {} });
  expect([before, total('gift', compId)]).toEqual([16.65, 16.65]);
});

const openBills = (compId: number, editedBill = 0): [id: number, balance: number][] =>
  ask('vx-rofa-salesbill-openBills', { compId, verifyBillId: editedBill }).rows.map((row: Form) => [
    row.id,
    row.balance,
  ]);

/** A sale that takes in what its customer owes or has from earlier ones. */
function sellWithOpen(compId: number, price: number, paid: number) {
  const open = openBills(compId);
  const verifyMoney = plus(0, ...open.map(([, balance]) => balance));
  const fin = { verifyBillIds: open.map(([id]) => id).join(), verifyMoney };
  return save(compId, [pieces(1, 1, price)], paid, {
    main: { totalMoney: price - verifyMoney },
    fin,
  });
}

test.each<[string, (compId: number) => number[]]>([
  [
    'is carried over twice',
    (compId) => [
      save(compId, [pieces(0, 1)], 0),
      sellWithOpen(compId, 200, 50),
      sellWithOpen(compId, 300, 100),
    ],
  ],
  [
    'is carried over and collected in two parts',
    (compId) => {
      const bills = [save(compId, [pieces(0, 1)], 0), sellWithOpen(compId, 200, 0)];
      return [...bills, collect(compId, 50), collect(compId, 250)];
    },
  ],
  [
    'is carried over and partly let off',
    (compId) => {
      const bills = [save(compId, [pieces(0, 1)], 0), sellWithOpen(compId, 200, 50)];
      return [...bills, collectLess(compId, 10, 240)];
    },
  ],
  [
    'is carried over by a sale that is collected before the next one takes in its rest',
    (compId) => {
      const bills = [save(compId, [pieces(0, 1)], 0), sellWithOpen(compId, 200, 0)];
      return [...bills, collect(compId, 120), sellWithOpen(compId, 300, 0), collect(compId, 400)];
    },
  ],
])('bills can be cancelled from the newest to the oldest though a debt %s', (_what, live) => {
  const compId = newCustomer();
  for (const id of live(compId).reverse()) ask(CANCEL, { id });
  expect(ask('vx-acct-get-balanceAndScore', { traderKind: 2, traderId: compId }).balance).toBe(0);
});

test('payments of a debt can be cancelled, also once another bill has taken it in: all of it is owed again', () => {
  const compId = newCustomer();
  save(compId, [pieces(0, 1)], 0);
  const payments = [collect(compId, 30)];
  sellWithOpen(compId, 200, 0);
  payments.push(collect(compId, 100));
  const owed = () => [
    ask('vx-acct-get-balanceAndScore', { traderKind: 2, traderId: compId }).balance,
    plus(0, ...openBills(compId).map(([, balance]) => balance)),
  ];
  const steps = [owed()];
  for (const id of payments) {
    ask(CANCEL, { id });
    steps.push(owed());
  }
  collect(compId, 300);
  expect([...steps, owed()]).toEqual([
    [-170, -170],
    [-200, -200],
    [-300, -300],
    [0, 0],
  ]);
});

test('who changes a sale finds the debts that there were then, whatever was paid since', () => {
  const compId = newCustomer();
  const debt = save(compId, [pieces(0, 1)], 0);
  const id = sellWithOpen(compId, 200, 60);
  const unpaid = openBills(compId, id);
  save(compId, [pieces(2, 1, 80)], 0);
  collect(compId, 240);
  expect([unpaid, openBills(compId, id)]).toEqual([[[debt, -100]], [[debt, -100]]]);
});

test.each<[string, (compId: number) => unknown, number[][]]>([
  [
    'a card that paid other debts as well',
    (compId) => {
      const payways = [{ ...cash(500)[0], typeId: 4, accountId: card }];
      collect(compId, 500, { payways });
    },
    [
      [1, 50],
      [4, 50],
    ],
  ],
  [
    'the customer’s own money that paid other goods as well',
    (compId) => {
      const main = { hashKey: randomUUID(), shopId: 11, compId, rechargeMoney: 300 };
      // In one purse it would have paid the debt at once.
      saveParam('shop', 11, 'rofa_enable_verification', '1', BOSS);
      ask('vx-mdm-payForRechargeMoney', { main, details: [], payways: cash(300), fin: {} });
      const debts = openBills(compId).filter(([, balance]) => balance < 0);
      const fin = { verifyBillIds: debts[0][0] };
      const payways = [{ typeId: 16, money: 150, payFlag: 1, tallyType: 1 }];
      save(compId, [pieces(2, 1)], 0, { payways, fin, main: { totalMoney: 150 } });
    },
    [
      [1, 50],
      [16, 50],
    ],
  ],
  [
    'the card by which he recharged more than he owed',
    (compId) => {
      const main = { hashKey: randomUUID(), shopId: 11, compId, rechargeMoney: 300 };
      const payways = [{ ...cash(300)[0], typeId: 4, accountId: card }];
      ask('vx-mdm-payForRechargeMoney', { main, details: [], payways, fin: {} });
    },
    [
      [1, 50],
      [4, 50],
    ],
  ],
])('the half that was paid later goes back to %s', (_what, pay, ways) => {
  const compId = newCustomer();
  const id = save(compId, [pieces(0, 1)], 50);
  pay(compId);
  const { waysBack } = load(id);
  saveParam('shop', 11, 'rofa_enable_verification', '0', BOSS);
  expect(waysBack.map(({ typeId, money }: Form) => [typeId, money])).toEqual(ways);
});

test('what had paid a debt that was called off pays the next goods, also where recharges become gift money', () => {
  const compId = newCustomer();
  const id = save(compId, [pieces(0, 1)], 0);
  const main = { hashKey: randomUUID(), shopId: 11, compId, rechargeMoney: 0, giftsMoney: 300 };
  ask('vx-mdm-payForRechargeMoney', { main, details: [], payways: cash(300), fin: {} });
  ask(CANCEL, { id });
  const has = () => ask('vx-acct-get-balanceAndScore', { traderKind: 2, traderId: compId }).balance;
  expect(has()).toBe(100);
  save(compId, [pieces(1, 1)], 0);
  expect([has(), openBills(compId)]).toEqual([0, []]);
});

/** A sale of one line again, with other goods, money, coupons or another customer. */
function change(id: number, line: Form, paid: number, { main, ...more }: Form = {}) {
  const { main: saved, details } = load(id);
  const head = { id, ver: saved.ver, ...main };
  return save(saved.compId, [{ ...line, id: details[0].id }], paid, { ...more, main: head });
}

test('a coupon that came with a correction is free again once all goods came back', () => {
  const compId = newCustomer();
  save(compId, [pieces(0, 4)], 400);
  const [{ coupId, mineId }] = coupons(compId);
  const none = { giveBilledCash: 0, giveCoupons: 0 };
  const id = save(compId, [pieces(1, 2)], 200, none);
  const couponKeys = [{ coupId, mineId }];
  change(id, pieces(1, 2), 190, { ...none, couponKeys, main: { totalMoney: 190 } });
  const spent = coupons(compId).length;
  giveBack(id, 2);
  expect([spent, coupons(compId).length]).toEqual([0, 1]);
});

test('a corrected sale gives what its price brings, however often it is corrected', () => {
  const compId = newCustomer();
  const id = save(compId, [pieces(0, 6)], 600);
  const held = [1000, 250, 700].map((price) => {
    change(id, pieces(0, 1, price), price);
    return total('gift', compId);
  });
  expect(held).toEqual([100, 25, 70]);
});

test.each([
  ['customer and price at once', [[1, 200]]],
  [
    'first its customer, then its price',
    [
      [1, 1000],
      [1, 200],
    ],
  ],
  [
    'first its price, then its customer',
    [
      [0, 200],
      [1, 200],
    ],
  ],
  [
    'also back and forth',
    [
      [1, 200],
      [0, 1000],
      [1, 200],
    ],
  ],
])('a sale gives whose it is what its goods bring him, and nobody else: %s', (_order, changes) => {
  const people = [newCustomer(), newCustomer()];
  const id = save(people[0], [pieces(0, 1, 1000)], 1000);
  for (const [who, price] of changes) {
    change(id, pieces(0, 1, price), price, { main: { compId: people[who] } });
  }
  const held = people.map((compId) => [total('gift', compId), coupons(compId).length]);
  expect(held).toEqual([
    [0, 0],
    [20, 0],
  ]);
});

test.each([
  ['by somebody unknown gives no cash', 0, 0, () => 0, [0, 0]],
  ['by another customer gives it to him', 0, 0, newCustomer, [0, 50]],
  ['by another customer gives the first one nothing any more', 300, 30, newCustomer, [0, 50]],
])('a sale on credit that is paid %s', (_what, paid, given, payer, held) => {
  const compId = newCustomer();
  const id = save(compId, [pieces(0, 5)], paid);
  const before = total('gift', compId);
  const other = payer();
  change(id, pieces(0, 5), 500, { main: { compId: other } });
  expect([before, [compId, other].map((one) => total('gift', one))]).toEqual([given, held]);
  expect(total('gift', 0)).toBe(0);
});

test('a sale that took a debt in can be saved again, whatever was paid of the debt since', () => {
  const compId = newCustomer();
  const debt = save(compId, [pieces(0, 1)], 0);
  const id = sellWithOpen(compId, 200, 60);
  collect(compId, 30);
  const balance = () =>
    ask('vx-acct-get-balanceAndScore', { traderKind: 2, traderId: compId }).balance;
  const owed = [balance()];
  for (const verifyMoney of [-100, -100]) {
    const fin = { verifyBillIds: String(debt), verifyMoney };
    change(id, pieces(1, 1, 200), 60, { fin, main: { totalMoney: 200 - verifyMoney } });
    owed.push(balance());
  }
  expect(owed).toEqual([-210, -210, -210]);
});

test.each([
  ['unpaid', 0, [0, 0, 0, 50]],
  ['half paid', 250, [25, 25, 0, 50]],
])(
  'who is taken off a sale while it is %s gets all of its cash once he is on it again',
  (_what, paid, held) => {
    const compId = newCustomer();
    const id = save(compId, [pieces(0, 5)], paid);
    const steps = [paid, 500, 500].map((money, index) => {
      const before = total('gift', compId);
      change(id, pieces(0, 5), money, { main: { compId: index === 1 ? 0 : compId } });
      return before;
    });
    expect([...steps, total('gift', compId)]).toEqual(held);
  },
);

test('a sale gives no cash any more once the shop has taken it back by hand', () => {
  const compId = newCustomer();
  save(compId, [pieces(0, 5)], 250);
  const { rows } = ask('vx-rofa-finInVipRechargeBill-listWithPayWays', { compId, flag: 1 });
  const hashKey = randomUUID();
  ask('vx-rofa-finInVipRechargeBill-deleteBill', { id: rows[0].id, hashKey });
  collect(compId, 250);
  expect(total('gift', compId)).toBe(0);
});

test.each([
  ['on a bill of its own', 0, 500, 500],
  ['on a bill of its own, and the other one later', 0, 500, 0],
  ['on the sale, which gave it back', 500, 0, 0],
])(
  'who had paid a sale %s leaves its cash and its coupon to whom it is changed, and who pays it',
  (_where, atOnce, later, byOther) => {
    const [first, second] = [newCustomer(), newCustomer()];
    const id = save(first, [pieces(0, 5)], atOnce);
    if (later) collect(first, later);
    const held = () => [first, second].map((one) => [total('gift', one), coupons(one).length]);
    const before = held();
    change(id, pieces(0, 5), byOther, { main: { compId: second } });
    if (!byOther) collect(second, 500);
    expect([before, held()]).toEqual([
      [
        [50, 1],
        [0, 0],
      ],
      [
        [0, 0],
        [50, 1],
      ],
    ]);
  },
);

test('who has spent the cash of a sale that was another customer’s gives it back once he has gifts again', () => {
  const [first, second] = [newCustomer(), newCustomer()];
  const id = save(first, [pieces(0, 5)], 500);
  const gift = {
    typeId: BillCustomPayModelType.storedGiftPay,
    money: 50,
    payFlag: 1,
    tallyType: 1,
  };
  const spentOn = save(first, [pieces(1, 1)], 0, { payways: [...cash(50), gift] });
  const move = (more: Form = {}) =>
    change(id, pieces(0, 5), 0, { main: { compId: second }, ...more });
  expect(move).toThrow('返现已使用');
  move({ consent: '返现已使用，收回后客户的赠送金为-50元。\n是否继续？' });
  ask(CANCEL, { id: spentOn });
  expect(total('gift', first)).toBe(0);
});

test('cash that was taken back from one customer is no longer his when another one pays', () => {
  const [first, second] = [newCustomer(), newCustomer()];
  const id = save(first, [pieces(0, 5)], 500);
  for (const [compId, paid] of [
    [first, 0],
    [second, 500],
  ]) {
    change(id, pieces(0, 5), paid, { main: { compId } });
  }
  expect([first, second].map((one) => total('gift', one))).toEqual([0, 50]);
});

test('a sale can’t settle itself', () => {
  const compId = newCustomer();
  const id = save(compId, [pieces(0, 1)], 0);
  const fin = { verifyBillIds: String(id), verifyMoney: 0 };
  expect(() => change(id, pieces(0, 1), 0, { fin })).toThrow('不能核销');
  collect(compId, 100);
  expect(unpaid(id)).toEqual([0]);
});

const again = ({ num, price }: { num: number; price: number }) => pieces(0, -num, price);

/** What somebody has of gift money and coupons who does this, where a sale brings 10 % and from 400 on a coupon. */
test.each<[string, (compId: number) => unknown, [number, number]]>([
  [
    'mistypes what is never paid',
    (compId) => {
      const id = save(compId, [pieces(0, 145, 69)], 0);
      change(id, pieces(0, 1, 69), 69);
    },
    [0, 0],
  ],
  [
    'mistypes how many pieces he pays',
    (compId) => change(save(compId, [pieces(0, 60)], 6000), pieces(0, 1), 100),
    [10, 0],
  ],
  [
    'exchanges all, and brings that back for a cent less',
    (compId) => {
      save(compId, [pieces(0, 5)], 500);
      save(compId, [pieces(1, 5), again({ num: 5, price: 100 })], 0);
      save(compId, [pieces(1, -5, 99.99)], -499.95);
    },
    [0, 0],
  ],
  [
    'exchanges all, and brings it back worn at half the price',
    (compId) => {
      save(compId, [pieces(0, 5)], 500);
      save(compId, [pieces(1, 5), again({ num: 5, price: 100 })], 0);
      save(compId, [pieces(1, -5, 50)], -250);
    },
    [0, 0],
  ],
  [
    'pays half, brings back the rest, and exchanges what he keeps',
    (compId) => {
      save(compId, [pieces(0, 10)], 500);
      save(compId, [again({ num: 7, price: 100 })], -200);
      save(compId, [pieces(1, 3), again({ num: 3, price: 100 })], 0);
    },
    [30, 0],
  ],
  [
    'exchanges all for one piece of 1',
    (compId) => {
      save(compId, [pieces(0, 5)], 500);
      save(compId, [pieces(1, 1, 1), again({ num: 5, price: 100 })], -499);
    },
    [0, 0],
  ],
  [
    'exchanges what is half paid, and pays the rest later',
    (compId) => {
      save(compId, [pieces(0, 10)], 500);
      save(compId, [pieces(1, 10), again({ num: 10, price: 100 })], 0);
      collect(compId, 500);
    },
    [100, 1],
  ],
  [
    'exchanges what isn’t paid at all, and pays later',
    (compId) => {
      save(compId, [pieces(0, 10)], 0);
      save(compId, [pieces(1, 10), again({ num: 10, price: 100 })], 0);
      collect(compId, 1000);
    },
    [100, 1],
  ],
  [
    'exchanges what gift money had paid in part',
    (compId) => {
      save(compId, [pieces(0, 5)], 500);
      const gift = { typeId: BillCustomPayModelType.storedGiftPay, payFlag: 1, tallyType: 1 };
      save(compId, [pieces(1, 4)], 0, { payways: [...cash(350), { ...gift, money: 50 }] });
      save(compId, [pieces(2, 4), pieces(1, -4)], 0);
    },
    [35, 2],
  ],
  [
    'brings back a part of what a coupon was for',
    (compId) => {
      save(compId, [pieces(0, 5)], 500);
      save(compId, [again({ num: 2, price: 100 })], -200);
    },
    [30, 0],
  ],
])('sales give for what was paid of goods that are held: who %s', (_what, live, expected) => {
  const compId = newCustomer();
  live(compId);
  expect([total('gift', compId), coupons(compId).length]).toEqual(expected);
});

test('who brings goods back hears that their coupon is spent, as who cancels their sale does', () => {
  const { compId, buy } = couponHolder();
  buy(100);
  const main = { hashKey: randomUUID(), shopId: 11, compId, totalMoney: -400 };
  const form = { isPend: 0, main, details: [pieces(0, -4)], payways: cash(-400), fin: {} };
  expect(logIn().post(SAVE, form).msg).toContain('赠送的优惠券已用于单据');
});

test('who has spent what a payment brought him has it cancelled after a question, and gets that much less next time', () => {
  const compId = newCustomer();
  save(compId, [pieces(0, 3)], 0);
  const payment = collect(compId, 300);
  const gift = { typeId: BillCustomPayModelType.storedGiftPay, payFlag: 1, tallyType: 1 };
  save(compId, [pieces(1, 1, 30)], 0, { payways: [{ ...gift, money: 30 }] });
  const { msg: consent } = logIn().post('vx-mdm-canclePayForCollectMoney', { id: payment });
  expect(consent).toContain('返现已使用');
  ask('vx-mdm-canclePayForCollectMoney', { id: payment, consent });
  save(compId, [pieces(2, 2, 200)], 400);
  expect(total('gift', compId)).toBe(10);
});

test('cash is for those goods that its rule takes in, whichever come back', () => {
  const execVal = { execType: 31, execOther: [{ num: 100, value: 10 }] };
  const ruleFor = (more: Form) =>
    ask('vx-act-billedCashPlan-save', { execVal, roundMode: -1, ...more });
  ruleFor({ spuRange: 3, spuList: [{ spuId: goods[0].tenantSpuId }] });
  const left = [0, 1].map((style) => {
    const compId = newCustomer();
    save(compId, [pieces(0, 5), pieces(1, 5)], 1000);
    save(compId, [pieces(style, -5)], -500);
    return total('gift', compId);
  });
  ruleFor({});
  expect(left).toEqual([0, 50]);
});

test.each<[string, (rules: Form[]) => void]>([
  [
    'of a higher level',
    (rules) => {
      const { id: _id, ver: _ver, ...terms } = get('coupon', coupon, BOSS);
      const larger = insert('coupon', { ...terms, title: '减30' }, BOSS).id;
      const higher = { treshold: 800, coupons: [{ id: larger, num: 1 }] };
      ask('vx-rofa-billedCoupsPlan-save', { rules: [...rules, higher] });
    },
  ],
  [
    'for a share of it all',
    () => ask('vx-rofa-billRatioCoupPlan-save', { ratio: 0.0125, roundMode: 1 }),
  ],
])(
  'who has spent the coupon %s is asked when he brings half back, and gets no other',
  (_, plan) => {
    const rules = [{ treshold: 400, coupons: [{ id: coupon, num: 1 }] }];
    plan(rules);
    const { compId, buy } = couponHolder(8);
    buy(100);
    const main = { hashKey: randomUUID(), shopId: 11, compId, totalMoney: -400 };
    const form = { isPend: 0, main, details: [pieces(0, -4)], payways: cash(-400), fin: {} };
    const before = coupons(compId);
    const { msg: consent } = logIn().post(SAVE, form);
    ask(SAVE, { ...form, consent });
    const { val: id } = ask('vx-rofa-billedCoupsPlan-save', { rules });
    ask('vx-rofa-billedCoupsPlan-enable', {}, { id });
    expect(consent).toContain('赠送的优惠券已用于单据');
    expect(coupons(compId)).toEqual(before);
  },
);

test('an older sale that doesn’t know its rule keeps its coupon until all of its goods are back', () => {
  const compId = newCustomer();
  const id = save(compId, [pieces(0, 5)], 500);
  annotate('sale', id, { terms: { coupons: {} } }, BOSS);
  const [line] = load(id).details;
  const goes = [1, 5].map((num) => {
    const details = [{ id: line.id, num, money: 100 * num }];
    return ask('vx-rofa-salesbill-goesAlong', { id, details }).coupons;
  });
  expect(goes).toEqual([false, true]);
});

test.each([
  ['a remark changes nothing', 400, [40, 1]],
  ['another price brings what its terms say', 350, [14, 0]],
])('what an older sale gave by other rules than it names stays: %s', (_what, price, held) => {
  const compId = newCustomer();
  const id = save(compId, [pieces(0, 1, 400)], 400);
  const { cash: given, coupons: brought } = get('sale', id, BOSS).terms;
  const { execVal } = given.rule;
  const less = { ...execVal, execOther: [{ num: 100, value: 8 }] };
  const higher = { ...brought.plan, rules: [{ ...brought.plan.rules[0], treshold: 500 }] };
  // It took in half of the goods, and doesn’t say which.
  const rule = { ...given.rule, execVal: less, covered: 200 };
  const terms = { cash: { rule }, coupons: { plan: higher } };
  annotate('sale', id, { terms }, BOSS);
  change(id, pieces(0, 1, price), price, { main: { rem: '送礼' } });
  expect([total('gift', compId), coupons(compId).length]).toEqual(held);
});
