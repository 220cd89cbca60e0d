import { runInAction } from 'mobx';
import { beforeAll, expect, test } from 'vitest';
import { ask, openTestShop } from '../../bill/testShop';
import { SlideFilterKeys } from '../picker/slideFilterDatas';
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

  store.slideFilterChanged({ [SlideFilterKeys.STOCKNUM]: ['hasStock'] });
  await store.reload();
  expect(store.dataSource.every(({ invNum = 0 }) => invNum > 0)).toBe(true);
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
  expect(store.total).toBe(ask('vx-config-getSalesEndDateCount', {}).val);
});
