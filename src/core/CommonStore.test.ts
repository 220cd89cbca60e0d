import { runInAction } from 'mobx';
import { beforeEach, expect, test, vi } from 'vitest';
import type { LoginRecord } from '../net/LoginRecord';
import { sdnSvc } from '../net/sdnSvc';
import { UserStore } from '../net/UserStore';
import { AppStorage } from './AppStorage';
import { CommonStore } from './CommonStore';
import { CommonSvc } from './CommonSvc';
import type { Json } from './Json';
import { EPayApplyStatus } from './onlinePay';
import { stores } from './stores';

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

const on = { flag: 1, scoreFlag: 1 };

test.each<[Json, string]>([
  [{ 21: on, 23: on }, 'sale'],
  [{ 21: { flag: 1, scoreFlag: 0 }, 23: on }, 'recharge'],
  [undefined, 'null'],
])('points rules %j', async (data, expected) => {
  vi.spyOn(CommonSvc, 'scoreRules').mockResolvedValue({ code: 0, data });
  await store.loadScoreGenerateRules();
  expect(store.scoreGenerateRule).toBe(expected);
});

const { WRITING, APPLYING, FAIL } = EPayApplyStatus;

test.each<[string, Partial<CommonStore>, string, boolean]>([
  ['not begun', {}, '开通收款账户', false],
  ['being written', { ePaymentFlag: WRITING }, '开通收款账户', true],
  ['under review', { ePaymentFlag: APPLYING }, '审核中', false],
  ['refused', { ePaymentFlag: FAIL }, '审核未通过', true],
  ['open', { ePaymentFlag: FAIL, enableOnlinePayTypeStatus: true }, '已开通', false],
  [
    'open with several merchants',
    { enableOnlinePayTypeStatus: true, systemParam: { use_multi_merchant: '1' } },
    '商户管理',
    false,
  ],
])('online collection that is %s', (_state, fields, description, isUnfinished) => {
  stores.userStore.saveUser({ roleCodes: 'gm' } as LoginRecord);
  runInAction(() => Object.assign(store, fields));
  expect(store.ePaymentDescription).toBe(description);
  expect(Boolean(store.ePaymentTitleObj)).toBe(isUnfinished);
});

test('a mall keeps its tenant while its session is renewed, until the shop has none', async () => {
  const request = vi.spyOn(CommonSvc, 'logInToMall');
  for (const data of [
    { sessionId: 'a', tenantId: 1, clusterCode: '' },
    { sessionId: 'b', tenantId: 2, clusterCode: '' },
  ]) {
    request.mockResolvedValueOnce({ data });
    await store.loadMallSessionInfo();
  }
  expect(store).toMatchObject({ mallIsOpen: true, mallSessionId: 'b', mallTenantId: 1 });
  request.mockRejectedValueOnce({ errorCode: -2001 });
  await store.loadMallSessionInfo();
  expect(store.mallIsOpen).toBe(false);
});
