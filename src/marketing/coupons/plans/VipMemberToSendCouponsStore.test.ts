import '../../../core/saving/watchChanges';
import { runInAction } from 'mobx';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { testControl } from '../../../../server/core/testControl';
import { localAdapter } from '../../../../server/testShop';
import { ask, openTestShop, removeAll } from '../../../bill/testShop';
import { AppAlert } from '../../../components/popup/AppAlert';
import { asyncConfirmAlert } from '../../../components/popup/asyncConfirmAlert';
import { userAlert } from '../../../components/popup/userAlert';
import { NetClient } from '../../../net/NetClient';
import { couponName } from '../couponName';
import type { PlannedCoupon } from './CouponPlan';
import { VipMemberToSendCouponsStore } from './VipMemberToSendCouponsStore';

vi.mock('../../../components/popup/asyncConfirmAlert', () => ({
  asyncConfirmAlert: vi.fn().mockResolvedValue(true),
}));
vi.mock('../../../components/popup/userAlert', () => ({ userAlert: vi.fn() }));
const alert = vi.spyOn(AppAlert, 'alert').mockReturnValue();

beforeAll(async () => {
  await openTestShop();
  removeAll('couponPlan');
  testControl.start(true);
  NetClient.setRequestConfig({ adapter: localAdapter });
});
beforeEach(() => {
  vi.clearAllMocks();
});

function makeCoupon(bizType = 0): PlannedCoupon {
  const terms = { title: '券', groupValueLimit: 100, execDto: { execType: 5, execNum: 20 } };
  const validity = { effectPeriodType: 1, receiveEffectPeriod: 30, receiveEffectPeriodUnit: 2 };
  const form = { ...terms, ...validity, bizType, spuRange: 1, sendType: 1, shopIds: [-1] };
  const { val: id } = ask('vx-rofa-saveCoup', form);
  return { ...ask('vx-rofa-getByIdForSeller', { id }), num: 2 };
}

const stop = (id: number) => ask('vx-rofa-coupon-disable', { ids: String(id) });

function give(store: VipMemberToSendCouponsStore, coupons: Record<number, PlannedCoupon[]>) {
  runInAction(() => {
    store.vipRuleList = store.vipRuleList.map((level) => ({
      ...level,
      coupons: coupons[level.rankId] ?? [],
    }));
  });
}

async function opened(load: 'MemberDay' | 'Birthday' | 'NewUser') {
  const store = new VipMemberToSendCouponsStore();
  await store[`get${load}CouponPlan`]();
  return store;
}

const idsByLevel = ({ vipRuleList }: VipMemberToSendCouponsStore) =>
  Object.fromEntries(
    vipRuleList.flatMap(({ rankId, coupons }) =>
      coupons.length ? [[rankId, coupons.map(({ id, num }) => [id, num])]] : [],
    ),
  );

test('member days give all members the same, or each level its own', async () => {
  const [common, own] = [makeCoupon(), makeCoupon()];
  const store = await opened('MemberDay');
  expect(store.vipRuleList.slice(0, 2)).toMatchObject([
    { rankId: -2, rankName: '' },
    { rankId: -1, rankName: '非会员' },
  ]);
  expect(store.vipRuleList.length).toBeGreaterThan(3);
  expect(store).toMatchObject({ triggerTime: '', flag: false, diffMemberLevels: false });

  give(store, { [-2]: [common], [-1]: [own], 1: [own] });
  runInAction(() => {
    store.triggerTime = '31';
  });
  store.updateApplicableAll(true);
  await store.saveRule({});
  const same = await opened('MemberDay');
  expect(idsByLevel(same)).toEqual({ [-2]: [[common.id, 2]] });
  expect(same).toMatchObject({
    triggerTime: '31',
    diffMemberLevels: false,
    applicableAll: true,
    flag: true,
  });

  await same.useRule();
  expect((await opened('MemberDay')).flag).toBe(false);
  const { id, flag } = same.data;
  give(same, { [-2]: [common], [-1]: [own], 1: [own] });
  same.updateDiffMemberLevels(true);
  await same.saveRule({ id, flag });
  const different = await opened('MemberDay');
  expect(different).toMatchObject({ diffMemberLevels: true, flag: false });
  expect(idsByLevel(different)).toEqual({ [-1]: [[own.id, 2]], 1: [[own.id, 2]] });
  await different.useRule();
  expect((await opened('MemberDay')).flag).toBe(true);
});

