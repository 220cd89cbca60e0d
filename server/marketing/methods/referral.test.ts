import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { BillCustomPayModelType } from '../../../src/bill/BillCustomPayModelType';
import { BillRecordType } from '../../../src/bill/BillRecordType';
import { doAtOnce } from '../../core/background/daily';
import type { Form } from '../../core/people/session';
import { run } from '../../core/records/db';
import { total } from '../../core/records/ledger';
import { dateText } from '../../core/records/record';
import { testCoupon } from '../../testCoupon';
import { closeTestShop, logIn, openTestShop } from '../../testShop';

const DAY_MS = 24 * 60 * 60 * 1000;
const SAVE = 'vx-rofa-referral-rewardConfig-save';

let boss: ReturnType<typeof logIn>;
let accountId: number;
let sku: Form;
let coupon: number;
let anna: number;
let ben: number;
let number = 0;

const newCustomer = (fields: Form = {}): number => {
  number += 1;
  return boss.ask('vx-mdm-saveCustomer', { userName: `客人${number}`, ...fields }).val;
};

const none = { flag: false, couponFlag: false, scoreFlag: false, giftMoneyFlag: false };
const NOTHING = { ...none, coupon: [], score: 0, giftMoney: 0, delayDays: 0 };

/** The settings with what is said for some events; the others are off. */
const settings = (own: Record<string, Form>, roundMode = '-1') => ({
  roundMode,
  rewards: ['referral', 'consume', 'recharge'].map((key) => ({
    ...NOTHING,
    key,
    ...(own[key] && { flag: true, ...own[key] }),
  })),
});
const fivePercent = { giftMoneyFlag: true, giftMoney: 5, delayDays: 7 };

const way = (money: number, typeId = 1) => ({
  typeId,
  money,
  payFlag: 1,
  tallyType: 1,
  ...(typeId === 1 && { accountId }),
});

function sell(compId: number, money: number, payways = [way(money)], main: Form = {}) {
  const line = { ...sku, num: 10, price: money / 10, realPrice: money / 10, money };
  const head = { hashKey: randomUUID(), shopId: 11, compId, totalMoney: money, ...main };
  const { val } = boss.ask('vx-rofa-saveBill', {
    isPend: 0,
    main: head,
    details: [line],
    payways,
    fin: { balance: 0 },
  });
  return val as number;
}

/** Below 0 it is paid out. */
const recharge = (money: number, { hashKey = randomUUID(), id }: Form = {}) =>
  boss.ask('vx-mdm-payForRechargeMoney', {
    main: { hashKey, id, shopId: 11, compId: ben, rechargeMoney: money },
    isPend: 0,
    details: [],
    payways: [way(money)],
    fin: { balance: 0 },
  }).val as number;

/** So many of the ten pieces come back. */
function giveBack(saleId: number, num: number) {
  const { main, details } = boss.ask('vx-rofa-getBillFull', { id: saleId });
  const money = -(main.totalMoney / 10) * num;
  const { id: relBillDetId, price, realPrice } = details[0];
  const line = { ...sku, relBillDetId, num: -num, price, realPrice, money };
  return boss.ask('vx-rofa-saveBill', {
    isPend: 0,
    details: [line],
    payways: [way(money)],
    fin: { balance: 0 },
    main: {
      hashKey: randomUUID(),
      shopId: 11,
      relBillId: saleId,
      totalMoney: money,
      srcType: BillRecordType.SaleReturnBill,
    },
  }).val as number;
}

const rewards = (form: Form = {}) => boss.ask('vx-rofa-referral-listRewards', form).rows as Form[];
const giftMoney = () => total('gift', anna);

function daysLater(days: number, work: () => void) {
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + days * DAY_MS });
  try {
    work();
  } finally {
    vi.useRealTimers();
  }
}

beforeAll(() => {
  openTestShop();
  boss = logIn();
  const accounts = boss.ask('vx-fin-acct-list-by-tenantReal', { shopId: 11 }).rows as Form[];
  accountId = accounts.find(({ name }) => name === '现金')?.id;
  const [found] = boss.ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 1 }).rows;
  sku = { tenantSpuId: found.tenantSpuId, colorId: found.colorId, sizeId: found.sizeId };
  coupon = boss.ask('vx-rofa-saveCoup', testCoupon(30)).val;
});
afterAll(closeTestShop);
beforeEach(() => {
  boss.ask(SAVE, settings({ consume: fivePercent }));
  anna = newCustomer();
  ben = newCustomer({ referrerId: anna });
});

