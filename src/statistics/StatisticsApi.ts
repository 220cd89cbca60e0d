import { NetClient, type Params } from '../net/NetClient';
import { operation, type Rows } from '../net/operation';
import type {
  LikelyCustomer,
  ProfitRow,
  RankedGoods,
  RankedPerson,
  RestingGoods,
  SalesShare,
  ShopDayEnd,
  SoldGoods,
} from './reportRows';
import type { SuggestedStyle } from './tags/SuggestedPurchase';

const SUM_TIMEOUT_MS = 15_000;

/** Is given the function that cancels the request. */
export type CancelHandle = (cancel: () => void) => void;

/** One report of the business server. */
const report =
  <Reply>(apiKey: string) =>
  (params: Params = {}, onStart?: CancelHandle) => {
    const controller = new AbortController();
    onStart?.(() => controller.abort());
    return NetClient.post<Reply>(
      '/api.do',
      { apiKey, ...params },
      onStart && { cancelHandle: { signal: controller.signal } },
    );
  };

type Report<Reply> = ReturnType<typeof report<Reply>>;
type RowOf<Reply extends Rows<unknown>> = NonNullable<Reply['rows']>[number];

/** The same with its rows as pages read them, whichever server answers. */
const translated =
  <Reply extends Rows<unknown>>(
    load: Report<Reply>,
    translate: (row: RowOf<Reply>) => RowOf<Reply>,
  ): Report<Reply> =>
  async (...request) => {
    const reply = await load(...request);
    const rows = reply.data?.rows as RowOf<Reply>[] | undefined;
    return rows ? { ...reply, data: { ...reply.data, rows: rows.map(translate) } } : reply;
  };

/** Goods go by two names: those of the catalogue and those of the reports. */
const withGoodsNames = <Row extends Partial<RestingGoods>>(row: Row): Row => ({
  dresName: row.name,
  dresCode: row.code,
  fileId: row.docId,
  ...row,
});

/** A class says at which level it stands. */
const withLevel =
  (level: number) =>
  (row: SalesShare): SalesShare => ({
    level,
    ...row,
    subRows: row.subRows?.map(withLevel(level + 1)),
  });

type Figures<Name extends string> = Partial<Record<Name, number>>;

/**
 * What the sales of some days came to and what they brought. What was taken off whole bills isn't there
 * where a search picks goods out of them.
 */
export interface ProfitSum
  extends Figures<
    'costMoney' | 'faverMoney' | 'scoreDedu' | 'actMoney' | 'coupMoney' | 'giftPayMoney'
  > {
  money: number;
  profit: number;
  grossProfitMargin: number;
  showGiftPay?: boolean;
  /** Pieces that were sold before anybody said what they cost. Only our server tells it. */
  withoutCostNum?: number;
}

export type OperatingPart =
  | 'netSales'
  | 'svipMoney'
  | 'finInMoney'
  | 'costMoney'
  | 'purchaseFees'
  | 'finExpMoney'
  | 'giftMoney';

/** What the business kept of all that came in, its parts with their share, and the change since the last period. */
export interface OperatingProfitSum
  extends Figures<OperatingPart | `${OperatingPart}Rate` | 'momRate' | 'momGrossProfitMarginRate'> {
  profit: number;
  grossProfitMargin: number;
  showGiftPay: boolean;
}

/** The business of some days by its sides. What somebody may not see isn't there. */
export interface DayEndSum {
  sales?: Figures<'salesMoney' | 'salesNum' | 'billNum' | 'backMoney'>;
  profit?: Figures<
    'costMoney' | 'withoutCostNum' | 'profit' | 'grossProfitMargin' | 'operatingProfit'
  >;
  cust?: Figures<'buyerNum' | 'addNum' | 'rechargeMoney'>;
  staff?: Figures<'performance'>;
  goods?: Figures<'soldStyleNum' | 'stockNum' | 'purNum' | 'purMoney'>;
  cash?: Figures<'inMoney' | 'outMoney' | 'supplierMoney'> & {
    accounts?: { name: string; money: number }[];
    isOwnShop?: boolean;
  };
}

/** `count` is how many lie about, also where no rows were asked for. */
export interface Unsalable extends Rows<RestingGoods> {
  count: number;
  sum: Figures<'stockNum' | 'stockMoney'>;
}

/** The statistics of the business: rankings, profit, day ends and goods. */
export const StatisticsApi = {
  fetchCustomersBySales: report<Rows<RankedPerson>>('vx-rofa-fetchStatisticsCustomerAnalyseData'),
  fetchCustomersByRecharge: report<Rows<RankedPerson>>(
    'vx-rofa-fetchCustomerAnalyseDataWithRecharge',
  ),
  fetchCustomersByScore: report<Rows<RankedPerson>>('vx-rofa-fetchCustomerAnalyseDataWithScore'),
  fetchStaffBySales: report<Rows<RankedPerson>>('vx-rofa-fetchStatisticsStaffPerformanceData'),
  fetchStaffByRecharge: report<Rows<RankedPerson>>('vx-rofa-fetchRechargeRankingData'),

  fetchProfitBySku: translated(report<Rows<ProfitRow>>('vx-rofa-fetchProfitBySku'), (row) => ({
    num: row.salesNum,
    ...row,
  })),
  fetchProfitByShop: report<Rows<ProfitRow>>('vx-rofa-fetchShopProfitData'),
  fetchProfitBySupplier: report<Rows<ProfitRow>>('vx-rofa-fetchProfitBySupp'),
  fetchProfitByBrand: report<Rows<ProfitRow>>('vx-rofa-fetchProfitByBrand'),
  fetchProfitByBill: report<Rows<ProfitRow>>('vx-rofa-fetchProfitByBill'),
  fetchProfitByCustomer: report<Rows<ProfitRow>>('vx-rofa-fetchProfitByCust'),
  fetchProfitByStaff: report<Rows<ProfitRow>>('vx-rofa-fetchProfitBySeller'),
  fetchProfitSum: operation<ProfitSum>('vx-rofa-diary-findProfitSum', { timeout: SUM_TIMEOUT_MS }),
  fetchOperatingProfit: operation<OperatingProfitSum>('vx-rofa-diary-findOperatingProfit'),

  fetchDayEndSum: report<DayEndSum>('vx-rofa-fetchDayEndSum'),
  fetchDayEndPdf: report<{ val: string }>('vx-rofa-fetchPdfData'),
  fetchDayEndList: report<Rows<ShopDayEnd>>('vx-rofa-fetchDayEndList'),

  fetchSalesShares: translated(
    report<Rows<SalesShare>>('vx-rofa-fetchMatPercentData'),
    withLevel(1),
  ),
  fetchGoodsBySales: report<Rows<RankedGoods>>('vx-rofa-fetchMatStatisticsSalesData'),
  fetchGoodsByLeastSales: translated(
    report<Rows<RankedGoods>>('vx-rofa-fetchMatStatisticsUnsalesData'),
    withGoodsNames,
  ),
  fetchUnsalableGoods: translated(
    report<Unsalable>('vx-rofa-fetchStatUnsalableDataV2'),
    withGoodsNames,
  ),
  fetchSoldGoods: report<Rows<SoldGoods>>('vx-rofa-fetchStatSpuStates'),
  fetchLikelyCustomers: report<Rows<LikelyCustomer>>('vx-rofa-fetchSpuIntelligentCustomers'),
  fetchSuggestedPurchases: report<Rows<SuggestedStyle>>('vx-rofa-fetchSpuReplenishmentList'),
  fetchSuggestedReturns: report<Rows<SuggestedStyle>>('vx-rofa-fetchSpuReturnList'),
};
