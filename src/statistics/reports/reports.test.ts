import { runInAction } from 'mobx';
import { beforeAll, expect, test, vi } from 'vitest';
import { update } from '../../../server/core/records/record';
import type { BillSubType } from '../../bill/BillSubType';
import { HistoryLists } from '../../bill/history/HistoryLists';
import type { HistoryOpening } from '../../bill/history/HistoryOpening';
import { ask, openTestShop, setParameters } from '../../bill/testShop';
import { DateUtl } from '../../core/numbers/DateUtl';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { CustomerApiSvc } from '../../customer/CustomerApiSvc';
import { freeBalance } from '../../customer/heldMoney';
import { CustomerIndexStore } from '../../customer/index/CustomerIndexStore';
import { CustomerRecordStore } from '../../customer/index/CustomerRecordStore';
import { PartyListsStore } from '../../customer/PartyListsStore';
import { GoodsSvc } from '../../db/GoodsSvc';
import { type Account, accountApi } from '../../finance/accountApi';
import { CustomerAnalyseStore } from '../customers/CustomerAnalyseStore';
import { SortType } from '../customers/customerRankings';
import { BusinessDayEndStore } from '../dayEnd/BusinessDayEndStore';
import { MarketSumStore, type SumItem } from '../dayEnd/MarketSumStore';
import { DiaryTabStore } from '../diary/DiaryTabStore';
import { comparisonItems } from '../diary/diaryItems';
import { reports } from '../diary/useReportEntries';
import { changeText } from '../profit/OperatingProfit';
import { ProfitStatStore } from '../profit/ProfitStatStore';
import { QueryBusType } from '../profit/profitGroups';
import type { ReportScopeStore } from '../ReportScopeStore';
import { HIDDEN_COST, reportMoney } from '../reportMoney';
import { type ProfitSum, StatisticsApi } from '../StatisticsApi';
import { SalesStatisticStaffPerformanceStore } from '../staff/SalesStatisticStaffPerformanceStore';
import { DateChooseMode } from '../statisticsConstants';

beforeAll(() => openTestShop());

const today = DateUtl.currentDate();

function sinceLongAgo<Store extends ReportScopeStore>(store: Store) {
  store.setDate('2020-01-01', today);
  store.setDateMode(DateChooseMode.other);
  return store;
}

const sumOf = <Field extends string>(rows: { [Name in Field]?: number }[], field: Field) =>
  rows.reduce((sum, row) => sum + Math.round((row[field] ?? 0) * 100), 0) / 100;

async function readToItsEnd(store: { loadMore(): Promise<unknown>; isNoMoreData: boolean }) {
  while (!store.isNoMoreData) await store.loadMore();
}

test.each(Object.values(SortType))(
  'customers by %s add up to the totals above them',
  async (kind) => {
    const store = sinceLongAgo(new CustomerAnalyseStore());
    store.setHeadSortType(kind);
    expect(store.custAnalyseDataAll[0].value).toBe('--');
    await store.reload();
    const { key } = store.orderBy;
    const values = store.rows.map((row) => row[key] ?? 0);
    expect(values).toEqual(values.toSorted((a, b) => b - a));
    await readToItsEnd(store);
    expect(new Set(store.rows.map(({ compId }) => compId)).size).toBe(store.rows.length);
    expect(sumOf(store.rows, key)).toBe(store.sum?.[key]);
  },
);

test('another ranking has neither the rows nor the search of the last one', async () => {
  const store = sinceLongAgo(new CustomerAnalyseStore());
  store.setSearchToken('张');
  await store.reload();
  const slow = store.reload();
  store.setHeadSortType(SortType.Recharge);
  expect([store.rows, store.searchToken]).toEqual([[], '']);
  await Promise.all([slow, store.reload()]);
  expect(store.rows[0]).toHaveProperty('recharge');
});

test('the bar of sums switches between purchases and recharges, each with two orders', () => {
  const store = new CustomerAnalyseStore();
  const shown = () => [store.sumBarItem.options.length, store.currentOrderBy];
  expect(shown()).toEqual([2, 'totalNum']);
  store.onSortChanged();
  expect(shown()).toEqual([2, 'totalMoney']);
  store.onFetchTypeChange();
  expect(shown()).toEqual([5, 'recharge']);
  expect(store.sumBarItem.sortTitle).toBe(store.orderByOptions[0].title);
  store.onSortChanged();
  store.onSortChanged();
  expect(shown()).toEqual([5, 'recharge']);
});

