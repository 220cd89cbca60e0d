import { action, computed, makeObservable, observableRef, runInAction } from 'mobx';
import { FilterBarModel } from '../../components/filter/FilterBarModel';
import type { SlideFilterItem } from '../../components/filter/SlideFilterItem';
import type { ListParams } from '../../components/list/ListBaseStore';
import { SearchedListStore } from '../../components/list/SearchedListStore';
import { Ticked } from '../../components/list/Ticked';
import { AppStorage } from '../../core/AppStorage';
import { LocalEventKeys, LocalSettings } from '../../core/parameters/LocalSettings';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import { DbSyncCore } from '../../db/DbSyncCore';
import type { GoodsClassItem } from '../../db/GoodsClassItem';
import { GoodsSvc } from '../../db/GoodsSvc';
import { GoodsApi } from '../GoodsApi';
import type { GoodsRow } from '../GoodsRow';
import { goodsClassSections, WITHOUT_CLASS } from '../goodsClassSections';
import { type ChosenGoods, goodsWithIds } from '../goodsWithIds';
import {
  type PanelValues,
  SlideFilterKeys,
  slideFilterParams,
  slideFilters,
  UI_CONFIG_STORAGE_KEY,
} from './slideFilters';

type Id = number | string;

export interface GoodsSelection {
  /** One style only. */
  singleSelection?: boolean;
  selectedSpuIds?: Id[];
  /** What another offer of the same time has. */
  conflictSpuIds?: Id[];
  /** What the edited offer has already. */
  thisConflictSpuIds?: Id[];
  enableClassMulti?: boolean;
  /** Goods on special offer take no further one. */
  filterSpecialGoods?: boolean;
}

export type ShownFilterItem = SlideFilterItem & { uiShow: boolean };

const ALL = '-1';
/** The goods of the unit, among which an offer's are ticked. */
export class CommonGoodsSelectionStore extends SearchedListStore<GoodsRow> {
  override pageSize = 50;
  override cellKey = 'tenantSpuId';

  readonly ticked = new Ticked<GoodsRow>(
    ({ tenantSpuId }) => tenantSpuId,
    ({ tenantSpuId }) => !this.conflictOf(tenantSpuId),
  );
  classItems: GoodsClassItem[] = [];
  classItem?: { key: Id; name: string } = undefined;
  /** Which filters the panel shows; all until the user has chosen. */
  slideShowKeys?: string[] = undefined;
  slideFilterParams: ListParams = {};
  /** Conditions that no filter shows, as of goods that a message was about. */
  given: ListParams = {};
  private filterValues: PanelValues = {};

  readonly singleSelection: boolean;
  readonly enableClassMulti: boolean;
  private readonly filterSpecialGoods: boolean;
  private readonly thisConflictSpuIds: Id[];
  private readonly inOtherOffer: Set<string>;
  private readonly inThisOffer: Set<string>;
  /** Every style that was listed: the device may lack some of them. */
  private readonly seen = new Map<string, GoodsRow>();

  constructor(selection: GoodsSelection) {
    super();
    const { selectedSpuIds = [], conflictSpuIds = [], thisConflictSpuIds = [] } = selection;
    this.singleSelection = Boolean(selection.singleSelection);
    this.enableClassMulti = Boolean(selection.enableClassMulti);
    this.filterSpecialGoods = Boolean(selection.filterSpecialGoods);
    this.thisConflictSpuIds = thisConflictSpuIds;
    this.inOtherOffer = new Set(conflictSpuIds.map(String));
    this.inThisOffer = new Set(thisConflictSpuIds.map(String));
    // No more is known of them until they are listed.
    for (const id of selectedSpuIds) this.ticked.toggle({ tenantSpuId: Number(id) } as GoodsRow);
    makeObservable<CommonGoodsSelectionStore, 'isMultiClass'>(this, {
      classItems: observableRef,
      classItem: observableRef,
      slideShowKeys: observableRef,
      slideFilterParams: observableRef,
      isMultiClass: false,
      filterDataSource: computed,
      slideFilterOrgDataSource: computed,
      slideFilterDataSource: computed,
      toggle: action,
      filterChanged: action,
      slideFilterChanged: action,
    });
  }

  // --- Ticks

  /** Why a style can't be ticked, as the key of a text. */
  conflictOf(id: Id): 'inOtherOffer' | 'inThisOffer' | undefined {
    if (this.isInOtherOffer(id)) return 'inOtherOffer';
    return this.inThisOffer.has(String(id)) ? 'inThisOffer' : undefined;
  }

  private isInOtherOffer(id: Id) {
    return this.inOtherOffer.has(ALL) || this.inOtherOffer.has(String(id));
  }

  /**
   * How many "all that match" are. What another offer has stays with that one: how much that is, nobody
   * knows before the end of the list.
   */
  get matching(): number | undefined {
    if (!this.inOtherOffer.size) return this.total;
    if (!this.isNoMoreData) return undefined;
    return this.dataSource.filter(({ tenantSpuId }) => !this.isInOtherOffer(tenantSpuId)).length;
  }

  /** How many goods are meant, as far as that is known. */
  get chosenNum() {
    return this.ticked.isAllMatching ? this.matching : this.ticked.size;
  }

  toggle(goods: GoodsRow) {
    if (this.conflictOf(goods.tenantSpuId)) return;
    const { ticked } = this;
    const wasTicked = ticked.has(goods);
    // An offer keeps conditions, but no exceptions from them.
    if (ticked.isAllMatching) ticked.setAllMatching(false);
    if (this.singleSelection && !wasTicked) ticked.clear();
    if (ticked.has(goods) === wasTicked) ticked.toggle(goods);
  }

  // --- What was chosen

