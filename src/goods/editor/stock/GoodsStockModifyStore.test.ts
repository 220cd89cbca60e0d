/*
 * Checks the list of stock corrections against a mocked request that serves one row per page. The
 * first test follows the store past pages that show nothing, the second looks at the request and
 * the titles for a single style.
 */
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { stores } from '../../../core/stores';
import { GoodsApi, type StockAdjustment } from '../../GoodsApi';
import { GoodsStockModifyStore } from './GoodsStockModifyStore';

beforeAll(() => {
  Object.assign(stores, { commonStore: {}, userStore: {} });
});

/**
 * Each pair becomes one detail of the same article: [5, 3] reads as corrected from 5 to 3, [2, 2]
 * as left alone.
 */
const details = (...nums: [before: number, after: number][]) =>
  nums.map(([beforeAdjustNum, commitNum]) => ({
    dresCode: 'A100',
    beforeAdjustNum,
    commitNum,
    vxCaption: { colorId: '红色', sizeId: 'M' },
  }));

/** Pages of one row each. */
function serve(rows: StockAdjustment[]) {
  return vi.spyOn(GoodsApi, 'goodsStockModifyRecord').mockImplementation(async (form) => {
    const { pageNo } = form as { pageNo: number };
    // Page 2 is slice(1, 2), the second row alone. The size asked for is ignored, so the test sets
    // pageSize to 1 to match.
    return { code: 0, data: { rows: rows.slice(pageNo - 1, pageNo), total: rows.length } };
  });
}

afterEach(() => {
  vi.restoreAllMocks();
});

test('shows what was corrected, and loads on over those who corrected nothing', async () => {
  const asked = serve([
    { id: 4, details: details([2, 2]) },
    { id: 3, updatedDate: '2026-12-22 10:00:00', details: details([5, 3], [2, 2]) },
    { id: 2, details: details([1, 1]) },
    { id: 1, details: details([0, 7]) },
  ]);
  const store = new GoodsStockModifyStore();
  store.pageSize = 1;
  // Page 1 holds only 2 to 2 and shows nothing, so the store goes on to page 2 by itself. There 5
  // to 3 is shown and the unchanged 2 is dropped.
  await store.reload();
  expect(store.dataSource).toEqual([
    {
      key: '3',
      createdBy: '',
      bizDate: '2026-12-22 10:00:00',
      colorSizeItems: [{ title: 'A100\n红色/M', value: '5 -> 3' }],
    },
  ]);
  // The same again: page 3 is skipped and page 4 brings row 1, which makes four requests in all.
  await store.loadMore();
  expect(store.dataSource.map(({ key }) => key)).toEqual(['3', '1']);
  expect([asked.mock.calls.length, store.isNoMoreData]).toEqual([4, true]);
});

test('of one style only its own are asked for', async () => {
  const asked = serve([{ id: 1, details: details([5, 3]) }]);
  const store = new GoodsStockModifyStore(17);
  await store.reload();
  expect(asked.mock.calls[0][0]).toMatchObject({ jsonParam: { existTenantSpuId: '17' } });
  // Within one style the article code is left out of the title.
  expect(store.dataSource[0].colorSizeItems[0].title).toBe('红色/M');
});
