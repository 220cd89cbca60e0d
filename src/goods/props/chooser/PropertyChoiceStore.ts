/*
 * Reads the entries of one goods property from the device, filters them for display, and sends
 * additions, renamings, stops and starts to the server. Entries and recent choices are replaced
 * together by list, while the shown items are computed from the entries, the filter and the switch
 * for stopped ones. After a change on the server the store refreshes itself; a stop or start also
 * alters the entry in memory first, so the list doesn't wait for the sync.
 */
import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { NewestRequest } from '../../../core/loading/NewestRequest';
import type { SaveKey } from '../../../core/saving/SaveKey';
import { stores } from '../../../core/stores';
import { plainName } from '../../../core/texts/plainName';
import { searchFor } from '../../../core/texts/searchable';
import { DbSyncSvc } from '../../../db/DbSyncSvc';
import { DictSvc } from '../../../db/DictSvc';
import { DictType } from '../../../db/DictType';
import { GoodsSvc } from '../../../db/GoodsSvc';
import type { TableType } from '../../../db/tableTypes';
import { GoodsCategoryApi } from '../GoodsCategoryApi';
import type { PropsEntry } from '../PropsEntry';
import { propsOf } from '../propsOf';
import { loadCommonPropertyChoices, recordCommonPropertyChoice } from './commonChoices';

const CLASS = 'class';

const isInUse = ({ flag }: PropsEntry) => flag === 1;

/** The entries of one property of goods, from which one is chosen. They lie on the device. */
export class PropertyChoiceStore {
  filterText = '';
  /** Stopped entries too, which start again from here: most dictionaries have no other page. */
  showsStopped = false;
  commonItems: PropsEntry[] = [];
  private entries: PropsEntry[] = [];
  /**
   * Overlapping reads are possible, since an event, a pull and a change can each start one; all go
   * through this one request.
   */
  private readonly reads = new NewestRequest();

  constructor(readonly key: string) {
    // The arrays are observed by reference, so they must be replaced and never changed in place.
    // Binding is needed because the screen passes setFilterText and setShowsStopped on as bare
    // functions.
    makeAutoObservable<PropertyChoiceStore, 'entries' | 'reads'>(
      this,
      {
        key: false,
        entries: observableRef,
        commonItems: observableRef,
        reads: false,
      },
      { autoBind: true },
    );
  }

  /** The dictionary behind the property; classes have a table of their own. */
  get typeId(): number | undefined {
    const dictKey = DictSvc.getDictTypeByKey(this.key);
    return dictKey && DictType[dictKey];
  }

  private get table(): TableType | undefined {
    if (this.key === CLASS) return 'dres_style_class';
    return this.typeId ? 'sc_dict' : undefined;
  }

  /**
   * Matches the name, its pinyin or the remark, after leaving out stopped entries unless they are
   * wanted.
   */
  get items(): PropsEntry[] {
    const shown = this.showsStopped ? this.entries : this.entries.filter(isInUse);
    const isFound = searchFor(this.filterText);
    return shown.filter(({ codeName, namepy, rem }) => isFound(codeName, namepy, rem));
  }

  /** Classes have a page of their own for that. */
  get canShowStopped() {
    return this.typeId !== undefined;
  }

  setShowsStopped(isWanted: boolean) {
    this.showsStopped = isWanted;
  }

  setFilterText(text: string) {
    this.filterText = text;
  }

  /** Shows what the device knows, then what has changed on the server, if it can be reached. */
  async refresh() {
    await this.list();
    // A property without a table has nothing to sync, and the second read is skipped when the task
    // doesn't report success.
    if (this.table && (await DbSyncSvc.execTask(this.table, true))) await this.list();
  }

  async list() {
    await this.reads.apply(this.read(), ([entries, commonItems]) => {
      this.entries = entries;
      this.commonItems = commonItems;
    });
  }

  async choose(item: PropsEntry) {
    await recordCommonPropertyChoice({ ...this.owner, item });
  }

  /** Adds an entry, or gives one another name. Rejects with the error to show. */
  async saveEntry(codeName: string, saveKey: SaveKey, entry?: PropsEntry) {
    const { typeId } = this;
    // Adding the name of a stopped entry starts that entry instead of making a second one.
    // Renaming skips this, as it must keep its own id.
    const stopped = this.entries.find(
      (one) => !isInUse(one) && plainName(one.codeName) === plainName(codeName),
    );
    if (stopped && !entry) return this.start(stopped);
    const { flag = 1, rem = '', props = '{}' } = entry ?? {};
    // An id is sent together with the flag, so renaming entry 7 in use sends id 7 and flag 1;
    // without an id neither is sent.
    await saveKey.save((hashKey, id = entry?.id) =>
      GoodsCategoryApi.savePropsDict({
        jsonParam: { typeId, codeName, rem, props, ...(id && { id, flag }) },
        hashKey,
      }),
    );
    this.refresh();
  }

  /**
   * The server comes first: if it refuses, the error rejects before either list has changed.
   */
  async stop({ id }: PropsEntry) {
    const isClass = this.key === CLASS;
    const { disableCategory, disableProperty } = GoodsCategoryApi;
    await (isClass ? disableCategory : disableProperty)({ id });
    runInAction(() => {
      this.commonItems = this.commonItems.filter((entry) => entry.id !== id);
    });
    this.showState(id, 0);
  }

  async start({ id }: PropsEntry) {
    const { enableCategory, enableProperty } = GoodsCategoryApi;
    await (this.key === CLASS ? enableCategory : enableProperty)({ id });
    this.showState(id, 1);
  }

  /** At once, also if the table can't be brought up to date now. */
  private showState(id: number, flag: number) {
    this.entries = this.entries.map((entry) => (entry.id === id ? { ...entry, flag } : entry));
    this.refresh();
  }

  private get owner() {
    return { accountId: stores.userStore.user?.userId, propKey: this.key };
  }

  private async read() {
    // Entries without a name or with a negative flag are left out even when stopped ones are
    // shown.
    const found = (await this.readEntries()).filter(({ codeName, flag }) => codeName && flag >= 0);
    const entries = found.map((entry) => ({
      ...entry,
      rem: entry.rem || propsOf(entry).rem || '',
    }));
    const items = entries.filter(isInUse);
    // Only entries in use are handed over, so a stopped one can't come back as a recent choice.
    return [entries, await loadCommonPropertyChoices({ ...this.owner, items })] as const;
  }

  private async readEntries(): Promise<PropsEntry[]> {
    if (this.key === CLASS) {
      const classes = await GoodsSvc.availableGoodsClassItems();
      // The spread comes after flag, so a flag in the class row would win over the 1; id and name
      // are set last.
      return classes.map(({ id, name, ...item }) => ({
        codeName: name,
        codeValue: id,
        flag: 1,
        ...item,
        id,
        name,
        title: name,
      }));
    }
    const dictKey = DictSvc.getDictTypeByKey(this.key);
    return dictKey ? DictSvc.getItems(dictKey, { all: true }) : [];
  }
}
