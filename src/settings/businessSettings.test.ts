import '../core/saving/watchChanges';
import { beforeAll, expect, test, vi } from 'vitest';
import { playServices } from '../../server/core/outside';
import { update } from '../../server/core/records/record';
import { testControl } from '../../server/core/testControl';
import { localAdapter } from '../../server/testShop';
import { openTestShop } from '../bill/testShop';
import { AppAlert } from '../components/popup/AppAlert';
import { Base64 } from '../core/Base64';
import { EventBus } from '../core/events/EventBus';
import { EventTypes } from '../core/events/EventTypes';
import { stores } from '../core/stores';
import { faceIDStoreInstance } from '../login/biometric/FaceIDStore';
import { NetClient } from '../net/NetClient';
import { PayNoticeSvc } from './payNotice/PayNoticeSvc';
import { StaticCodePayConfigStore } from './payNotice/StaticCodePayConfigStore';
import { MonthlyGoalStore } from './performance/MonthlyGoalStore';
import { PerformanceSetStore } from './performance/PerformanceSetStore';
import { posterSize } from './sellerReport/posterSize';
import { SellerReportStore } from './sellerReport/SellerReportStore';
import { SmsRechargeStore } from './sms/SmsRechargeStore';

playServices('sms');
beforeAll(async () => {
  await openTestShop();
  NetClient.setRequestConfig({ adapter: localAdapter });
  testControl.start(true);
});

test('who hears of payments is chosen one by one, by shop or all at once', async () => {
  const store = new StaticCodePayConfigStore();
  await store.load();
  const [first, second] = store.shopSections;
  expect([store.payFlowQryPreMinutes, store.isSelectedAll]).toEqual([10, false]);
  store.toggle(first.header.shopId, first.data[0].id);
  store.toggle(first.header.shopId);
  expect(store.selectedStaffs.size).toBe(first.data.length);
  store.toggle();
  expect(store.isSelectedAll).toBe(true);
  store.toggle(first.header.shopId);
  expect([...store.selectedStaffs.values()]).toEqual(second.data.map(({ id }) => id));
  const told = vi.fn();
  EventBus.on(EventTypes.FUNC_SETTING_STATIC_CODE_PAY, told);
  testControl.set('vx-rofa-payNotifyConfig-save', { refuse: '服务器繁忙', times: 1 });
  await expect(store.submit()).rejects.toThrow('服务器繁忙');
  expect([told.mock.calls.length, store.hasChanges]).toEqual([0, true]);
  await store.submit();
  expect([told.mock.calls.length, store.hasChanges]).toEqual([1, false]);
  const again = new StaticCodePayConfigStore();
  await again.load();
  expect([...again.selectedStaffs.keys()]).toEqual([...store.selectedStaffs.keys()]);
});

test('somebody who works in two shops counts once', async () => {
  const store = new StaticCodePayConfigStore();
  const staffs = [{ id: 7, userName: '陈静' }];
  const shopStaffsList = [1, 2].map((shopId) => ({ shopId, shopName: '', staffs }));
  const request = vi.spyOn(PayNoticeSvc, 'load');
  request.mockResolvedValueOnce({ shopStaffsList });
  await store.load();
  store.toggle();
  expect(store.isSelectedAll).toBe(true);
  store.toggle();
  expect(store.selectedStaffs.size).toBe(0);
});

test('what counts as performance stays chosen on the page when it couldn’t be saved', async () => {
  const store = new PerformanceSetStore();
  await store.load();
  const told = vi.fn();
  EventBus.on(EventTypes.PERFORMANCE_SETTING_CHANGE, told);
  const before = store.counted.performance_inc_gift_pay;
  testControl.set('vx-config-saveSystemParam', { refuse: '服务器繁忙', times: 1 });
  await expect(store.toggle('performance_inc_gift_pay')).rejects.toThrow('服务器繁忙');
  const { businessParams } = stores.commonStore;
  expect(store.counted.performance_inc_gift_pay).toBe(!before);
  expect([businessParams.performance_inc_gift_pay === '1', told.mock.calls.length]).toEqual([
    before,
    0,
  ]);
  expect(store.saleStatisticsType).toBe('0');
  await store.chooseStatistics('1');
  expect([store.saleStatisticsType, told.mock.calls.length]).toEqual(['1', 1]);
  await store.chooseStatistics('0');
});

