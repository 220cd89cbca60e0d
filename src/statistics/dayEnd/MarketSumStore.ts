import { computed, makeObservable, observableRef } from 'mobx';
import { BillSubType } from '../../bill/BillSubType';
import { BillType } from '../../bill/BillType';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { seesCosts } from '../../core/rights/seesCosts';
import { stores } from '../../core/stores';
import { figureText } from '../../core/texts/figureText';
import { type TextKey, t } from '../../core/texts/i18n';
import { InExpType } from '../../finance/inExp/InExpType';
import { fileAddress } from '../../net/fileAddress';
import { CustomerAnalyseStore } from '../customers/CustomerAnalyseStore';
import { SortType } from '../customers/customerRankings';
import { ProfitStatStore } from '../profit/ProfitStatStore';
import { marginText } from '../profit/profitDimensions';
import { ReportScopeStore } from '../ReportScopeStore';
import { reportMoney } from '../reportMoney';
import { type DayEndSum, StatisticsApi } from '../StatisticsApi';
import { ALL_SHOPS } from '../shopFilter';
import { SalesStatisticStaffPerformanceStore } from '../staff/SalesStatisticStaffPerformanceStore';
import { type MoneyNow, moneyNow, readMoneyNow } from './moneyNow';

/** Where an entry leads; what the page is handed is made when it is opened. */
interface ActionParam {
  target: string;
  payload: () => object;
}

export interface SumItem {
  key: string;
  title: string;
  value: string;
  actionParam?: ActionParam;
  disable: boolean;
}

export interface SumSection {
  key: string;
  title: string;
  desc?: string;
  data: SumItem[];
}

interface Target {
  target: string;
  payload: (scope: ReportScopeStore) => object;
}

interface Entry {
  field: string;
  title: TextKey;
  text?: (figure: unknown, part: Record<string, unknown>) => string;
  /** It tells what goods cost. */
  isCost?: boolean;
  /** It leads to its report where the server doesn't tell the figure. */
  isReport?: boolean;
  /** What it leads to, where that isn't the section's report. */
  own?: (scope: ReportScopeStore) => Target | undefined;
}

interface Section {
  key: string;
  title: TextKey;
  /** The part of the answer that it shows. */
  part: keyof DayEndSum;
  right: string;
  target: string;
  payload: (scope: ReportScopeStore) => object;
  /** Whether the report behind it shows the own shop alone, and so other sums than those of several. */
  isOwnShopOnly?: () => boolean;
  entries: Entry[];
}

const countText = (figure: unknown) => figureText(Number(figure) || 0);

const money = (field: string, title: TextKey, own?: Entry['own']): Entry => ({
  field,
  title,
  own,
  text: reportMoney,
});

/** The money of one day alone; several days are seen in their month. */
const cashOfDay =
  (kind: InExpType) =>
  ({ startDate, endDate }: ReportScopeStore) =>
    startDate === endDate
      ? { target: 'IncomeExpensesChartScreen', payload: () => ({ kind, period: startDate }) }
      : undefined;

const recharges = () => ({
  target: 'CustomerAnalyseScreen',
  payload({ opener }: ReportScopeStore) {
    const store = new CustomerAnalyseStore().begin(opener);
    store.setHeadSortType(SortType.Recharge);
    return { store };
  },
});

/** What is left once other expenses are paid, too, and begins with these: sales are known by then. */
const kept = () => ({
  target: 'ProfitStatScreen',
  payload({ opener }: ReportScopeStore) {
    const store = new ProfitStatStore().begin(opener);
    store.setProfitType(1);
    store.setOperatingProfitType(1);
    return { store };
  },
});

const bills =
  (billType: BillType) =>
  ({ startDate, endDate, selectedShopIds }: ReportScopeStore) => ({
    billType,
    date: { start: startDate, end: endDate },
    shopId: selectedShopIds,
  });

/** An exchange has some too, beside what it sells. */
const returnedGoods = () => ({
  target: 'BillHistoryScreen',
  payload: (scope: ReportScopeStore) => ({
    ...bills(BillType.SALE)(scope),
    tabKey: BillSubType.SALE_DETAILS,
    filter: { isRefund: '1' },
  }),
});

