/*
 * Saves bills through the same requests that a till sends and compares what they move: stock in
 * two shops, cash, the customer's balance, gift money and points, and the debt to a supplier. Most
 * of the tests build a form with `bill`, send it with `sell` or `boss.ask`, and let `changes` read
 * the state before and after. The shop is opened once and keeps what earlier tests did, so amounts
 * are compared as differences, and a new customer before each test starts without debts, money or
 * points. Further tests cover refused forms, repeated and outdated ones, searches, online payments
 * and activities.
 */
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import type { SaleForm, SaleFormLine } from '../../src/bill/saleForm';
import { ALREADY_SAVED } from '../../src/bill/saveRefusals';
import type { Form, Session } from '../core/people/session';
import { sentCode } from '../core/people/smsCodes';
import { value } from '../core/records/db';
import { post } from '../core/records/ledger';
import { annotate, dateText, find, update } from '../core/records/record';
import { demoSecurityCode } from '../demo/seedUnit';
import { closeTestShop, logIn, openTestShop, payTopUp } from '../testShop';

const STORED = 16;
const GIFT = 33554432;

let boss: ReturnType<typeof logIn>;
let shirt: Pick<SaleFormLine, 'tenantSpuId' | 'colorId' | 'sizeId'>;
let cash: number;
let customer: number;
let supplier: number;
let otherShopId: number;
/**
 * Shared by phone numbers, customer names and hash keys, and raised before each of them is made,
 * so that none is used twice by accident.
 */
let key = 0;

beforeAll(() => {
  openTestShop();
  boss = logIn();
  [shirt] = boss.ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 1 }).rows;
  const accounts = boss.ask('vx-fin-acct-list-by-tenantReal', { shopId: 11 }).rows;
  cash = accounts.find((account: Form) => account.name === '现金').id;
  supplier = boss.ask('vx-mdm-fetchSupplierList', { pageSize: 1 }).rows[0].id;
  otherShopId = 12;
});
afterAll(closeTestShop);

beforeEach(() => {
  key += 1;
  // Four padded digits after the prefix make a number of eleven digits, and another one for each
  // test.
  const mobile = `1370000${String(key).padStart(4, '0')}`;
  customer = boss.ask('vx-mdm-saveCustomer', { userName: `客户${key}`, mobile }).val;
});

/** A bill of shirts at 100 each. */
function bill(num: number, paid: number, more: Form = {}): SaleForm {
  // `main` is merged field by field and `payways` come after the cash, while other parts such as
  // `details` or `fin` replace the default as a whole.
  const { main, payways = [], ...parts } = more;
  // Two calls give two different bills even with equal arguments. A test that sends a bill again
  // must keep the form or hand over its `hashKey`.
  key += 1;
  const line = { ...shirt, num, price: 100, realPrice: 100, money: num * 100 };
  // A paid amount of 0 adds no cash row, and a negative one pays cash out, as for goods that come
  // back.
  const byCash = { typeId: 1, accountId: cash, money: paid, payFlag: 1, tallyType: 1 };
  return {
    isPend: 0,
    details: num ? [line] : [],
    payways: [...(paid ? [byCash] : []), ...payways],
    fin: { balance: 0 },
    ...parts,
    main: {
      hashKey: `test ${key}`,
      shopId: 11,
      compId: customer,
      proDate: dateText(),
      totalNum: num,
      totalMoney: num * 100,
      ...main,
    },
  };
}

const sell = (...args: Parameters<typeof bill>) => boss.ask('vx-rofa-saveBill', bill(...args));
/**
 * Names no account, because the money is already with the shop and no account gets more of it.
 */
const stored = (typeId: number, money: number) => ({ typeId, money, payFlag: 1, tallyType: 1 });

const recharge = (money: number, giftsMoney: number) =>
  boss.ask(
    'vx-mdm-payForRechargeMoney',
    bill(0, money, { main: { rechargeMoney: money, giftsMoney, totalMoney: money } }),
  );

function state() {
  // The reply has an entry per sku of the style, so the shirt is picked by colour and size; no
  // entry counts as no stock.
  const stock = (shopId: number) =>
    Object.values(
      boss.ask('vx-dres-fetchGoodsInventory', { tenantSpuIds: shirt.tenantSpuId, shopId }) as Form,
    ).find((sku) => sku.colorId === shirt.colorId && sku.sizeId === shirt.sizeId)?.stockNum ?? 0;
  const account = boss.ask('vx-fin-acct-list-by-tenantReal', { id: cash }).rows[0].balMoney;
  // The same request serves both parties: kind 2 goes with the customer's id and kind 1, below,
  // with the supplier's.
  const party = { traderKind: 2, traderId: customer };
  const { balance, giftBalance, score } = boss.ask('vx-acct-get-balanceAndScore', party);
  const owed = boss.ask('vx-acct-get-balanceAndScore', {
    traderKind: 1,
    traderId: supplier,
  }).balance;
  return {
    stock: stock(11),
    other: stock(otherShopId),
    cash: account,
    balance,
    gift: giftBalance,
    score,
    owed,
  };
}

/** What some bills changed; what isn't named must be as before. */
function changes(work: () => void) {
  const before = state();
  work();
  const after: Record<string, number> = state();
  // Differences are rounded to cents, so that remainders of floating-point sums don't count, and
  // zeros are dropped. An empty object therefore means that none of the seven values moved.
  return Object.fromEntries(
    Object.entries(before)
      .map(([name, amount]) => [name, Math.round((after[name] - amount) * 100) / 100])
      .filter(([, amount]) => amount),
  );
}

/**
 * Builds the form without saving it. `money` is what the customer gets for the pieces together:
 * two pieces for 195 come back at a `realPrice` of 97.5 each.
 */
function giveBack(saleId: number, num: number, money = num * 100) {
  const sale = boss.ask('vx-rofa-getBillFull', { id: saleId, isPend: 0 });
  // Refers to the first line of the sale, so a sale with several lines gives back just that one
  // here.
  const line = { ...shirt, relBillDetId: sale.details[0].id, num: -num, price: 100 };
  return bill(0, -money, {
    main: { srcType: 9, relBillId: saleId, totalMoney: -money },
    details: [{ ...line, realPrice: money / num, money: -money }],
  });
}

function transfer(steps: string[]) {
  key += 1;
  const billDetails = [{ ...shirt, commitNum: 3, price: 40, money: 120 }];
  const form = { hashKey: `test ${key}`, shopId: 11, otherShopId, billDetails };
  const { val } = boss.ask('vx-rofa-saveTransfersBill', form);
  // The sender cancels what is on its way, and the receiver takes it in or sends it back, so the
  // session moves to the shop whose turn it is.
  for (const step of steps) {
    const shopId = step === 'vx-inv-move-out-bill-cancel' ? 11 : otherShopId;
    boss.ask('vx-mdm-rofa-change-unit', { unitId: 1, shopId });
    boss.ask(step, { id: val });
  }
  // Back to shop 11, since a bill for a shop other than that of the session is refused.
  boss.ask('vx-mdm-rofa-change-unit', { unitId: 1, shopId: 11 });
}

function checkPlan(isRolledBack: boolean) {
  const { val } = boss.ask('vx-rofa-saveCheckPlan', { shopId: 11, checkType: '5' });
  // Counts seven pieces more than the books have. The plan therefore adds 7 when it is dealt with,
  // and takes them off again when it is rolled back.
  const commitNum = state().stock + 7;
  boss.ask('vx-rofa-saveCheckBill', { planId: val, billDetails: [{ ...shirt, commitNum }] });
  boss.ask('vx-rofa-dealCheckPlan', { id: val }, { bizDate: dateText() });
  if (isRolledBack) boss.ask('vx-rofa-rollBackCheckPlan', { id: val });
}

