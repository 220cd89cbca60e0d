import { autorun } from 'mobx';
import { beforeAll, expect, test, vi } from 'vitest';
import { ask, openTestShop } from '../../bill/testShop';
import type { FilterBarModel } from '../../components/filter/FilterBarModel';
import { AppStorage } from '../../core/AppStorage';
import { LocalEventKeys, LocalSettings } from '../../core/parameters/LocalSettings';
import { DbSyncCore } from '../../db/DbSyncCore';
import { GoodsQuery } from '../../db/GoodsQuery';
import { CommonGoodsSelectionStore, type GoodsSelection } from './CommonGoodsSelectionStore';
import { UI_CONFIG_STORAGE_KEY } from './slideFilters';

beforeAll(async () => {
  await openTestShop();
  await DbSyncCore.syncDataWithType('dres_style_class');
});

async function openPicker(selection: GoodsSelection = {}) {
  const store = new CommonGoodsSelectionStore({ enableClassMulti: true, ...selection });
  await store.reload();
  await vi.waitFor(() => expect(store.classItems.length).toBeGreaterThan(0));
  return store;
}

async function loadAll(store: CommonGoodsSelectionStore) {
  await store.reload();
  while (!store.isNoMoreData) await store.loadMore();
}

const idsOf = (goods: { tenantSpuId: number }[]) =>
  goods.map(({ tenantSpuId }) => Number(tenantSpuId)).sort((a, b) => a - b);

const serverIds = (jsonParam: object) =>
  idsOf(ask('vx-dres-spu-list', { flag: 1, servFlag: -1, ...jsonParam }).rows);

const chooseClass = (store: CommonGoodsSelectionStore, currentSelectedKey: string) =>
  store.filterChanged({ currentSelectedKey, displayName: '' } as FilterBarModel);

test('goods that were ticked in several searches come back as exactly these', async () => {
  const store = await openPicker();
  const words = ['A1', 'B1', 'C1', 'D1', 'E1', 'F1', 'G1', 'H1', 'K1', 'L1'];
  for (const word of words) {
    store.setSearchToken(word);
    await loadAll(store);
    if (!store.ticked.hasAll(store.dataSource)) store.ticked.toggleAll(store.dataSource);
  }
  store.setSearchToken('M1');
  await loadAll(store);
  const expected = new Set(words.flatMap((searchToken) => serverIds({ searchToken })));
  expect(expected.size).toBeGreaterThan(200);
  expect(store.chosenNum).toBe(expected.size);
  const read = vi.spyOn(GoodsQuery, 'getGoodsWithIDs');
  const chosen = await store.selectedGoods();
  expect(idsOf(chosen)).toEqual([...expected].sort((a, b) => a - b));
  expect(Math.max(...read.mock.calls.map(([ids]) => ids.length))).toBe(200);
  read.mockRestore();
});

test('goods that the device lacks, or that no list showed, are handed over too', async () => {
  const store = await openPicker();
  const [seen, other] = store.dataSource;
  const picker = new CommonGoodsSelectionStore({ selectedSpuIds: [other.tenantSpuId] });
  vi.spyOn(GoodsQuery, 'getGoodsWithIDs').mockResolvedValue([]);
  vi.spyOn(DbSyncCore, 'syncDataWithType').mockRejectedValue(new Error('没有网络'));
  store.toggle(seen);
  expect(await store.selectedGoods()).toMatchObject([{ name: seen.name }]);
  expect(await picker.selectedGoods()).toMatchObject([{ name: other.name }]);
  vi.restoreAllMocks();
});

test('goods of another offer, or of this one, cannot be ticked', async () => {
  const [own, foreign, free] = (await openPicker()).dataSource;
  const store = await openPicker({
    selectedSpuIds: [own.tenantSpuId, foreign.tenantSpuId, free.tenantSpuId],
    conflictSpuIds: [foreign.tenantSpuId],
    thisConflictSpuIds: [own.tenantSpuId],
  });
  expect(store.ticked.keys).toEqual([String(free.tenantSpuId)]);
  for (const goods of [own, foreign]) store.toggle(goods);
  expect(store.chosenNum).toBe(1);
  expect(idsOf(await store.selectedGoods())).toEqual(idsOf([own, free]));
  store.toggle(free);
  expect(await store.selectedGoods()).toEqual([]);
});

test('“all that match” leaves out what another offer has, and a tap ends it', async () => {
  const [foreign, free] = (await openPicker()).dataSource;
  const store = await openPicker({ conflictSpuIds: [foreign.tenantSpuId] });
  store.ticked.setAllMatching(true);
  const expected = serverIds({}).filter((id) => id !== foreign.tenantSpuId);
  expect(serverIds(store.getSelAllFilterParams())).toEqual(expected);
  // The number neither falls while one scrolls nor counts what isn't meant.
  expect(store.chosenNum).toBeUndefined();
  await loadAll(store);
  expect(store.chosenNum).toBe(expected.length);
  store.toggle(free);
  expect(store.ticked.has(free)).toBe(false);
  expect(store.chosenNum).toBe(0);
});

