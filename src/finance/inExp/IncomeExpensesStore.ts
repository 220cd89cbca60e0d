import { action, computed, makeObservable, observable, observableRef, override } from 'mobx';
import { withConsent } from '../../bill/refund/withConsent';
import {
  ListBaseStore,
  type ListParams,
  type ListResponse,
} from '../../components/list/ListBaseStore';
import { withLoading } from '../../components/popup/withLoading';
import { DateUtl, shopNow } from '../../core/numbers/DateUtl';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import type { Account } from '../accountApi';
import { isFilledByHand } from '../accounts/accountKinds';
import { categoryDict, InExpType } from './InExpType';
import {
  type InExpCategory,
  type InExpDay,
  type InExpRow,
  incomeExpenseApi,
} from './incomeExpenseApi';
import { voidInExpBill } from './voidInExpBill';

/** The bills of one business day. */
export interface InExpSection {
  header: Omit<InExpDay, 'oneDetDTOList'>;
  data: InExpRow[];
}

/** What the page shows below its filters. */
export const FilterView = { bills: 0, categories: 1, accounts: 2 } as const;

const VOIDED = -1;

/** A month of income and expenses by day. */
export class IncomeExpensesStore extends ListBaseStore<InExpDay, InExpRow> {
  /** The month, such as "2026-03". */
  date: string;
  filterType: (typeof FilterView)[keyof typeof FilterView] = FilterView.bills;
  /** 0 both, 1 income, 2 expenses. */
  inExpType = 0;
  category?: InExpCategory = undefined;
  accountItem?: Account = undefined;
  /** Only voided bills, which otherwise don't show. */
  showsVoided = false;

  incomeCategories: InExpCategory[] = [];
  expenseCategories: InExpCategory[] = [];
  isIncomeExpand = true;
  isExpensesExpand = true;

  days: InExpSection[] = [];

  constructor(month = DateUtl.monthStr(shopNow())) {
    super();
    this.date = month;
    makeObservable(this, {
      date: observable,
      filterType: observable,
      inExpType: observable,
      category: observableRef,
      accountItem: observableRef,
      showsVoided: observable,
      incomeCategories: observableRef,
      expenseCategories: observableRef,
      isIncomeExpand: observable,
      isExpensesExpand: observable,
      days: observableRef,
      dataSource: override,
      offeredAccounts: computed,
      setDate: action,
      setFilterType: action,
      chooseKind: action,
      chooseCategory: action,
      chooseAccount: action,
      toggleVoided: action,
      toggleKind: action,
      takeCategories: action,
    });
  }

  setDate(month: string) {
    this.date = month;
  }

  /** A second press on an open choice closes it. */
  setFilterType(view: IncomeExpensesStore['filterType']) {
    this.filterType = this.filterType === view ? FilterView.bills : view;
  }

  /** All bills of a kind, or with 0 of both. */
  chooseKind(inExpType: number) {
    this.inExpType = inExpType;
    this.category = undefined;
    this.filterType = FilterView.bills;
  }

  chooseCategory(inExpType: number, category: InExpCategory) {
    this.inExpType = inExpType;
    this.category = category;
    this.filterType = FilterView.bills;
  }

  chooseAccount(account?: Account) {
    this.accountItem = account;
    this.filterType = FilterView.bills;
  }

  toggleVoided() {
    this.showsVoided = !this.showsVoided;
  }

  toggleKind(inExpType: number) {
    if (inExpType === 1) this.isIncomeExpand = !this.isIncomeExpand;
    else this.isExpensesExpand = !this.isExpensesExpand;
  }

  /** The accounts that such bills can stand on. */
  get offeredAccounts() {
    return stores.accountsStore.availableAccounts.filter(isFilledByHand);
  }

  get account() {
    return this.accountItem?.name ?? t('allAccounts');
  }