test('where the server has no goals, performance can still be set', async () => {
  const alert = vi.spyOn(AppAlert, 'alert').mockReturnValueOnce();
  testControl.set('vx-rofa-achieveGoal-findYear', { refuse: '没有此方法', times: 1 });
  const store = new PerformanceSetStore();
  await store.load();
  expect([store.isLoaded, alert.mock.calls]).toEqual([true, [['没有此方法']]]);
});

test('the months make the year, and nothing is saved twice', async () => {
  const nextYear = new Date().getFullYear() + 1;
  const store = new MonthlyGoalStore(105, 11, nextYear);
  await store.load();
  store.setGoal(1, '3000');
  store.setGoal(12, '500');
  store.setGoal(12, '');
  expect([store.yearGoal, store.hasChanges]).toEqual([3000, true]);
  await store.save();
  expect(store.hasChanges).toBe(false);
  const list = new PerformanceSetStore();
  await list.load();
  const goal = () => list.achieveGoalYearList.find(({ id }) => id === 105)?.salesMoney;
  expect(goal()).toBeUndefined();
  await list.chooseYear(nextYear);
  expect(goal()).toBe(3000);
});

test('the sellers’ report goes to chosen positions', async () => {
  const store = new SellerReportStore();
  await store.load();
  expect([store.isOn, store.roleIds, store.hasChanges]).toEqual([false, [], false]);
  store.setOn(true);
  store.toggleAll();
  store.toggle(store.positions[0].id);
  await store.save();
  const again = new SellerReportStore();
  await again.load();
  expect([again.isOn, again.roleIds.length]).toEqual([true, store.positions.length - 1]);

  // One that is stopped stays chosen, and is shown as stopped.
  const [stopped] = again.roleIds;
  const { unitId, shopId, userId } = stores.commonStore;
  const session = { unitId, shopId, userId, id: '', isBoss: true, origin: '' };
  update('role', stopped, { flag: 0 }, session);
  const later = new SellerReportStore();
  await later.load();
  expect([later.roleIds, later.positions.length]).toEqual([again.roleIds, store.positions.length]);
  expect(later.positions.find(({ id }) => id === stopped)?.flag).toBe(0);
  update('role', stopped, { flag: 1 }, session);
});

test('the balance is that of the unit; a package is bought on a page of its own', async () => {
  const store = new SmsRechargeStore();
  expect(store.currentSmsCount).toBe('0 条');
  await store.load();
  expect(store.currentSmsCount).toBe('464 条');
  expect((await store.onRecharge()).data.val).toContain('/web/smsPay?token=');
  expect(store.smsBalance).toBe(464);
});

test('after a new password the face logs in with it', async () => {
  await faceIDStoreInstance.handleSaveFaceInfo(true, Base64.encode('old123'));
  await faceIDStoreInstance.followPassword('new123');
  expect(Base64.decode(faceIDStoreInstance.need)).toBe('new123');
  await faceIDStoreInstance.handleSaveFaceInfo(false);
  await faceIDStoreInstance.followPassword('other1');
  expect(faceIDStoreInstance.isAppOpen).toBe(false);
});

const NONE = { left: 0, right: 0, top: 0, bottom: 0 };

test.each([
  ['a phone', { width: 375, height: 812 }, NONE, [300, 405, 0]],
  ['a wide window', { width: 1000, height: 600 }, NONE, [360, 486, 0]],
  ['a notch', { width: 375, height: 812 }, { ...NONE, top: 44, bottom: 34 }, [300, 405, 5]],
  ['an unknown frame', { width: 0, height: 812 }, NONE, [160, 216, 0]],
])('the sample fits %s', (_which, frame, insets, expected) => {
  const { width, height, translateY } = posterSize(frame, { width: 200, height: 400 }, insets);
  expect([width, height, translateY].map(Math.round)).toEqual(expected);
});
