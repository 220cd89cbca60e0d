import type { GetGoodsV3Store } from '../GetGoodsV3Store';
import { PlatformListStore } from '../PlatformListStore';
import type { SuppliedStyle } from '../supplierPlatform';

/** The goods that wholesalers show, of one of them or of all. */
export class OneKeyDownloadStore extends PlatformListStore<SuppliedStyle> {
  constructor(
    platform: GetGoodsV3Store,
    supplier: { epid?: number; sn?: string; shopid?: number },
  ) {
    super(platform, 'vx-mp-styleList', supplier);
    this.cellKey = 'styleId';
  }
}
