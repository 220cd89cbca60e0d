import { action, makeObservable, observable, observableRef, runInAction } from 'mobx';
import type { SlideFilterItem } from '../../components/filter/SlideFilterItem';
import { ListBaseStore, type ListParams } from '../../components/list/ListBaseStore';
import { loadInBackground } from '../../core/loading/loadAgain';
import { saveParameter } from '../../core/parameters/saveParameter';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { spaced } from '../../core/texts/punctuation';
import { inUnits } from '../../core/texts/unitText';
import type { RestingGoods } from '../reportRows';
import { StatisticsApi } from '../StatisticsApi';
import { firstShops, loadShopItems, type ShopItem, shopFilter, shopIdsField } from '../shopFilter';
import { GoodUnsalableAnalyseOrderMode } from '../statisticsConstants';
import {
  type GoodsReportValues,
  goodsReportFilters,
  goodsReportParams,
  shopFilters,
} from './goodsReportFilters';

const { byUnsalableDays, byLastSalesDate, byMarketDays } = GoodUnsalableAnalyseOrderMode;

/** Goods that lie in the shop and haven't sold for too long. */
export class GoodUnsalableAnalyseStore extends ListBaseStore<RestingGoods> {
  orderBy: string = byUnsalableDays;
  orderByDesc = true;
  searchToken = '';
  slideFilterParams: ListParams = {};
  shopId: string;
  private readonly openersShops: string;
  private shopItems: ShopItem[] = [];

  constructor({ shopId = firstShops() }: { shopId?: string | number } = {}) {
    super();
    this.shopId = String(shopId || firstShops());
    this.openersShops = this.shopId;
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

  get unsalableWarningDays() {
    return Number(stores.commonStore.businessParams.unsalable_warning_days) || 30;
  }

  /** After a change the list is another one. */
  async onUnsalableWarningDaysChange(days: number) {
    await saveParameter('unsalable_warning_days', days);
    await loadInBackground(() => this.reload());
  }

  /** The list is complete without the choice of shops. */
  async loadShops() {
    const shops = await loadShopItems();
    runInAction(() => {
      this.shopItems = shops;
    });
  }

  get sortDataSource() {
    return [
      { key: byUnsalableDays, displayName: t('unsalableDays') },
      { key: byLastSalesDate, displayName: t('lastSaleDate') },
      { key: byMarketDays, displayName: t('daysOnShelves') },
    ];
  }

  updateSort(key: string) {
    this.orderByDesc = this.orderBy !== key || !this.orderByDesc;
    this.orderBy = key;
  }

  setSearchToken(text: string) {
    this.searchToken = text.trim();
  }

  get slideFilterDataSource(): SlideFilterItem[] {
    return [...shopFilters(this.shopItems, this.openersShops), ...goodsReportFilters()];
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

  executeRequest(params: ListParams) {
    return StatisticsApi.fetchUnsalableGoods(params);
  }

  get sumBarItems() {
    const { stockNum = 0 } = this.sumInfo;
    return [
      { key: 'goods', name: t('unsalableGoods'), value: spaced(this.total, t('dress')) },
      {
        key: 'stock',
        name: t('allStockNum'),
        value: inUnits(stockNum, stores.goodPropsStore.defUnit),
      },
    ];
  }
}