// Three pieces on credit owe 300. One comes back for 100 and 5 are let off, so 195 settle it. In
// the second row 95 were paid at once and 105 are owed, of which 100 go for the piece and 5 are
// let off, so nothing more is due.
test.each([
  ['some of it', 3, 0, 195],
  ['all that was left', 2, 95, 0],
])(
  'change that is wiped off a debt, %s, doesn’t come back with the goods',
  (_what, num, first, then) => {
    const day = { proDateGte: dateText(), proDateLte: dateText(), pageSize: 0 };
    // Other sales of the day are in the report too, so the test compares what was added since
    // `before`.
    const soldMoney = () =>
      boss
        .ask('vx-rofa-fetchProfitBySku', day)
        .rows.reduce((all: number, { money }: Form) => all + money, 0);
    const before = soldMoney();
    const { val } = sell(num, first);
    const fin = { balance: 0, verifyBillIds: String(val), verifyMoney: first - num * 100 };
    // One of them comes back, and the others are paid.
    sell(-1, then, { fin, main: { totalMoney: then, favorMoney: 5 } });
    const paid = first + then;
    expect(soldMoney() - before).toBeCloseTo(paid, 2);
    const { tenantSpuId, colorId, sizeId } = shirt;
    const rest = { tenantSpuId, colorId, sizeId, num: num - 1, compId: customer };
    // What was paid is spread over the pieces that the customer kept: 195 / 2 = 97.5 in the first
    // row, and 95 / 1 = 95 in the second.
    expect(boss.ask('vx-config-loadReturnPrice', rest).val).toBe(paid / (num - 1));
  },
);

test('change that is wiped off settled debts is money that the shop lets off, until the goods come back', () => {
  const day = { proDateGte: dateText(), proDateLte: dateText() };
  // The daily report and the `sold` table are read side by side, and both must tell the same
  // discount at each step.
  const wipedOff = () => [
    boss.ask('vx-rofa-diary-findProfitSum', day).faverMoney,
    value('SELECT sum(discount) FROM sold'),
  ];
  const before = wipedOff();
  const more = () => wipedOff().map((money, place) => money - before[place]);
  const { val } = sell(2, 0);
  const fin = { balance: 0, verifyBillIds: String(val), verifyMoney: -200 };
  sell(0, 195, { fin, main: { totalMoney: 195, favorMoney: 5 } });
  expect(more()).toEqual([5, 5]);
  // The customer gets back the 195 that he paid and not the 200 of the price, so the 5 that were
  // let off are no longer a discount.
  boss.ask('vx-rofa-saveBill', giveBack(val, 2, 195));
  expect(more()).toEqual([0, 0]);
});

test('goods that come back while their debt is settled take no points for the change that is wiped off, and no part of it', () => {
  const day = { proDateGte: dateText(), proDateLte: dateText() };
  const wipedOff = () => boss.ask('vx-rofa-diary-findProfitSum', day).faverMoney;
  const before = wipedOff();
  const { val } = sell(3, 0);
  const fin = { balance: 0, verifyBillIds: String(val), verifyMoney: -300 };
  // One piece comes back for 100 against a debt of 300, so 200 less the change are due. The same
  // form serves for the first save and for the later attempt to change it.
  const settling = (favorMoney: number, main: Form = {}) => {
    const totalMoney = 200 - favorMoney;
    return bill(-1, totalMoney, { fin, main: { totalMoney, favorMoney, ...main } });
  };
  const settled = boss.ask('vx-rofa-saveBill', settling(5));
  // The debt of three pieces brought 300 points, and the returned one takes 100 of them. The 5
  // that were let off belong to the two pieces that stay.
  expect([state().score, wipedOff() - before]).toEqual([200, 5]);
  // One of these two goes back at 97.5 and takes its half of the 5 with it, which leaves 2.5.
  boss.ask('vx-rofa-saveBill', giveBack(val, 1, 97.5));
  expect([state().score, wipedOff() - before]).toEqual([100, 2.5]);
  const { id, ver } = boss.ask('vx-rofa-getBillFull', { id: settled.val, isPend: 0 }).main;
  // After goods of the settled debt came back, the settling bill can't get another discount; it
  // has to be cancelled first.
  expect(boss.post('vx-rofa-saveBill', settling(0, { id, ver })).msg).toContain('请先作废该单据');
});

test('change that is wiped off counts once, also where a voucher pays more than is due', () => {
  const day = { proDateGte: dateText(), proDateLte: dateText() };
  const sums = () => {
    const { money, faverMoney } = boss.ask('vx-rofa-diary-findProfitSum', day);
    return [money, faverMoney];
  };
  const more = (before: number[]) => sums().map((money, index) => money - before[index]);
  const before = sums();
  const [coupon] = boss.ask('vx-qtr-groupon-findCoupons', { code: '880050' }).rows;
  const billGroupon = { deductionMoney: 50, coupons: [{ coupon, useCount: 1 }] };
  const { val: id } = sell(1, 100);
  const line = { ...shirt, num: 1, price: 48, realPrice: 48, money: 48 };
  // The goods cost 48, 3 are wiped off and 45 remain, which the voucher of 50 covers without cash.
  // The reports must show 45 and 3, with the 100 of the sale before that makes 145.
  sell(1, 0, { details: [line], billGroupon, main: { totalMoney: 45, favorMoney: 3 } });
  expect(more(before)).toEqual([145, 3]);
  const { details } = boss.ask('vx-rofa-getBillFull', { id, isPend: 0 });
  // The earlier sale of the same goods to the same customer keeps its full price for a return; the
  // change of the second one must not reach it.
  expect(details[0].moneyForReturn).toBe(100);
});

test('who only pays his debts has the change wiped off these, whichever bills he names', () => {
  const day = { proDateGte: dateText(), proDateLte: dateText() };
  const sums = () => {
    const { money, faverMoney } = boss.ask('vx-rofa-diary-findProfitSum', day);
    return [money, faverMoney];
  };
  const before = sums();
  const more = () => sums().map((money, index) => money - before[index]);
  const { val } = sell(2, 0);
  // A payment without goods has a total of 0 even with a discount. The debt of 200 is settled by
  // 195 in cash and the 5 that are wiped off.
  const paid = sell(0, 195, {
    fin: { balance: 0, verifyBillIds: String(val), verifyMoney: -200 },
    main: { srcType: 8, totalMoney: 0, favorMoney: 5 },
  });
  expect(more()).toEqual([195, 5]);
  // The same payment is changed to the full 200. It no longer names the debt in `fin`, and the 5
  // must still be gone from the discounts.
  sell(0, 200, { main: { id: paid.val, ver: paid.ver, srcType: 8, totalMoney: 0 } });
  expect(more()).toEqual([200, 0]);
});

