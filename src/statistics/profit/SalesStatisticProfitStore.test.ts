import { beforeAll, expect, test, vi } from 'vitest';
import { openTestShop } from '../../bill/testShop';
import { DateUtl } from '../../core/DateUtl';
import { t } from '../../core/i18n';
import { stores } from '../../core/stores';
import { isCancel } from '../../net/isCancel';
import { ShopManageStore } from '../../staff/shops/ShopManageStore';
import { figureText } from '../figureText';
import { StatisticsApi } from '../StatisticsApi';
import { PROFIT_DIMENSIONS, profitColumns } from './profitDimensions';
import { SalesStatisticProfitStore } from './SalesStatisticProfitStore';

beforeAll(async () => {
  await openTestShop();
  stores.shopManageStore = new ShopManageStore();
});

function openStore() {
  const store = new SalesStatisticProfitStore();
  store.setDate('2020-01-01', DateUtl.currentDate());
  return store;
}

test('goods are read page by page, also when one failed and the screen counted on', async () => {
  const store = openStore();
  await store.fetchProfitBySku();
  store.pageNo = 2;
  const { fetch } = PROFIT_DIMENSIONS.goodsProfit;
  const failing = vi.spyOn(PROFIT_DIMENSIONS.goodsProfit, 'fetch');
  failing.mockRejectedValueOnce(new Error('没有网络'));
  await expect(store.fetchProfitBySku()).rejects.toThrow('没有网络');
  failing.mockImplementation(fetch);
  store.pageNo = 3;
  await store.fetchProfitBySku();
  expect(store.rows.map(({ vxSeq }) => vxSeq)).toEqual(Array.from({ length: 40 }, (_, i) => i + 1));
  expect(store.total).toBeGreaterThan(40);

  // The screen empties the list for a refresh. When that fails, the next page is the first one again.
  store.data = [];
  store.pageNo = 1;
  failing.mockRejectedValueOnce(new Error('没有网络'));
  await expect(store.fetchProfitBySku()).rejects.toThrow('没有网络');
  store.pageNo = 2;
  await store.fetchProfitBySku();
  expect(store.rows.map(({ vxSeq }) => vxSeq)).toEqual(Array.from({ length: 20 }, (_, i) => i + 1));
  failing.mockRestore();
});

test('the table across the phone has the same goods, with their price', async () => {
  const store = openStore();
  const pages = vi.fn();
  await store.loadLandscapeData(pages, vi.fn());
  await store.loadMoreLandscapeData(pages, vi.fn());
  expect(pages.mock.calls.map(([page]) => page.length)).toEqual([20, 20]);
  const [order, goods] = store.landScapeItems[20].rows;
  expect([order.title, goods.title]).toEqual([21, store.data[20].dresCode]);
  expect(goods.price).toBe(figureText(store.data[20].price));
});

test('a late page of another ranking or of other days is dropped', async () => {
  const store = openStore();
  const late = store.fetchProfitBySku();
  store.sortType = t('shopProfit');
  await store.fetchProfitByShop();
  await late;
  expect(store.data.map(({ shopId }) => shopId).toSorted()).toEqual(['万象城店', '人民路店']);
  const older = store.fetchProfitByShop();
  store.setDate('2019-01-01', '2019-01-02');
  await older;
  expect(store.data).toEqual([]);
});

test.each(Object.keys(PROFIT_DIMENSIONS) as (keyof typeof PROFIT_DIMENSIONS)[])(
  'the rows of %s have a text for each column',
  async (dimension) => {
    const store = openStore();
    store.sortType = t(dimension);
    expect(store.sortType).toBe(t(dimension));
    const load = {
      goodsProfit: store.fetchProfitBySku,
      shopProfit: store.fetchProfitByShop,
      manufacturerProfit: store.fetchProfitBySupp,
      brandProfit: store.fetchProfitByBrand,
      saleTitleProfit: store.fetchBillStatistic,
      staffProfit: store.fetchSellerStatistic,
      cusProfit: store.fetchCustStatistic,
    }[dimension];
    await load();
    const { left, right } = profitColumns(dimension);
    const keys = [...left, ...right].flatMap(({ key }) => key);
    expect(store.data.length).toBeGreaterThan(0);
    const row = store.data[0];
    expect(keys.filter((key) => row[key] === undefined)).toEqual([]);
  },
);

test('the sum says how the profit came about', async () => {
  const store = openStore();
  expect(store.saleSumData).toEqual([]);
  await store.fetchProfitSum();
  const { money, costMoney, profit } = store.sumData as NonNullable<typeof store.sumData>;
  expect(money - costMoney).toBeCloseTo(profit);
  expect(store.saleSumData).toHaveLength(8);
});

test('a cancelled report is told from a failed one', async () => {
  const request = StatisticsApi.fetchProfitSum({}, (cancel) => cancel());
  const error = await request.catch((reason) => reason);
  expect(isCancel(error)).toBe(true);
});
