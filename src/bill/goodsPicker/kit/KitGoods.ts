import type { GoodsItem } from '../../../db/GoodsItem';

/** A colour and size that says itself what it is called. */
export interface KitSku {
  colorId: number;
  sizeId: number;
  colorName: string;
  sizeName: string;
}

/** A style in a list of the kit. It may be somebody else's, with codes that the shop doesn't know. */
export interface KitGoods
  extends Pick<GoodsItem, 'tenantSpuId' | 'code' | 'name' | 'unitName'>,
    Partial<Pick<GoodsItem, 'colorIDs' | 'sizeIDs' | 'docId' | 'vxDocCaptions'>> {
  skus?: KitSku[];
}
