import { makeAutoObservable, observable, runInAction } from 'mobx';
import { FilterType } from './FilterType';
import {
  confirmedValue,
  type SlideFilterChoice,
  type SlideFilterItem,
  type SlideFilterOption,
  withChoice,
} from './SlideFilterItem';

export type LazyOptions = Record<string, () => Promise<SlideFilterOption[]>>;

const choiceOf = ({ result, selectItems }: SlideFilterItem) => ({ result, selectItems });

/** The items of the filter panel while the user works on them. Items are replaced, never changed. */
export class SlideFilterStore {
  /** The items as edited, by key. */
  dataSource = observable.map<string, SlideFilterItem>([], { deep: false });
  /** Items that the next opening takes over, after a page for one of them. */
  cacheDataSource: readonly SlideFilterItem[] = [];
  // biome-ignore lint/suspicious/noExplicitAny: labels as their page gives them
  customerLabelData: any[] = [];
  lazyLoadOptions: LazyOptions = {};
  private original: readonly SlideFilterItem[] = [];
  /** The items as last confirmed: what the panel opens with. */
  private applied: readonly SlideFilterItem[] = [];
  /** Options that came late, by item key. */
  private lateOptions = new Map<string, SlideFilterOption[]>();

  constructor() {
    makeAutoObservable<SlideFilterStore, 'original' | 'applied' | 'lateOptions'>(this, {
      dataSource: false,
      cacheDataSource: false,
      customerLabelData: false,
      lazyLoadOptions: false,
      original: false,
      applied: false,
      lateOptions: false,
    });
  }

  get items(): SlideFilterItem[] {
    return Array.from(this.dataSource.values());
  }

  get showDataSource(): SlideFilterItem[] {
    return this.items.filter((item) => item.isShow !== false);
  }

  /** Makes these items the content of the panel and its defaults. */
  updateOriginalDataSource(items: readonly SlideFilterItem[]) {
    this.original = items;
    this.applied = items;
    this.fill(items);
  }

  /** Takes the screen's items again. What the user chose stays where the default is still the same. */
  follow(items: readonly SlideFilterItem[]) {
    const defaults = new Map(this.original.map((item) => [item.key, item]));
    const chosen = new Map(this.applied.map((item) => [item.key, item]));
    this.applied = items.map((item) => {
      const before = defaults.get(item.key);
      const isSame = before && JSON.stringify(before.result) === JSON.stringify(item.result);
      const kept = isSame ? chosen.get(item.key) : undefined;
      if (!kept) return item;
      return withChoice(item, choiceOf(kept));
    });
    this.original = items;
  }

  /** The open panel goes over to the screen's new items and keeps what was entered meanwhile. */
  refill() {
    const edited = new Map(this.dataSource);
    this.fill(
      this.applied.map((item) => {
        return withChoice(item, choiceOf(edited.get(item.key) ?? item));
      }),
    );
  }

  open() {
    const pending = this.cacheDataSource;
    this.cacheDataSource = [];
    if (pending.length) for (const item of pending) this.dataSource.set(item.key, item);
    else this.fill(this.applied);
    return this.loadOptions();
  }

  setResult(key: string, result: SlideFilterChoice['result']) {
    const item = this.dataSource.get(key);
    if (item) this.dataSource.set(key, withChoice(item, { result }));
  }

  /** Loads the options of drop-downs that came without; a list that can't be loaded is asked for again when tapped. */
  async loadOptions() {
    await Promise.allSettled(this.items.map((item) => this.loadOptionsOf(item)));
  }

  async loadOptionsOf(item: SlideFilterItem): Promise<SlideFilterOption[]> {
    const load = this.lazyLoadOptions[item.key];
    const isMissing = item.filterType === FilterType.DropDownType && !item.options?.length;
    if (!isMissing || !load) return item.options ?? [];
    const options = await load();
    this.lateOptions.set(item.key, options);
    runInAction(() => {
      const current = this.dataSource.get(item.key);
      if (current) this.dataSource.set(item.key, { ...current, options });
    });
    return options;
  }

  /** Takes over what another panel has in force for these items, or for some of them, and confirms it. */
  adopt(other: SlideFilterStore, items: readonly SlideFilterItem[], keys?: readonly string[]) {
    this.follow(items);
    const theirs = new Map(other.applied.map((item) => [item.key, item]));
    const adopted = this.applied.map((item) => {
      const chosen = (!keys || keys.includes(item.key)) && theirs.get(item.key);
      return chosen ? withChoice(item, choiceOf(chosen)) : item;
    });
    this.fill(adopted);
    return this.confirm();
  }

  /** Confirms one choice that was made outside of the panel. */
  choose(items: readonly SlideFilterItem[], key: string, result: SlideFilterChoice['result']) {
    this.follow(items);
    this.fill(this.applied);
    this.setResult(key, result);
    return this.confirm();
  }

  /** What the screen gives an item, as long as nobody chooses. */
  usualOf(key: string) {
    return this.original.find((item) => item.key === key)?.result;
  }

  /** The values by item key. */
  confirm(): Record<string, unknown> {
    this.applied = this.items;
    return Object.fromEntries(this.items.map((item) => [item.key, confirmedValue(item)]));
  }

  /** The defaults hold once they are confirmed: until then the list stays as it is. */
  reset() {
    this.fill(this.original);
  }

  /** Forgets what the user chose: the next opening starts from the screen's items. */
  cleanCache() {
    this.cacheDataSource = [];
    this.applied = this.original;
    this.lateOptions.clear();
  }

  private fill(items: readonly SlideFilterItem[]) {
    const complete = items.map((item) =>
      item.options?.length ? item : { ...item, options: this.lateOptions.get(item.key) },
    );
    this.dataSource.replace(complete.map((item) => [item.key, item]));
  }
}