test('there are columns of times cards, and a ranking by points, only where the shop has them', async () => {
  const store = new CustomerAnalyseStore();
  store.setHeadSortType(SortType.Recharge);
  const keys = () => store.columns.map(({ key }) => key);
  expect(keys()).toContain('cardRechargeMoney');
  expect(store.custAnalyseDataAll).toHaveLength(5);
  await setParameters({ rofa_times_card_enabled: '0' });
  expect(keys()).not.toContain('cardRechargeMoney');
  expect(store.custAnalyseDataAll).toHaveLength(4);
  expect(store.tabItems).toHaveLength(stores.commonStore.useScore ? 3 : 2);
});

test('what profit is asked for: period, shops, search and filter', async () => {
  const sums = vi.spyOn(StatisticsApi, 'fetchProfitSum');
  const operating = vi.spyOn(StatisticsApi, 'fetchOperatingProfit');
  const store = new ProfitStatStore();
  const sent = () => sums.mock.lastCall?.[0];
  const sentForOperating = () => (operating.mock.lastCall as [{ jsonParam: object }])[0].jsonParam;
  await store.reload();
  expect(sent()).toMatchObject({ groupType: 'spu', proDateGte: today, proDateLte: today });
  expect(sent()).not.toHaveProperty('shopIds');

  store.setShops(['11']);
  store.setSearchToken('A1001');
  // What nobody touched in the panel is no condition.
  store.setFilter({ suppId: undefined, season: -1, brandId: 3, classId: '' });
  expect(store.filterParams).toEqual({ brandId: 3 });
  await store.reload();
  const asked = { shopIds: '11', searchToken: 'A1001', brandId: 3 };
  expect(sent()).toMatchObject(asked);

  store.setProfitType(1);
  store.setDateMode(DateChooseMode.week);
  await store.reload();
  expect(sentForOperating()).toEqual({ shopIds: '11', timeKind: 2, now: today });
  store.setDateMode(DateChooseMode.other);
  await store.reload();
  expect(sentForOperating()).toEqual({ shopIds: '11', proDateGte: today, proDateLte: today });
  vi.restoreAllMocks();
});

test.each(Object.values(QueryBusType))(
  'profit by %s adds up to its sums, and none stand under another grouping',
  async (type) => {
    const store = sinceLongAgo(new ProfitStatStore());
    await store.reload();
    expect(store.rows.length).toBeGreaterThan(0);
    store.setQueryBusType(type);
    if (type !== QueryBusType.goods) expect([store.rows, store.sumData]).toEqual([[], undefined]);
    await store.reload();
    await readToItsEnd(store);
    expect(sumOf(store.rows, 'money')).toBe(store.sumData?.money);
    expect(sumOf(store.rows, 'profit')).toBe(store.sumData?.profit);
  },
);

test('profit tells what was taken off whole bills, unless a search picks goods out of them', async () => {
  const answer = vi.spyOn(StatisticsApi, 'fetchProfitSum');
  const valuesFor = async (data: ProfitSum) => {
    answer.mockResolvedValueOnce({ code: 0, data });
    const store = new ProfitStatStore();
    await store.loadSumData();
    return store.sumItems.map(({ value }) => value);
  };
  const sums = { money: 100, costMoney: 40, profit: 60, grossProfitMargin: 0.6 };
  const favors = { scoreDedu: 1, actMoney: 0.1, coupMoney: 0.2, faverMoney: 3, giftPayMoney: 4 };
  const found = [
    await valuesFor(sums),
    await valuesFor({ ...sums, ...favors, showGiftPay: false }),
    await valuesFor({ ...sums, ...favors, showGiftPay: true }),
  ];
  answer.mockRestore();
  const [money, cost, profit, margin] = found[0];
  const taken = ['1', '0.3', '3'].map((text) => reportMoney(text));
  expect(found.slice(1)).toEqual([
    [money, cost, ...taken, profit, margin],
    [money, cost, ...taken, reportMoney(4), profit, margin],
  ]);
});

test('profit says how many pieces were sold before anybody told what they cost', async () => {
  const [{ spuID: tenantSpuId, colorID: colorId, sizeID: sizeId }] =
    await GoodsSvc.fetchGoodsItemsWithParams({ limit: 1 });
  const shown = async () => {
    const [day, profit] = [new MarketSumStore('11'), new ProfitStatStore()];
    await Promise.all([day.load(), profit.loadSumData()]);
    const all = [
      day.sumItems.flatMap(({ data }): { key: string; value: string }[] => data),
      profit.sumItems,
    ];
    return all.map((items) => items.find(({ key }) => key === 'withoutCostNum')?.value);
  };
  expect(await shown()).toEqual([undefined, undefined]);
  const owner = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };
  update('dres_style', tenantSpuId, { purPrice: 0, priceBySku: 0 }, owner);
  const [{ id: accountId }] = stores.accountsStore.filterAccounts;
  const { val: id } = ask('vx-rofa-saveBill', {
    isPend: 0,
    main: { hashKey: 'sold before its purchase', shopId: 11, totalMoney: 60 },
    details: [{ tenantSpuId, colorId, sizeId, num: 2, price: 30, realPrice: 30, money: 60 }],
    payways: [{ typeId: 1, accountId, money: 60, payFlag: 1 }],
    fin: {},
  });
  expect(await shown()).toEqual(['2', '2']);
  ask('vx-rofa-cancellationBill', { id });
});

