/*
 * Takes goods from the shared catalogue through the editor into a test shop, then asks that shop
 * what it has stored. The cases follow a barcode or a photographed label from the lookup through
 * the import to the saved style, and check that the stock goes along with it, also when a request
 * fails. They share one shop and its stores, so the setup runs once, and spies are taken off after
 * each case.
 */
import '../../../core/saving/watchChanges';
import { afterEach, beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { ask, openTestShop } from '../../../bill/testShop';
import type { EventNews } from '../../../core/events/EventBus';
import { EventBus } from '../../../core/events/EventBus';
import { EventTypes } from '../../../core/events/EventTypes';
import { stores } from '../../../core/stores';
import { HomeFiguresStore } from '../../../home/HomeFiguresStore';
import { ShopManageStore } from '../../../staff/shops/ShopManageStore';
import { GoodsApi } from '../../GoodsApi';
import { GoodsEditStore } from '../GoodsEditStore';
import { GoodsInventoryManagerStore } from '../stock/GoodsInventoryManagerStore';
import { GoodsEditCloudImportStore } from './GoodsEditCloudImportStore';

beforeAll(async () => {
  await openTestShop();
  stores.shopManageStore = new ShopManageStore();
  stores.homeFigures = new HomeFiguresStore();
  await stores.commonStore.getNoSizeColorItem();
});
afterEach(() => vi.restoreAllMocks());

test('a national barcode fills the editor of new goods', async () => {
  const found = new GoodsEditCloudImportStore('6901234567892');
  await found.load();
  expect(found.parseResult.name).toBe('纯棉圆领短袖T恤');
  const editor = new GoodsEditStore({ type: 'add' });
  await editor.load();
  await editor.addWithGbCode((await found.importGoods()).data);
  expect(editor.getPropertyFormValue('name')).toBe('纯棉圆领短袖T恤');
  // The one code arrives twice: as a property of the style and as its single barcode.
  expect(editor.getPropertyFormValue('gbCode')).toBe('6901234567892');
  expect([...editor.barCodes.values()].map(({ barcode }) => barcode)).toEqual(['6901234567892']);
});

test('a barcode that nobody knows is refused, and says so', async () => {
  await expect(new GoodsEditCloudImportStore('1').load()).rejects.toThrow('没有此条码');
});

test.each([
  ['a national barcode', '6920000000012'],
  ['a photographed label', '6930000000028'],
])('the pieces of goods from %s are in stock at once', async (source, code) => {
  const found = new GoodsEditCloudImportStore(code);
  await found.load();
  const goods = await found.importGoods();
  const isScanLabel = source.includes('label');
  // For a label the goods come from getPreviewSpu and not through addWithGbCode, so this answer
  // has to be in place before the editor loads.
  if (isScanLabel) vi.spyOn(GoodsApi, 'getPreviewSpu').mockResolvedValueOnce(goods);
  const editor = new GoodsEditStore({ type: 'add', isScanLabel });
  await editor.load();
  editor.setProperty('rem', '橱窗');
  editor.stock.setSingle(5);
  editor.pictures.load({ docId: 'goods-bag-b98d62' });
  // Called after the remark, the stock and the picture were entered, so the checks below also
  // prove that taking goods over keeps all three.
  if (!isScanLabel) await editor.addWithGbCode(goods.data);
  const { val: id } = await editor.saving.save();
  const saved = ask('vx-dres-fetchGoodsDetails', { id });
  expect(saved.spuStockNum).toMatchObject([{ stockNum: 5 }]);
  expect(saved.spuExtraDto).toMatchObject({ rem: '橱窗', docId: 'goods-bag-b98d62' });
});

/** The editor of a photographed style that the shop hasn't got yet. */
async function openLabel(fields = {}) {
  const found = new GoodsEditCloudImportStore('6930000000028');
  await found.load();
  const { data } = await found.importGoods();
  // Fields given by a test win over those of the catalogue: { tenantSpuId: undefined } makes a
  // style without that id.
  const answer = { data: { ...data, ...fields } };
  vi.spyOn(GoodsApi, 'getPreviewSpu').mockResolvedValueOnce(answer as never);
  const editor = new GoodsEditStore({ type: 'add', isScanLabel: true });
  await editor.load();
  editor.barCodes.clear();
  const refreshInv = (event: EventNews['REFRESH_GOODS_INV']) => editor.stock.refreshInv(event);
  EventBus.on(EventTypes.REFRESH_GOODS_INV, refreshInv);
  // The bus outlives the test, so the very function that was put on it has to be taken off.
  onTestFinished(() => EventBus.off(EventTypes.REFRESH_GOODS_INV, refreshInv));
  return editor;
}

function openStock(editor: GoodsEditStore) {
  const { colorId, sizeId } = editor.uniformSku;
  const only = (codeValue: number) => [{ codeValue, codeName: '', name: '' }];
  return new GoodsInventoryManagerStore({
    type: editor.type,
    tenantSpuId: editor.goodsId,
    colors: only(colorId),
    sizes: only(sizeId),
    inventoryList: [...editor.storages.values()],
    forceSaveGoods: true,
    // A failed save resolves to undefined here instead of rejecting, and the stock page then
    // answers false from its own save().
    saveGoods: (stay) => editor.saving.save(stay).catch(() => undefined),
  });
}

const stockOf = ({ goodsId }: GoodsEditStore) =>
  ask('vx-dres-fetchGoodsDetails', { id: goodsId }).spuStockNum;

test('what there is of a photographed style is saved with it, and can’t fail on its own', async () => {
  const editor = await openLabel();
  const stockPage = openStock(editor);
  stockPage.numbers.change(5);
  // A stock adjustment by itself would fail now, so the 5 pieces in the shop show that the number
  // doesn't depend on one.
  vi.spyOn(GoodsApi, 'adjustInv').mockRejectedValueOnce(new Error('忙'));
  expect(await stockPage.save()).toBe(true);
  expect(stockOf(editor)).toMatchObject([{ stockNum: 5 }]);
});

test('the stock of a photographed style counts as saved only once the style is', async () => {
  const editor = await openLabel({ tenantSpuId: undefined });
  const first = openStock(editor);
  first.numbers.change(5);
  vi.spyOn(GoodsApi, 'saveGoods').mockRejectedValueOnce(new Error('忙'));
  // The entries are worked out from left to right: hasChanges is read after the failed save has
  // ended.
  expect([await first.save(), first.hasChanges]).toEqual([false, true]);
  // Whoever leaves the page now is told that its numbers will be lost.
  const second = openStock(editor);
  // The new page starts from the editor's storages, so a sum of 0 shows that the failed save left
  // no 5 behind in them. The rejection was meant for one call, and the next save gets through.
  expect(second.numbers.sumOf()).toBe(0);
  second.numbers.change(5);
  expect(await second.save()).toBe(true);
  expect(stockOf(editor)).toMatchObject([{ stockNum: 5 }]);
});

test('another barcode takes back what the former one brought, and nothing that was entered', async () => {
  // Promise.all keeps the order of the codes, so the shirt comes first whichever answer is faster.
  const [shirt, scarf] = await Promise.all(
    ['6901234567892', '6920000000012'].map(async (code) => {
      const found = new GoodsEditCloudImportStore(code);
      await found.load();
      return (await found.importGoods()).data;
    }),
  );
  const editor = new GoodsEditStore({ type: 'add' });
  await editor.load();
  editor.setProperty('rem', '橱窗');
  editor.pictures.load({ docId: 'goods-bag-b98d62' });
  const drawn = { docId: 'goods-top-d9a441,goods-top-b98d62', season: 2 };
  await editor.addWithGbCode({ ...shirt, spuExtraDto: { ...shirt.spuExtraDto, ...drawn } });
  // Two pictures of the catalogue and the one entered before make three; after the scarf the
  // entered one alone is left.
  expect(editor.pictures.photos).toHaveLength(3);
  expect(editor.getPropertyFormValue('season')).toBe(2);
  await editor.addWithGbCode(scarf);
  expect(editor.pictures.form.docId).toBe('goods-bag-b98d62');
  expect(editor.getPropertyFormValue('season')).toBeUndefined();
  expect(editor.getPropertyFormValue('rem')).toBe('橱窗');
});
