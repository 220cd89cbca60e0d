/*
 * Runs the stock part of the goods editor against a test shop that answers requests, so the tests
 * can compare the form with what the server holds. The shop is opened once and one style with a
 * single colour and size is picked from it. Before each test the stock of that style is set back
 * to 5, and each test builds its own editor store.
 */
import { runInAction } from 'mobx';
import { beforeAll, beforeEach, expect, test } from 'vitest';
import { ask, openTestShop } from '../../../bill/testShop';
import { stores } from '../../../core/stores';
import { captureGoodsEditDraft } from '../captureGoodsEditDraft';
import type { GoodsDetail, SkuStock } from '../GoodsDetail';
import { GoodsEditStore } from '../GoodsEditStore';

/**
 * Serves as shopId when the stock is read and as invId when it is set; both must name the same
 * place.
 */
const SHOP = 11;
const RED = 1001;
const M = 2001;

let goodsId: number;
let uniform: { colorId: number; sizeId: number };

beforeAll(async () => {
  await openTestShop();
  const { rows } = ask('vx-dres-spu-list', {});
  // A comma separates several ids, so a style without one in either list has at most one colour
  // and one size. Number() below relies on that: '1,2' would become NaN.
  const simple = rows.find(
    ({ colorIds, sizeIds }: GoodsDetail['spuCommonDto']) => !`${colorIds}${sizeIds}`.includes(','),
  );
  goodsId = simple.id;
  uniform = { colorId: Number(simple.colorIds), sizeId: Number(simple.sizeIds) };
  runInAction(() => {
    stores.commonStore.noColorItem = { codeValue: uniform.colorId };
    stores.commonStore.noSizeItem = { codeValue: uniform.sizeId };
  });
});

const stockOnServer = () =>
  ask('vx-dres-stockSheet', { tenantSpuId: goodsId, shopId: SHOP }).rows[0].stockNum;

/** The simple goods as the editor has loaded them. */
function edited(stockNum: number) {
  // Fills the store by hand instead of loading it: the same row goes into the loaded stock and the
  // form, so nothing counts as typed yet. The number may differ from the server's 5.
  const store = new GoodsEditStore({ type: 'edit', goodsId });
  const row = { ...uniform, stockNum, invId: SHOP };
  runInAction(() => {
    store.originalData = { spuStockNum: [row] } as GoodsDetail;
    store.storages.set(`${uniform.colorId}_${uniform.sizeId}`, row);
  });
  return store;
}

beforeEach(() => {
  const billDetails = [{ tenantSpuId: goodsId, ...uniform, commitNum: 5 }];
  ask('vx-dres-adjustInv', { invId: SHOP, billDetails });
});

test('a stock corrected from 5 to 3 is saved once, an unchanged one never', async () => {
  const { stock } = edited(5);
  // '5.0' is rounded to 5, which equals the loaded sum, so adjustInv returns without a correction.
  expect(stock.setSingle('5.0')).toBe(true);
  await stock.adjustInv();
  const before = ask('vx-dres-goodsStockModifyRecord', {}).total;
  // Text that is no number is refused before the form is touched.
  for (const typed of ['', 'x', '3x']) expect(stock.setSingle(typed)).toBe(false);
  expect(stock.setSingle('3')).toBe(true);
  await stock.adjustInv();
  // The first save made 3 the loaded stock, so this one finds no difference and the record grows
  // by one only.
  await stock.adjustInv();
  expect(stockOnServer()).toBe(3);
  expect(ask('vx-dres-goodsStockModifyRecord', {}).total).toBe(before + 1);
});

test('a bill made elsewhere shows in the form, but not over what was typed', async () => {
  const store = edited(7);
  const draft = captureGoodsEditDraft(store);
  // News of another style returns before anything is read, so the 7 stays although the server has
  // 5.
  await store.stock.refreshInv({ spuId: 'other goods' });
  expect(store.stockNum).toBe(7);
  // A bill doesn't say which goods it moved.
  await store.stock.refreshInv();
  expect(store.stockNum).toBe(5);
  // Nobody is asked whether to lose it.
  expect(captureGoodsEditDraft(store)).toBe(draft);
  store.stock.setSingle('9');
  expect(captureGoodsEditDraft(store)).not.toBe(draft);
  // 9 differs from the loaded 5 and so counts as typed: the refresh stops before it asks the
  // server.
  await store.stock.refreshInv({ spuId: goodsId });
  expect(store.stockNum).toBe(9);
});

test('the opening stock of a new style survives the news of others', async () => {
  const store = new GoodsEditStore({ type: 'add' });
  const row: SkuStock = { colorId: RED, sizeId: M, stockNum: 4 };
  await store.stock.refreshInv({ spuId: '', data: [row] });
  // This names a style other than the new one. Were it let through, its empty list would clear the
  // form.
  await store.stock.refreshInv({ spuId: goodsId, data: [] });
  await store.stock.refreshInv({ spuId: goodsId });
  // News without an id counts as meant for this style too, but a store without goodsId has nothing
  // to read and keeps its row.
  await store.stock.refreshInv();
  expect([...store.storages.values()]).toEqual([row]);
});
