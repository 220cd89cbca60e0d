import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { BillCustomPayModelType } from '../../src/bill/BillCustomPayModelType';
import { saveParam } from '../core/params';
import type { Form } from '../core/people/session';
import { sentCode } from '../core/people/smsCodes';
import { testCoupon } from '../testCoupon';
import { closeTestShop, logIn, openTestShop } from '../testShop';

const BOSS = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };
const SAVE = 'vx-rofa-saveBill';
const RECHARGE = 'vx-mdm-payForRechargeMoney';
const PRICE = 1000;

type Till = ReturnType<typeof logIn>;
let boss: Till;
let goods: Form;
let accountId: number;
let coupon: number;
let customers = 0;

beforeAll(() => {
  openTestShop();
  boss = logIn();
  const { ask } = boss;
  [goods] = ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 1 }).rows;
  const accounts = ask('vx-fin-acct-list-by-tenantReal', { shopId: 11 }).rows as Form[];
  accountId = accounts.find(({ name }) => name === '现金')?.id;
  coupon = ask('vx-rofa-saveCoup', testCoupon(10)).val;
  const tenPercent = { execType: 31, execOther: [{ num: 100, value: 10 }] };
  ask('vx-act-billedCashPlan-save', { execVal: tenPercent, roundMode: -1 });
  const { id, flag } = ask('vx-act-billedCashPlan-get');
  if (flag !== 1) ask('vx-act-billedCashPlan-enable', { id });
  const rules = [{ treshold: 400, coupons: [{ id: coupon, num: 1 }] }];
  ask('vx-rofa-billedCoupsPlan-save', { rules });
  ask('vx-rofa-rechargeCoupsPlan-save', {
    rules: [{ treshold: 500, coupons: [{ id: coupon, num: 2 }] }],
  });
  const { id: welcome } = ask('vx-rofa-getNewUserCouponPlan');
  if (welcome) ask('vx-rofa-disableNewUserCouponPlan', {}, { id: welcome });
  saveParam('shop', 11, 'sales_pay_stored_value_need_verify', '1', BOSS);
  saveParam('unit', 1, 'rofa_coupon_owner_mode', '1', BOSS);
});
afterAll(closeTestShop);

