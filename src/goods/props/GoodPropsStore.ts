import { makeAutoObservable, observable, runInAction } from 'mobx';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { AppStorage } from '../../core/AppStorage';
import { defaultUnit } from '../../core/defaultUnit';
import { againLater } from '../../core/loading/loadAgain';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { SaveKey } from '../../core/saving/SaveKey';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { isCounted } from '../../core/texts/isCounted';
import { DbSyncCore } from '../../db/DbSyncCore';
import { DbSyncSvc } from '../../db/DbSyncSvc';
import { PriceIntegerMethod } from '../prices/PriceIntegerMethod';
import { createDuoPropertyRead } from './createDuoPropertyRead';
import { mountedPropertyViews } from './DuoPropertyView';
import { type EntryForm, entryForm, type PriceFactor, priceFactors } from './entryForm';
import { GoodPropsMode, GoodPropsType } from './GoodPropsType';
import { GoodsCategoryApi } from './GoodsCategoryApi';
import { GoodsPropsAdjustApi } from './GoodsPropsAdjustApi';
import { filterPropsEntries, loadPropsEntries } from './loadPropsEntries';
import type { PropsEntry } from './PropsEntry';
import { propsOf } from './propsOf';

declare module '../../core/stores' {
  interface Stores {
    goodPropsStore: GoodPropsStore;
  }
}

/** A list of its own, which a screen shows in place of the store's. */
export interface PropertyTarget {
  reload(): Promise<void>;
}

/** The next synchronisation catches up when this one fails: what was saved is saved. */
const syncDictionaries = () =>
  DbSyncCore.syncDataWithType('sc_dict').catch(() => {
    DbSyncSvc.pushTask('sc_dict');
  });

/**
 * The units, brands, materials and styles of the shop. One instance serves every property screen in
 * turn: a screen chooses its type and fills the fields of the edited entry when it is built.
 */
export class GoodPropsStore {
  type: GoodPropsType = GoodPropsType.unit;
  mode: GoodPropsMode = GoodPropsMode.edit;
  /** The loaded entries of each type. */
  mapData = observable.map<GoodPropsType, PropsEntry[]>({}, { deep: false });
  searchToken = '';
  filterText = '';
  openFilter = false;
  /** The list shows stopped entries too. */
  flag = false;
  /** The unit that the list screen was opened for. */
  unitId?: number | string = undefined;

  typeId: string = GoodPropsType.unit;
  /** "" while a new entry is edited. */
  itemId: number | string = '';
  codeName = '';
  rem = '';
  /** The edited entry is in use. */
  flags = true;
  isDef = false;
  priceTypeItems = observable.map<string, PriceFactor>();
  priceIntegerMethod: PriceIntegerMethod = PriceIntegerMethod.Round;
  mantissa: number | string = '';

  private readonly saveKey = new SaveKey();
  private readonly defUnitLoads = new NewestRequest();

  constructor() {
    makeAutoObservable<GoodPropsStore, 'saveKey' | 'defUnitLoads'>(
      this,
      { saveKey: false, defUnitLoads: false },
      { autoBind: true },
    );
  }

  get list(): PropsEntry[] {
    const entries = this.mapData.get(this.type) ?? [];
    return this.mode === GoodPropsMode.select
      ? filterPropsEntries(entries, this.filterText)
      : entries;
  }

  /** The unit of quantities throughout the application. */
  get defUnit() {
    return defaultUnit.name;
  }

  get defUnitCodeValue() {
    return defaultUnit.codeValue;
  }

  setupType(type: GoodPropsType) {
    this.type = type;
    // Another screen begins, and with it another entry.
    this.saveKey.done();
    // The unit editor alone sets the mark, before it comes here.
    if (type !== GoodPropsType.unit) this.isDef = false;
  }

  setupMode(mode: GoodPropsMode) {
    this.mode = mode;
  }

  setDef(isDef: boolean) {
    this.isDef = isDef;
  }

  onFilterTextChange(text: string) {
    this.filterText = text;
  }

  async getListByType(target?: PropertyTarget) {
    if (target) return target.reload();
    const read = createDuoPropertyRead(this);
    if (!read) return;
    try {
      const entries = await loadPropsEntries({ ...read, unitId: this.unitId });
      if (read.isCurrent()) runInAction(() => read.map.set(read.type, entries));
    } catch (error) {
      if (read.isCurrent()) throw error;
    } finally {
      read.release();
    }
  }