// Both ways to settle a debt go through the same steps; they differ in `srcType` and in nothing
// else.
test.each([
  ['a payment', { srcType: 8 }],
  ['a sale that settles them', {}],
])('%s lets nothing off goods that have come back since', (_name, kind) => {
  const { val: debt } = sell(3, 0);
  const fin = { balance: 0, verifyBillIds: String(debt), verifyMoney: -300 };
  const paying = (favorMoney: number, main: Form = {}) =>
    bill(0, 300 - favorMoney, {
      fin,
      main: { totalMoney: 300 - favorMoney, favorMoney, ...kind, ...main },
    });
  const { val: id, ver } = boss.ask('vx-rofa-saveBill', paying(0));
  const { val: refund } = boss.ask('vx-rofa-saveBill', giveBack(debt, 1));
  // One of the three pieces has come back since the 300 were paid, so 12 can't be let off on them
  // afterwards.
  expect(boss.post('vx-rofa-saveBill', paying(12, { id, ver })).msg).toContain('请先作废该单据');
  boss.ask('vx-rofa-cancellationBill', { id: refund });
  // With the return cancelled the same change is accepted, also with the same `ver`, so the
  // refused attempt left the version as it was. Of the 300 for the goods 288 can now be given
  // back.
  boss.ask('vx-rofa-saveBill', paying(12, { id, ver }));
  const { details } = boss.ask('vx-rofa-getBillFull', { id: debt, isPend: 0 });
  expect(details[0].moneyForReturn).toBe(288);
});

test('change that is wiped off debts goes back with their goods, not with those that were sold beside them', () => {
  const day = { proDateGte: dateText(), proDateLte: dateText() };
  const wipedOff = () => boss.ask('vx-rofa-diary-findProfitSum', day).faverMoney;
  const before = wipedOff();
  const { val: debt } = sell(2, 0);
  const cheap = { ...shirt, num: 1, price: 10, realPrice: 10, money: 10 };
  const fin = { balance: 0, verifyBillIds: String(debt), verifyMoney: -200 };
  const main = { totalMoney: 190, favorMoney: 20 };
  // Goods for 10 and a debt of 200 come to 210, less 20 makes 190. Of the 20, half falls to the
  // cheap piece and half to the goods of the debt.
  const { val } = sell(1, 190, { details: [cheap], fin, main });
  // The cheap piece comes back for nothing, as its 10 were let off. That takes its half out of the
  // sum, and the other 10 leave with the goods of the debt.
  boss.ask('vx-rofa-saveBill', giveBack(val, 1, 0));
  expect(wipedOff() - before).toBe(10);
  boss.ask('vx-rofa-saveBill', giveBack(debt, 2, 190));
  expect(wipedOff() - before).toBe(0);
});

