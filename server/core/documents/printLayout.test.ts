import { expect, test } from 'vitest';
import { columnWidths, line } from './printLayout';

const column = (weight: number, least: number, most: number) => ({ weight, least, most });

test.each([
  ['equal ones share the line', [column(1, 4, 40), column(1, 4, 40)], [16, 15]],
  ['a heavier one gets more', [column(1, 4, 40), column(3, 4, 40)], [7, 24]],
  ['a number isn’t broken', [column(30, 4, 40), column(1, 9, 9)], [22, 9]],
  ['what one doesn’t need, the other gets', [column(30, 4, 5), column(30, 4, 40)], [5, 26]],
  ['short texts stand where their weights say', [column(1, 2, 3), column(3, 2, 3)], [7, 24]],
  ['too much for one line', [column(1, 20, 20), column(1, 12, 12)], undefined],
])('%s', (_case, columns, widths) => {
  expect(columnWidths(columns, 32)).toEqual(widths);
});

test('what isn’t printed of a name breaks no line', () => {
  expect(line({ text: '小王❤️ Anna', width: 9 })).toBe('|小王 Anna |');
});
