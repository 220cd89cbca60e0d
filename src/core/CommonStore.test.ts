import { beforeEach, expect, test, vi } from 'vitest';
import { KZError } from '../net/KZError';
import { NetErrorType } from '../net/NetErrorType';
import { sdnSvc } from '../net/sdnSvc';
import { UserStore } from '../net/UserStore';
import { AppStorage } from './AppStorage';
import { CommonStore } from './CommonStore';
import { CommonSvc } from './CommonSvc';
import { loadAgain } from './loading/loadAgain';
import type { ScoreRules } from './loadScoreRules';
import { stores } from './stores';
import { setupLogger } from './usage/AppLogger';

setupLogger();
let store: CommonStore;

beforeEach(() => {
  vi.restoreAllMocks();
  stores.commonStore = store = new CommonStore();
  stores.userStore = new UserStore();
});

test('the lines of an older version, one address, are restored', async () => {
  await expect(store.initialSetup()).rejects.toThrow('NotFoundError');
  await AppStorage.save({ key: 'BASEURL', data: 'http://shop.test/' });
  await AppStorage.save({ key: 'UNITID', data: 7 });
  await store.initialSetup();
  expect(store).toMatchObject({ unitId: 7, clusterId: 0 });
  expect(sdnSvc.getCurrentUseLineByCode('base')).toBe('http://shop.test/');
});

test.each([
  ['款式|杯型', [false, '杯型', false]],
  ['颜色|码段', [true, '码段', false]],
  ['款式', [true, '尺码', true]],
  [undefined, [true, '尺码', true]],
])('goods dimensions out of %j', (text, [isColor, size, isSize]) => {
  store.setSpecName(text);
  expect([store.spec1.isDefault, store.spec2.name, store.spec2.isDefault]).toEqual([
    isColor,
    size,
    isSize,
  ]);
});

test('who asks for the chain hears the truth, though somebody else asks meanwhile', async () => {
  const answers: ((answer: unknown) => void)[] = [];
  vi.spyOn(CommonSvc, 'isChainShop').mockImplementation(
    () => new Promise((resolve) => answers.push(resolve)) as never,
  );
  const heard = store.fetchIsChainShop().then(() => store.isChainShop);
  store.fetchIsChainShop();
  answers[0]({ data: { val: true } });
  await new Promise(setImmediate);
  answers[1]({ data: { val: true } });
  expect(await heard).toBe(true);
});

test('after a change of shop, too, it is known whether that belongs to a chain', async () => {
  vi.spyOn(CommonSvc, 'isChainShop').mockResolvedValue({ code: 0, data: { val: true } });
  store.endSession();
  await store.fetchIsChainShop();
  expect(store.isChainShop).toBe(true);
});

test('what a server refuses with each sale is asked for again once, not for each of them', async () => {
  const refusal = new KZError(NetErrorType.BusinessError, '未开通');
  const ask = vi.spyOn(CommonSvc, 'couponPlans').mockRejectedValue(refusal);
  for (let sale = 0; sale < 3; sale += 1) await store.renewCouponPlans();
  ask.mockClear();
  await loadAgain();
  expect(ask).toHaveBeenCalledTimes(1);
});

test.each([
  ['doesn’t undo what was read after it', [1, 0]],
  ['knows of those that were there until the newer answer comes', [0]],
])('a till that asked before somebody made a plan %s', async (_what, order) => {
  const answers: (() => void)[] = [];
  const plans = [{ billRatioCoupPlan: {} }, { billRatioCoupPlan: {}, billedCoupsPlan: {} }];
  vi.spyOn(CommonSvc, 'couponPlans').mockImplementation(() => {
    const data = plans[answers.length];
    return new Promise((resolve) => answers.push(() => resolve({ data } as never)));
  });
  store.endSession();
  const reads = plans.map(() => store.renewCouponPlans());
  for (const place of order) {
    answers[place]();
    await reads[place];
  }
  expect(store.hasConsumeRatioCouponRule).toBe(true);
  expect(store.hasConsumeCouponRule).toBe(order.includes(1));
});

test('points pay by the newest rule, though an older answer comes late', async () => {
  let answer = (_reply: unknown) => {};
  const early = new Promise((resolve) => {
    answer = resolve;
  });
  const rule = (score: number) => ({ data: { 22: { money: 1, score } } });
  const ask = vi.spyOn(CommonSvc, 'scoreRules');
  ask.mockReturnValueOnce(early as never).mockResolvedValueOnce(rule(200) as never);
  const late = store.loadScoreGenerateRules();
  await store.loadScoreGenerateRules();
  answer(rule(100));
  await late;
  expect(store.scoreDeductionRule).toEqual({ money: 1, score: 200 });
});

const on = { domainKind: 21, money: 1, score: 1, flag: 1, scoreFlag: 1 };

test.each<[ScoreRules, string]>([
  [{ 21: on, 23: on }, 'sale'],
  [{ 21: { ...on, scoreFlag: 0 }, 23: on }, 'recharge'],
  [{}, 'null'],
])('points rules %j', async (data, expected) => {
  vi.spyOn(CommonSvc, 'scoreRules').mockResolvedValue({ code: 0, data });
  await store.loadScoreGenerateRules();
  expect(store.scoreGenerateRule).toBe(expected);
});
