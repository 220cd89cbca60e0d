import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { atMostEvery } from './atMostEvery';

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

test('the first one happens at once, the last of many isn’t forgotten, and none comes after the end', () => {
  const action = vi.fn();
  const { run, stop } = atMostEvery(10_000, action);
  for (let sale = 0; sale < 10; sale += 1) run();
  expect(action).toHaveBeenCalledTimes(1);
  vi.advanceTimersByTime(10_000);
  expect(action).toHaveBeenCalledTimes(2);
  vi.advanceTimersByTime(60_000);
  expect(action).toHaveBeenCalledTimes(2);
  run();
  run();
  stop();
  vi.advanceTimersByTime(60_000);
  expect(action).toHaveBeenCalledTimes(3);
  run();
  expect(action).toHaveBeenCalledTimes(4);
});

test('a device that has slept since then waits no longer', () => {
  const action = vi.fn();
  const { run } = atMostEvery(60_000, action);
  run();
  // Its timers stood still meanwhile.
  vi.setSystemTime(Date.now() + 3_600_000);
  run();
  expect(action).toHaveBeenCalledTimes(2);
});
