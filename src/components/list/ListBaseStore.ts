import {
  action,
  computed,
  makeObservable,
  observable,
  observableRef,
  observableShallow,
  runInAction,
} from 'mobx';
import { beginListRead, LIST_READ_SKIPPED } from './listRead';

// biome-ignore lint/suspicious/noExplicitAny: a request takes whatever its server method knows
export type ListParams = Record<string, any>;

export interface ListResponse<Row> {
  // biome-ignore lint/suspicious/noExplicitAny: each server method has sums of its own
  data?: { rows?: Row[]; total?: number; sum?: Record<string, any> } | null;
}

/** Settings that a subclass may replace by a field as well as by a getter. */
// biome-ignore lint/suspicious/noExplicitAny: rows are server records, known to the subclass
// biome-ignore lint/correctness/noUnusedVariables: both declarations need the same parameters
export interface ListBaseStore<Row = any, Shown = Row> {
  /** Rows of one page; 0 loads everything at once. */
  pageSize: number;
  /** Asks the server for captions along with the plain values. */
  wrapper: boolean;
  /** The field that tells rows apart. */
  cellKey: string;
}

/**
 * The base of paged lists. A subclass gives the request (`formData`) and sends it
 * (`executeRequest`); it may also shape the rows (`dealResponse`, `dataSource`).
 */
// biome-ignore lint/suspicious/noUnsafeDeclarationMerging: the prototype below gives the settings their values
// biome-ignore lint/suspicious/noExplicitAny: rows are server records, known to the subclass
export abstract class ListBaseStore<Row = any, Shown = Row> {
  datas = new Map<string, Row>();
  total = 0;
  // biome-ignore lint/suspicious/noExplicitAny: each server method has sums of its own
  sumInfo: Record<string, any> = {};
  isReloading = false;
  isLoadingMore = false;
  /** The last page asked for didn't come. */
  hasFailed = false;
  /** The page that the next request asks for. The base counts; what screens write here is harmless. */
  pageNo = 1;
  /** What the rows on show were asked by. A change of all that match is about these, whatever was typed since. */
  shownConditions: ListParams = {};

  private loadedPage = 0;
  /** The rows are those of former conditions, since the first page of the newer ones didn't come. */
  private isOutdated = false;
  private reachedEnd = false;
  private keylessRows = 0;

  constructor() {
    makeObservable<ListBaseStore<Row, Shown>, 'reachedEnd'>(this, {
      datas: observableShallow,
      total: observable,
      sumInfo: observableRef,
      isReloading: observable,
      isLoadingMore: observable,
      hasFailed: observable,
      reachedEnd: observable,
      dataSource: computed,
      dealResponse: action,
    });
  }

  get dataSource(): Shown[] {
    return Array.from(this.datas.values()) as unknown as Shown[];
  }

  get isNoMoreData(): boolean {
    return this.reachedEnd;
  }

  set isNoMoreData(value: boolean) {
    this.reachedEnd = value;
  }

  formData(): ListParams {
    return { pageNo: this.pageNo, pageSize: this.pageSize, wrapper: this.wrapper };
  }

  abstract executeRequest(params: ListParams): Promise<ListResponse<Row>>;

  dealResponse(response: ListResponse<Row>, isRefresh: boolean): void {
    const data = response.data;
    if (isRefresh) this.datas.clear();
    for (const row of data?.rows ?? []) this.datas.set(this.rowKey(row), row);
    this.total = Number(data?.total ?? 0);
    this.sumInfo = data?.sum ?? {};
  }

  reload(): Promise<unknown> {
    return this.load(true);
  }

  loadMore(): Promise<unknown> {
    return this.isOutdated ? this.reload() : this.load(false);
  }

  /** The newest first page wins: it drops whatever was still under way. */
  async load(isRefresh: boolean): Promise<unknown> {
    const read = beginListRead(this, isRefresh);
    if (!read) return LIST_READ_SKIPPED;
    this.pageNo = isRefresh ? 1 : this.loadedPage + 1;
    const page = this.pageNo;
    this.isOutdated = false;
    runInAction(() => {
      this.isReloading = isRefresh;
      this.isLoadingMore = !isRefresh;
      this.hasFailed = false;
    });
    try {
      const params: ListParams = {
        pageNo: page,
        pageSize: this.pageSize,
        wrapper: this.wrapper,
        ...this.formData(),
      };
      const response = await read.settle(this.executeRequest(params));
      if (response === LIST_READ_SKIPPED) return LIST_READ_SKIPPED;
      if (isRefresh) this.shownConditions = conditionsOf(params);
      runInAction(() => {
        this.dealResponse(response, isRefresh);
        this.isNoMoreData = isLastPage(response, page, Number(params.pageSize));
      });
      this.loadedPage = page;
      return response;
    } catch (error) {
      this.isOutdated = isRefresh;
      runInAction(() => {
        this.hasFailed = true;
      });
      throw error;
    } finally {
      if (read.end()) {
        runInAction(() => {
          this.isReloading = false;
          this.isLoadingMore = false;
        });
      }
    }
  }

  protected rowKey(row: Row): string {
    const key = (row as ListParams)[this.cellKey];
    if (key !== undefined && key !== null && key !== '') return String(key);
    this.keylessRows += 1;
    return `row-${this.keylessRows}`;
  }
}

ListBaseStore.prototype.pageSize = 20;
ListBaseStore.prototype.wrapper = true;
ListBaseStore.prototype.cellKey = 'id';

function conditionsOf({ pageNo, pageSize, wrapper, ...conditions }: ListParams): ListParams {
  return conditions;
}

function isLastPage(response: ListResponse<unknown>, page: number, pageSize: number): boolean {
  const count = response.data?.rows?.length ?? 0;
  if (!pageSize || count < pageSize) return true;
  const total = Number(response.data?.total ?? 0);
  return total > 0 && page * pageSize >= total;
}
