import { action, computed, makeObservable, observable, observableRef } from 'mobx';
import type { SlideFilterItem } from '../../components/filter/SlideFilterItem';
import { SlideFilterStore } from '../../components/filter/SlideFilterStore';
import type { ListParams } from '../../components/list/ListBaseStore';
import { AnalyseBaseStore } from '../AnalyseBaseStore';
import type { RankedGoods } from '../reportRows';
import { StatisticsApi } from '../StatisticsApi';
import { GoodStatisticsSaleOrderMode } from '../statisticsConstants';
import {
  type GoodsReportValues,
  goodsReportFilters,
  goodsReportParams,
  shopFilters,
} from './goodsReportFilters';

export enum GoodStatisticsType {
  sales = 'sales',
  unsales = 'unsales',
}

const { byMoney, byNum } = GoodStatisticsSaleOrderMode;
/** Chosen for one table, these hold for the other one too. */
const SHARED = ['season', 'brandId', 'classId', 'classIds'];
const DAYS = ['marketDateGte', 'marketDateLte'];

/** The goods that sold in some days with their figures, or those that lie about. */
export class GoodAnalyseStatisticsStore extends AnalyseBaseStore<RankedGoods> {
  mode: GoodStatisticsSaleOrderMode = byMoney;
  searchToken = '';
  filterParams: ListParams = {};
  /** What was chosen stays when the other table is looked at. */
  readonly panel = new SlideFilterStore();

  constructor(readonly type: GoodStatisticsType) {
    super();
    makeObservable(this, {
      mode: observable,
      searchToken: observable,
      filterParams: observableRef,
      sumItems: computed,
      setSaleOrderMode: action,
      setSearchToken: action,
      slideFilterChanged: action,
    });
  }

  get rowKey() {
    return 'tenantSpuId' as const;
  }

  get isSales() {
    return this.type === GoodStatisticsType.sales;
  }

  /** The order doesn't change the rows, but which of them come first. */
  setSaleOrderMode(mode: GoodStatisticsSaleOrderMode) {
    this.mode = mode;
  }

  get orderBy() {
    return this.mode === byNum ? 'totalNum' : 'totalMoney';
  }

  setSearchToken(text: string) {
    this.searchToken = text.trim();
  }

  get slideFilterDataSource(): SlideFilterItem[] {
    if (this.isSales) return goodsReportFilters().filter(({ key }) => key !== 'marketDate');
    return [...shopFilters(this.shopItems, this.selectedShopIds), ...goodsReportFilters()];
  }

  get slideFilterParams() {
    return this.filterParams;
  }

  slideFilterChanged({ shopId, ...values }: GoodsReportValues) {
    if (shopId) this.setShops(shopId);
    this.filterParams = goodsReportParams(values);
  }

  /** The goods of the other table are narrowed alike. */
  takeChoices({ panel }: GoodAnalyseStatisticsStore) {
    this.slideFilterChanged(this.panel.adopt(panel, this.slideFilterDataSource, SHARED));
  }

  override get scope() {
    const asked = [this.searchToken, this.filterParams, this.selectedShopIds];
    return JSON.stringify(this.isSales ? [...asked, this.jsonParam] : asked);
  }

  private get filters(): ListParams {
    return { ...(this.searchToken && { searchToken: this.searchToken }), ...this.filterParams };
  }

  request({ jsonParam: _own, ...params }: ListParams) {
    if (this.isSales) {
      const order = { orderBy: this.orderBy, orderByDesc: true };
      const jsonParam = { ...this.jsonParam, ...order, ...this.filters };
      return StatisticsApi.fetchGoodsBySales({ ...params, jsonParam });
    }
    const [marketDateStart, marketDateEnd] = DAYS.map((name) => this.filters[name]);
    const others = Object.entries(this.filters).filter(([name]) => !DAYS.includes(name));
    return StatisticsApi.fetchGoodsByLeastSales({
      ...params,
      ...this.getCommonJsonParam(),
      jsonParam: { ...Object.fromEntries(others), marketDateStart, marketDateEnd },
    });
  }

  /** The totals of all that sold. */
  get sumItems(): Partial<RankedGoods> {
    return this.sum ?? {};
  }
}
