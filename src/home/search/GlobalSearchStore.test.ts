/*
 * Checks the store of the global search against the database of a test shop: what a term finds,
 * how many results a kind gets, and what becomes of late, failed and forbidden searches. The shop
 * is opened once, while every test starts with a new store and without the spies of the one
 * before. `searchFor` sets a term and waits for its answer, and `found` reduces the results to
 * names that can be compared.
 */
import { runInAction } from 'mobx';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { openTestShop } from '../../bill/testShop';
import { WrCommonStore } from '../../chain/links/WrCommonStore';
import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { Features } from '../../core/rights/Features';
import { stores } from '../../core/stores';
import { DbSvc } from '../../db/DbSvc';
import { DbSyncSvc } from '../../db/DbSyncSvc';
import type { GoodsItem } from '../../db/GoodsItem';
import { GoodsSvc } from '../../db/GoodsSvc';
import { ProviderQuery } from '../../db/ProviderQuery';
import { afterPaint } from '../../platform/afterPaint';
import { GlobalSearchStore } from './GlobalSearchStore';
import { GlobalSearchType } from './GlobalSearchType';

const { GOODS, CUSTOMER, PROVIDER } = GlobalSearchType;

let styles: GoodsItem[];
let store: GlobalSearchStore;

beforeAll(async () => {
  await openTestShop();
  await DbSyncSvc.execTask('sc_org_supp', true);
  styles = await GoodsSvc.fetchSPUGoodsItemsWithParams({});
});

beforeEach(async () => {
  // The last search of the test before still asks for its pictures.
  await new Promise<void>(afterPaint);
  vi.restoreAllMocks();
  store = new GlobalSearchStore();
});

/**
 * Looks the tab up by its key, since its index depends on which kinds the user may see.
 */
const openTab = (kind: GlobalSearchType) =>
  store.updateTabIndex(store.routes.findIndex(({ key }) => key === String(kind)));

async function searchFor(text: string) {
  store.updateSearchToken(text);
  await store.search();
}

const found = () => ({
  goods: [...store.goodsItems.values()].map(({ name }) => name),
  customers: [...store.customerItems.values()].map(({ userName }) => userName),
  providers: [...store.providerItems.values()].map(({ name }) => name),
  functions: store.functionItems.map(({ title }) => title),
  settings: store.settingItems.map(({ title }) => title),
});

test.each<[string, string, Partial<ReturnType<typeof found>>]>([
  ['a customer by pinyin', 'lhy', { customers: expect.arrayContaining(['刘海燕']), goods: [] }],
  ['a supplier by name', '海宁皮衣', { providers: ['海宁皮衣'], customers: [] }],
  ['functions', '扫码', { functions: ['scanStorage'], customers: [] }],
  ['settings', '业绩', { settings: ['salesPerformanceSet', 'funcSharedSale'] }],
  ['nothing', 'Kein Treffer', { goods: [], customers: [], functions: [], settings: [] }],
])('%s is found', async (_what, text, expected) => {
  await searchFor(text);
  // Only the kinds named in a case are compared; their lists must match whole and in order, except
  // within `arrayContaining`.
  expect(found()).toMatchObject(expected);
  expect(store.isAnswered(GlobalSearchType.ALL)).toBe(true);
  await searchFor('');
  expect(store.hasResult).toBe(false);
});

test('what a shop does with its wholesaler is found right after the start', async () => {
  stores.wrCommonStore = new WrCommonStore();
  // The screen doesn't wait for this when it opens; here it is awaited, so that the answers are in
  // before the search.
  await store.loadChain();
  await searchFor('上游库存');
  expect(found().functions).toEqual(['Upstream inventory quick check']);
});

test('whoever types right after the start finds people once the shop’s file is open', async () => {
  const service = DbSvc.getInstance();
  // As long as the application starts there is none.
  await Reflect.get(service, 'close').call(service);
  await searchFor('lhy');
  expect(found().customers).toContain('刘海燕');
});

test('a scanned style stands in front of the list that names it too', async () => {
  const [first] = styles;
  const [item] = await GoodsSvc.fetchGoodsItemsWithID(first.tenantSpuId, true);
  const list = vi.spyOn(GoodsSvc, 'fetchSPUGoodsItemsWithParams');
  // The list names the scanned style second, between two others. The expected result has it in
  // front and only once.
  list.mockResolvedValue([styles[5], first, styles[6]]);
  await searchFor(String(item.barcode));
  expect([...store.goodsItems.values()]).toEqual([first, styles[5]]);
});