test('a coupon that was stopped is promised to nobody', () => {
  const couponId = boss.ask('vx-rofa-saveCoup', testCoupon(20)).val;
  const gift = { couponFlag: true, coupon: [{ couponId, num: 1, subTitle: '减20' }] };
  boss.ask(SAVE, settings({ referral: gift }));
  boss.ask('vx-rofa-coupon-disable', { ids: String(couponId) });
  expect(boss.post(SAVE, settings({ referral: gift })).msg).toContain('已停用或已过期');
  const money = { ...gift, couponFlag: false, giftMoneyFlag: true, giftMoney: 5 };
  expect(boss.post(SAVE, settings({ referral: money })).msg).toBe('');
});

test('who brings a friend gets her coupon at once, for each friend once', () => {
  const gift = { couponFlag: true, coupon: [{ couponId: coupon, num: 2, subTitle: '减30' }] };
  // Some settings have the days of the other rewards here, too.
  boss.ask(SAVE, settings({ referral: { ...gift, delayDays: 7 } }));
  const carl = newCustomer({ referrerId: anna });
  expect(rewards({ referrerId: anna })).toMatchObject([
    { custId: carl, key: 'referral', flag: 1, couponNum: 2, issueDate: dateText() },
  ]);
  for (const referrerId of [0, ben, anna]) {
    boss.ask('vx-mdm-saveCustomer', { id: carl, userName: `客人${carl}`, referrerId });
  }
  expect(rewards({ referrerId: anna })).toHaveLength(1);
  expect(rewards({ referrerId: ben })).toEqual([]);
  const held = boss.ask('vx-rofa-getListBuyerCouponsForSeller', { custId: anna, flags: '1' });
  expect(held.rows.filter(({ receiveChannel }: Form) => receiveChannel === 9)).toHaveLength(2);
});

test('nobody refers himself', () => {
  const save = boss.post('vx-mdm-saveCustomer', { id: anna, userName: 'Anna', referrerId: anna });
  expect(save.msg).toContain('推荐人');
});

test('5 % of what her friend paid reach her on the seventh day, once', () => {
  sell(ben, 1000);
  doAtOnce('referralRewards');
  expect([giftMoney(), rewards({ referrerId: anna })[0].flag]).toEqual([0, 0]);
  daysLater(6, () => doAtOnce('referralRewards'));
  expect(giftMoney()).toBe(0);
  for (const day of [7, 7, 8]) daysLater(day, () => doAtOnce('referralRewards'));
  expect(giftMoney()).toBe(50);
  const [reward] = rewards({ referrerId: anna });
  expect(reward).toMatchObject({ flag: 1, giftMoney: 50, key: 'consume' });
});

test('what comes back takes its part of the reward along, before and after it is issued', () => {
  const sale = sell(ben, 1000);
  giveBack(sale, 4);
  expect(rewards({ referrerId: anna })).toMatchObject([{ flag: 0, giftMoney: 30 }]);
  giveBack(sale, 6);
  daysLater(7, () => doAtOnce('referralRewards'));
  expect([rewards({ referrerId: anna })[0].flag, giftMoney()]).toEqual([-1, 0]);

  boss.ask(SAVE, settings({ consume: { ...fivePercent, delayDays: 0 } }));
  const second = sell(ben, 1000);
  expect(giftMoney()).toBe(50);
  sell(anna, 30, [way(30, BillCustomPayModelType.storedGiftPay)]);
  boss.ask('vx-rofa-cancellationBill', { id: second });
  // She owes the 30 that she has spent.
  expect(giftMoney()).toBe(-30);
  expect(rewards({ referrerId: anna, flag: 1 })).toEqual([]);
});

test('a reward that waits follows its bill: changed, given back, taken again, another customer', () => {
  const id = sell(ben, 1000);
  const waiting = () => rewards({ referrerId: anna }).map((row) => [row.flag, row.giftMoney]);
  sell(ben, 600, undefined, { id });
  expect(waiting()).toEqual([[0, 30]]);
  const refund = giveBack(id, 5);
  expect(waiting()).toEqual([[0, 15]]);
  boss.ask('vx-rofa-cancellationBill', { id: refund });
  expect(waiting()).toEqual([[0, 30]]);
  sell(0, 600, undefined, { id });
  expect(waiting()).toEqual([[-1, 30]]);
  sell(ben, 600, undefined, { id });
  expect(waiting()).toEqual([[0, 30]]);
  sell(newCustomer(), 600, undefined, { id });
  expect(waiting()).toEqual([[-1, 30]]);
});

