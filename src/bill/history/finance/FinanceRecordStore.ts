import { action, computed, makeObservable, observable, observableRef } from 'mobx';
import type { ListParams } from '../../../components/list/ListBaseStore';
import { NewestRequest } from '../../../core/loading/NewestRequest';
import { plus } from '../../../core/numbers/DecimalMath';
import { Features } from '../../../core/rights/Features';
import { stores } from '../../../core/stores';
import { HIDDEN } from '../../../core/texts/hidden';
import { moneyText } from '../../../core/texts/moneyText';
import type { SumBarItem } from '../BillHistoryFooterBar';
import type { BillHistoryRow } from '../BillHistoryRow';
import type { BillRow } from '../BillRow';
import { billsByDay } from '../billsByDay';
import { EVERY_STATE, HistoryListStore } from '../HistoryListStore';
import { sortItems } from '../SortItem';

/** What came into an account, and into which shop's. */
export interface AccountSummaryRow {
  accountId: number;
  accountName?: string;
  shopNames: string[];
  money: number;
}

/** A list of money that customers or the shop paid, with its sum for each account. */
export abstract class FinanceRecordStore<
  Summary extends { rows: AccountSummaryRow[] } = { rows: AccountSummaryRow[] },
  Row extends BillRow = BillRow,
> extends HistoryListStore<BillHistoryRow, Row> {
  accountSummaryStatus: 'loading' | 'success' | 'error' = 'loading';
  accountSummaryError = '';
  accountSummary?: Summary = undefined;
  private readonly summaries = new NewestRequest();

  constructor() {
    super(sortItems(['proDate', 'default'], ['billNo', 'billNo']));
    makeObservable<this, 'readAccountSummary'>(this, {
      accountSummaryStatus: observable,
      accountSummaryError: observable,
      accountSummary: observableRef,
      accountSummaryOptions: computed,
      sections: computed,
      readAccountSummary: action,
    });
  }

  /** The list is about one customer or supplier. */
  protected get isOfOne() {
    return Boolean(this.passedFilterParam.compId);
  }

  /** The money of the whole list by account. */
  protected abstract requestAccountSummary(conditions: ListParams): Promise<Summary>;

  override requestParams(): ListParams {
    const { withInvalid, ...params } = super.requestParams();
    return withInvalid ? { withInvalid: 1, ...params } : { flag: 1, ...params };
  }

  protected override billNoCondition(billNo: string): ListParams {
    return { billNo, flag: EVERY_STATE };
  }

  /** The rows don't wait for the sums, and stay when these can't be had. */
  override load(isRefresh: boolean, shownPages?: number) {
    if (isRefresh) this.readAccountSummary(Boolean(shownPages));
    return super.load(isRefresh, shownPages);
  }

  retryAccountSummary() {
    return this.readAccountSummary();
  }

  private readAccountSummary(isUnseen = false) {
    if (!isUnseen) this.accountSummaryStatus = 'loading';
    const asked = this.requestAccountSummary(this.requestParams()).then(
      (summary) => ({ summary, message: '' }),
      ({ message }: Error) => ({ summary: undefined, message }),
    );
    return this.summaries.apply(asked, ({ summary, message }) => {
      this.accountSummary = summary;
      this.accountSummaryError = message;
      this.accountSummaryStatus = summary ? 'success' : 'error';
    });
  }

  get sections() {
    return billsByDay(this);
  }

  protected get maySeeSums() {
    return stores.commonStore.hasPermission(Features.homePage.saleSum);
  }

  protected shown(money = 0) {
    return this.maySeeSums ? moneyText(money) : HIDDEN;
  }

  /** Accounts of the same name stand together, whichever shops have them. */
  get accountSummaryOptions(): SumBarItem[] {
    const byName = new Map<string, number>();
    for (const { accountName = '', money } of this.accountSummary?.rows ?? []) {
      byName.set(accountName, plus(byName.get(accountName) ?? 0, money));
    }
    return Array.from(byName, ([title, money]) => ({
      key: `account:${title}`,
      title,
      value: this.shown(money),
    }));
  }
}
