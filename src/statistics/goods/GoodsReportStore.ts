import { action, makeObservable, observable, observableRef, runInAction } from 'mobx';
import type { SlideFilterItem } from '../../components/filter/SlideFilterItem';
import { ListBaseStore, type ListParams } from '../../components/list/ListBaseStore';
import { loadShopItems, type ShopItem, shopFilter, shopIdsField } from '../shopFilter';
import { type GoodsReportValues, goodsReportParams } from './goodsReportFilters';

/** Goods with their figures, searched, sorted and narrowed, also to some of the shops. */
export abstract class GoodsReportStore<Row> extends ListBaseStore<Row> {
  searchToken = '';
  slideFilterParams: ListParams = {};
  protected shopItems: ShopItem[] = [];

  constructor(
    public shopId: string,
    public orderBy: string,
    public orderByDesc = true,
  ) {
    super();
    makeObservable<this, 'shopItems'>(this, {
      orderBy: observable,
      orderByDesc: observable,
      searchToken: observable,
      slideFilterParams: observableRef,
      shopId: observable,
      shopItems: observableRef,
      updateSort: action,
      setSearchToken: action,
      slideFilterChanged: action,
    });
  }

  abstract get sortDataSource(): { key: string; displayName: string }[];
  abstract get slideFilterDataSource(): SlideFilterItem[];
  abstract get sumBarItems(): { key: string; name: string; value: string }[];

  /** The list is complete without the choice of shops. */
  async loadShops() {
    const shops = await loadShopItems();
    runInAction(() => {
      this.shopItems = shops;
    });
  }

  updateSort(key: string) {
    this.orderByDesc = this.orderBy !== key || !this.orderByDesc;
    this.orderBy = key;
  }

  setSearchToken(text: string) {
    this.searchToken = text.trim();
  }

  /** Where there is no choice of shops, the opener's stays. */
  slideFilterChanged({ shopId, ...values }: GoodsReportValues) {
    if (this.shopItems.length) this.shopId = shopFilter(shopId);
    this.slideFilterParams = goodsReportParams(values);
  }

  override formData(): ListParams {
    return {
      jsonParam: {
        searchToken: this.searchToken,
        ...this.slideFilterParams,
        ...shopIdsField(this.shopId),
      },
      orderBy: `${this.orderBy} ${this.orderByDesc ? 'desc' : 'asc'}`,
    };
  }
}
