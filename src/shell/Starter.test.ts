import { runInAction } from 'mobx';
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { demoLogins } from '../../server/demo/seed';
import type { Stores } from '../core/stores';
import { scannedBill } from '../home/search/functions/scanToStorage';
import type { PrinterRow } from '../print/printerSetup';
import { logIn, openTestSession, server, settle, startApp } from './testSession';

const [boss, , clerk] = demoLogins;

let stores: Stores;

vi.setConfig({ testTimeout: 120_000 });

beforeAll(openTestSession);

beforeEach(async () => {
  vi.stubGlobal('indexedDB', new IDBFactory());
  server.reset();
  stores = await startApp();
  await logIn(boss);
});

afterEach(settle);

const storage = async () => (await import('../core/AppStorage')).AppStorage;

test('entering a shop brings its data onto the device, once', async () => {
  const { sdnSvc } = await import('../net/sdnSvc');
  const { GoodsSvc } = await import('../db/GoodsSvc');
  await stores.startBusiness();
  await vi.waitFor(() => expect(stores.commonStore.noColorItem.codeName).toBe('均色'));
  expect(stores.commonStore.specialGoods.map(({ code }) => code)).toContain('66666');
  expect(sdnSvc.getCurrentUseLineByCode('printer')).toMatch(/\/print\/api\.do$/);
  expect(await GoodsSvc.availableGoodsClassItems()).not.toHaveLength(0);
  await settle();
  server.calls = [];
  await stores.startBusiness();
  expect(server.calls).toEqual([]);
});

test('without its database the shop still gets its lists', async () => {
  const { DbSyncCore } = await import('../db/DbSyncCore');
  const { AppAlert } = await import('../components/popup/AppAlert');
  const alert = vi.spyOn(AppAlert, 'alert').mockReturnValue();
  vi.spyOn(DbSyncCore, 'configureDB').mockRejectedValueOnce(new Error('The file is damaged'));
  await stores.startBusiness();
  await settle();
  expect(alert).toHaveBeenCalledExactlyOnceWith('请关闭应用后重新进入', 'The file is damaged');
  expect(stores.commonStore.specialGoods).not.toHaveLength(0);
  expect(server.calls).not.toContain('vx-syncdata');
});

test('only a device without goods waits for them; what failed is told once and can be tried again', async () => {
  const { DbSyncCore } = await import('../db/DbSyncCore');
  const { Toast } = await import('../components/popup/Toast');
  const { AppAlert } = await import('../components/popup/AppAlert');
  const { Starter } = await import('./Starter');
  const loading = vi.spyOn(Toast, 'loading').mockReturnValue();
  vi.spyOn(Toast, 'dismiss').mockImplementation((callback) => callback?.());
  const alert = vi.spyOn(AppAlert, 'alert').mockReturnValue();
  server.fate = (apiKey) => (apiKey === 'vx-syncdata' ? 'lost' : 'arrives');
  await Starter.shared().initDB();
  expect(loading).toHaveBeenCalledOnce();
  expect(alert).toHaveBeenCalledOnce();
  expect(await DbSyncCore.isWholeSync()).toBe(true);

  server.fate = () => 'arrives';
  const [, again] = alert.mock.calls[0][2] ?? [];
  again.onPress?.();
  await vi.waitFor(async () => expect(await DbSyncCore.isWholeSync()).toBe(false));
  await settle();

  loading.mockClear();
  vi.spyOn(DbSyncCore, 'syncData').mockReturnValueOnce(new Promise(() => undefined));
  await Starter.shared().initDB();
  expect(loading).not.toHaveBeenCalled();

  const mention = vi.spyOn(Toast, 'mention').mockReturnValue();
  vi.spyOn(DbSyncCore, 'syncData').mockRejectedValueOnce(new Error('网络未连接'));
  await Starter.shared().initDB();
  await vi.waitFor(() => expect(mention).toHaveBeenCalledExactlyOnceWith('网络未连接'));
  expect(alert).toHaveBeenCalledOnce();
});

test('a start that breaks off is told, and can be made good', async () => {
  const { Starter } = await import('./Starter');
  const { AppAlert } = await import('../components/popup/AppAlert');
  const alert = vi.spyOn(AppAlert, 'alert').mockReturnValue();
  vi.spyOn(Starter.shared(), 'start').mockRejectedValueOnce(new Error('网络未连接'));
  await stores.startBusiness();
  expect(alert).toHaveBeenCalledExactlyOnceWith('请关闭应用后重新进入', '网络未连接');
  await stores.startBusiness();
  expect(stores.commonStore.specialGoods).not.toHaveLength(0);
});

