import { runInAction } from 'mobx';
import { beforeAll, expect, test, vi } from 'vitest';
import type { Rec } from '../../../server/core/records/record';
import { ask, openTestShop } from '../../bill/testShop';
import type { SlideFilterItem } from '../../components/filter/SlideFilterItem';
import { SlideFilterStore } from '../../components/filter/SlideFilterStore';
import { AppStorage } from '../../core/AppStorage';
import { DateUtl } from '../../core/numbers/DateUtl';
import { LocalEventKeys, LocalSettings } from '../../core/parameters/LocalSettings';
import { stores } from '../../core/stores';
import { ShopManageStore } from '../../staff/shops/ShopManageStore';
import { StatisticsApi } from '../StatisticsApi';
import { loadShopItems } from '../shopFilter';
import { GoodStatisticsSaleOrderMode } from '../statisticsConstants';
import { ClassLevel } from './ClassLevel';
import { classRows } from './classRows';
import { GoodAnalyseStatisticsStore, GoodStatisticsType } from './GoodAnalyseStatisticsStore';
import { GoodAnalyseStore } from './GoodAnalyseStore';
import { GoodPropsClassPercentStore, GoodPropsPercentStore } from './GoodPropsPercentStore';
import { GoodSaleAnalyseStore } from './GoodSaleAnalyseStore';
import { GoodUnsalableAnalyseStore } from './GoodUnsalableAnalyseStore';
import { pieSlices } from './pieSlices';
import { sharePages } from './sharePages';

/** A piece of each of some goods, one after the other dearer. */
function sellSome() {
  const skus: Rec<'dres_style_detail'>[] = ask('vx-syncdata', { table: 'dres_style_detail' }).rows;
  const oneOfEach = new Map(skus.map((sku) => [sku.tenantSpuId, sku]));
  const accounts: Rec<'account'>[] = ask('vx-fin-acct-list-by-tenantReal', { shopId: 11 }).rows;
  for (const [place, sku] of [...oneOfEach.values()].slice(0, 12).entries()) {
    const money = 100 + place;
    const { tenantSpuId, colorId, sizeId } = sku;
    const line = { tenantSpuId, colorId, sizeId, num: 1, price: money, realPrice: money, money };
    const paid = { typeId: 1, accountId: accounts[0].id, money, payFlag: 1, tallyType: 1 };
    const main = {
      hashKey: `sold ${place}`,
      totalNum: 1,
      totalMoney: money,
      proDate: DateUtl.currentDate(),
    };
    ask('vx-rofa-saveBill', {
      isPend: 0,
      main,
      details: [line],
      payways: [paid],
      fin: { balance: 0 },
    });
  }
}

beforeAll(async () => {
  await openTestShop();
  stores.shopManageStore = new ShopManageStore();
  sellSome();
});

const sold = (...money: number[]) =>
  money.map((actualSalesMoney, place) => ({
    actualSalesMoney,
    vxCaption: place ? { brandId: `b${place}` } : undefined,
  }));

test.each([
  ['a share without a name says so', sold(5, 4), ['（无）', 5, 'b1', 4]],
  [
    'what came to nothing takes up its place',
    sold(0, 4, 3, 2, 1, 7, 8),
    ['b1', 4, 'b2', 3, 'b3', 2, 'b4', 1, '其他', 15],
  ],
  [
    'five stand for themselves',
    sold(5, 4, 3, 2, 1),
    ['（无）', 5, 'b1', 4, 'b2', 3, 'b3', 2, 'b4', 1],
  ],
  ['nothing sold is no pie', sold(0, -3), []],
])('%s', (_reason, rows, slices) => {
  const shown = pieSlices(rows, 'brandId', 'actualSalesMoney');
  expect(shown.flatMap(({ label, value }) => [label, value])).toEqual(slices);
});

test('classes add up at each level, with what lies below them and without', () => {
  interface Row {
    classId: number;
    level: number;
    subRows: Row[];
    actualSalesMoney: number;
  }
  const row = (classId: number, level: number, money: number, subRows: Row[] = []): Row => ({
    classId,
    level,
    subRows,
    actualSalesMoney: money,
  });
  const tree = [row(1, 1, 10, [row(2, 2, 0.1, [row(3, 3, 0.2)])]), row(4, 1, 20)];
  const order = { field: 'actualSalesMoney', isDesc: true } as const;
  const shown = (classLevel: ClassLevel, includeSubLevel: boolean) =>
    classRows(tree, { classLevel, includeSubLevel }, order, ['actualSalesMoney']).map((found) => [
      found.classId,
      found.actualSalesMoney,
    ]);
  expect(shown(ClassLevel.One, true)).toEqual([
    [4, 20],
    [1, 10.3],
  ]);
  expect(shown(ClassLevel.One, false)).toEqual([
    [4, 20],
    [1, 10],
  ]);
  expect(shown(ClassLevel.Two, true)).toEqual([[2, 0.3]]);
  expect(shown(ClassLevel.All, false).map(([id]) => id)).toEqual([4, 1, 3, 2]);
});

