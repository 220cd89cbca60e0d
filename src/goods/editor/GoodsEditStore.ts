import { makeAutoObservable, observable, observableRef, runInAction } from 'mobx';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { DateUtl } from '../../core/numbers/DateUtl';
import { plus } from '../../core/numbers/DecimalMath';
import { NumberUtl } from '../../core/numbers/NumberUtl';
import { stores } from '../../core/stores';
import { DbSvc } from '../../db/DbSvc';
import { DbSyncSvc } from '../../db/DbSyncSvc';
import { DictSvc } from '../../db/DictSvc';
import { ProviderQuery } from '../../db/ProviderQuery';
import { LocalRequireSettingSvc, SettingKeys } from '../../settings/LocalRequireSettingSvc';
import { GoodsApi } from '../GoodsApi';
import { areSaleDays, MOST_SALE_DAYS } from '../saleDays';
import type { ChosenSpec } from '../specs/ColorSizeStore';
import { captureGoodsEditDraft } from './captureGoodsEditDraft';
import { checkGoods } from './checkGoods';
import { fetchGoodsEditItem } from './fetchGoodsEditItem';
import {
  type GoodsDetail,
  PRICE_FIELDS,
  type Prices,
  priceField,
  type SkuBarcode,
  type SkuId,
  type SkuInvWarning,
  type SkuStock,
} from './GoodsDetail';
import { GoodsEditLayout } from './GoodsEditLayout';
import { GoodsHandBack, type HandBackParams, type UpstreamSku } from './GoodsHandBack';
import { GoodsPriceCalculation } from './GoodsPriceCalculation';
import { GoodsSave } from './GoodsSave';
import { goodsDefaults } from './goodsDefaults';
import { type PropertyValue, propertiesOf, type RowText, type RowValue } from './goodsProperties';
import { GoodsPictures } from './images/GoodsPictures';
import { mallPriceOf } from './mallPriceOf';
import { stoppedAmong } from './reusedToday';
import { skuKey, skuPriceKey } from './skuKey';
import { GoodsStock } from './stock/GoodsStock';
import { withPropertyNames } from './withPropertyNames';

export type GoodsEditType = 'add' | 'edit' | 'check';

export interface GoodsEditParams extends HandBackParams {
  type?: GoodsEditType;
  /** The goods shown or edited; with "add" those to copy from. */
  goodsId?: number | string;
  /** Whose stock is shown. */
  shopId?: number | string;
  /** Who brings new goods. */
  supplierId?: number;
}

/** Goods of a wholesaler, and what he charges. */
export interface UpstreamGoodsQuery {
  chainUniCode?: string;
  chainSkuIds?: string;
  suppId?: number;
  purPrice?: number;
  chainSpuId?: number;
  tenantSpuId?: number;
  coverFlag?: number | boolean;
}

/** A colour and size that the style no longer has, though some of it is left. */
export interface DeletedSku extends SkuId {
  colorIdName: string;
  sizeIdName: string;
  stockNum: number;
}

const codesOf = (text: unknown) =>
  String(text ?? '')
    .split(',')
    .filter((code) => Number(code));

const bySku = <Row extends SkuId>(rows: readonly Row[] = []) =>
  rows.map((row) => [skuKey(row), row] as const);

const has = (specs: readonly ChosenSpec[], code: number) =>
  specs.some(({ codeValue }) => Number(codeValue) === Number(code));

/** Colours or sizes by their codes, in that order, with the names that the device knows. */
async function specsOf(ids: readonly (number | string)[], captions = '', isColor = false) {
  if (!ids.length) return [];
  const read = isColor ? DictSvc.getAllColorItems : DictSvc.getAllSizeItems;
  const entries = await read(ids.join());
  const names = captions.split(',');
  return ids.map((id, index): ChosenSpec => {
    const entry = entries.find(({ codeValue }) => Number(codeValue) === Number(id));
    const name = entry?.codeName ?? names[index] ?? '';
    return { codeValue: Number(id), codeName: name, name };
  });
}

/** The style in the goods editor: what it is called, costs and consists of. */
export class GoodsEditStore {
  type: GoodsEditType;
  /** Nothing for a new style, also when it is a copy. */
  goodsId: number | string;
  readonly shopId?: number | string;
  private readonly supplierId: number;
  /** As it was loaded last. */
  originalData?: GoodsDetail = undefined;
  /** The rows are there, and with them all that a save would send. */
  isReady = false;

