import { expect, test } from 'vitest';
import { lunarCalendar } from './lunarCalendar';

test.each([
  ['New Year', [2026, 2, 17], [2026, 1, 1]],
  ['the day before it', [2026, 2, 16], [2025, 12, 29]],
  ['a leap month', [2025, 7, 25], [2025, -6, 1]],
  ['the month before that', [2025, 7, 24], [2025, 6, 30]],
  ['the last day of a long leap month', [2017, 8, 21], [2017, -6, 30]],
])('%s', (_what, [year, month, day], lunar) => {
  const date = new Date(year, month - 1, day);
  expect(lunarCalendar.fromSolar(date)).toEqual(lunar);
  expect(lunarCalendar.toSolar(lunar as [number, number, number])).toEqual(date);
});
