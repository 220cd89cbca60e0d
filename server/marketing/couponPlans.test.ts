import { randomUUID } from 'node:crypto';
import dayjs from 'dayjs';
import { afterAll, beforeAll, describe, expect, test, vi } from 'vitest';
import { NEEDS_CONSENT } from '../../src/bill/saveRefusals';
import { doAllDailyWork, doAtOnce } from '../core/background/daily';
import type { Form, Session } from '../core/people/session';
import { findSession } from '../core/people/sessions';
import { insert, records, update } from '../core/records/record';
import { testCoupon } from '../testCoupon';
import { closeTestShop, logIn, openTestShop } from '../testShop';

let boss: ReturnType<typeof logIn>;
let session: Session;
let customer: number;
let sales = 0;

/** Coupons that it gave may be spent, which he is told first. */
function cancelSale(form: Form) {
  const { code, msg } = boss.post('vx-rofa-cancellationBill', form);
  if (code === NEEDS_CONSENT) boss.ask('vx-rofa-cancellationBill', { ...form, consent: msg });
  else expect(msg).toBe('');
}

beforeAll(() => {
  openTestShop({ customers: 20 });
  boss = logIn();
  session = findSession(boss.record.sessionId, '') as Session;
  customer = records('sc_user_cust', { flag: 1 }, session)[0].id;
});
afterAll(closeTestShop);

const today = dayjs().format('YYYY-MM-DD');

const newKind = (form: Form = {}): number =>
  boss.ask(
    'vx-rofa-saveCoup',
    testCoupon(20, { groupValueLimit: 100, receiveEffectPeriod: 30, ...form }),
  ).val;

/** Sells one piece for so much; says which sale it was and what the customer got for it. */
function sell(money: number, off = 0, { paid, id: edited, ...more }: Form = {}) {
  sales += 1;
  const [{ tenantSpuId, colorId, sizeId }] = records('dres_style_detail', {}, session);
  const accountId = records('account', { name: '现金' }, session)[0].id;
  const due = money - off;
  const id = boss.ask('vx-rofa-saveBill', {
    isPend: 0,
    fin: { balance: 0 },
    giveCoupons: 1,
    ...more,
    main: {
      id: edited,
      hashKey: `sale ${sales}`,
      shopId: session.shopId,
      compId: customer,
      proDate: today,
      totalMoney: due,
    },
    details: [{ tenantSpuId, colorId, sizeId, num: 1, price: money, realPrice: money, money }],
    payways: [{ typeId: 1, accountId, money: paid ?? due, payFlag: 1, tallyType: 1 }],
  }).val;
  return { id, given: records('custCoupon', { givenBillId: id, flag: '1,3,-1' }, session) };
}

test('from 200 on two coupons, from 500 on five; what a cancelled sale gave goes, unless it is used', () => {
  const id = newKind();
  const level = (treshold: string, num: number) => ({ treshold, coupons: [{ id, num }] });
  boss.ask('vx-rofa-billedCoupsPlan-save', { rules: [level('200', 2), level('500', 5)] });
  expect([199, 200, 520].map((money) => sell(money).given.length)).toEqual([0, 2, 5]);

  const sale = sell(520);
  update('custCoupon', sale.given[0].id, { flag: 3 }, session);
  cancelSale({ id: sale.id, deleteGrantCoupons: true });
  const left = records('custCoupon', { givenBillId: sale.id, flag: '1,3,-1' }, session);
  expect(left.map(({ flag }) => flag)).toEqual([3, -1, -1, -1, -1]);
});

test('a debt that is settled with a sale doesn’t count for its coupons', () => {
  const { id } = sell(400, 0, { paid: 0 });
  const fin = { balance: 0, verifyBillIds: String(id), verifyMoney: -400 };
  expect(sell(200, -400, { fin }).given).toHaveLength(2);
});

test('a sale on credit brings its coupons when they are paid for, by the plan of its day', () => {
  const { id, given } = sell(600, 0, { paid: 250, fin: { balance: -350 } });
  expect(given).toEqual([]);
  expect(sell(600, 0, { paid: 550, fin: { balance: -50 } }).given).toHaveLength(5);
  const plan = boss.ask('vx-rofa-billedCoupsPlan');
  boss.ask('vx-rofa-billedCoupsPlan-disable', { id: plan.id });
  const accountId = records('account', { name: '现金' }, session)[0].id;
  const givenAfter = (money: number) => {
    boss.ask('vx-rofa-saveBill', {
      isPend: 0,
      fin: { balance: money },
      main: {
        hashKey: `collected ${money}`,
        shopId: session.shopId,
        compId: customer,
        totalMoney: 0,
        srcType: 8,
      },
      details: [],
      payways: [{ typeId: 1, accountId, money, payFlag: 1, tallyType: 1 }],
    });
    return records('custCoupon', { givenBillId: id, flag: 1 }, session).length;
  };
  expect([100, 250, 10].map(givenAfter)).toEqual([0, 5, 5]);
  boss.ask('vx-rofa-billedCoupsPlan-enable', { id: plan.id });
});