  /** Everything that has one value, by the key of its row. */
  readonly properties = observable.map<string, PropertyValue>({}, { deep: false });
  /** What stands in a field that is still being typed in, and outlives the application. No price follows from it yet. */
  inHand?: readonly [key: string, value: RowValue] = undefined;
  colors: ChosenSpec[] = [];
  sizes: ChosenSpec[] = [];
  /** By colour and size: see `skuKey`. Goods without them have one row, of the uniform ones. */
  readonly barCodes = observable.map<string, SkuBarcode>({}, { deep: false });
  readonly storages = observable.map<string, SkuStock>({}, { deep: false });
  /** The prices by colour and size: see `skuPriceKey`. */
  readonly stashPrices = observable.map<string, number>();
  skuInvWarnings: SkuInvWarning[] = [];
  deleteSkus: DeletedSku[] = [];
  spuGroups: { id: number; name: string }[] = [];

  readonly pictures = new GoodsPictures();
  readonly stock = new GoodsStock(this);
  readonly layout = new GoodsEditLayout(this);
  readonly prices = new GoodsPriceCalculation(this);
  readonly handBack: GoodsHandBack;
  readonly saving = new GoodsSave(this);
  private readonly reads = new NewestRequest();
  private baseline = '';
  /** What the last national barcode brought. */
  private fromCatalogue = new Map<string, PropertyValue>();

  constructor(params: GoodsEditParams = {}) {
    const { type = 'add', goodsId = '', shopId, supplierId = 0 } = params;
    this.type = type;
    this.goodsId = goodsId;
    this.shopId = shopId;
    this.supplierId = supplierId;
    this.handBack = new GoodsHandBack(this, params);
    makeAutoObservable<GoodsEditStore, 'reads' | 'fromCatalogue' | 'supplierId'>(
      this,
      {
        fromCatalogue: false,
        shopId: false,
        supplierId: false,
        properties: false,
        barCodes: false,
        storages: false,
        stashPrices: false,
        pictures: false,
        stock: false,
        layout: false,
        prices: false,
        handBack: false,
        saving: false,
        reads: false,
        getPropertyFormValue: false,
        getPropertyShowValue: false,
        stockIn: false,
        openAnew: false,
        checkSpec: false,
        check: false,
        inHand: observableRef,
        originalData: observableRef,
        colors: observableRef,
        sizes: observableRef,
        skuInvWarnings: observableRef,
        deleteSkus: observableRef,
        spuGroups: observableRef,
      },
      { autoBind: true },
    );
  }

  get isClothesIndustry() {
    return stores.commonStore.isClothesIndustry;
  }

  get isChain() {
    return Boolean(this.originalData?.isChain);
  }

  /** The chain keeps the prices in step. */
  get autoSyncPrice() {
    return Boolean(this.originalData?.autoSyncPrice);
  }

  /** The uniform colour and size, which goods without these dimensions have. */
  get allColorCache() {
    return Number(stores.commonStore.noColorItem.codeValue) || 0;
  }

  get allSizeCache() {
    return Number(stores.commonStore.noSizeItem.codeValue) || 0;
  }

  /** Only clothes come in sizes; other goods can have one from the time before, or from elsewhere. */
  get keptSizes() {
    return (this.type === 'edit' && this.originalData?.spuCommonDto.sizeIds) || '';
  }

  /** The only colour and size of goods without these dimensions. */
  get uniformSku(): SkuId {
    if (this.isClothesIndustry) return { colorId: this.allColorCache, sizeId: this.allSizeCache };
    const colorId = Number(this.colors[0]?.codeValue) || this.allColorCache;
    return { colorId, sizeId: Number(codesOf(this.keptSizes)[0]) || 0 };
  }

  get hasColorSize() {
    return this.isClothesIndustry && Boolean(this.getPropertyFormValue('enableColorSize'));
  }

  /** Each colour and size has its own prices. */
  get hasSkuPrices() {
    return (
      Boolean(this.getPropertyFormValue('priceBySku')) &&
      this.hasColorSize &&
      this.colors.length > 0 &&
      this.sizes.length > 0
    );
  }

