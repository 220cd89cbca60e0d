import type { ListParams } from '../components/list/ListBaseStore';
import type { PictureVariants } from '../components/picture/getUrlFromAllByHeight';
import { operation, type Rows } from '../net/operation';
import type { AiDescription } from './aiDescription/GoodsPreviewStore';
import type { GoodsDetail, Prices } from './editor/GoodsDetail';
import type { RowValue } from './editor/goodsProperties';
import type { GoodsRow } from './GoodsRow';
import type { GoodsRecord, StatisticalRow, StatisticalSums } from './statistics/statisticalRows';

export interface Stock {
  stockNum: number;
  /** Pieces that customers have ordered; not every server says so. */
  promisedNum?: number;
}

/** By style, colour and size id joined by "_". */
export type StockMap = Record<string, Stock | undefined>;

/** One colour and size of an earlier bill. */
export interface BuyLine {
  id: number;
  colorId: number;
  sizeId: number;
  num: number;
  realPrice: number;
  money: number;
  vxCaption?: { colorId?: string; sizeId?: string; unit?: string };
}

/** An earlier bill of a style. */
export interface BuyBill {
  id: number;
  billNo: string;
  shopId: number;
  proDate: string;
  price?: number;
  totalNum: number;
  mainDiscount?: string | number;
  ownerId?: number;
  rem?: string;
  vxCaption?: { shopId?: string; ownerId?: string; compId?: string };
}

interface BuyCount {
  tenantSpuId: number;
  /** The most that was paid for a piece; absent for who may not see it. */
  price?: number;
}

/** What one shop has of one colour and size, and what became of the rest. */
export interface StockSheetRow {
  invId: number;
  colorId: number;
  sizeId: number;
  stockNum?: number;
  salesNum?: number;
  backNum?: number;
  moveOutNum?: number;
  moveInNum?: number;
  vxCaption?: { invId?: string; colorId?: string; sizeId?: string };
}

/** Somebody corrected the stock of some goods. */
export interface StockAdjustment {
  id: number;
  updatedDate?: string;
  vxCaption?: { createdBy?: string };
  details?: {
    dresCode?: string;
    beforeAdjustNum: number;
    commitNum: number;
    vxCaption?: { colorId?: string; sizeId?: string };
  }[];
}

/** Goods that were shared with other shops at one time. */
export interface SyncRun {
  id: number;
  createdDate: string;
  totalNum: number;
  vxCaption?: { shopIds?: string; createdBy?: string };
}

/** Whether a customer bought a colour and size before. */
export interface RepeatedGoods {
  tenantSpuId: number;
  colorId: number;
  sizeId: number;
  repFlag: number;
}

/** One of many goods that were changed at once. */
export interface BatchedGoods {
  id?: number;
  key?: string;
  tenantSpuId: number;
  code: string;
  name: string;
  docId?: string;
  flag?: number;
  /** -1 for goods that stayed as they were. */
  execFlag?: number;
  execFailedCause?: string;
  oldValue?: string;
  newValue?: string;
  /** The bounds of a stock warning as they were entered, joined by ",". */
  originValue?: string;
  changedDataProps?: { label: string; ov: number | string; nv: number | string }[];
  vxCaption?: { shopId?: string; tenantSpuId?: string };
  vxDocCaptions?: { docId?: PictureVariants };
}

interface FlagChange {
  apiKey: string;
  /** Without ids all that the conditions find. */
  spuRange: { tenantSpuIds: string; spuQryParam?: ListParams };
  hashKey: string;
}

/** What was done to many goods at once, goods by goods. */
interface BatchDetails {
  details?: BatchedGoods[];
  /** Some servers call those of a changed property so. */
  rows?: BatchedGoods[];
  sum?: { total?: number };
  vxCaption?: Record<string, string>;
  updatedDate?: string;
}

const fetchDetails = operation<GoodsDetail>('vx-dres-fetchGoodsDetails');

