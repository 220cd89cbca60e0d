import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { NewestRequest } from '../../core/NewestRequest';
import type { Params } from '../../net/NetClient';
import type { Rows } from '../../net/operation';
import { RequestSvc } from '../../net/RequestSvc';

export const UseFlag = { FREE: 0, CHOSEN: 1, LOCKED: 2 } as const;

export interface MerchantShop {
  id: number;
  name: string;
  useFlag?: number;
  /** Why it can't be chosen. */
  note?: string;
}

/** Which shops collect through a merchant. */
export class MerchantShopStore {
  shopList: MerchantShop[] = [];
  /** Nothing can be saved before: the merchant would lose all his shops. */
  isLoaded = false;
  /** As the server has it. */
  private served: number[] = [];
  private readonly loads = new NewestRequest();

  constructor(readonly merchantId: number) {
    makeAutoObservable<MerchantShopStore, 'loads'>(this, { shopList: observableRef, loads: false });
  }

  private get chosen() {
    return this.shopList.filter(({ useFlag }) => useFlag === UseFlag.CHOSEN).map(({ id }) => id);
  }

  get hasChanges() {
    return this.chosen.join() !== this.served.join();
  }

  getMerchantShopList(filters: Params = {}) {
    const request = RequestSvc.getMerchantShopList({ subMerchantId: this.merchantId, ...filters });
    return this.loads.apply(request, ({ data }) => {
      this.shopList = (data as Rows<MerchantShop>).rows ?? [];
      this.served = this.chosen;
      this.isLoaded = true;
    });
  }

  toggleChecked(id: number) {
    this.shopList = this.shopList.map((shop) => {
      if (shop.id !== id || shop.useFlag === UseFlag.LOCKED) return shop;
      const isChosen = shop.useFlag === UseFlag.CHOSEN;
      return { ...shop, useFlag: isChosen ? UseFlag.FREE : UseFlag.CHOSEN };
    });
  }

  async saveUseShop() {
    if (!this.isLoaded) throw new Error('The shops of the merchant are not known yet');
    const shopIds = this.chosen;
    await RequestSvc.saveMerchantUseShop({
      jsonParam: { subMerchantId: this.merchantId, shopIds },
    });
    runInAction(() => {
      this.served = shopIds;
    });
  }
}
