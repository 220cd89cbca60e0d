import { autorun, runInAction } from 'mobx';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { openTestShop, setParameters } from '../../bill/testShop';
import { AppAlert } from '../../components/popup/AppAlert';
import { Toast } from '../../components/popup/Toast';
import { AppStorage } from '../../core/AppStorage';
import { stores } from '../../core/stores';
import { chooseLanguage } from '../../settings/device/chooseLanguage';
import { QuickFuncStore } from './QuickFuncStore';
import { shortcutApi } from './shortcutApi';

const CACHE_KEY = 'QUICK-FUNC-ITEMS-CACHE-KEY';
const alert = vi.spyOn(AppAlert, 'alert').mockReturnValue();
vi.spyOn(Toast, 'loading').mockReturnValue();
vi.spyOn(Toast, 'success').mockReturnValue();
vi.spyOn(Toast, 'dismiss').mockImplementation((callback) => callback?.());

const real = { ...shortcutApi };
const rows = (...ids: number[]) =>
  ids.map((shortcutId, index) => ({ shortcutId, showOrder: index + 1, name: `功能${shortcutId}` }));
const ids = (items: { id: number }[]) => items.map(({ id }) => id);

let store: QuickFuncStore;

beforeAll(() => openTestShop());

beforeEach(async () => {
  Object.assign(shortcutApi, real);
  alert.mockClear();
  await AppStorage.remove({ key: CACHE_KEY });
  store = new QuickFuncStore();
});

test('favourites are saved in their new order, and lost functions stay among them', async () => {
  await shortcutApi.saveLoveQuickFuncList({ productType: 128, shortcutIds: '1,999,4,8' });
  await store.loadFavorites();
  expect(store.orders).toEqual(['0', '2', '3']);
  expect(ids(store.favorites)).toEqual([1, 4, 8]);
  expect(ids(store.availableItems).slice(0, 3)).toEqual([1, 4, 8]);

  store.moveFunc(8, 1);
  store.removeFunc(4);
  store.addFunc(2);
  expect(ids(store.listData)).toEqual([8, 1, 2]);
  const saved = new Promise<void>((resolve) => store.saveFavorites(undefined, resolve));
  await saved;
  const { data } = await shortcutApi.fetchLoveQuickFuncList({ productType: 128 });
  expect(data?.rows?.map(({ shortcutId }) => shortcutId)).toEqual([8, 1, 999, 2]);
});

test('an order that couldn’t be saved stays to be saved again', async () => {
  await store.loadFavorites();
  store.removeFunc(store.finalSortList[0]);
  const edited = store.finalSortList;
  shortcutApi.saveLoveQuickFuncList = () => Promise.reject(new Error('没有网络'));
  await store.saveFavorites();
  expect(alert).toHaveBeenCalledWith('没有网络');
  expect(store.finalSortList).toEqual(edited);
  expect(store.isOrderChanged).toBe(true);
});

test('the device’s own list serves until the server answers, also for editing', async () => {
  await AppStorage.save({ key: CACHE_KEY, data: rows(2, 1) });
  shortcutApi.fetchLoveQuickFuncList = vi.fn(() => Promise.reject(new Error('没有网络')));
  await store.renewFavorites();
  expect(store.favorites.map(({ text }) => text)).toEqual(['功能2', '功能1']);
  expect(store.finalSortList).toEqual([2, 1]);
  expect(shortcutApi.fetchLoveQuickFuncList).not.toHaveBeenCalled();

  const onDone = vi.fn();
  await store.renewFavorites(onDone);
  expect(onDone).toHaveBeenCalledWith(store.listOrderData);
});

test('a list that couldn’t be loaded for a new user is asked for again', async () => {
  store.endSession();
  shortcutApi.fetchLoveQuickFuncList = () => Promise.reject(new Error('没有网络'));
  await store.loadFavorites();
  expect(store.favorites).toEqual([]);
  Object.assign(shortcutApi, real);
  await store.renewFavorites();
  expect(store.favorites).not.toEqual([]);
});

test.each([
  ['the caller has gone', () => false],
  [
    'the caller’s own test fails',
    () => {
      throw new Error();
    },
  ],
])('a list is dropped without a word: %s', async (_reason, isCurrent) => {
  await store.loadFavorites(undefined, isCurrent);
  expect(store.listOrderData).toBeUndefined();
  expect(alert).not.toHaveBeenCalled();
});

test('a list for the former user is dropped, and a screen asks a failing server once', async () => {
  const loading = store.loadFavorites();
  const { user } = stores.userStore;
  runInAction(() => {
    if (user) stores.userStore.user = { ...user, userId: -1 };
  });
  await loading;
  runInAction(() => {
    stores.userStore.user = user;
  });
  expect(store.listOrderData).toBeUndefined();

  const failing = vi.fn(() => Promise.reject(new Error('没有网络')));
  shortcutApi.fetchLoveQuickFuncList = failing;
  const stop = autorun(() => store.favorites);
  await vi.waitFor(() => expect(failing).toHaveBeenCalledOnce());
  runInAction(() => {
    store.orders = [];
  });
  await new Promise((resolve) => setTimeout(resolve, 20));
  expect(failing).toHaveBeenCalledOnce();
  stop();
});

test('the functions are called by their names in a language that was just chosen', async () => {
  stores.quickFuncStore = store;
  await store.loadFavorites();
  const names = () => store.favorites.map(({ text }) => text);
  const chinese = names();
  await chooseLanguage('en');
  await vi.waitFor(() => expect(names()).toContain('Stock check'));
  await chooseLanguage('zh-cn');
  await vi.waitFor(() => expect(names()).toEqual(chinese));
});

test('goods are sent to another shop from here as soon as there is one', async () => {
  await store.loadFavorites();
  const isOffered = () => ids(store.availableItems).includes(45);
  expect(isOffered()).toBe(false);
  await stores.shopManageStore.loadAllShops();
  store.offerAnew();
  expect(isOffered()).toBe(true);
  expect(ids(store.favorites)).not.toEqual([]);
});

test('visit passes are no function where the shop has none', async () => {
  const offered = () => {
    store.setupPermissionItems();
    return ids(store.items).includes(36);
  };
  expect(offered()).toBe(true);
  await setParameters({ rofa_times_card_enabled: '0' });
  expect(offered()).toBe(false);
  await setParameters({ rofa_times_card_enabled: '1' });
});