/** What prices can follow from: one of them, or two together. */
export type PriceQuery = Partial<
  Record<'purPrice' | 'stdprice1' | 'tagPrice' | 'suppId' | 'brandId' | 'classId', RowValue>
>;

/** How many pieces of a barcode were counted. */
export interface ScannedCount {
  barcode: string;
  scanNum: number;
}

/** Where customers see one style; nothing is there for goods that aren't sold any more. */
export interface SharedStyle {
  shareId?: string;
  shareUrl?: string;
}

const inventory = operation<StockMap | undefined>('vx-dres-fetchGoodsInventory');

/** The server's operations on goods. */
export const GoodsApi = {
  /** Everything about a style, with the stock of one shop. */
  async fetchGoodsDetails(id: number | string, shopId?: number | string): Promise<GoodsDetail> {
    const { data } = await fetchDetails({ id, shopId });
    return data;
  },
  saveGoods: operation<{ val: number; dresCode: string; ver: number }>('vx-dres-saveGoods'),

  /** The shop's own copy of a wholesaler's goods. */
  fetchLocalCopy: operation<GoodsDetail>('vx-rofa-chain-spu-getLocalChain'),
  /** The prices that follow from others by the shop's rules. */
  calculatePrices: operation<(Prices & { tagPrice?: number }) | undefined>(
    'vx-dres-spu-autoCalcPrices',
  ),

  saveUIConfig: operation('vx-dres-saveUIConfig'),
  /** A style as a recognised label or ticket describes it. */
  getPreviewSpu: operation<GoodsDetail>('vx-dres-getPreviewSpu'),
  loadSpuGroups: operation<Rows<{ id: number; name: string }>>('vx-dres-loadSpuGroups'),
  findShopsWithoutSpu: operation<Rows<{ id: number; name: string }>>('vx-dres-findShopsWithoutSpu'),
  /** For several goods: `v2` has the shops that lack one of them. */
  findShopsWithoutSpuBatch: operation<Rows<{ v2?: { id: number; name: string }[] }>>(
    'vx-dres-findShopsWithoutSpuBatch',
  ),

  getAiDescribe: operation<Rows<AiDescription>>('vx-dres-getAiDescribe'),
  saveAiIntelligentDesc: operation('vx-dres-saveAiIntelligentDesc'),

  getShareId: operation<SharedStyle | undefined>('vx-dres-getShareId'),

  /** Goods that look like a stored photo, the most similar first. */
  findSpuByImage: operation<Rows<{ tenantSpuId: number }>>('vx-dres-findSpuByImage'),

  loadGoods: operation<Rows<GoodsRow>>('vx-dres-spu-list'),

  /** The stock of the current shop, or of the named one. */
  async fetchGoodsInventory(tenantSpuIds: readonly (number | string)[], shopId?: number) {
    const { data } = await inventory({ jsonParam: { tenantSpuIds, shopId } });
    return data ?? {};
  },

  /** Starts or stops goods, by the method that the caller names. */
  goodsFlagChanged: ({ apiKey, ...form }: FlagChange) => operation(apiKey)(form),
  syncGoodsToMall: operation('vx-dres-sycnGoodsToMall'),
  syncToOtherShopsRecord: operation<Rows<SyncRun>>('vx-dres-syncToOtherShopsRecord'),
  goodsPriceBatchModifyDetails: operation<BatchDetails>('vx-dres-goodsPriceBatchModifyDetails'),
  goodsPropAdjustBatchModifyDetails: operation<BatchDetails>(
    'vx-dres-goodsPropAdjustBatchModifyDetails',
  ),

  fetchGoodRepFlag: operation<Rows<RepeatedGoods>>('vx-dres-fetchGoodRepFlag'),
  fetchSalesGoodBuyCount: operation<Rows<BuyCount>>('vx-dres-fetchSalesGoodBuyCount'),
  fetchPurchaseGoodBuyCount: operation<Rows<BuyCount>>('vx-dres-fetchPurchageGoodBuyCount'),
  fetchGoodBuyRecords: operation<Rows<BuyBill>>('vx-dres-fetchGoodBuyRecords'),
  fetchGoodPurchaseRecords: operation<Rows<BuyBill>>('vx-dres-fetchGoodPurchageRecords'),
  fetchSalesGoodBuyDetails: operation<Rows<BuyLine>>('vx-dres-fetchSalesGoodBuyDetails'),
  fetchPurchaseGoodBuyDetails: operation<Rows<BuyLine>>('vx-dres-fetchPurchageGoodBuyDetails'),
  /** The figures of a style by shop, colour and size; `shopId` 0 asks for all shops. */
  fetchStockSheet: operation<Rows<StockSheetRow>>('vx-dres-stockSheet'),
  fetchChainStock: operation<Rows<StockSheetRow>>('vx-rofa-chain-stockSheet'),
  adjustInv: operation<{ val: number }>('vx-dres-adjustInv'),
  goodsStockModifyRecord: operation<Rows<StockAdjustment>>('vx-dres-goodsStockModifyRecord'),

  // The figures of one style, and the records behind them.
  loadGoodsStatisticalSum: operation<StatisticalSums>('vx-dres-loadGoodsStatisticalSum'),
  loadGoodsStatisticalInv: operation<Rows<StatisticalRow>>('vx-dres-loadGoodsStatisticalInv'),
  loadGoodsStatisticalSale: operation<Rows<StatisticalRow>>('vx-dres-loadGoodsStatisticalSale'),
  loadGoodsStatisticalPur: operation<Rows<StatisticalRow>>('vx-dres-loadGoodsStatisticalPur'),
  loadGoodsStatisticalCust: operation<Rows<StatisticalRow>>('vx-dres-loadGoodsStatisticalCust'),
  loadGoodsStatisticalProfit: operation<Rows<StatisticalRow>>('vx-dres-loadGoodsStatisticalProfit'),
  loadGoodsStatisticalMove: operation<Rows<StatisticalRow>>('vx-dres-loadGoodsStatisticalMove'),
  loadGoodsStatisticalInvFlow: operation<Rows<GoodsRecord>>('vx-dres-loadGoodsStatisticalInvFlow'),
  loadGoodsStatisticalSaleDetail: operation<Rows<GoodsRecord>>(
    'vx-dres-loadGoodsStatisticalSaleDetail',
  ),
  loadGoodsStatisticalSaleBackDetail: operation<Rows<GoodsRecord>>(
    'vx-dres-loadGoodsStatisticalSaleBackDetail',
  ),
  loadGoodsStatisticalPurDetail: operation<Rows<GoodsRecord>>(
    'vx-dres-loadGoodsStatisticalPurDetail',
  ),
  loadGoodsStatisticalPurBackDetail: operation<Rows<GoodsRecord>>(
    'vx-dres-loadGoodsStatisticalPurBackDetail',
  ),
  loadGoodsStatisticalCustDetails: operation<Rows<GoodsRecord>>(
    'vx-dres-loadGoodsStatisticalCustDetails',
  ),
  loadGoodsStatisticalMoveInDetails: operation<Rows<GoodsRecord>>(
    'vx-dres-loadGoodsStatisticalMoveInDetails',
  ),
  loadGoodsStatisticalMoveOutDetails: operation<Rows<GoodsRecord>>(
    'vx-dres-loadGoodsStatisticalMoveOutDetails',
  ),

  /** The pieces of a bill that were counted before they are taken in; and whether as many can be taken in. */
  getVerifyGoods: operation<Rows<ScannedCount> & { takesCounts?: boolean }>(
    'vx-dres-getVerifyGoods',
  ),
  saveVerifyGoods: operation('vx-dres-saveVerifyGoods'),
  exportVerifyGoods: operation<{ val: string }>('vx-dres-exportVerifyGoods'),
  checkWhetherChainSpu: operation<{ val?: boolean }>('vx-dres-checkWhetherChainSpu'),
};
