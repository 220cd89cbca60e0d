import type { GoodsEditStore } from './GoodsEditStore';

const codes = (specs: readonly { codeValue: number }[]) => specs.map(({ codeValue }) => codeValue);

/** Everything that one can enter, as a text: two of them tell whether something was changed. */
export function captureGoodsEditDraft(store: GoodsEditStore): string {
  const { properties, barCodes, storages, stashPrices, skuInvWarnings, handBack, pictures } = store;
  return JSON.stringify([
    [...properties].map(([key, { codeValue }]) => [key, codeValue ?? '']).sort(),
    ...[codes(store.colors), codes(store.sizes), skuInvWarnings],
    [...barCodes].map(([key, { barcode }]) => [key, barcode]),
    [...storages].map(([key, { stockNum }]) => [key, stockNum]),
    [...stashPrices],
    [...handBack.invAllocationMap].map(([key, { stockNum }]) => [key, stockNum]),
    pictures.imageOrVideo.map(({ key }) => key),
  ]);
}