test.each([
  ['sale', 'consume', (money: number, form: Form) => sell(ben, money, undefined, form)],
  ['recharge', 'recharge', recharge],
] as const)('a %s whose answer got lost counts for what it was corrected to', (_, key, save) => {
  boss.ask(SAVE, settings({ [key]: { ...fivePercent, delayDays: 0 } }));
  const hashKey = randomUUID();
  const id = save(200, { hashKey });
  expect(giftMoney()).toBe(10);
  expect(save(900, { hashKey, id })).toBe(id);
  expect(giftMoney()).toBe(45);
  save(400, { id });
  expect(giftMoney()).toBe(20);
});

test('goods that come back on a bill of their own take their part of the reward along', () => {
  sell(ben, 1000);
  const line = { ...sku, price: 100, realPrice: 100 };
  const bring = (back: number, bought: number) => {
    const totalMoney = (bought - back) * 100;
    const details = [
      { ...line, num: -back, money: -back * 100 },
      { ...line, num: bought, money: bought * 100 },
    ].filter(({ num }) => num);
    return boss.ask('vx-rofa-saveBill', {
      main: { hashKey: randomUUID(), shopId: 11, compId: ben, totalMoney },
      isPend: 0,
      details,
      payways: [way(totalMoney)],
      fin: { balance: 0 },
    }).val as number;
  };
  const state = () => rewards({ referrerId: anna }).map((row) => [row.flag, row.giftMoney]);
  const all = bring(10, 0);
  expect(state()[0][0]).toBe(-1);
  boss.ask('vx-rofa-cancellationBill', { id: all });
  expect(state()).toEqual([[0, 50]]);
  bring(4, 1);
  expect(state()).toEqual([[0, 35]]);
});

test('recharged money that is paid out again takes its part of the reward along', () => {
  const gift = { giftMoneyFlag: true, giftMoney: 10, delayDays: 0 };
  boss.ask(SAVE, settings({ recharge: gift }));
  for (const money of [500, 300]) recharge(money);
  expect(giftMoney()).toBe(80);
  const paidOut = recharge(-400);
  expect(giftMoney()).toBe(40);
  boss.ask('vx-rofa-finInVipRechargeBill-deleteBill', { id: paidOut });
  expect(giftMoney()).toBe(80);
});

test('a return begins no reward for what was bought before there were any', () => {
  boss.ask(SAVE, settings({}));
  const sale = sell(ben, 1000);
  boss.ask(SAVE, settings({ consume: fivePercent }));
  giveBack(sale, 4);
  expect(rewards({ referrerId: anna })).toEqual([]);
});

test('goods that are exchanged on the bill pay nothing that counts', () => {
  const line = { ...sku, price: 100, realPrice: 100 };
  boss.ask('vx-rofa-saveBill', {
    main: { hashKey: randomUUID(), shopId: 11, compId: ben, totalMoney: 600 },
    details: [
      { ...line, num: 10, money: 1000 },
      { ...line, num: -4, money: -400 },
    ],
    isPend: 0,
    payways: [way(600)],
    fin: { balance: 0 },
  });
  expect(rewards({ referrerId: anna })).toMatchObject([{ giftMoney: 30 }]);
});

test('an exchange of goods that gift money paid for in part counts what was paid on top', () => {
  boss.ask('vx-mdm-payForRechargeMoney', {
    main: { hashKey: randomUUID(), shopId: 11, compId: ben, rechargeMoney: 10, giftsMoney: 500 },
    isPend: 0,
    details: [],
    payways: [way(10)],
    fin: { balance: 0 },
  });
  sell(ben, 1000, [way(500), way(500, BillCustomPayModelType.storedGiftPay)]);
  const line = (num: number, price: number) => ({
    ...sku,
    num,
    price,
    realPrice: price,
    money: num * price,
  });
  boss.ask('vx-rofa-saveBill', {
    main: { hashKey: randomUUID(), shopId: 11, compId: ben, totalMoney: 200 },
    isPend: 0,
    details: [line(10, 120), line(-10, 100)],
    payways: [way(200)],
    fin: {},
  });
  const money = rewards({ referrerId: anna }).map((row) => row.giftMoney);
  expect(money.toSorted((a, b) => b - a)).toEqual([25, 10]);
});

test('a debt counts when it is paid', () => {
  boss.ask('vx-config-saveSystemParam', {
    ownerKind: '9',
    data: [{ code: 'sales_bill_allow_balance', val: '1', domainKind: 'business', ownerId: 11 }],
  });
  const debt = sell(ben, 1000, [way(400)]);
  expect(rewards({ referrerId: anna })).toMatchObject([{ giftMoney: 20 }]);
  const main = { hashKey: randomUUID(), shopId: 11, compId: ben, totalMoney: 0 };
  boss.ask('vx-rofa-saveBill', {
    main: { ...main, srcType: BillRecordType.CollectionBill },
    isPend: 0,
    details: [],
    payways: [way(600)],
    fin: { balance: 0, verifyBillIds: String(debt) },
  });
  expect(rewards({ referrerId: anna })).toMatchObject([{ giftMoney: 50 }]);
});

