import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { isChineseLocale, t } from '../../core/texts/i18n';
import { RefreshState } from '../list/RefreshState';
import type { SlideFilterOption } from './SlideFilterItem';

export interface ChooseParams {
  /** Which list to show; for keys without a list of their own, `options`. */
  key: string;
  title?: string;
  options?: SlideFilterOption[];
  /** Puts the entry for goods without the property first. */
  showNoItem?: boolean;
  enableMulti?: boolean;
  hiddenSearchBar?: boolean;
  itemSelectedHandler?: (value: SlideFilterOption) => void;
  itemMultiSelectedHandler?: (values: SlideFilterOption[]) => void;
}

const pageSize = 100;
export const emptyKey = -1;
export const noValueKey = -99;

const noValueTitles: Record<string, string> = {
  brand: '无品牌',
  brandId: '无品牌',
  season: '无季节',
  gradeId: '无等级',
  safetyCatId: '无安全类别',
  inspecterId: '无检验员',
  originId: '无产地',
  execStdId: '无执行标准',
  class: '无类别',
  suppId: '无供应商',
  provider: '无供应商',
  compId: '无供应商',
  liningId: '无材质',
  styleId: '无风格',
};

/** The values from which the user picks on behalf of the filter panel. */
export class SlideFilterChooseStore {
  items: SlideFilterOption[] = [];
  refreshState = RefreshState.Idle;
  searchToken = '';
  selected = new Map<string | number, SlideFilterOption>();
  private newestLoad = 0;

  constructor(private readonly params: ChooseParams) {
    makeAutoObservable<SlideFilterChooseStore, 'params' | 'newestLoad'>(this, {
      items: observableRef,
      params: false,
      newestLoad: false,
    });
  }

  /** An empty row comes first: choosing it clears the filter. */
  get dataSource(): SlideFilterOption[] {
    const titled = this.items.filter((item) => item.title);
    const hasEmpty = titled.some((item) => String(item.key) === String(emptyKey));
    return hasEmpty ? titled : [{ title: '', key: emptyKey }, ...titled];
  }

  search(text: string) {
    this.searchToken = text;
    return this.filterItems(true);
  }

  /** The empty row means no filter, so it never stands beside other values. */
  toggle(item: SlideFilterOption) {
    if (this.selected.delete(item.key)) return;
    const isEmpty = (key: string | number) => String(key) === String(emptyKey);
    for (const key of this.selected.keys()) {
      if (isEmpty(item.key) || isEmpty(key)) this.selected.delete(key);
    }
    this.selected.set(item.key, item);
  }

  async filterItems(isFirst: boolean) {
    this.newestLoad += 1;
    const thisLoad = this.newestLoad;
    this.refreshState = isFirst ? RefreshState.HeaderRefreshing : RefreshState.FooterRefreshing;
    const offset = isFirst ? 0 : this.items.filter(({ key }) => key !== noValueKey).length;
    let values: SlideFilterOption[] = [];
    try {
      values = await this.loadValues(isFirst, offset);
    } finally {
      runInAction(() => {
        if (thisLoad !== this.newestLoad) return;
        this.items = isFirst ? [...this.noValueEntry, ...values] : [...this.items, ...values];
        this.refreshState = values.length ? RefreshState.Idle : RefreshState.NoMoreData;
      });
    }
  }

  private get noValueEntry(): SlideFilterOption[] {
    const { key, showNoItem } = this.params;
    return showNoItem && key !== 'unit'
      ? [{ title: isChineseLocale() ? (noValueTitles[key] ?? '') : t('none'), key: noValueKey }]
      : [];
  }

  private async loadValues(isFirst: boolean, offset: number): Promise<SlideFilterOption[]> {
    const { key, options } = this.params;
    const { searchToken } = this;
    // The few that a panel has loaded would hide all others from the search.
    const { valuesOf } = await import('./filterValues');
    const load = valuesOf(key);
    if (load) return load(searchToken, pageSize, offset);
    if (!isFirst) return [];
    return (options ?? []).filter(
      ({ title, key: value }) => String(value) === String(emptyKey) || title?.includes(searchToken),
    );
  }
}
