import { action, computed, makeObservable, observable, observableRef, runInAction } from 'mobx';
import { BillType } from '../../bill/BillType';
import type { HistoryOpening } from '../../bill/history/HistoryOpening';
import type { ListParams, ListResponse } from '../../components/list/ListBaseStore';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { plus } from '../../core/numbers/DecimalMath';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { countText, percentText } from '../../core/texts/figureText';
import { type TextKey, t } from '../../core/texts/i18n';
import { counted } from '../../core/texts/punctuation';
import { StaffQuery } from '../../db/StaffQuery';
import type { Staff } from '../../db/tables/Staff';
import type { PeriodChange } from '../dates/DiaryTopView';
import { reportMoney } from '../reportMoney';
import type { PersonFigure, RankedPerson } from '../reportRows';
import { StatisticsApi } from '../StatisticsApi';
import { shopIdsField } from '../shopFilter';
import { DateChooseMode, GoodStatisticsSaleOrderMode } from '../statisticsConstants';
import { SalesStatisticBaseStore } from './SalesStatisticBaseStore';

type Tab = 'sale' | 'recharge';

interface Order {
  key: PersonFigure;
  type: 'asc' | 'desc';
}

/** A figure of each person, or of all together. */
export interface Column {
  field: PersonFigure;
  title: TextKey;
  /** It is a share of this, in percent. */
  rateOf?: PersonFigure;
}

/** What each tab ranks by, and what it adds up. */
const TABS: Record<Tab, { order: PersonFigure; columns: Column[]; tiles: Column[] }> = {
  sale: {
    order: 'performance',
    columns: [
      { field: 'performance', title: 'performance' },
      { field: 'totalMoney', title: 'salesSum' },
      { field: 'totalNum', title: 'salesPieces' },
      { field: 'avgMoney', title: 'moneyPerBill' },
      { field: 'buySumAvg', title: 'piecesPerBill' },
    ],
    tiles: [
      { field: 'performance', title: 'totalSalesPerformance' },
      { field: 'totalMoney', title: 'totalSalesMoney' },
      { field: 'totalNum', title: 'saleTotalNum' },
    ],
  },
  recharge: {
    order: 'rechargeMoney',
    columns: [
      { field: 'rechargeMoney', title: 'moneyRecharged' },
      { field: 'giftsMoney', title: 'moneyGiven' },
      { field: 'cashBackMoney', title: 'moneyRebate' },
      { field: 'receiveMoney', title: 'debtsCollected' },
      { field: 'recFavorMoney', title: 'collectionDiscount' },
      { field: 'cardRechargeMoney', title: 'openCardMoney' },
    ],
    tiles: [
      { field: 'rechargeMoney', title: 'rechargePayMoneySum' },
      { field: 'giftsMoney', title: 'rechargePriceGiftSum' },
      { field: 'cashBackMoney', title: 'moneyRebate' },
      { field: 'receiveMoney', title: 'totalActualReceivedAmount' },
      { field: 'recFavorMoney', title: 'totalPaymentDiscountAmount' },
      { field: 'cardRechargeMoney', title: 'openCardPriceSum' },
    ],
  },
};

/** The order in which the ranking of sales is stepped through, and the column of each. */
const ORDER_MODES: [GoodStatisticsSaleOrderMode, PersonFigure][] = [
  [GoodStatisticsSaleOrderMode.byMoney, 'totalMoney'],
  [GoodStatisticsSaleOrderMode.byNum, 'totalNum'],
  [GoodStatisticsSaleOrderMode.avgMoney, 'avgMoney'],
  [GoodStatisticsSaleOrderMode.performance, 'performance'],
  [GoodStatisticsSaleOrderMode.buySumAvg, 'buySumAvg'],
];

/** Goals are set for months and years; in other periods nobody can be sorted by them. */
const GOAL_MODES: Record<string, DateChooseMode> = {
  monthlyGoalAchieveRate: DateChooseMode.month,
  yearlyGoalAchieveRate: DateChooseMode.year,
};