// Each row names what its bills move in the end, at 100 a piece. Points come with the sale, also
// with the part that is still owed: two pieces with 150 paid give 200 points and a debt of 50.
test.each<[string, () => void, Record<string, number>]>([
  ['a cash sale', () => sell(2, 200), { stock: -2, cash: 200, score: 200 }],
  ['a debt', () => sell(2, 150), { stock: -2, cash: 150, balance: -50, score: 200 }],
  [
    'a debt that is collected later',
    () => {
      // The sale already gave its 200 points, so the 50 that are collected later bring none.
      sell(2, 150);
      sell(0, 50, { main: { srcType: 8, totalMoney: 0 } });
    },
    { stock: -2, cash: 200, score: 200 },
  ],
  [
    'a debt that the next sale settles',
    () => {
      // The second sale asks for its own 100 and the 50 of the first, so its total is 150, though
      // its points come from its own goods.
      const { val } = sell(1, 50);
      const fin = { balance: 0, verifyBillIds: String(val), verifyMoney: -50 };
      sell(1, 150, { fin, main: { totalMoney: 150 } });
    },
    { stock: -2, cash: 200, score: 200 },
  ],
  [
    'too much money stays to the credit',
    () => sell(1, 130),
    { stock: -1, cash: 130, balance: 30, score: 100 },
  ],
  [
    'change goes back to an unknown customer',
    () => sell(1, 130, { main: { compId: 0 } }),
    { stock: -1, cash: 100 },
  ],
  ['a recharge with a gift', () => recharge(500, 50), { cash: 500, balance: 500, gift: 50 }],
  [
    'stored principal and gift money',
    () => {
      // 70 in cash, 100 of principal and 30 of gift money pay for two pieces. Gift money brings no
      // points, which leaves 170.
      recharge(100, 30);
      sell(2, 70, { payways: [stored(STORED, 100), stored(GIFT, 30)], useGiftPay: 1 });
    },
    { stock: -2, cash: 170, score: 170 },
  ],
  [
    'with one purse principal is spent before gift money',
    () => {
      // The form asks for 100 without telling the two kinds apart. The principal gives its 80, and
      // gift money the other 20, of which 20 remain; points come for the 80.
      recharge(80, 40);
      sell(1, 0, { payways: [stored(STORED, 100)] });
    },
    { stock: -1, cash: 80, gift: 20, score: 80 },
  ],
  [
    'change beside a voucher',
    () => {
      // The voucher pays 50 and the customer hands over 60 for goods of 100, so 10 go back and the
      // drawer keeps 50.
      const [coupon] = boss.ask('vx-qtr-groupon-findCoupons', { code: '880050' }).rows;
      const billGroupon = { deductionMoney: 50, coupons: [{ coupon, useCount: 1 }] };
      sell(1, 60, { billGroupon, main: { compId: 0 } });
    },
    { stock: -1, cash: 50 },
  ],
  [
    'cash back as gift money',
    () => {
      // The plan gives 20 for 400. After the sale is changed to 500 the customer must have 25 and
      // not 45, so the first gift is taken back.
      const form = bill(4, 400, { giveBilledCash: 1 });
      const { billedCashAmount } = boss.ask('vx-act-billedCashPlan-apply', form);
      expect(billedCashAmount).toBe(20);
      const { val, ver } = boss.ask('vx-rofa-saveBill', form);
      const { main, ...rest } = bill(5, 500, { giveBilledCash: 1 });
      boss.ask('vx-rofa-saveBill', { ...rest, main: { ...main, id: val, ver } });
    },
    { stock: -5, cash: 500, gift: 25, score: 500 },
  ],
  [
    'cash back for what is paid in the end, also when a change loses its answer and is changed again',
    () => {
      // The change to 600 is saved, but the till goes on as if it hadn't heard: it sends 500 under
      // the same key. The gift must be that for 500, with nothing left from 400 or 600.
      const { val: id, ver } = boss.ask('vx-rofa-saveBill', bill(4, 400, { giveBilledCash: 1 }));
      const lost = bill(6, 600, { giveBilledCash: 1, main: { id, ver } });
      const saved = boss.ask('vx-rofa-saveBill', lost);
      const main = { id, ver: saved.ver, hashKey: lost.main.hashKey };
      boss.ask('vx-rofa-saveBill', bill(5, 500, { giveBilledCash: 1, main }));
    },
    { stock: -5, cash: 500, gift: 25, score: 500 },
  ],
  [
    'cash back for new goods, but not once more for a debt that is settled with them',
    () => {
      // The bill is paid with 800, but 400 of it settle the older debt. The gift is that for 400
      // of new goods, in the trial as in the saved bill.
      const { val } = sell(4, 0);
      const fin = { balance: 0, verifyBillIds: String(val), verifyMoney: -400 };
      const form = bill(4, 800, { giveBilledCash: 1, fin, main: { totalMoney: 800 } });
      expect(boss.ask('vx-act-billedCashPlan-apply', form).billedCashAmount).toBe(20);
      boss.ask('vx-rofa-saveBill', form);
    },
    { stock: -8, cash: 800, gift: 20, score: 800 },
  ],
  [
    'a bill that is changed before its answer is heard',
    () => {
      // The till changes the bill without knowing that it was saved. The key is refused for
      // another content, and the refusal brings the id and version with which the till can send it
      // again as a change.
      const form = bill(4, 400, { giveBilledCash: 1 });
      boss.ask('vx-rofa-saveBill', form);
      const changed = bill(6, 600, { giveBilledCash: 1, main: { hashKey: form.main.hashKey } });
      const { code, data } = boss.post('vx-rofa-saveBill', changed);
      expect(code).toBe(ALREADY_SAVED);
      const main = { ...changed.main, id: data.val, ver: data.ver };
      boss.ask('vx-rofa-saveBill', { ...changed, main });
    },
    { stock: -6, cash: 600, gift: 30, score: 600 },
  ],
  [
    'points pay a part',
    () => {
      // The first sale gives 1000 points. The second spends 500 of them for 5 off, pays 95 and
      // earns 95, so 595 remain and the drawer has 1095.
      sell(10, 1000);
      const specials = [{ matId: 0, matCode: '66666', num: -1, price: 5, money: -5 }];
      sell(1, 95, { specials, main: { usedScore: 500, totalMoney: 95 } });
    },
    { stock: -11, cash: 1095, score: 595 },
  ],
  [
    'wiped-off change and another fee',
    () => sell(1, 107.5, { main: { favorMoney: 0.5, otherCost: 8, totalMoney: 107.5 } }),
    { stock: -1, cash: 107.5, score: 107.5 },
  ],
  [
    'a fee on the bill to which a debt is moved',
    () => {
      // The second bill takes over the debt of 50 and adds a fee of 8; nobody pays, so 58 are
      // owed. The fee brings points like goods do: 100 + 8.
      const { val } = sell(1, 50);
      const fin = { balance: 0, verifyBillIds: String(val), verifyMoney: -50 };
      sell(0, 0, { fin, main: { otherCost: 8, totalMoney: 58 } });
    },
    { stock: -1, cash: 50, balance: -58, score: 108 },
  ],
  [
    'goods that come back without having brought points',
    () => sell(-2, -200, { main: { totalMoney: -200 } }),
    { stock: 2, cash: -200 },
  ],
  [
    'a part comes back',
    () => {
      const { val } = sell(3, 300);
      boss.ask('vx-rofa-saveBill', giveBack(val, 2));
    },
    { stock: -1, cash: 100, score: 100 },
  ],
  ['a suspended bill moves nothing', () => sell(2, 200, { isPend: 1 }), {}],
  [
    'a suspended bill becomes a sale',
    () => {
      // Both forms share a key, and `pendId` names the bill that was put aside. The goods and
      // money move once, with the sale.
      const form = bill(2, 200);
      const { val } = boss.ask('vx-rofa-saveBill', { ...form, isPend: 1 });
      boss.ask('vx-rofa-saveBill', { ...form, pendId: val });
    },
    { stock: -2, cash: 200, score: 200 },
  ],
  [
    'a bill that was put aside without an answer is finished with its sale',
    () => {
      // The till sends no `pendId` here, as it heard no answer; the key alone leads to the bill.
      // Putting it aside twice gives the same id, and once it is sold it can't be put aside again.
      const form = bill(2, 200);
      const { val } = boss.ask('vx-rofa-saveBill', { ...form, isPend: 1 });
      expect(boss.ask('vx-rofa-saveBill', { ...form, isPend: 1, rem: 'more' }).val).toBe(val);
      boss.ask('vx-rofa-saveBill', form);
      expect(boss.post('vx-rofa-saveBill', { ...form, isPend: 1 }).msg).toContain('已保存');
      const { rows } = boss.ask('vx-trade-pendBill-findPendSimpleBill', { id: val });
      expect(rows).toEqual([]);
    },
    { stock: -2, cash: 200, score: 200 },
  ],
  [
    'an order takes money, its delivery the goods',
    () => {
      // The order brings 200 in cash, which stand to the customer's credit. The delivery is paid
      // from there, so the balance ends as it began and the cash counts once.
      const { val } = boss.ask('vx-rofa-saveSaleOrder', bill(2, 200));
      const { details } = boss.ask('vx-rofa-loadUnDeliveryData', { id: val });
      const parts = {
        details: [{ ...details[0], num: 2, money: 200 }],
        payways: [stored(STORED, 200)],
      };
      sell(2, 0, { ...parts, main: { srcType: 2 } });
    },
    { stock: -2, cash: 200, score: 200 },
  ],
  [
    'a purchase that is paid in part',
    () => boss.ask('vx-rofa-savePurchaseBill', bill(5, 300, { main: { compId: supplier } })),
    { stock: 5, cash: -300, owed: -200 },
  ],
  [
    'paying a supplier',
    () =>
      boss.ask('vx-mdm-payForGiveMoney', {
        compId: supplier,
        accountId: cash,
        payMoney: '200',
        hashKey: `test ${key}`,
      }),
    { cash: -200, owed: 200 },
  ],
  [
    'rent',
    () =>
      boss.ask(
        'vx-rofa-finExpBill-saveBill',
        bill(0, 0, { details: [{ catId: 'out1', money: 90 }], accountId: cash }),
      ),
    { cash: -90 },
  ],
  ['a transfer on its way', () => transfer([]), { stock: -3 }],
  [
    'a transfer that arrived',
    () => transfer(['vx-inv-move-in-bill-receive']),
    { stock: -3, other: 3 },
  ],
  ['a cancelled transfer', () => transfer(['vx-inv-move-out-bill-cancel']), {}],
  [
    'a transfer that is sent back',
    () => transfer(['vx-inv-move-in-bill-receive', 'vx-inv-move-in-bill-cancel']),
    {},
  ],
  ['a stock check', () => checkPlan(false), { stock: 7 }],
  ['a stock check that is rolled back', () => checkPlan(true), {}],
  [
    'an edited sale is as if the old one had never been',
    () => {
      // The first version takes five pieces and leaves a debt of 400. None of that may remain, so
      // the expected values are those of a plain sale of one piece.
      const { val, ver } = sell(5, 100, { main: { totalMoney: 500 } });
      const { main, ...rest } = bill(1, 100);
      boss.ask('vx-rofa-saveBill', { ...rest, main: { ...main, id: val, ver } });
    },
    { stock: -1, cash: 100, score: 100 },
  ],
  [
    'a cancelled sale',
    () => {
      // The recharge stays, as the cancellation undoes just the sale: 300 of cash and 100 of
      // stored money go back, and so do the points and the cash back.
      recharge(100, 0);
      const paid = { payways: [stored(STORED, 100)], giveBilledCash: 1 };
      const { val } = sell(4, 300, paid);
      boss.ask('vx-rofa-cancellationBill', { id: val });
    },
    { cash: 100, balance: 100 },
  ],
])('%s', (_reason, work, expected) => {
  // Compared as a whole, so a value that a row doesn't name must not have moved.
  expect(changes(work)).toEqual(expected);
});

