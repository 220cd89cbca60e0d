/*
 * Checks the store of the stock sheet without any view, partly against the rows of a test shop and
 * partly against rows written here. Every test gets a fresh store that already has a style, since
 * loading needs its key. The shop list in `commonStore` is shared by the tests, and what one sets
 * there is still seen by those that follow.
 */
import { runInAction } from 'mobx';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { ask, openTestShop } from '../../bill/testShop';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { HIDDEN } from '../../core/texts/hidden';
import { GoodsApi, type StockSheetRow } from '../GoodsApi';
import { GoodPurchaseSaleStockStore } from './GoodPurchaseSaleStockStore';

let goods: { id: number; invNum: number; stockNumAllShop: number; salesNumAllShop: number };
let store: GoodPurchaseSaleStockStore;

beforeAll(async () => {
  await openTestShop();
  // The style that sold most comes first, and its row holds the totals that the sheet has to
  // reach.
  [goods] = ask('vx-dres-spu-list', { orderBy: 'salesNumAllShop desc' }).rows;
});
beforeEach(() => {
  store = new GoodPurchaseSaleStockStore();
  store.setGoodItem({ key: goods.id, name: 'dress', code: 'A1' });
});

test('the figures of all shops add up to those of the goods list', async () => {
  // More than one shop is needed for `enableShowAllShop`; only then does `load` ask with shop 0
  // and group the rows by shop.
  runInAction(() => {
    stores.commonStore.shops = [{ id: 11 }, { id: 12 }] as typeof stores.commonStore.shops;
  });
  await store.load();
  // Index 1 is `stockNum` in `FIGURES`.
  expect(store.sums[1]).toBe(goods.stockNumAllShop);
  const [first] = store.dataSource;
  // Shops appear in `dataSource` only while their colour and size is open.
  first.model.toggle();
  const shops = store.dataSource.filter(({ isShop }) => isShop);
  expect(shops.length).toBeGreaterThan(1);
  const ofShops = shops.reduce((sum, { model }) => sum + Number(model.details[1]), 0);
  expect(ofShops).toBe(first.model.details[1]);
});

test('colours and sizes stand as in the shop’s lists, however the server sends them', async () => {
  const titles = () => store.dataSource.map(({ model }) => model.colorSizeTitle);
  await store.load();
  const inOrder = titles();
  const read = GoodsApi.fetchStockSheet;
  // Replaced for one call only, and `read` was taken before, so the replacement still reaches the
  // real answer and merely turns its rows round.
  vi.spyOn(GoodsApi, 'fetchStockSheet').mockImplementationOnce(async (params) => {
    const reply = await read(params);
    return { ...reply, data: { rows: reply.data.rows?.reverse() } };
  });
  await store.load();
  // With a single row the reversal would change nothing and the next check would prove nothing.
  expect(inOrder.length).toBeGreaterThan(2);
  expect(titles()).toEqual(inOrder);
});

test('without the right to other shops only the own one is asked for', async () => {
  vi.spyOn(stores.userStore, 'isBoss').mockReturnValue(false);
  await store.load();
  expect(store.sums[1]).toBe(goods.invNum);
  // Rows of one shop become models directly, without `sumOfShops`, and so have no shops below
  // them.
  expect(store.dataSource.every(({ model }) => !model.allShopItem.length)).toBe(true);
  vi.restoreAllMocks();
});

test('a sheet that is still closing takes nothing from the next one', async () => {
  // Opening the same style again makes another copy, and `close` compares the objects, not their
  // keys. The former copy therefore no longer empties the store.
  const { goodItem: former } = store;
  store.setGoodItem({ key: goods.id, name: 'dress', code: 'A1' });
  const { goodItem } = store;
  await store.load();
  store.close(former);
  expect([store.isLoaded, store.goodItem]).toEqual([true, goodItem]);
  store.close(goodItem);
  expect([store.isLoaded, store.goodItem]).toEqual([false, undefined]);
});

test('a figure that is absent counts as none, in sums too', () => {
  const row = { colorId: 1, sizeId: 2, vxCaption: { colorId: '红色', sizeId: 'M' } };
  store.setAllShopInvRows({
    rows: [
      { ...row, invId: 11, salesNum: 2 },
      { ...row, invId: 12 },
    ],
  });
  // The second shop has no `salesNum`, so the sum is 2 + 0; the other four figures are missing in
  // both shops and give 0.
  const [{ model }] = store.dataSource;
  expect([model.colorSizeTitle, model.details]).toEqual(['红色 M', [2, 0, 0, 0, 0]]);
  expect(model.allShopItem).toHaveLength(2);
});

test('what other shops sold is hidden from who may only look at their stock', () => {
  vi.spyOn(PermissionSvc, 'hasPermission').mockImplementation(
    (right) => right !== PermissionSvc.Features.diary.multiShop,
  );
  const figures = { colorId: 1, sizeId: 2, salesNum: 2, stockNum: 3, backNum: 1 };
  store.setAllShopInvRows({ rows: [11, 12].map((invId) => ({ ...figures, invId })) });
  const [{ model }] = store.dataSource;
  // The sum comes first, then shops 11 and 12. Stock adds up to 3 + 3 = 6, but hidden figures are
  // left out of a sum, so sales stay at 2 and returns at 1.
  expect([model, ...model.allShopItem].map(({ details }) => details.slice(0, 3))).toEqual([
    [2, 6, 1],
    [2, 3, 1],
    [HIDDEN, 3, HIDDEN],
  ]);
  vi.restoreAllMocks();
});

test('another style empties the sheet, and a late answer for the former one is dropped', async () => {
  let answer = (_rows: StockSheetRow[]) => {};
  vi.spyOn(GoodsApi, 'fetchStockSheet').mockReturnValueOnce(
    new Promise((resolve) => {
      // The promise runs this at once, so `answer` is ready before `load` is called and the test
      // decides when the reply arrives.
      answer = (rows) => resolve({ code: 0, msg: '', data: { rows } });
    }),
  );
  const former = store.load();
  // Setting a style drops the running read, so the 9 pieces that arrive afterwards are never put
  // into `invMap`.
  store.setGoodItem({ key: 2, name: 'coat', code: 'B1' });
  answer([{ invId: 11, colorId: 1, sizeId: 2, stockNum: 9 }]);
  await former;
  expect([store.isLoaded, store.dataSource.length]).toEqual([false, 0]);
  expect(store.records.existTenantSpuId).toBe(2);
});
