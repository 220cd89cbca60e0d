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

/** The lowest and the highest price, or the only one. */
type Span = [lowest: number, highest?: number];

const spanOf = (prices: number[]) =>
  [...new Set([Math.min(...prices), Math.max(...prices)])] as Span;

/** What a piece costs on this bill today, and what its list price is. */
export function priceSpans(store: PickerEditorStore, item: GoodsItem, variants: GoodsItem[]) {
  const pieces = (variants.length ? variants : [item]).map((goods) => store.goodsDetailItem(goods));
  return {
    now: spanOf(pieces.map(({ roundRealPrice }) => roundRealPrice)),
    listed: spanOf(pieces.map(({ price }) => price)),
  };
}
