import {
  action,
  computed,
  makeObservable,
  observable,
  observableRef,
  observableShallow,
  observableStruct,
  runInAction,
  when,
} from 'mobx';
import { captureSession } from '../../core/loading/captureSession';
import { againLater } from '../../core/loading/loadAgain';
import { wordsIn } from '../../core/texts/searchable';
import { beginListRead, LIST_READ_SKIPPED } from './listRead';

// biome-ignore lint/suspicious/noExplicitAny: a request takes whatever its server method knows
export type ListParams = Record<string, any>;

export interface ListResponse<Row> {
  // biome-ignore lint/suspicious/noExplicitAny: each server method has sums of its own
  data?: { rows?: Row[]; total?: number; sum?: Record<string, any> } | null;
}

/** In place of a sum that couldn't be read, which is no 0. */
export const UNKNOWN_SUM = '--';

/** A figure of what was read; without that it isn't 0 but unknown. */
export const known = (read: unknown, value: number | string = 0) => (read ? value : UNKNOWN_SUM);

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
  rowsByKey = new Map<string, Row>();
  total = 0;
  // biome-ignore lint/suspicious/noExplicitAny: each server method has sums of its own
  sumInfo: Record<string, any> = {};
  isReloading = false;
  isLoadingMore = false;
  /** Why the last page asked for didn't come. */
  failure: unknown = undefined;
  /** Nothing is known of what was asked for last: its sums are shown as `UNKNOWN_SUM`. */
  isUnknown = true;
  /** The page that the next request asks for. The base counts; what screens write here is harmless. */
  pageNo = 1;
  /** What the rows on show were asked by. A change of all that match is about these, whatever was typed since. */
  shownConditions: ListParams = {};

  /** The same as they were then: some stores go on changing their objects. */
  private shownBy = '';
  private loadedPage = 0;
  /** The total when the last page came: with another one the rows have moved since. */
  private pagedTotal = 0;
  /** So many pages, from the first one on, were asked for anew and didn't come. */
  private outdatedPages = 0;
  private reachedEnd = false;
  private keylessRows = 0;
  /** How many show it now; unset as long as none has. */
  private pagesOpen?: number = undefined;
  /** Reads the rows on show again; the next page waits for it. */
  private renewal?: Promise<unknown>;

  constructor() {
    makeObservable<ListBaseStore<Row, Shown>, 'reachedEnd'>(this, {
      rowsByKey: observableShallow,
      total: observable,
      // The next page brings the same sums again.
      sumInfo: observableStruct,
      isReloading: observable,
      isLoadingMore: observable,
      failure: observableRef,
      isUnknown: observable,
      reachedEnd: observable,
      dataSource: computed,
      dealResponse: action,
    });
  }

  get dataSource(): Shown[] {
    return Array.from(this.rowsByKey.values()) as unknown as Shown[];
  }

  get hasFailed() {
    return this.failure !== undefined;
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
    if (isRefresh) this.rowsByKey.clear();
    this.isUnknown = false;
    for (const row of data?.rows ?? []) this.rowsByKey.set(this.rowKey(row), row);
    this.total = totalOf(response);
    this.sumInfo = data?.sum ?? {};
  }

  /** Leaves nothing on show that belongs to other conditions. */
  protected clearRows() {
    this.isUnknown = true;
    this.rowsByKey.clear();
    this.total = 0;
    this.sumInfo = {};
  }

  beginAgain() {
    this.loadedPage = 0;
  }

  /** A page shows it, until it calls what this gives. Some keep their rows for the next visit. */
  pageOpened() {
    this.pagesOpen = (this.pagesOpen ?? 0) + 1;
    this.catchUp();
    return () => {
      this.pagesOpen = (this.pagesOpen ?? 0) - 1;
    };
  }

  /** By other conditions from the top; by the same ones whoever has scrolled on keeps his place. */
  reload(): Promise<unknown> {
    const askedBy = JSON.stringify(conditionsOf(this.paramsOf(1)));
    return this.isOnShow(askedBy) ? this.reloadShown() : this.load(true);
  }

  /** Something on show has changed: all pages come anew, unseen, and the place in the list stays. */
  reloadShown(): Promise<unknown> {
    if (this.isReloading) return this.load(true);
    // A page that is under way comes along.
    return this.readPages(Math.max(1, this.loadedPage + Number(this.isLoadingMore)));
  }

  /** All rows that match, also those to which nobody has scrolled yet. A search under way is waited for. */
  async loadAll(): Promise<Shown[]> {
    await when(() => !this.isReloading);
    if (!this.isNoMoreData) await this.readPages(Math.ceil(this.total / this.pageSize));
    return this.dataSource;
  }

  private readPages(pages: number): Promise<unknown> {
    const renewal = this.load(true, pages).finally(() => {
      if (this.renewal === renewal) this.renewal = undefined;
    });
    this.renewal = renewal;
    return renewal;
  }

  loadMore(): Promise<unknown> {
    const loadNext = () => this.loadMore();
    if (this.renewal) return this.renewal.then(loadNext, loadNext);
    return this.outdatedPages ? this.readOutdated() : this.load(false);
  }

  /** Whoever has scrolled on keeps his place. */
  private readOutdated() {
    const isOnShow = this.outdatedPages > 1 || this.rowsByKey.size;
    return isOnShow ? this.reloadShown() : this.load(true);
  }

  /** After a save whose reload was lost. What a page showed that was left may be no more. */
  private readonly catchUp = async () => {
    const isOutdated = this.outdatedPages && this.dataSource.length;
    if (isOutdated && this.pagesOpen !== 0) await this.reloadShown().catch(() => undefined);
  };

  /**
   * The newest first page wins: it drops whatever was still under way. With `shownPages` nobody has asked
   * for it, and nobody sees it load.
   */
  async load(isRefresh: boolean, shownPages?: number): Promise<unknown> {
    const read = beginListRead(this, isRefresh);
    if (!read) return LIST_READ_SKIPPED;
    const isSameSession = captureSession();
    const pages = shownPages ?? 1;
    const page = isRefresh ? pages : this.loadedPage + 1;
    this.pageNo = isRefresh ? 1 : page;
    this.outdatedPages = 0;
    runInAction(() => {
      this.failure = undefined;
      if (shownPages) return;
      this.isReloading = isRefresh;
      this.isLoadingMore = !isRefresh;
    });
    const isSearch = (isRefresh && !shownPages) || !this.rowsByKey.size;
    const asked = (pageNo: number, pageCount?: number) => {
      const typed = this.paramsOf(pageNo, pageCount);
      return isSearch ? typed : withWordsOf(this.shownConditions, typed);
    };
    let params = isRefresh ? asked(1, pages) : asked(page);
    // Some requests name their page among the conditions.
    const conditions = conditionsOf(asked(1));
    const askedBy = JSON.stringify(conditions);
    try {
      let response = await read.settle(this.executeRequest(params));
      if (response === LIST_READ_SKIPPED) return response;
      const hasMoved = !isRefresh && this.hasMoved(response);
      if (hasMoved) {
        params = asked(1, page);
        response = await read.settle(this.executeRequest(params));
        if (response === LIST_READ_SKIPPED) return response;
      }
      const answer = response;
      markFound(answer, params);
      if (isRefresh || hasMoved) {
        this.shownConditions = conditions;
        this.shownBy = askedBy;
      }
      runInAction(() => {
        this.dealResponse(answer, isRefresh || hasMoved);
        this.isNoMoreData = isLastPage(answer, params);
      });
      this.pagedTotal = totalOf(answer);
      this.loadedPage = page;
      return answer;
    } catch (error) {
      this.outdatedPages = isRefresh ? pages : 0;
      runInAction(() => {
        this.failure = error;
        if (!isRefresh) return;
        if (!this.isOnShow(askedBy)) {
          this.outdatedPages = 1;
          this.clearRows();
        } else againLater(this.catchUp, error, isSameSession);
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

  /** Several pages are asked for as one: they then fit together. */
  private paramsOf(pageNo: number, pages = 1): ListParams {
    const usual = { pageNo: this.pageNo, pageSize: this.pageSize };
    Object.assign(this, { pageNo, pageSize: usual.pageSize * pages });
    const params = { pageNo, pageSize: this.pageSize, wrapper: this.wrapper, ...this.formData() };
    Object.assign(this, usual);
    return params;
  }

  /** Others have added or removed some since: a page by its number would leave rows out. */
  private hasMoved(response: ListResponse<Row>) {
    const total = totalOf(response);
    // Some lists count nothing.
    return total !== this.pagedTotal && (total > 0 || !response.data?.rows?.length);
  }

  private isOnShow(askedBy: string) {
    return askedBy === this.shownBy && this.dataSource.length > 0;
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

/** What servers call the words of a search. */
const WORDS = ['searchToken', 'searchKey', 'styleName'];

/** Whoever reads on, or anew, doesn't search by what is still being typed. */
function withWordsOf(shown: ListParams, typed: ListParams): ListParams {
  const changed = WORDS.filter((field) => typed[field] !== shown[field]);
  const words = Object.fromEntries(changed.map((field) => [field, shown[field]]));
  const asked = changed.length ? { ...shown, ...typed, ...words } : typed;
  if (!typed.jsonParam) return asked;
  return { ...asked, jsonParam: withWordsOf(shown.jsonParam ?? {}, typed.jsonParam) };
}

/** Rows are marked by the words that found them. Not every server names those. */
function markFound({ data }: ListResponse<unknown>, { searchToken, jsonParam }: ListParams) {
  const words = wordsIn(searchToken ?? jsonParam?.searchToken);
  if (!words.length) return;
  for (const row of (data?.rows ?? []) as ListParams[]) {
    if (!row.matchedTokens?.length) row.matchedTokens = words;
  }
}

const totalOf = (response: ListResponse<unknown>) => Number(response.data?.total ?? 0);

function isLastPage(response: ListResponse<unknown>, { pageNo, pageSize }: ListParams): boolean {
  const count = response.data?.rows?.length ?? 0;
  if (!pageSize || count < pageSize) return true;
  const total = totalOf(response);
  return total > 0 && pageNo * pageSize >= total;
}
