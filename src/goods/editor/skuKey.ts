import { PRICE_FIELDS, type PriceField, type SkuId } from './GoodsDetail';

/** By this the editor's maps know a colour and size. */
export const skuKey = ({ colorId, sizeId }: SkuId) => `${colorId}_${sizeId}`;

/** The key of one price of a colour and size: 0 is the purchase price, 1 to 5 are the sale prices. */
export const skuPriceKey = (field: PriceField, sku: SkuId) =>
  `${PRICE_FIELDS.indexOf(field)}_${skuKey(sku)}`;
