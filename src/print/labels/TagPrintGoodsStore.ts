import { action, computed, makeObservable, observableRef, runInAction } from 'mobx';
import { chosenFilters, goodsConditions } from '../../bill/goodsPicker/goodsConditions';
import { FilterBarModel } from '../../components/filter/FilterBarModel';
import { FilterType } from '../../components/filter/FilterType';
import type { SlideFilterItem } from '../../components/filter/SlideFilterItem';
import { SlideFilterStore } from '../../components/filter/SlideFilterStore';
import type { ListParams } from '../../components/list/ListBaseStore';
import { SearchedListStore } from '../../components/list/SearchedListStore';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import { DbSvc } from '../../db/DbSvc';
import type { GoodsClassItem } from '../../db/GoodsClassItem';
import type { GoodsItem } from '../../db/GoodsItem';
import type { GoodsFilter } from '../../db/GoodsQuery';
import { GoodsSvc } from '../../db/GoodsSvc';
import { GoodsApi } from '../../goods/GoodsApi';
import { goodsClassSections } from '../../goods/goodsClassSections';
import type { NarrowedGoods } from '../../goods/picker/NarrowedGoods';
import { PrintManager } from '../PrintManager';
import { ChosenLabels } from './ChosenLabels';
import { loadTagSettings } from './tagSettings';

const ALL = '-1';
const STYLES_OF_A_PAGE = 20;

const names = (ids: unknown, id?: number) => !ids || String(ids).split(',').includes(String(id));

/** All colours and sizes of the shop, among which those are chosen that get labels. */
export class TagPrintGoodsStore extends SearchedListStore<GoodsItem> {
  override cellKey = 'key';
  // A page has as many rows as its styles have colours and sizes: only an empty one is the last.
  override pageSize = 1;

  classItem: { key: number | string | null; name: string } = { key: null, name: t('allClass') };
  classItems: GoodsClassItem[] = [];
  slideFilterParams: ListParams = {};

  readonly chosen = new ChosenLabels();
  readonly panel = new SlideFilterStore();

  /** What the list of goods that led here was asked by. It holds until something else is looked for. */
  private opener?: ListParams;
  private openerGoods?: number[];

  /** It begins with what a list of goods is narrowed to, also by filters that this one doesn't have. */
  constructor(list?: NarrowedGoods) {
    super();
    makeObservable(this, {
      classItem: observableRef,
      classItems: observableRef,
      slideFilterParams: observableRef,
      isAllSelected: computed,
      filterDataSource: computed,
      filterChanged: action,
      slideFilterChanged: action,
    });
    if (!list) return;
    const { searchToken, classItem, panel } = list;
    this.searchToken = searchToken;
    // It knows one class at a time.
    if (Number(classItem?.key) > 0) Object.assign(this, { classItem });
    this.slideFilterChanged(this.panel.adopt(panel, this.slideFilterDataSource));
    if (list.isNarrowed) this.opener = list.formData();
  }

  get isAllSelected() {
    return this.chosen.hasAll(this.dataSource);
  }

  toggleSelectAll() {
    this.chosen.toggleAll(this.dataSource);
  }

  // --- Which goods are listed

  get filterDataSource(): FilterBarModel[] {
    const { classItem, classItems } = this;
    const byClass = Object.assign(new FilterBarModel(), {
      key: 'class',
      type: 'mutil',
      defaultKey: ALL,
      currentSelectedKey: classItem.key ?? ALL,
      displayName: classItem.name,
      multiStepDataSource: goodsClassSections(classItems),
    });
    return [byClass];
  }

  get slideFilterDataSource(): SlideFilterItem[] {
    const dropDown = { filterType: FilterType.DropDownType, options: [], showNoItem: true };
    return [
      { key: 'date', title: t('marketDate'), filterType: FilterType.DateType, showExt: true },
      { key: 'brandId', title: t('brand'), ...dropDown },
      { key: 'provider', title: t('provider'), ...dropDown },
      { key: 'season', title: t('season'), ...dropDown },
    ].filter(({ key }) => PermissionSvc.filterHandler(key));
  }

  override setSearchToken(text: string) {
    super.setSearchToken(text);
    this.opener = undefined;
  }

  filterChanged({ key, currentSelectedKey, displayName }: FilterBarModel) {
    if (key !== 'class') return;
    this.opener = undefined;
    const isAll = !currentSelectedKey || String(currentSelectedKey) === ALL;
    this.classItem = isAll
      ? { key: null, name: t('allClass') }
      : { key: currentSelectedKey, name: String(displayName) };
  }

  slideFilterChanged({ date: marketDate, provider: suppId, ...values }: ListParams) {
    this.opener = undefined;
    this.slideFilterParams = chosenFilters({ ...values, marketDate, suppId });
  }

  /** What the list can be narrowed by, and with how many labels goods begin. */
  async loadChoices() {
    await DbSvc.getInstance().ready();
    const [classItems] = await Promise.all([
      GoodsSvc.availableGoodsClassItems(),
      loadTagSettings(),
    ]);
    runInAction(() => {
      this.classItems = classItems;
    });
  }

  override formData(): ListParams {
    const { searchToken, classItem, slideFilterParams, opener } = this;
    const asked = opener ?? { searchToken, classId: classItem.key, ...slideFilterParams };
    return { ...super.formData(), ...asked };
  }

  private async conditions(): Promise<GoodsFilter> {
    if (!this.opener) {
      return {
        filterStr: this.searchToken.trim(),
        classID: this.classItem.key ?? 0,
        brackets: goodsConditions({ filters: this.slideFilterParams, priceColumn: 'stdprice1' }),
      };
    }
    if (!this.openerGoods) {
      const jsonParam = { ...this.opener, pageSize: 0, searchSum: 0 };
      const { rows = [] } = (await GoodsApi.loadGoods({ jsonParam })).data;
      this.openerGoods = rows.map(({ tenantSpuId }) => tenantSpuId);
    }
    return { spuIds: this.openerGoods };
  }

  override async executeRequest({ pageNo, pageSize }: ListParams) {
    const limit = pageSize * STYLES_OF_A_PAGE;
    const [conditions] = await Promise.all([this.conditions(), DbSvc.getInstance().ready()]);
    const listed = await GoodsSvc.fetchGoodsItemsWithParams({
      ...conditions,
      limit,
      offset: (pageNo - 1) * limit,
      getBarcode: true,
    });
    // Whoever has looked for a size needs no labels for the others.
    const { colorIds, sizeIds } = this.opener ?? {};
    const rows = listed.filter((row) => names(colorIds, row.colorID) && names(sizeIds, row.sizeID));
    const stock = this.chosen.stock.load(rows);
    // Whoever ticks a row then gets its number.
    if (PrintManager.shared().tagPrintByStockNum) await stock;
    return { data: { rows } };
  }
}
