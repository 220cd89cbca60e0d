/*
 * Checks what the goods editor hands back to the flow that opened it, against a test shop opened
 * once for the whole file. The tests share one style in `detail`, so it has to be fetched before
 * they run, while each test that needs an editor builds a store of its own. The scan tests go
 * through `scanned`, spread pieces with `allocate` and then look at the result. The others cover a
 * wholesaler's stock-in and the filling of missing barcodes.
 */
import { beforeAll, expect, test, vi } from 'vitest';
import { ask, openTestShop } from '../../bill/testShop';
import { stores } from '../../core/stores';
import { HomeFiguresStore } from '../../home/HomeFiguresStore';
import { ShopManageStore } from '../../staff/shops/ShopManageStore';
import { GoodsApi } from '../GoodsApi';
import type { GoodsDetail } from './GoodsDetail';
import { GoodsEditStore } from './GoodsEditStore';
import { GoodsHandBack, type ScanOriginalData } from './GoodsHandBack';

let detail: GoodsDetail;

beforeAll(async () => {
  await openTestShop();
  stores.shopManageStore = new ShopManageStore();
  stores.homeFigures = new HomeFiguresStore();
  await stores.commonStore.getNoSizeColorItem();
  const { rows } = ask('vx-dres-spu-list', {});
  // The first test reads `restoreProps.classId`, so a style with a class is picked. Without one
  // the destructuring throws and no test runs.
  const { id } = rows.find(({ classId }: { classId: number }) => classId);
  detail = ask('vx-dres-fetchGoodsDetails', { id }) as GoodsDetail;
});

/**
 * Builds and loads a new store at each call, so pieces allocated in one test don't show up in
 * another.
 */
async function scanned(scanOriginalData: ScanOriginalData) {
  const { tenantSpuId: goodsId } = detail;
  const params = { isScan: true, scanOriginalData, storageType: 'scan' as const };
  const store = new GoodsEditStore({ type: 'edit', goodsId, ...params });
  await store.load();
  return store;
}

/**
 * Needs a style with at least one barcode row. Each call makes new rows, so the tests compare
 * contents and not identity.
 */
const allocation = () => {
  const [{ colorId, sizeId }] = detail.spuBarcodes ?? [];
  return [{ colorId, sizeId, color: '', size: '', stockNum: 3 }];
};

test('a scanned style goes back with its name, prices and how its pieces are spread', async () => {
  // Without a `previewItem` the result carries the full `allocationInv`, and the change that
  // `allocate` notes down is left out.
  const { handBack } = await scanned({ data: [] });
  handBack.allocate(allocation());
  const result = handBack.scanGoodsEditResult({ val: 1, dresCode: 'X1' });
  const { name, stdprice1 } = detail.spuCommonDto;
  expect(result).toMatchObject({ code: 'X1', name, dresName: name, stdprice1, flag: true });
  expect(result.allocationInv).toEqual(allocation());
  expect(result.restoreProps?.classId.showValue).toBe(detail.spuExtraDto.vxCaption?.classId);
  expect(result).not.toHaveProperty('allocationChange');
});

test('a line of the preview gets what was changed of it, once', async () => {
  const [{ colorId, sizeId }] = allocation();
  const sku = { colorId, sizeId };
  // Two lines of one colour and size, with 1 and 2 pieces: the total is 3, and `allocation` merges
  // them into one row of 3.
  const colorSizeDetails = [1, 2].map((num) => ({ ...sku, num }));
  const { handBack } = await scanned({ previewItem: { colorSizeDetails }, data: [] });
  expect(handBack.totalInvNum).toBe(3);
  // The bill has the same colour and size twice.
  expect(handBack.allocation).toEqual([{ ...sku, stockNum: 3 }]);
  // Nothing was allocated by hand yet, so there is no pending change and the key itself is absent.
  expect(handBack.scanGoodsEditResult()).not.toHaveProperty('allocationChange');
  handBack.allocate(allocation());
  const onAddSuccess = vi.fn();
  handBack.deliverScanGoodsEditResult({}, onAddSuccess);
  // The first delivery consumes the change after handing it over, so this one has none to send.
  handBack.deliverScanGoodsEditResult({}, onAddSuccess);
  const changes = onAddSuccess.mock.calls.map(([result]) => result.allocationChange);
  expect(changes).toEqual([{ kind: 'replace', items: allocation() }, undefined]);
});

test("a wholesaler's goods come with his colours, and with the prices of the stock-in", async () => {
  const [first] = detail.spuBarcodes ?? [];
  const line = { ...first, color: '黑色', size: 'M', num: 4 };
  // Answers one call only; a second call would reach the real method.
  vi.spyOn(GoodsApi, 'fetchLocalCopy').mockResolvedValueOnce({ code: 0, msg: '', data: detail });
  const store = new GoodsEditStore({ type: 'add', isWrStockInDetail: true });
  await store.loadWrGoodsData({ suppId: 1 }, { stdprice1: 66 }, [], [line]);
  expect(store.colors.map(({ codeValue }) => codeValue)).toEqual([first.colorId]);
  expect(store.getPropertyFormValue('stdprice1')).toBe(66);
  expect(store.getPropertyFormValue('purPrice')).toBe(0);
  // Outside a scan the total comes from the wholesaler's lines, here the single one with 4 pieces.
  expect([store.barCodes.size, store.handBack.totalInvNum]).toEqual([0, 4]);
  const rows = store.layout.goodsUIDataSource.map(({ key }) => key);
  expect(rows).toContain('invAllocation');
  expect(rows).not.toContain('storageGroup');
});

test("a supplier's barcode serves where there is none", () => {
  // Size 2 has an empty barcode and takes "their 0"; size 3 keeps "own" although the supplier has
  // "their 1" for it.
  const own = [
    { colorId: 1, sizeId: 2, barcode: '' },
    { colorId: 1, sizeId: 3, barcode: 'own' },
  ];
  const theirs = own.map((row, index) => ({ ...row, barcode: `their ${index}` }));
  const barcodes = GoodsHandBack.withSupplierBarcodes(own, theirs).map(({ barcode }) => barcode);
  expect(barcodes).toEqual(['their 0', 'own']);
});
