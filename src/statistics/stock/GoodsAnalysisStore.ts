/*
 * Holds the state behind the analysis of stock by one property, such as class or colour. showType,
 * the filter and the search only change state; reload asks the server with the type and conditions
 * of that moment and puts the rows into originalData. From there dataSource derives the searched
 * and sorted rows, and chartDataSource the slices from those. Rights decide which tabs and columns
 * are offered and whose stock is asked for.
 */
import { action, computed, makeObservable, observable, observableRef, runInAction } from 'mobx';
import type { SlideFilterItem } from '../../components/filter/SlideFilterItem';
import type { ListParams } from '../../components/list/ListBaseStore';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { Features } from '../../core/rights/Features';
import { Generals } from '../../core/rights/Generals';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { type TextKey, t } from '../../core/texts/i18n';
import { searchFor } from '../../core/texts/searchable';
import { ClassLevelChoice } from '../goods/ClassLevelChoice';
import { branchOf, classRows } from '../goods/classRows';
import type { GoodsReportValues } from '../goods/goodsReportFilters';
import { pieSlices } from '../goods/pieSlices';
import { type PropertyField, type PropertyFigures, type PropertyRow, StockSvc } from './StockSvc';
import { seesOtherStock, stockFilterParams, stockFilters } from './stockFilters';

/** By what the goods of the shop are put together. */
export const Type = {
  Class: 'class',
  Color: 'color',
  Size: 'size',
  Supp: 'supp',
  Brand: 'brand',
  Season: 'season',
} as const;

/**
 * Shares its name with the constant above, so Type.Class is a value and Type the union of 'class',
 * 'color' and the others.
 */
export type Type = (typeof Type)[keyof typeof Type];

interface View {
  /** Under this name rows have the value's id, and its caption. */
  field: PropertyField;
  tab: TextKey;
  title: TextKey;
}

/**
 * The order of the entries is the order of the tabs. Record makes the compiler ask for an entry
 * whenever a type is added.
 */
const VIEWS: Record<Type, View> = {
  class: { field: 'classId', tab: 'classPercent', title: 'class' },
  color: { field: 'colorId', tab: 'colorPercent', title: 'color' },
  size: { field: 'sizeId', tab: 'sizePercent', title: 'size' },
  supp: { field: 'suppId', tab: 'providerPercent', title: 'provider' },
  brand: { field: 'brandId', tab: 'brandPercent', title: 'brand' },
  season: { field: 'season', tab: 'seasonPercent', title: 'season' },
};

export const viewOf = (type: Type) => VIEWS[type];

/**
 * What is shown and what is sorted by can be two figures: stockMoney is shown, but sorted by
 * invCost.
 */
interface Column {
  title: TextKey;
  field: keyof PropertyFigures;
  sortField: keyof PropertyFigures;
}

const COLUMNS: (Column & { isShown?: () => boolean })[] = [
  { title: 'stockNum', field: 'stockNum', sortField: 'stockNum' },
  {
    title: 'stockMoney',
    field: 'stockMoney',
    sortField: 'invCost',
    // A function, so that the right is looked up whenever the columns are asked for and not once
    // when the module loads.
    isShown: () => PermissionSvc.hasGeneralPermission(Generals.purprice),
  },
  { title: 'saleUnitNum', field: 'salesNum', sortField: 'salesNum' },
  {
    title: 'salesValue',
    field: 'salesValue',
    sortField: 'invSalesCost',
    // What the stock sells for tells the price of a piece.
    isShown: () =>
      PermissionSvc.hasPermission(
        Features.goods[`stdprice${stores.commonStore.sellingPriceType}` as 'stdprice1'],
      ),
  },
];

/**
 * A column without a condition is always shown.
 */
export const analysisColumns = (): Column[] => COLUMNS.filter(({ isShown }) => isShown?.() ?? true);

/**
 * Shown and sorting figures of all columns, whether or not the user may see them, for classRows to
 * work with. Names that serve as both stand in it twice.
 */
const FIGURES = COLUMNS.flatMap(({ field, sortField }) => [field, sortField]);

/** The shop's goods by one of their properties: what lies there, what it is worth and what was sold. */
export class GoodsAnalysisStore {
  currShowType: Type = Type.Class;
  searchToken = '';
  orderBy: keyof PropertyFigures = 'stockNum';
  orderByDesc = true;
  filterParams: ListParams = {};
  /**
   * Observed by reference, like filterParams and failure: only putting in a new array is noticed,
   * not a change within it.
   */
  originalData: PropertyRow[] = [];
  failure: unknown = undefined;
  readonly levels = new ClassLevelChoice();
  private readonly reads = new NewestRequest();

  constructor() {
    makeObservable(this, {
      currShowType: observable,
      searchToken: observable,
      orderBy: observable,
      orderByDesc: observable,
      filterParams: observableRef,
      originalData: observableRef,
      failure: observableRef,
      dataSource: computed,
      slideFilterDataSource: computed,
      showType: action,
      setSearchToken: action,
      updateOrderBy: action,
      slideFilterChanged: action,
      reload: action,
    });
  }