test('a kind has three results beside the others and twenty on its own page', async () => {
  await searchFor('1');
  expect([store.goodsItems.size, store.customerItems.size, store.providerItems.size]).toEqual([
    3, 3, 3,
  ]);
  openTab(GOODS);
  await store.search();
  // Only the kind in front grows to twenty; the customers keep their three from the overview.
  expect([store.goodsItems.size, store.customerItems.size]).toEqual([20, 3]);

  store.forgetOldAnswers();
  expect(store.customerItems.size).toBe(3);
  store.updateSearchToken('13');
  // The customers still answer '1' and not '13', so they go. The goods are just as old, but their
  // page is in front and keeps its rows until the next answer.
  store.forgetOldAnswers();
  expect([store.goodsItems.size, store.customerItems.size]).toEqual([20, 0]);
});

test('a late answer to an older question is dropped', async () => {
  let letGo = () => {};
  const list = vi.spyOn(GoodsSvc, 'fetchSPUGoodsItemsWithParams');
  // Only the first call hangs until `letGo`; the one for the newer term reaches the real list.
  list.mockImplementationOnce(async () => {
    await new Promise<void>((resolve) => {
      letGo = resolve;
    });
    return styles.slice(0, 3);
  });
  const older = searchFor('a');
  await searchFor('Kein Treffer');
  // The older search has run 1 for goods and the newer one run 2, so the three styles that arrive
  // now must not be shown.
  letGo();
  await older;
  expect(store.hasResult).toBe(false);

  // No second search begins here, so the run still fits and only the changed term shows that the
  // answer is old.
  const unfinished = searchFor('lhy');
  store.updateSearchToken('lhyx');
  await unfinished;
  expect(store.hasResult).toBe(false);
});

test('a failure costs only the results of its own kind', async () => {
  vi.spyOn(ProviderQuery, 'getProviderItems').mockRejectedValueOnce(new Error('数据库已关闭'));
  // The error arrives after the other kinds were shown, which is why the goods can be counted
  // right after it.
  await expect(searchFor('1')).rejects.toThrow('数据库已关闭');
  expect([store.goodsItems.size, store.providerItems.size]).toEqual([3, 0]);
  expect([store.isAnswered(GOODS), store.isAnswered(PROVIDER)]).toEqual([true, false]);
});

test('pictures are asked for once, and each style gets its own', async () => {
  // One `docId` may name several pictures: 'a,b' stands for two ids of one style, and the empty
  // one asks for nothing.
  vi.spyOn(GoodsSvc, 'fetchSPUGoodsItemsWithParams').mockResolvedValue([
    { ...styles[0], docId: 'a,b' },
    { ...styles[1], docId: 'c' },
    { ...styles[2], docId: '' },
  ]);
  const load = vi.spyOn(getUrlFromAllByHeight, 'loadRealImageUrl');
  load.mockResolvedValue({
    code: 0,
    msg: '',
    data: { a: [{ h360: ['a360', 'a360-2'], org: ['a'] }], b: [{ org: ['b'] }] },
  });
  await searchFor('x');
  await vi.waitFor(() => expect(store.realImagesMap.size).toBe(2));
  // The first style gets both h360 addresses of 'a' and, as 'b' has none, its org address. Nothing
  // came for 'c', whose empty list still counts as an entry.
  expect([...store.realImagesMap.values()]).toEqual([['a360', 'a360-2', 'b'], []]);
  // The same styles are found again and have their entries, so no second request goes out.
  await searchFor('xy');
  expect(load.mock.calls).toEqual([['a,b,c']]);
});

test('nobody finds what he may not see', async () => {
  const { userStore, commonStore } = stores;
  const boss = userStore.user;
  runInAction(() => {
    if (boss) userStore.user = { ...boss, roleCodes: 'clerk' };
    // The right to providers is given too, yet the expected tabs lack them: for this user that
    // right alone isn't enough.
    commonStore.features = [{ id: Features.customer.query }, { id: Features.provider.query }];
  });
  expect(store.routes.map(({ title }) => title)).toEqual(['全部', '客户', '功能']);
  await searchFor('1');
  expect([store.goodsItems.size, store.customerItems.size, store.providerItems.size]).toEqual([
    0, 3, 0,
  ]);
  await searchFor('设置');
  expect(found().settings).toEqual([]);
  expect(found().functions).toEqual(['goodsSetting', 'setting']);
  openTab(CUSTOMER);
  // Without the goods tab the customers stand at index 1; the kind has to come from the route's
  // key, not from the index.
  expect(store.searchType).toBe(CUSTOMER);
  runInAction(() => {
    userStore.user = boss;
  });
});
