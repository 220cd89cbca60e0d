import { makeAutoObservable, observable } from 'mobx';
import { plus } from '../../core/numbers/DecimalMath';
import { stores } from '../../core/stores';
import type { Prices, SkuBarcode, SkuId, SkuStock } from './GoodsDetail';
import type { GoodsEditStore } from './GoodsEditStore';
import type { PropertyChoice, RowValue } from './goodsProperties';
import {
  PendingScanAllocationChange,
  type ScanAllocationChange,
} from './PendingScanAllocationChange';
import { extraPropsKeys, type StorageType, spuProps } from './ScanStorageTypes';
import { skuKey } from './skuKey';
import type { InvAllocation } from './stock/GoodsScanInvAllocationStore';

interface BillSku extends SkuId {
  num: number;
}

/** A colour and size that a wholesaler sends. */
export interface UpstreamSku extends BillSku {
  color: string;
  size: string;
}

/** One style of a supplier's bill that is being put into stock. */
export interface ScanOriginalData {
  /** Its line in the preview of the bill. */
  previewItem?: { colorSizeDetails?: BillSku[] };
  data?: { colorId: number; sizeId: number }[];
  /** What the user has entered for it there. */
  customEditItem?: Record<string, unknown>;
}

/** For whom the editor works when it isn't opened for itself. */
export interface HandBackParams {
  isScan?: boolean;
  scanOriginalData?: ScanOriginalData;
  storageType?: StorageType;
  isScanLabel?: boolean;
  ocrTicketId?: number | string;
  scanLabelNewFlag?: number | string;
  isWrStockInDetail?: boolean;
  skuSizeAndColorItems?: UpstreamSku[];
  /** Leads on to the purchase for which new goods are added. */
  goPurchaseHandler?: (id: number) => void;
}

/** What the editor hands to the flow that opened it. */
export interface EditedGoods extends Prices {
  goodsId: number;
  code?: string;
  name?: string;
  dresName?: string;
  tagPrice?: number;
  flag?: boolean;
  /** Ids, joined by ",". */
  docIds?: string;
  restoreProps?: Record<string, PropertyChoice>;
  allocationInv?: InvAllocation[];
  allocationChange?: ScanAllocationChange;
}

export interface SavedGoods {
  val?: number;
  dresCode?: string;
}

/** Gives goods back to scan-to-storage or to the stock-in of a wholesaler's goods. */
export class GoodsHandBack {
  readonly isScan: boolean;
  readonly isScanLabel: boolean;
  readonly isWrStockInDetail: boolean;
  readonly scanOriginalData?: ScanOriginalData;
  skuSizeAndColorItems: UpstreamSku[];
  /** Whether the wholesaler shares the goods: 0 for not. */
  wrGoodsOriginIsPublic?: number = undefined;
  /** How the pieces of the bill are spread over colours and sizes. */
  readonly invAllocationMap = observable.map<string, InvAllocation>({}, { deep: false });
  readonly pendingScanAllocationChange = new PendingScanAllocationChange();

  constructor(
    private readonly store: GoodsEditStore,
    readonly params: HandBackParams,
  ) {
    this.isScan = Boolean(params.isScan);
    this.isScanLabel = Boolean(params.isScanLabel);
    this.isWrStockInDetail = Boolean(params.isWrStockInDetail);
    this.scanOriginalData = params.scanOriginalData;
    this.skuSizeAndColorItems = params.skuSizeAndColorItems ?? [];
    makeAutoObservable<GoodsHandBack, 'store'>(
      this,
      {
        store: false,
        params: false,
        isScan: false,
        isScanLabel: false,
        isWrStockInDetail: false,
        scanOriginalData: false,
        invAllocationMap: false,
        pendingScanAllocationChange: false,
      },
      { autoBind: true },
    );
  }

  /** The pieces come with a bill of that flow, not from here. */
  get isServing() {
    return this.isScan || this.isWrStockInDetail;
  }

  /** Typed here as well, the pieces would be in stock twice. */
  get comesWithBill() {
    return this.isServing || Boolean(this.params.goPurchaseHandler);
  }

  get sharesPrivateGoods() {
    return this.isWrStockInDetail && this.wrGoodsOriginIsPublic === 0;
  }

  /** The pieces on the bill. */
  private get lines(): readonly BillSku[] {
    return this.isScan
      ? (this.scanOriginalData?.previewItem?.colorSizeDetails ?? [])
      : this.skuSizeAndColorItems;
  }

