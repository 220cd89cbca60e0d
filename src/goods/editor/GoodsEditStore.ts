import { makeAutoObservable, observable, observableRef, runInAction } from 'mobx';
import { plus } from '../../core/DecimalMath';
import { NumberUtl } from '../../core/NumberUtl';
import { stores } from '../../core/stores';
import { GoodsApi } from '../GoodsApi';
import type { ChosenSpec } from '../specs/ColorSizeStore';
import {
  type GoodsDetail,
  PRICE_FIELDS,
  type SkuBarcode,
  type SkuId,
  type SkuInvWarning,
  type SkuStock,
} from './GoodsDetail';
import { type PropertyValue, propertiesOf } from './goodsProperties';
import { GoodsPictures } from './images/GoodsPictures';
import { skuKey, skuPriceKey } from './skuKey';
import { GoodsStock } from './stock/GoodsStock';

export type GoodsEditType = 'add' | 'edit' | 'check';

export interface GoodsEditParams {
  type?: GoodsEditType;
  /** The goods shown or edited; with "add" those to copy from. */
  goodsId?: number | string;
  /** Whose stock is shown. */
  shopId?: number | string;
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
    .filter(Boolean);

/** The chosen colours or sizes of a loaded style. */
function specsOf(ids: string, names = ''): ChosenSpec[] {
  const texts = names.split(',');
  return codesOf(ids).map((id, index) => ({
    codeValue: Number(id),
    codeName: texts[index] ?? '',
    name: texts[index] ?? '',
  }));
}

const bySku = <Row extends SkuId>(rows: readonly Row[] = []) =>
  rows.map((row) => [skuKey(row), row] as const);

/** The style in the goods editor: what it is called, costs and consists of. */
export class GoodsEditStore {
  type: GoodsEditType;
  goodsId: number | string;
  readonly shopId?: number | string;
  /** As it was loaded last. */
  originalData?: GoodsDetail = undefined;

  /** Everything that has one value, by the key of its row. */
  readonly properties = observable.map<string, PropertyValue>({}, { deep: false });
  colors: ChosenSpec[] = [];
  sizes: ChosenSpec[] = [];
  /** By colour and size: see `skuKey`. Goods without them have one row, of the uniform ones. */
  readonly barCodes = observable.map<string, SkuBarcode>({}, { deep: false });
  readonly storages = observable.map<string, SkuStock>({}, { deep: false });
  /** The prices by colour and size: see `skuPriceKey`. */
  readonly stashPrices = observable.map<string, number>();
  skuInvWarnings: SkuInvWarning[] = [];
  deleteSkus: DeletedSku[] = [];
  readonly pictures = new GoodsPictures();
  readonly stock = new GoodsStock(this);

  constructor({ type = 'add', goodsId = '', shopId }: GoodsEditParams = {}) {
    this.type = type;
    this.goodsId = goodsId;
    this.shopId = shopId;
    makeAutoObservable(
      this,
      {
        shopId: false,
        originalData: observableRef,
        properties: false,
        colors: observableRef,
        sizes: observableRef,
        barCodes: false,
        storages: false,
        stashPrices: false,
        skuInvWarnings: observableRef,
        deleteSkus: observableRef,
        pictures: false,
        stock: false,
        getPropertyFormValue: false,
      },
      { autoBind: true },
    );
  }

  get isClothesIndustry() {
    return stores.commonStore.isClothesIndustry;
  }

  /** The uniform colour and size, which goods without these dimensions have. */
  get allColorCache() {
    return Number(stores.commonStore.noColorItem.codeValue) || 0;
  }

  get allSizeCache() {
    return Number(stores.commonStore.noSizeItem.codeValue) || 0;
  }

  get hasColorSize() {
    return Boolean(this.getPropertyFormValue('enableColorSize'));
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

  getPropertyFormValue(key: string) {
    return this.properties.get(key)?.codeValue;
  }

  /** Nothing and "" take the property away. */
  setProperty(key: string, codeValue: unknown, name = codeValue) {
    if (codeValue === undefined || codeValue === '') this.properties.delete(key);
    else this.properties.set(key, { name, codeValue });
  }

  /** The stock that the row shows: of all colours and sizes that the style has. */
  get stockNum() {
    const own = [...this.storages.values()].filter(
      ({ colorId, sizeId }) =>
        !this.hasColorSize ||
        (this.colors.some(({ codeValue }) => Number(codeValue) === Number(colorId)) &&
          this.sizes.some(({ codeValue }) => Number(codeValue) === Number(sizeId))),
    );
    return plus(0, ...own.map(({ stockNum }) => (NumberUtl.isNumber(stockNum) ? stockNum : 0)));
  }

  async loadGoods() {
    if (!this.goodsId) return;
    const detail = await GoodsApi.fetchGoodsDetails(this.goodsId, this.shopId);
    runInAction(() => this.dealResp(detail));
  }

  private dealResp(detail: GoodsDetail) {
    this.originalData = detail;
    const { colorIds, sizeIds, vxCaption } = detail.spuCommonDto;
    this.properties.replace(propertiesOf(detail));
    this.colors = specsOf(colorIds, vxCaption?.colorIds);
    this.sizes = specsOf(sizeIds, vxCaption?.sizeIds);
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
    this.pictures.load(detail.spuExtraDto);
  }
}
