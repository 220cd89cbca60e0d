import { action, computed, makeObservable, observable, observableRef } from 'mobx';
import { ShownFilters } from '../../components/filter/ShownFilters';
import type { SlideFilterItem } from '../../components/filter/SlideFilterItem';
import { SlideFilterStore } from '../../components/filter/SlideFilterStore';
import type { ListParams } from '../../components/list/ListBaseStore';
import { stores } from '../../core/stores';
import { type TextKey, t } from '../../core/texts/i18n';
import { AnalyseBaseStore } from '../AnalyseBaseStore';
import type { GoodsProperty, SalesShare } from '../reportRows';
import { StatisticsApi } from '../StatisticsApi';
import { GoodSaleAnalyseOrderMode, GoodStatisticsSaleOrderMode } from '../statisticsConstants';
import { ClassLevelChoice } from './ClassLevelChoice';
import { branchOf, classRows } from './classRows';
import {
  type GoodsReportValues,
  goodsReportFilters,
  goodsReportParams,
} from './goodsReportFilters';
import { pieSlices } from './pieSlices';

/** How the server calls the property, and by what name it filters the goods of a share. */
const PROPERTIES: Record<
  GoodsProperty,
  { typeId: number; filter: string; title: () => string; share: TextKey; logName: string }
> = {
  classId: {
    typeId: 4,
    filter: 'classIds',
    title: () => t('class'),
    share: 'classPercent',
    logName: '分类',
  },
  colorId: {
    typeId: 1,
    filter: 'colorIds',
    share: 'colorPercent',
    logName: '颜色',
    title: () => (stores.commonStore.isClothesIndustry ? stores.commonStore.spec1.name : t('spec')),
  },
  sizeId: {
    typeId: 2,
    filter: 'sizeIds',
    share: 'sizePercent',
    logName: '尺码',
    title: () => stores.commonStore.spec2.name,
  },
  brandId: {
    typeId: 3,
    filter: 'brandId',
    title: () => t('brand'),
    share: 'brandPercent',
    logName: '品牌',
  },
  suppId: {
    typeId: 5,
    filter: 'suppId',
    title: () => t('provider'),
    share: 'providerPercent',
    logName: '供应商',
  },
};

const { byMoney } = GoodStatisticsSaleOrderMode;
const SOLD = ['actualSalesMoney', 'actualSalesNum'] as const;

/** What was sold of each colour, size, brand or supplier. All of them come at once, or the pie would lie. */
export class GoodPropsPercentStore extends AnalyseBaseStore<SalesShare> {
  orderMode: GoodStatisticsSaleOrderMode = byMoney;
  orderByDesc = true;
  filterParams: ListParams = {};
  /** What was chosen stays when another page is looked at. */
  readonly panel = new SlideFilterStore();
  /** Each page shows its own filters. */
  readonly shownFilters: ShownFilters;
  private filterValues: GoodsReportValues = {};
  /** How the chosen values are called, by filter. */
  private filterNames: Record<string, string | undefined> = {};

  constructor(readonly property: GoodsProperty) {
    super();
    this.pages.pageSize = 0;
    this.shownFilters = new ShownFilters(`shareFilters ${property}`);
    makeObservable(this, {
      orderMode: observable,
      orderByDesc: observable,
      filterParams: observableRef,
      chartsItems: computed,
      updateOrderBy: action,
      slideFilterChanged: action,
    });
  }

  get rowKey() {
    return this.property;
  }

  /** The field by which shares are measured. */
  get measure() {
    const { bySalesMoney, bySalesNum } = GoodSaleAnalyseOrderMode;
    return this.orderMode === byMoney ? bySalesMoney : bySalesNum;
  }

  get title() {
    return PROPERTIES[this.property].title();
  }

  /** How usage figures call it, whatever the user reads. */
  get logName() {
    return PROPERTIES[this.property].logName;
  }

  /** The title of the pie; a shop that calls its colours otherwise reads its own word. */
  getChartText() {
    const { spec1, spec2 } = stores.commonStore;
    const specs = { colorId: [1, spec1], sizeId: [2, spec2] } as const;
    const [place, own] = specs[this.property as keyof typeof specs] ?? [];
    if (own && !own.isDefault) return t('shareOfSpec', { place, name: own.name });
    return t(PROPERTIES[this.property].share);
  }

  get listItems(): SalesShare[] {
    return this.rows;
  }

  get chartsItems() {
    return pieSlices(this.listItems, this.property, this.measure);
  }

  /** The same measure again turns the order round. */
  updateOrderBy(mode: GoodStatisticsSaleOrderMode) {
    this.orderByDesc = this.orderMode !== mode || !this.orderByDesc;
    this.orderMode = mode;
  }

  get slideFilterDataSource(): SlideFilterItem[] {
    return this.shownFilters.among(goodsReportFilters());
  }

  get slideFilterParams() {
    return this.filterParams;
  }

  /** What isn't shown any more narrows nothing. */
  chooseFilters(onNarrowed: () => void) {
    this.shownFilters.choose(goodsReportFilters(), () => {
      const before = JSON.stringify(this.filterParams);
      this.slideFilterChanged(this.shownFilters.without(this.filterValues));
      if (JSON.stringify(this.filterParams) !== before) onNarrowed();
    });
  }

  slideFilterChanged(values: GoodsReportValues) {
    this.filterValues = values;
    this.filterParams = goodsReportParams(values);
    this.filterNames = Object.fromEntries(
      this.panel.items.map(({ key, result }) => [key, (result as { name?: string })?.name]),
    );
  }

  override get scope() {
    return JSON.stringify([this.filterParams, this.jsonParam]);
  }

  getOrderParam() {
    return { orderBy: this.measure, orderByDesc: this.orderByDesc, pageSize: -1 };
  }

  request({ jsonParam: _own, ...params }: ListParams) {
    const { typeId } = PROPERTIES[this.property];
    return StatisticsApi.fetchSalesShares({
      ...params,
      jsonParam: { ...this.filterParams, ...this.jsonParam, typeId },
      ...this.getOrderParam(),
    });
  }

  /** With what the goods of a share are opened. */
  saleDetailParams(row: SalesShare) {
    const { filter } = PROPERTIES[this.property];
    return {
      orderMode: this.orderMode,
      orderByDesc: this.orderByDesc,
      ...this.opener,
      ...this.filterParams,
      [filter]: this.idOf(row),
      filterNames: { ...this.filterNames, [filter]: row.vxCaption?.[this.property] },
    };
  }

  protected idOf(row: SalesShare): string {
    return String(row[this.property] ?? 0);
  }
}

/** The same for classes, at one level after another. */
export class GoodPropsClassPercentStore extends GoodPropsPercentStore {
  readonly levels = new ClassLevelChoice();

  constructor() {
    super('classId');
    makeObservable(this, { listItems: computed });
  }

  override get listItems(): SalesShare[] {
    const order = { field: this.measure, isDesc: this.orderByDesc };
    return classRows(this.rows, this.levels, order, SOLD);
  }

  /** The class, with all below it where these are included. */
  getClassIds(row: SalesShare): number[] {
    const branch = this.levels.includeSubLevel ? branchOf(row) : [row];
    return branch.map(({ classId = 0 }) => classId);
  }

  /** Of several classes that were chosen, only those count into the row. */
  protected override idOf(row: SalesShare) {
    const all = this.getClassIds(row).map(String);
    const chosen = String(this.filterParams.classIds ?? '').split(',');
    const counted = all.filter((id) => chosen.includes(id));
    return (counted.length ? counted : all).join();
  }
}
