/*
 * Drives the property store and the list of a single screen against a test server, and checks what
 * is saved, how a save is repeated after a lost answer and which late answers are dropped. Server
 * and login are set up once, while mocks and stores are renewed before each test. Most tests fill
 * the fields through `edit`, save, and then read the list back to see what the server holds.
 */
import { observable, runInAction } from 'mobx';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { demoLogins } from '../../../server/demo/seed';
import { AppAlert } from '../../components/popup/AppAlert';
import { Toast } from '../../components/popup/Toast';
import type { CommonStore } from '../../core/CommonStore';
import { defaultUnit } from '../../core/defaultUnit';
import { stores } from '../../core/stores';
import { DbSyncCore } from '../../db/DbSyncCore';
import { authApi } from '../../login/authApi';
import { startTestServer } from '../../net/testServer';
import { UserStore } from '../../net/UserStore';
import { PriceTypeStore } from '../prices/PriceTypeStore';
import { DuoPropertyView } from './DuoPropertyView';
import { GoodPropsStore } from './GoodPropsStore';
import { GoodPropsMode, GoodPropsType } from './GoodPropsType';
import { GoodsCategoryApi } from './GoodsCategoryApi';
import { GoodsPropsAdjustApi } from './GoodsPropsAdjustApi';
import type { PropsEntry } from './PropsEntry';

/**
 * Observable, because the mounted view reacts to a change of shop.
 */
const commonStore = observable({
  unitId: 1,
  shopId: 11,
  defaultPriceType: '1',
  enableProvinceProxy: false,
});
/**
 * Taken before any test puts a spy in their place, so that a mock can still pass a request on to
 * the server.
 */
const { getPropsListByType, savePropsDict } = GoodsCategoryApi;
const { loadPriceList } = GoodsPropsAdjustApi;
const noAnswer = new Error('没有网络');

let store: GoodPropsStore;
let sync: ReturnType<typeof vi.spyOn>;
let alert: ReturnType<typeof vi.spyOn>;

const change = (fields: object) => runInAction(() => Object.assign(commonStore, fields));
const names = () => store.list.map(({ codeName }) => codeName);

/**
 * Does what an editing screen does when it opens. An empty `itemId` stands for a new entry, and
 * `setupType` ends the save key of the entry before.
 */
function edit(type: GoodPropsType, codeName: string, itemId: number | string = '') {
  runInAction(() => Object.assign(store, { codeName, itemId, typeId: type, rem: '', flags: true }));
  store.setupType(type);
}

beforeAll(async () => {
  startTestServer();
  stores.commonStore = commonStore as unknown as CommonStore;
  stores.userStore = new UserStore();
  const [{ account: mobile, password }] = demoLogins;
  const { data } = await authApi.loginWithPwd({ mobile, password, unitId: 1 });
  await stores.userStore.saveUser(data);
});

beforeEach(() => {
  vi.restoreAllMocks();
  for (const name of ['loading', 'success', 'dismiss'] as const) {
    vi.spyOn(Toast, name).mockReturnValue();
  }
  alert = vi.spyOn(AppAlert, 'alert').mockReturnValue();
  sync = vi.spyOn(DbSyncCore, 'syncDataWithType').mockResolvedValue(1);
  change({ shopId: 11, enableProvinceProxy: false });
  stores.priceTypeStore = new PriceTypeStore();
  store = new GoodPropsStore();
  stores.goodPropsStore = store;
});

