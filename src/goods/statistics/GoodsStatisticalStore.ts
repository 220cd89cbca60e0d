import {
  action,
  computed,
  makeObservable,
  observable,
  observableRef,
  override,
  runInAction,
} from 'mobx';
import type { FilterBarModel } from '../../components/filter/FilterBarModel';
import { ListBaseStore, type ListParams } from '../../components/list/ListBaseStore';
import { loadInBackground } from '../../core/loading/loadAgain';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { cacheLastSameRequest } from '../../net/cacheLastSameRequest';
import { GoodsApi } from '../GoodsApi';
import { StockLayout } from './StockLayout';
import { ALL_SHOPS, dateFilterItem, daysOf, shopFilterItem } from './statisticalFilters';
import { groupsOf, headOf, type ListScope } from './statisticalLists';
import type { StatisticalRow, StatisticalSums } from './statisticalRows';
import { statisticalTiles } from './statisticalTiles';
import { type GoodsStatisticalItemModel, StatisticalType } from './statisticalTypes';

const CACHED_SECONDS = 60;

const apis = () => {
  const cached = (api: typeof GoodsApi.loadGoodsStatisticalInv) =>
    cacheLastSameRequest((params: ListParams) => api(params), CACHED_SECONDS);
  return {
    inv: cached(GoodsApi.loadGoodsStatisticalInv),
    sale: cached(GoodsApi.loadGoodsStatisticalSale),
    purchase: cached(GoodsApi.loadGoodsStatisticalPur),
    customer: cached(GoodsApi.loadGoodsStatisticalCust),
    transfers: cached(GoodsApi.loadGoodsStatisticalMove),
    profits: cached(GoodsApi.loadGoodsStatisticalProfit),
  };
};

const IN_PAGES: readonly StatisticalType[] = [StatisticalType.CUSTOMER, StatisticalType.PROFITS];

/** The figures of one style: what there is of it, who bought it, where it went and what it brought. */
export class GoodsStatisticalStore extends ListBaseStore<
  StatisticalRow,
  GoodsStatisticalItemModel
> {
  activeType: StatisticalType;
  tileSums: StatisticalSums = {};
  transferType: 'out' | 'in' = 'out';
  orderBy = { key: 'totalNum', type: 'desc' };
  readonly layout = new StockLayout();
  readonly filterItems: FilterBarModel[];
  private readonly shop = shopFilterItem();
  private readonly date = dateFilterItem();
  private readonly tileReads = new NewestRequest();
  private cached = apis();

  constructor(readonly goodsId: number | string) {
    super();
    this.activeType = statisticalTiles()[0]?.type ?? StatisticalType.INV;
    this.filterItems = this.shop ? [this.shop, this.date] : [this.date];
    makeObservable(this, {
      activeType: observable,
      tileSums: observableRef,
      transferType: observable,
      orderBy: observableRef,
      dataSource: override,
      head: computed,
      openList: action,
      setTransferType: action,
      updateSort: action,
    });
  }

  /** Drops what is cached: the next load asks. */
  forgetCached() {
    this.cached = apis();
  }

  get shopId(): string {
    return String(this.shop?.currentSelectedKey ?? ALL_SHOPS);
  }

  private get jsonParam(): ListParams {
    return {
      tenantSpuId: this.goodsId,
      ...(this.shopId !== ALL_SHOPS && { shopId: this.shopId }),
      ...daysOf(this.date.currentSelectedDateRange),
    };
  }

  // --- The list

  private get scope(): ListScope {
    return {
      type: this.activeType,
      tenantSpuId: this.goodsId,
      shopId: this.shopId,
      sizesInHead: this.layout.sizesInHead,
      transferType: this.transferType,
    };
  }

  private get rows() {
    return [...this.rowsByKey.values()];
  }

  /** The heads of the columns. */
  get head() {
    return headOf(this.scope, this.rows);
  }

  override get dataSource(): GoodsStatisticalItemModel[] {
    return groupsOf(this.scope, this.rows);
  }

  /** No row of one list is left under the heads of another. */
  openList(type: StatisticalType) {
    this.activeType = type;
    this.rowsByKey.clear();
  }

  setTransferType(type: 'out' | 'in') {
    this.transferType = type;
  }

  updateSort(key: string) {
    const isDown = this.orderBy.key !== key || this.orderBy.type === 'asc';
    this.orderBy = { key, type: isDown ? 'desc' : 'asc' };
  }

  /** Every price has a row of profits, and nothing else that tells them apart. */
  protected override rowKey(row: StatisticalRow) {
    if (this.activeType === StatisticalType.PROFITS) return `${this.rowsByKey.size}`;
    const { compId, colorId, sizeId, shopId, otherShopId, inOutType, id } = row;
    return [compId, colorId, sizeId, shopId, otherShopId, inOutType, id].join('_');
  }

  override formData(): ListParams {
    const { activeType, jsonParam, orderBy } = this;
    const isByCustomer = activeType === StatisticalType.CUSTOMER;
    return {
      pageSize: IN_PAGES.includes(activeType) ? this.pageSize : 0,
      jsonParam: {
        ...jsonParam,
        ...(isByCustomer && { orderBy: `${orderBy.key} ${orderBy.type}` }),
      },
    };
  }

  executeRequest(params: ListParams) {
    return this.cached[this.activeType](params);
  }

  /** The sums of the profits; the other lists have none. */
  get profitSum(): StatisticalRow | undefined {
    return this.activeType === StatisticalType.PROFITS ? this.sumInfo : undefined;
  }

  // --- The tiles

  loadTileSums() {
    return loadInBackground(() => {
      const request = GoodsApi.loadGoodsStatisticalSum({ jsonParam: this.jsonParam });
      return this.tileReads.apply(request, ({ data }) => {
        this.tileSums = data;
      });
    });
  }

  /** Who pulls the list down wants to know what was sold elsewhere meanwhile. */
  override async reload() {
    this.forgetCached();
    const [answer] = await Promise.all([super.reload(), this.loadTileSums()]);
    return answer;
  }

  /** Under other filters nothing holds that stands there. */
  async filter() {
    runInAction(() => {
      this.rowsByKey.clear();
      this.tileSums = {};
    });
    await Promise.all([this.show(), this.loadTileSums()]);
  }

  /** Another list, or other days of it: what was there within a minute is shown again. */
  show() {
    return this.load(true);
  }
}
