import { beforeAll, expect, test, vi } from 'vitest';
import { ask, openTestShop, setParameters } from '../../bill/testShop';
import { AppAlert } from '../../components/popup/AppAlert';
import { Toast } from '../../components/popup/Toast';
import { loadAgain } from '../../core/loading/loadAgain';
import { stores } from '../../core/stores';
import { KZError } from '../../net/KZError';
import type { LoginRecord } from '../../net/LoginRecord';
import { NetErrorType } from '../../net/NetErrorType';
import { MallPriceEditStore } from './MallPriceEditStore';
import { MallPriceManagerStore } from './MallPriceManagerStore';
import { mallApi } from './mallApi';
import { NewMallPriceEditStore } from './NewMallPriceEditStore';
import { OperatorStore } from './OperatorStore';

beforeAll(async () => {
  await openTestShop();
  await stores.priceTypeStore.getPriceItems();
  await stores.priceTypeStore.getMallPriceItem();
});

test('the standard mall price is there again as it was saved', async () => {
  const first = new NewMallPriceEditStore();
  expect(first.dataSource).toMatchObject({ priceTypeName: '零售价', percent: 1, plus: 0 });
  first.onPriceTypeChange(2);
  first.onPercentChange(0);
  expect(first.percent).toBe(1);
  first.onPercentChange(0.85);
  first.onPlusChanged(-3);
  first.onOpenRoundChange(true);
  first.onOpenRoundMethodChange('ceil');
  await first.save();
  await stores.priceTypeStore.getMallPriceItem();
  const again = new NewMallPriceEditStore();
  expect(again).toMatchObject({ localPriceTypeName: '会员价', percent: 0.85, plus: -3 });
  expect(again).toMatchObject({ openRound: true, priceIntegerMethod: 'ceil', isTouched: false });
});

test('the list has the shop’s mall prices, without the standard one', async () => {
  const form = { mallPriceTypeId: 2, mallPriceTypeName: '商城会员价', localPriceTypeId: 2 };
  ask('vx-mallPriceMap-save', { ...form, hashKey: 'mall-2' });
  const store = new MallPriceManagerStore();
  await store.loadMallPrice();
  expect(store.dataSource.map(({ mallPriceTypeName }) => mallPriceTypeName)).toEqual([
    '商城会员价',
  ]);
  const { editMallPrice } = mallApi;
  vi.spyOn(mallApi, 'editMallPrice').mockImplementationOnce(async (params) => {
    await editMallPrice(params);
    throw new Error('没有网络');
  });
  const editor = new MallPriceEditStore(store.dataSource[0]);
  editor.onPlusChanged(5);
  await expect(editor.save()).rejects.toThrow('没有网络');
  editor.onPlusChanged(8);
  await editor.save();
  await store.loadMallPriceDetail(store.dataSource[0].id);
  expect(store.dataSource[0].addition).toBe(8);

  const [own, other] = [0, 1].map(() => new MallPriceEditStore(store.dataSource[0]));
  other.onPercentChange(0.9);
  await other.save();
  const told = vi.spyOn(AppAlert, 'alert').mockReturnValue();
  own.onPlusChanged(2);
  await own.save();
  expect(told.mock.calls[0][1]).toContain('比例');
  await store.loadMallPriceDetail(store.dataSource[0].id);
  expect(store.dataSource[0]).toMatchObject({ addition: 2, percentage: 0.9 });
  await store.toggle(store.dataSource[0]);
  expect(store.dataSource[0].flag).toBe(0);
});

test('staff who may log in serve the mall, each of them once', async () => {
  const store = new OperatorStore();
  expect(store.validOperatorList).toEqual([]);
  await store.loadAllOperator();
  await store.loadAllStaff();
  const [first, second] = store.validStaffList;
  for (const [index, item] of [first, second, second].entries()) {
    store.setItemCheckStatus({ index, item });
  }
  expect([store.ids, store.index]).toEqual([String(first.id), 2]);
  await store.saveStaff();
  ask('vx-ss-mall-oper-save', { ids: String(first.id), hashKey: 'again' });
  await store.loadAllOperator();
  await store.loadAllStaff();
  const [operator] = store.validOperatorList;
  expect(store.validOperatorList).toHaveLength(1);
  expect(operator).toMatchObject({ staffId: first.id, name: first.name });
  expect(first.name).toBeTruthy();
  expect(store.validStaffList.some(({ id }) => id === first.id)).toBe(false);
  await store.deleteStaff(store.validOperatorList[0].id);
  expect(store.validOperatorList).toEqual([]);
});

test('who serves the mall is told as saved where the list can’t be read afterwards', async () => {
  const store = new OperatorStore();
  await store.loadAllStaff();
  store.setItemCheckStatus({ index: 0, item: store.validStaffList[0] });
  const told = ['fail', 'success'] as const;
  const toasts = told.map((kind) => vi.spyOn(Toast, kind));
  const alert = vi.spyOn(AppAlert, 'alert').mockReturnValue();
  alert.mockClear();
  const lost = vi.spyOn(mallApi, 'loadMallOperator');
  lost.mockRejectedValueOnce(new KZError(NetErrorType.TimeOut, '请求超时'));
  await store.saveStaff();
  const counts = [alert, ...toasts].map(({ mock }) => mock.calls.length);
  expect([Boolean(store.failure), ...counts]).toEqual([true, 0, 0, 1]);
  await loadAgain();
  expect([Boolean(store.failure), store.validOperatorList.length]).toEqual([false, 1]);
});

test('a shop with several mall prices has them from the beginning', async () => {
  const user = ask('vx-mdm-rofa-change-unit', { unitId: 2, shopId: 21 }) as LoginRecord;
  await stores.userStore.saveUser(user);
  stores.commonStore.setUnitId(user.unitId);
  await setParameters({});
  expect(stores.commonStore.mallNewPriceMode).toBe(false);
  const store = new MallPriceManagerStore();
  await store.loadMallPrice();
  const names = store.dataSource.map(({ mallPriceTypeName }) => mallPriceTypeName);
  expect(names).toEqual(['商城零售价', '商城会员价']);
});
