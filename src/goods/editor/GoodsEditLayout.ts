import { makeAutoObservable, observable, observableRef, runInAction } from 'mobx';
import type { GoodUIConfig } from '../../core/CommonSvc';
import { loadInBackground } from '../../core/loading/loadAgain';
import { AppMarketConfig } from '../../core/market/AppMarketConfig';
import { BusinessParamKeys } from '../../core/parameters/BusinessParamKeys';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { GoodsApi } from '../GoodsApi';
import type { GoodsEditStore } from './GoodsEditStore';
import type { GoodsItemConfigModel } from './GoodsItemConfigModel';
import {
  GoodsEditItemPermissionObj,
  GoodsEditItemPricePermissionObj,
  generalOfRow,
  sightOfPrice,
} from './goodsRights';
import { baseOfMallPrice } from './mallPriceOf';

const isSalePrice = (key: string) => /^stdprice\d$/.test(key);

/** Rows that no shop can hide or show: they depend on the goods, or on its mall. */
const NOT_CHOSEN = ['detailImage', 'saleEndDate', 'smallPrice'];

/** In these rows one looks at numbers on a page of their own, which knows that nothing may change. */
const OPENS_TO_READ = ['bacodeGroup', 'storageGroup', 'prices'];

const offersSkuPrices = () =>
  stores.commonStore.businessParams[BusinessParamKeys.price_by_sku] === '1';

/** Which rows the goods editor shows, and which of them may be changed. */
export class GoodsEditLayout {
  /** The boss chooses the rows of his shop. */
  isChoosingRows = false;
  /** Every row in its order. */
  readonly goodsUIItems = observable.map<string, GoodsItemConfigModel>();
  uiConfigOriginalData: GoodUIConfig = {};
  /** What was shown before the boss began. */
  private shownBefore = '';

  constructor(private readonly store: GoodsEditStore) {
    makeAutoObservable<GoodsEditLayout, 'store' | 'shownBefore'>(
      this,
      {
        store: false,
        goodsUIItems: false,
        shownBefore: false,
        uiConfigOriginalData: observableRef,
      },
      { autoBind: true },
    );
  }

  get originalUIDataSource() {
    return [...this.goodsUIItems.values()];
  }

  /** The rows to draw. */
  get goodsUIDataSource(): GoodsItemConfigModel[] {
    const items = this.originalUIDataSource;
    if (this.isChoosingRows) {
      const absent = offersSkuPrices() ? NOT_CHOSEN : [...NOT_CHOSEN, 'priceBySku', 'prices'];
      return items.filter(({ key }) => !absent.includes(key));
    }
    const shown = items.filter(this.filterUIModel).map(this.mapUIModel);
    // A gap parts two groups; where one of them is empty it parts nothing.
    return shown.filter(
      ({ uiType }, index) =>
        uiType !== 'emptyLine' || (shown[index + 1] && shown[index + 1].uiType !== 'emptyLine'),
    );
  }

  /** Applies what the shop has chosen, and what the user may change of goods that are there. */
  configUI(items: Map<string, GoodsItemConfigModel>) {
    const { type } = this.store;
    this.uiConfigOriginalData = stores.commonStore.goodUIConfig;
    const shown = this.uiConfigOriginalData.selfView?.tds;
    if (shown) {
      const keys = new Set(shown.split(','));
      for (const item of items.values()) {
        const isFixed =
          NOT_CHOSEN.includes(item.key) || (type === 'check' && item.key === 'storageGroup');
        if (item.enableHidden && !isFixed) item.enableShow = keys.has(item.key);
      }
    }
    if (type === 'edit') this.setGoodsEditItemPermission(items);
    this.goodsUIItems.replace(items);
  }

  /** Hides what the user may not change. */
  setGoodsEditItemPermission(items: Map<string, GoodsItemConfigModel>) {
    const { hasPermission } = PermissionSvc;
    const salePrices = stores.priceTypeStore.availablePriceList.map(
      ({ codeValue }) => GoodsEditItemPricePermissionObj[`stdprice${codeValue}`],
    );
    const changesPrices =
      hasPermission(Features.goods.goodsEditPurPrice) || salePrices.some(hasPermission);
    for (const item of items.values()) {
      const { key } = item;
      const right = GoodsEditItemPermissionObj[key];
      if (key === 'prices' || key === 'priceBySku') item.enableShow &&= changesPrices;
      // Sale prices stay in sight.
      else if (isSalePrice(key)) item.editEnable = hasPermission(right);
      else if (right && !hasPermission(right)) item.enableShow = false;
    }
  }

  /** What may be entered, also in rows that the shop has hidden: a copy and its defaults have all of it. */
  get openKeys(): ReadonlySet<string> {
    const { type } = this.store;
    const open = this.originalUIDataSource
      .filter((item) => (type === 'add' ? this.isOffered(item) : this.filterUIModel(item)))
      .map(this.mapUIModel)
      .filter(({ editEnable }) => editEnable);
    return new Set(open.map(({ key }) => key));
  }

