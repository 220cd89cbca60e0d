import { action, computed, makeObservable, observable, observableRef, runInAction } from 'mobx';
import { FilterBarModel } from '../../components/filter/FilterBarModel';
import { FilterType } from '../../components/filter/FilterType';
import type { SlideFilterItem } from '../../components/filter/SlideFilterItem';
import type { Activity } from '../../core/Activity';
import { loadInBackground } from '../../core/loading/loadAgain';
import { defaultSetting, LocalSettings } from '../../core/parameters/LocalSettings';
import { Generals } from '../../core/rights/Generals';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { type TextKey, t } from '../../core/texts/i18n';
import type { GoodsClassItem } from '../../db/GoodsClassItem';
import type { GoodsItem } from '../../db/GoodsItem';
import type { GoodsOrder } from '../../db/GoodsQuery';
import { GoodsSvc } from '../../db/GoodsSvc';
import type { Spu } from '../../db/tables/Spu';
import { goodsClassSections } from '../../goods/goodsClassSections';
import { BillType } from '../BillType';
import { billKind } from '../billKinds';
import { goodsKeyOf } from '../editor/styleMap';
import { coveredStyles } from '../sale/activity';
import { editorStoreOf } from './editorStoreOf';
import type { PickerFilters } from './goodsConditions';
import { chosenFilters, goodsConditions, type PriceColumn } from './goodsConditions';

const ALL = '-1';
const ALL_GOODS = 1;
const ALL_BUT_SPECIAL_OFFERS = 2;

interface Order {
  key: string;
  text: TextKey;
  by?: keyof Spu | 'price';
  order?: GoodsOrder['order'];
}

const ORDERS: Order[] = [
  { key: ALL, text: 'newestFirst' },
  { key: 'marketDate', text: 'latestOnMarket', by: 'marketDate', order: 'DESC' },
  { key: 'code', text: 'byGoodsCode', by: 'code', order: 'ASC' },
  { key: 'priceUp', text: 'priceUp', by: 'price', order: 'ASC' },
  { key: 'priceDown', text: 'priceDown', by: 'price', order: 'DESC' },
];

interface SkuIds {
  tenantSpuId: number;
  colorId: number;
  sizeId: number;
}

const stdprice = (type: number | string) => `stdprice${Number(type) || 1}` as PriceColumn;

/** The goods that a page offers: columns with their values, and what isn't one. */
export interface ExtraQuery {
  isMoveGoods?: boolean;
  filterSpuItems?: SkuIds[];
  [column: string]: unknown;
}

/** Which goods the picker of a bill lists. */
export class GoodsFilterStore {
  searchText = '';
  classItems: GoodsClassItem[] = [];
  /** Without a key all classes. */
  classItem: { key?: number | string; name: string } = { name: t('allClass') };
  actItem?: FilterBarModel = undefined;
  orderBy = ALL;
  slideFilterParams: PickerFilters = {};
  onlyShowCurrSuppGoods = false;
  /** Leaves out what `filterSpuItems` names. */
  showNotPlan = false;
  /** Leaves out what the shop doesn't have. */
  inStockFilterActive = false;
  readonly filterSpuItems?: SkuIds[];

  constructor(
    billType: BillType,
    readonly extraQueryData: ExtraQuery = {},
    readonly editStore = editorStoreOf(billType),
  ) {
    this.filterSpuItems = extraQueryData.filterSpuItems;
    makeObservable(this, {
      searchText: observable,
      classItems: observableRef,
      classItem: observableRef,
      actItem: observableRef,
      orderBy: observable,
      slideFilterParams: observableRef,
      onlyShowCurrSuppGoods: observable,
      showNotPlan: observable,
      inStockFilterActive: observable,
      goodsSelectionMode: computed,
      filterDataSource: computed,
      filterChanged: action,
      slideFilterChanged: action,
    });
  }

  /** One row for each colour and size, or for each style. */
  get goodsSelectionMode() {
    return stores.commonStore.goodsSelectionMode;
  }

  get isMoveGoods(): boolean {
    return Boolean(this.extraQueryData.isMoveGoods);
  }

  /**
   * The list would tell what is there to those who may not see the stock, and whoever asks another
   * shop for goods wants those that his own has run out of.
   */
  get supportsInStockFilter() {
    const { billType, showInv } = this.editStore;
    return billType === BillType.TRANSFERS && !showInv && !this.isMoveGoods;
  }

