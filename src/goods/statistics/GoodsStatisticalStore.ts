import {
  action,
  computed,
  makeObservable,
  observable,
  observableRef,
  override,
  runInAction,
} from 'mobx';
import { type DateSpan, FilterBarModel } from '../../components/filter/FilterBarModel';
import { optionFilter } from '../../components/filter/optionFilter';
import { ListBaseStore, type ListParams } from '../../components/list/ListBaseStore';
import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { DateUtl } from '../../core/numbers/DateUtl';
import { LocalEventKeys, LocalSettings } from '../../core/parameters/LocalSettings';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { counted } from '../../core/texts/punctuation';
import { cacheLastSameRequest } from '../../net/cacheLastSameRequest';
import type { GoodsDetail } from '../editor/GoodsDetail';
import { GoodsApi } from '../GoodsApi';
import { groupsOf, headOf, type ListScope } from './statisticalLists';
import type { StatisticalRow, StatisticalSums } from './statisticalRows';
import { statisticalTiles } from './statisticalTiles';
import { type GoodsStatisticalItemModel, StatisticalType } from './statisticalTypes';

const ALL = '-1';
const CACHED_SECONDS = 60;

/** How the stock is laid out, as the device keeps it. */
const SIZE_HEAD = 'sizeHead';
const COLOR_SIZE = 'colorSize';

const { rememberGoodsStatInvPresentationMode, goodsStatInvPresentationMode } = LocalEventKeys;

/** The shops whose figures can be chosen; no item for who sees only the own one. */
export function shopFilterItem(): FilterBarModel | undefined {
  const { shops, shopId } = stores.commonStore;
  const seesOthers = PermissionSvc.hasPermission(Features.other.showMultiShopStock);
  if (!seesOthers || shops.length < 2) return undefined;
  const options = shops.map(({ id, name = '' }) => ({
    key: String(id),
    title: id === shopId ? name + counted(t('currentShop')) : name,
  }));
  return optionFilter('shopId', [{ key: ALL, title: t('allShop') }, ...options]);
}

export const dateFilterItem = () =>
  Object.assign(new FilterBarModel(), {
    key: 'dateRange',
    type: 'date' as const,
    displayName: t('allTime'),
  });

/** A filter's days as the server takes them. */
export const daysOf = (range?: DateSpan): ListParams =>
  range ? { proDateGte: range.start.dateString, proDateLte: range.end.dateString } : {};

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

/** The figures of one goods: what there is of it, who bought it, where it went and what it brought. */
export class GoodsStatisticalStore extends ListBaseStore<
  StatisticalRow,
  GoodsStatisticalItemModel