  get hasChanges() {
    return this.isReady && this.type !== 'check' && captureGoodsEditDraft(this) !== this.baseline;
  }

  /** What is there now counts as saved. */
  markSaved() {
    this.inHand = undefined;
    this.baseline = captureGoodsEditDraft(this);
  }

  // --- Values ----------------------------------------------------------------------------------

  getPropertyFormValue(key: string) {
    return this.properties.get(key)?.codeValue;
  }

  /** Nothing and "" take the property away. */
  setProperty(key: string, codeValue: RowValue, name = codeValue) {
    if (this.inHand?.[0] === key) this.inHand = undefined;
    if (codeValue === undefined || codeValue === '') this.properties.delete(key);
    else this.properties.set(key, { name, codeValue });
  }

  noteTyped(key: string, value: RowValue) {
    this.inHand = [key, value];
  }

  /** The user has entered something, which the next new style may begin with. */
  changeProperty(key: string, codeValue: RowValue, name = codeValue) {
    this.setProperty(key, codeValue, name);
    this.prices.noteTyped(key);
    if (this.type === 'add') goodsDefaults.remember(key, codeValue);
  }

  /** New goods are sold for what their tag says, until somebody enters another price: none is given away. */
  changeTagPrice(price?: number) {
    const former = this.getPropertyFormValue('tagPrice');
    this.changeProperty('tagPrice', price);
    const first = this.getPropertyFormValue('stdprice1');
    if (this.type !== 'add' || (first !== undefined && first !== former)) return;
    this.setProperty('stdprice1', price);
    this.prices.commonCalPrice('stdprice1', price);
  }

  /** They were meant for other colours and sizes. */
  clearSkuInvWarnings() {
    this.skuInvWarnings = [];
  }

  /** What the row of a property shows. */
  getPropertyShowValue(key: string): RowText {
    if (key === 'storageGroup') return this.stockNum;
    if (key === 'smallPrice') return mallPriceOf(this);
    const name = this.properties.get(key)?.name;
    // A switch shows itself.
    const value = typeof name === 'boolean' ? undefined : name;
    if (key === 'unit' && this.properties.has(key) && !value) {
      return stores.goodPropsStore.defUnit;
    }
    const range = this.originalData?.priceRange?.[key];
    if (this.type !== 'check' || !this.getPropertyFormValue('priceBySku') || !range) return value;
    const { minPrice = 0, maxPrice = 0 } = range;
    return minPrice === maxPrice ? value : `${minPrice}~${maxPrice}`;
  }

  get stockNum() {
    return this.stockIn(this.stock.rows);
  }

  /** What of these rows counts for the style: its colours and sizes, or the uniform ones. */
  stockIn(rows: readonly SkuStock[]) {
    const single = this.isClothesIndustry
      ? rows.filter((row) => skuKey(row) === skuKey(this.uniformSku))
      : rows.slice(-1);
    const own = this.hasColorSize
      ? rows.filter(({ colorId, sizeId }) => has(this.colors, colorId) && has(this.sizes, sizeId))
      : single;
    return plus(0, ...own.map(({ stockNum }) => (NumberUtl.isNumber(stockNum) ? stockNum : 0)));
  }

  get singleBarcode() {
    return this.barCodes.get(skuKey(this.uniformSku))?.barcode ?? '';
  }

  setSingleBarcode(barcode: string) {
    const sku = this.uniformSku;
    this.barCodes.replace([[skuKey(sku), { ...sku, barcode }]]);
  }

  // --- Loading ---------------------------------------------------------------------------------

  /** Fills the editor from wherever it was opened. */
  async load() {
    await DbSvc.getInstance().ready();
    const { isScanLabel } = this.handBack;
    if (isScanLabel) await this.loadPreviewGoods();
    else if (this.goodsId) await this.loadGoods();
    else {
      await this.setupDefaultParam();
      await this.setupUI();
    }
    runInAction(() => this.begin());
  }

  /** From here on changes are the user's. */
  begin() {
    this.isReady = true;
    this.markSaved();
    this.saving.opened();
    this.prices.addPriceChangeObs();
  }

  /** The same goods as an editor would show them that opens now. */
  async openAnew() {
    const { goodsId, shopId } = this;
    const now = new GoodsEditStore({ type: 'edit', goodsId, shopId });
    await now.load();
    now.dispose();
    return now;
  }

