import { makeAutoObservable, observable, observableRef, runInAction } from 'mobx';
import { searchHistory } from '../../components/filter/searchHistory';
import {
  getUrlFromAllByHeight,
  type PictureVariants,
} from '../../components/picture/getUrlFromAllByHeight';
import { captureSession } from '../../core/captureSession';
import { t } from '../../core/i18n';
import { PermissionSvc } from '../../core/PermissionSvc';
import { stores } from '../../core/stores';
import { CustomerQuery } from '../../db/CustomerQuery';
import type { GoodsItem } from '../../db/GoodsItem';
import { GoodsSvc } from '../../db/GoodsSvc';
import { ProviderQuery } from '../../db/ProviderQuery';
import type { Customer } from '../../db/tables/Customer';
import type { Provider } from '../../db/tables/Provider';
import { type SettingsConfigItem, settingsConfigs } from '../../settings/settingsConfigs';
import { type FunctionItem, functionTitle } from './functions/FunctionItem';
import { getFunctionItems } from './functions/getFunctionItems';
import { GlobalSearchType } from './GlobalSearchType';
import { getRoutes, maySearch } from './getRoutes';

export const GLOBAL_SEARCH_STORAGE_KEY = 'GlobalSearchsStorageKey';

/** How many results a kind has on its own page, and how many beside the other kinds. */
export const FULL_LIMIT = 20;
export const OVERVIEW_LIMIT = 3;

const PICTURES_AT_ONCE = 100;

const { ALL, GOODS, CUSTOMER, PROVIDER, FUNCTIONS, SETTINGS } = GlobalSearchType;

function byId<Row>(rows: Row[], idOf: (row: Row) => number) {
  return new Map(rows.map((row) => [String(idOf(row)), row]));
}

const isGranted = ({ permissionCode }: { permissionCode?: string }) =>
  !permissionCode || PermissionSvc.hasPermission(permissionCode);

const holds = (title: string, term: string) => title.toLowerCase().includes(term.toLowerCase());

/** What was searched for, and what was found of each kind. */
export class GlobalSearchStore {
  /** The page in front, by its place in `routes`. */
  tabIndex = 0;
  searchToken = '';
  searchType = ALL;

  goodsItems = new Map<string, GoodsItem>();
  customerItems = new Map<string, Customer>();
  providerItems = new Map<string, Provider>();
  functionItems: FunctionItem[] = [];
  settingItems: SettingsConfigItem[] = [];
  /** The addresses of each style's pictures. */
  realImagesMap = new Map<string, string[]>();

  /** The term to which the results of each kind are the answer. */
  private answered = observable.map<GlobalSearchType, string>();
  private runs: Partial<Record<GlobalSearchType, number>> = {};

  constructor() {
    makeAutoObservable<GlobalSearchStore, 'answered' | 'runs' | 'beginRun'>(this, {
      goodsItems: observableRef,
      customerItems: observableRef,
      providerItems: observableRef,
      functionItems: observableRef,
      settingItems: observableRef,
      realImagesMap: observableRef,
      answered: false,
      runs: false,
      beginRun: false,
      isAnswered: false,
    });
  }

  get routes() {
    return getRoutes();
  }

  get historyStorageKey() {
    return GLOBAL_SEARCH_STORAGE_KEY + stores.commonStore.userId;
  }

  get hasResult() {
    const { goodsItems, customerItems, providerItems, functionItems, settingItems } = this;
    const rows = functionItems.length + settingItems.length;
    return goodsItems.size + customerItems.size + providerItems.size + rows > 0;
  }

  /** Whether the results of this kind are there for what stands in the search field. */
  isAnswered(kind: GlobalSearchType) {
    return this.answered.get(kind) === this.searchToken;
  }

  updateSearchToken(text: string) {
    this.searchToken = text;
  }

  updateTabIndex(index: number) {
    this.tabIndex = index;
    this.updateSearchType(index);
  }

  updateSearchType(index: number) {
    const kind = Number(this.routes[index]?.key);
    if (kind in GlobalSearchType) this.searchType = kind;
  }

  /** Remembers the term for this user. */
  saveHistory() {
    return searchHistory.add(this.historyStorageKey, this.searchToken);
  }

  async search() {
    const { searchType, searchToken } = this;
    const loaders = {
      [GOODS]: () => this.loadGoods(),
      [CUSTOMER]: () => this.loadCustomers(),
      [PROVIDER]: () => this.loaProviders(),
      [SETTINGS]: () => this.loadSettings(),
      [FUNCTIONS]: () => this.loadFunctions(),
    };
    const kinds =
      searchType === ALL ? [GOODS, CUSTOMER, PROVIDER, SETTINGS, FUNCTIONS] : [searchType];
    await Promise.all(kinds.map((kind) => loaders[kind as keyof typeof loaders]()));
    if (searchToken !== this.searchToken) return;
    runInAction(() => {
      for (const kind of [searchType, ...kinds]) this.answered.set(kind, searchToken);
    });
  }