test('customers are cleared once in each shop after their sharing has changed', async () => {
  const { DbSyncCore } = await import('../db/DbSyncCore');
  const { Starter } = await import('./Starter');
  const clear = vi.spyOn(DbSyncCore, 'clearDataWithType').mockResolvedValue();
  const check = () => Starter.shared().checkIfNeedClearCustAndSupp();
  const key = 'needClearCustAndSupp-1';
  await check();
  expect(clear).not.toHaveBeenCalled();
  await (await storage()).save({ key, data: [12] });
  clear.mockRejectedValueOnce(new Error('busy'));
  for (const _attempt of [1, 2, 3]) await check();
  expect(clear.mock.calls.map(([type]) => type)).toEqual([
    'sc_user_cust',
    'sc_org_supp',
    'sc_user_cust',
    'sc_org_supp',
  ]);
  expect(await (await storage()).load({ key })).toEqual([12, 11]);
});

test('who follows another user in a shop gets its staff anew', async () => {
  const { DbSyncCore } = await import('../db/DbSyncCore');
  const { Starter } = await import('./Starter');
  const sync = vi.spyOn(DbSyncCore, 'syncDataWithType').mockResolvedValue(1);
  const check = () => Starter.shared().checkStaffChange();
  await check();
  await check();
  expect(sync).not.toHaveBeenCalled();
  stores.reset();
  await logIn(clerk);
  sync.mockRejectedValueOnce(new Error('offline'));
  await expect(check()).rejects.toThrow('offline');
  await check();
  await check();
  expect(sync.mock.calls).toEqual([
    ['hr_staff', true],
    ['hr_staff', true],
  ]);
});

test.each([
  [
    'https://a.test/x?sn=S1&epid=5&billid=88&src=x',
    { sn: 'S1', epid: '5', billid: '88', src: 'x' },
  ],
  ['sn=S1&epid=5&billid=8=8', { url: 'sn=S1&epid=5&billid=8=8' }],
  ['https://a.test/x?sn=S1&epid=5', { url: 'https://a.test/x?sn=S1&epid=5' }],
])('a supplier’s code %s', (text, param) => {
  expect(scannedBill(text)).toEqual(param);
});

test('quick actions need their right', async () => {
  const { dealQuickAction } = await import('./dealQuickAction');
  const navigation = { navigate: vi.fn(), getState: () => undefined, dispatch: vi.fn() };
  dealQuickAction({ type: 'sale_bill' }, navigation);
  dealQuickAction({ type: 'toString' }, navigation);
  stores.reset();
  await logIn(clerk);
  dealQuickAction({ type: 'purchase_bill' }, navigation);
  expect(navigation.navigate.mock.calls).toEqual([
    ['SaleBillEditor', { RouteKeys: [], saleTrackingMode: 'new', saleTrackingEntry: 'shortcut' }],
  ]);
});

test.each<[string, PrinterRow | undefined, string | string[]]>([
  ['no printer', undefined, '没有打印机信息'],
  ['a scanner', { deviceType: '2', connectTypeId: 3, code: 'C1' }, '云扫码设备'],
  ['an unknown connection', { connectTypeId: '3' as never, code: 'C1' }, '未知'],
  ['a box without a model', { connectTypeId: 3, code: 'C1' }, '型号缺失'],
  ['a box', { connectTypeId: 3, code: 'C1', printerType: 7 }, ['小票-C1']],
  [
    'a Bluetooth printer for two scenes',
    { connectTypeId: 1, mac: 'AA:BB:CC:DD:EE:FF', configScenes: '1,2' },
    ['小票-EEFF', '标签-EEFF'],
  ],
])('setting up %s', async (_case, row, expected) => {
  const { autoGenPrintConfig } = await import('../print/printerSetup');
  const { PrintManager } = await import('../print/PrintManager');
  const result = autoGenPrintConfig(row);
  if (typeof expected === 'string') return expect(result).rejects.toThrow(expected);
  expect(await result).toMatchObject({ connectTypeId: row?.connectTypeId });
  const { print3TemplateManager } = PrintManager.shared();
  const names = print3TemplateManager.templates?.map(({ name }) => name);
  expect(names).toEqual(expect.arrayContaining(expected));
  runInAction(() => stores.commonStore.setUnitId(2));
  expect(print3TemplateManager.templates).toBeUndefined();
});
