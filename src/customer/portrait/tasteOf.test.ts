import { expect, test } from 'vitest';
import { colorBars } from './tasteOf';

test.each([
  ['the largest first: shares of it', [8, 4, 2, 1], [100, 50, 25]],
  ['the smallest first: each is the largest so far', [2, 4, 8], [100, 100, 100]],
])('%s', (_order, counts, percents) => {
  const bars = colorBars(counts.map((count) => ({ name: String(count), count })));
  expect(bars.map(({ percent }) => percent)).toEqual(percents);
});
