import { makeAutoObservable, observableRef } from 'mobx';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { DateUtl } from '../../core/numbers/DateUtl';
import { times } from '../../core/numbers/DecimalMath';
import { Features } from '../../core/rights/Features';
import { Generals } from '../../core/rights/Generals';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { shortFigure } from '../../core/texts/figureText';
import { HIDDEN } from '../../core/texts/hidden';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { captioned } from '../../core/texts/punctuation';
import { operation } from '../../net/operation';
import { type Share, sharesChart, slicesOf } from './sharesChart';

export const ConsumptionPrefType = { COLOR: 'COLOR', SIZE: 'SIZE', CLASS: 'CLASS' } as const;
export type ConsumptionPrefType = keyof typeof ConsumptionPrefType;
export type TrendType = 'saleMoney' | 'saleNum';

type Preference =
  | 'colorPreference'
  | 'sizePreference'
  | 'classPreference'
  | 'stylePreference'
  | 'materialPreference';

interface Portrait {
  salesIndex: Record<string, number>;
  custStat: Record<string, number> & { lastDate?: never };
  salesTrend?: { date: string; buyMoney: number; buyNum: number }[];
  preferences?: Record<Preference, Share[]>;
}

interface SumItem {
  title: string;
  val: string;
  extItems?: { title: string; val: string; unit: string }[];
  /** Says what it means. */
  tips?: string;
}

const load = operation<Portrait>('vx-bi-cust-impression-combDataForSaas');

const ALL_SHOPS = '-1';

const INDICATORS = [
  ['avgMonthlyBuyCount', shortFigure],
  ['avgMonthlyBuyMoney', moneyText],
  ['avgMonthlyBuyNum', shortFigure],
  ['avgUnitPrice', moneyText],
  ['avgTransValue', moneyText],
  ['buySumAvg', shortFigure],
] as const;

const PREFERENCES = {
  COLOR: 'colorPreference',
  SIZE: 'sizePreference',
  CLASS: 'classPreference',
} as const;

/** What a customer bought and likes, in one shop or in all. */
export class CustomerPortraitStore {
  customerPortraitData?: Portrait = undefined;
  consumptionTrendType: TrendType = 'saleMoney';
  consumptionPrefType: ConsumptionPrefType = ConsumptionPrefType.COLOR;
  currentSelectedShopIdx = 0;

  private readonly reads = new NewestRequest();

  constructor(readonly custId: number) {
    makeAutoObservable(this, { customerPortraitData: observableRef });
  }

  get shopItems() {
    if (!PermissionSvc.hasPermission(Features.customer.multiShopCheck)) return [];
    const shops = stores.commonStore.shops.map(({ id, name }) => ({ title: name, key: `${id}` }));
    return [{ title: t('allShops'), key: ALL_SHOPS }, ...shops];
  }

  get shopName() {
    return this.shopItems[this.currentSelectedShopIdx]?.title;
  }

  private shopParam(index: number) {
    if (!this.shopItems.length) return { shopId: stores.commonStore.shopId };
    return index > 0 ? { shopId: this.shopItems[index].key } : {};
  }

  /** The figures and the name of their shop change together, so a failure leaves both as they were. */
  load(shopIndex = this.currentSelectedShopIdx) {
    const asked = load({ compId: this.custId, ...this.shopParam(shopIndex) });
    return this.reads.apply(asked, ({ data }) => {
      this.currentSelectedShopIdx = shopIndex;
      this.customerPortraitData = data;
    });
  }

  setTrendType(type: TrendType) {
    this.consumptionTrendType = type;
  }

  setPrefType(type: ConsumptionPrefType) {
    this.consumptionPrefType = type;
  }

  get consumptionStatItems() {
    const figures = this.customerPortraitData?.salesIndex;
    return INDICATORS.map(([key, text]) => ({ title: t(key), val: text(figures?.[key] ?? 0) }));
  }

  get conIndicatorHelp() {
    return INDICATORS.map(([key]) => ({ title: captioned(t(key)), des: t(`${key}Tip`) }));
  }

  get sumItems(): SumItem[] {
    const stat: Record<string, number> = this.customerPortraitData?.custStat ?? {};
    const of = (key: string) => stat[key] ?? 0;
    const { businessParams } = stores.commonStore;
    const money = (title: string, key: string) => ({ title, val: moneyText(of(key)), unit: '' });
    const seesProfit = PermissionSvc.hasGeneralPermission(Generals.custProfit);
    const countsGifts = businessParams.buy_sum_avg_inc_gift !== '0';
    return [
      {
        title: t('saleGoodsTotalNum'),
        val: shortFigure(of('buySum')),
        extItems: [
          {
            title: t('returnGoodsNum'),
            val: shortFigure(of('backNum')),
            unit: t('numUnit', { num: of('backNum') }),
          },
          { title: t('returnGoodsRate'), val: rateText(of('backRate')), unit: '%' },
        ],
      },
      {
        title: t('saleMoneySum'),
        val: moneyText(of('totalMoney')),
        extItems: [
          money(t('dedZero'), 'favorMoney'),
          money(t('actDiscount'), 'actMoney'),
          money(t('couponOffer'), 'couponsMoney'),
          money(t('pointsExchangeAmount'), 'scoreMoney'),
          money(t('otherCost'), 'otherCost'),
        ],
      },
      { title: t('custProfit'), val: seesProfit ? moneyText(of('profit')) : HIDDEN },
      {
        title: t('jointSeveralRate'),
        val: shortFigure(of('buySumAvg')),
        tips: t(countsGifts ? 'jointSeveralRateTip' : 'jointSeveralRateTipNotContainGift'),
      },
      { title: t('lastConsumptionTime'), val: DateUtl.dateText(stat.lastDate) || '--' },
    ];
  }

  /** Nothing while there is nothing to draw: the page then says so in place of former charts. */
  get consumptionTrendChatData() {
    const trend = this.customerPortraitData?.salesTrend;
    if (!trend?.length) return undefined;
    const isMoney = this.consumptionTrendType === 'saleMoney';
    const color = '#ffbd52';
    const axis = { axisTick: { show: false }, axisLine: { show: false } };
    return {
      tooltip: { trigger: 'axis' },
      grid: { left: '20%', top: '10%', bottom: 24 },
      xAxis: {
        type: 'category',
        ...axis,
        data: trend.map(({ date }) => DateUtl.ruleDateStr(date, 'YY-MM')),
      },
      yAxis: { type: 'value', ...axis, splitLine: { show: true, lineStyle: { type: 'dashed' } } },
      series: [
        {
          type: 'line',
          smooth: true,
          itemStyle: { color },
          lineStyle: { color },
          label: { show: true, position: 'top', fontSize: 12, color },
          data: trend.map(({ buyMoney, buyNum }) => (isMoney ? buyMoney : buyNum)),
        },
      ],
    };
  }

  get slices() {
    return slicesOf(
      this.customerPortraitData?.preferences?.[PREFERENCES[this.consumptionPrefType]],
    );
  }

  get consumptionPrefChatData() {
    return sharesChart(this.slices);
  }
}

const rateText = (fraction: number) => shortFigure(Math.round(times(fraction, 100) * 100) / 100);