test('what is left of goods that all came back has no minus before its 0.00', () => {
  expect(reportMoney(-0.003)).toBe(reportMoney(0));
  expect(reportMoney(-20)).toBe(`-${reportMoney(20)}`);
});

test.each([
  [0.0449, '4%'],
  [0.025, '3%'],
  [-0.025, '-2%'],
  [undefined, '0%'],
])('a change of %s reads %s', (fraction, text) => {
  expect(changeText(fraction)).toBe(text);
});

test('who may not know what goods cost can’t sort by it either', () => {
  const store = new ProfitStatStore();
  expect([store.canSortBy('costMoney'), store.canSortBy('profit')]).toEqual([true, true]);
  const right = vi.spyOn(PermissionSvc, 'hasGeneralPermission').mockReturnValue(false);
  expect([store.canSortBy('costMoney'), store.canSortBy('profit')]).toEqual([false, true]);
  right.mockRestore();
});

test('a glyph steps through the orders of the staff, and goals hold in their own periods only', () => {
  const store = new SalesStatisticStaffPerformanceStore();
  const orders = Array.from({ length: 6 }, () => {
    store.stepOrderMode();
    return store.orderBy.key;
  });
  const all = ['buySumAvg', 'totalMoney', 'totalNum', 'avgMoney', 'performance', 'buySumAvg'];
  expect(orders).toEqual(all);
  const period = { startDate: today, endDate: today };
  store.setOrder('monthlyGoalAchieveRate');
  store.setPeriod({ ...period, mode: DateChooseMode.month });
  expect(store.orderBy.key).toBe('monthlyGoalAchieveRate');
  store.setPeriod({ ...period, mode: DateChooseMode.week });
  expect(store.orderBy).toEqual({ key: 'performance', type: 'desc' });
});

test('each sum of the day leads to its report, for the same days and shop', async () => {
  // The diary before it shows that shop; of several it would show only one, so it shows all.
  expect(new MarketSumStore('11,12').selectedShopIds).toBe('-1');
  const store = sinceLongAgo(new MarketSumStore('11'));
  await store.load();
  const items = store.sumItems.flatMap(({ data }) => data);
  const open = (key: string) => items.find((item) => item.key === key)?.actionParam?.payload();
  expect(open('salesMoney')).toMatchObject({
    date: { start: '2020-01-01', end: today },
    shopId: '11',
  });
  const openReport = () => (open('profit') as { store: ProfitStatStore }).store;
  const report = openReport();
  await report.reload();
  expect(items.find(({ key }) => key === 'profit')?.value).toBe(
    report.sumItems.find(({ key }) => key === 'profit')?.value,
  );
  expect(report.selectedShopIds).toBe('11');
  // Made on the tap: two pages don't share a store.
  expect(openReport()).not.toBe(report);
});

test('what is left of all income is told, or only its report where the server doesn’t know it', async () => {
  const store = sinceLongAgo(new MarketSumStore('11'));
  const left = () => store.sumItems.flatMap(({ data }) => data).find(isLeft);
  const isLeft = ({ key }: SumItem) => key === 'operatingProfit';
  await store.load();
  const report = left()?.actionParam?.payload() as { store: ProfitStatStore } | undefined;
  await report?.store.reload();
  expect(left()?.value).toBe(reportMoney(report?.store.operatingProfitData?.profit));

  const known = { data: { profit: { profit: 5 } } } as Awaited<
    ReturnType<typeof StatisticsApi.fetchDayEndSum>
  >;
  vi.spyOn(StatisticsApi, 'fetchDayEndSum').mockResolvedValueOnce(known);
  await store.load();
  expect(left()).toMatchObject({ value: '', disable: false });
  const may = vi
    .spyOn(stores.commonStore, 'hasPermission')
    .mockImplementation((right) => right !== Features.diary.profit);
  expect(left()).toBeUndefined();
  may.mockRestore();
});

