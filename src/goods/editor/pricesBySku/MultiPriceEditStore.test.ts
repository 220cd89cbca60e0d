import { runInAction } from 'mobx';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { openTestShop } from '../../../bill/testShop';
import { PermissionSvc } from '../../../core/rights/PermissionSvc';
import { stores } from '../../../core/stores';
import { MultiPriceEditStore, type MultiPriceParams } from './MultiPriceEditStore';
import { offsetToShow } from './offsetToShow';

const spec = (codeValue: number) => ({ codeValue, name: '', codeName: '' });
const [colors, sizes] = [
  [spec(1), spec(2)],
  [spec(7), spec(8)],
];
const { goods } = PermissionSvc.Features;

beforeAll(async () => {
  await openTestShop();
  vi.spyOn(stores.userStore, 'isBoss').mockReturnValue(false);
});

const open = (more: Partial<MultiPriceParams> = {}) =>
  new MultiPriceEditStore({
    editable: true,
    colors,
    sizes,
    onPriceChange: () => {},
    ...more,
  });
const [color, size] = [colors[0], sizes[0]];

function grant(features: string[], generals: string[]) {
  runInAction(() => {
    stores.commonStore.features = features.map((id) => ({ id }));
    stores.commonStore.generals = generals.map((colAlias) => ({ colAlias, mode: 1 }));
  });
}

beforeEach(() => grant([goods.stdprice1, goods.stdprice2], ['purprice']));

test('one price, or a column for all colours and sizes; 0 is a price, less is none', () => {
  const store = open();
  const [purchase, retail] = store.priceItems;
  store.updatePrice(99.999, { priceItem: retail });
  store.updatePrice(0, { priceItem: retail, color, size });
  expect(() => store.updatePrice(-1, { priceItem: retail, color, size })).toThrow();
  expect(() => store.updatePrice(Number.NaN, { priceItem: purchase })).toThrow();
  expect(Object.fromEntries(store.takeAll())).toEqual({
    '1_1_7': 0,
    '1_1_8': 100,
    '1_2_7': 100,
    '1_2_8': 100,
  });
});

test('prices follow those that are entered, but for what is typed meanwhile', async () => {
  const pricesFrom = vi.fn(async (field: string, price: number) =>
    field === 'stdprice1' ? { stdprice2: price * 0.95 } : {},
  );
  const store = open({ pricesFrom });
  const [, retail, members] = store.priceItems;
  store.updatePrice(100, { priceItem: retail, color });
  store.updatePrice(88, { priceItem: members, color, size });
  await store.settled;
  const prices = sizes.map((one) => store.priceOf({ priceItem: members, color, size: one }));
  expect(prices).toEqual([88, 95]);
  expect(store.hasReplaced).toBe(false);
  // What was typed before isn't replaced unseen.
  store.updatePrice(200, { priceItem: retail, color, size });
  await store.settled;
  const isMarked = sizes.map((one) => store.isReplaced({ priceItem: members, color, size: one }));
  expect([store.hasReplaced, ...isMarked]).toEqual([true, true, false]);
  store.updatePrice(88, { priceItem: members, color, size });
  expect(store.hasReplaced).toBe(false);
});

test('who may not see the purchase prices gives them back untouched', () => {
  grant([goods.stdprice1, goods.stdprice2, goods.goodsEditStdprice1], []);
  const prices = new Map([
    ['0_1_7', 40],
    ['1_1_7', 90],
  ]);
  const store = open({ prices, goodsEditType: 'edit' });
  expect(store.priceItems).toMatchObject([
    { code: 1, editable: true },
    { code: 2, editable: false },
  ]);
  store.updatePrice(80, { priceItem: store.priceItems[0], color, size });
  expect(Object.fromEntries(store.takeAll())).toEqual({ '0_1_7': 40, '1_1_7': 80 });
  expect(prices.get('1_1_7')).toBe(90);
});

test.each([
  ['a field in sight stays where it is', 40, 200, 40],
  ['one under the fixed columns comes out', 40, 130, 20],
  ['never past the beginning', 10, 100, 0],
  ['one cut off at the right comes in whole', 0, 340, 46],
])('%s', (_reason, offset, left, expected) => {
  const place = { offset, left, width: 96, fixedWidth: 150, paneWidth: 390 };
  expect(offsetToShow(place)).toBe(expected);
});

test('colours and sizes without a price of their own begin with that of the goods', () => {
  const store = open({
    prices: new Map([['1_1_7', 150]]),
    single: { stdprice1: 199, purPrice: 0 },
  });
  const prices = { '1_1_7': 150, '1_1_8': 199, '1_2_7': 199, '1_2_8': 199 };
  expect(Object.fromEntries(store.takeAll())).toEqual(prices);
});