test('a new default unit holds at once; the next new brand is not saved as a default', async () => {
  await store.fetchDefUnit();
  expect(store.defUnit).toBe('件');
  store.setDef(true);
  edit(GoodPropsType.unit, '套');
  // The reload after the save fails here, so the new name can only come from the save itself.
  const reload = vi.spyOn(GoodsPropsAdjustApi, 'loadPriceList').mockRejectedValue(noAnswer);
  await store.saveItemByType();
  expect(store.defUnit).toBe('套');
  // With the real request back, the code value of the marked unit can be read as well.
  reload.mockImplementation(loadPriceList);
  await store.fetchDefUnit();
  expect(store.defUnitCodeValue).toBeGreaterThan(0);

  await stores.priceTypeStore.getPriceItems();
  edit(GoodPropsType.brand, '山茶');
  store.setupPriceTypeItems('');
  await store.saveItemByType();
  expect(store.defUnit).toBe('套');
  await store.getListByType();
  const saved = store.list.find(({ codeName }) => codeName === '山茶');
  // `isDef` is "0" although a default unit was saved just before: choosing the brand type cleared
  // the mark.
  expect(JSON.parse(saved?.props ?? '')).toEqual({
    isDef: '0',
    stdprice4: 0,
    stdprice5: 0,
    priceIntegerMethod: 'round',
    mantissa: '',
  });
});

test('all goods are counted until the shop has a unit by which some are weighed', async () => {
  await store.fetchDefUnit();
  expect(defaultUnit.areAllCounted).toBe(true);
  edit(GoodPropsType.unit, '公斤');
  await store.saveItemByType();
  // The save doesn't wait for the default unit to be read again, so the result is polled.
  await vi.waitFor(() => expect(defaultUnit.areAllCounted).toBe(false));
});

test('a save that was accepted counts, whatever the synchronisation does, and is stored once', async () => {
  // A failed synchronisation must not turn an accepted save into an error.
  sync.mockRejectedValue(noAnswer);
  edit(GoodPropsType.style, '旅行');
  // The server stores the entry, but its answer is lost. Only the first call is mocked, so the
  // repeated save goes through normally and must not add a second record.
  const save = vi.spyOn(GoodsCategoryApi, 'savePropsDict').mockImplementationOnce(async (form) => {
    await savePropsDict(form);
    throw noAnswer;
  });
  const done = vi.fn();
  await store.saveItemByType(done);
  expect(alert).toHaveBeenCalledWith('没有网络');
  expect(done).not.toHaveBeenCalled();
  await store.saveItemByType(done);
  expect(done).toHaveBeenCalledOnce();
  expect(save).toHaveBeenCalledTimes(2);
  await store.getListByType();
  const saved = store.list.filter(({ codeName }) => codeName === '旅行');
  expect(saved).toHaveLength(1);

  // The stored entry is now stopped. The list leaves out stopped entries while the store's `flag`
  // is false.
  runInAction(() => Object.assign(store, { itemId: saved[0].id, flags: false }));
  await store.saveUse(done);
  expect(done).toHaveBeenCalledTimes(2);
  expect(sync).toHaveBeenLastCalledWith('sc_dict');
  await store.getListByType();
  expect(names()).not.toContain('旅行');
});

test('what is changed after a lost answer goes over the record that was saved', async () => {
  edit(GoodPropsType.style, '学院');
  vi.spyOn(GoodsCategoryApi, 'savePropsDict').mockImplementationOnce(async (form) => {
    await savePropsDict(form);
    throw noAnswer;
  });
  await store.saveItemByType();
  store.codeName = '学院风';
  await store.saveItemByType();
  await store.getListByType();
  // Both names start alike, so a second record left under the former name would show up here.
  expect(names().filter((name) => name.startsWith('学院'))).toEqual(['学院风']);
});

// Only a factor of exactly 0 counts as none. An undefined one makes `every` fail, so the brand is
// saved without a question.
test.each([
  ['all factors 0 while the mode is on', true, 0, 1],
  ['a factor never entered', true, undefined, 0],
  ['the mode is off', false, 0, 0],
])('a brand asks before it is saved: %s', async (_reason, enableProvinceProxy, factor, asked) => {
  change({ enableProvinceProxy });
  await stores.priceTypeStore.getPriceItems();
  edit(GoodPropsType.brand, `品牌${asked}${factor}${enableProvinceProxy}`);
  const factors = { purPrice: 0, stdprice1: 0, stdprice2: 0, stdprice3: factor };
  store.setupPriceTypeItems(JSON.stringify(factors));
  const confirm = vi.fn(async () => false);
  const save = vi.spyOn(GoodsCategoryApi, 'savePropsDict');
  await store.saveItemByType(undefined, confirm);
  expect(confirm).toHaveBeenCalledTimes(asked);
  // `confirm` answers false, so a brand that was asked about is not saved: 1 question means 0
  // saves, and 0 questions mean 1.
  expect(save).toHaveBeenCalledTimes(1 - asked);
});

