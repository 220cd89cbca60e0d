import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { stores } from '../../core/stores';
import { searchFor } from '../../core/texts/searchable';
import type { AuthorisedShop, ShopManageStore } from './ShopManageStore';
import { shopApi } from './shopApi';

const ids = (shops: readonly AuthorisedShop[]) => shops.map(({ id }) => id).join();

/** The shops to which the user can go, as he searches or sorts them. */
export class ShopOrder {
  searchToken = '';
  isSorting = false;
  /** The new order while the server takes it. */
  private dropped?: AuthorisedShop[] = undefined;

  constructor(private readonly store: ShopManageStore) {
    makeAutoObservable<ShopOrder, 'store' | 'dropped'>(
      this,
      { store: false, dropped: observableRef },
      { autoBind: true },
    );
  }

  get all() {
    return this.dropped ?? this.store.list;
  }

  get shown() {
    if (this.isSorting) return this.all;
    const isFound = searchFor(this.searchToken);
    const found = this.all.filter(({ name, namePy, nameShort, vxCaption }) =>
      isFound(name, namePy, nameShort, vxCaption?.addrId),
    );
    return [...found.filter(({ checked }) => checked), ...found.filter(({ checked }) => !checked)];
  }

  setSearchToken(text: string) {
    this.searchToken = text;
  }

  setSorting(isSorting: boolean) {
    this.isSorting = isSorting;
  }

  /** Gives false when nothing was moved. Otherwise all lists follow, or show the server's order again. */
  async save(shops: AuthorisedShop[]) {
    if (ids(shops) === ids(this.all)) return false;
    this.dropped = shops;
    try {
      const order = shops.map(({ id, unitId }) => ({ shopId: id, unitId }));
      await shopApi.saveShopOrder({ jsonParam: order });
      this.store.takeOrder(shops);
      const { commonStore } = stores;
      runInAction(() => {
        commonStore.shops = shops
          .filter(({ unitId }) => unitId === commonStore.unitId)
          .map(({ id, unitId, name }) => ({ id, unitId, name })) as typeof commonStore.shops;
      });
      return true;
    } catch (error) {
      this.store.forgetList();
      await this.store.getShopList();
      throw error;
    } finally {
      runInAction(() => {
        this.dropped = undefined;
      });
    }
  }
}