test('money that pays another sale once its own is cancelled brings the coupons of that one', () => {
  const [older, newer] = [600, 600].map((money) => sell(money, 0, { paid: 0 }).id);
  const accountId = records('account', { name: '现金' }, session)[0].id;
  const given = () => records('custCoupon', { givenBillId: newer, flag: 1 }, session).length;
  boss.ask('vx-rofa-saveBill', {
    isPend: 0,
    fin: {},
    main: { hashKey: 'moves on', shopId: session.shopId, compId: customer, srcType: 8 },
    details: [],
    payways: [{ typeId: 1, accountId, money: 600, payFlag: 1, tallyType: 1 }],
  });
  const before = given();
  cancelSale({ id: older });
  expect([before, given()]).toEqual([0, 5]);
});

test('a coupon that paid a bill is no gift any more when both bills are cancelled', () => {
  const cancel = (id: number) =>
    cancelSale({
      id,
      returnUsedCoupons: true,
      deleteGrantCoupons: true,
    });
  const flagAfter = (endsGiver: boolean) => {
    const giver = sell(520);
    const mineId = giver.given[0].id;
    const spender = sell(200, 20, { couponKeys: [{ mineId }] });
    if (endsGiver) cancel(giver.id);
    cancel(spender.id);
    return records('custCoupon', { id: mineId, flag: '1,3,-1' }, session)[0].flag;
  };
  expect([flagAfter(false), flagAfter(true)]).toEqual([1, -1]);
});

test('a coupon that is taken off a bill can be used again, unless the bill that gave it has gone', () => {
  const flagAfter = (endsGiver: boolean) => {
    const giver = sell(520);
    const mineId = giver.given[0].id;
    const { id } = sell(200, 20, { couponKeys: [{ mineId }] });
    if (endsGiver) cancelSale({ id: giver.id, deleteGrantCoupons: true });
    sell(200, 0, { id });
    return records('custCoupon', { id: mineId, flag: '1,3,-1' }, session)[0];
  };
  expect(flagAfter(false)).toMatchObject({ flag: 1, usedBillId: 0 });
  expect(flagAfter(true)).toMatchObject({ flag: -1, usedBillId: 0 });
});

test('the coupon that a sale gave doesn’t pay it when it is changed', () => {
  const { id, given } = sell(520);
  const couponKeys = [{ mineId: given[0].id }];
  expect(() => sell(520, 20, { id, couponKeys })).toThrow('不能用于本单');
  const main = { id, compId: customer, proDate: today };
  const { usableCoups } = boss.ask('vx-rofa-salesbill-usableCoups', { main, details: [] });
  expect(usableCoups.map(({ mineId }: Form) => mineId)).not.toContain(given[0].id);
});

test('a share of a sale comes back as one coupon, which pays the next one', () => {
  const save = (roundMode: string, ratio = 0.05) =>
    boss.ask('vx-rofa-billRatioCoupPlan-save', { ratio, roundMode });
  const worth = (money: number) => sell(money).given.map(({ execDto }) => execDto.execNum);
  save('4');
  expect(worth(250)).toEqual([13]);
  save('0');
  expect(worth(241)).toEqual([13]);
  save('1');
  expect(worth(19)).toEqual([]);
  const { given } = sell(250);
  expect(given).toMatchObject([
    { title: '无门槛减12', execDto: { execNum: 12 }, custId: customer },
  ]);
  expect(dayjs(given[0].expiresDate).diff(dayjs(given[0].effectiveDate), 'day')).toBe(30);

  const couponKeys = [{ mineId: given[0].id }];
  const { id } = sell(100, 12, { couponKeys });
  const ask = { custId: customer, flags: '3', pageNo: 1, pageSize: 20 };
  const used = boss.ask('vx-rofa-getListBuyerCouponsForSeller', ask).rows;
  expect(used[0]).toMatchObject({ id: given[0].id, title: '无门槛减12', billFlag: 1 });
  const cost = () => records('custCoupon', { usedBillId: id }, session)[0].usedMoney;
  expect(cost()).toBe(12);
  // Whoever cancels the sale and keeps the coupon has given nothing for it.
  cancelSale({ id, returnUsedCoupons: false });
  expect(cost()).toBe(0);
  const states = boss.ask('vx-rofa-giveCoupsPlan');
  expect([states.billRatioCoupPlan.flag, states.billedCoupsPlan.flag]).toEqual([1, 0]);
});

