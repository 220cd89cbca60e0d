import { expect, test } from 'vitest';
import { prepareDuoPieData } from './prepareDuoPieData';

const pie = (...values: unknown[]) =>
  values.map((value, index) => ({ label: 'ABCDEFG'[index], value }));

test.each<[string, unknown, string]>([
  ['not a list', 'x', ''],
  ['nothing was sold', pie(0, -3, 'x', Number.POSITIVE_INFINITY), ''],
  ['the smallest classes are one slice', pie(10, 9, 8, 7, 6), 'A10:25 B9:23 C8:20 其他13:32'],
  ['the spare point goes to the first', pie(1, 1, 1), 'A1:34 B1:33 C1:33'],
  ['a text counts as its number', pie('12', 24), 'A12:33 B24:67'],
  [
    'the shop’s own other class joins the rest',
    [
      ...pie(5),
      { label: '其他', value: 5 },
      ...pie(4, 3, 2).map((e) => ({ ...e, label: `${e.label}2` })),
    ],
    'A5:26 A24:21 B23:16 其他7:37',
  ],
  [
    'or stays in its place where all fit',
    [{ label: '其他', value: 1 }, ...pie(1, 1, 1)],
    '其他1:25 A1:25 B1:25 C1:25',
  ],
])('%s', (_reason, entries, expected) => {
  const slices = prepareDuoPieData(entries);
  expect(slices.map(({ label, value, percent }) => `${label}${value}:${percent}`).join(' ')).toBe(
    expected,
  );
});
