import { action, computed, makeObservable, observable, observableRef, runInAction } from 'mobx';
import { FilterType } from '../../components/filter/FilterType';
import type { SlideFilterItem } from '../../components/filter/SlideFilterItem';
import type { ListParams } from '../../components/list/ListBaseStore';
import { beginListRead, LIST_READ_SKIPPED } from '../../components/list/listRead';
import { RefreshState } from '../../components/list/RefreshState';
import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { showError } from '../../components/popup/showError';
import { plus } from '../../core/DecimalMath';
import { type TextKey, t } from '../../core/i18n';
import type { Json } from '../../core/Json';
import { NewestRequest } from '../../core/NewestRequest';
import { PermissionSvc } from '../../core/PermissionSvc';
import { costText, figureText, HIDDEN_COST } from '../figureText';
import { ReportScopeStore } from '../ReportScopeStore';
import { type ProfitSum, StatisticsApi } from '../StatisticsApi';
import {
  getMatPrice,
  marginText,
  PROFIT_DIMENSIONS,
  type ProfitDimension,
  profitColumns,
} from './profitDimensions';

const PAGE_SIZE = 20;

const DIMENSIONS = Object.keys(PROFIT_DIMENSIONS) as ProfitDimension[];

/** Profit by goods, shop, supplier, brand, bill, seller or customer, and what led to it. */
export class SalesStatisticProfitStore extends ReportScopeStore {
  dimension?: ProfitDimension = 'goodsProfit';
  /** 1 asks for the first page, anything else for the one after those that are there. */
  pageNo = 1;
  data: Json[] = [];
  /** The goods as the server sends them, for the table across the whole phone. */
  rows: Json[] = [];
  /** How many rows there are on all pages. */
  total = 0;
  refreshState = RefreshState.Idle;
  sumData?: ProfitSum = undefined;
  readonly numberOfSumCol = 2;
  readonly tipTextHeight = 220;
  private goodsFilter: ListParams = {};
  private loadedPage = 0;
  private readonly sums = new NewestRequest();

  constructor() {
    super();
    makeObservable<this, 'goodsFilter' | 'forget'>(this, {
      dimension: observable,
      pageNo: observable,
      data: observableRef,
      rows: observableRef,
      total: observable,
      refreshState: observable,
      sumData: observableRef,
      goodsFilter: observableRef,
      sortType: computed,
      landScapeItems: computed,
      saleSumData: computed,
      setGoodsFilter: action,
      forget: action,
    });
  }

  /** The ranking by the name that users read. */
  get sortType(): string {
    return this.dimension ? t(this.dimension) : '';
  }

  set sortType(name: string) {
    this.dimension = DIMENSIONS.find((dimension) => t(dimension) === name);
    this.forget();
  }

  get tipText() {
    return t('profitTip');
  }

  get leftTitle() {
    return this.dimension ? profitColumns(this.dimension).left : [];
  }

  get rightTitle() {
    return this.dimension ? profitColumns(this.dimension).right : [];
  }

  override setDate(startDate: string, endDate: string) {
    super.setDate(startDate, endDate);
    this.forget();
    this.sumData = undefined;
  }

  override setShops(choice: string | readonly string[]) {
    super.setShops(choice);
    this.forget();
    this.sumData = undefined;
  }

  /** Chooses one of the shops that are offered, by its place. */
  selectedShopItemIdx(index: number) {
    const shop = this.shopItems[index];
    if (shop) this.setShops(shop.key);
  }

  /** Narrows the goods by supplier, season, brand or class. */
  setGoodsFilter(filter: ListParams) {
    this.goodsFilter = filter;
    if (this.dimension === 'goodsProfit') this.forget();
  }

  fetchProfitBySku = () => this.fetchPage('goodsProfit');
  fetchProfitByShop = () => this.fetchPage('shopProfit');
  fetchProfitBySupp = () => this.fetchPage('manufacturerProfit');
  fetchProfitByBrand = () => this.fetchPage('brandProfit');
  fetchBillStatistic = () => this.fetchPage('saleTitleProfit');
  fetchSellerStatistic = () => this.fetchPage('staffProfit');
  fetchCustStatistic = () => this.fetchPage('cusProfit');

  fetchProfitSum() {
    const request = StatisticsApi.fetchProfitSum({ wrapper: true, jsonParam: this.jsonParam });
    return this.sums.apply(request, ({ data }) => {
      this.sumData = data;
    });
  }

  get saleSumData() {
    const { sumData } = this;
    if (!sumData) return [];
    const tile = (title: TextKey, text: string) => ({ title: t(title), text });
    const { actMoney, coupMoney, showGiftPay } = sumData;
    return [
      tile('saleTotalMoney', figureText(sumData.money)),
      tile('totalPurprice', costText(sumData.costMoney)),
      tile('scoreExchange', figureText(sumData.scoreDedu)),
      tile('actDiscount', figureText(plus(actMoney, coupMoney))),
      tile('eraseMoney', figureText(sumData.faverMoney)),
      tile('totalProfitTitle', figureText(sumData.profit)),
      tile('totalProfitTitleScale', marginText(sumData.grossProfitMargin)),
      { ...tile('storedGiftDeduction', figureText(sumData.giftPayMoney)), hide: !showGiftPay },
    ];
  }