/** What is shown beside the performance of a month or a year where the unit has set goals. */
const GOAL_COLUMNS: { [mode: number | string]: Column[] } = {
  [DateChooseMode.month]: [
    { field: 'monthlyGoal', title: 'monthlyGoal' },
    { field: 'monthlyGoalAchieveRate', title: 'goalReached', rateOf: 'monthlyGoal' },
  ],
  [DateChooseMode.year]: [
    { field: 'yearlyGoal', title: 'yearlyGoal' },
    { field: 'yearlyGoalAchieveRate', title: 'goalReached', rateOf: 'yearlyGoal' },
  ],
};

/** Cash back, visit passes and paid memberships have their place where there were some, or passes are sold. */
const isOffered =
  (sum?: Partial<Record<PersonFigure, number>>) =>
  ({ field }: Column) =>
    !['cashBackMoney', 'cardRechargeMoney'].includes(field) ||
    Boolean(sum?.[field]) ||
    (field === 'cardRechargeMoney' && stores.commonStore.hasTimesCards);

/** Pieces are whole unless they aren't; money has its decimals. */
const textOf = (field: PersonFigure, row: Partial<RankedPerson>) =>
  field === 'totalNum' || field === 'buySumAvg'
    ? countText(Number(row[field]) || 0)
    : reportMoney(row[field]);

const EVERYBODY = 1000;

/** Some servers rank all of the staff, whoever was chosen. */
function onlyThese(ownerIds: number[], reply: ListResponse<RankedPerson>) {
  const { rows = [], sum } = reply.data ?? {};
  const chosen = rows.filter(({ ownerId }) => ownerIds.includes(Number(ownerId)));
  if (chosen.length === rows.length) return reply;
  const added = Object.keys(sum ?? {}).map((field) => [
    field,
    plus(0, ...chosen.map((row) => row[field as PersonFigure] ?? 0)),
  ]);
  return { data: { rows: chosen, total: chosen.length, sum: Object.fromEntries(added) } };
}

const EDGES = 20;
const COLUMNS_IN_SIGHT = 3;

/** The staff by what they sold, or by the money that they took from customers. */
export class SalesStatisticStaffPerformanceStore extends SalesStatisticBaseStore {
  readonly cellW = (ScreenScale.Screen.width - EDGES - this.leftWidth) / COLUMNS_IN_SIGHT;
  readonly numberOfSumCol = 2;
  readonly title = t('staffPerformance');
  readonly sumTitle = t('staffPerformanceSort');
  readonly tipTextHeight = 280;
  tabKey: Tab = 'sale';
  orderBy: Order = { key: TABS.sale.order, type: 'desc' };
  private allStaff: Staff[] = [];

  constructor() {
    super();
    makeObservable<this, 'allStaff'>(this, {
      tabKey: observable,
      orderBy: observableRef,
      allStaff: observableRef,
      staffList: computed,
      tabItems: computed,
      tiles: computed,
      orderMode: computed,
      setTab: action,
      setOrder: action,
      setOrderMode: action,
      setPeriod: action,
    });
  }

  get tipText() {
    const leavesGiftsOut = stores.commonStore.businessParams.buy_sum_avg_inc_gift === '0';
    return t(leavesGiftsOut ? 'staffPerformanceTipNotContainGift' : 'staffPerformanceTip');
  }

  get tabItems() {
    const isWhole = stores.commonStore.businessParams.seller_achieve_stat_full_bill === '1';
    const title = t('staffPerformanceSort') + counted(t(isWhole ? 'same' : 'equally'));
    return [
      { key: 'sale' as const, item: { title } },
      { key: 'recharge' as const, item: { title: t('staffRechargeSort') } },
    ];
  }

  /** The tiles are told apart by their place, since several show the same figure. */
  get tiles() {
    const { sum } = this;
    return TABS[this.tabKey].tiles.filter(isOffered(sum)).map(({ field, title }, index) => ({
      name: t(title),
      value: sum ? textOf(field, sum) : '--',
      key: `${this.tabKey}${index}`,
    }));
  }

  override get scope() {
    return this.tabKey + super.scope;
  }

  /** The other tab starts with its own order and all of the staff. */
  setTab(tabKey: Tab) {
    this.tabKey = tabKey;
    this.orderBy = { key: TABS[tabKey].order, type: 'desc' };
    this.ownerIds = [];
  }

