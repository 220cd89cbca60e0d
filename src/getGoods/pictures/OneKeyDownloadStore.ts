import { PlatformListStore } from '../PlatformListStore';
import type { SupplierPlatformStore } from '../SupplierPlatformStore';
import type { SuppliedStyle } from '../supplierPlatform';

/** The goods that wholesalers show, of one of them or of all. */
export class OneKeyDownloadStore extends PlatformListStore<SuppliedStyle> {
  constructor(
    platform: SupplierPlatformStore,
    supplier: { epid?: number; sn?: string; shopid?: number },
  ) {
    super(platform, 'vx-mp-styleList', supplier);
    this.cellKey = 'styleId';
  }
}