  // --- What the user may choose

  /** The filter bar above the list. */
  get filterDataSource(): FilterBarModel[] {
    const { classItem, actItem, orderBy, editStore } = this;
    const allActs = editStore.promotions?.allActs ?? [];
    const byClass = filterItem('class', classItem.key ?? ALL, classItem.name);
    byClass.type = 'mutil';
    // The drop-down may be open before the classes are known.
    Object.defineProperty(byClass, 'multiStepDataSource', {
      get: () => goodsClassSections(this.classItems),
    });

    const acts = [
      { key: ALL, displayName: t('shopActivity') },
      ...allActs.map(({ id, actName }) => ({ id, key: id, displayName: actName })),
    ];
    const orders = ORDERS.filter(({ by }) => by !== 'price' || this.seesPrice).map(
      ({ key, text }) => ({ key, displayName: t(text) }),
    );
    const choices = [
      ...(allActs.length ? [{ key: 'act', selected: actItem?.currentSelectedKey, of: acts }] : []),
      { key: 'orderBy', selected: orderBy, of: orders },
    ];
    return [
      byClass,
      ...choices.map(({ key, selected = ALL, of }) => {
        const chosen = of.find((option) => String(option.key) === String(selected)) ?? of[0];
        return Object.assign(filterItem(key, chosen.key, chosen.displayName), { dataSource: of });
      }),
    ];
  }

  /** The panel at the side. */
  get slideFilterDataSource(): SlideFilterItem[] {
    const { DateType, DropDownType, RangeInput, RadioType } = FilterType;
    const dropDown = { filterType: DropDownType, options: [], showNoItem: true };
    const items: SlideFilterItem[] = [
      {
        key: 'marketDate',
        title: t('marketDate'),
        filterType: DateType,
        showExt: true,
      },
      { key: 'brandId', title: t('brand'), ...dropDown },
      { key: 'suppId', title: t('provider'), ...dropDown },
      { key: 'season', title: t('season'), ...dropDown },
    ];
    if (this.filtersPrices) {
      const title = t('Price range');
      if (this.seesPrice) {
        items.push({ key: 'priceRange', title, filterType: RangeInput });
      }
      items.push({
        key: 'specialPrice',
        title: t('On special offer'),
        filterType: RadioType,
        options: [
          { title: t('On special offer'), key: '1' },
          { title: t('Non-special price'), key: '0' },
        ],
      });
    }
    return items.filter(({ key }) => PermissionSvc.filterHandler(key));
  }

  /** Filters and orders would give away a price that the user may not see. */
  private get seesPrice() {
    return (
      this.priceColumns[0] !== 'purPrice' || PermissionSvc.hasGeneralPermission(Generals.purprice)
    );
  }

  private get filtersPrices() {
    const { billType, isChainTransfer } = this.editStore;
    const isPricedBySku = stores.commonStore.businessParams.price_by_sku === '1';
    if (isPricedBySku && this.goodsSelectionMode === 'SKU') return false;
    return !billKind(billType).withoutPrices && !isChainTransfer;
  }

  // --- What was chosen

  filterChanged(item: FilterBarModel) {
    const { key, currentSelectedKey, displayName } = item;
    if (key === 'class') {
      const isAll = !currentSelectedKey || String(currentSelectedKey) === ALL;
      this.classItem = isAll
        ? { name: t('allClass') }
        : { key: currentSelectedKey, name: String(displayName) };
    }
    if (key === 'act') this.actItem = item;
    if (key === 'orderBy') this.orderBy = String(currentSelectedKey);
  }

  slideFilterChanged(values: PickerFilters) {
    this.slideFilterParams = chosenFilters(values);
  }

  loadClasses() {
    return loadInBackground(async () => {
      const classItems = await GoodsSvc.availableGoodsClassItems();
      runInAction(() => {
        this.classItems = classItems;
      });
    });
  }

  async setOnlyShowCurrSuppGoods(isOn: boolean) {
    runInAction(() => {
      this.onlyShowCurrSuppGoods = isOn;
    });
    await LocalSettings.setLocalSettingByKey(defaultSetting.purchaseOnlyShowCurrSuppGoods, isOn);
  }