interface Panelled {
  readonly slideFilterDataSource: readonly SlideFilterItem[];
  slideFilterChanged(values: Record<string, unknown>): void;
  readonly panel?: SlideFilterStore;
}

/** Opens the panel of a page that was just built, changes some of it, and confirms. */
function confirmPanel(store: Panelled, choices: Record<string, SlideFilterItem['result']> = {}) {
  const panel = store.panel ?? new SlideFilterStore();
  panel.follow(store.slideFilterDataSource);
  panel.open();
  const shown = Object.fromEntries(panel.items.map(({ key, result }) => [key, result]));
  for (const [key, result] of Object.entries(choices)) panel.setResult(key, result);
  store.slideFilterChanged(panel.confirm());
  return shown;
}

const thisYear = { startDate: '2020-01-01', endDate: DateUtl.currentDate(), dateMode: 4 };

test('the goods behind a share come to that share, for each property, and for what has none', async () => {
  for (const page of sharePages()) {
    page.setDate(thisYear.startDate, thisYear.endDate);
    await page.reload();
    const rows = page.listItems;
    expect(rows.length).toBeGreaterThan(0);
    expect(page.isNoMoreData).toBe(true);
    for (const row of [...rows.slice(0, 2), ...rows.filter((each) => !each[page.property])]) {
      const goods = new GoodSaleAnalyseStore(page.saleDetailParams(row));
      await goods.reload();
      expect(goods.sumInfo.actualSalesMoney).toBeCloseTo(row.actualSalesMoney, 2);
      // The panel begins with all that is in force: confirmed as it stands, it changes nothing.
      await goods.loadShops();
      confirmPanel(goods);
      await goods.reload();
      expect(goods.sumInfo.actualSalesMoney).toBeCloseTo(row.actualSalesMoney, 2);
    }
  }
});

test('what narrows a share narrows the goods behind it, each value by its own name', async () => {
  const page = new GoodPropsPercentStore('colorId');
  page.setDate(thisYear.startDate, thisYear.endDate);
  await page.reload();
  const [{ colorId }] = page.rows;
  const all = page.rows[0].actualSalesMoney;
  const styles: Rec<'dres_style'>[] = ask('vx-syncdata', { table: 'dres_style' }).rows;
  const { classId } =
    styles.find(({ colorIds }) => String(colorIds).includes(String(colorId))) ?? {};
  const days = { start: '2020-01-01', end: DateUtl.currentDate() };
  confirmPanel(page, { marketDate: days, classId: { key: classId, name: 'Coats' } });
  await page.reload();
  const row = page.rows.find((each) => each.colorId === colorId) ?? {
    ...page.rows[0],
    actualSalesMoney: 0,
  };
  const goods = new GoodSaleAnalyseStore(page.saleDetailParams(row));
  await goods.reload();
  expect(goods.sumInfo.actualSalesMoney).toBeCloseTo(row.actualSalesMoney, 2);
  expect(goods.sumInfo.actualSalesMoney).toBeLessThan(all);
  expect(confirmPanel(goods)).toMatchObject({
    marketDate: days,
    classId: { key: classId, name: 'Coats' },
    colorIds: { key: String(colorId) },
  });
  expect(goods.formData().jsonParam.marketDateGte).toBe('2020-01-01 00:00:00');
});

test.each([
  ['a share', () => new GoodPropsPercentStore('brandId')],
  ['a table', () => new GoodAnalyseStatisticsStore(GoodStatisticsType.unsales)],
])('the panel of %s shows what is in force when its tab is opened again', (_page, create) => {
  const store = create();
  const season = { key: 3, name: 'Summer' };
  confirmPanel(store, { season });
  expect(confirmPanel(store).season).toEqual(season);
  expect(store.slideFilterParams).toEqual({ season: 3 });
});

test('goods that lie about in two shops stay those of these two, whatever else is chosen', async () => {
  const both = (await loadShopItems()).slice(0, 2).map(({ key }) => key);
  const list = new GoodUnsalableAnalyseStore({ shopId: both.join() });
  await list.loadShops();
  confirmPanel(list, { season: { key: 3, name: 'Summer' } });
  expect(list.formData().jsonParam).toMatchObject({ shopIds: both.join(), season: 3 });
});