> {
  activeType: StatisticalType;
  dashboardData: StatisticalSums = {};
  goodsBasicData?: GoodsDetail = undefined;
  transferType: 'out' | 'in' = 'out';
  newInvWaysOfPresenting = false;
  orderBy = { key: 'totalNum', type: 'desc' };
  readonly filterItems: FilterBarModel[];
  private readonly shop = shopFilterItem();
  private readonly date = dateFilterItem();
  private readonly sums = new NewestRequest();
  private cached = apis();

  constructor(readonly goodsId: number | string) {
    super();
    this.activeType = statisticalTiles()[0]?.type ?? StatisticalType.INV;
    this.filterItems = this.shop ? [this.shop, this.date] : [this.date];
    makeObservable(this, {
      activeType: observable,
      dashboardData: observableRef,
      goodsBasicData: observableRef,
      transferType: observable,
      newInvWaysOfPresenting: observable,
      orderBy: observableRef,
      dataSource: override,
      barModal: computed,
      basicDataSource: computed,
      onActiveItemChanged: action,
      setTransferType: action,
      toggleSizesInHead: action,
      updateSort: action,
    });
    this.setupGoodsStatInvPresentationMemory();
  }

  /** Drops what is cached: the next load asks. */
  setupCacheApi() {
    this.cached = apis();
  }

  get shopId(): string {
    return String(this.shop?.currentSelectedKey ?? ALL);
  }

  private get jsonParam(): ListParams {
    return {
      tenantSpuId: this.goodsId,
      ...(this.shopId !== ALL && { shopId: this.shopId }),
      ...daysOf(this.date.currentSelectedDateRange),
    };
  }

  // --- The list

  private get scope(): ListScope {
    return {
      type: this.activeType,
      tenantSpuId: this.goodsId,
      shopId: this.shopId,
      sizesInHead: this.newInvWaysOfPresenting,
      transferType: this.transferType,
    };
  }

  private get rows() {
    return [...this.rowsByKey.values()];
  }

  /** The heads of the columns. */
  get barModal() {
    return headOf(this.scope, this.rows);
  }

  override get dataSource(): GoodsStatisticalItemModel[] {
    return groupsOf(this.scope, this.rows);
  }

  /** No row of one list is left under the heads of another. */
  onActiveItemChanged(type: StatisticalType) {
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

  protected override rowKey(row: StatisticalRow) {
    const { compId, colorId, sizeId, shopId, otherShopId, inOutType, id } = row;
    return [compId, colorId, sizeId, shopId, otherShopId, inOutType, id].join('_');
  }

  override formData(): ListParams {
    const { activeType, jsonParam, orderBy } = this;
    const isByCustomer = activeType === StatisticalType.CUSTOMER;
    return {
      pageSize: IN_PAGES.includes(activeType) ? 20 : 0,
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

  // --- The tiles and the goods

  loadDashboardData() {
    const request = GoodsApi.loadGoodsStatisticalSum({ jsonParam: this.jsonParam });
    return this.sums.apply(request, ({ data }) => {
      this.dashboardData = data;
    });
  }

  async loadGoods() {
    const goods = await GoodsApi.fetchGoodsDetails(this.goodsId);
    runInAction(() => {
      this.goodsBasicData = goods;
    });
  }

  /** Who pulls the list down wants to know what was sold elsewhere meanwhile. */
  override async reload() {
    this.setupCacheApi();
    const [answer] = await Promise.all([super.reload(), this.loadDashboardData()]);
    return answer;
  }

  /** Another list, or other days of it: what was there within a minute is shown again. */
  show() {
    return this.load(true);
  }

  get basicDataSource() {
    const { goodsBasicData } = this;
    if (!goodsBasicData) return undefined;
    const { spuCommonDto, spuExtraDto, tenantSpuId } = goodsBasicData;
    const { name, code, marketDate } = spuCommonDto;
    const price = `stdprice${stores.commonStore.defaultPriceType}` as 'stdprice1';
    const pictures = spuExtraDto.vxDocCaptions?.docId;
    const { getCoverFormDocVxCaption, getOrgFormDocVxCaption } = getUrlFromAllByHeight;
    return {
      tenantSpuId,
      name,
      code,
      marketDate: marketDate && DateUtl.dateStr(marketDate),
      price: PermissionSvc.hasPermission(Features.goods[price])
        ? moneyText(Number(spuCommonDto[price]) || 0)
        : '***',
      ...(spuExtraDto.docId && {
        goodsImg: getCoverFormDocVxCaption(pictures, 'h360')[0],
        imgUrls: getOrgFormDocVxCaption(pictures),
      }),
    };
  }

  // --- How the stock is laid out

  private get remembersPresentation() {
    const setting = LocalSettings.getLocalSettingByKeyAsync(rememberGoodsStatInvPresentationMode);
    return setting === '1';
  }

  private setupGoodsStatInvPresentationMemory() {
    const kept = LocalSettings.getLocalSettingByKeyAsync(goodsStatInvPresentationMode);
    this.newInvWaysOfPresenting = this.remembersPresentation && kept === SIZE_HEAD;
  }

  async saveGoodsStatInvPresentationMode() {
    if (!this.remembersPresentation) return;
    const mode = this.newInvWaysOfPresenting ? SIZE_HEAD : COLOR_SIZE;
    await LocalSettings.setLocalSettingByKey(goodsStatInvPresentationMode, mode);
  }

  toggleSizesInHead() {
    this.newInvWaysOfPresenting = !this.newInvWaysOfPresenting;
    this.saveGoodsStatInvPresentationMode().catch(() => undefined);
  }
}
