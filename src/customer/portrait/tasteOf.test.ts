import { expect, test } from 'vitest';
import { slicesOf } from './sharesChart';
import { colorBars } from './tasteOf';

test.each([
  ['the largest first: shares of it', [8, 4, 2, 1], [100, 50, 25]],
  ['the smallest first: each is the largest so far', [2, 4, 8], [100, 100, 100]],
])('%s', (_order, counts, percents) => {
  const bars = colorBars(counts.map((count) => ({ name: String(count), count })));
  expect(bars.map(({ percent }) => percent)).toEqual(percents);
});

test('what is black is drawn in black, and a size as the chart likes', () => {
  const shares = [
    { name: '黑色', count: 2, rgb: '2b2b2b' },
    { name: 'XL', count: 1 },
  ];
  expect(slicesOf(shares)).toEqual([
    { name: '黑色', value: 2, itemStyle: { color: '#2b2b2b' } },
    { name: 'XL', value: 1 },
  ]);
});