  async loadProviderFilterState() {
    // The supplier may be chosen later, beside the goods.
    if (billKind(this.editStore.billType).party !== 'provider') return;
    const isOn = await LocalSettings.getLocalSettingByKey(
      defaultSetting.purchaseOnlyShowCurrSuppGoods,
    );
    runInAction(() => {
      this.onlyShowCurrSuppGoods = Boolean(isOn);
    });
  }

  // --- What it means for the query

  /** The supplier whose goods alone are shown. */
  get onlySupplierId() {
    return this.onlyShowCurrSuppGoods ? this.editStore.customer?.id : undefined;
  }

  /** The price that the list filters and sorts by, and that of special offers where it differs. */
  get priceColumns(): [PriceColumn, PriceColumn?] {
    const { billType, goodsPriceType } = this.editStore;
    const { enableMultiplePrice, systemParam, sellingPriceType } = stores.commonStore;
    if (billType === BillType.PURCHASE) return ['purPrice'];
    if (billType === BillType.TRANSFERS) {
      return [Number(goodsPriceType) ? stdprice(goodsPriceType) : 'purPrice'];
    }
    if (!billKind(billType).isSold || !enableMultiplePrice) return ['stdprice1'];
    const specialType = systemParam.sales_special_stdprice || sellingPriceType;
    return [stdprice(goodsPriceType), stdprice(specialType)];
  }

  styleConditions(priceColumn: PriceColumn, specialPriceColumn?: PriceColumn) {
    return goodsConditions({
      filters: this.slideFilterParams,
      priceColumn,
      specialPriceColumn,
      withoutSpecials: this.chosenAct?.spuRange === ALL_BUT_SPECIAL_OFFERS,
      supplierId: this.onlySupplierId,
    });
  }

  private get goodsOrder(): GoodsOrder | undefined {
    const { by, order } = ORDERS.find(({ key }) => key === this.orderBy) ?? {};
    if (!by || !order) return undefined;
    if (by !== 'price') return { props: by, order };
    const [props, specialProps] = this.priceColumns;
    return { props, specialProps, order };
  }

  protected get goodsFilter() {
    const { chosenAct, editStore } = this;
    const [priceColumn, specialPriceColumn] = this.priceColumns;
    const isListed = chosenAct && ![ALL_GOODS, ALL_BUT_SPECIAL_OFFERS].includes(chosenAct.spuRange);
    return {
      filterStr: this.searchText.trim(),
      classID: this.classItem.key,
      extraQueryData: this.extraQueryData,
      filterServGoods: !billKind(editStore.billType).isSold,
      searchGbCode: true,
      orderBy: this.goodsOrder,
      brackets: this.styleConditions(priceColumn, specialPriceColumn),
      spuIds: isListed ? coveredStyles(chosenAct, []) : editStore.exchangedStyles,
    };
  }

  protected get chosenAct(): Activity | undefined {
    const key = String(this.actItem?.currentSelectedKey ?? ALL);
    return this.editStore.promotions?.allActs.find(({ id }) => String(id) === key);
  }

  /** Without the colours and sizes that are to be left out. */
  withoutLeftOut(items: GoodsItem[]) {
    const { leftOut } = this;
    return leftOut ? items.filter(({ key }) => !leftOut.has(key)) : items;
  }

  isWhollyLeftOut({ tenantSpuId, colorIDs, sizeIDs }: GoodsItem) {
    const { leftOut } = this;
    if (!leftOut) return false;
    return colorIDs
      .split(',')
      .every((colorId) =>
        sizeIDs
          .split(',')
          .every((sizeId) => leftOut.has(goodsKeyOf({ tenantSpuId, colorId, sizeId }))),
      );
  }

  /** The colours and sizes that are left out now, in the list and when one of its styles is filled. */
  get skusLeftOut() {
    return this.showNotPlan ? this.filterSpuItems : undefined;
  }

  private get leftOut() {
    return this.skusLeftOut && new Set(this.skusLeftOut.map(goodsKeyOf));
  }
}

function filterItem(key: string, currentSelectedKey: string | number, displayName: string) {
  const item = new FilterBarModel();
  return Object.assign(item, { key, currentSelectedKey, displayName, defaultKey: ALL });
}
