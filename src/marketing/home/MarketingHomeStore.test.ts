import { runInAction } from 'mobx';
import { beforeAll, expect, test, vi } from 'vitest';
import { testCoupon } from '../../../server/testCoupon';
import { ask, openTestShop, openTestShopAs } from '../../bill/testShop';
import { stores } from '../../core/stores';
import { NetClient } from '../../net/NetClient';
import { type Figure, MarketingHomeStore } from './MarketingHomeStore';

// They ship their sources, which only the application's bundler reads.
vi.mock('react-native-svg', () => ({ default: () => null, Path: () => null }));
vi.mock('expo-linear-gradient', () => ({ LinearGradient: () => null }));

beforeAll(openTestShop);

const valuesOf = (figures: Figure[]) => figures.map(({ value }) => Number(value));

test('a coupon that is given counts at once, and without an answer the old figures stay', async () => {
  const store = new MarketingHomeStore();
  await store.loadData();
  const [inForce, unused] = valuesOf(store.couponsItems);
  const coupon = ask('vx-rofa-saveCoup', testCoupon(30));
  const [{ id }] = ask('vx-syncdata', { table: 'sc_user_cust', pageSize: 1 }).rows;
  ask('vx-rofa-grantCoups', { coupId: coupon.val, num: 2, custIds: String(id) });
  await store.loadData();
  expect(valuesOf(store.couponsItems)).toEqual([inForce + 1, unused + 2]);
  vi.spyOn(NetClient, 'post').mockRejectedValueOnce(new Error('no network'));
  await expect(store.loadData()).rejects.toThrow();
  expect(valuesOf(store.couponsItems)).toEqual([inForce + 1, unused + 2]);
});

test.each([
  ['nothing', undefined],
  ['one group', { sms: { todaySend: 3 } }],
])('an answer with %s leaves the rest at 0', async (_what, data) => {
  const store = new MarketingHomeStore();
  vi.spyOn(NetClient, 'post').mockResolvedValueOnce({ code: 0, data } as never);
  await store.loadData();
  expect(valuesOf(store.smsItems)).toEqual([data?.sms.todaySend ?? 0, 0]);
  expect(valuesOf(store.vipShopItems)).toEqual([0, 0, 0]);
});

test('tiles follow the rights and the kind of account', async () => {
  const store = new MarketingHomeStore();
  const keys = () => store.trafficAcquisitionItems.map(({ key }) => key);
  expect(keys()).toEqual(['PastersScreen']);
  runInAction(() => {
    stores.commonStore.unreached = {};
  });
  expect(keys()).toEqual(['PastersScreen', 'shareOrder', 'DYShopBind']);
  await openTestShopAs('13800000003');
  expect(keys()).toEqual(['PastersScreen']);
  runInAction(() => {
    stores.commonStore.isSpecialAccount = true;
  });
  expect([keys(), store.aiCenterItems]).toEqual([[], []]);
});
