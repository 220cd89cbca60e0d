import { makeAutoObservable } from 'mobx';
import { NewestRequest } from '../../core/loading/NewestRequest';
import type { GoodsItem } from '../../db/GoodsItem';
import { GoodsSvc } from '../../db/GoodsSvc';
import { GoodsApi } from '../../goods/GoodsApi';
import { UploadSvc } from '../../net/UploadSvc';

/** Goods that look like the photo. */
export interface FoundGoods {
  tenantSpuId: number;
  localGoodsItem: GoodsItem;
}

/** Finds the shop's goods by a photo; of several photos the newest counts. */
export class AddGoodsByImageStore {
  dataSource: FoundGoods[] = [];
  /** An empty list means that nothing looks like the photo. */
  hasSearched = false;
  private readonly searches = new NewestRequest();

  constructor() {
    makeAutoObservable<AddGoodsByImageStore, 'searches'>(this, { searches: false });
  }

  get isSearching() {
    return this.searches.isRunning;
  }

  /** Gives whether this photo is still the one that counts. */
  async search(photo: string): Promise<boolean> {
    let isShown = false;
    await this.searches.apply(this.find(photo), (found) => {
      this.dataSource = found;
      this.hasSearched = true;
      isShown = true;
    });
    return isShown;
  }

  /** The page is left, or another photo is wanted. */
  stop() {
    this.searches.drop();
  }

  private async find(photo: string): Promise<FoundGoods[]> {
    const docId = await UploadSvc.uploadPicture(photo);
    const { data } = await GoodsApi.findSpuByImage({ jsonParam: { docId } });
    const ids = (data.rows ?? []).map(({ tenantSpuId }) => tenantSpuId);
    if (!ids.length) return [];
    const known = new Map(
      (await GoodsSvc.goodsWithIds(ids)).map((goods) => [String(goods.tenantSpuId), goods]),
    );
    // The device may not have the newest ones yet.
    return ids.flatMap((tenantSpuId) => {
      const localGoodsItem = known.get(String(tenantSpuId));
      return localGoodsItem ? [{ tenantSpuId, localGoodsItem }] : [];
    });
  }
}
