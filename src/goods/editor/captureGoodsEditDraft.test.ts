import { runInAction } from 'mobx';
import { expect, test } from 'vitest';
import { QrStore } from './barcodes/QrStore';
import { captureGoodsEditDraft } from './captureGoodsEditDraft';
import { GoodsEditStore } from './GoodsEditStore';
import { skuKey } from './skuKey';
import { StockBoundsStore } from './stock/StockBoundsStore';

const spec = (codeValue: number) => ({ codeValue, name: '', codeName: '' });
const [colors, sizes] = [
  [spec(1), spec(2)],
  [spec(7), spec(8)],
];
const sku = (colorId: number, sizeId: number) => ({ colorId, sizeId });

test('barcodes and warnings that were looked at and confirmed are no change', () => {
  const store = new GoodsEditStore({ type: 'edit', goodsId: 5 });
  // A size that came later stands last, and one has no code.
  const barcodes = [
    { ...sku(1, 7), barcode: 'a' },
    { ...sku(2, 7), barcode: 'b' },
    { ...sku(1, 8), barcode: 'c' },
    { ...sku(2, 8), barcode: '' },
  ];
  const warning = { ...sku(2, 7), invWarningLower: 2, invWarningUpper: 9 };
  runInAction(() => {
    store.barCodes.replace(barcodes.map((row) => [skuKey(row), row]));
    store.skuInvWarnings = [warning];
  });
  const before = captureGoodsEditDraft(store);

  const codes = new QrStore(colors, sizes, barcodes);
  const warnings = new StockBoundsStore();
  warnings.fill(colors, sizes, [warning]);
  runInAction(() => {
    store.barCodes.replace(codes.confirm().map((row) => [skuKey(row), row]));
    store.skuInvWarnings = warnings.confirm();
  });
  expect(captureGoodsEditDraft(store)).toBe(before);

  runInAction(() => {
    store.skuInvWarnings = [];
  });
  expect(captureGoodsEditDraft(store)).not.toBe(before);
});