test('starting a stopped plan starts what was just entered', async () => {
  const store = await opened('MemberDay');
  expect(store.flag).toBe(true);
  await store.useRule();
  const stopped = await opened('MemberDay');
  stopped.setTriggerTime(30);
  await stopped.saveAndStart();
  expect(await opened('MemberDay')).toMatchObject({ triggerTime: '30', flag: true });
});

test('a birthday plan begins with five days, is in force once saved, and can be stopped', async () => {
  const store = await opened('Birthday');
  expect(store).toMatchObject({ triggerTime: '5', eventPeriodUnit: 1, dataHasEdit: false });
  const [kept, stopped] = [makeCoupon(1), makeCoupon(1)];
  give(store, { [-2]: [kept, stopped] });
  expect(store.dataHasEdit).toBe(true);
  expect(store.getBirthdayFormData().jsonParam.execs[0]).toEqual({
    id: kept.id,
    num: 2,
    caption: '满100减20',
  });
  await store.saveBirthdayCouponPlan();
  stop(stopped.id);

  const saved = await opened('Birthday');
  expect(saved).toMatchObject({ flag: true, dataHasEdit: false });
  expect(saved.commonRuleCoupons).toMatchObject([
    { id: kept.id, flag: 0, num: 2, shopNameTrans: '全部门店' },
    { id: stopped.id, flag: 2 },
  ]);

  vi.mocked(userAlert).mockRejectedValueOnce(new Error(''));
  expect(await saved.disableBirthdayRule()).toBe(false);
  expect((await opened('Birthday')).flag).toBe(true);
  vi.mocked(userAlert).mockResolvedValue();
  testControl.set('vx-rofa-disableBirthdayCouponPlan', { refuse: '服务器忙', times: 1 });
  expect(await saved.disableBirthdayRule()).toBeUndefined();
  expect(alert).toHaveBeenCalledWith('服务器忙');
  expect(await saved.disableBirthdayRule()).toBe(true);
  expect((await opened('Birthday')).flag).toBe(false);
});

test('a coupon that was stopped meanwhile is named and taken out, and its level stays', async () => {
  const [ended, kept] = [makeCoupon(), makeCoupon()];
  const store = await opened('MemberDay');
  const levels = store.vipRuleList.length;
  give(store, { [-2]: [ended, kept], 1: [ended] });
  expect(await store.checkCoupon()).toBe(true);
  stop(ended.id);
  expect(await store.checkCoupon()).toBe(false);
  expect(asyncConfirmAlert).toHaveBeenCalledWith({
    message: '【满100减20】已停用或已过期，请重新选择',
  });
  expect(idsByLevel(store)).toEqual({ [-2]: [[kept.id, 2]] });
  expect(store.vipRuleList).toHaveLength(levels);
});

test('a plan that could not be read says so, and nothing goes over the real one', async () => {
  const coupon = makeCoupon();
  const plan = await opened('NewUser');
  give(plan, { [-2]: [coupon] });
  await plan.saveNewUserCouponPlan();

  testControl.set('vx-rofa-getNewUserCouponPlan', { refuse: '服务器忙', times: 1 });
  const unread = new VipMemberToSendCouponsStore();
  await expect(unread.getNewUserCouponPlan()).rejects.toThrow('服务器忙');
  expect(unread).toMatchObject({ editable: false, commonRuleCoupons: [] });
  await expect(unread.saveNewUserCouponPlan()).rejects.toThrow('加载失败');
  expect(idsByLevel(await opened('NewUser'))).toEqual({ [-2]: [[coupon.id, 2]] });
});

test('what was changed after a lost answer is saved too', async () => {
  const [first, second] = [makeCoupon(), makeCoupon()];
  const store = await opened('NewUser');
  give(store, { [-2]: [first] });
  testControl.set('vx-rofa-saveNewUserCouponPlan', { drop: 'after', times: 1 });
  await expect(store.saveNewUserCouponPlan()).rejects.toThrow();
  give(store, { [-2]: [second] });
  await store.saveNewUserCouponPlan();
  expect(idsByLevel(await opened('NewUser'))).toEqual({ [-2]: [[second.id, 2]] });
});

test.each<[string, Parameters<typeof couponName>[0]]>([
  ['满100减20', { groupValueLimit: 100, execDto: { execType: 5, execNum: 20 } }],
  ['无门槛打8折', { groupValueLimit: 0, execDto: { execType: 1, execNum: 8 } }],
])('a coupon is called %s', (name, coupon) => {
  expect(couponName(coupon)).toBe(name);
});
