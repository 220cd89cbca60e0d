import { autorun } from 'mobx';
import { beforeAll, expect, test } from 'vitest';
import { testControl } from '../../../server/core/testControl';
import { localAdapter } from '../../../server/testShop';
import { ask, openTestShop, openTestShopAs } from '../../bill/testShop';
import type { SlideFilterItem } from '../../components/filter/SlideFilterItem';
import { SlideFilterStore } from '../../components/filter/SlideFilterStore';
import { DateUtl } from '../../core/numbers/DateUtl';
import { stores } from '../../core/stores';
import { updateLanguage } from '../../core/texts/i18n';
import { NetClient } from '../../net/NetClient';
import { ShopManageStore } from '../../staff/shops/ShopManageStore';
import { ClassLevel } from '../goods/ClassLevel';
import { GoodsAnalysisStore, Type } from './GoodsAnalysisStore';
import { GoodsInvStatisStore } from './GoodsInvStatisStore';
import { GoodsInvWarnStore } from './GoodsInvWarnStore';
import { GoodsMultiShopAnalysisStore } from './GoodsMultiShopAnalysisStore';
import { signed } from './StockFlowItem';
import { StockFlowStore } from './StockFlowStore';

async function prepare() {
  testControl.start(true);
  NetClient.setRequestConfig({ adapter: localAdapter });
  stores.shopManageStore = new ShopManageStore();
  await stores.shopManageStore.getShopListByDevice();
}

beforeAll(async () => {
  await openTestShop();
  await prepare();
});

interface Panelled {
  readonly slideFilterDataSource: readonly SlideFilterItem[];
  slideFilterChanged(values: Record<string, unknown>): void;
}

function confirmPanel(store: Panelled, choices: Record<string, SlideFilterItem['result']> = {}) {
  const panel = new SlideFilterStore();
  panel.follow(store.slideFilterDataSource);
  panel.open();
  for (const [key, result] of Object.entries(choices)) panel.setResult(key, result);
  store.slideFilterChanged(panel.confirm());
}

test('a panel that is confirmed as it stands changes nothing', () => {
  const stock = new GoodsInvStatisStore();
  const warnings = new GoodsInvWarnStore();
  for (const store of [stock, warnings]) {
    const before = store.formData();
    confirmPanel(store);
    expect(store.formData()).toEqual(before);
    expect(store.slideFilterParams).toEqual({});
  }
  const analysis = new GoodsAnalysisStore();
  confirmPanel(analysis);
  expect(analysis.conditions).toEqual({ flag: 1 });
  expect(warnings.formData().shopId).toBe('11');
  confirmPanel(warnings, { shopId: { key: '-1', name: '全部门店' } });
  expect(warnings.formData()).not.toHaveProperty('shopId');
  confirmPanel(stock, { flag: true, shopId: { key: '12', name: '' } });
  expect(stock.formData()).toMatchObject({ flag: 0, shopId: '12', orderBy: 'stockNum desc' });
});

test('each colour and size has a row of its own, and opens into its shops', async () => {
  const store = new GoodsInvStatisStore();
  await store.reload();
  const { stockNum } = store.sumInfo;
  store.setTab('byDetail');
  expect(store.dataSource).toEqual([]);
  await store.reload();
  await store.loadMore();
  expect(store.dataSource).toHaveLength(40);
  expect(store.sumInfo.stockNum).toBe(stockNum);
  const [row] = store.dataSource;
  const inShops = row.shopInvNums?.map((shop) => shop.stockNum) ?? [];
  expect(inShops[0] + inShops[1]).toBe(row.stockNum);
  store.updateSort('stockNum');
  expect(store.formData().orderBy).toBe('stockNum asc');
});

test('home’s stock change is the sum of the movements that it leads to', async () => {
  const flow = new StockFlowStore();
  await flow.reload();
  const home = ask('vx-rofa-index-diary', { startDate: flow.startDate, endDate: flow.endDate });
  expect(flow.sum.num).toBe(home.invDiary.addNum);
  const day = flow.sumByDay.get(DateUtl.currentDate());
  await flow.loadMore();
  expect(flow.sections).toHaveLength(1);
  expect(flow.sumByDay.get(DateUtl.currentDate())).toEqual(day);
  flow.handleFlowResponse({}, true);
  expect([flow.sum, flow.sumByDay.size]).toEqual([{}, 0]);
});

test('what came and went has the marks of its reader', async () => {
  await updateLanguage('ru');
  expect([12.5, -12.5, 0].map(signed)).toEqual(['+12,5', '-12,5', '0']);
  await updateLanguage('zh-Hans-CN');
});

const sumOf = (rows: readonly { stockNum: number }[]) =>
  rows.reduce((sum, { stockNum }) => sum + stockNum, 0);

test('classes come to the whole stock at their first level, and shops to a class', async () => {
  const store = new GoodsAnalysisStore();
  autorun(() => store.failure);
  await store.reload();
  store.levels.setClassLevel(ClassLevel.One);
  if (!store.levels.includeSubLevel) store.levels.switchIncludeSubLevel();
  const all = sumOf(store.dataSource);
  const [first] = store.dataSource;
  const shops = new GoodsMultiShopAnalysisStore(store.shopParams(first));
  await shops.reload();
  expect(sumOf(shops.dataSource)).toBe(first.stockNum);
  expect(store.chartDataSource.items.length).toBeGreaterThan(1);

  // Colours never stand under the heads of brands.
  store.showType(Type.Color);
  testControl.set('vx-inv-stat-propList', { delayMs: 200, times: 1 });
  const late = store.reload();
  store.showType(Type.Brand);
  await store.reload();
  await late;
  expect(store.dataSource.every((row) => 'brandId' in row)).toBe(true);
  expect(sumOf(store.dataSource)).toBe(all);
});

test('who may not look at other shops asks for the own one, and sees no prices', async () => {
  await openTestShopAs('13800000005');
  await prepare();
  const store = new GoodsInvStatisStore();
  confirmPanel(store);
  expect(store.slideFilterDataSource.map(({ key }) => key)).not.toContain('shopId');
  expect(store.formData().shopId).toBe(11);
  expect(new GoodsAnalysisStore().conditions).toEqual({ flag: 1, shopId: 11 });
});