test('a shop gives by its own rule for sales, whatever another one has made for all', () => {
  const id = newKind({ title: '别店的券' });
  const rules = [{ treshold: 1, coupons: [{ id, num: 1 }] }];
  for (const own of records('couponPlan', { planKind: 'billedCoupsPlan' }, session)) {
    update('couponPlan', own.id, { flag: -1 }, session);
  }
  const plan = { planKind: 'billedCoupsPlan', shopIds: [-1], shopId: 12, rules };
  insert('couponPlan', plan, session);
  const inForce = () => {
    const { billedCoupsPlan, billRatioCoupPlan } = boss.ask('vx-rofa-giveCoupsPlan');
    return [billedCoupsPlan.flag, billRatioCoupPlan.flag];
  };
  expect(sell(300).given).toMatchObject([{ execDto: { execType: 5 } }]);
  expect(inForce()).toEqual([0, 1]);
  const own = boss.ask('vx-rofa-billRatioCoupPlan').id;
  boss.ask('vx-rofa-billRatioCoupPlan-disable', { id: own });
  expect(sell(300).given).toMatchObject([{ title: '别店的券' }]);
  expect(inForce()).toEqual([1, 0]);
});

const level =
  (treshold: unknown, num: unknown = 1) =>
  (id: number) => ({
    treshold,
    coupons: [{ id, num }],
  });

test.each<[string, ((id: number) => Form)[]]>([
  ['请设置赠送规则', []],
  ['请输入赠送金额', [level('')]],
  ['每档金额须大于上一档', [level('100'), level('100')]],
  ['每档金额须大于上一档', [level('100'), level('50')]],
  ['请选择赠送的优惠券', [() => ({ treshold: '5', coupons: [] })]],
  ['赠送数量须为1到99', [level('100', 100)]],
  ['最多设置20个档位', Array.from({ length: 21 }, (_, index) => level(index + 1))],
])('levels are refused: %s', (msg, levels) => {
  const id = newKind();
  const rules = levels.map((make) => make(id));
  expect(boss.post('vx-rofa-rechargeCoupsPlan-save', { rules }).msg).toBe(msg);
});

test.each([
  ['请输入赠送比例', { ratio: 0, roundMode: '4' }],
  ['请输入赠送比例', { ratio: 1.01, roundMode: '4' }],
  ['请选择取整方式', { ratio: 0.05, roundMode: '7' }],
])('a share is refused: %s', (msg, form) => {
  expect(boss.post('vx-rofa-billRatioCoupPlan-save', form).msg).toBe(msg);
});

const terms = (rows: Form[], begin: string, end: string) =>
  rows.map((row) => [row[begin].slice(0, 10), row[end].slice(0, 10)]);

test('what is tried out for new members is what they get, for use from the next day on', () => {
  const until = (date: string) => {
    return { effectPeriodType: 0, effectiveDate: today, expiresDate: `${date} 23:59:59` };
  };
  const tomorrow = dayjs().add(1, 'day').format('YYYY-MM-DD');
  const [first, second, third] = [
    newKind({ title: '迎新券' }),
    newKind({ title: '两日券', ...until(tomorrow) }),
    newKind({ title: '今日券', ...until(today) }),
  ];
  const execs = [
    { id: first, num: 2 },
    { id: second, num: 1 },
    { id: third, num: 1 },
  ];
  const before = records('custCoupon', {}, session).length;
  const { rows } = boss.ask('vx-rofa-simulateMemberRegisterGrantCoup', { execs });
  expect(rows).toMatchObject([
    { caption: '迎新券', num: 2 },
    { caption: '两日券', num: 1, beginDate: tomorrow },
  ]);
  expect(records('custCoupon', {}, session)).toHaveLength(before);
  boss.ask('vx-rofa-saveNewUserCouponPlan', { execs });
  const userCust = { userName: '新', mobile: '13900001111' };
  const custId = boss.ask('vx-mdm-saveCustomer', { userCust }).val;
  const got = records('custCoupon', { custId }, session);
  expect(terms(got, 'effectiveDate', 'expiresDate')).toEqual(
    terms([rows[0], ...rows], 'beginDate', 'endDate'),
  );
  const main = { compId: custId, proDate: today, shopId: session.shopId };
  const usable = (proDate: string) =>
    boss.ask('vx-rofa-salesbill-usableCoups', { main: { ...main, proDate } }).usableCoups.length;
  expect([today, tomorrow].map(usable)).toEqual([0, 3]);
});

