/*
 * Holds the term, the tab in front and the results of each kind, and decides which answers still
 * count. `search` picks the kinds and `load` runs them side by side through `find` and `findKind`.
 * These return functions that write the results only when called, so `load` can show all kinds in
 * one step once the last has ended. An answer is dropped if its term, its run or the session is no
 * longer the present one. The addresses of pictures are fetched after the goods are shown.
 */
import { makeAutoObservable, observable, observableRef, runInAction } from 'mobx';
import { searchHistory } from '../../components/filter/searchHistory';
import {
  getUrlFromAllByHeight,
  type PictureVariants,
} from '../../components/picture/getUrlFromAllByHeight';
import { captureSession } from '../../core/loading/captureSession';
import { stores } from '../../core/stores';
import type { GoodsItem } from '../../db/GoodsItem';
import type { Customer } from '../../db/tables/Customer';
import type { Provider } from '../../db/tables/Provider';
import { afterPaint } from '../../platform/afterPaint';
import type { SettingsConfigItem } from '../../settings/settingsConfigs';
import { type ChainReport, findChainReports } from '../../statistics/diary/chainReports';
import { findCustomers, findFunctions, findGoods, findProviders, findSettings } from './finders';
import type { FunctionItem } from './functions/FunctionItem';
import { GlobalSearchType } from './GlobalSearchType';
import { getRoutes, maySearch } from './getRoutes';

export const GLOBAL_SEARCH_STORAGE_KEY = 'GlobalSearchsStorageKey';

/** How many results a kind has on its own page, and how many beside the other kinds. */
export const FULL_LIMIT = 20;
export const OVERVIEW_LIMIT = 3;

const PICTURES_AT_ONCE = 100;

const { ALL, GOODS, CUSTOMER, PROVIDER, FUNCTIONS, SETTINGS } = GlobalSearchType;

/**
 * Keeps the order of the rows. Two rows with the same id become one entry, at the place of the
 * first and with the value of the last.
 */
function byId<Row>(rows: Row[], idOf: (row: Row) => number) {
  return new Map(rows.map((row) => [String(idOf(row)), row]));
}

/** Shows what was found. */
type Apply = () => void;

/** What was searched for, and what was found of each kind. */
export class GlobalSearchStore {
  /** The page in front, by its place in `routes`. */
  tabIndex = 0;
  /**
   * Follows from the tab through `updateSearchType`. It is kept as a kind because the index of a
   * kind shifts when rights hide other tabs.
   */
  searchType = ALL;

  /**
   * This and the other results are observed by reference: assign a new map or list, as a change
   * inside the old one redraws nothing.
   */
  goodsItems = new Map<string, GoodsItem>();
  customerItems = new Map<string, Customer>();
  providerItems = new Map<string, Provider>();
  functionItems: FunctionItem[] = [];
  settingItems: SettingsConfigItem[] = [];
  /** The addresses of each style's pictures. */
  realImagesMap = new Map<string, string[]>();

  /** The term to which the results of each kind are the answer. */
  private answered = observable.map<GlobalSearchType, string>();
  /**
   * Filled one by one while `loadChain` runs; a search for functions sees those that have come so
   * far.
   */
  private chainReports: ChainReport[] = [];
  /**
   * The number of the latest search begun for each kind, by which `find` knows an outdated one.
   */
  private runs: Partial<Record<GlobalSearchType, number>> = {};

  constructor(public searchToken = '') {
    makeAutoObservable<GlobalSearchStore, 'answered' | 'runs' | 'chainReports'>(this, {
      goodsItems: observableRef,
      customerItems: observableRef,
      providerItems: observableRef,
      functionItems: observableRef,
      settingItems: observableRef,
      realImagesMap: observableRef,
      answered: false,
      runs: false,
      chainReports: false,
      isAnswered: false,
      answeredToken: false,
    });
  }

  get routes() {
    return getRoutes();
  }

  get hasToken() {
    return this.searchToken !== '';
  }

  get hasResult() {
    const { goodsItems, customerItems, providerItems, functionItems, settingItems } = this;
    const rows = functionItems.length + settingItems.length;
    return goodsItems.size + customerItems.size + providerItems.size + rows > 0;
  }

  /** What the results of this kind were searched with. */
  answeredToken(kind: GlobalSearchType) {
    return this.answered.get(kind) ?? '';
  }

  /** Whether the results of this kind are there for what stands in the search field. */
  isAnswered(kind: GlobalSearchType): boolean {
    // A kind without an answer gives undefined here, which doesn't equal even the empty term.
    if (kind !== ALL) return this.answered.get(kind) === this.searchToken;
    return this.routes.every(({ key }) => Number(key) === ALL || this.isAnswered(Number(key)));
  }

  updateSearchToken(text: string) {
    this.searchToken = text;
  }

  /** Only the server knows which reports of a chain the shop has, and whether it is linked to a wholesaler. */
  loadChain() {
    return Promise.all([
      findChainReports((report) => this.chainReports.push(report)),
      stores.wrCommonStore?.fetchIsWrConnected(),
    ]);
  }

  updateTabIndex(index: number) {
    this.tabIndex = index;
    this.updateSearchType(index);
  }

  updateSearchType(index: number) {
    // An index without a route gives NaN, which is no member of the enum, so the kind stays as it
    // was.
    const kind = Number(this.routes[index]?.key);
    if (kind in GlobalSearchType) this.searchType = kind;
  }

  saveHistory() {
    return searchHistory.add(GLOBAL_SEARCH_STORAGE_KEY, this.searchToken);
  }