  async loadGoods() {
    if (!this.goodsId) return;
    const detail = await GoodsApi.fetchGoodsDetails(this.goodsId, this.shopId);
    await this.dealResp(detail);
    await this.setupUI();
    if (this.type === 'add') await this.becomeCopy();
  }

  /** What others have changed is shown, unless something typed would be lost. */
  async reload() {
    const isBusy = () => this.hasChanges || this.layout.isChoosingRows || this.saving.isRunning;
    if (!this.isReady || !this.goodsId || isBusy()) return;
    await this.reads.run(async (isNewest) => {
      const detail = await GoodsApi.fetchGoodsDetails(this.goodsId, this.shopId);
      if (!isNewest() || isBusy()) return;
      this.prices.removePriceChangeObs();
      await this.dealResp(detail);
      runInAction(() => this.begin());
    });
  }

  /** The goods as they are after a save that leaves the editor open. */
  async showSaved(detail: GoodsDetail) {
    this.prices.removePriceChangeObs();
    await this.dealResp(detail);
    await this.setupUI();
    runInAction(() => this.begin());
  }

  /** The style of a label that was photographed. */
  async loadPreviewGoods() {
    const { ocrTicketId, scanLabelNewFlag } = this.handBack.params;
    const sessionId = stores.userStore.user?.sessionId;
    const { data } = await GoodsApi.getPreviewSpu({
      id: ocrTicketId,
      sessionId,
      newFlag: scanLabelNewFlag,
    });
    runInAction(() => {
      this.goodsId = data.tenantSpuId ?? '';
    });
    await DbSyncSvc.execTasks(['sc_dict'], true);
    await this.dealResp(data);
    // Of the rest a label says nothing, such as whether the pieces are in stock at once.
    if (this.type === 'add') await this.setupDefaultParam();
    await this.setupUI();
  }

  /**
   * Goods that the shared catalogue knows by their national barcode. What it doesn't say stays as it was
   * entered; what a former barcode brought was of other goods.
   */
  async addWithGbCode(detail: GoodsDetail) {
    const { properties, storages, barCodes, stashPrices, fromCatalogue } = this;
    const { colors, sizes, skuInvWarnings } = this;
    const entered = [...properties].filter(([key, value]) => fromCatalogue.get(key) !== value);
    const [counted, labelled, priced] = [[...storages], [...barCodes], [...stashPrices]];
    const hasChosenSpecs =
      this.hasColorSize &&
      colors.length + sizes.length > 0 &&
      !fromCatalogue.get('enableColorSize')?.codeValue;
    await this.dealResp(detail, this.pictures.takeOver);
    runInAction(() => {
      this.fromCatalogue = new Map(properties);
      if (!detail.spuStockNum) storages.replace(counted);
      for (const [key, value] of entered) if (!properties.has(key)) properties.set(key, value);
      barCodes.replace(bySku(detail.spuBarcodes));
      if (!hasChosenSpecs || this.hasColorSize) return;
      // The catalogue knows no colours and sizes, and its barcode is none of theirs.
      this.setProperty('enableColorSize', true);
      Object.assign(this, { colors, sizes, skuInvWarnings });
      barCodes.replace(labelled);
      stashPrices.replace(priced);
    });
  }

  /** The shop's own copy of a wholesaler's goods. */
  async loadWrGoodsData(
    goods: UpstreamGoodsQuery,
    prices: Prices = {},
    supplierBarcodes: SkuBarcode[] = [],
    skuSizeAndColorItems: UpstreamSku[] = [],
  ) {
    const { handBack } = this;
    runInAction(() => {
      handBack.skuSizeAndColorItems = skuSizeAndColorItems;
    });
    const { data: given } = await GoodsApi.fetchLocalCopy({ jsonParam: { ...goods } });
    const { settings } = LocalRequireSettingSvc.shared();
    const usesTheirs = settings.get(SettingKeys.WR_STORAGE_USE_PROVIDER_BARCODE);
    const own = this.type === 'add' ? [] : given.spuBarcodes;
    const detail: GoodsDetail = {
      ...given,
      spuCommonDto: {
        ...given.spuCommonDto,
        ...Object.fromEntries(PRICE_FIELDS.map((field) => [field, prices[field] ?? 0])),
      },
      spuBarcodes: usesTheirs
        ? GoodsHandBack.withSupplierBarcodes(given.spuBarcodes, supplierBarcodes)
        : own,
    };
    await this.dealResp(detail);
    runInAction(() => {
      handBack.wrGoodsOriginIsPublic = Number(given.spuExtraDto.isPublic ?? 0);
    });
    await this.setupUI();
    runInAction(() => this.begin());
  }

