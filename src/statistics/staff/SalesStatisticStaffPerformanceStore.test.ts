/*
 * Checks the ranking stores against a test shop that is opened once, so the parameters and the
 * common store are shared and what one test sets lasts into the next unless it is set back. A test
 * makes its own store, gives it a period, awaits load and then compares rows, sums, tiles and
 * columns with each other. Few amounts are written down; mostly the ranking has to agree with
 * itself or with the list of sales.
 */
import { runInAction } from 'mobx';
import { beforeAll, expect, test, vi } from 'vitest';
import { BillSubType } from '../../bill/BillSubType';
import { HistoryLists } from '../../bill/history/HistoryLists';
import { openTestShop, setParameters } from '../../bill/testShop';
import { valuesOf } from '../../components/filter/filterValues';
import { AppAlert } from '../../components/popup/AppAlert';
import { DateUtl } from '../../core/numbers/DateUtl';
import { plus } from '../../core/numbers/DecimalMath';
import { stores } from '../../core/stores';
import { moneyText } from '../../core/texts/moneyText';
import { DbSyncCore } from '../../db/DbSyncCore';
import { StaffQuery } from '../../db/StaffQuery';
import type { Staff } from '../../db/tables/Staff';
import type { RankedPerson } from '../reportRows';
import { StatisticsApi } from '../StatisticsApi';
import { DateChooseMode } from '../statisticsConstants';
import { SalesStatisticBaseStore } from './SalesStatisticBaseStore';
import { SalesStatisticStaffPerformanceStore } from './SalesStatisticStaffPerformanceStore';

beforeAll(() => openTestShop());

/**
 * Somebody with this id has to be in the ranking of the last test: the found row is cast, and
 * salesOf would throw on undefined.
 */
const OF_OTHER_SHOP = 104;
const EVERYBODY = 100;

/**
 * Sets a period from 2020 until today and hands back the same store. The type parameter keeps the
 * subclass, so that tiles and setTab can still be reached.
 */
function openStore<Store extends SalesStatisticBaseStore>(store: Store) {
  store.setDate('2020-01-01', DateUtl.currentDate());
  return store;
}

test('staff are ranked by performance, and the tiles add up what they did', async () => {
  const store = openStore(new SalesStatisticStaffPerformanceStore());
  // No sum has come yet, so each tile shows dashes instead of a zero that could be taken for a
  // result.
  expect(store.tiles.map(({ value }) => value)).toEqual(['--', '--', '--']);
  const onSuccess = vi.fn();
  await store.load(onSuccess);
  const performances = store.rows.map(({ performance = 0 }) => performance);
  expect(performances.length).toBeGreaterThan(3);
  // toSorted makes a copy; sort would change the array in place and compare it with itself.
  expect(performances).toEqual(performances.toSorted((a, b) => b - a));
  // Adding floats leaves tiny remainders, as in 0.1 + 0.2, so the sums need only be close.
  expect(performances.reduce((sum, one) => sum + one, 0)).toBeCloseTo(store.sum?.performance ?? 0);
  // load hands over the converted items, not the raw rows that loadMore gives.
  expect(onSuccess).toHaveBeenCalledWith(store.rightListItems);
  const keys = store.tiles.map(({ key }) => key);
  // Keys are made of the tab and the place, such as sale0 and sale1, so that tiles with the same
  // figure could not collide.
  expect(new Set(keys).size).toBe(keys.length);
  // Money has its decimals, pieces only where they aren't whole.
  expect(store.tiles[1].value).toMatch(/\.\d\d$/);
  expect(store.tiles[2].value).toMatch(/^[\d,]+$/);

  const [{ id }] = store.rows;
  store.setOwnerIds([id]);
  // The others' figures don't stand under one name while his own are on their way.
  expect(store.rows).toEqual([]);
  await store.load();
  expect(store.rows.map((row) => row.id)).toEqual([id]);
  // With one person chosen the sum is his own figure, whether the reply came narrowed already or
  // onlyThese had to add it up again.
  expect(store.sum?.performance).toBe(performances[0]);
});

test('in a month and a year stands what each was to sell, and how far he got', async () => {
  const store = new SalesStatisticStaffPerformanceStore();
  const day = DateUtl.currentDate();
  const year = { startDate: `${day.slice(0, 4)}-01-01`, endDate: day };
  store.setPeriod({ ...year, mode: DateChooseMode.year });
  // A column that was not sorted by before starts descending, so the first row has the highest
  // rate.
  store.setOrder('yearlyGoalAchieveRate');
  await store.load();
  const [best] = store.rows;
  expect([102, 103]).toContain(best.id);
  const { performance = 0, yearlyGoal = 0 } = best;
  // The rate is in percent: 500 of a goal of 1000 gives 50. With no decimals asked for, it may
  // differ by less than 0.5.
  expect(best.yearlyGoalAchieveRate).toBeCloseTo((performance / yearlyGoal) * 100, 0);
  // A function, since the columns depend on the period and are read again after it changes.
  const titles = () => store.columns.map(({ field }) => field);
  // The goal columns are put in behind the first one, ahead of the sales sum.
  expect(titles().slice(0, 3)).toEqual(['performance', 'yearlyGoal', 'yearlyGoalAchieveRate']);
  expect(store.rightListItems[0].rows[2].title).toBe(`${best.yearlyGoalAchieveRate}%`);
  // A day has no goal columns. As the order was by the yearly rate, setPeriod also puts it back to
  // performance, descending.
  store.setPeriod({ startDate: day, endDate: day, mode: DateChooseMode.day });
  expect(titles()).not.toContain('yearlyGoal');
});

