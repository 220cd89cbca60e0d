import { makeAutoObservable, observableRef } from 'mobx';
import { NewestRequest } from '../../core/loading/NewestRequest';
import type { SupplierPlatformStore } from '../SupplierPlatformStore';
import type { StylePictures, SupplierShop } from '../supplierPlatform';
import { PictureDownload } from './PictureDownload';

export interface PicturesOf {
  /** One style, or all that came with a bill. */
  styleId?: number;
  billId?: number;
}

/** All pictures of a style, or of a delivery. */
export class SupplierPicturesStore {
  shop: SupplierShop = {};
  styles: StylePictures[] = [];
  readonly download: PictureDownload;
  private readonly reads = new NewestRequest();

  constructor(
    private readonly platform: SupplierPlatformStore,
    private readonly asked: PicturesOf,
  ) {
    platform.pictures ??= new PictureDownload();
    this.download = platform.pictures;
    makeAutoObservable<SupplierPicturesStore, 'platform' | 'asked' | 'reads'>(this, {
      shop: observableRef,
      styles: observableRef,
      download: false,
      platform: false,
      asked: false,
      reads: false,
    });
  }

  load() {
    const { styleId, billId } = this.asked;
    const answer = this.platform.ask<{ shop?: SupplierShop; rows?: StylePictures[] }>(
      'vx-mp-stylePics',
      { styleId, billId },
    );
    return this.reads.apply(answer, ({ data }) => {
      this.shop = data.shop ?? {};
      this.styles = data.rows ?? [];
    });
  }
}