  async setupUI() {
    const [{ data: groups }, items] = await Promise.all([
      GoodsApi.loadSpuGroups(),
      fetchGoodsEditItem(),
    ]);
    runInAction(() => {
      this.spuGroups = groups.rows ?? [];
      this.layout.configUI(items);
    });
    await this.takeOverSpecs();
  }

  /** Colours and sizes that come with the bill for which the editor works. */
  private async takeOverSpecs() {
    const { handBack } = this;
    const { isScan, isWrStockInDetail, scanOriginalData } = handBack;
    const lines = isScan ? scanOriginalData?.data : handBack.skuSizeAndColorItems;
    if (!lines?.length || !(isScan || isWrStockInDetail)) return;
    await DbSyncSvc.execTasks(['sc_dict'], true);
    const own = (specs: ChosenSpec[]) => (this.type === 'add' ? [] : specs);
    const distinct = (specs: ChosenSpec[], ids: number[]) => [
      ...new Set([...own(specs).map(({ codeValue }) => Number(codeValue)), ...ids.map(Number)]),
    ];
    const [colors, sizes] = await Promise.all([
      specsOf(
        distinct(
          this.colors,
          lines.map(({ colorId }) => colorId),
        ),
        '',
        true,
      ),
      specsOf(
        distinct(
          this.sizes,
          lines.map(({ sizeId }) => sizeId),
        ),
      ),
    ]);
    runInAction(() => {
      this.colors = colors;
      this.sizes = sizes;
      if (this.type === 'add')
        this.setProperty('enableColorSize', !handBack.scanGoodsIsAllColorCode());
    });
  }

  /** What a new style begins with. */
  async setupDefaultParam() {
    await this.takeDefaults();
    runInAction(() => this.setProperty('marketDate', DateUtl.currentDate()));
  }

  /** What new styles take from the last one, or from who brings them, stands in the rows that are empty. */
  async takeDefaults() {
    const defaults = await goodsDefaults.load();
    const supplier = this.supplierId && (await ProviderQuery.getProviderWithID(this.supplierId));
    if (supplier) {
      const { id, name, calcPriceConfig } = supplier;
      defaults.orgSuppId = { name, codeValue: id, calcPriceConfig };
    }
    const { colorIds = [], sizeIds = [] } = await goodsDefaults.loadSpecs();
    const [colors, sizes] = await Promise.all([specsOf(colorIds, '', true), specsOf(sizeIds)]);
    const isUntouched = this.isReady && !this.hasChanges;
    runInAction(() => {
      for (const [key, value] of Object.entries(defaults)) {
        if (!this.properties.has(key)) this.properties.set(key, value);
      }
      if (!this.colors.length) this.colors = colors;
      if (!this.sizes.length) this.sizes = sizes;
      if (isUntouched) this.markSaved();
    });
  }