test('what “all that match” meant stays ticked when something else is looked for', async () => {
  const store = await openPicker();
  store.setSearchToken('A1');
  await store.reload();
  store.ticked.setAllMatching(true);
  for (const word of ['B1', 'C1']) {
    store.setSearchToken(word);
    await store.reload();
  }
  const meant = serverIds({ searchToken: 'A1' });
  expect([store.chosenNum, idsOf(store.ticked.rows)]).toEqual([meant.length, meant]);
});

test('who ticks “all that match”, and then types, doesn’t mean all that his first letter found', async () => {
  const store = await openPicker();
  store.ticked.setAllMatching(true);
  for (const word of ['A', 'A1', 'A10']) {
    store.setSearchToken(word);
    await store.reload();
  }
  expect([store.ticked.isAllMatching, store.chosenNum]).toEqual([false, 0]);
});

test('without the network “all that match” are still those on show, not those of the next words', async () => {
  const store = await openPicker();
  store.setSearchToken('A1');
  await store.reload();
  store.ticked.setAllMatching(true);
  store.setSearchToken('B1');
  vi.spyOn(store, 'executeRequest').mockRejectedValueOnce(new Error('offline'));
  await expect(store.reload()).rejects.toThrow('offline');
  expect(serverIds(store.getSelAllFilterParams())).toEqual(idsOf(store.dataSource));
});

test('a tick touches one row, and a single choice replaces the former one', async () => {
  const store = await openPicker();
  const drawn: number[] = [];
  const stop = store.dataSource.map((goods) =>
    autorun(() => {
      store.ticked.has(goods);
      drawn.push(goods.tenantSpuId);
    }),
  );
  drawn.length = 0;
  store.toggle(store.dataSource[7]);
  expect(drawn).toEqual([store.dataSource[7].tenantSpuId]);
  for (const end of stop) end();

  const single = await openPicker({ singleSelection: true });
  for (const goods of single.dataSource.slice(0, 2)) single.toggle(goods);
  expect(single.ticked.rows).toEqual([single.dataSource[1]]);
});

test.each([
  ['one class with those below it', '', 'classId'],
  ['several classes as chosen', '1', 'classIds'],
])('all that match stands for what is listed: %s', async (_what, isMulti, field) => {
  await LocalSettings.setLocalSettingByKey(LocalEventKeys.categoryMultipleChoice, isMulti);
  const store = await openPicker();
  const key = String(store.classItems.find(({ name }) => name === 'T恤')?.id);
  chooseClass(store, key);
  store.slideFilterChanged({ brandId: -1, season: 0, special: [-99], salePrice: { max: '150' } });
  store.setSearchToken('恤');
  await loadAll(store);
  const params = store.getSelAllFilterParams();
  const filters = { [field]: key, season: 0, special: '0', stdpriceLte: '150', searchToken: '恤' };
  expect(params).toEqual({ flag: 1, servFlag: -1, osmFlag: 0, ...filters });
  expect(serverIds(params)).toEqual(idsOf(store.dataSource));

  // What was handed out belongs to the offer.
  store.setSearchToken('');
  chooseClass(store, '-1');
  await store.reload();
  expect(params).toMatchObject(filters);
  expect(store.getSelAllFilterParams()).not.toHaveProperty('searchToken');
  expect(store.getSelAllFilterParams()).not.toHaveProperty(field);

  chooseClass(store, '-99');
  await store.reload();
  expect(store.getSelAllFilterParams()).toMatchObject({ classIds: '0' });
  expect(store.total).toBeLessThan(10);
});

test.each([
  [{ marketDate: { start: '2026-01-01' } }, { marketDateStart: '2026-01-01' }],
  [{ salePrice: { min: '', max: '99' } }, { stdpriceLte: '99' }],
  [
    { stockNum: ['hasStock'], special: [1] },
    { stockNumGt: 0, special: '1' },
  ],
  [{ stockNum: [], special: [], brandId: -99, suppId: '-1' }, { brandId: -99 }],
])('the panel’s %o asks for %o', (values, params) => {
  const store = new CommonGoodsSelectionStore({});
  store.slideFilterChanged(values);
  expect(store.slideFilterParams).toEqual(params);
});

test('a filter that was hidden narrows nothing any more', async () => {
  const store = await openPicker();
  store.slideFilterChanged({ season: -99, salePrice: { max: '150' } });
  await store.reload();
  const narrowed = store.total;
  await AppStorage.save({ key: UI_CONFIG_STORAGE_KEY, data: ['season'] });
  await store.loadSlideFilterConfig();
  expect(store.slideFilterParams).toEqual({ season: -99 });
  await AppStorage.save({ key: UI_CONFIG_STORAGE_KEY, data: [] });
  await store.loadSlideFilterConfig();
  expect(store.slideFilterParams).toEqual({});
  expect(store.total).toBeGreaterThan(narrowed);
  await AppStorage.remove({ key: UI_CONFIG_STORAGE_KEY });
});
