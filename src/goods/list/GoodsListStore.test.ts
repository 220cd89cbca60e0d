import { runInAction } from 'mobx';
import { beforeAll, expect, test } from 'vitest';
import { ask, openTestShop } from '../../bill/testShop';
import { stores } from '../../core/stores';
import { GoodsListStore } from './GoodsListStore';

beforeAll(async () => {
  await openTestShop();
});

const soldNums = (store: GoodsListStore) => store.dataSource.map(({ salesNum }) => salesNum ?? 0);

test('what sold least stands first, only with stock if so wished, and the sums are those of the list', async () => {
  const store = new GoodsListStore();
  store.pageSize = 500;
  runInAction(() => {
    store.order.currentSelectedKey = 'salesNum asc';
  });
  await store.reload();
  expect(store.dataSource.length).toBeGreaterThan(10);
  expect(soldNums(store)).toEqual(soldNums(store).sort((a, b) => a - b));
  const stock = () => store.dataSource.reduce((sum, { invNum = 0 }) => sum + invNum, 0);
  expect(store.sumInfo).toMatchObject({ styleCount: store.total, goodsCount: stock() });

  store.slideFilterChanged({ hiddenZeroStockNum: true });
  await store.reload();
  expect(store.dataSource.every(({ invNum = 0 }) => invNum !== 0)).toBe(true);
  expect(store.sumInfo.goodsCount).toBe(stock());
});

test('the days chosen at home count what was sold then, and hide no goods', async () => {
  const sums = [];
  for (const date of [undefined, { start: '2020-01-01', end: '2020-01-02' }]) {
    const store = new GoodsListStore({ date });
    store.pageSize = 500;
    await store.reload();
    sums.push([store.total, soldNums(store).some((num) => num > 0)]);
  }
  expect(sums).toEqual([
    [sums[0][0], true],
    [sums[0][0], false],
  ]);
});

test('the warning of home shows exactly the goods that it counts, the nearest end first', async () => {
  const store = new GoodsListStore({ warningShow: true });
  await store.reload();
  expect(store.order.displayName).toBe('最早到期');
  const warned = ask('vx-config-getSalesEndDateCount', {}).val;
  expect(store.total).toBe(warned);

  // It stands in the panel as if it had been chosen there, and is taken back there.
  expect(store.panel.dataSource.get('showWarning')?.result).toHaveLength(1);
  store.panel.reset();
  store.slideFilterChanged(store.panel.confirm());
  await store.reload();
  expect(store.total).toBeGreaterThan(warned);
});

test('stopped goods and those of another shop are listed on request, with their own sums', async () => {
  const store = new GoodsListStore();
  store.slideFilterChanged({ flag: true });
  await store.reload();
  expect(store.dataSource.map(({ flag }) => flag)).toEqual(store.dataSource.map(() => 0));
  const { sum } = ask('vx-dres-spu-list', { flag: 0, servFlag: 0 });
  expect(store.sumInfo.goodsCount).toBe(sum.inValidSpuInvTotalNum);

  const [own, other] = [stores.commonStore.shopId, 12].map(String);
  const stockIn = async (shopId: string) => {
    store.slideFilterChanged({ shopId });
    await store.reload();
    return [store.isOtherShop, store.sumInfo.goodsCount];
  };
  const [isOther, stock] = await stockIn(own);
  expect(isOther).toBe(false);
  expect(await stockIn(other)).toEqual([true, expect.any(Number)]);
  expect(store.sumInfo.goodsCount).not.toBe(stock);
});

test('a sale at another till changes the figures where they stand, with the sums', async () => {
  const store = new GoodsListStore();
  store.pageSize = 5;
  await store.reload();
  await store.loadMore();
  const goods = store.dataSource[7];
  const { invNum = 0, tenantSpuId, name } = goods;
  const { goodsCount } = store.sumInfo;
  const ids = () => store.dataSource.map(({ id }) => id);
  const before = ids();
  const stock = ask('vx-dres-fetchGoodsInventory', { tenantSpuIds: [tenantSpuId] });
  const [{ stockNum, ...sku }] = Object.values(stock) as { stockNum: number }[];
  ask('vx-dres-adjustInv', { billDetails: [{ ...sku, commitNum: stockNum + 3 }] });
  // Somebody is typing another search.
  store.setSearchToken(name ?? '');
  await store.refreshFigures();
  expect(ids()).toEqual(before);
  expect(store.dataSource[7]).toMatchObject({ name, invNum: invNum + 3 });
  expect(store.sumInfo.goodsCount).toBe(goodsCount + 3);
});