  private async dealResp(given: GoodsDetail, takePictures = this.pictures.load) {
    const detail = await withPropertyNames(given);
    const { colorIds, sizeIds, vxCaption } = detail.spuCommonDto;
    if (!this.allColorCache) await stores.commonStore.getNoSizeColorItem();
    const [colors, sizes] = await Promise.all([
      specsOf(codesOf(colorIds), vxCaption?.colorIds, true),
      specsOf(codesOf(sizeIds), vxCaption?.sizeIds),
    ]);
    runInAction(() => {
      const isUniform =
        codesOf(colorIds).join() === String(this.allColorCache) &&
        codesOf(sizeIds).join() === String(this.allSizeCache);
      this.originalData = detail;
      this.properties.replace(propertiesOf(detail));
      const days = Number(this.getPropertyFormValue('saleCycle')) || 0;
      // Only goods that are there may stay on sale for longer than can be entered by now.
      if (this.type === 'add' && !areSaleDays(days)) {
        this.setProperty('saleCycle', days < 0 ? 0 : MOST_SALE_DAYS);
      }
      this.colors = isUniform ? [] : colors;
      this.sizes = isUniform ? [] : sizes;
      this.setProperty('enableColorSize', !isUniform);
      this.barCodes.replace(bySku(detail.spuBarcodes));
      this.storages.replace(bySku(detail.spuStockNum));
      this.stashPrices.replace(
        (detail.skuPrices ?? []).flatMap((sku) =>
          PRICE_FIELDS.flatMap((field) => {
            const price = sku[field];
            return price === undefined ? [] : [[skuPriceKey(field, sku), price] as const];
          }),
        ),
      );
      this.skuInvWarnings = detail.skuInvWarnings ?? [];
      this.deleteSkus = (detail.spuStockNum ?? []).flatMap(
        ({ colorId, sizeId, stockNum, vxCaption: names }) => {
          const isThere = has(colors, colorId) && (!sizes.length || has(sizes, sizeId));
          if (isThere || !stockNum) return [];
          const { colorId: colorIdName = '', sizeId: sizeIdName = '' } = names ?? {};
          return { colorId, sizeId, stockNum, colorIdName, sizeIdName };
        },
      );
      takePictures(detail.spuExtraDto);
    });
  }

  /**
   * What belongs to one style alone, such as its offer, or was stopped, doesn't go over to its copy, which comes to market
   * today.
   */
  private async becomeCopy() {
    const { directInv } = await goodsDefaults.load();
    const stopped = await stoppedAmong(this.properties);
    runInAction(() => {
      this.goodsId = '';
      this.originalData = undefined;
      const own = ['code', 'gbCode', 'flag', 'saleEndDate', 'special', 'discount'];
      const offerType = Number(stores.commonStore.systemParam.sales_special_stdprice);
      if (this.getPropertyFormValue('special') && offerType > 1) {
        own.push(priceField(offerType));
        this.stashPrices.replace(
          [...this.stashPrices].filter(([key]) => !key.startsWith(`${offerType}_`)),
        );
      }
      for (const key of [...own, ...stopped]) this.properties.delete(key);
      this.barCodes.clear();
      this.storages.clear();
      this.deleteSkus = [];
      this.properties.set('directInv', directInv);
      this.setProperty('marketDate', DateUtl.currentDate());
    });
  }

  // --- Before a save ---------------------------------------------------------------------------

  /** 0 when the colours and sizes are complete, else 1 for no colour and 2 for no size added up. */
  checkSpec(): number {
    if (!this.hasColorSize) return 0;
    return (this.colors.length ? 0 : 1) + (this.sizes.length ? 0 : 2);
  }

  /** Rejects with what is to be corrected, or with "remindAlertError" for goods without stock. */
  check() {
    return checkGoods(this);
  }

  /** Puts removed colours and sizes back, of which something is left. */
  async restoreDeletedSkus() {
    const codesWith = (specs: ChosenSpec[], removed: number[]) =>
      new Set([...specs.map(({ codeValue }) => Number(codeValue)), ...removed.map(Number)]);
    const colorIds = codesWith(
      this.colors,
      this.deleteSkus.map(({ colorId }) => colorId),
    );
    const sizeIds = codesWith(
      this.sizes,
      this.deleteSkus.map(({ sizeId }) => sizeId),
    );
    const [allColors, allSizes] = await Promise.all([
      DictSvc.getAllColorItemsWithCache(),
      DictSvc.getAllSizeItemsWithCache(),
    ]);
    // They come back to their place among the others.
    const inOrder = (entries: typeof allColors, codes: Set<number>): ChosenSpec[] =>
      entries
        .filter(({ codeValue }) => codes.has(Number(codeValue)))
        .map(({ codeValue, codeName }) => ({ codeValue, codeName, name: codeName }));
    runInAction(() => {
      this.colors = inOrder(allColors, colorIds);
      this.sizes = inOrder(allSizes, sizeIds);
      this.setProperty('enableColorSize', true);
    });
    return this.saving.save(true, false);
  }

  /** The page is gone. */
  dispose() {
    this.prices.removePriceChangeObs();
    this.pictures.disposeGoodsImageUploads();
  }
}
