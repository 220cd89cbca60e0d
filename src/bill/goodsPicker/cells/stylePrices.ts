import { GoodsItem } from '../../../db/GoodsItem';
import { SkuQuery } from '../../../db/SkuQuery';
import type { PickerEditorStore } from '../PickerEditorStore';

/** The colours and sizes of a style that have prices of their own. */
export async function pricedVariants(style: GoodsItem): Promise<GoodsItem[]> {
  if (!style.priceBySku || style.colorID !== undefined) return [];
  const skus = await SkuQuery.getSKUItemsWithSPUId(style.tenantSpuId);
  return skus.map((skuItem) =>
    GoodsItem.copy(style, { skuItem, colorID: skuItem.colorId, sizeID: skuItem.sizeId }),
  );
}

/** What the goods cost on the bill: the lowest and the highest price, or the only one. */
export function priceSpan(store: PickerEditorStore, item: GoodsItem, variants: GoodsItem[]) {
  const prices = (variants.length ? variants : [item]).map((goods) => store.getPrice(goods));
  return [...new Set([Math.min(...prices), Math.max(...prices)])];
}