test('money that went to an older debt counts for a newer one when the older is paid on its own', () => {
  const older = sell(ben, 1000, []);
  sell(ben, 600, [way(300)]);
  const main = { hashKey: randomUUID(), shopId: 11, compId: ben, totalMoney: 0, srcType: 8 };
  boss.ask('vx-rofa-saveBill', { main, isPend: 0, details: [], payways: [way(300)], fin: {} });
  const money = () => rewards({ referrerId: anna }).map(({ giftMoney }) => giftMoney);
  expect(money().sort()).toEqual([15, 15]);
  sell(ben, 1000, [way(1000)], { id: older });
  expect(money().sort()).toEqual([30, 50]);
});

test.each([
  ['0', 13],
  ['1', 12],
  ['4', 13],
  ['-1', 12.5],
])('5 %% of 250 rounded by mode %s are %s', (roundMode, money) => {
  boss.ask(SAVE, settings({ consume: fivePercent }, roundMode));
  sell(ben, 250);
  expect(rewards({ referrerId: anna })).toMatchObject([{ giftMoney: money }]);
});

test('money counts from the threshold on, and only what was really paid', () => {
  boss.ask(
    SAVE,
    settings({
      consume: { ...fivePercent, threshold: '500' },
      recharge: { scoreFlag: true, score: 10, threshold: '200' },
    }),
  );
  sell(ben, 499);
  expect(rewards({ referrerId: anna })).toEqual([]);
  sell(ben, 500);
  expect(rewards({ referrerId: anna })).toMatchObject([{ giftMoney: 25 }]);
  const recharge = {
    main: { hashKey: randomUUID(), shopId: 11, compId: ben, rechargeMoney: 200, giftsMoney: 100 },
    isPend: 0,
    details: [],
    payways: [way(200)],
    fin: { balance: 0 },
  };
  const { val } = boss.ask('vx-mdm-payForRechargeMoney', recharge);
  expect(total('score', anna)).toBe(20);
  boss.ask('vx-rofa-finInVipRechargeBill-deleteBill', { id: val });
  expect(total('score', anna)).toBe(0);
});

test('a return that is cancelled brings an issued reward back, coupons too', () => {
  const gifts = { couponFlag: true, coupon: [{ couponId: coupon, num: 1, subTitle: '减30' }] };
  boss.ask(SAVE, settings({ consume: { ...fivePercent, ...gifts, delayDays: 0 } }));
  const sale = sell(ben, 1000);
  const refund = giveBack(sale, 10);
  const state = () => {
    const [{ flag, couponNum }] = rewards({ referrerId: anna });
    return [giftMoney(), flag, couponNum];
  };
  expect(state()).toEqual([0, -1, 0]);
  boss.ask('vx-rofa-cancellationBill', { id: refund });
  expect(state()).toEqual([50, 1, 1]);
  boss.ask('vx-rofa-cancellationBill', { id: sale });
  expect(state()).toEqual([0, -1, 0]);
});

test('who has spent a reward that is none any more owes it, and his own money is still his', () => {
  boss.ask(SAVE, settings({ consume: { ...fivePercent, delayDays: 0 } }));
  const sale = sell(ben, 1000);
  boss.ask('vx-mdm-payForRechargeMoney', {
    main: { hashKey: randomUUID(), shopId: 11, compId: anna, rechargeMoney: 100 },
    isPend: 0,
    details: [],
    payways: [way(100)],
    fin: {},
  });
  sell(anna, 100, [way(50), way(50, BillCustomPayModelType.storedGiftPay)]);
  boss.ask('vx-rofa-cancellationBill', { id: sale });
  const { balance, giftBalance } = boss.ask('vx-acct-get-balanceAndScore', {
    traderKind: 2,
    traderId: anna,
  });
  expect([balance, giftBalance]).toEqual([100, -50]);
  expect(sell(anna, 100, [way(100, BillCustomPayModelType.balancePay)])).toBeGreaterThan(0);
});

test('a reward whose recharge was cancelled by hand is none any more', () => {
  boss.ask(SAVE, settings({ consume: { ...fivePercent, delayDays: 0 } }));
  sell(ben, 1000);
  const [{ rechargeId }] = rewards({ referrerId: anna });
  boss.ask('vx-rofa-finInVipRechargeBill-deleteBill', { id: rechargeId });
  expect([giftMoney(), rewards({ referrerId: anna, flag: 1 })]).toEqual([0, []]);
});

