import { expect, test, vi } from 'vitest';
import { choicePage } from './choicePage';
import { FilterType } from './FilterType';
import { confirmedValue, pickedText, type SlideFilterItem } from './SlideFilterItem';
import { SlideFilterStore } from './SlideFilterStore';

const options = [
  { key: 11, title: 'one' },
  { key: 12, title: 'two' },
];

function item(filterType: FilterType, result?: unknown, more?: Partial<SlideFilterItem>) {
  return { key: 'k', title: 'K', filterType, datas: options, result, ...more };
}

test.each([
  ['a preset option', item(FilterType.DropDownType, 0), 11, 'one'],
  ['no option', item(FilterType.DropDownType, -1), -1, ''],
  ['a chosen one', item(FilterType.DropDownType, { key: 12, name: 'two' }), 12, 'two'],
  ['chips', item(FilterType.MutilSelectType, options), [11, 12], undefined],
  ['no chips', item(FilterType.RadioType, false), [], undefined],
  ['a switch', item(FilterType.CheckBoxType), false, undefined],
  ['a cleared goods', item(FilterType.Spu), undefined, ''],
])('the value of %s', (_what, given, value, text) => {
  expect(confirmedValue(given)).toEqual(value);
  if (text !== undefined) expect(pickedText(given)).toBe(text);
});

const answers: [string, SlideFilterItem, string, string, unknown, unknown][] = [
  [
    'one option',
    item(1),
    'SlideFilterChooseScreen',
    'itemSelectedHandler',
    options[0],
    { key: 11, name: 'one' },
  ],
  [
    'no option',
    item(1),
    'SlideFilterChooseScreen',
    'itemSelectedHandler',
    null,
    { key: -1, name: '' },
  ],
  [
    'several options',
    item(1),
    'SlideFilterChooseScreen',
    'itemMutlSelectedHandler',
    options,
    { key: '11,12', name: 'one,two' },
  ],
  [
    'a class',
    item(FilterType.GoodsClass),
    'ClassSelectonScreen',
    'onSel',
    '上装',
    { key: -1, name: '上装' },
  ],
  [
    'no labels',
    item(FilterType.CustomerLabelType),
    'ChooseCustomerLabel',
    'itemSelectedHandler',
    undefined,
    { key: '', name: '' },
  ],
  [
    'colours',
    item(FilterType.ColorSize),
    'ColorScreen',
    'selectCallBack',
    [
      { codeValue: 1, codeName: '红' },
      { codeValue: 2, codeName: '蓝' },
    ],
    { key: '1,2', name: '红, 蓝' },
  ],
  [
    'goods',
    item(FilterType.Spu),
    'CommonGoodsSelectionScreen',
    'onValueChanged',
    [{ tenantSpuId: 9, name: '衬衫', code: 'B1' }],
    { key: 9, name: '衬衫, B1' },
  ],
  ['no goods', item(FilterType.Spu), 'CommonGoodsSelectionScreen', 'onValueChanged', [], undefined],
];

test.each(answers)('a page answers %s', (_what, given, route, handler, answer, result) => {
  const take = vi.fn();
  const page = choicePage(given, take);
  expect(page.route).toBe(route);
  (page.params[handler] as (answer: unknown) => void)(answer);
  expect(take.mock.calls[0][0]).toEqual(result);
});

test('edits hold until they are confirmed, and defaults come back on reset', async () => {
  const store = new SlideFilterStore();
  const load = vi.fn(async () => options);
  const items: SlideFilterItem[] = [
    { key: 'text', title: '', filterType: FilterType.InputType, result: 'default' },
    { key: 'brand', title: '', filterType: FilterType.DropDownType, result: -1 },
  ];
  store.updateOriginalDataSource(items);
  store.lazyLoadOptions = { brand: load };
  await store.open();
  expect(store.dataSource.get('brand')?.datas).toEqual(options);

  store.setResult('text', 'typed');
  await store.open();
  expect(store.confirm()).toEqual({ text: 'default', brand: -1 });

  store.setResult('text', 'typed');
  store.confirm();
  store.follow(items.map((entry) => ({ ...entry })));
  await store.open();
  expect(store.confirm()).toEqual({ text: 'typed', brand: -1 });
  expect(load).toHaveBeenCalledTimes(1);

  store.follow([{ ...items[0], result: 'new default' }, items[1]]);
  await store.open();
  expect(store.dataSource.get('text')?.result).toBe('new default');
  store.setResult('text', 'typed');
  store.reset();
  expect(store.confirm()).toEqual({ text: 'new default', brand: -1 });
});
