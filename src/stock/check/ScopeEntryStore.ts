import { action, makeObservable, observable } from 'mobx';
import { ListBaseStore, type ListParams } from '../../components/list/ListBaseStore';
import { t } from '../../core/texts/i18n';
import { bracketed } from '../../core/texts/punctuation';
import { copied } from '../../db/copied';
import { DictSvc } from '../../db/DictSvc';
import { GoodsClassQuery } from '../../db/GoodsClassQuery';
import { ProviderQuery } from '../../db/ProviderQuery';
import type { TableType } from '../../db/tableTypes';
import type { ScopeKind } from './CheckPlanEditorStore';

export interface ScopeEntry {
  /** By which goods name it: the id of a class or supplier, the code of a brand or season. */
  id: string;
  name: string;
  /** How deep a class lies. */
  depth: number;
  parentId?: string;
}

type Source = (limit: number, offset: number) => Promise<ScopeEntry[]>;

const dictionary =
  (key: 'brand' | 'season'): Source =>
  async () =>
    (await DictSvc.getItems(key, {})).flatMap(({ codeValue, codeName }) =>
      codeName ? [{ id: String(codeValue), name: codeName, depth: 0 }] : [],
    );

/** Each class stands right above those below it. Goods of a stopped one are still sold, and so counted. */
const classes: Source = async () => {
  const all = await GoodsClassQuery.getAllClassItems();
  const ids = new Set(all.map(({ id }) => id));
  const below = (parentId: number, depth: number): ScopeEntry[] =>
    all
      .filter((item) => (ids.has(item.parentId) ? item.parentId : 0) === parentId)
      .flatMap(({ id, name, flag }) => [
        {
          id: String(id),
          name: flag === 1 ? name : name + bracketed(t('noUse')),
          depth,
          parentId: String(parentId),
        },
        ...below(id, depth + 1),
      ]);
  return below(0, 0);
};

/** In which table of the device's copy they stand. */
const TABLES: Record<ScopeKind, TableType> = {
  class: 'dres_style_class',
  brand: 'sc_dict',
  season: 'sc_dict',
  supp: 'sc_org_supp',
};

const SOURCES: Record<ScopeKind, Source> = {
  class: classes,
  brand: dictionary('brand'),
  season: dictionary('season'),
  supp: async (limit, offset) =>
    (await ProviderQuery.getProviderItems('', limit, offset)).map(({ id, name }) => ({
      id: String(id),
      name: name ?? '',
      depth: 0,
    })),
};

/** The entries of one kind, of which some are ticked. */
export class ScopeEntryStore extends ListBaseStore<ScopeEntry> {
  override pageSize = 100;
  readonly chosen = observable.map<string, string>();

  constructor(
    readonly kind: ScopeKind,
    chosen: Map<string, string>,
  ) {
    super();
    this.chosen.replace(chosen);
    makeObservable(this, { toggle: action });
  }

  async executeRequest({ pageNo, pageSize }: ListParams) {
    // Only suppliers come in pages; of the others the first holds all.
    const isPaged = this.kind === 'supp';
    const offset = (pageNo - 1) * pageSize;
    const read = () => SOURCES[this.kind](pageSize, offset);
    const next = async () => (isPaged ? read() : []);
    const rows = await (offset ? next() : copied(TABLES[this.kind], read));
    return { data: { rows, total: isPaged ? 0 : rows.length } };
  }

  /** A ticked class takes along what lies below it: goods say only their own. */
  toggle({ id, name }: ScopeEntry) {
    const isOn = !this.chosen.has(id);
    const branch = new Map([[id, name]]);
    for (const entry of this.rowsByKey.values()) {
      if (entry.parentId && branch.has(entry.parentId)) branch.set(entry.id, entry.name);
    }
    for (const [key, title] of branch) {
      if (isOn) this.chosen.set(key, title);
      else this.chosen.delete(key);
    }
  }
}
