/*
 * Tests the diary's store against a test shop, and the wording of its figures with made-up
 * numbers. Spies on DiarySvc delay or fail single answers, which shows how choices overlap, fail
 * and are made up for. Sales made here stay in the shop, so tests compare with a figure read
 * before, not with a fixed sum. The test of rights signs in as other users and doesn't go back, so
 * whatever needs the first user's rights must stand before it.
 */
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { ask, openTestShop, openTestShopAs } from '../../bill/testShop';
import { loadAgain } from '../../core/loading/loadAgain';
import { DateUtl } from '../../core/numbers/DateUtl';
import { stores } from '../../core/stores';
import { ShopManageStore } from '../../staff/shops/ShopManageStore';
import { CompareChooseMode, DateChooseMode } from '../statisticsConstants';
import { DiarySvc } from './DiarySvc';
import { DiaryTabStore } from './DiaryTabStore';
import { comparisonItems, deallinkRatio } from './diaryItems';

/**
 * Kept before any spy is set, so that delayed answers and expected figures still come from the
 * real function.
 */
const { trend } = DiarySvc;
const today = DateUtl.currentDate();
/**
 * The month up to today: the first seven characters of the day plus "-01", so 2020-01-02 would
 * give 2020-01-01.
 */
const month = { startDate: `${today.slice(0, 7)}-01`, endDate: today, mode: DateChooseMode.month };

beforeAll(async () => {
  await openTestShop();
  stores.shopManageStore = new ShopManageStore();
});
// Without this, the changed currentDate of the night test would reach the tests after it.
afterEach(() => vi.restoreAllMocks());

/**
 * The first row of the first figure is the sum over the shops shown. Figures come as text, hence
 * Number.
 */
const salesOf = (store: DiaryTabStore) =>
  Number(store.showDataSource.saleDataSource[0].data[0].current);

/** Makes the next answer wait until it is let go. */
function delayNext() {
  // A placeholder until the promise is made. Its executor runs at once, so the function returned
  // below is already the real resolve.
  let letGo = () => {};
  const wait = new Promise<void>((resolve) => {
    letGo = resolve;
  });
  vi.spyOn(DiarySvc, 'trend').mockImplementationOnce(async (...asked) => {
    // The server is asked right away and only the answer is held back, so it carries the figures
    // of the moment of asking.
    const answer = await trend(...asked);
    await wait;
    return answer;
  });
  return letGo;
}

function sell() {
  const [sku] = ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 1 }).rows;
  const { tenantSpuId, colorId, sizeId } = sku;
  // One piece at 10, paid in full: price, total and payment must agree. The amount is returned so
  // that a test can add it to what it expects.
  const money = 10;
  const hashKey = `diary ${Math.random()}`;
  ask('vx-rofa-saveBill', {
    isPend: 0,
    fin: {},
    main: { hashKey, totalMoney: money, proDate: today },
    details: [{ tenantSpuId, colorId, sizeId, num: 1, price: money, realPrice: money, money }],
    payways: [
      { typeId: 1, accountId: stores.accountsStore.availableAccounts[0].id, money, payFlag: 1 },
    ],
  });
  return money;
}

test('the diary starts with today in all shops, each with its part', async () => {
  const store = new DiaryTabStore();
  expect(store.showDataSource.profitsDataSource).toEqual([]);
  await Promise.all([store.queryData(), store.loadShops()]);
  expect(store.shopItems.map(({ name }) => name)).toEqual(['人民路店', '万象城店']);
  const [{ data }] = store.showDataSource.saleDataSource;
  expect(data.map(({ shopName }) => shopName)).toEqual(['销售额', '人民路店', '万象城店']);
  const [all, ...shops] = data.map(({ current }) => Number(current));
  // The first row is the total, the others its parts. Compared loosely, as adding decimals may
  // leave tiny remainders.
  expect(shops.reduce((sum, money) => sum + money, 0)).toBeCloseTo(all);
  expect(store.showDataSource.profitsDataSource).toHaveLength(2);
});

test('of several choices the last one counts, and each builds on the one before', async () => {
  const store = new DiaryTabStore();
  await store.queryData();
  const shown = store.modeData;
  const letGo = delayNext();
  const first = store.queryData(month);
  // Checked while the month is still under way: day and figures must not have moved yet.
  expect([store.dateShow, store.modeData]).toEqual([today, shown]);
  // Changes only the shop, yet must build on the month that was chosen but not shown. It is
  // answered first; then the older answer is let go and must not replace it.
  const second = store.setShops('12');
  await second;
  letGo();
  await first;
  expect(store).toMatchObject({ ...month, selectedShopIds: '12' });
  const expected = await trend(month.startDate, month.mode, CompareChooseMode.chain, '12');
  expect(store.modeData).toEqual(expected);
});

test('a failed choice leaves period and figures as they were', async () => {
  const store = new DiaryTabStore();
  await store.queryData();
  const shown = store.modeData;
  vi.spyOn(DiarySvc, 'days').mockRejectedValueOnce(new Error('没有网络'));
  const other = { startDate: '2020-01-01', endDate: '2020-01-02', mode: DateChooseMode.other };
  await expect(store.queryData(other)).rejects.toThrow('没有网络');
  // This also proves that the mode stayed: with the mode of other days, getData would read
  // customData, which is still undefined.
  expect([store.dateShow, store.getData]).toEqual([today, shown]);
  await store.queryData(other);
  expect(store.dateShow).toBe('2020-01-01到2020-01-02');
  expect(store.showDataSource.saleDataSource[0].data[0]).toEqual({
    shopName: '销售额',
    value: '0',
  });
});

