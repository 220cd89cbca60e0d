import { makeAutoObservable, observableRef, reaction, runInAction } from 'mobx';
import { captureSession } from '../../core/loading/captureSession';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { stores } from '../../core/stores';
import { captureDuoSessionOwner, isDuoSessionOwnerValid } from '../../duo/DuoSessionOwner';
import type { GoodPropsMode, GoodPropsType } from './GoodPropsType';
import { filterPropsEntries, loadLocalEntries, loadPropsEntries } from './loadPropsEntries';
import type { PropsEntry } from './PropsEntry';

interface Route {
  key?: string;
  name?: string;
  params?: { mode?: unknown; unitId?: unknown };
}

interface Options {
  route: Route;
  navigation: { getState(): { key?: string; index: number; routes: Route[] } };
  getRoute?(): Route;
  type: GoodPropsType;
  typeId: string;
  unitId?: number | string;
  mode: GoodPropsMode;
}

const mounted = new WeakMap<object, Set<DuoPropertyView>>();

/** The lists that screens show in place of the store's. */
export const mountedPropertyViews = (store: object) => [...(mounted.get(store) ?? [])];

/** The list of one property screen, so that two panes can show different ones at once. */
export class DuoPropertyView {
  filterTxt = '';
  /** Stopped entries too. */
  flag = false;
  private entries: PropsEntry[] = [];

  private readonly store = stores.goodPropsStore;
  private readonly owner = captureDuoSessionOwner(stores);
  private readonly isSameSession = captureSession();
  private readonly navigatorKey: string | undefined;
  private readonly loads = new NewestRequest();
  private isDisposed = false;
  private stopWatching?: () => void;

  constructor(private readonly options: Options) {
    this.navigatorKey = options.navigation.getState()?.key;
    makeAutoObservable<DuoPropertyView, 'entries' | 'options' | 'owner' | 'store'>(
      this,
      {
        entries: observableRef,
        options: false,
        owner: false,
        store: false,
        target: false,
        checkScope: false,
      },
      { autoBind: true },
    );
  }

  get type() {
    return this.options.type;
  }

  /** Handed back to the store, so that its reload lands here. */
  get target() {
    return this;
  }

  get list(): PropsEntry[] {
    return filterPropsEntries(this.entries, this.filterTxt);
  }

  setFlag(showStopped: boolean) {
    this.flag = showStopped;
  }

  setFilterText(text: string) {
    this.filterTxt = text;
  }

  /** Rejects with the error to show; what comes too late for the screen is dropped. */
  async reload() {
    if (this.checkScope()) await this.loads.run((isNewest) => this.load(isNewest));
  }

  private async load(isNewest: () => boolean) {
    const isCurrent = () => isNewest() && this.checkScope();
    const { type, unitId } = this.options;
    const { flag } = this;
    const show = (entries: PropsEntry[]) =>
      runInAction(() => {
        if (isCurrent()) this.entries = entries;
      });
    try {
      // What the device knows is there at once; how many goods an entry has comes from the server.
      if (!this.entries.length) show(await loadLocalEntries(type, flag));
      show(await loadPropsEntries({ typeId: type, flag, searchToken: '', unitId }));
    } catch (error) {
      if (isCurrent()) throw error;
    }
  }

  mount() {
    const views = mounted.get(this.store) ?? new Set();
    mounted.set(this.store, views.add(this));
    // Another user or shop must not see the former entries for a moment.
    this.stopWatching = reaction(this.isSameSession, this.dispose);
  }

  dispose() {
    this.isDisposed = true;
    this.entries = [];
    this.releaseSubscriptions();
  }

  releaseSubscriptions() {
    this.stopWatching?.();
    this.stopWatching = undefined;
    mounted.get(this.store)?.delete(this);
  }

  /** Whether the screen still stands where it was opened, in the session that opened it. */
  checkScope(): boolean {
    const { route, getRoute, navigation, unitId } = this.options;
    if (this.isDisposed || !route.key || this.store !== stores.goodPropsStore) return false;
    if (!this.isSameSession() || !isDuoSessionOwnerValid(this.owner, stores)) return false;
    if (unitId && String(unitId) !== String(stores.commonStore.unitId)) return false;
    if (!this.routeMatches(getRoute?.() ?? route)) return false;
    try {
      const { key, routes, index } = navigation.getState();
      if (!key || key !== this.navigatorKey) return false;
      const own = routes.slice(0, index + 1).filter((entry) => entry.key === route.key);
      return own.length === 1 && this.routeMatches(own[0]);
    } catch {
      return false;
    }
  }

  private routeMatches({ key, name, params }: Route) {
    const { route } = this.options;
    return (
      key === route.key &&
      name === route.name &&
      params?.mode === route.params?.mode &&
      params?.unitId === route.params?.unitId
    );
  }
}