  get categoryTitle() {
    if (this.category) return this.category.codeName;
    if (!this.inExpType) return t('allCategories');
    return t(this.inExpType === 1 ? 'titleIncome' : 'titleExpenses');
  }

  /** The groups of categories that the user chooses from; a closed one keeps its entries to itself. */
  get inExpTypeData() {
    return [
      { inExpType: 0, title: t('allCategories'), isExpand: true, data: [] },
      {
        inExpType: 1,
        title: t('titleIncome'),
        isExpand: this.isIncomeExpand,
        data: this.isIncomeExpand ? this.incomeCategories : [],
      },
      {
        inExpType: 2,
        title: t('titleExpenses'),
        isExpand: this.isExpensesExpand,
        data: this.isExpensesExpand ? this.expenseCategories : [],
      },
    ];
  }

  override get dataSource(): InExpRow[] {
    return this.days.flatMap(({ data }) => data);
  }

  get totalInMoney(): number {
    return this.sumInfo.inMoney ?? 0;
  }

  get totalExpMoney(): number {
    return this.sumInfo.outMoney ?? 0;
  }

  /** The chart begins with the same month, and where that has only expenses, with these. */
  get chartOpening() {
    const hasOnlyExpenses = !this.totalInMoney && this.totalExpMoney > 0;
    return { period: this.date, kind: hasOnlyExpenses ? InExpType.EXPENSES : InExpType.INCOME };
  }

  /** A page holds days, but its size counts bills. */
  override get isNoMoreData() {
    return super.isNoMoreData;
  }

  override set isNoMoreData(_isShortPage: boolean) {
    super.isNoMoreData = this.total <= this.pageNo * this.pageSize;
  }

  override formData(): ListParams {
    const { date, inExpType, category, accountItem, showsVoided } = this;
    return {
      jsonParam: {
        proDateGte: DateUtl.getMonthFirstDay(date),
        proDateLte: DateUtl.getMonthFinalDay(date),
        ...(inExpType && { inExpType }),
        ...(showsVoided && { flag: VOIDED }),
        ...(category && { catId: category.bizCode }),
        ...(accountItem && { accountId: accountItem.id }),
      },
    };
  }

  executeRequest(params: ListParams) {
    return incomeExpenseApi.fetchInExpBill(params);
  }

  protected override clearRows() {
    super.clearRows();
    this.days = [];
  }

  /** A day that is split over two pages is one section. */
  override dealResponse(response: ListResponse<InExpDay>, isRefresh: boolean) {
    super.dealResponse({ data: { ...response.data, rows: [] } }, isRefresh);
    const sections = new Map(
      (isRefresh ? [] : this.days).map((section) => [section.header.proDate, section]),
    );
    for (const { oneDetDTOList = [], ...header } of response.data?.rows ?? []) {
      const known = sections.get(header.proDate);
      // A bill that was written meanwhile moves others to the next page: none shows twice.
      const ids = new Set(known?.data.map(({ id }) => id));
      const data = [...(known?.data ?? []), ...oneDetDTOList.filter(({ id }) => !ids.has(id))];
      sections.set(header.proDate, { header, data });
    }
    this.days = [...sections.values()];
  }

  /** The categories in use, of both kinds together. */
  async loadCategories() {
    const load = async (type: InExpType) => {
      const jsonParam = { typeId: categoryDict(type), flag: 1 };
      const { data } = await incomeExpenseApi.listCategories({ jsonParam, pageSize: 0 });
      return data.rows ?? [];
    };
    const [income, expenses] = await Promise.all([
      load(InExpType.INCOME),
      load(InExpType.EXPENSES),
    ]);
    this.takeCategories(income, expenses);
  }

  takeCategories(income: InExpCategory[], expenses: InExpCategory[]) {
    this.incomeCategories = income;
    this.expenseCategories = expenses;
  }

  voidBill = ({ inExpType, id }: InExpRow) =>
    withConsent((_consent, moneyDay) => withLoading(() => voidInExpBill(inExpType, id, moneyDay)));
}
