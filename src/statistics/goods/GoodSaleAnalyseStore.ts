/*
 * Turns what an opener passed, such as one share of a pie, into the first request for sold goods
 * and into the starting values of the filter panel. The constructor splits the parameters into
 * shop, order, days and filters, and keeps a copy as the opener. The panel's items are built from
 * that copy, while its changes go to slideFilterParams, days and hideNonSaleSku. formData then
 * joins these three into the names the request uses.
 */
import type { DateBounds } from '../../components/filter/dateBounds';
import { FilterType } from '../../components/filter/FilterType';
import type { PickedResult, SlideFilterItem } from '../../components/filter/SlideFilterItem';
import type { ListParams } from '../../components/list/ListBaseStore';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { inUnits } from '../../core/texts/unitText';
import { reportMoney } from '../reportMoney';
import type { SoldGoods } from '../reportRows';
import { StatisticsApi } from '../StatisticsApi';
import { GoodSaleAnalyseOrderMode, GoodStatisticsSaleOrderMode } from '../statisticsConstants';
import { GoodsReportStore } from './GoodsReportStore';
import {
  type GoodsReportValues,
  goodsReportFilters,
  goodsReportParams,
  shopFilters,
  wholeDays,
} from './goodsReportFilters';

export interface SaleAnalyseParams extends ListParams {
  orderMode?: GoodStatisticsSaleOrderMode;
  orderByDesc?: boolean;
  shopId?: string;
  dateParam?: { startDate: string; endDate: string };
  /** How the values that the opener filters by are called. */
  filterNames?: Record<string, string | undefined>;
}

const { bySalesMoney, bySalesNum } = GoodSaleAnalyseOrderMode;
/**
 * Filters that the opener may bring with a value and a name. Others, such as the market dates,
 * reach the panel separately.
 */
const PANEL_KEYS = ['season', 'brandId', 'classId', 'classIds', 'suppId', 'colorIds', 'sizeIds'];

/** Goods with what they sold in some days, as far as they belong to a share of all sales. */
export class GoodSaleAnalyseStore extends GoodsReportStore<SoldGoods> {
  private hideNonSaleSku = true;
  private days: DateBounds;
  /** What the opener chose: the panel begins with it. */
  private readonly opener: ListParams;

  constructor({
    orderMode,
    orderByDesc,
    shopId = '',
    dateParam,
    filterNames = {},
    ...filters
  }: SaleAnalyseParams = {}) {
    // Anything but byNum, a missing mode included, sorts by money. A missing direction means
    // descending, while an explicit false is kept.
    const isByNum = orderMode === GoodStatisticsSaleOrderMode.byNum;
    super(String(shopId ?? ''), isByNum ? bySalesNum : bySalesMoney, orderByDesc ?? true);
    this.days = { start: dateParam?.startDate, end: dateParam?.endDate };
    this.slideFilterParams = goodsReportParams(filters);
    // Built after slideFilterParams, whose converted values it copies. slideFilterChanged compares
    // with these later, so they must not follow the panel's changes.
    this.opener = {
      shopId: this.shopId,
      dateParam,
      filterNames,
      ...this.slideFilterParams,
    };
  }

  get sortDataSource() {
    return [
      { key: bySalesNum, displayName: t('saleNum') },
      { key: bySalesMoney, displayName: t('saleMoney') },
    ];
  }

  get slideFilterDataSource(): SlideFilterItem[] {
    const { CheckBoxType, ColorSize, DateType } = FilterType;
    const { spec1, spec2 } = stores.commonStore;
    const { shopId, dateParam, filterNames, marketDateGte, marketDateLte } = this.opener;
    // Keeps the first ten characters, the length of a YYYY-MM-DD date, and drops any time after
    // them. With neither bound the result is undefined, so the panel starts without a range.
    const days = (start?: string, end?: string) =>
      start || end ? { start: start?.slice(0, 10), end: end?.slice(0, 10) } : undefined;
    // Only keys the opener really has get an entry. A value without a name is shown as
    // t('without'), for example goods that have no brand.
    const chosen: Record<string, PickedResult> = Object.fromEntries(
      PANEL_KEYS.filter((key) => key in this.opener).map((key) => [
        key,
        { key: this.opener[key], name: filterNames[key] || t('without') },
      ]),
    );
    // The one choice offered at first is the opener's own value; without it there are no
    // selectItems.
    const spec = (key: string, title: string): SlideFilterItem => ({
      key,
      title,
      filterType: ColorSize,
      result: chosen[key],
      selectItems: chosen[key] && [{ codeValue: chosen[key].key, codeName: chosen[key].name }],
    });
    return [
      ...shopFilters(this.shopItems, shopId),
      {
        key: 'shape',
        title: t('date'),
        filterType: DateType,
        showExt: true,
        result: days(dateParam?.startDate, dateParam?.endDate),
      },
      ...goodsReportFilters({ ...chosen, marketDate: days(marketDateGte, marketDateLte) }),
      spec('colorIds', spec1.name),
      spec('sizeIds', spec2.name),
      {
        key: 'hideNonSaleSku',
        title: t('hideNonSaleSku'),
        filterType: CheckBoxType,
        result: true,
      },
    ];
  }

  /**
   * The checkbox and the days are taken out first, so the base class gets just the goods filters.
   * Its call must come before the class is renamed, which works on the slideFilterParams it
   * leaves.
   */
  override slideFilterChanged({
    hideNonSaleSku,
    shape,
    ...values
  }: GoodsReportValues & { shape?: DateBounds }) {
    super.slideFilterChanged(values);
    this.hideNonSaleSku = Boolean(hideNonSaleSku);
    this.days = wholeDays(shape);
    const { classId, ...others } = this.slideFilterParams;
    // The class that was tapped may be meant without those below it.
    const classKey = classId === this.opener.classIds ? 'classIds' : 'classId';
    // If the opener sent classIds '5' and the panel still says '5', it goes out as classIds again;
    // after a change to '7' it goes out as classId. An undefined class adds neither key.
    this.slideFilterParams = { ...others, ...(classId !== undefined && { [classKey]: classId }) };
  }

  override formData(): ListParams {
    const { jsonParam, orderBy } = super.formData();
    // The panel's colorIds and sizeIds are sent as colorId and sizeId. They are tested against
    // undefined, so an id of 0 still narrows the list. An open end of the period is left out: with
    // just a start, only proDateGte is sent.
    const { colorIds, sizeIds, ...filters } = jsonParam;
    const { start, end } = this.days;
    return {
      jsonParam: {
        ...filters,
        ...(colorIds !== undefined && { colorId: colorIds }),
        ...(sizeIds !== undefined && { sizeId: sizeIds }),
        ...(start && { proDateGte: start }),
        ...(end && { proDateLte: end }),
        hideNonSaleSku: this.hideNonSaleSku,
      },
      orderBy,
    };
  }

  executeRequest(params: ListParams) {
    return StatisticsApi.fetchSoldGoods(params);
  }

  get sumBarItems() {
    const { actualSalesNum = 0, actualSalesMoney = 0 } = this.sumInfo;
    return [
      {
        key: 'num',
        name: t('saleGoodsTotalNum'),
        value: inUnits(actualSalesNum, stores.goodPropsStore.defUnit),
      },
      { key: 'money', name: t('saleTotalMoney'), value: reportMoney(actualSalesMoney) },
    ];
  }
}
