import { observable, runInAction } from 'mobx';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { demoLogins } from '../../../server/demo/seed';
import { AppAlert } from '../../components/popup/AppAlert';
import type { CommonStore } from '../../core/CommonStore';
import { stores } from '../../core/stores';
import { authApi } from '../../login/authApi';
import { startTestServer } from '../../net/testServer';
import { UserStore } from '../../net/UserStore';
import { GoodsPropsAdjustApi } from '../props/GoodsPropsAdjustApi';
import { PriceTypeStore } from './PriceTypeStore';

const commonStore = observable({ unitId: 1, shopId: 11, defaultPriceType: '' });
const { loadPriceList } = GoodsPropsAdjustApi;

beforeAll(async () => {
  startTestServer();
  stores.commonStore = commonStore as unknown as CommonStore;
  stores.userStore = new UserStore();
  const [{ account: mobile, password }] = demoLogins;
  const { data } = await authApi.loginWithPwd({ mobile, password, unitId: 1 });
  await stores.userStore.saveUser(data);
});

beforeEach(() => void vi.restoreAllMocks());

test('price types come with the purchase price, their state and the default one', async () => {
  const store = new PriceTypeStore();
  expect(store.priceItems).toBeUndefined();
  const opened = vi.fn();
  await Promise.all([store.getPriceItems(), store.getPriceItems(opened)]);
  expect(opened).toHaveBeenCalledOnce();
  expect(store.priceItems?.map(({ codeValue }) => codeValue)).toEqual([0, 1, 2, 3, 4, 5]);
  runInAction(() => {
    commonStore.defaultPriceType = '2';
  });
  const marks = store.availablePriceList.map(({ isDefault }) => isDefault);
  expect(marks).toEqual([false, true, false]);

  const form = { ...store.priceList[2], flag: 0, hashKey: 'stopped' };
  await GoodsPropsAdjustApi.savePriceDict({ jsonParam: form });
  await store.getPriceItems();
  expect([store.priceList.length, store.availablePriceList.length]).toEqual([5, 2]);
});

test('without a connection the last known price types serve, also after a restart', async () => {
  const alert = vi.spyOn(AppAlert, 'alert').mockReturnValue();
  vi.spyOn(GoodsPropsAdjustApi, 'loadPriceList').mockRejectedValue(new Error('没有网络'));
  const store = new PriceTypeStore();
  const opened = vi.fn();
  await store.getPriceItems(opened);
  expect(store.priceList).toHaveLength(5);
  expect(opened).toHaveBeenCalledOnce();

  store.endSession();
  Object.assign(commonStore, { unitId: 7 });
  await store.getPriceItems();
  expect(alert).not.toHaveBeenCalled();
  await store.getPriceItems(opened);
  expect(alert).toHaveBeenCalledWith('没有网络');
  expect(opened).toHaveBeenCalledOnce();
  expect(store.priceItems).toBeUndefined();
  Object.assign(commonStore, { unitId: 1 });
});

test('an answer from before a change doesn’t hide it', async () => {
  const store = new PriceTypeStore();
  let arrive: (() => void) | undefined;
  vi.spyOn(GoodsPropsAdjustApi, 'loadPriceList').mockImplementationOnce(async (form) => {
    const answer = await loadPriceList(form);
    await new Promise<void>((resolve) => {
      arrive = resolve;
    });
    return answer;
  });
  const opened = vi.fn();
  const first = store.getPriceItems(opened);
  await vi.waitFor(() => expect(arrive).toBeDefined());
  const form = { ...(await loadPriceList({ jsonParam: { typeId: 402 } })).data.rows?.[0] };
  await GoodsPropsAdjustApi.savePriceDict({
    jsonParam: { ...form, codeName: '门市价', hashKey: 'renamed' },
  });
  await store.getPriceItems();
  arrive?.();
  await first;
  expect(store.priceList.map(({ codeName }) => codeName)).toContain('门市价');
  expect(opened).toHaveBeenCalledOnce();
});

test('an answer for the former shop fills nothing', async () => {
  const store = new PriceTypeStore();
  vi.spyOn(GoodsPropsAdjustApi, 'loadPriceList').mockImplementationOnce(async (form) => {
    const answer = await loadPriceList(form);
    Object.assign(commonStore, { shopId: 12 });
    return answer;
  });
  await store.getPriceItems();
  expect(store.priceItems).toBeUndefined();
  await store.getPriceItems();
  expect(store.priceList).toHaveLength(5);
});

test('the mall price has a factor and an addition, saved or not', async () => {
  const store = new PriceTypeStore();
  expect(store.mallPriceItem).toMatchObject({ percentage: 1, addition: 0 });
  await store.saveMallPrice({ localPriceTypeId: 1, percentage: 1.2, addition: 5, pricedec: 1 });
  await store.saveMallPrice({ localPriceTypeId: 2, percentage: 1.1, addition: -2, pricedec: 0 });
  const other = new PriceTypeStore();
  await other.getMallPriceItem();
  expect(other.mallPriceItem).toMatchObject({ localPriceTypeId: 2, percentage: 1.1, addition: -2 });
});
