/*
 * Turns the search text, two filter bar models and the values of a side panel into the parameters
 * of one goods request. formData adds the chosen order, class and panel filters to what the base
 * store supplies, and executeRequest sends them. The choices for classes and seasons come from the
 * server through loadFilters. slideFilterChanged only keeps the translated panel values, which the
 * next formData call picks up.
 */
import { action, makeObservable, observableRef, runInAction } from 'mobx';
import { FilterBarModel, type StepSection } from '../components/filter/FilterBarModel';
import { FilterType } from '../components/filter/FilterType';
import type { SlideFilterItem } from '../components/filter/SlideFilterItem';
import type { ListParams } from '../components/list/ListBaseStore';
import { SearchedListStore } from '../components/list/SearchedListStore';
import { Ticked } from '../components/list/Ticked';
import { operation, type Rows } from '../net/operation';

export interface DemoGoods {
  id: number;
  name: string;
  code: string;
  stdprice1: number;
  invNum: number;
  docId?: string;
}

/**
 * The classes come as a flat list linked by parentId; sections builds the tree from it.
 */
interface GoodsClass {
  id: number;
  parentId: number;
  name: string;
}

/**
 * The names match the keys of the panel items made in loadFilters, so a renamed key must change in
 * both places.
 */
interface PanelValues {
  brandId?: number;
  season?: number[];
  price?: { min?: string; max?: string };
  inStock?: boolean;
}

const orders = [
  { key: 'marketDate desc', displayName: '最新上市' },
  { key: 'stdprice1', displayName: '价格从低到高' },
  { key: 'stdprice1 desc', displayName: '价格从高到低' },
];

const listEntries = operation<Rows<{ codeValue: number; codeName: string }>>('vx-config-list-dict');
const listGoods = operation<Rows<DemoGoods>>('vx-dres-spu-list');
const listClasses = operation<{ rows: GoodsClass[] }>('vx-syncdata');

/**
 * A reply without rows gives an empty list of options instead of an error.
 */
async function dictOptions(typeId: number) {
  const { data } = await listEntries({ jsonParam: { typeId }, pageSize: 0 });
  return (data.rows ?? []).map((row) => ({
    key: row.codeValue,
    title: row.codeName,
  }));
}

/** The goods of the demonstration shop, found by text, class and the filters of the panel. */
export class GoodsDemoStore extends SearchedListStore<DemoGoods> {
  // "&pageSize=0" in the address shows how the list bears all goods at once.
  override pageSize = Number(
    new URLSearchParams(globalThis.location?.search).get('pageSize') ?? 20,
  );
  slideFilterDataSource: SlideFilterItem[] = [];
  slideFilterParams: ListParams = {};
  readonly ticked = new Ticked<DemoGoods>(({ id }) => id);
  readonly order = filterItem('orderBy', 'one', orders[0].displayName);
  readonly goodsClass = filterItem('classId', 'mutil', '全部分类');

  constructor() {
    super();
    // Both fields are marked by reference, so a change is noticed when a new array or object is
    // assigned, not when the old one is altered in place.
    makeObservable(this, {
      slideFilterDataSource: observableRef,
      slideFilterParams: observableRef,
      slideFilterChanged: action,
    });
    // The label set above and the key set here both come from orders[0], so the bar shows the
    // order that the first request uses.
    this.order.dataSource = orders;
    this.order.currentSelectedKey = orders[0].key;
  }

  /**
   * The spread is shallow: this jsonParam replaces as a whole any that the base form data may
   * hold. The panel's filters come last, so they win where names meet.
   */
  override formData(): ListParams {
    return {
      ...super.formData(),
      orderBy: this.order.currentSelectedKey,
      jsonParam: {
        flag: 1,
        searchToken: this.searchToken || undefined,
        classId: this.goodsClass.currentSelectedKey,
        ...this.slideFilterParams,
      },
    };
  }

  override executeRequest(params: ListParams) {
    return listGoods(params);
  }

  get filterDataSource() {
    return [this.order, this.goodsClass];
  }

  /**
   * Values that are not set add nothing, since spreading undefined, false, 0 or '' yields no
   * property. For example { brandId: -1, season: [7], price: { min: '100' }, inStock: true }
   * becomes { season: 7, stdpriceGte: '100', stockNumGt: 0 }. The object is built anew, so a
   * filter that was cleared disappears.
   */
  slideFilterChanged({ brandId, season, price, inStock }: PanelValues) {
    this.slideFilterParams = {
      ...(brandId && brandId !== -1 && { brandId }),
      ...(season?.length && { season: season[0] }),
      ...(price?.min && { stdpriceGte: price.min }),
      ...(price?.max && { stdpriceLte: price.max }),
      ...(inStock && { stockNumGt: 0 }),
    };
  }

  async loadFilters() {
    // Both requests run at once. If either fails, the method rejects before it has changed any
    // filter.
    const [seasons, classes] = await Promise.all([
      dictOptions(632),
      listClasses({ table: 'dres_style_class' }),
    ]);
    runInAction(() => {
      this.goodsClass.multiStepDataSource = sections(classes.data.rows);
      this.slideFilterDataSource = [
        { key: 'brandId', title: '品牌', filterType: FilterType.DropDownType },
        { key: 'season', title: '季节', filterType: FilterType.RadioType, options: seasons },
        { key: 'price', title: '零售价', filterType: FilterType.RangeInput },
        { key: 'inStock', title: '仅看有库存', filterType: FilterType.CheckBoxType },
      ];
    });
  }
}

/**
 * Writes onto a real FilterBarModel, so the result keeps the methods of its class.
 */
function filterItem(key: string, type: FilterBarModel['type'], displayName: string) {
  return Object.assign(new FilterBarModel(), { key, type, displayName }) as FilterBarModel;
}

/**
 * Builds three levels: a top class, its children in data and their children in subData; deeper
 * ones are left out. Rows 1 (parent 0), 2 (parent 1) and 3 (parent 2) give one section for 1,
 * holding 2, whose subData holds 3.
 */
function sections(classes: GoodsClass[]): StepSection[] {
  const below = (id: number) =>
    classes
      .filter(({ parentId }) => parentId === id)
      .map(({ id: key, name: title }) => ({ key, title, parentKey: id }));
  // A class is a top one when no row has its parentId as id, so a class whose parent is not in the
  // list still gets a section.
  const isTop = ({ parentId }: GoodsClass) => !classes.some(({ id }) => id === parentId);
  const tops = classes.filter(isTop).map(({ id: key, name: title }) => ({
    parent: { key, title },
    data: below(key).map((option) => ({ ...option, subData: below(option.key) })),
  }));
  // The section for all classes has no row of its own, so it is added in front under the key -1.
  return [{ parent: { key: -1, title: '全部分类' }, data: [] }, ...tops];
}
