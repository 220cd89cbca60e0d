// @vitest-environment jsdom
import { renderHook } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { useNewDay } from './useNewDay';

afterEach(() => {
  vi.useRealTimers();
});

// `expected` is the start and end that `follow` should get, or undefined where the days must stay
// as they are.
test.each([
  ['today', ['2026-12-31', '2026-12-31'], ['2027-01-01', '2027-01-01']],
  ['the last 30 days', ['2026-12-02', '2026-12-31'], ['2026-12-03', '2027-01-01']],
  ['days up to today', ['2026-12-10', '2026-12-31'], ['2026-12-10', '2027-01-01']],
  ['a whole month', ['2026-12-01', '2026-12-31'], undefined],
  ['chosen days', ['2026-12-01', '2026-12-24'], undefined],
])('a page that stays open over the end of the year, with %s', (_what, [start, end], expected) => {
  // The clock starts at 21:00, so the first two hours end at 23:00 on the same day and the next
  // two at 1:00 in the new year.
  vi.useFakeTimers({ now: new Date(2026, 11, 31, 21) });
  const follow = vi.fn();
  renderHook(() => useNewDay({ start, end }, follow));
  vi.advanceTimersByTime(2 * 60 * 60_000);
  expect(follow).not.toHaveBeenCalled();
  vi.advanceTimersByTime(2 * 60 * 60_000);
  // Comparing the whole list of calls also proves that `follow` runs once, though the timer goes
  // on ticking after midnight.
  expect(follow.mock.calls).toEqual(expected ? [expected] : []);
});
