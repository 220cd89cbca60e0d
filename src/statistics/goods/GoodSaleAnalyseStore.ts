import { action, makeObservable, observable, observableRef } from 'mobx';
import { FilterType } from '../../components/filter/FilterType';
import type { PickedResult, SlideFilterItem } from '../../components/filter/SlideFilterItem';
import { ListBaseStore, type ListParams } from '../../components/list/ListBaseStore';
import { t } from '../../core/i18n';
import type { Json } from '../../core/Json';
import { stores } from '../../core/stores';
import { figureText } from '../figureText';
import { StatisticsApi } from '../StatisticsApi';
import { shopIdsField } from '../shopFilter';
import { GoodSaleAnalyseOrderMode, GoodStatisticsSaleOrderMode } from '../statisticsConstants';
import { goodsReportFilters, goodsReportParams } from './goodsReportFilters';

export interface SaleAnalyseParams extends ListParams {
  orderMode?: GoodStatisticsSaleOrderMode;
  orderByDesc?: boolean;
  shopId?: string;
  dateParam?: { startDate: string; endDate: string };
  /** What the first filter is called. */
  filterName?: string;
}

const { bySalesMoney, bySalesNum } = GoodSaleAnalyseOrderMode;
/** Chosen by the opener and not offered in the panel: they stay whatever is chosen there. */
const OPENERS_OWN = ['colorIds', 'sizeIds'];
const PANEL_KEYS = ['season', 'brandId', 'classId', 'classIds', 'suppId'];

/** Goods with what they sold in some days, as far as they belong to a share of all sales. */
export class GoodSaleAnalyseStore extends ListBaseStore<Json> {
  orderBy: string = bySalesMoney;
  orderByDesc = true;
  searchToken = '';
  hideNonSaleSku = true;
  slideFilterParams: ListParams = {};
  readonly dates?: SaleAnalyseParams['dateParam'];
  readonly shopId: string;
  private readonly opener: ListParams;
  private readonly chosen: Record<string, PickedResult | undefined>;

  constructor({
    orderMode,
    orderByDesc = true,
    shopId = '',
    dateParam,
    filterName,
    ...filters
  }: SaleAnalyseParams = {}) {
    super();
    this.orderBy = orderMode === GoodStatisticsSaleOrderMode.byNum ? bySalesNum : bySalesMoney;
    this.orderByDesc = orderByDesc ?? true;
    this.shopId = String(shopId ?? '');
    this.dates = dateParam;
    this.slideFilterParams = goodsReportParams(filters);
    this.opener = this.slideFilterParams;
    this.chosen = Object.fromEntries(
      PANEL_KEYS.filter((key) => key in this.opener).map((key) => [
        key,
        { key: this.opener[key], name: filterName || t('without') },
      ]),
    );
    makeObservable(this, {
      orderBy: observable,
      orderByDesc: observable,
      searchToken: observable,
      hideNonSaleSku: observable,
      slideFilterParams: observableRef,
      updateSort: action,
      setSearchToken: action,
      slideFilterChanged: action,
    });
  }

  get sortDataSource() {
    return [
      { key: bySalesNum, displayName: t('saleNum') },
      { key: bySalesMoney, displayName: t('saleMoney') },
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
    return [
      ...goodsReportFilters(this.chosen),
      {
        ...{
          key: 'hideNonSaleSku',
          title: t('hideNonSaleSku'),
          filterType: FilterType.CheckBoxType,
        },
        result: true,
      } as SlideFilterItem,
    ];
  }

  slideFilterChanged({ hideNonSaleSku, ...values }: Json) {
    this.hideNonSaleSku = Boolean(hideNonSaleSku);
    const own = Object.entries(this.opener).filter(([key]) => OPENERS_OWN.includes(key));
    this.slideFilterParams = { ...Object.fromEntries(own), ...goodsReportParams(values) };
  }

  override formData(): ListParams {
    const { colorIds, sizeIds, ...filters } = this.slideFilterParams;
    return {
      jsonParam: {
        searchToken: this.searchToken,
        ...filters,
        ...shopIdsField(this.shopId),
        ...(colorIds !== undefined && { colorId: colorIds }),
        ...(sizeIds !== undefined && { sizeId: sizeIds }),
        ...(this.dates && { proDateGte: this.dates.startDate, proDateLte: this.dates.endDate }),
        hideNonSaleSku: this.hideNonSaleSku,
      },
      orderBy: `${this.orderBy} ${this.orderByDesc ? 'desc' : 'asc'}`,
    };
  }

  executeRequest(params: ListParams) {
    return StatisticsApi.fetchStatSpuStates(params);
  }

  get sumBarItems() {
    const { actualSalesNum = 0, actualSalesMoney = 0 } = this.sumInfo;
    return [
      {
        ...{ key: 'num', name: t('saleGoodsTotalNum') },
        value: `${actualSalesNum}${stores.goodPropsStore.defUnit}`,
      },
      { key: 'money', name: t('saleTotalMoney'), value: figureText(actualSalesMoney) },
    ];
  }
}
