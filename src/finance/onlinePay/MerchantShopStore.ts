/*
 * Holds the shops of one merchant with their ticks, and saves the chosen ids as one list. Reading
 * fills shopList and gives SharedSetting the form to compare with; toggling replaces the list, and
 * saving sends the form derived from it.
 */
import { makeAutoObservable, observableRef } from 'mobx';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { SharedSetting } from '../../core/saving/SharedSetting';
import { t } from '../../core/texts/i18n';
import type { Params } from '../../net/NetClient';
import type { Rows } from '../../net/operation';
import { merchantApi } from './merchantApi';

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
  private readonly loads = new NewestRequest();
  private readonly setting = new SharedSetting<{ shopIds: number[] }>({
    // Reads through a second store, so that fetching the present state doesn't overwrite the ticks
    // in this one.
    readAnew: async () => {
      const now = new MerchantShopStore(this.merchantId);
      await now.getMerchantShopList();
      return now.form;
    },
    send: ({ shopIds }) =>
      merchantApi.saveShops({ jsonParam: { subMerchantId: this.merchantId, shopIds } }),
    textOf: () => t('shopsOfMerchant'),
  });

  constructor(readonly merchantId: number) {
    // shopList is observed by reference: screens notice a new array, but not a change inside the
    // old one.
    makeAutoObservable<MerchantShopStore, 'loads' | 'setting'>(this, {
      shopList: observableRef,
      loads: false,
      setting: false,
    });
  }

  /**
   * Locked shops are left out. With shop 4 chosen, 7 locked and 9 free, the form is { shopIds: [4]
   * }. The ids keep the list's order, so ticking a shop and unticking it gives the same form
   * again.
   */
  private get form() {
    const chosen = this.shopList.filter(({ useFlag }) => useFlag === UseFlag.CHOSEN);
    return { shopIds: chosen.map(({ id }) => id) };
  }

  get hasChanges() {
    return this.setting.isChanged(this.form);
  }

  getMerchantShopList(filters: Params = {}) {
    const request = merchantApi.listShops({ subMerchantId: this.merchantId, ...filters });
    return this.loads.apply(request, ({ data }) => {
      this.shopList = (data as Rows<MerchantShop>).rows ?? [];
      // Must follow the assignment of shopList, from which form is computed; before it, the old
      // ticks would be taken for the saved ones.
      this.setting.opened(this.form);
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
    await this.setting.save(this.form);
  }
}
