import { expect, test } from 'vitest';
import { formatDate } from './formatDate';
import { nextRange } from './nextRange';
import { maxYear } from './yearBounds';

test.each([
  [2020, 2030],
  [2028, 2030],
  // The next decade is near.
  [2029, 2040],
])('in %i years up to %i can be chosen', (year, last) => {
  expect(maxYear(year)).toBe(last);
});

test('a range never runs backwards, and a third tap begins a new one', () => {
  const first = nextRange({}, '2026-03-20');
  const whole = nextRange(first, '2026-03-12');
  expect([first, whole, nextRange(whole, '2026-04-01')]).toEqual([
    { startDate: '2026-03-20' },
    { startDate: '2026-03-12', endDate: '2026-03-20' },
    { startDate: '2026-04-01' },
  ]);
});

test.each([
  [new Date(2024, 2, 31), '2024-03-31'],
  ['no date', ''],
  [undefined, ''],
])('%s is written as "%s"', (value, text) => {
  expect(formatDate(value)).toBe(text);
});