/** What a customer can do at a till, which sends a code to his phone where his money needs one. */
function openCustomer(till: Till, referrerId = 0) {
  customers += 1;
  const mobile = `1397777${1000 + customers}`;
  const compId: number = boss.ask('vx-mdm-saveCustomer', {
    userName: `客人${customers}`,
    mobile,
    referrerId,
  }).val;
  let codes = 0;

  function send(method: string, { main, ...parts }: Form) {
    const head = { hashKey: randomUUID(), shopId: 11, compId, ...main };
    const form = { isPend: 0, details: [], fin: {}, payways: [], ...parts, main: head };
    const reply = till.post(method, form);
    if (reply.code === 0) return reply.data.val as number;
    if (!reply.msg.includes('验证码')) throw new Error(reply.msg);
    codes += 1;
    till.ask('vx-rofa-storedPayCaptcha-send', {}, { custId: compId, mobile });
    return till.ask(method, { ...form, verifyCode: sentCode(mobile, 'pay') }).val as number;
  }

  const cash = (money: number) =>
    money ? [{ typeId: 1, accountId, money, payFlag: 1, tallyType: 1 }] : [];
  const { tenantSpuId, colorId, sizeId } = goods;
  const line = {
    tenantSpuId,
    colorId,
    sizeId,
    num: 1,
    price: PRICE,
    realPrice: PRICE,
    money: PRICE,
  };
  const gifts = { giveBilledCash: 1, giveCoupons: 1 };
  const openBills = () => till.ask('vx-rofa-salesbill-openBills', { compId }).rows as Form[];
  const priced = (money: number) => [{ ...line, price: money, realPrice: money, money }];
  return {
    compId,
    order: (money: number, id?: number) =>
      send('vx-rofa-saveSaleOrder', {
        main: { totalMoney: money, id },
        details: priced(money),
        payways: cash(money),
        giveCoupons: 1,
      }),
    spendGift: (money: number) =>
      send(SAVE, {
        main: { totalMoney: money },
        details: priced(money),
        payways: [
          { typeId: BillCustomPayModelType.storedGiftPay, money, payFlag: 1, tallyType: 1 },
        ],
      }),
    buy: (payways: Form[] = []) =>
      send(SAVE, { main: { totalMoney: PRICE }, details: [line], payways, ...gifts }),
    bringBack: (payways: Form[]) =>
      send(SAVE, {
        main: { totalMoney: -PRICE },
        details: [{ ...line, num: -1, money: -PRICE }],
        payways,
      }),
    cash,
    stored: (money: number) => [
      { typeId: BillCustomPayModelType.balancePay, money, payFlag: 1, tallyType: 1 },
    ],
    gift: (money: number) => [
      { typeId: BillCustomPayModelType.storedGiftPay, money, payFlag: 1, tallyType: 1 },
    ],
    collect: (money: number) => send(SAVE, { main: { srcType: 8 }, payways: cash(money) }),
    settle() {
      const bills = openBills();
      const totalMoney = -bills.reduce((sum, { balance }) => sum + balance, 0);
      const fin = { verifyBillIds: bills.map(({ id }) => id).join(), verifyMoney: -totalMoney };
      return send(SAVE, { main: { totalMoney }, fin, payways: cash(totalMoney), ...gifts });
    },
    /** With all that the page proposes. */
    recharge(money: number, id?: number) {
      const main = { rechargeMoney: money, id };
      const preview = { main: { ...main, compId, shopId: 11 }, payways: cash(money) };
      const {
        flag,
        id: rule,
        cashMoney,
        score,
      } = till.ask('vx-mdm-applyForRechargeMoney', preview);
      const gift = flag === 1 && {
        giftsMoney: cashMoney,
        giftsScore: score,
        rechargeEventId: rule,
      };
      return send(RECHARGE, { main: { ...main, ...gift }, payways: cash(money), giveCoupons: 1 });
    },
    /** He has so much, and nothing that came with it. */
    bring: (money: number) =>
      boss.ask(RECHARGE, {
        isPend: 0,
        main: { hashKey: randomUUID(), shopId: 11, compId, rechargeMoney: money },
        payways: cash(money),
      }),
    outcome() {
      const figures = boss.ask('vx-acct-get-balanceAndScore', { traderKind: 2, traderId: compId });
      const asked = { main: { compId }, details: [] };
      const { balance, giftBalance: gift, score } = figures;
      const { usableCoups } = boss.ask('vx-rofa-salesbill-usableCoups', asked);
      return { balance, gift, score, coupons: usableCoups.length, open: openBills().length, codes };
    },
  };
}

type Customer = ReturnType<typeof openCustomer>;

const WAYS: [string, (customer: Customer) => void, codes?: number][] = [
  ['in cash', ({ buy, cash }) => buy(cash(PRICE))],
  [
    'with stored money',
    ({ bring, buy, stored }) => {
      bring(PRICE);
      buy(stored(PRICE));
    },
    1,
  ],
  [
    'from what he has, since nobody typed anything',
    ({ bring, buy }) => {
      bring(PRICE);
      buy();
    },
    1,
  ],
  [
    'later, in one sum',
    ({ buy, collect }) => {
      buy();
      collect(PRICE);
    },
  ],
  [
    'later, in two parts',
    ({ buy, cash, collect }) => {
      buy(cash(200));
      collect(300);
      collect(500);
    },
  ],
  [
    'with the next bill',
    ({ buy, settle }) => {
      buy();
      settle();
    },
  ],
  [
    'later, with a recharge',
    ({ buy, recharge }) => {
      buy();
      recharge(PRICE);
    },
  ],
  [
    'later, with a part of two recharges',
    ({ buy, recharge }) => {
      buy();
      recharge(600);
      recharge(400);
    },
  ],
];

