import dayjs from 'dayjs';
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { Form, Session } from '../../core/people/session';
import { findSession } from '../../core/people/sessions';
import { insert, records, update } from '../../core/records/record';
import { testCoupon } from '../../testCoupon';
import { closeTestShop, logIn, openTestShop } from '../../testShop';

const CLERK = '13800000003';

let boss: ReturnType<typeof logIn>;
let session: Session;

beforeAll(() => {
  openTestShop({ customers: 60 });
  boss = logIn();
  session = findSession(boss.record.sessionId, '') as Session;
});
afterAll(closeTestShop);

const day = (days = 0) => dayjs().add(days, 'day').format('YYYY-MM-DD');

const newKind = (form: Form = {}): number =>
  boss.ask(
    'vx-rofa-saveCoup',
    testCoupon(20, { title: '满100减20', groupValueLimit: 100, receiveEffectPeriod: 30, ...form }),
  ).val;

const customers = (): number[] => records('sc_user_cust', { flag: 1 }, session).map(({ id }) => id);

function give(couponId: number, custIds: number[], num = 1) {
  const list = custIds.map((custId) => ({ custId, couponId, num }));
  boss.ask('vx-rofa-grantCoupsV2', list);
  return records('custCoupon', { coupId: couponId }, session).map(({ id }) => id);
}

const counts = (custId: number) =>
  boss.ask('vx-rofa-getStatisticBuyerCouponsForSeller', { custId, flags: '1,3,0,-1' });
const listed = (custId: number, flags: string) =>
  boss.ask('vx-rofa-getListBuyerCouponsForSeller', { custId, flags, pageNo: 1, pageSize: 20 });

test('a coupon is told as usable, over, used or void, in its list and in the sums alike', () => {
  const custId = customers()[5];
  const before = counts(custId);
  const [usable, over, used, cancelled] = give(newKind(), [custId], 4);
  update('custCoupon', over, { expiresDate: `${day(-1)} 23:59:59` }, session);
  const bill = insert('sale', { billNo: 'XS1', proDate: day(), compId: custId }, session);
  update('custCoupon', used, { flag: 3, usedBillId: bill.id }, session);
  boss.ask('vx-rofa-deleteCoupon', { id: cancelled });

  expect(counts(custId)).toEqual({
    1: before[1] + 1,
    0: before[0] + 1,
    3: before[3] + 1,
    [-1]: before[-1] + 1,
    total: before.total + 4,
  });
  for (const [state, id] of [
    ['1', usable],
    ['0', over],
    ['3', used],
    ['-1', cancelled],
  ] as const) {
    const { rows, total } = listed(custId, state);
    expect([rows[0].id, rows[0].flag, total]).toEqual([id, Number(state), counts(custId)[state]]);
  }
  const shopName = records('shop', { id: session.shopId }, session)[0].name;
  expect(listed(custId, '3').rows[0]).toMatchObject({
    title: '满100减20',
    fulfilValue: 100,
    execDto: { execType: 5, execNum: 20 },
    usedBillNo: 'XS1',
    usedDate: day(),
    usedShopName: shopName,
    receiveChannel: 1,
    shopName,
  });
  for (const id of [over, used]) {
    expect(boss.post('vx-rofa-deleteCoupon', { id }).msg).toContain('已使用');
  }
  expect(logIn(CLERK).post('vx-rofa-deleteCoupon', { id: usable }).code).not.toBe(0);
  expect(listed(custId, '1').rows[0].id).toBe(usable);
});

test('all but two of a coupon are cancelled, also those that no page has shown; used ones stay', () => {
  const couponId = newKind();
  const ids = give(couponId, customers().slice(0, 58));
  expect(ids).toHaveLength(58);
  update('custCoupon', ids[0], { flag: 3 }, session);
  const form = { couponId, flags: '1', pageNo: 1, pageSize: 20 };
  expect(boss.ask('vx-rofa-couponGrant-list', form)).toMatchObject({ total: 57 });
  const cancel = (beside: Form) => boss.ask('vx-rofa-couponGrant-cancel', { ...form, ...beside });
  expect(cancel({ selectAll: true, excludeIds: [ids[1], ids[2]] })).toEqual({ val: 55 });
  const left = boss.ask('vx-rofa-couponGrant-list', form).rows.map(({ id }: Form) => id);
  expect(left).toEqual([ids[2], ids[1]]);
  expect(cancel({ ids: [ids[1], ids[0]] })).toEqual({ val: 1 });
  expect(boss.ask('vx-rofa-couponGrant-list', { ...form, flags: '3' }).total).toBe(1);
});

test('issued coupons are found by customer, number and day', () => {
  const couponId = newKind();
  const [first, second] = records('sc_user_cust', { flag: 1 }, session).slice(20);
  give(couponId, [first.id, second.id]);
  const found = (form: Form) =>
    boss
      .ask('vx-rofa-couponGrant-list', { couponId, pageNo: 1, pageSize: 20, ...form })
      .rows.map(({ custId }: Form) => custId);
  expect(found({ searchToken: first.userName })).toContain(first.id);
  expect(found({ searchToken: second.mobile })).toEqual([second.id]);
  expect(found({ receiveDateGte: day(), receiveDateLte: day() })).toHaveLength(2);
  expect(found({ receiveDateGte: day(1) })).toEqual([]);
});

test('who may list no customers hears neither what coupons brought nor who tried on what', () => {
  const receiver = logIn('13800000009');
  for (const method of ['vx-rofa-coupon-stat', 'vx-rofa-aiTryOn-recordList']) {
    expect([boss.post(method).code, receiver.post(method).code < 0]).toEqual([0, true]);
  }
});

test('the analysis tells what coupons cost and who holds them', () => {
  const couponId = newKind({ title: '分析用券' });
  const [first, second] = customers().slice(30);
  const [used, over] = give(couponId, [first], 2);
  give(couponId, [second], 2);
  update('custCoupon', used, { flag: 3, usedMoney: 19.9 }, session);
  update('custCoupon', over, { expiresDate: `${day(-1)} 23:59:59` }, session);
  const stat = boss.ask('vx-rofa-coupon-stat', {
    searchToken: '分析用券',
    pageNo: 1,
    pageSize: 20,
  });
  expect(stat).toEqual({
    rows: [
      {
        id: couponId,
        title: '分析用券',
        couponNum: 4,
        favorMoney: 19.9,
        usedRate: 25,
        expiredRate: 25,
      },
    ],
    total: 1,
  });
  const order = { orderBy: 'validQuantity', orderByDesc: true, pageNo: 1, pageSize: 20 };
  expect(boss.ask('vx-rofa-coupon-custStat', { couponId, ...order }).rows).toMatchObject([
    { id: second, couponNum: 2, usedQuantity: 0, validQuantity: 2 },
    { id: first, couponNum: 2, usedQuantity: 1, validQuantity: 0 },
  ]);
});