test('the other tab has its own figures and order', async () => {
  const store = openStore(new SalesStatisticStaffPerformanceStore());
  await store.load();
  store.setTab('recharge');
  expect(store.rightListItems).toEqual([]);
  await store.load();
  expect(store.rows[0].rechargeMoney).toBeGreaterThan(0);
  // setTab has already chosen this column, descending, so naming it again turns the order to
  // ascending.
  store.setOrder('rechargeMoney');
  expect(store.orderBy).toEqual({ key: 'rechargeMoney', type: 'asc' });
  await store.load();
  const money = store.rows.map(({ rechargeMoney = 0 }) => rechargeMoney);
  expect(money).toEqual(money.toSorted((a, b) => a - b));
});

test('money taken for times cards and memberships has a figure and a column where there was some', async () => {
  const store = openStore(new SalesStatisticStaffPerformanceStore());
  store.setTab('recharge');
  await store.load();
  const ofCards = store.rows.map(({ cardRechargeMoney = 0 }) => cardRechargeMoney);
  expect(store.sum?.cardRechargeMoney).toBeGreaterThan(0);
  // Added with plus, as onlyThese does it, so that the result can be compared exactly.
  expect(plus(0, ...ofCards)).toBe(store.sum?.cardRechargeMoney);
  const shown = () => [store.tiles.length, store.columns.length];
  // The tab defines six of each. Cash back is left out because its sum is empty here; the money
  // for cards stays.
  expect(shown()).toEqual([5, 5]);
  await setParameters({ rofa_times_card_enabled: '0' });
  // Switching the parameter off hides nothing, since isOffered is content with a sum above zero:
  // money that was taken still has to be seen.
  expect(shown()).toEqual([5, 5]);
  await setParameters({ rofa_times_card_enabled: '1' });
});

test('the customers’ ranking goes on after a page that failed, with keys running on', async () => {
  const store = openStore(new SalesStatisticBaseStore());
  await store.load();
  expect(store.totalMoney).toBeGreaterThan(0);
  const failed = vi.fn();
  const fetch = vi.spyOn(StatisticsApi, 'fetchCustomersBySales');
  const told = vi.spyOn(AppAlert, 'alert').mockImplementation(() => undefined as never);
  // Only the next call is rejected; the loadMore after it reaches the real method again.
  fetch.mockRejectedValueOnce(new Error('没有网络'));
  await store.loadMore(undefined, failed);
  expect(failed).toHaveBeenCalled();
  // read catches the error itself, shows it and calls onFailure, so loadMore resolves and the
  // await above doesn't throw.
  expect(told).toHaveBeenCalledOnce();
  await store.loadMore();
  // Two pages that came make forty rows, so the failed one cost no rows. Keys are places in the
  // whole list and don't start again at 0 with the second page.
  expect(store.leftListItems.map(({ key }) => key)).toEqual(
    Array.from({ length: 40 }, (_, index) => String(index)),
  );
  fetch.mockRestore();
});

test('titles say how bills of several people count, and whether averages have gifts', async () => {
  const store = new SalesStatisticStaffPerformanceStore();
  expect(store.tabItems[0].item.title).toBe('业绩排行(均分)');
  expect(store.tipText).toContain('含赠品');
  // The first parameter changes the title of the tab, the second the tip; each is read anew by its
  // getter.
  await setParameters({ seller_achieve_stat_full_bill: '1', buy_sum_avg_inc_gift: '0' });
  expect(store.tabItems[0].item.title).toBe('业绩排行(相同)');
  expect(store.tipText).toContain('不含赠品');
  // Empties the parameters in the shared store, so that the two set above don't reach the tests
  // below.
  runInAction(() => {
    stores.commonStore.businessParams = {};
  });
});

test('the filter offers the staff of the chosen shops', async () => {
  // staffList looks at nothing but shopId, so these two fields are enough for the cast.
  const staff = [11, 12].map((shopId) => ({ id: shopId, shopId }) as Staff);
  const read = vi.spyOn(StaffQuery, 'getFormerToo').mockResolvedValue(staff);
  const store = new SalesStatisticStaffPerformanceStore();
  await store.loadStaff();
  expect(store.staffList).toEqual(staff);
  store.setShops(['12']);
  // Shops are chosen as strings while staff have numbers; staffList turns 12 into '12' before it
  // compares.
  expect(store.staffList).toEqual([staff[1]]);
  read.mockRestore();
});

test('behind a row stand the sales of that person, and the list can be narrowed to anybody who is ranked', async () => {
  // Each person of a shared bill now counts with all of it. Were it split, his total could be less
  // than the sum of the bills in the list.
  await setParameters({ seller_achieve_stat_full_bill: '1' });
  const store = openStore(new SalesStatisticStaffPerformanceStore());
  await store.load();
  const row = store.rows.find(({ id }) => id === OF_OTHER_SHOP) as RankedPerson;
  const sales = new HistoryLists(store.salesOf(row) ?? {}).getStore(BillSubType.SALE);
  await sales.reload();
  const sum = sales.sumBarDataSource.find(({ key }) => key === 'totalMoney')?.value;
  // The sum bar holds finished text, so the number from the ranking is formatted before the two
  // are compared.
  expect(sum).toBe(moneyText(row.totalMoney ?? 0));
  await DbSyncCore.syncDataWithType('hr_staff');
  const offered = (await valuesOf('ownerId')?.('', EVERYBODY, 0))?.map(({ key }) => key);
  // The filter may offer more people than are ranked, but nobody who is ranked may be absent.
  expect(offered).toEqual(expect.arrayContaining(store.rows.map(({ id }) => id)));
  store.setTab('recharge');
  // The row is the same as before; the tab alone decides that there are no sales to open.
  expect(store.salesOf(row)).toBeUndefined();
});
