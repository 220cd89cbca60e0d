import { expect, test } from 'vitest';
import { SkuBounds, StockBoundsStore } from './StockBoundsStore';

const spec = (codeValue: number) => ({ codeValue, name: '', codeName: '' });

type Entry = ['min' | 'max', string];

test.each<[string, Entry[], { min?: number | string; max?: number | string; marks?: string }]>([
  ['the lower bound has two decimals', [['min', '3.456']], { min: 3.46 }],
  ['the upper one stays as typed', [['max', '3.456']], { max: '3.456' }],
  [
    'the bound typed last is marked',
    [
      ['min', '10'],
      ['max', '10'],
    ],
    { marks: 'max' },
  ],
  [
    'also when it is the lower one',
    [
      ['max', '10'],
      ['min', '10'],
    ],
    { marks: 'min' },
  ],
  [
    'without its partner a bound is right',
    [
      ['min', '10'],
      ['max', '5'],
      ['min', ''],
    ],
    { marks: '' },
  ],
  ['0 is no bound', [['min', '0']], { min: '' }],
  ['a million is none either', [['max', '1000000']], { max: '' }],
  ['just below it is one', [['max', '999999.99']], { max: '999999.99' }],
  [
    'a text is none',
    [
      ['max', '5'],
      ['max', 'x'],
    ],
    { max: '' },
  ],
])('%s', (_reason, entries, { min, max, marks }) => {
  const row = new SkuBounds(1, 2);
  for (const [bound, text] of entries) {
    try {
      row.change(bound, text);
    } catch {
      // It says what is wrong; what the row is then is looked at below.
    }
  }
  if (min !== undefined) expect(row.minValue).toBe(min);
  if (max !== undefined) expect(row.maxValue).toBe(max);
  const marked = `${row.showMinError ? 'min' : ''}${row.showMaxError ? 'max' : ''}`;
  expect(marked).toBe(marks ?? '');
});

test('an emptied or never set bound is handed on as 0, a wrong one not at all', () => {
  const store = new StockBoundsStore();
  const known = { colorId: 1, sizeId: 8, invWarningLower: 2, invWarningUpper: 9 };
  store.fill([spec(1), spec(2)], [spec(7), spec(8)], [known]);
  const [, { row }] = store.sections[0].sizes;
  expect(() => store.change(row, 'min', '9')).toThrow();
  expect(() => store.confirm()).toThrow();
  store.change(row, 'min', '');
  expect(store.confirm()).toEqual([
    { colorId: 1, sizeId: 7, invWarningLower: 0, invWarningUpper: 0 },
    { ...known, invWarningLower: 0 },
    { colorId: 2, sizeId: 7, invWarningLower: 0, invWarningUpper: 0 },
    { colorId: 2, sizeId: 8, invWarningLower: 0, invWarningUpper: 0 },
  ]);
});

test('one number for all colours and sizes stands in each, and is gone where they differ', () => {
  const store = new StockBoundsStore();
  store.fill([spec(1), spec(2)], [spec(7), spec(8)]);
  store.changeAll('min', '2');
  expect(store.common).toEqual({ minValue: '2', maxValue: '' });
  expect(store.confirm().map(({ invWarningLower }) => invWarningLower)).toEqual([2, 2, 2, 2]);
  const [, { row }] = store.sections[0].sizes;
  store.change(row, 'max', '5');
  expect(() => store.changeAll('min', '5')).toThrow();
  expect(() => store.confirm()).toThrow();
  store.change(row, 'min', '3');
  expect(store.common.minValue).toBe('');
});
