/*
 * Checks what recharges, collected debts and payments to suppliers do to accounts, stored money,
 * gift money, points and coupons, mostly by sending the same requests as a client. Many tests take
 * the books before and after a step and compare only what has changed. One test shop serves the
 * whole file, while each test gets a new customer. Parameters and the recharge rule outlive a
 * test, so parameters are set back by the test that changes them, and tests that rely on the
 * rule's first tiers stand before those that replace it.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import type { SaleForm } from '../../../src/bill/saleForm';
import { storeBill } from '../../bill/bill';
import { findFile } from '../../core/documents/files';
import { readPdf } from '../../core/documents/readPdf';
import { saveParam } from '../../core/params';
import type { Form, Session } from '../../core/people/session';
import { total } from '../../core/records/ledger';
import { dateText, insert, update } from '../../core/records/record';
import { payByScan } from '../../demo/payByScan';
import { demoSecurityCode } from '../../demo/seedUnit';
import { closeTestShop, logIn, openTestShop } from '../../testShop';

/**
 * For calls that go straight to the records, past the requests. Its shop is the one that the forms
 * name, too.
 */
const session: Session = {
  id: '',
  unitId: 1,
  shopId: 11,
  userId: 101,
  isBoss: true,
  origin: '',
};
/**
 * Filled by the hooks below, so none of these can be used while the file is still being read. Only
 * customer changes from test to test.
 */
let boss: ReturnType<typeof logIn>;
let accounts: Form[];
let customer: number;
let supplier: number;
let rule: number;
let customers = 0;

/**
 * A new key for each sending, so that two equal forms in one test count as two wishes and not as a
 * repetition.
 */
const key = () => randomUUID();
const accountId = (name: string) => accounts.find((account) => account.name === name)?.id;

/**
 * Money that has already come, in cash unless another account is named. A negative amount pays
 * out.
 */
const way = (money: number, name = '现金') => ({
  typeId: 1,
  accountId: accountId(name),
  money,
  payFlag: 1,
  tallyType: 1,
});
/**
 * The same payment on the scan account, but still open: payFlag 0 instead of 1.
 */
const scan = (money: number) => ({
  ...way(money, '扫码收款'),
  typeId: 16384,
  payFlag: 0,
  tallyType: 2,
});

/** What the shop has on its accounts, and what stands between it and the two. */
function books() {
  // Adds up all accounts of the shop, so a payment split between cash and bank card shows as one
  // amount.
  const money = boss.ask('vx-fin-acct-list-by-tenantReal', { shopId: 11 }).rows as Form[];
  const of = (traderKind: number, traderId: number) =>
    boss.ask('vx-acct-get-balanceAndScore', { traderKind, traderId });
  const { balance, giftBalance, score } = of(2, customer);
  const accountMoney = money.reduce((sum, { balMoney }) => sum + balMoney, 0);
  return {
    account: accountMoney,
    balance,
    gift: giftBalance,
    score,
    owed: of(1, supplier).balance,
  };
}

/**
 * Leaves out whatever stayed the same, so an empty object means that nothing has moved. Rounding
 * to cents removes binary remainders: 100.3 - 100 gives 0.29999999999999716 and becomes 0.3.
 */
function difference(before: ReturnType<typeof books>) {
  const now = books();
  const changes = Object.entries(now).map(([name, value]) => [
    name,
    Math.round((value - before[name as keyof typeof now]) * 100) / 100,
  ]);
  return Object.fromEntries(changes.filter(([, change]) => change));
}

/**
 * What is passed in comes last and wins, which lets paySupplier replace the customer with the
 * supplier and lets an edit add its id.
 */
const head = (more: Form) => ({
  hashKey: key(),
  shopId: 11,
  compId: customer,
  proDate: dateText(),
  ...more,
});

/**
 * The last argument lands beside main, not in it; giveCoupons is read from there.
 */
const recharge = (main: Form, payways: Form[], more: Form = {}) =>
  boss.ask('vx-mdm-payForRechargeMoney', { isPend: '0', main: head(main), payways, ...more });

/**
 * Collects a debt as a sale bill without goods. The srcType 8 is what makes it a collection, and
 * favorMoney is the discount granted with it.
 */
const collect = (money: number, favorMoney: number) =>
  boss.ask('vx-rofa-saveBill', {
    isPend: '0',
    details: [],
    payways: [way(money)],
    fin: {},
    main: head({ srcType: 8, totalNum: 0, totalMoney: 0, mainDiscount: 1, favorMoney }),
  });

