import { makeAutoObservable, observableRef } from 'mobx';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { SaveKey } from '../../core/saving/SaveKey';
import { searchFor } from '../../core/texts/searchable';
import { copied } from '../../db/copied';
import { DbSyncSvc } from '../../db/DbSyncSvc';
import { DictSvc } from '../../db/DictSvc';
import type { DictItem } from '../../db/tables/DictItem';
import { moved } from '../classes/classOrder';
import type { SortMove } from '../classes/MoveButtons';
import { GoodsCategoryApi } from '../props/GoodsCategoryApi';
import { groupTypeOf, type SpecKind, specKinds } from './specKinds';

/** A colour or size as lists show it and callers get it. */
export interface SpecEntry {
  /** The id of its row. */
  key: number;
  /** By which goods name it. */
  codeValue: number;
  codeName: string;
  name: string;
  enabled: boolean;
  showOrder: number;
  typeId: number;
  /** The code value of its group. */
  parentCode: number;
  bizCode?: string;
  namepy?: string;
}

export interface SpecGroup {
  key: number;
  codeValue: number;
  group: string;
  enabled: boolean;
  showOrder: number;
  typeId: number;
  /** The entries, of sizes too. */
  color: SpecEntry[];
}

/** An entry that a caller has chosen before. */
export type ChosenSpec = Pick<SpecEntry, 'codeValue' | 'codeName' | 'name'> & Partial<SpecEntry>;

const codeOf = ({ codeValue }: Pick<SpecEntry, 'codeValue'>) => String(codeValue);

const toEntry = (row: DictItem): SpecEntry => ({
  key: row.id,
  codeValue: row.codeValue,
  codeName: row.codeName,
  name: row.codeName,
  enabled: row.flag === 1,
  showOrder: row.showOrder,
  typeId: row.typeId,
  parentCode: row.parentCode,
  bizCode: row.bizCode,
  namepy: row.namepy,
});

/** The colours or the sizes of the shop in their groups, and those that are chosen. */
export class ColorSizeStore {
  isLoaded = false;
  /** The groups are kept in order here; otherwise some entries are chosen. */
  isEdit = false;
  isShowDisable = false;
  /** The groups are being put in order: nothing that arrives meanwhile undoes the moves. */
  isSorting = false;
  selects: ChosenSpec[] = [];
  searchText = '';
  /** All groups with all their entries. */
  private groups: SpecGroup[] = [];
  private readonly reads = new NewestRequest();

  constructor(readonly kind: SpecKind) {
    makeAutoObservable<ColorSizeStore, 'groups' | 'reads'>(
      this,
      { kind: false, groups: observableRef, selects: observableRef, reads: false },
      { autoBind: true },
    );
  }

  get listOriginal(): SpecGroup[] {
    return this.groups.filter(({ enabled }) => enabled || this.isShowDisable);
  }

  setIsEdit(isEdit: boolean) {
    this.isEdit = isEdit;
  }

  setSearchText(text: string) {
    this.searchText = text;
  }

  toggleShowDisable() {
    this.isShowDisable = !this.isShowDisable;
  }

  async load() {
    const read = async () => {
      const { groupKey } = specKinds[this.kind];
      const groups = await copied('sc_dict', () => DictSvc.getItems(groupKey, { all: true }));
      return { groups, entries: await DictSvc.getItems(this.kind, { all: true }) };
    };
    await this.reads.apply(read(), ({ groups, entries }) => {
      if (this.isSorting) return;
      this.isLoaded = true;
      const all = entries.map(toEntry);
      this.groups = groups.map(({ id, codeValue, codeName, flag, showOrder, typeId }) => ({
        key: id,
        codeValue,
        group: codeName,
        enabled: flag === 1,
        showOrder,
        typeId,
        color: all.filter(({ parentCode }) => parentCode === codeValue),
      }));
    });
  }

  /** Rejects never: without a network the device's colours and sizes serve. */
  async sync() {
    await DbSyncSvc.execTask('sc_dict', true);
    await this.load().catch(() => undefined);
  }

  // --- The choice

  setSelects(selects: ChosenSpec[] = []) {
    this.selects = selects;
  }

  private get selectedCodes() {
    return new Set(this.selects.map(codeOf));
  }

  isSelected(entry: Pick<SpecEntry, 'codeValue'>) {
    return this.selectedCodes.has(codeOf(entry));
  }