test.each(
  WAYS.flatMap(([way, pay, codes = 0]) =>
    ['13800000001', '13800000003'].map((who) => [way, who, pay, codes] as const),
  ),
)(
  'goods that are paid %s leave the same, whoever stands at the till: %s',
  (_way, who, pay, codes) => {
    const customer = openCustomer(logIn(who));
    pay(customer);
    expect(customer.outcome()).toEqual({
      balance: 0,
      gift: 100,
      score: 1000,
      coupons: 1,
      open: 0,
      codes,
    });
  },
);

test.each(WAYS.filter(([way]) => /^later|next bill/.test(way)))(
  'the list of what isn’t settled has goods until they are paid: %s',
  (_way, pay) => {
    const customer = openCustomer(boss);
    const { compId, buy } = customer;
    const unsettled: number[] = [];
    let sale = 0;
    const list = (verifyFlag: number): Form[] =>
      boss.ask('vx-rofa-sales-bill-list', { compId, flag: 1, verifyFlag }).rows;
    const look = () => unsettled.push(list(0).length);
    pay({
      ...customer,
      buy(payways) {
        sale = buy(payways);
        look();
        return sale;
      },
    });
    look();
    expect(unsettled).toEqual([1, 0]);
    expect(list(1)).toHaveLength(1);
    // Its page says what has been paid since.
    const { main, fin } = boss.ask('vx-rofa-getBillFull', { id: sale });
    expect([main.unpaidMoney, fin.payMoney + main.settledLater]).toEqual([0, PRICE]);
  },
);

test('the deposit of an order pays no other debt, so a recharge does', () => {
  const { order, buy, recharge, outcome } = openCustomer(boss);
  order(200);
  buy();
  recharge(PRICE);
  expect(outcome()).toMatchObject({ balance: 200, gift: 100, coupons: 1, open: 0 });
});

test('nobody owes what his own money can pay beside a gift', () => {
  const { buy, bring, cash, gift, outcome } = openCustomer(boss);
  buy(cash(PRICE));
  bring(900);
  buy(gift(100));
  expect(outcome()).toMatchObject({ balance: 0, gift: 90, open: 0 });
});

test.each<[string, (customer: Customer, recharge: number) => unknown]>([
  ['cancelled', (_customer, id) => boss.ask('vx-rofa-finInVipRechargeBill-deleteBill', { id })],
  ['paid out', ({ recharge }) => recharge(-PRICE)],
  [
    'paid out in two parts',
    ({ recharge }) => {
      recharge(-600);
      recharge(-400);
    },
  ],
])('a recharge that is %s takes along all that it had brought', (_how, end) => {
  const customer = openCustomer(boss);
  const id = customer.recharge(PRICE);
  const all = { balance: PRICE, gift: 120, score: 300, coupons: 2, open: 0, codes: 0 };
  expect(customer.outcome()).toEqual(all);
  end(customer, id);
  const nothing = { balance: 0, gift: 0, score: 0, coupons: 0, open: 0, codes: 0 };
  expect(customer.outcome()).toEqual(nothing);
  // Nor does it come back with a later word on the recharge.
  const { main, payways } = boss.ask('vx-rofa-finInVipRechargeBill-getBillFull', { id });
  boss.post(RECHARGE, { isPend: 0, main: { ...main, rem: '备注' }, payways, giveCoupons: 1 });
  expect(customer.outcome()).toEqual(nothing);
});

test.each<[string, (customer: Customer) => unknown]>([
  ['as if it were credit', ({ collect }) => collect(-PRICE)],
  [
    'for the goods that it had paid',
    ({ buy, stored, bringBack, cash }) => {
      buy(stored(PRICE));
      bringBack(cash(-PRICE));
    },
  ],
  [
    'once its goods are credit',
    ({ buy, stored, bringBack, collect }) => {
      buy(stored(PRICE));
      bringBack([]);
      collect(-PRICE);
    },
  ],
])('who pays recharged money out %s hears what stays of its gift', (_how, payOut) => {
  const customer = openCustomer(boss);
  customer.recharge(PRICE);
  expect(() => payOut(customer)).toThrow(/赠送金还有120元没有收回.*积分还有300分没有收回/s);
});