test('the last sale of a busy moment comes in too', async () => {
  const store = new DiaryTabStore();
  await store.queryData();
  const before = salesOf(store);
  const asked = vi.spyOn(DiarySvc, 'trend');
  let sold = 0;
  // Nothing is awaited in this loop, so no timer or answer comes in between. At most the first
  // call asks at once; the others share one made-up query, hence fewer than three.
  for (let count = 0; count < 5; count += 1) {
    sold += sell();
    store.queryQuietly(true);
  }
  await vi.waitFor(() => expect(salesOf(store)).toBeCloseTo(before + sold), { timeout: 20_000 });
  expect(asked.mock.calls.length).toBeLessThan(3);
  // Stops a made-up query that might still be waiting, so it can't run into the next test.
  store.dispose();
});

test('a sale that was reported while the network was away is there when it is back', async () => {
  const store = new DiaryTabStore();
  await store.queryData();
  const before = salesOf(store);
  const sold = sell();
  const asked = vi.spyOn(DiarySvc, 'trend').mockRejectedValueOnce(new Error('没有网络'));
  store.queryQuietly(true);
  // The quiet query may come within 500 ms of the first one and then waits for its timer, so the
  // call has to be awaited.
  await vi.waitFor(() => expect(asked).toHaveBeenCalled(), { timeout: 20_000 });
  // On a slow machine that is at once, before the failure has been heard.
  await vi.waitFor(async () => {
    // Called anew in each round, because the store hands its query to againLater only once the
    // failure has reached it.
    await loadAgain();
    expect(salesOf(store)).toBeCloseTo(before + sold);
  });
});

test('over night a diary of today goes on with the new day', async () => {
  const store = new DiaryTabStore();
  await store.queryData();
  const letGo = delayNext();
  const late = store.queryData();
  const tomorrow = DateUtl.daysAgo(-1);
  // The store was made before this and still remembers the old day, which is how goOnWithToday
  // notices the change. It must drop the query under way, or the late answer would bring the old
  // day back.
  vi.spyOn(DateUtl, 'currentDate').mockReturnValue(tomorrow);
  store.goOnWithToday();
  letGo();
  await late;
  expect([store.dateShow, store.getData]).toEqual([tomorrow, undefined]);
});

test('who has no right to a section doesn’t see it, nor other shops', async () => {
  await openTestShopAs('13800000009');
  const { contentItems, highlightContentKey } = new DiaryTabStore();
  expect(contentItems).toEqual([{ key: 'goods', title: '货品' }]);
  expect(highlightContentKey).toBe('goods');
  await openTestShopAs('13800000011');
  // Made only after signing in, since the store picks its first shops when it is built.
  const store = new DiaryTabStore();
  await Promise.all([store.queryData(), store.loadShops()]);
  expect(store.shopItems).toEqual([]);
  expect(store.selectedShopIds).toBe('11');
  expect(store.showDataSource.saleDataSource[0].data).toHaveLength(1);
});

test('figures are worded as shops read them', () => {
  const profitQuota = {
    profit: { current: 120.5, last: -80, linkRatio: 2.50625 },
    grossProfitMargin: { current: 0.1234, last: 0.09 },
  };
  // 2.50625 becomes 250.63%, rounded to two places. A shop without figures reads 0 with no ratio,
  // and the margin shows no earlier value although 0.09 is given.
  const [profit, margin] = comparisonItems('profit', {
    profitQuota,
    profitQuotaShops: [{ shopName: '一店' }],
  });
  expect(profit.data).toEqual([
    { shopName: '毛利润', current: '120.5', last: '-80', linkRatio: '250.63%', improve: true },
    { shopName: '一店', current: '0', last: '0', linkRatio: '--', improve: false },
  ]);
  expect(margin.data[0]).toMatchObject({ shopName: '毛利率', current: '12.34%', last: '--' });
  // For freely chosen days the margin is worded in whole percent: 0.1234 gives 12%, not 12.34% as
  // above.
  const profitDiary = { profit: 3, grossProfitMargin: 0.1234 };
  expect(comparisonItems('profit', { profitDiary }).map(({ data }) => data[0].value)).toEqual([
    '3',
    '12%',
  ]);
  expect(deallinkRatio(0, 5, 0)).toBe('--');
});

test.each<[string, number, string[]]>([
  ['isn’t said where it is that of all', 5, ['5', '100']],
  ['is said where returns or exchanges make it another one', 3, ['5', '3', '100']],
])('the number of bills that the average counts %s', (_case, purchaseNum, shown) => {
  // With 5 bills and 5 counted, the second number is left out; with 3 counted it stands between
  // the bills and the average.
  const salesDiary = { billNum: 5, purchaseNum, moneyPerBill: 100 };
  expect(comparisonItems('sales', { salesDiary }).map(({ data }) => data[0].value)).toEqual(shown);
});
