import { afterEach, expect, test, vi } from 'vitest';
import { bubbleTurns } from './bubbleTurns';

const STEPS = [
  'createSalesBillSelCust',
  'createSalesBillSelGoods',
  'createSalesBillAddGoods1',
] as const;

afterEach(() => {
  vi.useRealTimers();
});

test('of several bubbles that are due one is shown at a time, and each gets its turn', () => {
  vi.useFakeTimers();
  const shown = () => STEPS.filter((step) => bubbleTurns.isTurnOf(step));
  const seen = new Set<string>();
  for (let second = 0; second < 15; second += 1) {
    const now = shown();
    expect(now.length).toBeLessThan(2);
    for (const step of now) seen.add(step);
    vi.advanceTimersByTime(1000);
  }
  expect([...seen]).toEqual([...STEPS]);
  for (const step of STEPS.slice(1)) bubbleTurns.leave(step);
  vi.advanceTimersByTime(10_000);
  expect(bubbleTurns.isTurnOf(STEPS[0])).toBe(true);
});
