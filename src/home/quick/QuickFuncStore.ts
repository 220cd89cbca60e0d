import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { AppStorage } from '../../core/AppStorage';
import { captureSession } from '../../core/loading/captureSession';
import { againLater } from '../../core/loading/loadAgain';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { type QuickFuncItem, quickFuncItems } from './quickFuncItems';
import { type ShortcutRow, shortcutApi } from './shortcutApi';

declare module '../../core/stores' {
  interface Stores {
    quickFuncStore: QuickFuncStore;
  }
}

type Favourites = Map<string, QuickFuncItem>;
type Done = (favourites?: Favourites) => void;
/** Whether the caller still wants the result. */
type IsCurrent = () => boolean;

const CACHE_KEY = 'QUICK-FUNC-ITEMS-CACHE-KEY';
const productType = 128;

/** The functions within reach of the user, and the favourites among them in their order. */
export class QuickFuncStore {
  items: QuickFuncItem[] = [];
  /** By place in the server's list; unset until a list has come. */
  listOrderData?: Favourites = undefined;
  orders: string[] = [];
  /** The ids in the order that will be saved, also those of functions that the user has lost. */
  finalSortList: number[] = [];
  /** The order that the server has. */
  saveSortList: number[] = [];
  hasTodo = false;
  /** Why the favourites couldn't be read, as long as none are known. */
  failure: unknown = undefined;
  private newestLoad = 0;
  private wasAsked = false;
  /** Whether the list is the user's; an emptied one isn't. */
  private isKnown = false;
  private rows: ShortcutRow[] = [];

  constructor() {
    makeAutoObservable<QuickFuncStore, 'newestLoad' | 'wasAsked' | 'isKnown' | 'rows'>(
      this,
      {
        items: observableRef,
        listOrderData: observableRef,
        orders: observableRef,
        finalSortList: observableRef,
        saveSortList: observableRef,
        newestLoad: false,
        wasAsked: false,
        isKnown: false,
        rows: false,
      },
      { autoBind: true },
    );
  }

  get favorites(): QuickFuncItem[] {
    const { listOrderData, orders } = this;
    if (listOrderData) return orders.flatMap((key) => listOrderData.get(key) ?? []);
    // Once: a list that can't be loaded would have a visible screen ask for ever.
    if (!this.wasAsked) {
      this.wasAsked = true;
      setTimeout(() => this.loadFavorites());
    }
    return [];
  }

  /** All functions, the favourites first. */
  get availableItems(): QuickFuncItem[] {
    const chosen = this.items.filter(({ selected }) => selected);
    const others = this.items.filter(({ selected }) => !selected);
    return [...chosen.sort((a, b) => a.showOrder - b.showOrder), ...others];
  }

  /** Some functions are offered only once it is known that there are several shops. */
  offerAnew() {
    if (this.isKnown) this.apply(this.rows);
    else this.setupPermissionItems();
  }

  /** The favourites in the order that will be saved. */
  get listData(): QuickFuncItem[] {
    return this.finalSortList.flatMap((id) => this.items.find((item) => item.id === id) ?? []);
  }

  get isOrderChanged() {
    return this.finalSortList.join() !== this.saveSortList.join();
  }

  setupPermissionItems() {
    this.items = quickFuncItems();
  }

  /** Brings the favourites up to date, from the device where it knows them. */
  async renewFavorites(onDone?: Done, isCurrent?: IsCurrent) {
    const isWanted = guard(isCurrent);
    if (!isWanted()) return;
    await stores.wrCommonStore?.fetchIsWrConnected(isWanted);
    if (!isWanted()) return;
    const hasTodo = await shortcutApi.checkHasTodo().then(
      ({ data }) => Boolean(data?.val),
      () => this.hasTodo,
    );
    if (!isWanted()) return;
    if (this.isKnown && hasTodo === this.hasTodo) {
      onDone?.(this.listOrderData);
      return;
    }
    const load = this.newestLoad;
    const rows = await AppStorage.load<ShortcutRow[]>({ key: CACHE_KEY }).catch(() => undefined);
    if (!isWanted()) return;
    runInAction(() => {
      this.hasTodo = hasTodo;
    });
    if (!rows) {
      await this.loadFavorites(() => onDone?.(), isWanted);
      return;
    }
    // What the server has said meanwhile is newer.
    if (load === this.newestLoad) this.apply(rows);
    onDone?.();
  }