  setupPriceTypeItems(propsText = '') {
    this.priceTypeItems.replace(priceFactors(propsText).map((factor) => [factor.key, factor]));
  }

  /** Saves the edited entry. `confirm` is asked before a brand without any price factor is saved. */
  async saveItemByType(
    onSuccess?: () => void,
    confirm = async () => true,
    send: (form: EntryForm) => Promise<unknown> = (form) => this.send(form),
  ) {
    if (String(this.typeId) === GoodPropsType.brand) {
      const factors = [...this.priceTypeItems.values()];
      const hasNoFactor = factors.every(({ discount }) => discount === 0);
      if (hasNoFactor && stores.commonStore.enableProvinceProxy && !(await confirm())) return;
    }

    const isNew = this.itemId === '';
    const { codeName, isDef } = this;
    const form = entryForm(this);
    if (isNew) Toast.loading();
    try {
      await send(form);
    } catch (error) {
      Toast.dismiss();
      showError(error);
      return;
    }
    if (isDef) runInAction(() => Object.assign(defaultUnit, { name: codeName }));
    this.fetchDefUnit();
    Toast.success(t('saveSuccess'));
    const synced = syncDictionaries();
    if (isNew) await synced;
    this.reloadList();
    onSuccess?.();
  }

  private send(form: EntryForm) {
    return this.saveKey.save((hashKey, id) =>
      GoodsCategoryApi.savePropsDict({ jsonParam: { ...form, ...(id && { id }) }, hashKey }),
    );
  }

  /** Takes an entry of a list into use or stops it. */
  switchEntry(type: GoodPropsType, itemId: number, isInUse: boolean, onFail?: () => void) {
    this.setupType(type);
    Object.assign(this, { itemId, flags: isInUse });
    return this.saveUse(undefined, onFail);
  }

  /** Takes the entry `itemId` into use or stops it, as `flags` says. */
  async saveUse(onSuccess?: () => void, onFail?: () => void, target?: PropertyTarget) {
    const request = this.flags ? GoodsCategoryApi.enableProperty : GoodsCategoryApi.disableProperty;
    Toast.loading();
    try {
      const { msg } = await request({ id: this.itemId });
      Toast.success(msg ?? '');
    } catch (error) {
      Toast.dismiss();
      showError(error);
      onFail?.();
      return;
    } finally {
      // Also after a failure: perhaps only the answer was lost.
      syncDictionaries();
      this.reloadList(target);
    }
    onSuccess?.();
  }

  /** Reloads the default unit; without an answer it stays as this device knew it last. */
  fetchDefUnit() {
    return this.defUnitLoads.apply(this.readDefUnit(), (unit) => {
      Object.assign(defaultUnit, unit);
    });
  }

  private async readDefUnit(): Promise<typeof defaultUnit | undefined> {
    const { unitId } = stores.commonStore;
    const cache = { key: `defaultUnit-${unitId}` };
    try {
      const { data } = await GoodsPropsAdjustApi.loadPriceList({
        pageSize: 0,
        jsonParam: { typeId: GoodPropsType.unit, unitId },
      });
      const rows: PropsEntry[] = data.rows ?? [];
      const marked = rows.find((row) => propsOf(row).isDef === '1');
      const unit = {
        name: marked?.codeName ?? '',
        codeValue: marked?.codeValue ?? 0,
        areAllCounted: rows.length > 0 && rows.every(({ codeName }) => isCounted(codeName)),
      };
      AppStorage.save({ ...cache, data: unit }).catch(() => undefined);
      return unit;
    } catch (error) {
      againLater(this.fetchDefUnit, error);
      if (defaultUnit.name) return undefined;
      return AppStorage.load<typeof defaultUnit>(cache).catch(() => undefined);
    }
  }

  endSession() {
    this.defUnitLoads.drop();
    Object.assign(defaultUnit, { name: '', codeValue: 0, areAllCounted: false });
    this.mapData.clear();
    this.priceTypeItems.clear();
    this.searchToken = '';
    this.filterText = '';
    this.flag = false;
    this.unitId = undefined;
    this.itemId = '';
    this.codeName = '';
    this.rem = '';
    this.isDef = false;
  }

  /** The change is saved already: a list that can't be loaded now shows its error when reloaded. */
  private reloadList(target?: PropertyTarget) {
    const views = mountedPropertyViews(this).filter((view) => view.type === this.type);
    const lists = target ? [target] : [undefined, ...views];
    for (const list of lists) this.getListByType(list).catch(() => undefined);
  }
}
