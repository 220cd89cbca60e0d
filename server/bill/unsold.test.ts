/*
 * Checks when a bill that waits for a phone payment begins to count in sales, stock, debts and
 * points, and what becomes of it when it is paid, changed, cancelled or left unpaid. A test
 * usually takes the shop's figures, saves bills through the endpoints, and compares the
 * differences with what is expected. The shop and customer are new for each test. Helpers read the
 * shared `ask` when they are called, so assigning another login to it changes who acts from then
 * on. Some tests move the clock, which is put back afterwards.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { SaleFormLine } from '../../src/bill/saleForm';
import type { Form } from '../core/people/session';
import { total } from '../core/records/ledger';
import { dateText, find, insert, roundMoney, update } from '../core/records/record';
import { payByScan } from '../demo/payByScan';
import { demoSecurityCode } from '../demo/seedUnit';
import { walletOf } from '../finance/wallet';
import { logIn, openTestShop } from '../testShop';

const SESSION = { unitId: 1, shopId: 11, userId: 101, id: '', isBoss: true, origin: '' };
const CASH = { typeId: 1, tallyType: 1, payFlag: 1 };
const DAY = 86_400_000;

/**
 * Filled anew before each test, so nothing that reads these may run while the tests are still
 * being declared.
 */
let ask: ReturnType<typeof logIn>['ask'];
let shirt: Pick<SaleFormLine, 'tenantSpuId' | 'colorId' | 'sizeId'>;
let wallet: number;
let compId: number;

beforeEach(() => {
  openTestShop();
  ask = logIn().ask;
  const [sku] = ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 1 }).rows;
  const { tenantSpuId, colorId, sizeId } = sku;
  shirt = { tenantSpuId, colorId, sizeId };
  wallet = walletOf(11, SESSION)?.id ?? 0;
  // A new customer has no debts, points or stored money yet, which lets some tests compare his
  // totals directly and not as differences.
  compId = ask('vx-mdm-saveCustomer', { userName: '扫码客户' }).val;
});

afterEach(() => vi.useRealTimers());

/**
 * A flag of 0 marks money that is still to come, whereas cash is entered with 1. In the expected
 * results below, phone money that arrived has 1 and what went back has 2.
 */
const byPhone = (money: number) => ({
  typeId: 16384,
  accountId: wallet,
  money,
  payFlag: 0,
  tallyType: 2,
});

/**
 * Looks the cash account up through whichever login is acting, so it needs `ask` to be set.
 */
const inCash = (money: number) => ({
  ...CASH,
  accountId: ask('vx-fin-acct-list-by-tenantReal', { shopId: 11 }).rows.find(
    ({ name }: Form) => name === '现金',
  ).id,
  money,
});

/** Two shirts at 100 each. */
function sell(payways: Form[], main: Form = {}, more: Form = {}) {
  // A fresh key keeps two equal sales apart, since a repeated key stands for a form that was sent
  // before.
  const head = { hashKey: `${Math.random()}`, shopId: 11, compId, proDate: dateText() };
  // Fields in `main` override single fields of the head, but an entry in `more` replaces a whole
  // part of the form. Passing empty `details` therefore leaves no goods, while `totalNum` has to
  // be set separately.
  return ask('vx-rofa-saveBill', {
    isPend: 0,
    details: [{ ...shirt, num: 2, price: 100, realPrice: 100, money: 200 }],
    payways,
    fin: {},
    main: { ...head, totalMoney: 200, totalNum: 2, ...main },
    ...more,
  });
}

/** What the shop's pages say of a day. */
function figures(day = dateText()) {
  // The day limits the list, the diary and the lines. Stock, debt and score are running totals,
  // whatever day is asked for.
  const days = { proDateGte: day, proDateLte: day };
  const { sum } = ask('vx-rofa-sales-bill-list', { ...days, flag: 1 });
  const { salesDiary } = ask('vx-rofa-index-diary', { startDate: day });
  const lines = ask('vx-rofa-loadSeleDetailBill', days).total;
  const { tenantSpuId, colorId, sizeId } = shirt;
  return {
    list: sum.totalMoney,
    pieces: sum.totalNum,
    day: salesDiary.totalMoney,
    sold: salesDiary.salesNum,
    lines,
    stock: total('stock', 11, tenantSpuId, colorId, sizeId),
    owed: total('balance', compId),
    score: total('score', compId),
  };
}