/**
 * Sends one flat record without payways, as this request expects. With id and ver in the last
 * argument it edits an earlier payment.
 */
const paySupplier = (payMoney: number, more: Form = {}) =>
  boss.ask('vx-mdm-payForGiveMoney', {
    ...head({ compId: supplier }),
    accountId: accountId('银行卡'),
    payMoney,
    payCap: 4,
    ...more,
  });

// The order matters: logging in needs the open shop, and the accounts must be known before way can
// find one by name. The plan gives two coupons for a recharge from 500 on, which the test of scan
// payments counts.
beforeAll(() => {
  openTestShop();
  boss = logIn();
  accounts = boss.ask('vx-fin-acct-list-by-tenantReal', { shopId: 11 }).rows as Form[];
  rule = boss.ask('vx-act-recharge-getActive', { shopId: 11 }).id;
  supplier = boss.ask('vx-mdm-fetchSupplierList', {}).rows[0].id;
  const coupon = insert('coupon', { title: '减20', effectPeriodType: 1 }, session);
  const rules = [{ treshold: 500, coupons: [{ id: coupon.id, num: 2 }] }];
  insert('couponPlan', { planKind: 'rechargeCoupsPlan', rules }, session);
});
beforeEach(() => {
  // The counter keeps names and mobile numbers apart: the first customer gets 13877100001, the
  // second 13877100002.
  customers += 1;
  const mobile = `13877${100000 + customers}`;
  customer = boss.ask('vx-mdm-saveCustomer', { userName: `客户${customers}`, mobile }).val;
});
afterAll(closeTestShop);

const CANCEL_RECHARGE = 'vx-rofa-finInVipRechargeBill-deleteBill';

// Points are switched on again before the books are read, so a score of 0 proves that none were
// booked and not merely that they are hidden.
test('where customers have no points, a recharge brings none, whatever its tier names', () => {
  saveParam('shop', 11, 'usescore', '0', session);
  const main = { rechargeMoney: 500, giftsMoney: 50, giftsScore: 100, rechargeEventId: rule };
  recharge(main, [way(500)]);
  saveParam('shop', 11, 'usescore', '1', session);
  expect(books()).toMatchObject({ balance: 500, gift: 50, score: 0 });
});

// Each row holds a way to pay, the changes it must cause and the request that cancels it. The
// payment is wrapped in a function because customer, supplier and rule don't exist yet when the
// table is built.
test.each<[string, () => Form, Form, string]>([
  [
    'a recharge over two accounts with the rule’s gift',
    () => {
      const main = { rechargeMoney: 500, giftsMoney: 50, giftsScore: 100, rechargeEventId: rule };
      return recharge(main, [way(200), way(300, '银行卡')]);
    },
    { account: 500, balance: 500, gift: 50, score: 100 },
    CANCEL_RECHARGE,
  ],
  [
    'all-in: everything is gift money',
    () => recharge({ rechargeMoney: 0, giftsMoney: 550 }, [way(500)]),
    { account: 500, gift: 550 },
    CANCEL_RECHARGE,
  ],
  [
    'by scan pay nothing comes before the money',
    () => recharge({ rechargeMoney: 500, giftsMoney: 50, giftsScore: 7 }, [scan(500)]),
    {},
    CANCEL_RECHARGE,
  ],
  [
    'money pays in advance, and a discount on nothing is nobody’s credit',
    () => collect(100, 20),
    { account: 100, balance: 100 },
    'vx-mdm-canclePayForCollectMoney',
  ],
  [
    'a supplier is owed less',
    () => paySupplier(400),
    { account: -400, owed: 400 },
    'vx-mdm-canclePayForGiveMoney',
  ],
])('%s, and cancelling takes it back', (_reason, pay, changes, cancelling) => {
  // The same starting point serves both comparisons, so the second one finds anything that
  // cancelling leaves behind.
  const before = books();
  const { val: id } = pay();
  expect(difference(before)).toEqual(changes);
  boss.ask(cancelling, { id, hashKey: key() });
  expect(difference(before)).toEqual({});
});