  /** How many pieces there are to spread. */
  get totalInvNum() {
    return plus(0, ...this.lines.map(({ num }) => Number(num) || 0));
  }

  /** How they are spread: as somebody did it here, or else as the bill says. */
  get allocation(): SkuStock[] {
    if (this.invAllocationMap.size) return [...this.invAllocationMap.values()];
    const rows = new Map<string, SkuStock>();
    for (const { colorId, sizeId, num } of this.lines) {
      const sku = { colorId, sizeId };
      const others = rows.get(skuKey(sku))?.stockNum ?? 0;
      rows.set(skuKey(sku), { ...sku, stockNum: plus(others, Number(num) || 0) });
    }
    return [...rows.values()];
  }

  allocate(list: InvAllocation[]) {
    this.invAllocationMap.replace(list.map((row) => [skuKey(row), { ...row }]));
    if (this.isScan) this.setPendingScanAllocationChange(list);
  }

  setPendingScanAllocationChange(items: InvAllocation[]) {
    this.pendingScanAllocationChange.replace(items);
  }

  /** The bill names one colour and size, and those are the uniform ones. */
  scanGoodsIsAllColorCode(): boolean {
    const { data = [] } = this.scanOriginalData ?? {};
    const { allColorCache, allSizeCache } = this.store;
    const codes = (name: 'colorId' | 'sizeId') => data.map((row) => row[name]).join();
    return (
      this.isScan &&
      codes('colorId') === String(allColorCache) &&
      codes('sizeId') === String(allSizeCache)
    );
  }

  scanGoodsEditResult(saved: SavedGoods = {}): EditedGoods {
    const { store, scanOriginalData, pendingScanAllocationChange } = this;
    const { enableProvinceProxy, enableMultiplePrice } = stores.commonStore;
    const value = <Value extends RowValue = number>(key: string) =>
      store.getPropertyFormValue(key) as Value | undefined;
    const prices = enableMultiplePrice
      ? store.layout.goodsUIDataSource.flatMap(({ key }) => (key.startsWith('stdprice') ? key : []))
      : ['stdprice1'];
    const change = scanOriginalData?.previewItem && pendingScanAllocationChange.current();
    const { imageOrVideo, photos } = store.pictures;
    const pictures = photos.length ? photos : imageOrVideo;
    const restored = [...extraPropsKeys, ...spuProps].flatMap((key) => {
      const property = store.properties.get(key);
      return property
        ? [[key, { value: property.codeValue, showValue: store.getPropertyShowValue(key) }]]
        : [];
    });
    return {
      goodsId: Number(saved.val ?? store.goodsId),
      dresName: value<string>('name'),
      code: saved.dresCode,
      ...(!scanOriginalData?.previewItem && { allocationInv: [...this.invAllocationMap.values()] }),
      ...(change && { allocationChange: change }),
      purPrice: value('purPrice'),
      ...(enableProvinceProxy && { tagPrice: value('tagPrice') }),
      flag: value<boolean>('flag'),
      ...Object.fromEntries(prices.map((key) => [key, value(key) ?? 0])),
      name: value<string>('name'),
      ...(pictures.length && { docIds: pictures.flatMap(({ docId }) => docId || []).join() }),
      restoreProps: Object.fromEntries(restored),
    };
  }

  deliverScanGoodsEditResult(saved: SavedGoods, onAddSuccess: (result: EditedGoods) => void) {
    const result = this.scanGoodsEditResult(saved);
    onAddSuccess(result);
    this.pendingScanAllocationChange.consume(result.allocationChange);
  }

  /** The same for goods of a wholesaler, with their own id and how the pieces are spread. */
  wrGoodsStockinEditResult(saved: SavedGoods): EditedGoods {
    const { restoreProps: _props, ...result } = this.scanGoodsEditResult(saved);
    return {
      ...result,
      allocationInv: [...this.invAllocationMap.values()],
    };
  }

  /** The supplier's barcodes serve for colours and sizes that have none. */
  static withSupplierBarcodes(own: SkuBarcode[] = [], suppliers: SkuBarcode[] = []) {
    const known = new Map(suppliers.map((row) => [skuKey(row), row.barcode]));
    return own.map((row) => ({ ...row, barcode: row.barcode || known.get(skuKey(row)) || '' }));
  }
}
