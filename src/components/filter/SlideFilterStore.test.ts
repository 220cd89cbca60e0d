import { expect, test, vi } from 'vitest';
import { choicePage } from './choicePage';
import { FilterType } from './FilterType';
import { confirmedValue, type SlideFilterItem } from './SlideFilterItem';
import { SlideFilterStore } from './SlideFilterStore';

const options = [
  { key: 11, title: 'one' },
  { key: 12, title: 'two' },
];

function item(filterType: FilterType, result?: unknown, more?: Partial<SlideFilterItem>) {
  return { key: 'k', title: 'K', filterType, options: options, result, ...more } as SlideFilterItem;
}

test.each([
  ['no option', item(FilterType.DropDownType), undefined],
  ['a chosen one', item(FilterType.DropDownType, { key: 12, name: 'two' }), 12],
  ['chips', item(FilterType.MultiSelectType, options), [11, 12]],
  ['no chips', item(FilterType.RadioType), []],
  ['a switch', item(FilterType.CheckBoxType), false],
])('the value of %s', (_what, given, value) => {
  expect(confirmedValue(given)).toEqual(value);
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
  ['no option', item(1), 'SlideFilterChooseScreen', 'itemSelectedHandler', null, undefined],
  [
    'the empty row',
    item(1),
    'SlideFilterChooseScreen',
    'itemSelectedHandler',
    { key: -1, title: '' },
    undefined,
  ],
  [
    'several options',
    item(1),
    'SlideFilterChooseScreen',
    'itemMultiSelectedHandler',
    options,
    { key: '11,12', name: 'one,two' },
  ],
  [
    'all classes',
    item(FilterType.GoodsClass),
    'ClassSelectonScreen',
    'onSel',
    '全部分类',
    undefined,
  ],
  [
    'no labels',
    item(FilterType.CustomerLabelType),
    'ChooseCustomerLabel',
    'itemSelectedHandler',
    undefined,
    undefined,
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
  expect(take.mock.calls[0][0].result).toEqual(result);
});

test('edits hold until they are confirmed, and defaults come back on reset', async () => {
  const store = new SlideFilterStore();
  const load = vi.fn(async () => options);
  const items: SlideFilterItem[] = [
    { key: 'text', title: '', filterType: FilterType.InputType, result: 'default' },
    { key: 'brand', title: '', filterType: FilterType.DropDownType },
  ];
  store.updateOriginalDataSource(items);
  store.lazyLoadOptions = { brand: load };
  await store.open();
  expect(store.dataSource.get('brand')?.options).toEqual(options);

  store.setResult('text', 'typed');
  await store.open();
  expect(store.confirm()).toEqual({ text: 'default', brand: undefined });

  store.setResult('text', 'typed');
  store.confirm();
  store.follow(items.map((entry) => ({ ...entry })));
  await store.open();
  expect(store.confirm()).toEqual({ text: 'typed', brand: undefined });
  expect(load).toHaveBeenCalledTimes(1);

  store.follow([{ ...items[0], result: 'new default' } as SlideFilterItem, items[1]]);
  await store.open();
  expect(store.dataSource.get('text')?.result).toBe('new default');
  store.setResult('text', 'typed');
  store.confirm();
  store.reset();
  await store.open();
  expect(store.dataSource.get('text')?.result).toBe('typed');
  store.reset();
  expect(store.confirm()).toEqual({ text: 'new default', brand: undefined });
});