  get tabsOptions() {
    return (Object.keys(VIEWS) as Type[])
      .filter((key) => PermissionSvc.filterHandler(VIEWS[key].field))
      .map((key) => ({ key, item: { title: t(VIEWS[key].tab) } }));
  }

  /**
   * It is -1 when the current type isn't among the tabs that the user may see.
   */
  get tabsCurrIdx() {
    return this.tabsOptions.findIndex(({ key }) => key === this.currShowType);
  }

  get isLoading() {
    return this.reads.isRunning;
  }

  /** Nothing of one property is left under the heads of another. */
  showType(type: Type) {
    // Nothing is loaded here, so the list stays empty until reload is called.
    this.currShowType = type;
    this.searchToken = '';
    this.originalData = [];
  }

  setSearchToken(text: string) {
    this.searchToken = text.trim();
  }

  /** The same figure again turns the order round. */
  updateOrderBy(orderBy: keyof PropertyFigures) {
    // Has to come before orderBy is set, as it compares with the old figure. From stockNum
    // descending, stockNum again gives ascending, while salesNum gives descending.
    this.orderByDesc = this.orderBy !== orderBy || !this.orderByDesc;
    this.orderBy = orderBy;
  }

  get slideFilterDataSource(): SlideFilterItem[] {
    return stockFilters();
  }

  get slideFilterParams() {
    return this.filterParams;
  }

  slideFilterChanged(values: GoodsReportValues) {
    this.filterParams = stockFilterParams(values);
  }

  /** With what the goods are asked for, here and in each shop. */
  get conditions(): ListParams {
    const { shopId, ...others } = this.filterParams;
    // Who may not see other stock gets his own shop, whatever the filter says. Without a shop the
    // field is left out altogether.
    const shop = seesOtherStock() ? shopId : stores.commonStore.shopId;
    return { flag: 1, ...others, ...(shop && { shopId: shop }) };
  }

  async reload() {
    const jsonParam = { type: this.currShowType, ...this.conditions };
    // The old failure goes at once, while the old rows stay until the new ones arrive.
    this.failure = undefined;
    try {
      await this.reads.apply(StockSvc.byProperty({ jsonParam }), ({ data }) => {
        this.originalData = data.rows ?? [];
      });
    } catch (error) {
      // After the await the action is over, so the change needs one of its own.
      runInAction(() => {
        this.failure = error;
      });
      // Thrown on, so that the caller learns of it as well as whoever watches failure.
      throw error;
    }
  }

  /**
   * An empty caption counts as none, too. Being an arrow function it can be handed on without
   * losing the store.
   */
  nameOf = (row: PropertyRow): string =>
    row.vxCaption?.[VIEWS[this.currShowType].field] || t('without');

  get dataSource(): PropertyRow[] {
    const { levels, orderBy: field, orderByDesc: isDesc, originalData } = this;
    const order = { field, isDesc };
    const isClass = this.currShowType === Type.Class;
    // Only classes have levels, so rows of other properties are taken as they came.
    const rows = isClass ? classRows(originalData, levels, order, FIGURES) : originalData;
    const isFound = searchFor(this.searchToken);
    const sign = isDesc ? -1 : 1;
    // filter makes a new array, so sorting leaves originalData as it was. Missing figures count as
    // 0; descending, 5 and 8 give -1 * (5 - 8) = 3, which puts 8 first.
    return rows
      .filter((row) => isFound(this.nameOf(row)))
      .sort((a, b) => sign * ((a[field] ?? 0) - (b[field] ?? 0)));
  }

  get chartDataSource() {
    const { field, tab } = VIEWS[this.currShowType];
    // Zero, negative and missing figures can't be a slice of a pie. The rows follow the search, so
    // the chart shows what the list shows.
    const shown = this.dataSource.filter((row) => Number(row[this.orderBy]) > 0);
    return { text: t(tab), items: pieSlices(shown, field, this.orderBy) };
  }

  /** The classes that count into a row. */
  getSumIdsForRow(row: PropertyRow): number[] {
    if (this.currShowType !== Type.Class) return [];
    // With sublevels included the whole branch of the row counts, otherwise its own class alone.
    const branch = this.levels.includeSubLevel ? branchOf(row) : [row];
    return branch.map(({ classId = 0 }) => classId);
  }

  /** With what a row is opened into its shops. */
  shopParams(row: PropertyRow) {
    // Rows without a value for the property get 0 as their id. The conditions are those of reload,
    // so the shops are asked for under the same filter.
    return {
      type: this.currShowType,
      id: row[VIEWS[this.currShowType].field] ?? 0,
      sumIds: this.getSumIdsForRow(row),
      extParams: this.conditions,
      name: this.nameOf(row),
    };
  }
}
