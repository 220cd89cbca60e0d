import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { ask, openTestShop } from '../../../bill/testShop';
import { EventBus } from '../../../core/EventBus';
import { EventTypes } from '../../../core/EventTypes';
import type { Json } from '../../../core/Json';
import { stores } from '../../../core/stores';
import { IndexStore } from '../../../home/IndexStore';
import { ShopManageStore } from '../../../staff/shops/ShopManageStore';
import { GoodsApi } from '../../GoodsApi';
import { GoodsEditStore } from '../GoodsEditStore';
import { GoodsInventoryManagerStore } from '../stock/GoodsInventoryManagerStore';
import { GoodsEditCloudImportStore } from './GoodsEditCloudImportStore';

beforeAll(async () => {
  await openTestShop();
  stores.shopManageStore = new ShopManageStore();
  stores.indexStore = new IndexStore();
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
  expect(editor.getPropertyFormValue('gbCode')).toBe('6901234567892');
  expect([...editor.barCodes.values()].map(({ barcode }) => barcode)).toEqual(['6901234567892']);
});

test('an unknown one says so', async () => {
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
  if (isScanLabel) vi.spyOn(GoodsApi, 'getPreviewSpu').mockResolvedValueOnce(goods);
  const editor = new GoodsEditStore({ type: 'add', isScanLabel });
  await editor.load();
  editor.setProperty('rem', '橱窗');
  editor.stock.setSingle(5);
  editor.pictures.load({ docId: 'goods-bag-b98d62' });
  if (!isScanLabel) await editor.addWithGbCode(goods.data);
  const { val: id } = await editor.saving.save();
  const saved = ask('vx-dres-fetchGoodsDetails', { id });
  expect(saved.spuStockNum).toMatchObject([{ stockNum: 5 }]);
  expect(saved.spuExtraDto).toMatchObject({ rem: '橱窗', docId: 'goods-bag-b98d62' });
});

test('what there is of a photographed style is saved with it, and can’t fail on its own', async () => {
  const found = new GoodsEditCloudImportStore('6930000000028');
  await found.load();
  vi.spyOn(GoodsApi, 'getPreviewSpu').mockResolvedValueOnce(await found.importGoods());
  const editor = new GoodsEditStore({ type: 'add', isScanLabel: true });
  await editor.load();
  // The shop has it already.
  editor.barCodes.clear();
  const { colorId, sizeId } = editor.uniformSku;
  const [color, size] = [colorId, sizeId].map((codeValue) => ({
    codeValue,
    codeName: '',
    name: '',
  }));
  const stockPage = new GoodsInventoryManagerStore({
    type: editor.type,
    tenantSpuId: editor.goodsId,
    colors: [color],
    sizes: [size],
    forceSaveGoods: true,
    saveGoods: (stay) => editor.saving.save(stay),
  });
  stockPage.numbers.change(5);
  const refreshInv = (event: Json) => editor.stock.refreshInv(event);
  EventBus.on(EventTypes.REFRESH_GOODS_INV, refreshInv);
  vi.spyOn(GoodsApi, 'adjustInv').mockRejectedValueOnce(new Error('忙'));
  expect(await stockPage.save()).toBe(true);
  EventBus.off(EventTypes.REFRESH_GOODS_INV, refreshInv);
  const { spuStockNum } = ask('vx-dres-fetchGoodsDetails', { id: editor.goodsId });
  expect(spuStockNum).toMatchObject([{ stockNum: 5 }]);
});

test('another barcode takes back what the former one brought, and nothing that was entered', async () => {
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
  expect(editor.pictures.photos).toHaveLength(3);
  expect(editor.getPropertyFormValue('season')).toBe(2);
  await editor.addWithGbCode(scarf);
  expect(editor.pictures.form.docId).toBe('goods-bag-b98d62');
  expect(editor.getPropertyFormValue('season')).toBeUndefined();
  expect(editor.getPropertyFormValue('rem')).toBe('橱窗');
});