test('new customers get their coupons once they leave a number, whoever notes it', () => {
  boss.ask('vx-rofa-saveNewUserCouponPlan', { execs: [{ id: newKind(), num: 1 }] });
  const held = (custId: number) => records('custCoupon', { custId }, session).length;
  const save = (userCust: Form): number => boss.ask('vx-mdm-saveCustomer', { userCust }).val;
  const byCard = boss.ask('vx-amkt-createCustomer', { cardNo: '88001234' }).val;
  const [edited, served] = ['王先生', '李女士'].map((userName) => save({ userName, mobile: '' }));
  expect([byCard, edited, served].map(held)).toEqual([0, 0, 0]);

  save({ id: edited, mobile: '13900002221' });
  for (const [custId, mobile] of [
    [served, '13900002222'],
    [byCard, '13900002223'],
  ]) {
    boss.ask('vx-config-updateMobile', { custId, mobile });
  }
  expect([byCard, edited, served].map(held)).toEqual([1, 1, 1]);
  // A number that goes and comes again brings nothing more.
  save({ id: edited, mobile: '' });
  save({ id: edited, mobile: '13900002221' });
  expect(held(edited)).toBe(1);
});

test('what is tried out for birthdays is what comes, so many days ahead', () => {
  const atBirthday = { effectPeriodType: 3, receiveEffectPeriodUnit: 2 };
  const id = newKind({ title: '生日券', bizType: 1, ...atBirthday });
  const plan = { triggerTime: '5', eventPeriodUnit: 2, execs: [{ id, num: 1 }] };
  const { rows } = boss.ask('vx-rofa-simulateBirthdayGrantCoup', plan);
  const birthday = dayjs().add(5, 'day');
  update(
    'sc_user_cust',
    customer,
    { birthday: birthday.format('1990-MM-DD'), birthMd: '' },
    session,
  );
  boss.ask('vx-rofa-saveBirthdayCouponPlan', plan);
  doAtOnce('coupons');
  const got = records('custCoupon', { custId: customer, coupId: id }, session);
  const day = birthday.format('YYYY-MM-DD');
  expect(terms(rows, 'beginDate', 'endDate')).toEqual([[day, day]]);
  expect(terms(got, 'effectiveDate', 'expiresDate')).toEqual([[day, day]]);
});

test('a rule that is made on its very day acts that day, and the next morning gives nothing twice', () => {
  const id = newKind({ title: '会员日券' });
  const received = () => records('custCoupon', { coupId: id }, session).length;
  const execs = { '-1': [{ id, num: 1 }] };
  update('sc_user_cust', customer, { vipFlag: 0 }, session);
  const save = (triggerTime: number) =>
    boss.ask('vx-rofa-saveMemberDayCouponPlan', { triggerTime, execs });
  const date = dayjs().date();
  save(date === 1 ? 2 : 1);
  expect(received()).toBe(0);
  save(date);
  const guests = received();
  expect(guests).toBeGreaterThan(0);
  save(date);
  doAtOnce('coupons');
  expect(received()).toBe(guests);
});

test('whoever has paid for a membership is a member on members’ day, and nobody else is by that', () => {
  const id = newKind({ title: '会员日券' });
  const { val: custId } = boss.ask('vx-mdm-saveCustomer', { userName: '付费会员' });
  const receive = () => {
    const execs = { '-2': [{ id, num: 1 }] };
    boss.ask('vx-rofa-saveMemberDayCouponPlan', { triggerTime: dayjs().date(), execs });
    return records('custCoupon', { custId, coupId: id }, session).length;
  };
  expect(receive()).toBe(0);
  const { val: svipId } = boss.ask('vx-rofa-svip-save', {
    name: '年卡',
    price: 0,
    effectiveMonths: 12,
    benefits: { discount: 0.9 },
  });
  const main = { hashKey: randomUUID(), shopId: 11, compId: custId, svipId, price: 0 };
  boss.ask('vx-rofa-svipBill-saveBill', { main, payways: [] });
  expect(receive()).toBe(1);
});