test('goods are found by the barcode of a colour and size', async () => {
  const skus: Rec<'dres_style_detail'>[] = ask('vx-syncdata', { table: 'dres_style_detail' }).rows;
  const [{ barcode, tenantSpuId }] = skus.filter((sku) => sku.barcode);
  const goods = new GoodSaleAnalyseStore({ dateParam: thisYear });
  goods.setSearchToken(barcode);
  await goods.reload();
  expect(goods.dataSource.map((row) => row.tenantSpuId)).toEqual([tenantSpuId]);
});

test.each([
  ['the first', { start: DateUtl.daysAgo(-1) }],
  ['the last', { end: '2000-01-01' }],
])('whoever chooses %s day alone sees no sales beyond it', async (_which, shape) => {
  const goods = new GoodSaleAnalyseStore();
  confirmPanel(goods, { shape });
  await goods.reload();
  expect(goods.total).toBe(0);
});

test('a late answer for other days never stands under these', async () => {
  const store = new GoodPropsPercentStore('colorId');
  let answer = (_value: unknown) => {};
  const late = new Promise((resolve) => {
    answer = resolve;
  });
  const fetch = vi.spyOn(StatisticsApi, 'fetchSalesShares').mockReturnValueOnce(late as never);
  const first = store.reload();
  store.setDate(thisYear.startDate, thisYear.endDate);
  await store.reload();
  const { rows } = store;
  answer({ data: { rows: [{ colorId: 1, actualSalesMoney: 1 }], total: 1 } });
  await first;
  expect(store.rows).toEqual(rows);
  fetch.mockRestore();
});

test('the first page says as much as the pages behind it', async () => {
  const home = new GoodAnalyseStore();
  home.setDate(thisYear.startDate, thisYear.endDate);
  await home.reload();
  expect(home.chartItems.map(({ title }) => title)).toEqual(sharePages().map(({ title }) => title));
  const list = new GoodUnsalableAnalyseStore({ shopId: home.selectedShopIds });
  await list.reload();
  expect(home.unsalableSum?.count).toBe(list.total);
  await list.onUnsalableWarningDaysChange(9999);
  expect([list.total, list.unsalableWarningDays]).toEqual([0, 9999]);
});

test('a list of unsalable goods names the days by which it was made, also where another device has changed them', async () => {
  const list = new GoodUnsalableAnalyseStore();
  await list.onUnsalableWarningDaysChange(45);
  runInAction(() => {
    stores.commonStore.businessParams.unsalable_warning_days = '30';
  });
  await list.reload();
  expect(list.unsalableWarningDays).toBe(45);
});

test('goods are ordered by what the opener was ordered by', () => {
  const { byNum, avgMoney } = GoodStatisticsSaleOrderMode;
  const order = (orderMode?: GoodStatisticsSaleOrderMode, orderByDesc?: boolean) =>
    new GoodSaleAnalyseStore({ orderMode, orderByDesc }).formData().orderBy;
  expect([order(byNum), order(avgMoney), order(byNum, false)]).toEqual([
    'actualSalesNum desc',
    'actualSalesMoney desc',
    'actualSalesNum asc',
  ]);
});

test('what is hidden in a page’s panel stays hidden, also when nothing is left', async () => {
  const shown = async (property: 'colorId' | 'sizeId') => {
    const store = new GoodPropsPercentStore(property);
    await store.shownFilters.load();
    return store.slideFilterDataSource.map(({ key }) => key);
  };
  const all = await shown('colorId');
  const { storageKey: key } = new GoodPropsPercentStore('colorId').shownFilters;
  for (const data of [['season'], []]) {
    await AppStorage.save({ key, data });
    expect(await shown('colorId')).toEqual(data);
  }
  expect(await shown('sizeId')).toEqual(all);

  // Who takes several classes from now on has chosen to see that filter, too.
  await AppStorage.save({ key, data: ['classId'] });
  const { categoryMultipleChoice } = LocalEventKeys;
  await LocalSettings.setLocalSettingByKey(categoryMultipleChoice, '1');
  expect(await shown('colorId')).toEqual(['classIds']);
  await LocalSettings.setLocalSettingByKey(categoryMultipleChoice, '0');
});

test('of the classes below one that was tapped, only those open that were chosen', () => {
  const store = new GoodPropsClassPercentStore();
  store.levels.includeSubLevel = true;
  const sold = (classId: number) => ({ classId, actualSalesMoney: 1, actualSalesNum: 1 });
  const row = { ...sold(1), subRows: [sold(2), sold(3)] };
  expect(store.saleDetailParams(row)).toMatchObject({ classIds: '1,2,3' });
  store.slideFilterChanged({ classIds: '2,7' });
  expect(store.saleDetailParams(row)).toMatchObject({ classIds: '2' });
});