  /** The ticked goods and, with any of them, those that the edited offer has. */
  async selectedGoods(): Promise<ChosenGoods[]> {
    if (!this.ticked.size) return [];
    const ids = [...this.ticked.keys, ...this.thisConflictSpuIds];
    // Without a network the device and the list know them well enough.
    await DbSyncCore.syncDataWithType('dres_style').catch(() => undefined);
    return goodsWithIds(ids, this.seen);
  }

  /** The ticked goods alone, to be looked at. */
  async tickedGoods(): Promise<GoodsRow[]> {
    return (await goodsWithIds(this.ticked.keys, this.seen)) as unknown as GoodsRow[];
  }

  /**
   * What stands for all goods that match, also for those that will match later. What another offer
   * has stays with that one.
   */
  getSelAllFilterParams(): ListParams {
    const taken = [...this.inOtherOffer];
    return { ...this.shownConditions, ...(taken.length && { idNotIn: taken.join() }) };
  }

  // --- Filters

  private get isMultiClass() {
    const setting = LocalSettings.getLocalSettingByKeyAsync(LocalEventKeys.categoryMultipleChoice);
    return this.enableClassMulti && setting === '1';
  }

  get filterDataSource(): FilterBarModel[] {
    const { classItem, isMultiClass, classItems } = this;
    const byClass = Object.assign(new FilterBarModel(), {
      key: 'class',
      type: 'mutil',
      enableMulti: isMultiClass,
      defaultKey: ALL,
      currentSelectedKey: classItem?.key || ALL,
      displayName: classItem?.name ?? t('allClass'),
      multiStepDataSource: goodsClassSections(classItems, true),
    });
    return [byClass];
  }

  /** The rows are some of the goods only. */
  get isNarrowed() {
    const { shownConditions, classItem, given, slideFilterParams } = this;
    const filters = Object.keys({ ...given, ...slideFilterParams });
    // What is being typed has found nothing yet.
    return Boolean(shownConditions.searchToken || classItem || filters.length);
  }

  filterChanged({ currentSelectedKey, displayName }: FilterBarModel) {
    const isAll = !currentSelectedKey || String(currentSelectedKey) === ALL;
    this.classItem = isAll ? undefined : { key: currentSelectedKey, name: String(displayName) };
  }

  get slideFilterOrgDataSource(): ShownFilterItem[] {
    return slideFilters()
      .filter(({ key }) => !this.filterSpecialGoods || key !== SlideFilterKeys.SPECIAL)
      .filter(({ key }) => PermissionSvc.filterHandler(key))
      .map((item) => ({ ...item, uiShow: this.slideShowKeys?.includes(item.key) ?? true }));
  }

  get slideFilterDataSource(): SlideFilterItem[] {
    return this.slideFilterOrgDataSource.filter(({ uiShow }) => uiShow);
  }

  slideFilterChanged(values: PanelValues) {
    this.filterValues = values;
    this.slideFilterParams = slideFilterParams(values);
  }

  async loadSlideFilterConfig() {
    const keys = await AppStorage.load({ key: UI_CONFIG_STORAGE_KEY }).catch(() => undefined);
    if (!Array.isArray(keys)) return;
    const shown = Object.entries(this.filterValues).filter(([key]) => keys.includes(key));
    const before = JSON.stringify(this.slideFilterParams);
    runInAction(() => {
      this.slideShowKeys = keys;
      // What isn't shown any more narrows nothing.
      const isSame = shown.length === Object.keys(this.filterValues).length;
      if (!isSame) this.slideFilterChanged(Object.fromEntries(shown));
    });
    if (JSON.stringify(this.slideFilterParams) !== before) await this.reload();
  }

  // --- The list

  override formData(): ListParams {
    const { classItem, searchToken } = this;
    const isUnset = String(classItem?.key) === WITHOUT_CLASS;
    const byClass = this.isMultiClass ? 'classIds' : 'classId';
    return {
      ...this.given,
      ...this.slideFilterParams,
      flag: 1,
      servFlag: -1,
      osmFlag: 0,
      ...(this.filterSpecialGoods && { special: 0 }),
      ...(classItem && (isUnset ? { classIds: '0' } : { [byClass]: classItem.key })),
      ...(searchToken && { searchToken }),
    };
  }

  /** Nothing narrows the rows on show. */
  private get showsWholeShop() {
    const { flag, servFlag, osmFlag, special, ...chosen } = this.shownConditions;
    return !Object.keys(chosen).length && (special === undefined || this.filterSpecialGoods);
  }

  override executeRequest(jsonParam: ListParams) {
    return GoodsApi.loadGoods({ jsonParam: { ...jsonParam, searchSum: 0 } });
  }

  override dealResponse(...answer: Parameters<SearchedListStore<GoodsRow>['dealResponse']>) {
    for (const row of answer[0].data?.rows ?? []) this.seen.set(String(row.tenantSpuId), row);
    super.dealResponse(...answer);
  }

  override async reload() {
    if (!this.classItems.length) this.loadClasses();
    const { ticked, shownConditions: meant, total: pageSize } = this;
    if (ticked.isAllMatching && JSON.stringify(meant) !== JSON.stringify(this.formData())) {
      // Whoever begins to narrow the whole shop means some of it, but hardly all that the first letter finds.
      if (this.showsWholeShop) ticked.setAllMatching(false);
      else {
        // Those that matched before stay ticked, one by one.
        const { data } = await this.executeRequest({ ...meant, pageNo: 1, pageSize });
        ticked.setAll(data.rows ?? [], true);
      }
    }
    return super.reload();
  }

  /** They only narrow the list, which doesn't wait for them. */
  private async loadClasses() {
    const classItems = await GoodsSvc.availableGoodsClassItems().catch(() => []);
    runInAction(() => {
      this.classItems = classItems;
    });
  }
}
