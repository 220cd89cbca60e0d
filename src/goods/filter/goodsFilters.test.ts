import { runInAction } from 'mobx';
import { beforeAll, expect, test } from 'vitest';
import { ask, openTestShop, openTestShopAs } from '../../bill/testShop';
import { Features } from '../../core/rights/Features';
import { stores } from '../../core/stores';
import { GoodsApi } from '../GoodsApi';
import type { GoodsRow } from '../GoodsRow';
import { goodsFilterParams } from './goodsFilterParams';
import { FilterTypeOptionKey, goodsFilters, NOT_SPECIAL, SALE_ENDED } from './goodsFilters';

type Row = GoodsRow & { brandId: number; season: number; suppId: number; discount: number };

const day = (ahead = 0) => new Date(Date.now() + ahead * 86_400_000).toLocaleDateString('sv');
const endOf = ({ saleEndDate = '' }: Row) => saleEndDate.split(' ')[0];

async function rowsFor(values: Record<string, unknown>) {
  const jsonParam = { flag: 1, ...goodsFilterParams(values) };
  return (await GoodsApi.loadGoods({ pageSize: 0, jsonParam })).data.rows ?? [];
}

let all: Row[];
let first: Row;

beforeAll(async () => {
  await openTestShop();
  all = ask('vx-dres-spu-list', { flag: 1, pageSize: 0 }).rows;
  first = all.find(({ brandId, season, suppId }) => brandId && season && suppId) as Row;
});

type Case = [name: string, values: () => Record<string, unknown>, test: (row: Row) => boolean];

test.each<Case>([
  [
    'days on the market, one end open',
    () => ({ date: { start: first.marketDate } }),
    ({ marketDate = '' }) => marketDate >= (first.marketDate ?? ''),
  ],
  ['a brand', () => ({ brandId: first.brandId }), ({ brandId }) => brandId === first.brandId],
  ['a supplier', () => ({ provider: first.suppId }), ({ suppId }) => suppId === first.suppId],
  ['a season', () => ({ season: first.season }), ({ season }) => season === first.season],
  ['in stock', () => ({ hiddenZeroStockNum: true }), ({ invNum = 0 }) => invNum !== 0],
  [
    'special offers by the tick',
    () => ({ [FilterTypeOptionKey.onlyShowSpecial]: true, special: [] }),
    ({ special }) => special === 1,
  ],
  ['special offers', () => ({ special: [1] }), ({ special }) => special === 1],
  ['no special offers', () => ({ special: [NOT_SPECIAL] }), ({ special }) => special !== 1],
  [
    'colours',
    () => ({ colorIds: first.colorIds }),
    ({ colorIds }) => colorIds.split(',').some((id) => first.colorIds.split(',').includes(id)),
  ],
  [
    'a size',
    () => ({ sizeIds: first.sizeIds.split(',')[0] }),
    ({ sizeIds }) => sizeIds.split(',').includes(first.sizeIds.split(',')[0]),
  ],
  [
    'a discount between two',
    () => ({ discount: { min: '75', max: '85' } }),
    ({ discount }) => discount === 0.8,
  ],
  [
    'a discount with one end open',
    () => ({ discount: { min: '', max: '95' } }),
    ({ discount }) => discount < 1,
  ],
  [
    'a price with one end open',
    () => ({ salePrice: { min: '200' } }),
    ({ stdprice1 }) => stdprice1 >= 200,
  ],
  [
    'a sale that has ended',
    () => ({ showWarning: [SALE_ENDED] }),
    (row) => endOf(row) !== '' && endOf(row) < day(),
  ],
  [
    'a sale whose end is near, today too',
    () => ({ showWarning: ['soon'] }),
    (row) => endOf(row) >= day() && endOf(row) <= day(7),
  ],
  ['with a picture', () => ({ hasPic: [1] }), ({ docId }) => Boolean(docId)],
  ['without one', () => ({ hasPic: [0] }), ({ docId }) => !docId],
])('the panel finds goods by %s', async (_name, values, matches) => {
  const ids = (rows: GoodsRow[]) => rows.map(({ id }) => id).sort((a, b) => a - b);
  const expected = all.filter(matches);
  expect(ids(await rowsFor(values()))).toEqual(ids(expected));
  // The case shows nothing if it takes none or all.
  expect(expected.length).toBeGreaterThan(0);
  expect(expected.length).toBeLessThan(all.length);
});

test('stopped goods stand alone, and nothing chosen is no condition', async () => {
  const stopped = await rowsFor({ flag: true });
  expect(stopped.length).toBeGreaterThan(0);
  expect(stopped.every(({ flag }) => flag === 0)).toBe(true);
  const untouched = { date: undefined, brandId: '-1', provider: -1, special: [], discount: {} };
  expect(goodsFilterParams({ ...untouched, flag: false, showWarning: [], hasPic: [] })).toEqual({});
});

test('a page leaves out what it settles itself, and nobody filters by what he may not see', async () => {
  const keys = (without?: string[]) => goodsFilters(without).map(({ key }) => key);
  const shops = [11, 12].map((id) => ({ id, name: String(id) }));
  runInAction(() => {
    stores.commonStore.shops = shops as never;
  });
  expect(keys()).toEqual(expect.arrayContaining(['shopId', 'provider', 'flag']));
  expect(keys(['flag'])).not.toContain('flag');
  await openTestShopAs('13800000003');
  runInAction(() => {
    Object.assign(stores.commonStore, { shops, generals: [] });
  });
  expect(keys()).not.toContain('shopId');
  expect(keys()).not.toContain('provider');
});

test.each([
  [1, true],
  [2, false],
])('who sees price %i alone filters by price where lists show it: %s', (seen, isFirst) => {
  const { commonStore } = stores;
  const offered = (defaultPriceType: number) => {
    const features = [{ id: Features.goods[`stdprice${seen as 1 | 2}`] }];
    runInAction(() => {
      Object.assign(commonStore, { features, enableMultiplePrice: true, defaultPriceType });
    });
    return goodsFilters().some(({ key }) => key === 'salePrice');
  };
  expect([offered(1), offered(2)]).toEqual([isFirst, !isFirst]);
});