  filterUIModel(item: GoodsItemConfigModel): boolean {
    return this.isOffered(item) && (item.enableShow || item.uiType === 'emptyLine');
  }

  /** The user may see the row, and goods of this kind have it. */
  private isOffered({ key }: GoodsItemConfigModel): boolean {
    const { store } = this;
    const { type, hasSkuPrices, hasColorSize, handBack, originalData } = store;
    const isCheck = type === 'check';
    const isPrice = key === 'purPrice' || isSalePrice(key);
    const general = generalOfRow[key];
    // Who may not see a price isn't told what follows from it.
    const sight = sightOfPrice[key === 'smallPrice' ? (baseOfMallPrice() ?? '') : key];
    if (general && !PermissionSvc.hasGeneralPermission(general)) return false;
    if (sight && !PermissionSvc.hasPermission(sight)) return false;
    if (isPrice && !isCheck && hasSkuPrices) return false;
    const isFigure = key === 'purPrice' || key === 'brandId';
    if (isCheck && isFigure && !stores.homeFigures.showsNumbers) return false;
    const isHidden: Record<string, () => boolean> = {
      prices: () => !hasSkuPrices,
      smallPrice: () => hasSkuPrices || !AppMarketConfig.hasMall || !baseOfMallPrice(),
      // Goods that have such prices keep them when the shop no longer offers them.
      priceBySku: () => !offersSkuPrices() && !store.getPropertyFormValue('priceBySku'),
      colorId: () => !hasColorSize,
      sizeId: () => !hasColorSize,
      enableColorSize: () => isCheck,
      docId: () => isCheck,
      video: () => isCheck,
      saleCycle: () => isCheck,
      saleEndDate: () => !isCheck || !(Number(store.getPropertyFormValue('saleCycle')) > 0),
      detailImage: () => !isCheck || !store.pictures.imageOrVideo.length,
      directInv: () => type !== 'add' || handBack.comesWithBill,
      flag: () => type !== 'edit',
      isPublic: () => !stores.shopManageStore.hasMultipleShop,
      storageGroup: () => handBack.comesWithBill,
      invAllocation: () => !handBack.isServing,
      spuGroups: () => store.spuGroups.length < 2,
      // Whoever has no right to change suppliers says it once.
      orgSuppId: () =>
        type === 'edit' &&
        Boolean(Number(originalData?.spuExtraDto.orgSuppId)) &&
        !PermissionSvc.hasPermission(Features.provider.update),
      arrivalTime: () => !store.isChain,
    };
    return !isHidden[key]?.();
  }

  /** The row as it is drawn: the kept one stays as it is. */
  mapUIModel(item: GoodsItemConfigModel): GoodsItemConfigModel {
    const { type, isChain, autoSyncPrice, originalData, handBack } = this.store;
    const { key } = item;
    const isCheck = type === 'check';
    const isChainGoods = type === 'edit' && isChain;
    const isPrice = isSalePrice(key) || key === 'purPrice' || key === 'tagPrice';
    const wasPublic = Number(originalData?.spuExtraDto.isPublic) === 1;
    const isReadOnly =
      (isCheck && !OPENS_TO_READ.includes(key)) ||
      (type === 'edit' && key === 'isPublic' && wasPublic && !handBack.sharesPrivateGoods) ||
      (isChainGoods && (key === 'enableColorSize' || (isPrice && autoSyncPrice)));
    // Who corrects it gets to what was corrected before.
    const isCorrected =
      key === 'storageGroup' &&
      type === 'edit' &&
      PermissionSvc.hasPermission(Features.goods.modifyInv);
    if (isCorrected) return { ...item, title: t('stockToCorrect') };
    return isReadOnly ? { ...item, editEnable: false } : item;
  }

  onEditUI() {
    this.shownBefore = this.shownKeys.join();
    this.isChoosingRows = true;
  }

  /** Leaves the choice of rows as it was. */
  cancelEditUI() {
    const before = new Set(this.shownBefore.split(','));
    for (const item of this.goodsUIItems.values()) {
      if (item.enableHidden) item.enableShow = before.has(item.key);
    }
    this.isChoosingRows = false;
  }

  show(key: string, isShown: boolean) {
    const keys = key === 'docId' && !isShown ? [key, 'video'] : [key];
    for (const item of keys.map((name) => this.goodsUIItems.get(name))) {
      if (item) item.enableShow = isShown;
    }
  }

  async saveUIConfig() {
    const { id } = this.uiConfigOriginalData.selfView ?? {};
    const jsonParam = {
      menuId: '404-30',
      viewType: '1',
      defineType: '3',
      appType: '8',
      userId: stores.commonStore.shopId,
      ...(id && { id }),
      tds: this.shownKeys.join(),
    };
    await GoodsApi.saveUIConfig({ jsonParam });
    loadInBackground(() => stores.commonStore.loadGoodUIConfig());
    runInAction(() => {
      this.isChoosingRows = false;
    });
  }

  private get shownKeys() {
    return this.originalUIDataSource
      .filter(({ enableShow, enableHidden }) => enableShow || !enableHidden)
      .map(({ key }) => key);
  }
}
