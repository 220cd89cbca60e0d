import { makeAutoObservable, observableRef } from 'mobx';
import type { FilterBarModel } from '../../components/filter/FilterBarModel';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { DateUtl } from '../../core/numbers/DateUtl';
import { times } from '../../core/numbers/DecimalMath';
import { NumberUtl } from '../../core/numbers/NumberUtl';
import { Features } from '../../core/rights/Features';
import { Generals } from '../../core/rights/Generals';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { percentText, shortFigure } from '../../core/texts/figureText';
import { HIDDEN } from '../../core/texts/hidden';
import { type TextKey, t } from '../../core/texts/i18n';
import { moneyInWords, moneyText } from '../../core/texts/moneyText';
import { piecesText } from '../../core/texts/piecesText';
import { counted } from '../../core/texts/punctuation';
import { operation } from '../../net/operation';
import { hasCard } from '../card/hasCard';
import { CustomerDetailsStore } from '../file/CustomerDetailsStore';
import { barItem } from '../index/partyFilterBar';

type Figure =
  | 'totalMoney'
  | 'buySum'
  | 'profit'
  | 'frequency'
  | 'buySumAvg'
  | 'favorMoney'
  | 'actMoney'
  | 'couponsMoney'
  | 'scoreMoney'
  | 'otherCost'
  | 'backNum'
  | 'backRate'
  | 'couponsNum'
  | 'timesCardReceiveNum';

type CustomerStat = Partial<Record<Figure, number>> & { lastDate?: string };

/** A figure, and of what it consists. */
export interface DashboardItemModal {
  key: string;
  title: string;
  value: string;
  /** Says what it means. */
  tips?: string;
  ext?: { title: string; value: string }[];
}

const loadCustStat = operation<CustomerStat>('vx-mdm-user-cust-stat');

const ALL_SHOPS = '-1';

/** The figures of one customer, for one shop or for all. */
export class CustomerStatisticalStore {
  customerStatData?: CustomerStat = undefined;
  /** Who he is, and what he has. */
  readonly file: CustomerDetailsStore;
  /** Offers the shops to whoever may see more than his own. */
  readonly filterBarModels: FilterBarModel[];

  private statShopId?: number | string = undefined;
  private readonly reads = new NewestRequest();

  constructor(readonly compId: number) {
    this.file = new CustomerDetailsStore(compId);
    this.filterBarModels = shopFilter();
    makeAutoObservable(this, {
      customerStatData: observableRef,
      file: false,
      filterBarModels: false,
    });
  }

  get shopId() {
    const [filter] = this.filterBarModels;
    // Which shops there are may not be known yet.
    if (!filter) return maySeeAll() ? undefined : stores.commonStore.shopId;
    return filter.currentSelectedKey === ALL_SHOPS ? undefined : filter.currentSelectedKey;
  }

  loadCustStat() {
    const { compId, shopId } = this;
    // Those of one shop don't stand under the name of another one.
    if (shopId !== this.statShopId) this.customerStatData = undefined;
    this.statShopId = shopId;
    return this.reads.apply(loadCustStat({ compId, ...(shopId && { shopId }) }), ({ data }) => {
      this.customerStatData = data;
    });
  }

  async load() {
    this.file.loadCustExtraInfo();
    await Promise.all([this.file.loadCutDetails(), this.loadCustStat()]);
  }

  get dashboardDataSource(): DashboardItemModal[] {
    const stat = this.customerStatData ?? {};
    const { businessParams, priceScale } = stores.commonStore;
    const of = (key: Figure) => stat[key] ?? 0;
    const figure = (key: Figure) => shortFigure(of(key));
    const money = (title: TextKey, key: Figure) => ({
      title: t(title),
      value: moneyInWords(of(key)),
    });
    const backRate = NumberUtl.toFixed(times(of('backRate'), 100), priceScale);
    const countsGifts = businessParams.buy_sum_avg_inc_gift !== '0';
    const seesProfit = PermissionSvc.hasGeneralPermission(Generals.custProfit);
    return [
      {
        key: 'totalMoney',
        title: t('saleMoneySum'),
        value: moneyText(stat.totalMoney ?? 0),
        ext: [
          money('dedZero', 'favorMoney'),
          money('actDiscount', 'actMoney'),
          money('couponOffer', 'couponsMoney'),
          money('pointsExchangeAmount', 'scoreMoney'),
          money('otherCost', 'otherCost'),
        ],
      },
      {
        key: 'buySum',
        title: t('saleGoodsTotalNum'),
        value: figure('buySum'),
        ext: [
          { title: t('returnGoodsNum'), value: piecesText(figure('backNum')) },
          { title: t('returnGoodsRate'), value: percentText(backRate) },
        ],
      },
      {
        key: 'profit',
        title: t('custProfit'),
        value: seesProfit ? moneyText(stat.profit ?? 0) : HIDDEN,
      },
      {
        key: 'frequency',
        title: t('consumptionFrequency'),
        value: t('timesPerMonth', { count: figure('frequency') }),
      },
      {
        key: 'buySumAvg',
        title: t('jointSeveralRate'),
        value: figure('buySumAvg'),
        tips: t(countsGifts ? 'jointSeveralRateTip' : 'jointSeveralRateTipNotContainGift'),
      },
      {
        key: 'lastDate',
        title: t('lastConsumptionTime'),
        value: DateUtl.dateText(stat.lastDate) || '--',
      },
    ];
  }

  /** Coupons belong to members with a card, unless the shop gives them to everybody. */
  get showCoupons() {
    return (
      hasCard(this.file.custBSItem) ||
      stores.commonStore.businessParams.rofa_coupon_owner_mode === '1'
    );
  }

  get coupsNumStr() {
    const count = this.file.custStatSalesItem?.couponsNum;
    return count ? t('couponsLeft', { count }) : '';
  }

  get timesCardReceiveNumStr() {
    const count = this.file.custStatSalesItem?.timesCardReceiveNum;
    return count ? t('cardsHeld', { count }) : '';
  }
}

const maySeeAll = () => PermissionSvc.hasPermission(Features.customer.multiShopCheck);

function shopFilter() {
  const { shops = [], shopId } = stores.commonStore;
  if (!maySeeAll() || shops.length < 2) return [];
  const options = shops.map(({ id, name }) => ({
    key: String(id),
    displayName: id === shopId ? name + counted(t('currentShop')) : name,
  }));
  const all = { key: ALL_SHOPS, displayName: t('allShops') };
  return [barItem('shopId', all.displayName, [all, ...options])];
}