// Follows one bill from its half-paid state to its cancelling. Of 500, 100 is cash and counts at
// once; the 400 by scan hold back the gift, the points and the coupons until they have come.
test('what was paid by scan brings gift, points and coupons with the money, and once', () => {
  const before = books();
  const held = () => Number(boss.ask('vx-mdm-custValidCouponNum', {}, { id: customer }).val);
  const heldBefore = held();
  // Counts from what the customer held at the start, so coupons from elsewhere don't disturb the
  // test.
  const coupons = () => held() - heldBefore;
  const main = { rechargeMoney: 500, giftsMoney: 50, giftsScore: 7 };
  const { val: billId } = recharge(main, [way(100), scan(400)], { giveCoupons: 1 });
  expect([difference(before), coupons()]).toEqual([{ account: 100, balance: 100 }, 0]);
  boss.ask('vx-rofa-viprecharge-launchMisOnlinePay', { billId, payCode: '280000000000000001' });
  // Asks three times on purpose: only the first answer that the money has come may book it.
  for (let look = 0; look < 3; look += 1) {
    boss.ask('vx-rofa-viprecharge-checkMisPayFlag', { billId });
  }
  const all = { account: 500, balance: 500, gift: 50, score: 7 };
  expect([difference(before), coupons()]).toEqual([all, 2]);

  // Editing just the remark of a bill that is fully paid must not give its gift, points or coupons
  // a second time.
  const full = boss.ask('vx-rofa-finInVipRechargeBill-getBillFull', { id: billId });
  const edited = { ...full.main, hashKey: key(), rem: '改备注' };
  const { payways } = full;
  boss.ask('vx-mdm-payForRechargeMoney', { isPend: '0', main: edited, payways, giveCoupons: 1 });
  expect([difference(before), coupons()]).toEqual([all, 2]);
  // Cancelling this bill, part of which was paid online, sends a security code along, unlike the
  // cancelling of recharges paid in cash.
  boss.ask(CANCEL_RECHARGE, { id: billId, hashKey: key(), securityCode: demoSecurityCode });
  expect([difference(before), coupons()]).toEqual([{}, 0]);
});

test.each([
  ['says that it has come', {}],
  ['calls it cash', { typeId: 1, tallyType: 1 }],
])(
  'online money isn’t there because a form %s, and stays when its bill is edited',
  (_how, claim) => {
    const before = books();
    // The claim is spread last, so the form says that the money is there, in the second case even
    // as cash. The books must stay still until payByScan really pays.
    const payways = [{ ...scan(300), payFlag: 1, ...claim }];
    const main = { rechargeMoney: 300, rem: '' };
    const { val: id } = recharge(main, payways);
    expect(difference(before)).toEqual({});
    payByScan(boss.ask, id, { kind: 'recharge' });
    const paid = { account: 300, balance: 300 };
    expect(difference(before)).toMatchObject(paid);
    // The edit repeats the false claim. It must neither lose the 300 that have come nor count them
    // twice.
    recharge({ ...main, id, rem: '改备注' }, payways);
    expect(difference(before)).toMatchObject(paid);
  },
);

// Of 30 given, 20 are taken out by a second bill, which leaves 10. Taking 11 more is refused
// outright, while cancelling the first recharge is only asked about and then leads to 10 - 30 =
// -20.
test('gift money that is spent is asked about before its recharge is cancelled', () => {
  const { val: id } = recharge({ rechargeMoney: 100, giftsMoney: 30 }, [way(100)]);
  recharge({ rechargeMoney: 0, giftsMoney: -20, srcType: 3 }, []);
  const cancelling = { id, hashKey: key() };
  // Uses post and not ask because the refusal is the expected reply: its text is the question, and
  // sending the same text back as consent answers it.
  const { msg: consent } = boss.post(CANCEL_RECHARGE, cancelling);
  expect(consent).toContain('赠送的赠送金已用20元');
  const takeOut = (main: Form, payways: Form[]) => () => recharge(main, payways);
  expect(takeOut({ rechargeMoney: 0, giftsMoney: -11, srcType: 3 }, [])).toThrow('赠送金已使用');
  expect(books()).toMatchObject({ balance: 100, gift: 10 });
  // What he has had counts against his next gift.
  boss.ask(CANCEL_RECHARGE, { ...cancelling, consent });
  expect(books()).toMatchObject({ balance: 0, gift: -20 });
});

// One more than the 100 he has is refused, and the refused bill leaves no trace in his balance.
test('no more is paid out than a customer has', () => {
  recharge({ rechargeMoney: 100 }, [way(100)]);
  expect(() => recharge({ rechargeMoney: -101 }, [way(-101)])).toThrow('储值余额不足');
  expect(books()).toMatchObject({ balance: 100 });
});

