import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { BillCustomPayModelType } from '../../src/bill/BillCustomPayModelType';
import { saveParam } from '../core/params';
import type { Form } from '../core/people/session';
import { sentCode } from '../core/people/smsCodes';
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
  coupon = ask('vx-rofa-saveCoup', {
    title: '减10',
    bizType: 0,
    groupValueLimit: 0,
    spuRange: 1,
    sendType: 1,
    shopIds: [-1],
    execDto: { execType: 5, execNum: 10 },
    effectPeriodType: 1,
    receiveEffectPeriod: 90,
    receiveEffectPeriodUnit: 2,
  }).val;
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
function openCustomer(till: Till) {
  customers += 1;
  const mobile = `1397777${1000 + customers}`;
  const compId: number = boss.ask('vx-mdm-saveCustomer', {
    userName: `客人${customers}`,
    mobile,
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
  return {
    buy: (payways: Form[] = []) =>
      send(SAVE, { main: { totalMoney: PRICE }, details: [line], payways, ...gifts }),
    cash,
    stored: (money: number) => [
      { typeId: BillCustomPayModelType.balancePay, money, payFlag: 1, tallyType: 1 },
    ],
    collect: (money: number) => send(SAVE, { main: { srcType: 8 }, payways: cash(money) }),
    settle() {
      const bills = openBills();
      const totalMoney = -bills.reduce((sum, { balance }) => sum + balance, 0);
      const fin = { verifyBillIds: bills.map(({ id }) => id).join(), verifyMoney: -totalMoney };
      return send(SAVE, { main: { totalMoney }, fin, payways: cash(totalMoney), ...gifts });
    },
    /** With all that the page proposes. */
    recharge(money: number) {
      const main = { rechargeMoney: money };
      const preview = { main: { ...main, compId, shopId: 11 }, payways: cash(money) };
      const { flag, id, cashMoney, score } = till.ask('vx-mdm-applyForRechargeMoney', preview);
      const gift = flag === 1 && { giftsMoney: cashMoney, giftsScore: score, rechargeEventId: id };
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
