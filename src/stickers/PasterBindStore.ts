import { makeAutoObservable, observableRef } from 'mobx';
import { NewestRequest } from '../core/loading/NewestRequest';
import type { Sticker, StickerShop } from './Sticker';
import { StickerSvc } from './StickerSvc';
import type { StickerOperations } from './stickerOperations';

/** A new sticker, while somebody says where it will lie. */
export class PasterBindStore {
  shops: StickerShop[] = [];
  shop?: StickerShop = undefined;
  /** Its functions are those with which the new one begins. */
  copied?: Sticker = undefined;
  private readonly reads = new NewestRequest();

  constructor(
    readonly code: string,
    private readonly operations: StickerOperations = StickerSvc,
  ) {
    makeAutoObservable<PasterBindStore, 'operations'>(
      this,
      {
        code: false,
        operations: false,
        shops: observableRef,
        shop: observableRef,
        copied: observableRef,
      },
      { autoBind: true },
    );
  }

  load() {
    return this.reads.apply(this.operations.loadShopList(), (shops) => {
      this.shops = shops;
      if (shops.length === 1) this.chooseShop(shops[0]);
    });
  }

  chooseShop(shop?: StickerShop) {
    this.shop = shop;
  }

  copy(sticker?: Sticker) {
    this.copied = sticker;
  }

  async bind() {
    if (!this.shop) return;
    const { code, copied } = this;
    await this.operations.bind({ code, shopId: this.shop.id, fromCode: copied?.code });
  }
}
