/*
 * Gathers three views of the goods sold in a period: a list ranked by money, charts of shares, and
 * figures on unsalable goods. One reload starts all three reads side by side. Charts and unsalable
 * figures are stored together with the scope or shops they were read for. The getters compare that
 * label with the present choice and hide results that no longer match, so a change of days or
 * shops needs no explicit clearing.
 */
import { action, computed, makeObservable, observable, observableRef } from 'mobx';
import type { ListParams } from '../../components/list/ListBaseStore';
import type { PieEntry } from '../../components/picture/PieView';
import { loadInBackground } from '../../core/loading/loadAgain';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { DateUtl } from '../../core/numbers/DateUtl';
import { AnalyseBaseStore } from '../AnalyseBaseStore';
import type { RankedGoods } from '../reportRows';
import { StatisticsApi, type Unsalable } from '../StatisticsApi';
import { DateChooseMode } from '../statisticsConstants';
import { sharePages } from './sharePages';

export interface GoodsChart {
  title: string;
  logName: string;
  rows: PieEntry[];
}

/** The goods of some days at one look: what they sold by each property, the best of them, and what lies about. */
export class GoodAnalyseStore extends AnalyseBaseStore<RankedGoods> {
  chartActiveIndex = 0;
  private charts?: { scope: string; items: GoodsChart[] } = undefined;
  private unsalable?: { scope: string; data: Unsalable } = undefined;
  private readonly chartReads = new NewestRequest();
  private readonly unsalableReads = new NewestRequest();

  constructor() {
    super();
    makeObservable<this, 'charts' | 'unsalable'>(this, {
      chartActiveIndex: observable,
      charts: observableRef,
      unsalable: observableRef,
      chartItems: computed,
      setActiveChartItem: action,
    });
    const today = DateUtl.currentDate();
    this.setDateMode(DateChooseMode.month);
    this.setDate(DateUtl.getMonthFirstDay(today), DateUtl.getMonthFinalDay(today));
  }

  get rowKey() {
    return 'tenantSpuId' as const;
  }

  /** One for each page with shares, in their order; none while others are on their way. */
  get chartItems(): GoodsChart[] {
    return this.charts?.scope === this.scope ? this.charts.items : [];
  }

  get activeChartItem(): GoodsChart | undefined {
    // Undefined while the charts are hidden or when the index lies past the last chart; a reload
    // doesn't reset the index.
    return this.chartItems[this.chartActiveIndex];
  }

  setActiveChartItem(index: number) {
    this.chartActiveIndex = index;
  }

  /** What lies about in the chosen shops, whatever the days. */
  get unsalableSum(): Unsalable | undefined {
    // Compared by shops alone, so new days keep these figures while other shops hide them.
    return this.unsalable?.scope === this.selectedShopIds ? this.unsalable.data : undefined;
  }

  override reload(): Promise<unknown> {
    return Promise.all([super.reload(), this.loadCharts(), this.loadUnsalableData()]);
  }

  private loadCharts() {
    return loadInBackground(() => {
      // Taken before anything is awaited, as the choice may change meanwhile. A read begun for May
      // that ends after a switch to June is stored under May's scope, so chartItems stays empty
      // until June's charts arrive.
      const { scope, opener } = this;
      const read = Promise.all(
        sharePages().map(async (page) => {
          // The slices are computed from the loaded rows, so they are read after the wait. One
          // failing page fails the whole set.
          await page.begin(opener).reload();
          return { title: page.title, logName: page.logName, rows: page.chartsItems };
        }),
      );
      return this.chartReads.apply(read, (items) => {
        this.charts = { scope, items };
      });
    });
  }

  /** A failure leaves the figures out: they are no reason for an alert. */
  loadUnsalableData() {
    return loadInBackground(() => {
      const shopIds = this.selectedShopIds;
      const jsonParam = { shopIds, searchSum: 1, searchList: 0 };
      const request = StatisticsApi.fetchUnsalableGoods({ jsonParam });
      return this.unsalableReads.apply(request, ({ data }) => {
        this.unsalable = { scope: shopIds, data };
      });
    });
  }

  /**
   * The incoming jsonParam is dropped for the store's own, and the order stands last so that
   * nothing in it can override the ranking.
   */
  request({ jsonParam: _own, ...params }: ListParams) {
    const jsonParam = { ...this.jsonParam, orderBy: 'totalMoney', orderByDesc: true };
    return StatisticsApi.fetchGoodsBySales({ ...params, jsonParam });
  }
}
