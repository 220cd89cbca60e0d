import { computed, makeObservable } from 'mobx';
import type { ListParams, ListResponse } from '../components/list/ListBaseStore';
import { RankingPages } from './RankingPages';
import { ReportScopeStore } from './ReportScopeStore';

/**
 * A ranking of some days and shops, page by page. While other figures are on their way there are no rows
 * and no sums, so that none stand under days that aren't theirs.
 */
export abstract class AnalyseBaseStore<Row> extends ReportScopeStore {
  protected readonly pages = new RankingPages<Row>(this);

  constructor() {
    super();
    makeObservable(this, { scope: computed, rows: computed, sum: computed });
  }

  /** The field that tells rows apart. */
  abstract get rowKey(): keyof Row;

  abstract request(params: ListParams): Promise<ListResponse<Row>>;

  /** Everything but the order on which the rows depend. */
  get scope() {
    return JSON.stringify(this.jsonParam);
  }

  get rows(): Row[] {
    return this.pages.isCurrent ? this.pages.dataSource : [];
  }

  /** The sums of all that is ranked, under the names of its figures. */
  get sum(): Partial<Row> | undefined {
    return this.pages.isCurrent ? (this.pages.sumInfo as Partial<Row>) : undefined;
  }

  get isReloading() {
    return this.pages.isReloading;
  }

  get isLoadingMore() {
    return this.pages.isLoadingMore;
  }

  get failure() {
    return this.pages.failure;
  }

  get isNoMoreData() {
    return this.pages.isCurrent && this.pages.isNoMoreData;
  }

  /** A ranking begins at its top: other days, shops or orders give other rows. */
  reload(): Promise<unknown> {
    return this.pages.load(true);
  }

  /** The next page, or the first one when other days or shops were chosen since. */
  loadMore(): Promise<unknown> {
    return this.pages.isCurrent ? this.pages.loadMore() : this.pages.load(true);
  }
}
