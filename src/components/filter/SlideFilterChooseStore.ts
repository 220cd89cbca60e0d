import { action, makeObservable, observable } from 'mobx';
import { i18n, isChineseLocale, t } from '../../core/texts/i18n';
import { searchFor } from '../../core/texts/searchable';
import { ListBaseStore, type ListParams } from '../list/ListBaseStore';
import type { SlideFilterOption } from './SlideFilterItem';

export interface ChooseParams {
  /** Which list to show; for keys without a list of their own, `options`. */
  key: string;
  title?: string;
  options?: SlideFilterOption[];
  /** Puts the entry for goods without the property first. */
  showNoItem?: boolean;
  enableMulti?: boolean;
  /** What was ticked before, where several can be. */
  selected?: SlideFilterOption[];
  hiddenSearchBar?: boolean;
  itemSelectedHandler?: (value: SlideFilterOption) => void;
  itemMultiSelectedHandler?: (values: SlideFilterOption[]) => void;
}

const emptyKey = -1;
export const noValueKey = -99;

/** In both Chinese scripts. Other languages have the word "none". */
const noValueTitles: Record<string, readonly [simplified: string, traditional: string]> = {
  brand: ['无品牌', '無品牌'],
  brandId: ['无品牌', '無品牌'],
  season: ['无季节', '無季節'],
  gradeId: ['无等级', '無等級'],
  safetyCatId: ['无安全类别', '無安全類別'],
  inspecterId: ['无检验员', '無檢驗員'],
  originId: ['无产地', '無產地'],
  execStdId: ['无执行标准', '無執行標準'],
  class: ['无类别', '無類別'],
  suppId: ['无供应商', '無供應商'],
  provider: ['无供应商', '無供應商'],
  compId: ['无供应商', '無供應商'],
  liningId: ['无材质', '無材質'],
  styleId: ['无风格', '無風格'],
};

function noValueTitle(key: string) {
  if (!isChineseLocale()) return t('none');
  const [simplified, traditional] = noValueTitles[key] ?? ['', ''];
  return i18n.locale.startsWith('zh-Hant') ? traditional : simplified;
}

/** The values from which the user picks on behalf of the filter panel. */
export class SlideFilterChooseStore extends ListBaseStore<SlideFilterOption> {
  override pageSize = 100;
  override cellKey = 'key';
  searchToken = '';
  readonly selected = observable.map<string, SlideFilterOption>();

  constructor(private readonly params: ChooseParams) {
    super();
    for (const item of params.selected ?? []) this.selected.set(String(item.key), item);
    makeObservable(this, { searchToken: observable, search: action, toggle: action });
  }

  /** An empty row comes first: choosing it clears the filter. */
  override get dataSource(): SlideFilterOption[] {
    const titled = [...this.noValueEntry, ...super.dataSource].filter(({ title }) => title);
    const hasEmpty = titled.some((item) => String(item.key) === String(emptyKey));
    return hasEmpty ? titled : [{ title: '', key: emptyKey }, ...titled];
  }

  search(text: string) {
    this.searchToken = text;
    return this.reload();
  }

  /** The empty row means no filter, so it never stands beside other values. */
  toggle(item: SlideFilterOption) {
    const chosen = String(item.key);
    if (this.selected.delete(chosen)) return;
    const isEmpty = (key: string) => key === String(emptyKey);
    for (const key of this.selected.keys()) {
      if (isEmpty(chosen) || isEmpty(key)) this.selected.delete(key);
    }
    this.selected.set(chosen, item);
  }

  override formData(): ListParams {
    return { ...super.formData(), searchToken: this.searchToken };
  }

  async executeRequest({ searchToken, pageNo, pageSize }: ListParams) {
    const { key, options = [] } = this.params;
    const offset = (pageNo - 1) * pageSize;
    // The few that a panel has loaded would hide all others from the search.
    const { valuesOf } = await import('./filterValues');
    const load = valuesOf(key);
    const isFound = searchFor(searchToken);
    const found = options.filter(
      ({ title, key: value }) => String(value) === String(emptyKey) || isFound(title),
    );
    const rows = load
      ? await load(searchToken, pageSize, offset)
      : found.slice(offset, offset + pageSize);
    return { data: { rows } };
  }

  private get noValueEntry(): SlideFilterOption[] {
    const { key, showNoItem } = this.params;
    return showNoItem && key !== 'unit' ? [{ title: noValueTitle(key), key: noValueKey }] : [];
  }
}