  search() {
    const { searchType } = this;
    return this.load(
      searchType === ALL ? [GOODS, CUSTOMER, PROVIDER, SETTINGS, FUNCTIONS] : [searchType],
    );
  }

  loadGoods() {
    return this.load([GOODS]);
  }

  loadCustomers() {
    return this.load([CUSTOMER]);
  }

  loadProviders() {
    return this.load([PROVIDER]);
  }

  loadSettings() {
    return this.load([SETTINGS]);
  }

  loadFunctions() {
    return this.load([FUNCTIONS]);
  }

  /** Empties the pages that aren't searched now and still answer another term. */
  forgetOldAnswers() {
    // The overview searches all kinds anyway, so their rows stay until the new ones replace them.
    if (this.searchType === ALL) return;
    const isOld = (kind: GlobalSearchType) => kind !== this.searchType && !this.isAnswered(kind);
    if (isOld(GOODS)) this.goodsItems = new Map();
    if (isOld(CUSTOMER)) this.customerItems = new Map();
    if (isOld(PROVIDER)) this.providerItems = new Map();
    if (isOld(FUNCTIONS)) this.functionItems = [];
    if (isOld(SETTINGS)) this.settingItems = [];
  }

  async loadRealImageUrl() {
    // An entry without addresses counts as well, so a style whose pictures weren't found isn't
    // asked for again.
    const missing = [...this.goodsItems].filter(
      ([key, { docId }]) => docId && !this.realImagesMap.has(key),
    );
    const ids = missing.flatMap(([, { docId }]) => docId.split(','));
    if (!ids.length) return;
    const found: Record<string, PictureVariants> = {};
    try {
      // 250 ids go out as requests of 100, 100 and 50, one after the other.
      for (let start = 0; start < ids.length; start += PICTURES_AT_ONCE) {
        const batch = ids.slice(start, start + PICTURES_AT_ONCE).join();
        Object.assign(found, (await getUrlFromAllByHeight.loadRealImageUrl(batch)).data);
      }
    } catch (error) {
      kzlog(`选款页面图片中心地址加载错误->${(error as Error).message}`);
      // Addresses from earlier batches are dropped too. The styles stay without an entry and are
      // asked for again when goods are next shown.
      return;
    }
    // Brings the answers back from ids to styles: 'a,b' gives the pictures of a, followed by those
    // of b.
    const addresses = (docId: string) =>
      docId
        .split(',')
        .flatMap((id) => getUrlFromAllByHeight.getCoverFormDocVxCaption(found[id], 'h360'));
    runInAction(() => {
      this.realImagesMap = new Map([
        ...this.realImagesMap,
        ...missing.map(([key, { docId }]) => [key, addresses(docId)] as const),
      ]);
    });
  }

  /** Shows everything at once, so that nothing moves under the finger; a failure costs only its kind. */
  private async load(kinds: GlobalSearchType[]) {
    const results = await Promise.allSettled(kinds.map((kind) => this.find(kind)));
    runInAction(() => {
      for (const result of results) if (result.status === 'fulfilled') result.value?.();
    });
    // Thrown only after the other kinds are shown. If several fail, the caller learns of the first
    // in the order of `kinds`.
    const failed = results.find((result) => result.status === 'rejected');
    if (failed) throw failed.reason;
  }

  private async find(kind: GlobalSearchType): Promise<Apply | undefined> {
    // A kind the user may not search is no error: there is nothing to apply, and it stays
    // unanswered.
    if (!maySearch[kind]()) return undefined;
    const { searchToken } = this;
    const limit = this.searchType === kind ? FULL_LIMIT : OVERVIEW_LIMIT;
    // Term, run and session are noted before the first wait. If a second search makes the run 2,
    // the first still holds 1 and is dropped.
    const run = (this.runs[kind] ?? 0) + 1;
    this.runs[kind] = run;
    const isSameSession = captureSession();
    const apply = await this.findKind(kind, searchToken, limit);
    // The check belongs in the returned function: `load` may still wait for slower kinds, and the
    // term can change until then.
    return () => {
      // Something else was typed or begun meanwhile.
      const isOld = run !== this.runs[kind] || searchToken !== this.searchToken;
      if (isOld || !isSameSession()) return;
      apply();
      // Set even if nothing was found, otherwise the overview would never show its empty view.
      this.answered.set(kind, searchToken);
    };
  }

  private async findKind(kind: GlobalSearchType, term: string, limit: number): Promise<Apply> {
    if (kind === GOODS) {
      const goods = await findGoods(term, limit);
      return () => {
        this.goodsItems = byId(goods, ({ tenantSpuId }) => tenantSpuId);
        // Has to follow the assignment, because `loadRealImageUrl` takes the styles from
        // `goodsItems`. The rows don't wait for it.
        afterPaint(() => this.loadRealImageUrl());
      };
    }
    if (kind === CUSTOMER) {
      const customers = await findCustomers(term, limit);
      return () => {
        this.customerItems = byId(customers, ({ id }) => id);
      };
    }
    if (kind === PROVIDER) {
      const providers = await findProviders(term, limit);
      return () => {
        this.providerItems = byId(providers, ({ id }) => id);
      };
    }
    if (kind === SETTINGS) {
      const settings = await findSettings(term, limit);
      return () => {
        this.settingItems = settings;
      };
    }
    // Only FUNCTIONS is left here, as `search` replaces ALL by the single kinds. A new kind needs
    // its own branch above, or it would be searched as functions.
    const functions = await findFunctions(term, limit, this.chainReports);
    return () => {
      this.functionItems = functions;
    };
  }
}