  /** The same column again turns the order round. */
  setOrder(key: PersonFigure) {
    const isTurned = this.orderBy.key === key && this.orderBy.type === 'desc';
    this.orderBy = { key, type: isTurned ? 'asc' : 'desc' };
  }

  get orderMode() {
    return ORDER_MODES.find(([, key]) => key === this.orderBy.key)?.[0];
  }

  setOrderMode(mode: GoodStatisticsSaleOrderMode) {
    const [, key] = ORDER_MODES.find(([known]) => known === mode) ?? ORDER_MODES[0];
    this.orderBy = { key, type: 'desc' };
  }

  /** After the last one the first one follows; so it does after a column that isn't among them. */
  stepOrderMode() {
    const place = ORDER_MODES.findIndex(([mode]) => mode === this.orderMode);
    this.setOrderMode(ORDER_MODES[(place + 1) % ORDER_MODES.length][0]);
  }

  /** Whoever was chosen may not work in the other shops. */
  override setShops(choice: string | readonly string[]) {
    super.setShops(choice);
    this.ownerIds = [];
  }

  setPeriod({ startDate, endDate, mode }: PeriodChange) {
    const goalMode = GOAL_MODES[this.orderBy.key];
    if (goalMode !== undefined && goalMode !== mode) {
      this.orderBy = { key: TABS.sale.order, type: 'desc' };
    }
    this.setDate(startDate, endDate);
    this.setDateMode(mode);
  }

  /** Who can be chosen in the filter: the staff of the chosen shops. */
  get staffList() {
    const { shopIds } = shopIdsField(this.selectedShopIds);
    const shops = shopIds?.split(',');
    return this.allStaff.filter(({ shopId }) => !shops || shops.includes(String(shopId)));
  }

  async loadStaff() {
    const allStaff = await StaffQuery.getFormerToo();
    runInAction(() => {
      this.allStaff = allStaff;
    });
  }

  get columns(): Column[] {
    const [first, ...others] = TABS[this.tabKey].columns.filter(isOffered(this.sum));
    const hasGoals = stores.commonStore.businessParams.rofa_enable_achieve_goal === '1';
    const goals = hasGoals && this.tabKey === 'sale' ? GOAL_COLUMNS[this.dateMode] : undefined;
    return [first, ...(goals ?? []), ...others];
  }

  /** What stands in a column; nothing is reached of a goal that nobody set. */
  textIn({ field, rateOf }: Column, row: RankedPerson) {
    if (!rateOf) return textOf(field, row);
    return row[rateOf] ? percentText(row[field] ?? 0) : '--';
  }

  override convertLeftListItem(row: RankedPerson, key: string) {
    return { key, rank: Number(key) + 1, title: String(row.vxCaption?.ownerId ?? '') };
  }

  override convertRightListItem(row: RankedPerson, key: string) {
    const shopName: string = row.vxCaption?.shopId ?? '';
    const rows = this.columns.map((column) => ({
      title: this.textIn(column, row),
      key: column.field,
      shopName,
    }));
    return { key, rows };
  }

  /** How the list of sales opens with what somebody sold, for who may look at it. */
  salesOf({ ownerId }: RankedPerson): (HistoryOpening & { billType: BillType }) | undefined {
    const { startDate: start, endDate: end, selectedShopIds: shopId } = this;
    const isSeen = PermissionSvc.hasPermission(Features.sale.query);
    if (this.tabKey !== 'sale' || !Number(ownerId) || !isSeen) return undefined;
    return {
      billType: BillType.SALE,
      date: { start, end },
      shopId,
      passedFilterParam: { ownerId },
    };
  }

  override async request(params: ListParams) {
    const { ownerIds } = this;
    const fetch =
      this.tabKey === 'sale' ? StatisticsApi.fetchStaffBySales : StatisticsApi.fetchStaffByRecharge;
    const { key, type } = this.orderBy;
    const reply = await fetch({
      ...params,
      ...(ownerIds.length && { pageNo: 1, pageSize: EVERYBODY }),
      orderBy: `${key} ${type}`,
      jsonParam: this.jsonParam,
    });
    return ownerIds.length ? onlyThese(ownerIds, reply) : reply;
  }
}