/** Pays recharged money out as if it were credit, as soon as somebody has agreed to all that stays. */
function payOutAsCredit(till: Till, { account = accountId, ...main }: Form) {
  const money = main.totalMoney ?? -PRICE;
  const payways = [{ typeId: 1, accountId: account, money, payFlag: 1, tallyType: 1 }];
  const head = { shopId: 11, srcType: 8, ...main, hashKey: randomUUID() };
  const form = { isPend: 0, details: [], fin: {}, payways, main: head };
  const { msg, data } = till.post(SAVE, form);
  return { msg, ...(msg ? till.ask(SAVE, { ...form, consent: msg }) : data) } as Form;
}

test('who has agreed that gifts of a recharge stay isn’t asked again, and another’s payout takes nothing', () => {
  const { compId, recharge, outcome } = openCustomer(boss);
  recharge(PRICE);
  const { val: id, ver } = payOutAsCredit(boss, { compId });
  expect(outcome()).toMatchObject({ balance: 0, coupons: 0 });
  expect(payOutAsCredit(boss, { compId, id, ver, rem: '备注' }).msg).toBe('');
  payOutAsCredit(boss, { compId: openCustomer(boss).compId, id, ver: ver + 1 });
  expect(outcome()).toMatchObject({ balance: PRICE, coupons: 2 });
});

test('coupons of a recharge follow the plan of its own shop, wherever its money is paid out', () => {
  const shopId = 12;
  const elsewhere = logIn();
  elsewhere.ask('vx-mdm-rofa-change-unit', { unitId: 1, shopId });
  const rules = [{ treshold: 700, coupons: [{ id: coupon, num: 1 }] }];
  elsewhere.ask('vx-rofa-rechargeCoupsPlan-save', { rules });
  const [{ id: account }] = elsewhere.ask('vx-fin-acct-list-by-tenantReal', { shopId }).rows;
  const { compId, recharge, outcome } = openCustomer(boss);
  recharge(PRICE);
  payOutAsCredit(elsewhere, { compId, shopId, account, totalMoney: -400 });
  expect(outcome()).toMatchObject({ balance: 600, coupons: 2 });
});

test('a recharge that is paid out as if it were credit leaves its customer’s friend no reward', () => {
  const rewards = ['referral', 'consume', 'recharge'].map((key) => ({
    key,
    flag: key === 'recharge',
    giftMoneyFlag: true,
    giftMoney: 5,
  }));
  boss.ask('vx-rofa-referral-rewardConfig-save', { roundMode: '-1', rewards });
  const friend = openCustomer(boss);
  const { recharge, collect } = openCustomer(boss, friend.compId);
  recharge(100);
  expect(friend.outcome().gift).toBe(5);
  collect(-100);
  expect(friend.outcome().gift).toBe(0);
});

test('what was paid out of a recharge is the deposit of an order that ends later, and his friend’s reward is whole', () => {
  const friend = openCustomer(boss);
  const { order, recharge } = openCustomer(boss, friend.compId);
  const id = order(200);
  recharge(PRICE);
  recharge(-200);
  const { gift } = friend.outcome();
  boss.ask('vx-rofa-orderDone', { id });
  expect([gift, friend.outcome().gift]).toEqual([40, 50]);
});

test('credit for goods takes no points when it is paid out, since it had brought none', () => {
  const rule = (domainKind: number) =>
    boss.ask('vx-score-rule-scoreRule-saveRuleFromMeta', { domainKind, money: 1, score: 1 });
  rule(23);
  const { buy, cash, bringBack, recharge, outcome } = openCustomer(boss);
  buy(cash(PRICE));
  bringBack([]);
  recharge(-PRICE);
  expect(outcome()).toMatchObject({ balance: 0, score: 0 });
  recharge(100);
  expect(outcome().score).toBe(100);
  recharge(-100);
  expect(outcome().score).toBe(0);
  rule(21);
});