/** What the shop's pages say after a bill, less what they said before. */
function changed(before: ReturnType<typeof figures>, day?: string) {
  // The day given here must be the one that `before` was taken for, or the differences mix two
  // days. Rounding removes the traces of decimal arithmetic.
  const now = figures(day);
  return Object.fromEntries(
    Object.entries(now).map(([name, value]) => [
      name,
      roundMoney(value - before[name as keyof typeof now]),
    ]),
  );
}

const NOTHING = { list: 0, pieces: 0, sold: 0, day: 0, lines: 0, stock: 0, owed: 0, score: 0 };
/**
 * Two shirts at 100, fully paid: stock falls by 2, and `owed` stays 0 because a debt would show as
 * a negative balance.
 */
const SOLD = { list: 200, pieces: 2, sold: 2, day: 200, lines: 1, stock: -2, owed: 0, score: 200 };

test('a sale that a phone was to pay counts once something was paid, and not before', () => {
  const before = figures();
  // The answer already shows 200 as due, though the customer's balance hasn't moved.
  const { val: id, balance } = sell([byPhone(200)]);
  expect([changed(before), balance]).toEqual([NOTHING, -200]);
  // A waiting bill is among the rows of the list although the list's sums leave it out.
  const rows = () => ask('vx-rofa-sales-bill-list', { flag: 1 }).rows.map((row: Form) => row.id);
  expect(rows()).toContain(id);
  payByScan(ask, id);
  expect(changed(before)).toEqual(SOLD);
  ask('vx-rofa-cancellationBill', { id, securityCode: demoSecurityCode });
  expect(changed(before)).toEqual(NOTHING);
});

/** What of a bill's money came by phone, and what went back. */
const arrivals = (id: number) =>
  ask('vx-rofa-getBillFull', { id }).payways.flatMap(({ tallyType, money, payFlag }: Form) =>
    tallyType === 2 ? [[money, payFlag]] : [],
  );

test('an earlier debt that a phone is to pay along with a sale is owed until then', () => {
  // Without any payment the sale is on credit, so the customer starts with 200 owed and one open
  // bill.
  const { val: debt } = sell([]);
  const before = figures();
  const openBills = () => ask('vx-rofa-salesbill-openBills', { compId }).total;
  // The total of 400 is 200 for new shirts and 200 for the debt that the form names.
  const withDebt = () => {
    const { tenantSpuId, colorId, sizeId } = shirt;
    const line = { tenantSpuId, colorId, sizeId, num: 2, price: 100, realPrice: 100, money: 200 };
    return ask('vx-rofa-saveBill', {
      isPend: 0,
      details: [line],
      payways: [byPhone(400)],
      fin: { verifyBillIds: String(debt) },
      main: {
        hashKey: `${Math.random()}`,
        shopId: 11,
        compId,
        proDate: dateText(),
        totalMoney: 400,
      },
    });
  };
  // Two bills may ask for the same debt, because neither settles it while it waits.
  const [first, second] = [withDebt(), withDebt()];
  expect([changed(before), openBills(), first.balance]).toEqual([NOTHING, 1, -400]);
  payByScan(ask, first.val);
  // Owed rises by 200 from -200 to 0: the old debt is gone and the new sale has paid for itself.
  expect([changed(before), openBills()]).toEqual([{ ...SOLD, owed: 200 }, 0]);
  // The debt is paid by now: what comes for it once more goes back, and isn't due any more.
  payByScan(ask, second.val);
  const twice = { list: 400, day: 400, pieces: 4, sold: 4, lines: 2, stock: -4, score: 400 };
  expect(changed(before)).toEqual({ ...twice, owed: 200 });
  // Of the 400 that came, 200 pays for the second pair of shirts and the other 200 goes back.
  expect(arrivals(second.val)).toEqual([
    [200, 1],
    [200, 2],
  ]);
  expect(ask('vx-rofa-getBillFull', { id: second.val }).fin).toMatchObject({ balance: 0 });
  // Cancelling the second bill undoes its own sale. The debt stays settled, since the first bill
  // paid it.
  ask('vx-rofa-cancellationBill', { id: second.val, securityCode: demoSecurityCode });
  expect([changed(before), openBills()]).toEqual([{ ...SOLD, owed: 200 }, 0]);
});

