import { GoodsItem } from '../../db/GoodsItem';
import { SkuQuery } from '../../db/SkuQuery';
import { goodsKeyOf } from '../editor/styleMap';
import { loadColorSizes } from './ColorSizeItem';

/** The same goods in each colour, or in each size, that they come in. */
export async function readGoodsBy(spec: 'color' | 'size', goodsItem: GoodsItem) {
  const { spuID, priceBySku } = goodsItem;
  const [{ colors, sizes }, skus] = await Promise.all([
    loadColorSizes(goodsItem),
    priceBySku ? SkuQuery.getSKUItemsWithSPUId(spuID) : [],
  ]);
  const variants =
    spec === 'color'
      ? colors.map(({ ID: colorID, name: colorName }) => ({ colorID, colorName }))
      : sizes.map(({ ID: sizeID, name: sizeName }) => ({ sizeID, sizeName }));
  const goods = variants.map((variant) => {
    const { key } = GoodsItem.copy(goodsItem, variant);
    const skuItem = skus.find((sku) => goodsKeyOf(sku) === key);
    return GoodsItem.copy(goodsItem, { ...variant, skuItem });
  });
  // Where they have prices of their own, those without one aren't sold.
  return skus.length ? goods.filter(({ skuItem }) => skuItem) : goods;
}
