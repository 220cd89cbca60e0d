import { runInAction } from 'mobx';
import { beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { openTestShop } from '../bill/testShop';
import { DateUtl } from '../core/numbers/DateUtl';
import { stores } from '../core/stores';
import { HomeFiguresStore } from './HomeFiguresStore';
import { HomeSvc } from './HomeSvc';

const today = DateUtl.currentDate();
const { figures } = HomeSvc;
let store: HomeFiguresStore;

beforeAll(() => openTestShop());

beforeEach(() => {
  vi.restoreAllMocks();
  store = new HomeFiguresStore();
});

/** The next answer waits until it is let go. */
function delayFigures() {
  let letGo = () => {};
  const wait = new Promise<void>((resolve) => {
    letGo = resolve;
  });
  vi.spyOn(HomeSvc, 'figures').mockImplementationOnce(async (start, end) => {
    const answer = await figures(start, end);
    await wait;
    return answer;
  });
  return letGo;
}

test('the figures are the shop’s own, and more days hold more sales', async () => {
  await store.load();
  const { salesDiary, invDiary } = store.figures;
  expect(invDiary.stockNum).toBeGreaterThan(0);
  await store.loadDays('2026-01-01', today);
  expect(store.figures.salesDiary.salesBillNum).toBeGreaterThan(salesDiary.salesBillNum);
  expect(store.chosenDays).toEqual({ start: '2026-01-01', end: today });
  const shares = (store.pieData ?? []).reduce((sum, { value }) => sum + Number(value), 0);
  const sold = store.figures.clssDiarys.reduce((sum, { salesMoney }) => sum + salesMoney, 0);
  expect(shares).toBeCloseTo(sold);
});

test('a late answer changes nothing, neither for other days nor in another shop', async () => {
  const letGo = delayFigures();
  const older = store.loadDays('2026-01-01', today);
  await store.loadDays(today, today);
  const shown = store.figures;
  letGo();
  await older;
  expect(store.figures).toBe(shown);
  expect(store.chosenDays).toBeUndefined();

  const letGoToo = delayFigures();
  const former = store.load();
  const { user } = stores.userStore;
  runInAction(() => {
    if (user) stores.userStore.user = { ...user, shopId: 12 };
  });
  letGoToo();
  await former;
  expect(store.figures).toBe(shown);
});

test('days whose figures can’t be had aren’t shown, and a failed refresh says so', async () => {
  vi.spyOn(HomeSvc, 'figures').mockRejectedValue(new Error('没有网络'));
  await expect(store.loadDays('2026-01-01', today)).rejects.toThrow('没有网络');
  expect(store.queryStartDate).toBe(today);
  await store.load();
  // Nor is it said that nothing was sold.
  expect([store.loadError, store.isUnknown]).toEqual(['没有网络', true]);
  vi.restoreAllMocks();
  await store.load();
  expect([store.loadError, store.isUnknown]).toEqual(['', false]);
});

test.each([
  ['today', 0, 0, 0, 0],
  ['the last 7 days', 6, 0, 6, 0],
  ['yesterday, which was chosen today', 1, 1, 2, 2],
])('a screen left open over night goes on with the new day: %s', async (...row) => {
  const [, first, last, firstThen, lastThen] = row;
  const { daysAgo } = DateUtl;
  await store.loadDays(daysAgo(first), daysAgo(last));
  vi.useFakeTimers({ now: Date.now() + 24 * 3600 * 1000, toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers());
  const loaded = store.load();
  const { queryStartDate, queryEndDate, isUnknown } = store;
  expect([queryStartDate, queryEndDate]).toEqual([daysAgo(firstThen), daysAgo(lastThen)]);
  expect(isUnknown).toBe(!last);
  await loaded;
  await store.loadDays(daysAgo(1), daysAgo(1));
  await store.load();
  expect(store.queryEndDate).toBe(daysAgo(1));
});