test('what a voucher and an earlier bill pay of a sale waits with it for the phone', () => {
  const voucher = { code: '9001', title: '团购', dealMarketPrice: 50, count: 1 };
  const { id: voucherId } = insert('grouponCoupon', voucher, SESSION);
  const coupons = [{ coupon: { id: voucherId, code: voucher.code }, useCount: 1 }];
  // Paying 300 for goods worth 200 leaves the customer a credit of 100.
  const { val: credit } = sell([inCash(300)]);
  const before = figures();
  const own = {
    billGroupon: { coupons, deductionMoney: 50 },
    fin: { verifyBillIds: String(credit) },
  };
  // The credit of 100 brings the goods from 200 down to a total of 100, of which the voucher
  // covers 50 and the phone is to pay 50.
  const { val: id, balance } = sell([byPhone(50)], { totalMoney: 100 }, own);
  expect([changed(before), balance]).toEqual([NOTHING, -50]);
  payByScan(ask, id);
  // Owed falls by 100 because the credit is used up with the sale, and not before.
  expect(changed(before)).toEqual({ ...SOLD, owed: -100 });
  ask('vx-rofa-cancellationBill', { id, securityCode: demoSecurityCode });
  expect(changed(before)).toEqual(NOTHING);
  // The voucher can be used once more after the cancellation.
  expect(find('grouponCoupon', voucherId, SESSION)?.count).toBe(1);
});

test('a customer’s own money that pays a part is put aside, and whoever made the sale gives it back', () => {
  const main = { hashKey: 'recharge', shopId: 11, compId, rechargeMoney: 80 };
  ask('vx-mdm-payForRechargeMoney', { isPend: 0, main, payways: [inCash(80)], fin: {} });
  const owner = ask;
  // From here on another employee sells, while `owner` keeps the first login for reading the
  // customer's notes.
  ask = logIn('13800000003').ask;
  const own = { typeId: 16, money: 50, payFlag: 1, tallyType: 1 };
  const held = () => total('stored', compId);
  const sold = () => total('stock', 11, shirt.tenantSpuId, shirt.colorId, shirt.sizeId);
  const before = sold();
  const { val: id, balance } = sell([own, byPhone(150)]);
  // Of the 80 stored, 50 is held back at once and 30 remains, though no goods have left. The -120
  // is the 150 still to come set against those 30.
  expect([held(), before - sold(), balance]).toEqual([30, 0, -120]);
  const { rows, endMoney } = owner('vx-mdm-searchCustomerBalanceNoteList', { compId });
  // The note shows the 50 taken out under a sale total of 0, as the sale doesn't count yet.
  expect([rows[0], endMoney]).toMatchObject([{ id, totalMoney: 0, payMoney: -50 }, 30]);
  // No security code is needed here: whoever made the waiting sale may cancel it, and the 50
  // returns to the stored money.
  ask('vx-rofa-cancellationBill', { id });
  expect(held()).toBe(80);
  payByScan(ask, sell([own, byPhone(150)]).val);
  expect([held(), before - sold(), total('balance', compId)]).toEqual([30, 2, 0]);
});

test('nothing is let off of a debt until the phone has paid the rest of it', () => {
  sell([]);
  const before = figures();
  const main = { hashKey: 'less', shopId: 11, compId, proDate: dateText(), srcType: 8 };
  // The phone's 190 and the 10 let off make up the debt of 200. Both have to wait, or the debt
  // would shrink by 10 without any payment.
  const { val: id } = ask('vx-rofa-saveBill', {
    isPend: 0,
    main: { ...main, favorMoney: 10 },
    details: [],
    payways: [byPhone(190)],
    fin: {},
  });
  expect(changed(before)).toEqual(NOTHING);
  payByScan(ask, id);
  // The whole 200 is settled, and the 10 let off lowers the day's sales.
  expect(changed(before)).toEqual({ ...NOTHING, owed: 200, list: -10, day: -10 });
  ask('vx-mdm-canclePayForCollectMoney', { id, securityCode: demoSecurityCode });
  expect(changed(before)).toEqual(NOTHING);
});

/** The bills of which a phone is still to pay something. */
const waiting = () =>
  ask('vx-rofa-sales-bill-list', { onlinePayFlagIn: '-1,0', flag: 1 }).rows.map(
    ({ id }: Form) => id,
  );