// Each function makes a form that must be refused, and may save other bills first to bring about
// the situation. The last text is a part of the message that the till shows.
test.each<[string, () => SaleForm, string]>([
  [
    'a total that the lines don’t give',
    () => bill(2, 200, { main: { totalMoney: 190 } }),
    '应收金额不符',
  ],
  ['a debt without a customer', () => bill(1, 50, { main: { compId: 0 } }), '不能欠款'],
  [
    'a deposit that nobody paid',
    () => bill(1, 0, { main: { compId: 0, prepaid: 100 } }),
    '不能欠款',
  ],
  [
    'stored money that isn’t there',
    () => bill(1, 0, { payways: [stored(STORED, 100)] }),
    '储值余额不足',
  ],
  [
    'points that the customer doesn’t have',
    () => bill(1, 100, { main: { usedScore: 5 } }),
    '积分不足',
  ],
  ['a second return of the same pieces', () => giveBackTwice(), '可退数量'],
  ['more pieces than any bill has', () => bill(1_000_001, 0), '数量过大'],
  [
    'a bill that is put aside for another shop',
    () => bill(1, 0, { isPend: 1, main: { shopId: otherShopId } }),
    '切换到对应门店',
  ],
  [
    'a suspended bill that another till has finished',
    () => {
      // The first use of `pendId` finishes the suspended bill, so another sale with the same one
      // has nothing to finish.
      const { val: pendId } = boss.ask('vx-rofa-saveBill', bill(1, 0, { isPend: 1 }));
      sell(1, 100, { pendId });
      return bill(1, 100, { pendId });
    },
    '已完成',
  ],
  [
    'another payment of a debt that a later bill has settled',
    () => {
      // The debt of 50 was paid with the second sale. Paying the first bill in full afterwards
      // would take these 50 twice.
      const { val } = sell(1, 50);
      const fin = { balance: 0, verifyBillIds: String(val), verifyMoney: -50 };
      sell(1, 150, { fin, main: { totalMoney: 150 } });
      return bill(1, 100, { main: { id: val } });
    },
    '已被核销',
  ],
  [
    'a debt that nobody pays, moved to another bill',
    () => {
      // No goods and no money: the bill would just move 50 from one debt to another. With a fee on
      // it, as in the table above, that is allowed.
      const { val } = sell(1, 50);
      const fin = { balance: 0, verifyBillIds: String(val), verifyMoney: -50 };
      return bill(0, 0, { fin, main: { totalMoney: 50 } });
    },
    '请输入付款金额',
  ],
  [
    'the credit of an earlier bill, taken twice',
    () => {
      // The credit is 30. Named twice it would take 60 off and leave 40 to pay, but it counts
      // once, so the total should be 70.
      const { val } = sell(1, 130);
      const fin = { balance: 0, verifyBillIds: `${val},${val}`, verifyMoney: 60 };
      return bill(1, 40, { fin, main: { totalMoney: 40 } });
    },
    '应收金额不符',
  ],
  [
    'the credit of an earlier bill, which pays as stored money too',
    () => {
      // The credit of 50 already lowers the total from 100 to 50. Used up there, it can't pay the
      // rest as stored money.
      const { val } = sell(1, 150);
      const fin = { balance: 0, verifyBillIds: String(val), verifyMoney: 50 };
      return bill(1, 0, { fin, payways: [stored(STORED, 50)], main: { totalMoney: 50 } });
    },
    '储值余额不足',
  ],
  [
    'the deposit of an order that waits for its goods',
    () => {
      // The 60 are kept for the order, so they don't count as money that the customer can spend on
      // something else.
      boss.ask('vx-rofa-saveSaleOrder', bill(2, 60));
      return bill(1, 40, { payways: [stored(STORED, 60)] });
    },
    '储值余额不足',
  ],
  [
    'one voucher used as two',
    () => {
      // Naming the voucher twice, with its full count each time, would deduct 100 where it is
      // worth 50.
      const [coupon] = boss.ask('vx-qtr-groupon-findCoupons', { code: '880050' }).rows;
      const coupons = Array(2).fill({ coupon, useCount: coupon.count });
      return bill(1, 0, { billGroupon: { deductionMoney: 100, coupons } });
    },
    '重复使用',
  ],
  [
    'points that a sale gives by spending less than none',
    () => bill(1, 100, { main: { usedScore: -500 } }),
    '积分',
  ],
  [
    'money for points that nobody spends',
    () => {
      // The line takes 50 off for points, but the form has no `usedScore`, so no points would
      // leave the customer.
      const specials = [{ matId: 0, matCode: '66666', num: -1, price: 50, money: -50 }];
      return bill(1, 50, { specials, main: { totalMoney: 50 } });
    },
    '积分',
  ],
  [
    'a sale that was saved and changed, put aside',
    () => {
      // The key and id belong to a sale that is already in the books, and such a bill can't go
      // back to being suspended.
      const form = bill(1, 100);
      const { val, ver } = boss.ask('vx-rofa-saveBill', form);
      return bill(2, 200, { isPend: 1, main: { hashKey: form.main.hashKey, id: val, ver } });
    },
    '已保存',
  ],
  [
    'goods that nobody knows',
    () =>
      bill(1, 100, {
        details: [{ ...shirt, tenantSpuId: 1, num: 1, price: 100, realPrice: 100, money: 100 }],
      }),
    '货品不存在',
  ],
])('%s is refused, nothing changes and the key stays free', (_reason, makeForm, message) => {
  // Made outside `changes`, so that the bills which prepare a row don't count as an effect of the
  // refused one.
  const form = makeForm();
  const refused = changes(() => {
    const reply = boss.post('vx-rofa-saveBill', form);
    expect(reply.code).toBeLessThan(0);
    expect(reply.msg).toContain(message);
  });
  expect(refused).toEqual({});
  // A refused form must not use up its key, or the till couldn't send the corrected bill. Where
  // the key belongs to a saved sale, this is the same form once more, which is answered as a
  // repeat.
  const { hashKey } = form.main;
  expect(boss.post('vx-rofa-saveBill', bill(1, 100, { main: { hashKey } })).code).toBe(0);
});

/**
 * The first return takes both pieces and is saved. The second form is handed to the caller
 * unsaved, as it is the one to be refused.
 */
function giveBackTwice() {
  const { val } = sell(2, 200);
  boss.ask('vx-rofa-saveBill', giveBack(val, 2));
  return giveBack(val, 1);
}

test('bills are found by the name that their customer or supplier has now', () => {
  const sold = sell(1, 100).val;
  const aside = sell(1, 100, { isPend: 1 }).val;
  const form = bill(1, 100, { main: { compId: supplier } });
  const bought = boss.ask('vx-rofa-savePurchaseBill', form).val;
  // Renamed after the bills were saved, so they are found by the current name and not by one that
  // was written into them.
  boss.ask('vx-mdm-saveCustomer', { id: customer, userName: `改名${key}` });
  const found = (method: string, searchToken: string) =>
    boss.ask(method, { searchToken }).rows.map(({ id }: Form) => id);
  expect(found('vx-rofa-sales-bill-list', `改名${key}`)).toEqual([sold]);
  expect(found('vx-trade-pendBill-findPendSimpleBill', `改名${key}`)).toEqual([aside]);
  const { name } = boss.ask('vx-mdm-fetchSupplierList', { id: supplier }).rows[0];
  expect(found('vx-trade-purBill-findBill', name)).toContain(bought);
  // The list of sales doesn't show the purchase, though its supplier has the name that is
  // searched.
  expect(found('vx-rofa-sales-bill-list', name)).toEqual([]);
});