test.each<[string, (customer: Customer) => unknown]>([
  ['as such', ({ recharge }) => recharge(-PRICE)],
  ['as if it were credit', ({ collect }) => collect(-PRICE)],
])(
  'money for goods that were paid in cash takes no gifts along when it leaves the purse %s',
  (_how, payOut) => {
    const customer = openCustomer(boss);
    const { recharge, buy, stored, cash, bringBack, outcome } = customer;
    recharge(PRICE);
    const before = outcome();
    buy(cash(PRICE));
    bringBack(stored(-PRICE));
    payOut(customer);
    expect(outcome()).toMatchObject({ ...before, open: expect.any(Number) });
  },
);

test('a recharge takes its gift along, also when a former one was spent and is cancelled', () => {
  const { recharge, buy, stored, outcome, bringBack } = openCustomer(boss);
  const former = recharge(PRICE);
  buy(stored(PRICE));
  recharge(PRICE);
  boss.ask('vx-rofa-finInVipRechargeBill-deleteBill', { id: former });
  bringBack(stored(-PRICE));
  recharge(-PRICE);
  expect(outcome()).toMatchObject({ balance: 0, gift: 0, score: 0, coupons: 0 });
});

test.each([
  [100, 1000],
  [1000, 100],
])('what was typed as %i and paid as %i has the coupons of the latter', (typed, paid) => {
  const recharged = openCustomer(boss);
  recharged.recharge(paid, recharged.recharge(typed));
  expect(recharged.outcome()).toMatchObject({ balance: paid, coupons: paid === PRICE ? 2 : 0 });

  const ordered = openCustomer(boss);
  ordered.order(paid, ordered.order(typed));
  expect(ordered.outcome()).toMatchObject({ balance: paid, coupons: paid === PRICE ? 1 : 0 });
});

test.each<[string, number, Form?]>([
  ['corrected', 100, { rechargeMoney: 100, giftsMoney: 0, giftsScore: 0 }],
  ['somebody else’s', 0, {}],
  ['cancelled', 0],
])('who has spent a recharge that is %s owes it once the shop has agreed', (_how, left, change) => {
  // What the goods had brought goes as far as nobody has paid them.
  const { recharge, buy, stored, cash, spendGift, outcome } = openCustomer(boss);
  const id = recharge(PRICE);
  buy(stored(PRICE));
  spendGift(150);
  const { main } = boss.ask('vx-rofa-finInVipRechargeBill-getBillFull', { id });
  const compId = left ? main.compId : openCustomer(boss).compId;
  const head = { ...main, compId, rechargeEventId: 0, ...change, hashKey: randomUUID() };
  const end = (consent?: string) =>
    change
      ? boss.post(RECHARGE, { isPend: 0, main: head, payways: cash(left || PRICE), consent })
      : boss.post('vx-rofa-finInVipRechargeBill-deleteBill', { id, consent });
  const { msg } = end();
  const owed = PRICE - left;
  const spent = 50 + owed / 10;
  expect(msg).toBe(`余额已使用，客户将欠款${owed}元。\n赠送的赠送金已用${spent}元。\n是否继续？`);
  expect(end(msg).msg).toBe('');
  expect(outcome()).toMatchObject({ balance: -owed, gift: -spent, open: 1 });
});

test('who takes a paid level back hears what of it is spent, before its price goes back', () => {
  const { compId, spendGift } = openCustomer(boss);
  const rank = { name: '金卡', price: 100, effectiveMonths: 1, benefits: { giftMoney: 50 } };
  const { val: svipId } = boss.ask('vx-rofa-svip-save', rank);
  const main = { hashKey: randomUUID(), shopId: 11, compId, svipId, price: 100 };
  const payways = [{ typeId: 1, accountId, money: 100, payFlag: 1, tallyType: 1 }];
  const { val: id } = boss.ask('vx-rofa-svipBill-saveBill', { main, payways });
  spendGift(30);
  const { msg } = boss.post('vx-rofa-svipBill-cancel', { id, reclaimBenefits: true });
  expect(msg).toContain('赠送金已用30元');
});