test('debts that no phone has paid wait on their own bills from the next day on, and on no other', () => {
  const { val: debt } = sell([]);
  const fin = { verifyBillIds: String(debt), verifyMoney: -200 };
  // Three ways to collect a debt: naming its bill in full, naming it with 10 let off, and taking
  // 90 without naming any bill.
  const asked = [
    sell([byPhone(200)], { totalNum: 0 }, { details: [], fin }),
    sell([byPhone(190)], { totalNum: 0, totalMoney: 190, favorMoney: 10 }, { details: [], fin }),
    collect([byPhone(90)]),
  ];
  const goods = sell([byPhone(200)]);
  const all = [...asked, goods].map(({ val }) => val);
  expect(waiting().sort()).toEqual(all);
  const owed = total('balance', compId);
  // Hour 36 of today is noon tomorrow, and `setHours` returns it in milliseconds.
  const noonTomorrow = new Date().setHours(36);
  vi.useFakeTimers({ toFake: ['Date'], now: noonTomorrow });
  ask = logIn().ask;
  // Only the sale with goods still waits on the next day. The balance is unchanged, as the three
  // collections had never reduced it.
  expect([waiting(), total('balance', compId)]).toEqual([[goods.val], owed]);
});

test('debts wait for a phone on the evening of their shop, though it is morning where its boss is', () => {
  // It is 19:50 in Madrid and 02:50 of the next day in Shanghai. Twenty minutes later both are
  // still on the same dates, so a day reckoned by the shop of the bill isn't over.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2031-01-10T18:50Z') });
  ask = logIn().ask;
  update('shop', 11, { timeZone: 'Europe/Madrid' }, SESSION);
  update('shop', 12, { timeZone: 'Asia/Shanghai' }, SESSION);
  // The boss belongs to shop 12 while the bills belong to shop 11, which makes the two time zones
  // differ.
  update('hr_staff', SESSION.userId, { shopId: 12 }, SESSION);
  sell([]);
  const { val } = collect([byPhone(90)]);
  vi.setSystemTime('2031-01-10T19:10Z');
  expect(waiting()).toEqual([val]);
});

/** What happens while a customer types his password. */
const MEANWHILE: [string, () => Form, (bill: Form) => unknown, number[][], owed: number][] = [
  [
    'its sale has become cheaper',
    () => sell([byPhone(200)]),
    ({ val: id, ver }) => {
      // The phone was asked for 200 before the price fell to 90 each, so 180 is kept and 20 goes
      // back.
      const line = { ...shirt, num: 2, price: 90, realPrice: 90, money: 180 };
      sell([byPhone(180)], { id, ver, totalMoney: 180 }, { details: [line] });
    },
    [
      [180, 1],
      [20, 2],
    ],
    0,
  ],
  [
    'its sale was paid in cash',
    () => sell([byPhone(200)]),
    ({ val: id, ver }) => sell([inCash(200)], { id, ver }),
    [[200, 2]],
    0,
  ],
  [
    'a part of the debt that it collects was paid in cash',
    () => collect([byPhone(250)], sell([])),
    () => collect([inCash(150)]),
    [
      [100, 1],
      [150, 2],
    ],
    50,
  ],
  [
    'the sale whose debt it collects was cancelled',
    () => collect([byPhone(200)], sell([])),
    () =>
      ask('vx-rofa-cancellationBill', {
        id: ask('vx-rofa-salesbill-openBills', { compId }).rows[0].id,
      }),
    [[200, 2]],
    0,
  ],
];

test('what went back to a phone stands on its sale after the next change too', () => {
  const { val: id, ver } = sell([byPhone(200)]);
  ask('vx-rofa-salesbill-launchMisOnlinePay', { billId: id, payCode: '134567890123456780' });
  // The sale is paid in cash while the phone payment is already under way, so its 200 is too much
  // when it arrives.
  sell([inCash(200)], { id, ver });
  for (const _look of [1, 2]) ask('vx-rofa-salesbill-checkMisPayFlag', { billId: id });
  // The bill has changed since it was first saved, so its present version is read before it is
  // saved again.
  sell([inCash(150)], { id, ver: ask('vx-rofa-getBillFull', { id }).main.ver });
  // Cash of 150 for goods worth 200 leaves 50 owed. The phone money that went back stays on the
  // bill and doesn't count towards the price.
  expect([arrivals(id), total('balance', compId)]).toEqual([[[200, 2]], -50]);
});

