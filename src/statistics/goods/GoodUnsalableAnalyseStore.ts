/*
 * Supplies the list of unsalable goods, its orders, filters and sums, and the days after which
 * goods count as such. That number is a saved parameter and no field of this store: the getter
 * reads it through unsalableDays, a change is saved before the list is reloaded, and each request
 * for the list also refreshes it.
 */
import type { SlideFilterItem } from '../../components/filter/SlideFilterItem';
import type { ListParams } from '../../components/list/ListBaseStore';
import { loadInBackground } from '../../core/loading/loadAgain';
import { reloadParameters } from '../../core/parameters/parameterLoaders';
import { saveParameter } from '../../core/parameters/saveParameter';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { spaced } from '../../core/texts/punctuation';
import { inUnits } from '../../core/texts/unitText';
import type { RestingGoods } from '../reportRows';
import { StatisticsApi } from '../StatisticsApi';
import { firstShops } from '../shopFilter';
import { GoodUnsalableAnalyseOrderMode } from '../statisticsConstants';
import { UNSALABLE_DAYS, unsalableDays } from '../unsalableDays';
import { GoodsReportStore } from './GoodsReportStore';
import { goodsReportFilters, shopFilters } from './goodsReportFilters';

const { byUnsalableDays, byLastSalesDate, byMarketDays } = GoodUnsalableAnalyseOrderMode;

/** Goods that lie in the shop and haven't sold for too long. */
export class GoodUnsalableAnalyseStore extends GoodsReportStore<RestingGoods> {
  /**
   * Initialised right after super() returns, so it holds the shops the screen began with, whatever
   * is chosen later. The panel's shop filter starts from it.
   */
  private readonly openersShops = this.shopId;

  constructor({ shopId }: { shopId?: string | number } = {}) {
    // An empty text or 0 falls back to firstShops() just as a missing shop does; 12 becomes '12'.
    super(String(shopId || firstShops()), byUnsalableDays);
  }

  get unsalableWarningDays() {
    return unsalableDays();
  }

  /** After a change the list is another one. */
  async onUnsalableWarningDaysChange(days: number) {
    // Must be finished before the reload, or the server would still list by the old days. If
    // saving fails, nothing is reloaded.
    await saveParameter(UNSALABLE_DAYS, days);
    await loadInBackground(() => this.reload());
  }

  get sortDataSource() {
    return [
      { key: byUnsalableDays, displayName: t('unsalableDays') },
      { key: byLastSalesDate, displayName: t('lastSaleDate') },
      { key: byMarketDays, displayName: t('daysOnShelves') },
    ];
  }

  get slideFilterDataSource(): SlideFilterItem[] {
    return [...shopFilters(this.shopItems, this.openersShops), ...goodsReportFilters()];
  }

  /** Another device may have changed the days by which the server lists them. */
  async executeRequest(params: ListParams) {
    // Both start at once and both are awaited, but only the goods are the result.
    const [goods] = await Promise.all([
      StatisticsApi.fetchUnsalableGoods(params),
      loadInBackground(() => reloadParameters([UNSALABLE_DAYS])),
    ]);
    return goods;
  }

  get sumBarItems() {
    const { stockNum = 0 } = this.sumInfo;
    return [
      { key: 'goods', name: t('unsalableGoods'), value: spaced(this.total, t('dress')) },
      {
        key: 'stock',
        name: t('allStockNum'),
        value: inUnits(stockNum, stores.goodPropsStore.defUnit),
      },
    ];
  }
}