  toggleSelect(entry: ChosenSpec) {
    this.selects = this.isSelected(entry)
      ? this.selects.filter((other) => codeOf(other) !== codeOf(entry))
      : [...this.selects, entry];
  }

  addItem(entry: ChosenSpec) {
    if (!this.isSelected(entry)) this.toggleSelect(entry);
  }

  /** Whoever adds one while choosing wants it. */
  async chooseNamed({ codeName, parentCode }: Pick<DictItem, 'codeName' | 'parentCode'>) {
    await this.sync();
    const group = this.groups.find(({ codeValue }) => codeValue === parentCode);
    const made = group?.color.find((entry) => entry.codeName === codeName);
    if (!made) return;
    this.addItem(made);
    this.setSearchText('');
  }

  /** Chooses all entries of a group that are in use, or none of them when all are chosen. */
  toggleGroup({ color }: SpecGroup) {
    const offered = color.filter(({ enabled }) => enabled);
    const missing = offered.filter((entry) => !this.isSelected(entry));
    if (missing.length) this.selects = [...this.selects, ...missing];
    else for (const entry of offered) this.toggleSelect(entry);
  }

  isGroupSelected({ color }: SpecGroup) {
    const offered = color.filter(({ enabled }) => enabled);
    return offered.length > 0 && offered.every(this.isSelected);
  }

  /** The choice in the order of the lists; what these lack comes last. */
  get orderedSelects(): ChosenSpec[] {
    const places = new Map(
      this.groups.flatMap(({ color }) => color).map((entry, place) => [codeOf(entry), place]),
    );
    const placeOf = (entry: ChosenSpec) => places.get(codeOf(entry)) ?? Number.MAX_SAFE_INTEGER;
    return [...this.selects].sort((a, b) => placeOf(a) - placeOf(b));
  }

  /** How many of the listed groups the chosen entries come from. */
  get selectedGroupCount() {
    return this.listOriginal.filter(({ color }) => color.some(this.isSelected)).length;
  }

  /** What a search offers: nothing of stopped groups. */
  get searchResults(): SpecEntry[] {
    if (!this.searchText.trim()) return [];
    const isFound = searchFor(this.searchText);
    return this.groups
      .filter(({ enabled }) => enabled)
      .flatMap(({ color }) => color)
      .filter(({ enabled, codeName, namepy }) => enabled && isFound(codeName, namepy));
  }

  // --- Keeping them. Each of these rejects with the error to show.

  /** Adds a group or an entry, or changes one that has an `id`. */
  async save(form: Partial<DictItem> & { ver?: number }, saveKey = new SaveKey()) {
    const saving = saveKey.save((hashKey, id = form.id) =>
      GoodsCategoryApi.savePropsDict({ jsonParam: { ...form, ...(id && { id }) }, hashKey }),
    );
    await this.syncAfter(saving);
  }

  /** Also after a failure: when only the answer was lost, the list shows that the change was made. */
  private async syncAfter(change: Promise<unknown>) {
    try {
      await change;
    } finally {
      this.sync();
    }
  }

  async saveGroup(codeName: string, showOrder: number) {
    await this.save({ typeId: groupTypeOf(this.kind), codeName, showOrder });
  }

  async changeUseState(id: number, isInUse: boolean) {
    const { enableProperty, disableProperty } = GoodsCategoryApi;
    await this.syncAfter((isInUse ? enableProperty : disableProperty)({ id }));
  }

  setIsSorting(isSorting: boolean) {
    this.isSorting = isSorting;
  }

  moveGroup({ key }: SpecGroup, move: SortMove) {
    const shown = this.listOriginal;
    const hidden = this.groups.filter((group) => !shown.includes(group));
    const index = shown.findIndex((group) => group.key === key);
    this.groups = [...moved(shown, index, move), ...hidden];
  }

  async saveShowOrder() {
    await this.saveOrder(this.listOriginal);
    this.setIsSorting(false);
  }

  /** Leaves a place free before the item at `gap`. */
  async saveOrder(items: readonly { key: number }[], gap = items.length) {
    const jsonParam = items.map(({ key: id }, index) => ({
      id,
      showOrder: index < gap ? index + 1 : index + 2,
    }));
    await GoodsCategoryApi.savePropsOrder({ jsonParam });
    this.sync();
  }
}