  async loadFavorites(onDone?: () => void, isCurrent?: IsCurrent) {
    const isWanted = guard(isCurrent);
    if (!isWanted()) return;
    this.newestLoad += 1;
    const load = this.newestLoad;
    try {
      const { data } = await shortcutApi.fetchLoveQuickFuncList({ productType });
      if (!isWanted()) return;
      const rows = data?.rows ?? [];
      if (load === this.newestLoad) {
        runInAction(() => {
          this.apply(rows);
          this.setOrder(rows);
        });
      }
      onDone?.();
      if (load === this.newestLoad && isWanted()) {
        await AppStorage.save({ key: CACHE_KEY, data: rows });
      }
    } catch (error) {
      if (!isWanted()) return;
      againLater(this.reload, error);
      this.miss(error);
      // What nobody waits for comes by itself.
      if (onDone) showError(error);
    }
  }

  async saveFavorites(_ignored?: unknown, onSaved?: () => void) {
    Toast.loading();
    try {
      const shortcutIds = this.finalSortList.join();
      await shortcutApi.saveLoveQuickFuncList({ productType, shortcutIds });
    } catch (error) {
      Toast.dismiss(() => showError(error));
      return;
    }
    Toast.success(t('saveSuccess'));
    this.loadFavorites();
    onSaved?.();
  }

  addFunc(id: number) {
    this.finalSortList = [...this.finalSortList, id];
  }

  removeFunc(id: number) {
    this.finalSortList = this.finalSortList.filter((other) => other !== id);
  }

  /** Puts a favourite in the place of another one. */
  moveFunc(id: number, placeOf: number) {
    const place = this.finalSortList.indexOf(placeOf);
    const others = this.finalSortList.filter((other) => other !== id);
    this.finalSortList = [...others.slice(0, place), id, ...others.slice(place)];
  }

  endSession() {
    this.newestLoad += 1;
    this.items = [];
    this.listOrderData = new Map();
    this.orders = [];
    this.finalSortList = [];
    this.saveSortList = [];
    this.hasTodo = false;
    this.isKnown = false;
    this.failure = undefined;
    // The next user has favourites of his own.
    AppStorage.remove({ key: CACHE_KEY }).catch(() => undefined);
  }

  private reload() {
    return this.loadFavorites();
  }

  /** All functions are there without a list, too. */
  private miss(error: unknown) {
    if (this.isKnown) return;
    this.failure = error;
    this.setupPermissionItems();
  }

  private apply(rows: ShortcutRow[]) {
    this.rows = rows;
    this.setupPermissionItems();
    const favourites: Favourites = new Map();
    rows.forEach(({ shortcutId, showOrder, name }, index) => {
      const item = this.items.find(({ id }) => id === Number(shortcutId));
      if (!item) return;
      Object.assign(item, { selected: true, showOrder, text: name || item.text });
      favourites.set(String(index), item);
    });
    this.listOrderData = favourites;
    this.orders = [...favourites.keys()];
    this.isKnown = true;
    this.failure = undefined;
    // Saving an order that began empty would take all other favourites away.
    if (!this.saveSortList.length && !this.finalSortList.length) this.setOrder(rows);
  }

  private setOrder(rows: ShortcutRow[]) {
    this.finalSortList = rows.map(({ shortcutId }) => shortcutId);
    this.saveSortList = this.finalSortList;
  }
}

/** Late answers count only for the same user and shop, and for a caller who still waits. */
function guard(isCurrent: IsCurrent = () => true): IsCurrent {
  const isSameSession = captureSession();
  return () => {
    try {
      return isSameSession() && isCurrent();
    } catch {
      return false;
    }
  };
}
