import { action, computed, makeObservable, observable, observableRef } from 'mobx';
import type { SlideFilterItem } from '../../components/filter/SlideFilterItem';
import { ListBaseStore, type ListParams } from '../../components/list/ListBaseStore';
import { stores } from '../../core/stores';
import type { GoodsReportValues } from '../goods/goodsReportFilters';
import { ALL_SHOPS } from '../shopFilter';
import { seesOtherStock, stockFilterParams, stockFilters } from './stockFilters';

/** A list of goods with their stock, searched and narrowed. */
export abstract class StockListStore<Row> extends ListBaseStore<Row> {
  searchToken = '';
  filterParams: ListParams = {};

  /** The shop that the list begins with. */
  constructor(private readonly firstShop = ALL_SHOPS) {
    super();
    if (firstShop !== ALL_SHOPS) this.filterParams = { shopId: firstShop };
    makeObservable(this, {
      searchToken: observable,
      filterParams: observableRef,
      slideFilterDataSource: computed,
      setSearchToken: action,
      slideFilterChanged: action,
    });
  }

  protected get bySku() {
    return false;
  }

  get slideFilterDataSource(): SlideFilterItem[] {
    return stockFilters({ shopId: this.firstShop, bySku: this.bySku });
  }

  /** Only what differs from how the list began. */
  get slideFilterParams(): ListParams {
    const { shopId = ALL_SHOPS, ...others } = this.filterParams;
    return { ...others, ...(String(shopId) !== this.firstShop && { shopId }) };
  }

  slideFilterChanged(values: GoodsReportValues) {
    this.filterParams = stockFilterParams(values);
  }

  setSearchToken(text: string) {
    this.searchToken = text.trim();
  }

  /** None for all shops. */
  get shopId(): number | string | undefined {
    return seesOtherStock() ? this.filterParams.shopId : stores.commonStore.shopId;
  }

  override formData(): ListParams {
    const { searchToken, filterParams, shopId } = this;
    const { shopId: _chosen, ...others } = filterParams;
    return {
      flag: 1,
      ...others,
      ...(searchToken && { searchToken }),
      ...(shopId && { shopId }),
    };
  }
}