/** All that there is, piece by piece; that list has the own shop alone. */
function goodsInStock({ selectedShopIds }: ReportScopeStore) {
  const isOwn = selectedShopIds === String(stores.commonStore.shopId);
  const isListed = isOwn || !stores.shopManageStore.hasMultipleShop;
  const mayLook = PermissionSvc.hasPermission(Features.goods.query);
  return isListed && mayLook ? { target: 'GoodsIndexScreen', payload: () => ({}) } : undefined;
}

const { sale, purchase, diary, inExp } = Features;

const seesOwnBillsOnly = () => !stores.commonStore.enableCheckMultiShopBill;

/** Who may see a part of the answer. */
const SIGHT: Record<keyof DayEndSum, string> = {
  sales: diary.sale,
  profit: diary.profit,
  cust: diary.customer,
  staff: diary.staffPerformance,
  goods: diary.goods,
  cash: inExp.inExp,
};

const SECTIONS: Section[] = [
  {
    key: 'sales',
    title: 'sales',
    part: 'sales',
    right: sale.query,
    target: 'BillHistoryScreen',
    payload: bills(BillType.SALE),
    isOwnShopOnly: seesOwnBillsOnly,
    entries: [
      money('salesMoney', 'salesSum'),
      { field: 'salesNum', title: 'salesPieces' },
      { field: 'billNum', title: 'salesBills' },
      money('backMoney', 'returnedMoney', returnedGoods),
    ],
  },
  {
    key: 'profit',
    title: 'netProfit',
    part: 'profit',
    right: diary.profit,
    target: 'ProfitStatScreen',
    payload: ({ opener }) => ({ store: new ProfitStatStore().begin(opener) }),
    entries: [
      { ...money('costMoney', 'totalPurprice'), isCost: true },
      { field: 'withoutCostNum', title: 'soldWithoutCost' },
      money('profit', 'sales_profit'),
      {
        field: 'grossProfitMargin',
        title: 'salesProfitRate',
        text: (margin, { profit }) => marginText(margin, profit),
      },
      {
        ...money('operatingProfit', 'operating_profit', kept),
        text: (figure) => (figure === undefined ? '' : reportMoney(figure)),
        isReport: true,
      },
    ],
  },
  {
    key: 'customers',
    title: 'customers',
    part: 'cust',
    right: diary.customer,
    target: 'CustomerAnalyseScreen',
    payload: ({ opener }) => ({ store: new CustomerAnalyseStore().begin(opener) }),
    entries: [
      { field: 'buyerNum', title: 'customersBought' },
      { field: 'addNum', title: 'customersAdded' },
      money('rechargeMoney', 'moneyRecharged', recharges),
    ],
  },
  {
    key: 'staff',
    title: 'staffManage',
    part: 'staff',
    right: diary.staffPerformance,
    target: 'ClerkPerformanceScreen',
    payload: ({ opener }) => ({ store: new SalesStatisticStaffPerformanceStore().begin(opener) }),
    entries: [money('performance', 'totalSalesPerformance')],
  },
  {
    key: 'goods',
    title: 'goods',
    part: 'goods',
    right: diary.goodsAnalyze,
    target: 'GoodAnalyseScreen',
    payload: ({ opener }) => opener,
    entries: [
      { field: 'soldStyleNum', title: 'soldStyles' },
      { field: 'stockNum', title: 'piecesInStock', own: goodsInStock },
    ],
  },
  {
    key: 'purchases',
    title: 'purchase',
    part: 'goods',
    right: purchase.query,
    target: 'BillHistoryScreen',
    payload: bills(BillType.PURCHASE),
    isOwnShopOnly: seesOwnBillsOnly,
    entries: [
      { field: 'purNum', title: 'piecesPurchased' },
      { ...money('purMoney', 'moneyPurchased'), isCost: true },
    ],
  },
  {
    key: 'cash',
    title: 'cashFlow',
    part: 'cash',
    right: inExp.inExp,
    target: 'IncomeExpensesScreen',
    payload: ({ endDate }) => ({ month: endDate.slice(0, 7) }),
    isOwnShopOnly: () => true,
    entries: [
      money('inMoney', 'receipts_income', cashOfDay(InExpType.INCOME)),
      money('outMoney', 'receipts_expense', cashOfDay(InExpType.EXPENSES)),
    ],
  },
];