// The price type store is new and nothing loads it here, so the factors can only come from the
// text that was passed in.
test('a brand keeps its price factors while the price types could not be loaded', async () => {
  const factors = { purPrice: 0.4, stdprice1: 1, stdprice2: 0.9, stdprice3: 0.7 };
  edit(GoodPropsType.brand, '白桦');
  store.setupPriceTypeItems(JSON.stringify(factors));
  await store.saveItemByType();
  await store.getListByType();
  const saved = store.list.find(({ codeName }) => codeName === '白桦');
  expect(JSON.parse(saved?.props ?? '')).toMatchObject(factors);
});

// Changing the shop and back leaves the same ids as before, so comparing ids at the end would not
// notice it.
test.each<[string, () => void]>([
  ['the shop', () => change({ shopId: 12 })],
  ['the shop, and back', () => [{ shopId: 12 }, { shopId: 11 }].map(change)],
  ['the user', () => runInAction(() => Object.assign(stores.userStore, { user: { userId: 5 } }))],
  ['the data', () => store.endSession()],
  ['the unit of the screen', () => runInAction(() => Object.assign(store, { unitId: 2 }))],
])('a list that arrives after a change of %s is dropped', async (_what, happen) => {
  const { user } = stores.userStore;
  store.setupType(GoodPropsType.brand);
  await store.getListByType();
  vi.spyOn(GoodsCategoryApi, 'getPropsListByType').mockImplementation(async (form) => {
    const answer = await getPropsListByType(form);
    // The change falls between the server's answer and its arrival in the store, which is when a
    // late list could slip in.
    happen();
    return { ...answer, data: { rows: [{ codeName: '迟到' } as PropsEntry] } };
  });
  await store.getListByType();
  expect(names()).not.toContain('迟到');
  // The user is shared by all tests, so the case that replaces it has to put it back.
  runInAction(() => Object.assign(stores.userStore, { user }));
});

test('two panes show lists of their own', async () => {
  const route = { key: 'brand-1', name: 'BrandScreen', params: { mode: 2 } };
  const state = { key: 'stack', index: 0, routes: [route] };
  const view = new DuoPropertyView({
    route,
    navigation: { getState: () => state },
    type: GoodPropsType.unit,
    typeId: GoodPropsType.unit,
    mode: GoodPropsMode.select,
  });
  // Mounting starts the watch on the session that empties the view further below.
  view.mount();
  store.setupType(GoodPropsType.brand);
  await Promise.all([view.reload(), store.getListByType()]);
  view.setFilterText('S');
  // The filter ignores case: "S" finds the entry whose `pyStr` is "s".
  expect(view.list.map(({ codeName, pyStr }) => [codeName, pyStr])).toEqual([['双', 's']]);
  expect(names().length).toBeGreaterThan(9);

  view.setFilterText('');
  // The same route now stands twice up to index 1. `checkScope` wants exactly one, so the reload
  // ends before it asks the server.
  state.routes = [route, route];
  state.index = 1;
  const asked = vi.spyOn(GoodsCategoryApi, 'getPropsListByType');
  await view.reload();
  expect(asked).not.toHaveBeenCalled();
  // The change of shop disposes of the view at once: its entries go, and its scope stays invalid
  // from then on.
  change({ shopId: 12 });
  expect(view.list).toEqual([]);
  expect(view.checkScope()).toBe(false);
});
