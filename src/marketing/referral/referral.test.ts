import '../../core/saving/watchChanges';
import { beforeAll, expect, test, vi } from 'vitest';
import { testCoupon } from '../../../server/testCoupon';
import { ask, openTestShop, openTestShopAs } from '../../bill/testShop';
import { AppAlert } from '../../components/popup/AppAlert';
import { type Coupon, CouponState } from '../coupons/Coupon';
import { CouponApi } from '../coupons/CouponApi';
import { CommonSelectCouponsStore } from '../coupons/choosing/CommonSelectCouponsStore';
import { ReferrerRankingStore } from './ReferrerRankingStore';
import { RewardRecordsStore } from './RewardRecordsStore';
import { RewardSettingsStore, thresholdFault } from './RewardSettingsStore';
import { referralApi } from './referralApi';

beforeAll(openTestShop);

test.each([
  ['', undefined],
  ['0', undefined],
  ['99999999', undefined],
  ['1.5', 'enterPositiveInteger'],
  ['-3', 'enterPositiveInteger'],
  ['100000000', 'enterNumberWithin8Digits'],
])('a threshold of "%s"', (text, fault) => {
  expect(thresholdFault(text)).toBe(fault);
});

test('settings are there again as they were saved, after a try without network too', async () => {
  const coupons = new CommonSelectCouponsStore();
  await coupons.reload();
  const [coupon] = coupons.dataSource as Coupon[];
  const store = new RewardSettingsStore();
  await store.load();
  const [referral, consume] = store.rewardSettingsData;
  store.change(referral, { flag: true, couponFlag: true });
  await expect(store.save()).rejects.toThrow();
  store.chooseCoupons(referral, [{ coupons: coupon, num: 2 }]);
  store.change(consume, { flag: true, giftMoneyFlag: true, giftMoney: 500, threshold: '300' });
  await expect(store.save()).rejects.toThrow('100%');
  store.change(consume, { giftMoney: 5 });
  vi.spyOn(referralApi, 'referralRewardConfigSave').mockRejectedValueOnce(new Error('no network'));
  await expect(store.save()).rejects.toThrow('no network');
  expect(store.dataHasEdit).toBe(true);
  await store.save();
  expect(store.dataHasEdit).toBe(false);

  const again = new RewardSettingsStore();
  await again.load();
  expect(again.rewardSettingsData).toEqual(store.rewardSettingsData);
  const [{ coupon: rows }] = again.rewardSettingsData;
  again.onCouponNumChange(again.rewardSettingsData[0], rows[0], 0);
  expect(again.rewardSettingsData[0].coupon).toEqual([]);
});

test('a coupon that was stopped since is marked, and keeps the settings from being saved', async () => {
  const store = new RewardSettingsStore();
  await store.load();
  const [referral] = store.rewardSettingsData;
  const { val: id } = ask('vx-rofa-saveCoup', testCoupon(20));
  const { data: coupon } = await CouponApi.getByIdForSeller({ jsonParam: { id } });
  store.change(referral, { flag: true, couponFlag: true });
  store.chooseCoupons(referral, [{ coupons: coupon, num: 1 }]);
  await store.save();
  await CouponApi.disableCoups(String(id));
  await store.load();
  await expect.poll(() => store.couponFlags.get(id)).toBe(CouponState.stopped);
  store.onCouponNumChange(store.rewardSettingsData[0], store.rewardSettingsData[0].coupon[0], 2);
  await expect(store.save()).rejects.toThrow('已停用或已过期');
  store.change(store.rewardSettingsData[0], { flag: false });
  await store.save();
});

test('two who change the settings both find their changes in them', async () => {
  const [mine, theirs] = [new RewardSettingsStore(), new RewardSettingsStore()];
  await Promise.all([mine.load(), theirs.load()]);
  theirs.change(theirs.rewardSettingsData[1], { threshold: '500' });
  await theirs.save();
  mine.change(mine.rewardSettingsData[1], { delayDays: 30 });
  vi.spyOn(AppAlert, 'alert').mockReturnValue();
  await mine.save();
  const now = new RewardSettingsStore();
  await now.load();
  expect(now.rewardSettingsData[1]).toMatchObject({ threshold: '500', delayDays: 30 });
});

test('what is empty or false is no condition of the ranking', () => {
  const store = new ReferrerRankingStore();
  expect(store.formData()).toEqual({ jsonParam: { orderBy: 'referralsNum', orderByDesc: true } });
  store.setSort({ sortField: 'score', sortOrder: 'asc' });
  store.updateProDateGte('2026-01-05');
  expect(store.formData()).toEqual({ jsonParam: { orderBy: 'score', proDateGte: '2026-01-05' } });
});

test('records are narrowed by what the panel says', async () => {
  const store = new RewardRecordsStore();
  store.slideFilterChanged({ date: { start: '2026-01-01' }, key: ['consume'], flag: ['0', '-1'] });
  store.setSearchToken('nobody');
  await store.reload();
  expect(store.dataSource).toEqual([]);
});

test('who has no right sees no settings', async () => {
  await openTestShopAs('13800000003');
  await expect(new RewardSettingsStore().load()).rejects.toThrow('权限');
});
