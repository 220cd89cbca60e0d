/*
 * Sets the device and shop clocks ten hours apart and checks which texts result.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { followShopClock, leaveShopClock } from '../../core/numbers/DateUtl';
import { listTimeText } from './timeTexts';

const HOUR_MS = 3_600_000;

afterEach(() => {
  leaveShopClock();
  vi.useRealTimers();
});

test('a talk has the hour and the day of the shop, wherever somebody reads it', () => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 2, 4, 23, 30) });
  followShopClock('2026-03-05 09:30:00', Date.now());
  // At the shop it is 09:30 on 5 March: nine hours back is still today, ten is 23:30 yesterday, 34
  // is 3 March.
  const hoursAgo = [0, 9, 10, 34].map((hours) => listTimeText(Date.now() - hours * HOUR_MS));
  expect(hoursAgo).toEqual(['09:30', '00:30', '昨天', '3/3']);
});
