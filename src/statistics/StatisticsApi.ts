import { NetClient, type Params } from '../net/NetClient';
import type { Rows } from '../net/operation';

/** Is given the function that cancels the request. */
export type CancelHandle = (cancel: () => void) => void;

/** One report of the business server. */
const report =
  <Reply = Rows<unknown>>(apiKey: string) =>
  (params: Params = {}, onStart?: CancelHandle) => {
    const controller = new AbortController();
    onStart?.(() => controller.abort());
    return NetClient.post<Reply>(
      '/api.do',
      { apiKey, ...params },
      onStart && { cancelHandle: { signal: controller.signal } },
    );
  };

/** What the sales of some days came to and what they brought. */
export interface ProfitSum {
  money: number;
  costMoney: number;
  faverMoney: number;
  profit: number;
  scoreDedu: number;
  actMoney: number;
  coupMoney: number;
  grossProfitMargin: number;
  giftPayMoney: number;
  showGiftPay: boolean;
}

type Figures<Name extends string> = Partial<Record<Name, number>>;

/** The business of some days by its sides. What somebody may not see isn't there. */
export interface DayEndSum {
  sales?: Figures<'salesMoney' | 'salesNum' | 'billNum' | 'backMoney'>;
  profit?: Figures<'costMoney' | 'profit' | 'grossProfitMargin'>;
  cust?: Figures<'buyerNum' | 'addNum' | 'rechargeMoney'>;
  staff?: Figures<'performance'>;
  goods?: Figures<'soldStyleNum' | 'stockNum' | 'purNum' | 'purMoney'>;
  cash?: Figures<'inMoney' | 'outMoney'> & {
    accounts?: { name: string; money: number }[];
    isOwnShop?: boolean;
  };
}

/** The statistics of the business: rankings, profit, day ends and goods. */
export const StatisticsApi = {
  fetchStatisticsCustomerAnalyseData: report('vx-rofa-fetchStatisticsCustomerAnalyseData'),
  fetchCustomerAnalyseDataWithRecharge: report('vx-rofa-fetchCustomerAnalyseDataWithRecharge'),
  fetchCustomerAnalyseDataWithScore: report('vx-rofa-fetchCustomerAnalyseDataWithScore'),
  fetchStatisticsStaffPerformanceData: report('vx-rofa-fetchStatisticsStaffPerformanceData'),
  fetchRechargeRankingData: report('vx-rofa-fetchRechargeRankingData'),

  fetchProfitBySku: report('vx-rofa-fetchProfitBySku'),
  fetchShopProfitData: report('vx-rofa-fetchShopProfitData'),
  fetchProfitBySupp: report('vx-rofa-fetchProfitBySupp'),
  fetchProfitByBrand: report('vx-rofa-fetchProfitByBrand'),
  fetchProfitByBill: report('vx-rofa-fetchProfitByBill'),
  fetchProfitByCust: report('vx-rofa-fetchProfitByCust'),
  fetchProfitBySeller: report('vx-rofa-fetchProfitBySeller'),
  fetchProfitSum: report<ProfitSum>('vx-rofa-diary-findProfitSum'),

  fetchDayEndSum: report<DayEndSum>('vx-rofa-fetchDayEndSum'),
  fetchPdfData: report<{ val: string }>('vx-rofa-fetchPdfData'),
  fetchDayEndList: report<Rows<{ proDate: string }>>('vx-rofa-fetchDayEndList'),

  fetchMatPercentData: report('vx-rofa-fetchMatPercentData'),
  fetchMatStatisticsSalesData: report('vx-rofa-fetchMatStatisticsSalesData'),
  fetchMatStatisticsUnsalesData: report('vx-rofa-fetchMatStatisticsUnsalesData'),
  fetchStatUnsalableDataV2: report('vx-rofa-fetchStatUnsalableDataV2'),
  fetchStatSpuStates: report('vx-rofa-fetchStatSpuStates'),
  fetchSpuIntelligentCustomers: report('vx-rofa-fetchSpuIntelligentCustomers'),
  fetchSpuReplenishmentList: report('vx-rofa-fetchSpuReplenishmentList'),
  fetchSpuReturnList: report('vx-rofa-fetchSpuReturnList'),
};