describe('years later', () => {
  const born = (birthday: string, birthMd = '') =>
    update('sc_user_cust', customer, { birthday, birthMd }, session);
  const at = (day: string) => {
    vi.setSystemTime(`${day}T10:00:00`);
    doAtOnce('coupons');
  };
  /** The only rule for birthdays, which gives one day ahead. */
  function plan(eventPeriodUnit: number, ...ids: number[]) {
    const planKind = 'birthdayCoupPlan';
    for (const { id } of records('couponPlan', { planKind }, session)) {
      update('couponPlan', id, { flag: -1 }, session);
    }
    const execs = ids.map((id) => ({ id, num: 1 }));
    insert('couponPlan', { planKind, triggerTime: 1, eventPeriodUnit, execs }, session);
  }
  const received = (coupId: number) =>
    records('custCoupon', { custId: customer, coupId }, session).map(({ createdDate }) =>
      createdDate.slice(0, 10),
    );

  beforeAll(() => {
    vi.useFakeTimers({ toFake: ['Date'] });
  });
  afterAll(() => {
    vi.useRealTimers();
  });

  test.each([
    // The first day of the last lunar month falls into January and December.
    [
      'a lunar birthday that comes twice in a year',
      ['1991-01-16', '1990-12-1'],
      2,
      ['2030-01-03', '2030-12-24'],
    ],
    [
      'a birthday week that begins in the old year',
      ['1990-01-02'],
      4,
      ['2034-12-31', '2035-12-30'],
    ],
  ] as const)('%s is none too few', (_name, [birthday, lunar], eventPeriodUnit, days) => {
    const id = newKind({ title: '生日券' });
    plan(eventPeriodUnit, id);
    born(birthday, lunar);
    for (const day of days) {
      at(day);
      at(day);
    }
    expect(received(id)).toEqual(days);
  });

  test.each([
    ['a coupon of the month that runs', { gives: 1, holds: 1 }, '04-10', ['2036-04-01']],
    ['the same after the day', { gives: 1, holds: 1 }, '04-20', ['2036-04-01']],
    ['no coupon of a day that is over', { gives: 1, holds: 2 }, '04-20', []],
    ['a coupon of the day when that is near', { gives: 2, holds: 2 }, '04-13', ['2036-04-14']],
    ['nothing yet when it is far', { gives: 2, holds: 2 }, '04-12', []],
  ])('who tells his birthday late gets %s', (_name, { gives, holds }, day, from) => {
    vi.setSystemTime(`2036-${day}T10:00:00`);
    const validity = { effectPeriodType: 3, receiveEffectPeriodUnit: holds };
    const coupId = newKind({ title: '生日券', bizType: 1, ...validity });
    plan(gives, coupId);
    const person = { userName: `${day} ${gives}${holds}`, birthday: '1990-04-14' };
    const { val: custId } = boss.ask('vx-mdm-saveCustomer', person);
    const held = () =>
      records('custCoupon', { custId, coupId }, session).map((one) => one.effectiveDate);
    expect(held()).toEqual(from);
    doAtOnce('coupons');
    expect(held()).toEqual(from);
  });

  test('who had his birthday while the server was off gets what is still worth something', () => {
    vi.setSystemTime('2037-05-01T10:00:00');
    doAllDailyWork();
    const days = { effectPeriodType: 3, receiveEffectPeriodUnit: 2 };
    const [lasting, ofTheDay] = [newKind(), newKind({ title: '当日券', ...days })];
    plan(2, lasting, ofTheDay);
    born('1990-05-03');
    vi.setSystemTime('2037-05-05T10:00:00');
    doAllDailyWork();
    doAllDailyWork();
    expect([received(lasting), received(ofTheDay)]).toEqual([['2037-05-05'], []]);
  });
});

test('a coupon of a rule says so before it is stopped, and the rule after that', () => {
  const [id, other] = [newKind(), newKind()];
  const rules = [{ treshold: '200', coupons: [{ id, num: 1 }] }];
  boss.ask('vx-rofa-rechargeCoupsPlan-save', { rules });
  const shown = (one: number) => boss.ask('vx-rofa-getByIdForSeller', { id: one }).planFlag;
  const state = () => boss.ask('vx-rofa-giveCoupsPlan').rechargeCoupsPlan;
  expect([shown(id), shown(other), state().endedFlag]).toEqual([1, 0, undefined]);
  boss.ask('vx-rofa-coupon-disable', { ids: `${id}` });
  expect(state()).toMatchObject({ flag: 1, endedFlag: 1 });
  const reward = { flag: true, couponFlag: true, coupon: [{ couponId: other, num: 1 }] };
  const rewards = ['referral', 'consume', 'recharge'].map((key) => ({ key, ...reward }));
  boss.ask('vx-rofa-referral-rewardConfig-save', { rewards });
  expect(shown(other)).toBe(1);
});