  /** By what goods can be narrowed, as far as the user may see it. */
  get filterDataSource(): SlideFilterItem[] {
    const { DropDownType, GoodsClass } = FilterType;
    const items: SlideFilterItem[] = [
      { key: 'suppId', title: t('provider'), filterType: DropDownType },
      { key: 'season', title: t('season'), filterType: DropDownType },
      { key: 'brandId', title: t('brand'), filterType: DropDownType },
      { key: 'classId', title: t('class'), filterType: GoodsClass },
    ];
    PermissionSvc.updateDataSourceGeneratePermission(items);
    return items;
  }

  getLandScapeHeaderItems() {
    const titles: [TextKey, string][] = [
      ['sort', '15%'],
      ['goods', '25%'],
      ['totalPurprice', '15%'],
      ['sales_profit', '15%'],
      ['salesPieces', '15%'],
      ['salesSum', '15%'],
    ];
    return titles.map(([title, width]) => ({ title: t(title), wrapperStyle: { width } }));
  }

  get landScapeItems() {
    return this.rows.map((row, index) => {
      const goods = {
        ...{ title: row.dresCode, subTitle: row.dresName, type: 'good' },
        price: figureText(getMatPrice(row)),
        url: getUrlFromAllByHeight.docURL(row.fileId?.split(',')[0]),
      };
      const cells: Json[] = [
        { title: row.vxSeq, type: 'order' },
        goods,
        { title: row.costMoney ?? HIDDEN_COST },
        { title: row.profit },
        { title: row.salesNum },
        { title: row.money },
      ];
      const widths = this.getLandScapeHeaderItems();
      return {
        key: String(index),
        rows: cells.map((cell, place) => ({ ...cell, wrapperStyle: widths[place].wrapperStyle })),
      };
    });
  }

  /** The goods for the table across the whole phone: the first page, or the next one. */
  loadLandscapeData(onSuccess: (page: Json[]) => void, onFailure: () => void) {
    return this.readGoods(1, onSuccess, onFailure);
  }

  loadMoreLandscapeData(onSuccess: (page: Json[]) => void, onFailure: () => void) {
    return this.readGoods(this.loadedPage + 1, onSuccess, onFailure);
  }

  private async readGoods(page: number, onSuccess: (page: Json[]) => void, onFailure: () => void) {
    runInAction(() => {
      this.pageNo = page;
    });
    try {
      await this.fetchProfitBySku();
      onSuccess(this.landScapeItems.slice((page - 1) * PAGE_SIZE));
    } catch (error) {
      showError(error);
      onFailure();
    }
  }

  /** What was loaded belongs to other days, shops or another ranking. */
  private forget() {
    this.data = [];
    this.rows = [];
    this.total = 0;
    this.pageNo = 1;
    this.loadedPage = 0;
  }

  /**
   * The pages that came are counted here, so that a failed one is asked for again. A newer first page
   * drops the one under way, and so does another choice.
   */
  private async fetchPage(dimension: ProfitDimension) {
    if (dimension !== this.dimension) return;
    const isFirst = this.pageNo <= 1 || !this.data.length;
    const read = beginListRead(this, isFirst);
    if (!read) return;
    const { fetch, map } = PROFIT_DIMENSIONS[dimension];
    const isGoods = dimension === 'goodsProfit';
    const scope = () => JSON.stringify([this.dimension, this.jsonParam, this.goodsFilter]);
    const asked = scope();
    const page = isFirst ? 1 : this.loadedPage + 1;
    const request = fetch({
      ...{ pageSize: PAGE_SIZE, pageNo: page, wrapper: true },
      ...{ orderBy: 'profit', orderByDesc: true },
      jsonParam: {
        ...this.jsonParam,
        ...(isGoods && this.goodsFilter),
        ...{ searchList: 1, searchSum: 0, searchCount: 1 },
      },
    });
    try {
      const response = await read.settle(request);
      if (response === LIST_READ_SKIPPED || scope() !== asked) return;
      const rows = response.data?.rows ?? [];
      runInAction(() => {
        this.data = [...(isFirst ? [] : this.data), ...rows.map(map)];
        if (isGoods) this.rows = [...(isFirst ? [] : this.rows), ...rows];
        this.total = response.data?.total ?? 0;
        this.loadedPage = page;
      });
    } catch (error) {
      runInAction(() => {
        this.refreshState = RefreshState.Idle;
      });
      throw error;
    } finally {
      read.end();
    }
  }
}