/** Money that pays debts, and what is more is the customer's. */
function collect(payways: Form[], _debt?: Form) {
  // The second parameter of this function is unused: a sale passed there is evaluated first, so
  // the debt exists before the money is collected.
  const main = { hashKey: `${Math.random()}`, shopId: 11, compId, proDate: dateText(), srcType: 8 };
  return ask('vx-rofa-saveBill', { isPend: 0, main, details: [], payways, fin: {} });
}

// In the case of the partly paid debt, the phone brings 250 for a debt of 200. Cash has paid 150
// of it meanwhile, so 50 settles the rest, 50 becomes the customer's credit as first intended, and
// 150 goes back.
test.each(MEANWHILE)(
  'what a phone brings too much goes back, since %s',
  (_what, make, change, money, owed) => {
    const bill = make();
    const billId = bill.val;
    // Launching comes before the change, so that the phone pays the amount the bill had at first.
    ask('vx-rofa-salesbill-launchMisOnlinePay', { billId, payCode: '134567890123456780' });
    change(bill);
    for (const _look of [1, 2]) ask('vx-rofa-salesbill-checkMisPayFlag', { billId });
    expect([arrivals(billId), total('balance', compId)]).toEqual([money, owed]);
  },
);

// A sale waits when the phone is to pay the whole of it. With any part in cash or on credit it
// counts at once, and the phone's part is owed meanwhile. The payments are functions because
// accounts are known only once the shop is open.
test.each([
  ['a part that came in cash', () => [inCash(50), byPhone(150)], { ...SOLD, owed: -150 }],
  ['a part on credit', () => [byPhone(150)], { ...SOLD, owed: -200 }],
  ['all of it on credit', () => [], { ...SOLD, owed: -200 }],
])('a sale counts at once with %s', (_what, ways, expected) => {
  const before = figures();
  sell(ways());
  expect(changed(before)).toEqual(expected);
});

test('a sale that is paid on a later day, in cash or by phone, leaves the day before as it was', () => {
  const yesterday = dateText(new Date(Date.now() - DAY));
  // Both sales are made with the clock a day back, and then the real time returns for the
  // payments.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() - DAY });
  const [byScan, otherwise] = [sell([byPhone(200)]), sell([byPhone(200)])];
  vi.useRealTimers();
  ask = logIn().ask;
  const [today, then] = [figures(), figures(yesterday)];
  payByScan(ask, byScan.val);
  // The sale counts on the day on which it is paid, not on the day it was made.
  expect(changed(today)).toEqual(SOLD);
  const { val: id, ver } = otherwise;
  // Although the form still names yesterday, the sale paid in cash counts today as well.
  sell([inCash(200)], { id, ver, proDate: yesterday });
  expect(changed(today)).toMatchObject({ list: 400, day: 400, lines: 2, stock: -4, owed: 0 });
  expect(changed(then, yesterday)).toMatchObject({ list: 0, day: 0, lines: 0 });
});

test.each([
  ['sold on credit', () => [], -200],
  ['paid in cash', () => [inCash(200)], 0],
])(
  'a sale that was %s stays sold when a phone is to pay it later, and is owed',
  (_how, ways, owed) => {
    const before = figures();
    const { val: id, ver } = sell(ways());
    expect(changed(before)).toEqual({ ...SOLD, owed });
    // Once a sale has counted, turning its payment into one by phone doesn't undo it. The 200
    // becomes a debt, even where cash had covered it before.
    sell([byPhone(200)], { id, ver });
    expect(changed(before)).toEqual({ ...SOLD, owed: -200 });
    payByScan(ask, id);
    expect(changed(before)).toEqual(SOLD);
  },
);