test('the money of returned goods leads to just these, those of exchanges among them', async () => {
  const store = sinceLongAgo(new MarketSumStore('11'));
  await store.load();
  const item = store.sumItems.flatMap(({ data }) => data).find(({ key }) => key === 'backMoney');
  const opening = item?.actionParam?.payload() as HistoryOpening & { tabKey: BillSubType };
  const list = new HistoryLists(opening).getStore(opening.tabKey);
  await list.reload();
  const shown = list.sumBarDataSource.find(({ key }) => key === 'money')?.value;
  expect(shown).toBe(`-${item?.value}`);
  expect(shown).not.toBe(reportMoney(0));
  const kind = list.filterDataSource.find(({ key }) => key === 'bizType');
  expect(kind?.result).toMatchObject([{ key: 'isRefund_1' }]);
});

test('the reports behind the diary go on with its days and shops', async () => {
  const diary = new DiaryTabStore();
  const december = { startDate: '2026-12-01', endDate: '2026-12-31', mode: DateChooseMode.month };
  await diary.queryData({ ...december, selectedShopIds: '11' });
  const opened: Record<string, unknown> = {};
  const navigate = (screen: string, params?: unknown) => {
    opened[screen] = params;
  };
  for (const { open } of reports({ navigate } as never, diary.opener)) open();
  const { mode: dateMode, ...days } = december;
  const dateParam = { ...days, dateMode };
  expect(opened).toMatchObject({
    ClerkPerformanceScreen: { store: { ...dateParam, selectedShopIds: '11' } },
    MarketSumScreen: { shopId: '11', dateParam },
    GoodAnalyseScreen: { shopId: '11', dateParam },
  });
});

test('the pieces in stock lead to the goods of the own shop, and to the report for who may not look at these', async () => {
  const [own, other] = [new MarketSumStore('11'), new MarketSumStore('12')];
  await Promise.all([own.load(), other.load(), stores.shopManageStore.loadAllShops()]);
  const page = ({ sumItems }: MarketSumStore) =>
    sumItems.flatMap(({ data }) => data).find(({ key }) => key === 'stockNum')?.actionParam?.target;
  expect([page(own), page(other)]).toEqual(['GoodsIndexScreen', 'GoodAnalyseScreen']);
  const may = vi
    .spyOn(stores.commonStore, 'hasPermission')
    .mockImplementation((right) => right !== Features.goods.query);
  expect(page(own)).toBe('GoodAnalyseScreen');
  may.mockRestore();
});

test('the summary says how much cash there is now, to who may see it and of the own shop', async () => {
  const [own, other] = [new MarketSumStore('11'), new MarketSumStore('12')];
  const now = ({ sumItems }: MarketSumStore) =>
    sumItems.flatMap(({ data }) => data).find(({ key }) => key === 'cashNow');
  await Promise.all([own.load(), other.load()]);
  const { rows } = ask('vx-fin-acct-list-by-tenantReal', { shopId: 11, flag: 1 });
  const [{ balMoney }, ...others] = rows.filter(({ acctType }: Account) => acctType === 12);
  expect([others, balMoney > 0]).toEqual([[], true]);
  expect(now(own)).toMatchObject({
    value: reportMoney(balMoney),
    actionParam: { target: 'MyAccountScreen' },
  });
  expect(now(other)).toBeUndefined();

  const accounts = vi.spyOn(accountApi, 'getAccountsList').mockRejectedValueOnce(new Error());
  await own.load();
  expect([now(own)?.value, own.sumItems.length > 1]).toEqual(['--', true]);
  accounts.mockRestore();
  const may = vi.spyOn(stores.commonStore, 'hasGeneralPermission').mockReturnValue(false);
  expect(now(own)).toBeUndefined();
  may.mockRestore();
});