/** What customers paid and suppliers got isn't among the other income and expenses. */
function moneyOfTrade({ accounts = [], supplierMoney }: DayEndSum['cash'] = {}): SumItem[] {
  const received = accounts.map(({ name, money: paid }) => ({
    key: `account ${name}`,
    title: t('receivedOn', { account: name }),
    value: reportMoney(paid),
    disable: true,
  }));
  if (supplierMoney === undefined || !seesCosts()) return received;
  const value = reportMoney(supplierMoney);
  const paidOut = { key: 'supplierMoney', title: t('paidToSuppliers'), value, disable: true };
  return [...received, paidOut];
}

/** Figures and the reports behind them, of some days on one page. */
export class MarketSumStore extends ReportScopeStore {
  private answer?: { scope: string; data: DayEndSum; now: MoneyNow } = undefined;
  private readonly reads = new NewestRequest();

  /** It shows one shop or all of them. */
  constructor(shopIds?: string) {
    super();
    if (shopIds) this.selectedShopIds = shopIds.includes(',') ? ALL_SHOPS : shopIds;
    makeObservable<this, 'answer'>(this, {
      answer: observableRef,
      sumData: computed,
      sumItems: computed,
    });
  }

  private get scope() {
    return JSON.stringify(this.jsonParam);
  }

  /** The figures of the chosen days and shops; none while they are on their way. */
  get sumData(): DayEndSum | undefined {
    return this.answer?.scope === this.scope ? this.answer.data : undefined;
  }

  /** Who has no choice of shops may well have only one. */
  private get shownShops() {
    return {
      isOwn: Boolean(this.sumData?.cash?.isOwnShop),
      isAll: this.selectedShopIds === ALL_SHOPS || !this.shopItems.length,
    };
  }

  get isLoading() {
    return this.reads.isRunning;
  }

  load() {
    const { scope } = this;
    const asked = Promise.all([StatisticsApi.fetchDayEndSum(this.jsonParam), readMoneyNow()]);
    return this.reads.apply(asked, ([{ data }, now]) => {
      this.answer = { scope, data, now };
    });
  }

  /** The address of the same page on paper. */
  async loadPdf(): Promise<string> {
    const { data } = await StatisticsApi.fetchDayEndPdf(this.jsonParam);
    return fileAddress(data);
  }

  get sumItems(): SumSection[] {
    const { sumData } = this;
    if (!sumData) return [];
    return SECTIONS.flatMap((section) => {
      const { key, title, part, right, isOwnShopOnly } = section;
      const isSeen = PermissionSvc.hasPermission(SIGHT[part]);
      const figures: Record<string, unknown> = (isSeen && sumData[part]) || {};
      const isElsewhere = Boolean(isOwnShopOnly?.()) && !sumData.cash?.isOwnShop;
      const disable = !PermissionSvc.hasPermission(right) || isElsewhere;
      const data: SumItem[] = [
        ...(part === 'cash' ? moneyOfTrade(sumData.cash) : []),
        ...section.entries
          .filter(
            ({ field, isCost, isReport }) =>
              (figures[field] !== undefined || (isReport && isSeen)) && (!isCost || seesCosts()),
          )
          .map(({ field, title: name, text = countText, own }) => {
            const { target: place, payload: what } = own?.(this) ?? section;
            return {
              key: field,
              title: t(name),
              value: text(figures[field], figures),
              disable,
              actionParam: { target: place, payload: () => what(this) },
            };
          }),
        ...(part === 'cash' ? moneyNow(this.shownShops, this.answer?.now) : []),
      ];
      // The records of an account have both apart.
      const isNet = part === 'cash' && Boolean(sumData.cash?.accounts?.length);
      const desc = isNet ? t('moneyInIncludes') : undefined;
      return data.length ? [{ key, title: t(title), desc, data }] : [];
    });
  }
}