test('bills are found by the code or name of a style and by the end of a phone number', () => {
  const mobile = '13755501234';
  const { val: compId } = boss.ask('vx-mdm-saveCustomer', { userName: `来电${key}`, mobile });
  const sold = sell(1, 100, { main: { compId } }).val;
  const styles: Form[] = boss.ask('vx-syncdata', { table: 'dres_style' }).rows;
  const { code, name } = styles.find(({ id }) => id === shirt.tenantSpuId) as Form;
  const found = (searchToken: string) =>
    boss
      .ask('vx-rofa-sales-bill-list', { proDateGte: dateText(), searchToken })
      .rows.map(({ id }: Form) => id);
  // Other sales of the style may be in the list too, so this one just has to be among them. With
  // the phone number the result must be exactly one bill.
  expect(found(code.toLowerCase())).toContain(sold);
  expect(found(`${name} 01234`)).toEqual([sold]);
  expect(found('01234')).toEqual([sold]);
  expect(found(`${code} 01234`)).toEqual([sold]);
  // Both words have to fit the same bill: the number alone would find it, but no style has this
  // code.
  expect(found(`${code}9 01234`)).toEqual([]);
});

test('a sale is found by what stands beside one of its pieces', () => {
  const [line] = bill(1, 100).details;
  // The remark is written with a full-width digit and searched with a plain one, and the words are
  // found in the middle of the text.
  const sold = sell(1, 100, { details: [{ ...line, rem: '裤脚改短３公分' }] }).val;
  const found = (searchToken: string) =>
    boss.ask('vx-rofa-sales-bill-list', { searchToken }).rows.map(({ id }: Form) => id);
  expect(found('改短3')).toEqual([sold]);
  expect(found('改长')).toEqual([]);
});

test('bills are found by their goods and by the account that took their money', () => {
  const { val } = sell(1, 100);
  const found = (form: Form) =>
    boss.ask('vx-rofa-sales-bill-list', { shopId: 11, ...form }).rows.map(({ id }: Form) => id);
  expect(found({ tenantSpuId: shirt.tenantSpuId })).toContain(val);
  expect(found({ accountId: cash })).toContain(val);
  // A style without sales gives an empty list, which shows that the filter isn't just passed over.
  expect(found({ tenantSpuId: 1 })).toEqual([]);
});

test('a form that arrives twice is stored once, and another one under its key not at all', () => {
  const form = bill(1, 100);
  const first = boss.ask('vx-rofa-saveBill', form);
  // The repeat gets the same reply as the first time, with the same id and version, and moves
  // nothing.
  const again = changes(() => expect(boss.ask('vx-rofa-saveBill', form)).toEqual(first));
  expect(again).toEqual({});
  // A different content under a used key isn't taken for a repeat, because the till would then
  // believe that two pieces were saved.
  const other = bill(2, 200, { main: { hashKey: form.main.hashKey } });
  expect(changes(() => expect(boss.post('vx-rofa-saveBill', other).code).toBeLessThan(0))).toEqual(
    {},
  );
});

test('stored money pays only with the code from the customer’s phone, where the shop wants it', () => {
  const setNeeded = (val: string) => {
    const data = [{ ownerId: 11, code: 'sales_pay_stored_value_need_verify', val }];
    boss.ask('vx-config-saveSystemParam', { ownerKind: '9', data });
  };
  recharge(100, 0);
  setNeeded('1');
  const form = bill(1, 0, { payways: [stored(STORED, 100)] });
  const { mobile } = boss.ask('vx-mdm-user-cust-list', { id: customer }).rows[0];
  // The code is sent before the first attempt, so that attempt fails because the form doesn't
  // carry it and not because there is none.
  boss.ask('vx-rofa-storedPayCaptcha-send', {}, { mobile });
  const refused = changes(() =>
    expect(boss.post('vx-rofa-saveBill', form).msg).toContain('验证码'),
  );
  expect(refused).toEqual({});
  // An order paid with it would bring the goods, or cash when it ends.
  const ordered = changes(() => {
    const order = bill(1, 0, { payways: [stored(STORED, 100)] });
    expect(boss.post('vx-rofa-saveSaleOrder', order).msg).toContain('验证码');
  });
  expect(ordered).toEqual({});
  const verifyCode = sentCode(mobile, 'pay');
  let id = 0;
  const paid = changes(() => {
    id = boss.ask('vx-rofa-saveBill', { verifyCode, ...form }).val;
  });
  expect(paid).toEqual({ stock: -1, balance: -100, score: 100 });
  // A remark later needs no other one: none of his money goes by it.
  const { main, details, payways } = boss.ask('vx-rofa-getBillFull', { id });
  // A new key makes this a change of the bill and not a repeat of the first form. The stored
  // payment is the same as before, so no code is asked for.
  const { hashKey } = bill(1, 100).main;
  const again = { main: { ...main, hashKey, rem: 'for her' }, details, payways, fin: {} };
  expect(changes(() => boss.ask('vx-rofa-saveBill', again))).toEqual({});
  // The setting belongs to the shop and outlives the test; later ones pay with stored money and
  // send no code.
  setNeeded('0');
});

test('whoever leaves another number, or his first one, pays with what he has at once', () => {
  const set = (val: string) => {
    const data = [{ ownerId: 11, code: 'sales_pay_stored_value_need_verify', val }];
    boss.ask('vx-config-saveSystemParam', { ownerKind: '9', data });
  };
  set('1');
  const manager = logIn('13800000002');
  // The first customer changes his number and the second gets his first one. Both have their money
  // before that and ask for the code at the new number.
  for (const [former, now] of [
    ['13766660001', '13766660002'],
    ['', '13766660003'],
  ]) {
    const compId = manager.ask('vx-mdm-saveCustomer', { userName: now, mobile: former }).val;
    const main = { ...bill(0, 0).main, compId, rechargeMoney: 300 };
    const payways = [{ typeId: 1, accountId: cash, money: 300, payFlag: 1, tallyType: 1 }];
    manager.ask('vx-mdm-payForRechargeMoney', { main, details: [], payways, fin: {} });
    manager.ask('vx-mdm-saveCustomer', { id: compId, mobile: now });
    manager.ask('vx-rofa-storedPayCaptcha-send', {}, { custId: compId, mobile: now });
    const form = bill(1, 0, { main: { compId }, payways: [stored(STORED, 100)] });
    const verifyCode = sentCode(now, 'pay');
    // An empty message stands for a saved bill, so a refusal would show its reason here.
    expect(manager.post('vx-rofa-saveBill', { ...form, verifyCode }).msg).toBe('');
  }
  set('0');
});

test('no money goes to an account that the shop doesn’t have', () => {
  const accounts = boss.ask('vx-fin-acct-list-by-tenantReal', {}).rows;
  const elsewhere = accounts.find(({ shopId }: Form) => shopId === otherShopId);
  // One account exists but belongs to the other shop, the second id is unknown. Both are refused
  // alike, and nothing moves.
  for (const accountId of [elsewhere.id, 987654321]) {
    const payways = [{ typeId: 1, accountId, money: 100, payFlag: 1, tallyType: 1 }];
    const refused = () => boss.post('vx-rofa-saveBill', bill(1, 0, { payways })).msg;
    expect(changes(() => expect(refused()).toContain('账户'))).toEqual({});
  }
});

