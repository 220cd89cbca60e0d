import type { GoodsEditStore } from './GoodsEditStore';
import { skuKey } from './skuKey';

const codes = (specs: readonly { codeValue: number }[]) => specs.map(({ codeValue }) => codeValue);

/** The stock that somebody typed: what the server told of sales and corrections is no change. */
function typedStock({ type, storages, originalData }: GoodsEditStore) {
  const loaded = type === 'add' ? [] : (originalData?.spuStockNum ?? []);
  const known = new Map(loaded.map((row) => [skuKey(row), row.stockNum]));
  return [...storages]
    .map(([key, { stockNum }]) => [key, stockNum] as const)
    .filter(([key, stockNum]) => stockNum !== (known.get(key) ?? 0));
}

/** Everything that one can enter, as a text: two of them tell whether something was changed. */
export function captureGoodsEditDraft(store: GoodsEditStore): string {
  const { properties, barCodes, stashPrices, skuInvWarnings, handBack, pictures } = store;
  return JSON.stringify([
    [...properties].map(([key, { codeValue }]) => [key, codeValue ?? '']).sort(),
    codes(store.colors),
    codes(store.sizes),
    // Their pages hand back every colour and size in an order of their own, also where nothing is.
    skuInvWarnings
      .filter(({ invWarningLower, invWarningUpper }) => invWarningLower || invWarningUpper)
      .map((row) => [skuKey(row), row.invWarningLower, row.invWarningUpper])
      .sort(),
    [...barCodes].flatMap(([key, { barcode }]) => (barcode ? [[key, barcode]] : [])).sort(),
    typedStock(store),
    [...stashPrices],
    [...handBack.invAllocationMap].map(([key, { stockNum }]) => [key, stockNum]),
    pictures.imageOrVideo.map(({ key }) => key),
  ]);
}
