import { action, computed, makeObservable, observable, observableRef } from 'mobx';
import type { ListParams } from '../../components/list/ListBaseStore';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { AnalyseBaseStore } from '../AnalyseBaseStore';
import type { PersonFigure, RankedPerson } from '../reportRows';
import { cellText, RANKINGS, SortType } from './customerRankings';

export interface RankingOrder {
  key: PersonFigure;
  type: 'asc' | 'desc';
}

/** What the bar of sums can show, and by which of its figures. */
const SUM_BARS = {
  expense: { kind: SortType.Purchase, orders: ['totalNum', 'totalMoney'] },
  recharged: { kind: SortType.Recharge, orders: ['recharge', 'receiveMoney'] },
};

/** The customers by what they bought, paid in or have in points. */
export class CustomerAnalyseStore extends AnalyseBaseStore<RankedPerson> {
  headSortType = SortType.Purchase;
  orderBy: RankingOrder = { key: RANKINGS[SortType.Purchase].order, type: 'desc' };
  searchToken = '';
  fetchType: keyof typeof SUM_BARS = 'expense';
  currentOrderBy = SUM_BARS.expense.orders[0];

  constructor() {
    super();
    makeObservable(this, {
      headSortType: observable,
      orderBy: observableRef,
      searchToken: observable,
      fetchType: observable,
      currentOrderBy: observable,
      tabItems: computed,
      columns: computed,
      custAnalyseDataAll: computed,
      orderByOptions: computed,
      sumBarItem: computed,
      setHeadSortType: action,
      setOrderBy: action,
      setSearchToken: action,
      setFetchType: action,
      onSortChanged: action,
    });
  }

  get rowKey() {
    return 'compId' as const;
  }

  get tipText() {
    return t('avg_transaction_price_note');
  }

  /** Points of a chain belong to all of its shops, so no shop ranks by them. */
  get tabItems() {
    const { useScore, useChainScore } = stores.commonStore;
    return Object.values(SortType)
      .filter((kind) => kind !== SortType.Score || (useScore && !useChainScore))
      .map((key) => ({ key, item: { title: t(RANKINGS[key].title) } }));
  }

  get activeItemIndex() {
    return this.tabItems.findIndex(({ key }) => key === this.headSortType);
  }

  get columns() {
    return RANKINGS[this.headSortType].columns.filter(isOffered(this.sum));
  }

  /** The totals above the table; without a name of their own sums count as 0. */
  get custAnalyseDataAll() {
    const { sum } = this;
    return RANKINGS[this.headSortType].totals.filter(isOffered(sum)).map((total) => ({
      name: t(total.title),
      value: sum ? cellText(total, sum) : '--',
      key: total.key,
    }));
  }

  get orderByOptions() {
    const { kind, orders } = SUM_BARS[this.fetchType];
    return RANKINGS[kind].columns
      .filter(({ key }) => orders.includes(key))
      .map(({ key, title }) => ({ key, title: t(title) }));
  }

  /** The sums as one bar, which switches between purchases and recharges by itself. */
  get sumBarItem() {
    const { title, totals } = RANKINGS[SUM_BARS[this.fetchType].kind];
    const { sum = {} } = this;
    return {
      title: t(title),
      sortTitle: this.orderByOptions.find(({ key }) => key === this.currentOrderBy)?.title,
      options: totals
        .filter(isOffered(this.sum))
        .map((total) => ({ title: t(total.title), value: cellText(total, sum) })),
      enableTypeSwitch: true,
      enableSortChanged: true,
    };
  }

  setFetchType(type: keyof typeof SUM_BARS) {
    this.fetchType = type;
    this.currentOrderBy = SUM_BARS[type].orders[0];
  }

  onFetchTypeChange() {
    this.setFetchType(this.fetchType === 'expense' ? 'recharged' : 'expense');
  }

  onSortChanged() {
    const [first, second] = SUM_BARS[this.fetchType].orders;
    this.currentOrderBy = this.currentOrderBy === first ? second : first;
  }

  /** Those who bought without giving a name have no page. */
  canOpen({ compId }: RankedPerson) {
    return Boolean(compId) && PermissionSvc.hasPermission(Features.customer.query);
  }

  override get scope() {
    return this.headSortType + this.searchToken + super.scope;
  }

  setHeadSortType(kind = SortType.Purchase) {
    this.headSortType = kind;
    this.orderBy = { key: RANKINGS[kind].order, type: 'desc' };
    this.searchToken = '';
  }

  /** The same column again turns the order round. */
  setOrderBy(key: PersonFigure) {
    const isTurned = this.orderBy.key === key && this.orderBy.type === 'desc';
    this.orderBy = { key, type: isTurned ? 'asc' : 'desc' };
  }

  setSearchToken(text: string) {
    this.searchToken = text;
  }

  request(params: ListParams) {
    const { key, type } = this.orderBy;
    const { searchToken } = this;
    return RANKINGS[this.headSortType].fetch({
      ...params,
      ...(searchToken && { searchToken }),
      jsonParam: { ...this.jsonParam, orderBy: type === 'desc' ? `${key} desc` : key },
    });
  }
}

/** Cash back, visit passes and paid memberships have their place where there were some, or passes are sold. */
const isOffered =
  (sum?: Partial<Record<'cashBackMoney' | 'cardRechargeMoney', number>>) =>
  ({ key }: { key: string }) =>
    (key !== 'cashBackMoney' && key !== 'cardRechargeMoney') ||
    Boolean(sum?.[key]) ||
    (key === 'cardRechargeMoney' && stores.commonStore.hasTimesCards);