test('another business neither gives back what was sold here nor learns how much it was', () => {
  const { val } = sell(3, 300);
  const [{ id: relBillDetId }] = boss.ask('vx-rofa-getBillFull', { id: val }).details;
  const other = logIn('13800000031');
  const goods = [{ ...shirt, compId: customer, num: -1 }];
  const soldTo = ({ ask }: typeof boss) =>
    ask('vx-rofa-checkAllGoodSalesNum', { details: goods }).rows[0].soldNum;
  // The same question with the same customer and goods gives 3 to the shop that sold them and 0 to
  // the other business.
  expect([boss, other].map(soldTo)).toEqual([3, 0]);

  const { shopId } = other.record;
  const form = bill(-1, 0, { main: { shopId, compId: 0 } });
  const details = form.details.map((line) => ({ ...line, relBillDetId }));
  // The message says that the line doesn't exist, although it does in the first shop, so it tells
  // nothing about it.
  expect(other.post('vx-rofa-saveBill', { ...form, details }).msg).toBe('原单据明细不存在');
});

test('goods of a sale that was cancelled meanwhile aren’t exchanged, and the till says why', () => {
  const { val: id } = sell(1, 100);
  const [{ id: relBillDetId }] = boss.ask('vx-rofa-getBillFull', { id }).details;
  const form = bill(-1, 0, {});
  // Cancelled after the id of the line was read, as when another till does so while this one still
  // shows the sale.
  boss.ask('vx-rofa-cancellationBill', { id });
  const details = form.details.map((line) => ({ ...line, relBillDetId }));
  expect(boss.post('vx-rofa-saveBill', { ...form, details }).msg).toBe('单据已作废，不能退货');
});

test('whoever edits an outdated bill is told so', () => {
  const { val, ver } = sell(1, 100);
  // Both calls send the version of the first save but a new key, so the second is no repeat. The
  // first edit raises the version, and the second is refused without an effect.
  const edit = () => {
    const { main, ...rest } = bill(2, 200);
    return boss.post('vx-rofa-saveBill', { ...rest, main: { ...main, id: val, ver } });
  };
  expect(edit().code).toBe(0);
  expect(changes(() => expect(edit().msg).toContain('已被他人修改'))).toEqual({});
});

test('an online payment reaches the account when it is paid, and leaves it once there is cover', () => {
  const accounts = boss.ask('vx-fin-acct-list-by-tenantReal', { shopId: 11 }).rows;
  const online = accounts.find((account: Form) => account.acctType === 15);
  const money = () =>
    boss.ask('vx-fin-acct-list-by-tenantReal', { id: online.id }).rows[0].balMoney;
  const before = money();
  const payways = [{ typeId: 16384, accountId: online.id, money: 100, payFlag: 0, tallyType: 2 }];
  const { val: billId } = sell(1, 0, { payways });
  // Asking is also what brings the payment forward: the first look finds it open and the second
  // finds it paid.
  const isPaid = () => boss.ask('vx-rofa-salesbill-checkMisPayFlag', {}, { billId }).val;
  // Digits that somebody types to try it.
  boss.ask('vx-rofa-salesbill-launchMisOnlinePay', {}, { billId, payCode: '123456789' });
  expect([isPaid(), money() - before]).toEqual([false, 0]);
  // The order in the array matters: the look comes first, and the money is read after it has taken
  // effect.
  expect([isPaid(), money() - before]).toEqual([true, 100]);
  const { payways: paid, main } = boss.ask('vx-rofa-getBillFull', { id: billId });
  expect(paid[0]).toMatchObject({ typeId: 16640, payFlag: 1 });
  expect(main.onlinePayMoneyRemain).toBe(100);

  // Some of it was withdrawn.
  post(0, dateText(), [{ what: 'account', a: online.id, num: -60 }]);
  // The key stays the same in each call, as when a till repeats one cancellation.
  const cancel = (securityCode = demoSecurityCode) =>
    boss.post('vx-rofa-cancellationBill', { id: billId, hashKey: 'void', securityCode });
  expect(cancel('1234').msg).toBe('安全码错误');
  const unpaid = state();
  const refused = cancel();
  // With 60 withdrawn the account can't give back the 100. The cancellation is put off, goods and
  // points stay as they were, and the reply has a link for paying in what is lacking.
  expect(refused).toMatchObject({ code: 400, subCode: 401 });
  expect(state()).toEqual(unpaid);
  // Paying in completes the cancellation by itself: the refund goes out and the piece is back in
  // stock without another request.
  expect(payTopUp(refused.data.rechargeUrl)).toContain('已退款');
  expect(state().stock - unpaid.stock).toBe(1);
  expect(money()).toBe(0);
  // Asked again, the finished cancellation and the refund are both confirmed, and the account
  // shows that no money left twice.
  expect(cancel().data).toEqual({ val: billId });
  expect(boss.ask('vx-rofa-salesbill-refound', {}, { billId })).toEqual({ val: true });
  expect(money()).toBe(0);
});

// Two pieces cost 200, of which 150 are to come by phone. When one piece is given back, the other
// is worth 100, so 100 stay and 50 go back; in the other rows the whole 150 do.
test.each([
  ['cancelled', 0, { payFlags: [2], stock: 0, online: 0 }],
  ['given back', 2, { payFlags: [2], stock: 0, online: 0 }],
  ['given back in part', 1, { payFlags: [1, 2], stock: -1, online: 100 }],
])('money that arrives for a sale that was %s goes back as far', (_what, returned, after) => {
  const accounts = boss.ask('vx-fin-acct-list-by-tenantReal', { shopId: 11 }).rows;
  const { id: accountId } = accounts.find((account: Form) => account.acctType === 15);
  const onlineMoney = () =>
    boss.ask('vx-fin-acct-list-by-tenantReal', { id: accountId }).rows[0].balMoney;
  const before = { online: onlineMoney(), stock: state().stock };
  // The rest is on credit: of a sale that a phone pays whole nothing can come back yet.
  const payways = [{ typeId: 16384, accountId, money: 150, payFlag: 0, tallyType: 2 }];
  const { val: billId } = sell(2, 0, { payways });
  boss.ask('vx-rofa-salesbill-launchMisOnlinePay', {}, { billId, payCode: '134567890123456780' });
  // The return pays nothing out, since the phone payment is still open; it lowers what the
  // customer owes.
  if (returned) boss.ask('vx-rofa-saveBill', { ...giveBack(billId, returned), payways: [] });
  else boss.ask('vx-rofa-cancellationBill', { id: billId, securityCode: demoSecurityCode });
  const look = () => boss.ask('vx-rofa-salesbill-checkMisPayFlag', {}, { billId });
  const isKept = after.online > 0;
  // The first look finds the payment still open. After that it counts as paid where a part is
  // kept, and stays unpaid where the whole sum went back.
  expect([look(), look(), look()].map(({ val }) => val)).toEqual([false, isKept, isKept]);
  expect(look().isVoid).toBe(!isKept);
  expect({
    payFlags: boss
      .ask('vx-rofa-getBillFull', { id: billId })
      .payways.map((way: Form) => way.payFlag),
    stock: state().stock - before.stock,
    online: onlineMoney() - before.online,
  }).toEqual(after);
  // Goods, returns and payments must even out, so the customer neither owes anything nor has a
  // credit.
  expect(state().balance).toBe(0);
});