test('the summary says what is owed now, as the lists say that it leads to', async () => {
  const all = new MarketSumStore();
  const [own, other] = [new MarketSumStore('11'), new MarketSumStore('12')];
  await Promise.all([all, own, other].flatMap((store) => [store.load(), store.loadShopList()]));
  const debts = ({ sumItems }: MarketSumStore) =>
    sumItems.flatMap(({ data }) => data).filter(({ key }) => /^owed|OweNow$/.test(key));
  expect(debts(all).map(({ actionParam }) => actionParam?.payload())).toEqual([
    { kind: 'customer', start: 'oweMost' },
    { kind: 'supplier', start: 'oweMost' },
  ]);
  const customers = new CustomerRecordStore(undefined, 'oweMost');
  await customers.reload();
  const { supplier } = new PartyListsStore();
  await supplier.find(new CustomerIndexStore(undefined, 'oweMost').queryOf('supplier'));
  const lists = [customers, supplier];
  expect(debts(all).map(({ value }) => value)).toEqual(
    lists.map(({ sumInfo }) => reportMoney(sumInfo.arrears)),
  );
  for (const { dataSource, sumInfo } of lists) {
    const balances = dataSource.map(freeBalance);
    expect([sumInfo.arrears > 0, balances[0] < 0]).toEqual([true, true]);
    expect(balances).toEqual(balances.toSorted((a, b) => a - b));
  }
  // They are those of all shops.
  expect([debts(own), debts(other)]).toEqual([[], []]);

  runInAction(() => Object.assign(stores.commonStore, { clientSearchDiffbyShop: true }));
  expect([all, own, other].map((store) => debts(store).length)).toEqual([0, 2, 0]);
  runInAction(() => Object.assign(stores.commonStore, { clientSearchDiffbyShop: false }));
  const may = vi
    .spyOn(stores.commonStore, 'hasPermission')
    .mockImplementation((right) => right !== Features.customer.balanceSum);
  expect(debts(all).map(({ key }) => key)).toEqual(['owedToSuppliersNow']);
  may.mockRestore();
  const list = vi.spyOn(CustomerApiSvc, 'fetchSupplierList').mockRejectedValueOnce(new Error());
  await all.load();
  expect(debts(all)[1].value).toBe('--');
  list.mockRestore();
});

test('what goods cost isn’t shown to who may not know it, though the server tells it', async () => {
  const day = sinceLongAgo(new MarketSumStore());
  const profit = sinceLongAgo(new ProfitStatStore());
  await Promise.all([day.load(), profit.loadOperatingSumData()]);
  const diary = { goodsDiary: { purNum: 2, purMoney: 90, stockNum: 5, stockMoney: 200 } };
  const shown = () => {
    profit.setOperatingProfitType(1);
    const sums = day.sumItems.flatMap(({ data }) => data).map(({ key }) => key);
    return [
      sums.includes('costMoney'),
      sums.includes('purMoney'),
      profit.operatingProfitItems[0].value !== HIDDEN_COST,
      comparisonItems('goods', diary).length === 4,
    ];
  };
  expect(shown()).toEqual([true, true, true, true]);
  const may = vi.spyOn(stores.commonStore, 'hasGeneralPermission').mockReturnValue(false);
  expect(shown()).toEqual([false, false, false, false]);
  may.mockRestore();
});

test('sums of several shops don’t lead to a page that shows one', async () => {
  const store = sinceLongAgo(new MarketSumStore());
  const leadsOn = async (shops: string[]) => {
    store.setShops(shops);
    await store.load();
    const items = store.sumItems.flatMap(({ data }) => data);
    return ['inMoney', 'salesMoney'].map(
      (wanted) => items.find(({ key }) => key === wanted)?.disable === false,
    );
  };
  expect(await leadsOn(['-1'])).toEqual([false, true]);
  expect(await leadsOn(['11'])).toEqual([true, true]);
  const may = vi
    .spyOn(stores.commonStore, 'hasPermission')
    .mockImplementation((right) => right !== Features.other.checkMultiShopBill);
  expect(await leadsOn(['-1'])).toEqual([false, false]);
  expect(await leadsOn(['11'])).toEqual([true, true]);
  may.mockRestore();
});

test('days that are done are greyed, and a month that is loaded again replaces its days', async () => {
  const store = new BusinessDayEndStore();
  expect(Object.keys(store.markedDatesData)).toEqual([today]);
  const answer = vi.spyOn(StatisticsApi, 'fetchDayEndList');
  const rows = (...days: string[]) =>
    answer.mockResolvedValueOnce({
      data: { rows: days.map((day) => ({ proDate: `${day} 00:00:00`, shopId: 11 })) },
    });
  rows('2024-02-01', '2024-02-01', '2024-02-29');
  await store.loadMonth('2024-02');
  const marks = store.markedDatesData;
  expect(marks['2024-02-29']).toEqual({ disabled: true, disableTouchEvent: false });
  expect(marks['2024-02-02']).toMatchObject({ marked: true });
  expect(marks).not.toHaveProperty('2024-02-30');
  expect(store.days.map(({ day, rows: shops }) => [day, shops.length])).toEqual([
    ['2024-02-29', 1],
    ['2024-02-01', 2],
  ]);
  rows('2024-02-01');
  await store.loadMonth('2024-02');
  store.setTodayDateData({ dateString: '2024-02-01' });
  expect(store.days).toHaveLength(1);
  expect(store.markedDatesData['2024-02-01']).toMatchObject({ selected: true });
  answer.mockRestore();
});