// Here 300 of gift money was bought for 100, so 100 is all that can come back. After 60 have been
// paid out, 41 is too much and 40 is just right; the gift money ends at 300 - 60 - 40 = 200.
test('where payments are gift money, only what was paid comes back in cash', () => {
  recharge({ rechargeMoney: 0, giftsMoney: 300 }, [way(100)]);
  // Consents to the question about gifts that are not taken back and throws any other refusal, so
  // that the test can expect it.
  const payOut = (money: number) => () => {
    const form = { isPend: '0', main: head({ giftsMoney: -money }), payways: [way(-money)] };
    const { code, msg } = boss.post('vx-mdm-payForRechargeMoney', form);
    // What the shop gave on top may stay.
    if (msg?.includes('没有收回'))
      boss.ask('vx-mdm-payForRechargeMoney', { ...form, consent: msg });
    else if (code) throw new Error(msg);
  };
  payOut(60)();
  expect(payOut(41)).toThrow('最多可退40元');
  payOut(40)();
  expect(books()).toMatchObject({ balance: 0, gift: 200 });
});

/** Buys something for so much stored money. */
function spend(money: number) {
  // Any article will do, so the first one of the shop is sold.
  const [sku] = boss.ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 1 }).rows;
  const { tenantSpuId, colorId, sizeId } = sku;
  const line = { tenantSpuId, colorId, sizeId, num: 1, price: money, realPrice: money, money };
  const stored = { typeId: 16, money, payFlag: 1, tallyType: 1 };
  const main = head({ totalMoney: money });
  return boss.ask('vx-rofa-saveBill', { main, details: [line], payways: [stored], fin: {} });
}

// Recharges of 50 and 300 less 120 spent leave 230. Cancelling the 300 would bring him to -70,
// which is the debt named in the question. The balance of 230 after the question shows that asking
// alone cancels nothing.
test('whoever cancels a recharge that is spent hears first what its customer owes by it', () => {
  recharge({ rechargeMoney: 50 }, [way(50)]);
  const { val: id } = recharge({ rechargeMoney: 300 }, [way(300)]);
  spend(120);
  const cancelling = { id, hashKey: key() };
  const { msg: consent } = boss.post(CANCEL_RECHARGE, cancelling);
  expect([consent, books().balance]).toEqual([expect.stringContaining('客户将欠款70元'), 230]);
  boss.ask(CANCEL_RECHARGE, { ...cancelling, consent });
  expect(books().balance).toBe(-70);
});

// With this parameter on, spent principal isn't a matter of consent: both cancelling the recharge
// and lowering it from 300 to 100 are refused.
test('where debts are kept apart, principal that is spent keeps its recharge as it is', () => {
  saveParam('shop', 11, 'rofa_enable_verification', '1', session);
  const { val: id } = recharge({ rechargeMoney: 300 }, [way(300)]);
  const { val: sold } = spend(300);
  const lower = { main: head({ id, rechargeMoney: 100 }), payways: [way(100)] };
  // A function, because it sends both requests only when called; neither may succeed, or the
  // cancelling further down would find a changed bill.
  const tries = () => [
    boss.post(CANCEL_RECHARGE, { id, hashKey: key() }).msg,
    boss.post('vx-mdm-payForRechargeMoney', lower).msg,
  ];
  expect(tries()).toEqual(Array(2).fill(expect.stringContaining('储值已使用')));
  // Cancelling the sale gives the 300 back to the customer, and then the recharge can go as well.
  boss.ask('vx-rofa-cancellationBill', { id: sold, hashKey: key() });
  expect(boss.post(CANCEL_RECHARGE, { id, hashKey: key() }).code).toBe(0);
  saveParam('shop', 11, 'rofa_enable_verification', '0', session);
});

// The type 32 gives a fixed amount and 31 a percentage. Five percent of 305 is 15.25, which
// becomes 16 when rounded up and 15 in both other ways.
test.each([
  ['an amount', 32, '4', 20, 499, 20],
  ['a share, rounded up', 31, '0', 5, 305, 16],
  ['a share, rounded down', 31, '1', 5, 305, 15],
  ['a share, rounded half up', 31, '4', 5, 305, 15],
])('the rule gives %s', (_reason, execType, roundMode, value, money, cashMoney) => {
  // The second tier is one higher, so a result taken from the wrong tier would show. A recharge of
  // 499 still belongs to the tier from 300, and 299 reaches none.
  const execOther = [
    { num: 300, value },
    { num: 500, value: value + 1 },
  ];
  update('rechargeRule', rule, { roundMode, execVal: { execType, execOther } }, session);
  const main = { rechargeMoney: money };
  expect(boss.ask('vx-mdm-applyForRechargeMoney', { main })).toMatchObject({ flag: 1, cashMoney });
  expect(boss.ask('vx-mdm-applyForRechargeMoney', { main: { rechargeMoney: 299 } }).flag).toBe(0);
});

