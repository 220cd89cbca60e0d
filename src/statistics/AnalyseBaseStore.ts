import { computed, makeObservable } from 'mobx';
import type { ListParams, ListResponse } from '../components/list/ListBaseStore';
import type { Json } from '../core/Json';
import { RankingPages } from './RankingPages';
import { ReportScopeStore } from './ReportScopeStore';

/**
 * A ranking of some days and shops, page by page. While other figures are on their way there are no rows
 * and no sums, so that none stand under days that aren't theirs.
 */
export abstract class AnalyseBaseStore extends ReportScopeStore {
  protected readonly pages = new RankingPages(this);

  constructor() {
    super();
    makeObservable(this, { scope: computed, rows: computed, sum: computed });
  }

  /** The field that tells rows apart. */
  get rowKey() {
    return 'id';
  }

  abstract request(params: ListParams): Promise<ListResponse<Json>>;

  /** Everything but the order on which the rows depend. */
  get scope() {
    return JSON.stringify(this.jsonParam);
  }

  get rows(): Json[] {
    return this.pages.isCurrent ? this.pages.dataSource : [];
  }

  /** The sums of all that is ranked. */
  get sum(): Json | undefined {
    return this.pages.isCurrent ? this.pages.sumInfo : undefined;
  }

  get isReloading() {
    return this.pages.isReloading;
  }

  get isLoadingMore() {
    return this.pages.isLoadingMore;
  }

  get hasFailed() {
    return this.pages.hasFailed;
  }

  get isNoMoreData() {
    return this.pages.isCurrent && this.pages.isNoMoreData;
  }

  reload(): Promise<unknown> {
    return this.pages.reload();
  }

  /** The next page, or the first one when other days or shops were chosen since. */
  loadMore(): Promise<unknown> {
    return this.pages.isCurrent ? this.pages.loadMore() : this.pages.reload();
  }
}