test('home, records and ranking agree', () => {
  const before = boss.ask('vx-rofa-referral-stat');
  sell(ben, 1000);
  sell(ben, 200);
  daysLater(7, () => doAtOnce('referralRewards'));
  sell(ben, 400);
  const now = boss.ask('vx-rofa-referral-stat');
  expect(now.giftMoneyIssued - before.giftMoneyIssued).toBe(60 + before.giftMoneyToBeIssued);
  expect(now.giftMoneyToBeIssued).toBe(20);
  const issued = rewards({ referrerId: anna, flag: 1 }).map((row) => row.giftMoney);
  const name = boss.ask('vx-rofa-referral-listRewards', { referrerId: anna }).rows[0].referrerName;
  const { rows } = boss.ask('vx-rofa-referral-listReferrer', { searchToken: name });
  expect(rows.find(({ id }: Form) => id === anna)).toMatchObject({
    referralsNum: 1,
    giftMoney: issued.reduce((a, b) => a + b, 0),
  });
});

test.each([
  ['more than all of the purchase', { consume: { ...fivePercent, giftMoney: 101 } }],
  ['a reward without a gift', { referral: { giftMoneyFlag: false } }],
  [
    'more coupons than anybody gets at once',
    { referral: { couponFlag: true, coupon: [{ couponId: 1, num: 100 }] } },
  ],
  ['a ticked gift of nothing', { referral: { scoreFlag: true, score: 0 } }],
])('the settings refuse %s', (_reason, own) => {
  expect(boss.post(SAVE, settings(own)).code).toBeLessThan(0);
});

test('points that were ticked keep nobody from saving where the shop uses none any more', () => {
  const switchPoints = (val: string) =>
    boss.ask('vx-config-saveSystemParam', {
      ownerKind: '9',
      data: [{ code: 'usescore', val, domainKind: 'business', ownerId: 11 }],
    });
  const form = settings({ consume: { ...fivePercent, scoreFlag: true, score: 0 } });
  expect(boss.post(SAVE, form).code).toBeLessThan(0);
  switchPoints('0');
  const { code } = boss.post(SAVE, form);
  switchPoints('1');
  expect(code).toBeGreaterThanOrEqual(0);
});

test('a reward that an older program has issued isn’t given again with the next change of its sale', () => {
  const gift = { couponFlag: true, coupon: [{ couponId: coupon, num: 2, subTitle: '减30' }] };
  boss.ask(SAVE, settings({ consume: { ...fivePercent, ...gift, delayDays: 0 } }));
  const [sale, returned] = [sell(ben, 1000), sell(ben, 500)];
  boss.ask('vx-rofa-cancellationBill', { id: returned });
  const held = () =>
    boss.ask('vx-rofa-getListBuyerCouponsForSeller', { custId: anna, flags: '1' }).total;
  const before = { held: held(), money: giftMoney() };
  // It didn't note which coupons were taken.
  run("UPDATE rec SET data = json_remove(data, '$.couponsTaken') WHERE kind = 'referralReward'");
  giveBack(sale, 4);
  expect({ held: held(), money: giftMoney() }).toEqual({ held: before.held, money: 30 });
  expect(rewards({ referrerId: anna, flag: 1 })).toMatchObject([{ couponNum: 2 }]);
});

test('a sale that is moved to another customer rewards his friend once', () => {
  boss.ask(SAVE, settings({ consume: { ...fivePercent, delayDays: 0 } }));
  const [first, next] = [1, 2].map(() => newCustomer({ referrerId: anna }));
  const hashKey = randomUUID();
  const id = sell(first, 1000, undefined, { hashKey });
  const before = giftMoney();
  sell(anna, 100, [way(50), way(50, BillCustomPayModelType.storedGiftPay)]);
  const { ver } = boss.ask('vx-rofa-findSavedBill', { hashKey });
  sell(next, 1000, undefined, { id, ver });
  expect([before, giftMoney()]).toEqual([50, 0]);
});

test.each([
  ['her own name rewards her once it is her friend’s', () => anna, [50]],
  ['no name rewards nobody for one that comes next day', () => 0, []],
])('a sale under %s', (_what, former, expected) => {
  const id = sell(former(), 1000);
  daysLater(1, () => sell(ben, 1000, undefined, { id }));
  expect(rewards({ referrerId: anna }).map((row) => row.giftMoney)).toEqual(expected);
});