test('a changed rule and a missing tier are noticed', () => {
  const execOther = [{ num: 300, value: 20 }];
  // Leaves a single tier, 20 for 300, so a form that claims 50 must come from an older rule.
  update('rechargeRule', rule, { execVal: { execType: 32, execOther } }, session);
  const send = (main: Form, money: number) =>
    boss.post('vx-mdm-payForRechargeMoney', {
      isPend: '0',
      payways: [way(money)],
      main: head({ rechargeMoney: money, ...main }),
    });
  const told = (code: number, msg: string) => ({ code, msg: expect.stringContaining(msg) });
  const changed = { giftsMoney: 50, rechargeEventId: rule };
  const given = { giftsMoney: 20, rechargeEventId: rule };
  expect(send(changed, 300)).toMatchObject(told(-5003, '规则已变更'));
  // From here on only the amounts of tiers may be paid. A form without a rule gets its own code,
  // and 400 is refused although it lies above the tier of 300.
  saveParam('shop', 11, 'recharge_rule_fixed_money', '1', session);
  expect(send({}, 300).code).toBe(-5004);
  expect(send(changed, 300)).toMatchObject(told(-5003, '规则已变更'));
  expect(send(given, 400)).toMatchObject(told(-5003, '只能按固定档位'));
  expect(send(given, 300).code).toBe(0);
  saveParam('shop', 11, 'recharge_rule_fixed_money', '0', session);
});

// Compares the whole rule of shop 12 and not just its id, so that any change to it would be
// noticed.
test('a shop that changes its rule leaves those of the others in force', () => {
  const ruleOf = (shopId: number) => boss.ask('vx-act-recharge-getActive', { shopId });
  const other = ruleOf(12);
  expect([ruleOf(11).shopId, other.shopId]).toEqual([11, 12]);
  const execVal = { execType: 32, execOther: [{ num: 800, value: 80 }] };
  const { val } = boss.ask('vx-act-recharge-addAndStopOther', { shopId: 11, execVal });
  expect([ruleOf(11).id, ruleOf(12)]).toEqual([val, other]);
});

test('a supplier’s payment is read flat, and its edit replaces it', () => {
  const before = books();
  const { val: id } = paySupplier(400);
  const read = boss.ask('vx-mdm-payMoneyDetail', { id });
  expect(read).toMatchObject({ id, payMoney: 400, compId: supplier });
  expect(read.vxCaption).toMatchObject({ accountIdAbbr: '银行卡' });
  expect(read.vxCaption.compId).toBeTruthy();
  // The version comes from the bill just read. The result is -150 and not -550, because the edit
  // takes the place of the 400.
  paySupplier(150, { id, ver: read.ver });
  expect(difference(before)).toEqual({ account: -150, owed: 150 });
});

// Seen from shop 11, the bills of shop 12 shrink to one row. The purchase for 80 and the later one
// that pays 160 cancel each other out and make no row; the purchases for 300 and 50 come to -350.
// After the recharge of 500 that leaves 150.
test('a statement shows what was paid at once, and of other shops only what it comes to', () => {
  const [sku] = boss.ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 1 }).rows;
  const { tenantSpuId, colorId, sizeId } = sku;
  // Stores the bill directly, with a session for the shop in question, so that one test can sell
  // in two shops.
  const buy = (money: number, payways: Form[], shopId = 11) => {
    const line = { tenantSpuId, colorId, sizeId, num: 1, price: money, realPrice: money, money };
    const main = head({ totalMoney: money, shopId });
    const form = { isPend: 0, main, details: [line], payways, fin: {} } as unknown as SaleForm;
    return storeBill('sale', form, { ...session, shopId });
  };
  buy(100, [way(100)]);
  // What he owed there for a while is no row without money.
  buy(80, [], 12);
  const there = boss.ask('vx-fin-acct-list-by-tenantReal', { shopId: 12 }).rows[0].id;
  buy(80, [{ ...way(160), accountId: there }], 12);
  recharge({ rechargeMoney: 500 }, [way(500)]);
  buy(300, [], 12);
  buy(50, [], 12);
  const form = { compId: customer, shopId: 11 };
  const note = boss.ask('vx-mdm-searchCustomerBalanceNoteList', form);
  expect(note).toMatchObject({ beginMoney: 0, endMoney: 150, total: 3 });
  // The newest row comes first: the other shop's sum, then the recharge, then the sale that was
  // paid at once.
  const [elsewhere, paidIn, sold] = note.rows as Form[];
  expect(elsewhere).toEqual({
    id: expect.any(Number),
    proDate: dateText(),
    otherShopsMoney: -350,
    balance: 150,
    vxCaption: {},
  });
  expect(paidIn).toMatchObject({ rechargeMoney: 500, balance: 500 });
  expect(sold).toMatchObject({ totalMoney: 100, payMoney: 100, balance: 0 });
});