  /** Empties the pages that aren't searched now and still answer another term. */
  forgetOldAnswers() {
    if (this.searchType === ALL) return;
    const isOld = (kind: GlobalSearchType) => kind !== this.searchType && !this.isAnswered(kind);
    if (isOld(GOODS)) this.goodsItems = new Map();
    if (isOld(CUSTOMER)) this.customerItems = new Map();
    if (isOld(PROVIDER)) this.providerItems = new Map();
    if (isOld(FUNCTIONS)) this.functionItems = [];
    if (isOld(SETTINGS)) this.settingItems = [];
  }

  async loadGoods() {
    const run = this.beginRun(GOODS);
    if (!run) return;
    const { term, limit, isCurrent } = run;
    const [scanned, styles] = term
      ? await Promise.all([
          GoodsSvc.fetchGoodsItemWithBarcode(term),
          GoodsSvc.fetchSPUGoodsItemsWithParams({ limit, filterStr: term, offset: 0 }),
        ])
      : [undefined, []];
    if (!isCurrent()) return;
    const found = scanned ? [scanned, ...styles] : styles;
    runInAction(() => {
      this.goodsItems = byId(found.slice(0, limit), (item) => item.tenantSpuId);
    });
    this.loadRealImageUrl();
  }

  async loadCustomers() {
    const run = this.beginRun(CUSTOMER);
    if (!run) return;
    const { term, limit, isCurrent } = run;
    const customers = term ? await CustomerQuery.getCustomerItems(term, limit) : [];
    if (!isCurrent()) return;
    runInAction(() => {
      this.customerItems = byId(customers, ({ id }) => id);
    });
  }

  async loaProviders() {
    const run = this.beginRun(PROVIDER);
    if (!run) return;
    const { term, limit, isCurrent } = run;
    const providers = term ? await ProviderQuery.getProviderItems(term, limit) : [];
    if (!isCurrent()) return;
    runInAction(() => {
      this.providerItems = byId(providers, ({ id }) => id);
    });
  }

  async loadSettings() {
    const run = this.beginRun(SETTINGS);
    if (!run) return;
    const { term, limit } = run;
    const isBoss = stores.userStore.isBoss();
    const isOffered = (item: SettingsConfigItem) =>
      !item.hideFc?.() && (!item.needBoss || isBoss) && isGranted(item);
    this.settingItems = term
      ? settingsConfigs
          .filter((item) => isOffered(item) && holds(t(item.title), term))
          .slice(0, limit)
      : [];
  }

  async loadFunctions() {
    const run = this.beginRun(FUNCTIONS);
    if (!run) return;
    const { term, limit } = run;
    this.functionItems = term
      ? getFunctionItems()
          .filter(
            (item) => !item.customHide?.() && isGranted(item) && holds(functionTitle(item), term),
          )
          .slice(0, limit)
      : [];
  }

  async loadRealImageUrl() {
    const missing = [...this.goodsItems].filter(
      ([key, { docId }]) => docId && !this.realImagesMap.has(key),
    );
    const ids = missing.flatMap(([, { docId }]) => docId.split(','));
    if (!ids.length) return;
    const found: Record<string, PictureVariants> = {};
    try {
      for (let start = 0; start < ids.length; start += PICTURES_AT_ONCE) {
        const batch = ids.slice(start, start + PICTURES_AT_ONCE).join();
        Object.assign(found, (await getUrlFromAllByHeight.loadRealImageUrl(batch)).data);
      }
    } catch (error) {
      kzlog(`选款页面图片中心地址加载错误->${(error as Error).message}`);
      return;
    }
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

  /** One search among things of a kind; nothing when the user may not see these. */
  private beginRun(kind: GlobalSearchType) {
    if (!maySearch[kind]()) return undefined;
    const { searchToken: term, searchType } = this;
    const number = (this.runs[kind] ?? 0) + 1;
    this.runs[kind] = number;
    const isSameSession = captureSession();
    return {
      term,
      limit: searchType === kind ? FULL_LIMIT : OVERVIEW_LIMIT,
      /** Whether its answer still counts: nothing else was typed or begun meanwhile. */
      isCurrent: () => number === this.runs[kind] && term === this.searchToken && isSameSession(),
    };
  }
}