test('what a phone didn’t pay is owed once its customer has left with the goods, if anybody knows him', () => {
  const before = figures();
  const leave = (billId: number) =>
    ask('vx-rofa-salesbill-checkMisPayFlag', { billId, becomesDebt: 1 });
  // Customer 0 stands for nobody known, and a debt needs somebody who owes it, so this is refused.
  expect(() => leave(sell([byPhone(200)], { compId: 0 }).val)).toThrow('不允许欠款');
  // The sale is made by the clerk and turned into a debt by the boss, which sets up the check of
  // the clerk's rights further down.
  const [boss, clerk] = [ask, logIn('13800000003')];
  ask = clerk.ask;
  const { val: id } = sell([byPhone(200)]);
  ask = boss;
  // Leaving twice has the same effect as leaving once: 200 is owed, not 400.
  for (const _again of [1, 2]) leave(id);
  expect(changed(before)).toEqual({ ...SOLD, owed: -200 });
  // It is a debt like any other, also for who made it.
  expect(clerk.post('vx-rofa-cancellationBill', { id }).msg).toContain('权限');
  // The phone can still pay after the sale has become a debt, and this clears it.
  payByScan(ask, id);
  expect(changed(before)).toEqual(SOLD);
});

test('an earlier debt stays where it is when its customer leaves without paying it by phone', () => {
  const { val: debt } = sell([]);
  const before = figures();
  const openBills = () =>
    ask('vx-rofa-salesbill-openBills', { compId }).rows.map(({ id }: Form) => id);
  // The bill carries no goods and merely settles the earlier debt, so leaving it unpaid has
  // nothing to turn into a new debt.
  const settling = { details: [], fin: { verifyBillIds: String(debt), verifyMoney: -200 } };
  const { val: billId } = sell([byPhone(200)], { totalNum: 0 }, settling);
  ask('vx-rofa-salesbill-checkMisPayFlag', { billId, becomesDebt: 1 });
  expect([changed(before), openBills()]).toEqual([NOTHING, [debt]]);
  // A late payment still reaches the earlier debt and closes its bill.
  payByScan(ask, billId);
  expect([changed(before).owed, openBills()]).toEqual([200, []]);
});

test('home tells of a phone that didn’t pay until its sale is paid in another way', () => {
  const { val: billId } = sell([byPhone(200)]);
  ask('vx-rofa-salesbill-checkMisPayFlag', { billId, becomesDebt: 1 });
  // Nobody waits at a till so long.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 3 * 60_000 });
  const waiting = () => ask('vx-rofa-todo-list').salesPayFailureBill?.itemCnt;
  const before = waiting();
  const main = { hashKey: 'collected', shopId: 11, compId, proDate: dateText(), srcType: 8 };
  // This money names no bill, yet it settles the unpaid sale, and the reminder disappears.
  ask('vx-rofa-saveBill', { isPend: 0, main, details: [], payways: [inCash(200)], fin: {} });
  expect([before, waiting()]).toEqual([1, undefined]);
});

test('who has taken his unpaid sale back may ask for it again, as long as he hasn’t heard of it', () => {
  const clerk = logIn('13800000003');
  ask = clerk.ask;
  const { val: id } = sell([byPhone(200)]);
  // Both requests carry the same key, so the second gets the first one's answer instead of a
  // refusal for a bill that is already cancelled.
  const takeBack = () => clerk.post('vx-rofa-cancellationBill', { id, hashKey: 'void' });
  expect([takeBack(), takeBack()].map(({ data }) => data)).toEqual([{ val: id }, { val: id }]);
});

test('goods that nobody has paid for neither come back nor settle a debt, and can be sold to others', () => {
  const { val: id } = sell([byPhone(200)]);
  const { details, canRefund, main } = ask('vx-rofa-getBillFull', { id, isPend: 0 });
  expect([canRefund, main.unpaidMoney]).toEqual([false, 0]);
  const back = { ...shirt, relBillDetId: details[0].id, num: -1, price: 100, realPrice: 100 };
  const form = { isPend: 0, details: [{ ...back, money: -100 }], payways: [], fin: {} };
  const head = { shopId: 11, compId, proDate: dateText(), totalMoney: -100 };
  // Goods can come back as a negative line on an ordinary bill or on one that refers to the whole
  // sale. Both point at an unpaid line and must be refused.
  for (const own of [{}, { srcType: 9, relBillId: id }]) {
    const main = { ...head, ...own, hashKey: `back ${Object.keys(own)}` };
    expect(() => ask('vx-rofa-saveBill', { ...form, main })).toThrow('未付款');
  }
  // The waiting sale isn't offered as an open bill either, so no other payment can settle against
  // it.
  expect(ask('vx-rofa-salesbill-openBills', { compId }).total).toBe(0);
});