test('a statement adds up over several pages, and points end at what was typed', () => {
  recharge({ rechargeMoney: 300, giftsMoney: 20, giftsScore: 5 }, [way(300)]);
  collect(100, 20);
  recharge({ rechargeMoney: 50, giftsMoney: 0 }, [way(50)]);
  // Three movements with two rows to a page force a second page.
  const form = { compId: customer, proDateGte: dateText(), proDateLte: dateText(), pageSize: 2 };
  const read = (pageNo: number) =>
    boss.ask('vx-mdm-searchCustomerBalanceNoteList', form, { pageNo }) as Form;
  const [first, second] = [read(1), read(2)];
  const rows = [...first.rows, ...second.rows] as Form[];
  // From the newest back: 300 are recharged, 100 collected and 50 recharged. The discount of 20 on
  // the collection changes nothing.
  expect(rows.map(({ balance }) => balance)).toEqual([450, 400, 300]);
  // The sums on the first page must cover all pages, otherwise the beginning and the movements
  // wouldn't add up to 450.
  const { sum, beginMoney, endMoney } = first;
  expect(beginMoney + sum.rechargeMoney + sum.payMoney - sum.totalMoney).toBe(endMoney);
  expect(endMoney).toBe(450);
  for (const orderType of ['num', 'detail']) {
    const file = boss.ask('vx-mdm-selectedPDFNote', { ...form, orderType }).val;
    // The address of the file serves only for its path; the host is there because URL can't read a
    // relative address alone.
    const paper = findFile(new URL(file, 'http://shop.test').pathname);
    expect(paper?.type).toBe('application/pdf');
    expect(readPdf(paper?.content).texts).toContain('¥450.00');
    // Who gets it knows from which shop it is, and of which days.
    expect(decodeURIComponent(file)).toMatch(RegExp(`对账单 .+ ${dateText()}\\.pdf$`));
  }

  // This user is refused both the list and the paper made from it, so neither is a way around the
  // other.
  const clerk = logIn('13800000003');
  for (const method of ['vx-mdm-searchCustomerBalanceNoteList', 'vx-mdm-selectedPDFNote']) {
    expect(clerk.post(method, form).code).toBeLessThan(0);
  }

  // The first number is the change and the second the state that the user saw. With 5 points, -6
  // would end below 0, and a seen state of 4 is out of date.
  const adjust = (score: number, oldScore = 5) =>
    boss.post('vx-mdm-saveScoreChange', { traderId: customer, score, oldScore, hashKey: key() });
  expect(adjust(-6).msg).toContain('不能小于0');
  expect(adjust(-1, 4).msg).toContain('已变动');
  adjust(95);
  const { rows: moves } = boss.ask('vx-score-scoreAcctFlow-listByFlowCust', {
    traderId: customer,
    bizTypeIn: '6200,6120',
  });
  // The newest comes first: 5 points came with the recharge, and 95 typed by hand make 100. The
  // two refused changes have left no row.
  expect(moves.map(({ score, balScore }: Form) => [score, balScore])).toEqual([
    [95, 100],
    [5, 5],
  ]);
});

// The stock is compared as well as the message, so a refusal that had already moved the goods
// would fail.
test('who collects a debt hands out no goods with it', () => {
  const [{ tenantSpuId, colorId, sizeId }] = boss.ask('vx-syncdata', {
    table: 'dres_style_detail',
    pageSize: 1,
  }).rows;
  const pieces = () => total('stock', 11, tenantSpuId, colorId, sizeId);
  const before = pieces();
  const { msg } = boss.post('vx-rofa-saveBill', {
    isPend: '0',
    details: [{ tenantSpuId, colorId, sizeId, num: 1, price: 100, realPrice: 100, money: 100 }],
    payways: [way(1)],
    fin: {},
    main: head({ srcType: 8, totalNum: 1, totalMoney: 0 }),
  });
  expect([msg, pieces()]).toEqual(['收款单不能有货品', before]);
});