test.each<[string, (saleId: number) => unknown]>([
  ['a customer brings back', (id) => boss.ask('vx-rofa-saveBill', giveBack(id, 1))],
  ['a cancelled sale leaves', (id) => boss.ask('vx-rofa-cancellationBill', { id })],
  [
    'somebody finds',
    () => {
      const billDetails = [{ ...shirt, commitNum: state().stock + 1 }];
      boss.ask('vx-dres-adjustInv', { invId: 11, billDetails });
    },
  ],
  ['a stock check finds', () => checkPlan(false)],
])('deleted goods that %s are in the lists again', (_who, bring) => {
  // Sold before the style is deleted, as a return and a cancellation need a sale that they can
  // refer to.
  const { val } = sell(1, 100);
  const session = { unitId: 1, userId: 101 } as Session;
  update('dres_style', shirt.tenantSpuId, { flag: -1 }, session);
  bring(val);
  // Goods that are in stock again must be visible, so whatever brings a piece back also turns the
  // flag from -1 to 1.
  expect(find('dres_style', shirt.tenantSpuId, session)?.flag).toBe(1);
});

test('activities and coupons take off the same in the trial and in the saved bill', () => {
  const day = { startDate: '2026-01-01 00:00:00', endDate: '2099-12-31 23:59:59' };
  // From 200 on, 30 are taken off. Three pieces at 100 reach that and come to 270.
  const execVal = { execType: 22, execOther: [{ num: 200, value: 30 }] };
  const act = { actName: '满200减30', shopIds: '-1', spuRange: 1, ruleType: 2, execVal, ...day };
  boss.ask('vx-act-saveFull', act);
  const [{ id: actId }] = boss.ask('vx-act-list', { groupFlag: 1 }).rows;
  const { main, details } = bill(3, 0);
  const [match] = boss.ask('vx-config-loadFullReductionResult', { main, details }).rows;
  expect(match).toMatchObject({ id: actId, reachedAct: true, actMoney: 30 });
  // The server works out the reduction itself and refuses the full 300, naming the total that it
  // expects.
  expect(boss.post('vx-rofa-saveBill', bill(3, 300, { actIds: [actId] })).msg).toContain('应为270');
  const reduced = sell(3, 270, { actIds: [actId], main: { totalMoney: 270 } }).val;
  const [line] = boss.ask('vx-rofa-getBillFull', { id: reduced, isPend: 0 }).details;
  // The line keeps the activity and the reduced money, so a return can't bring more than the 270
  // that were paid.
  expect(line).toMatchObject({ actId, actType: expect.any(Number), moneyForReturn: 270 });
  expect(changes(() => sell(3, 270, { actIds: [actId], main: { totalMoney: 270 } }))).toMatchObject(
    { cash: 270 },
  );
  // Ended here, so that the activity doesn't meet the bills of later tests.
  boss.ask('vx-act-disable', { id: actId });
});

test('an activity counts for a changed sale as it did when it was sold: once, or not at all', () => {
  const execVal = { execType: 22, execOther: [{ num: 200, value: 30 }] };
  const day = { startDate: '2026-01-01 00:00:00', endDate: '2099-12-31 23:59:59' };
  const act = { shopIds: '-1', spuRange: 1, ruleType: 2, execVal, ...day };
  const { val: actId } = boss.ask('vx-act-saveFull', { ...act, actName: '满减' });
  // The same activity is named as a number and as a text. It must count once: 300 less 30 is 270,
  // not 240.
  const reduced = { actIds: [actId, String(actId)], main: { totalMoney: 270 } };
  const { val: id, ver } = sell(3, 270, reduced);
  const change = (seen: number) =>
    sell(3, 270, { ...reduced, main: { ...reduced.main, id, ver: seen } });
  const next = change(ver);
  boss.ask('vx-act-disable', { id: actId });
  // The activity has ended by now, but this sale was made with it, so the change still gets the
  // reduction. A new bill with it is refused below.
  change(next.ver);
  expect(boss.post('vx-rofa-saveBill', bill(3, 300, { actIds: [actId] })).msg).toContain('已结束');
});

test.each<[string, () => Form]>([
  [
    'stored money, though the customer owes by now',
    () => {
      // After the payment the customer buys another piece on credit. If the change took the stored
      // money anew, it would find none.
      recharge(100, 0);
      const paid = sell(1, 0, { payways: [stored(STORED, 100)] });
      sell(1, 0);
      return paid;
    },
  ],
  [
    'gift money, though there is principal again',
    () => {
      // The first sale uses up the principal, so the second takes its 50 from the gift money. The
      // new recharge must not lead the change to pay with principal instead.
      recharge(100, 50);
      const paid = sell(1, 0, { payways: [stored(STORED, 100)] });
      const more = sell(1, 50, { payways: [stored(STORED, 50)] });
      recharge(100, 0);
      expect([paid, more].map(({ giftBalance }) => giftBalance)).toEqual([50, 0]);
      return more;
    },
  ],
  [
    'points, though those that it brought are spent',
    () => {
      // The bill spends 200 points and brings new ones. Then the rest is taken away, so the
      // customer has 0 when the change arrives.
      recharge(500, 0);
      boss.ask('vx-mdm-saveScoreChange', { traderId: customer, score: 200 });
      const specials = [{ matCode: '66666', money: 2 }];
      const paid = sell(5, 498, { specials, main: { usedScore: 200, totalMoney: 498 } });
      boss.ask('vx-mdm-saveScoreChange', { traderId: customer, score: -state().score });
      return paid;
    },
  ],
])('a bill whose remark is changed keeps its %s', (_what, pay) => {
  const { val: id, ver } = pay();
  // The form is put together from what the server gives out, as a till does when it opens a bill
  // to edit it.
  const { main, payways, specials, details } = boss.ask('vx-rofa-getBillFull', { id });
  const before = state();
  const form = { isPend: 0, payways, specials, details, fin: { balance: 0 } };
  boss.ask('vx-rofa-saveBill', { ...form, main: { ...main, id, ver, rem: '改备注' } });
  // Compared in full and not as a difference: a new remark moves neither goods nor money nor
  // points.
  expect(state()).toEqual(before);
});

test.each<[string, save: string, load: string]>([
  ['sale', 'vx-rofa-saveBill', 'vx-rofa-getBillFull'],
  ['order', 'vx-rofa-saveSaleOrder', 'vx-rofa-loadOrderDetails'],
  ['purchase', 'vx-rofa-savePurchaseBill', 'vx-rofa-loadOrderDetail'],
  ['purchaseOrder', 'vx-rofa-savePurchaseOrder', 'vx-rofa-loadPurchaseOrderDetails'],
])('the head of a changed %s may come back as it was read', (kind, save, load) => {
  const compId = kind.startsWith('purchase') ? supplier : customer;
  const { val: id } = boss.ask(save, bill(2, 200, { main: { compId } }));
  const read = boss.ask(load, { id, isPend: 0 });
  const session = { unitId: 1 } as Session;
  const record = () => find(kind as 'sale', id, session) as Form;
  // The mark is set after the till has read the bill, so the head that comes back is older than
  // the record in this point.
  annotate(kind as 'sale', id, { printFlag: 1 }, session);
  const before = record();

  const { main, ...form } = bill(2, 200, { main: { compId, rem: '改过' } });
  // The id and version come from the head that was read, as `main` has none, and make this a
  // change. The `printFlag` of 0 is what the till still believes.
  boss.ask(save, { ...form, main: { ...read.main, printFlag: 0, ...main } });
  // Takes out what a change may alter. The rest must equal the record before, so the mark stays 1
  // although the form said 0.
  const { ver, updatedDate, hashKey, rem, form: _form, ...after } = record();
  expect(rem).toBe('改过');
  expect(before).toMatchObject(after);
  // The comparison above starts from the new fields; this one makes sure that nothing from the
  // head was stored as a field that the record didn't have.
  expect(Object.keys(before)).toEqual(expect.arrayContaining(Object.keys(after)));
});
