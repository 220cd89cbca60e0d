/*
 * Binds the try-on operations to typed requests. Those without parameters of their own are exposed
 * as they are, while the goods list, the records and the share id are bound first and then wrapped
 * by methods that build the parameters. The goods list and the share id put these under
 * `jsonParam`; the record query is sent flat.
 */
import type { PictureVariants } from '../../components/picture/getUrlFromAllByHeight';
import { stores } from '../../core/stores';
import type { GoodsRow } from '../../goods/GoodsRow';
import type { Params } from '../../net/NetClient';
import { operation, type Rows } from '../../net/operation';
import { AI_TRY_ON_API_KEYS, type RecordStatus } from './AiTryOnConstants';

export interface TryOnConfig {
  /** What one picture costs, in credits. */
  price: number;
  /** The mini program's account. */
  userName?: string;
  /** 0 where nobody makes the pictures. */
  serviceFlag?: number;
}

export interface RecordStat {
  shareCount?: number;
  fittingCount?: number;
  purchasedCount?: number;
  conversionRate?: number;
}

/** What a customer tried on. */
export interface RecordSpu {
  tenantSpuId?: number;
  spuName?: string;
  salePrice?: number;
  docId?: string;
  firstFittingDate?: string;
  purchaseTime?: string;
  purchasedFlag?: boolean;
  likedFlag?: boolean;
  vxDocCaptions?: { docId?: PictureVariants };
}

export interface RecordCard {
  /**
   * May be missing, so it is not enough as a key; the record screen adds the row's index to it.
   */
  custId?: number | string;
  customerName?: string;
  /** 2 is female. */
  gender?: number;
  avatar?: string;
  lastFittingDate: string;
  fittingSpuNum: number;
  purchasedSpuNum: number;
  spuRows: RecordSpu[];
  vxDocCaptions?: { avatar?: PictureVariants };
}

/**
 * Every part is optional, so readers need a fallback for each; the record store takes an empty
 * one, and keeps its own month where none is told.
 */
export interface RecordList {
  stat?: RecordStat;
  rows?: RecordCard[];
  warnings?: string[];
  yearMonth?: string;
}

interface RecordQuery {
  yearMonth?: string;
  searchToken?: string;
  status?: RecordStatus;
}

const keys = AI_TRY_ON_API_KEYS;
/**
 * The wrapper spreads the caller's parameters last, so they win over its defaults, the shop
 * included.
 */
const goodsList = operation<Rows<GoodsRow>>(keys.GET_GOODS_LIST);
const recordList = operation<RecordList>(keys.RECORD_LIST);
const genShareId = operation<{ shareId: string; shareUrl?: string }>(keys.GEN_SHARE_ID);

export const AiTryOnApi = {
  fetchConfig: operation<TryOnConfig>(keys.GET_CONFIG),
  fetchEntranceConfig: operation<{ showFlag?: number }>(keys.GET_ENTRANCE_CONFIG),
  fetchAccount: operation<{ balance: number }>(keys.GET_ACCOUNT),

  /** Goods that can be tried on: those in use that have a picture. */
  fetchGoodsList: (params: Params) =>
    goodsList({
      jsonParam: {
        hasPic: 1,
        flag: 1,
        wrapper: 1,
        needStockNum: 1,
        shopId: stores.commonStore.shopId,
        ...params,
      },
    }),

  // Empty values are left out, not sent as blanks: a month with an empty `searchToken` sends
  // `yearMonth` alone. The record store passes no status, because it filters by it on the device.
  fetchRecordList: ({ yearMonth, searchToken, status }: RecordQuery) =>
    recordList({
      ...(yearMonth && { yearMonth }),
      ...(searchToken && { searchToken }),
      ...(status && { status }),
    }),

  // The ids travel as one string, so [12, 7] becomes '12,7'. Unless told otherwise, the price is
  // shown and adding to the cart is off; the two limits stay undefined when they are not given.
  genShareId: (
    tenantSpuIds: (number | string)[],
    showPriceFlag = 1,
    showAddToCartFlag = 0,
    maxFittingCount?: number,
    maxFittingCountPerCustomer?: number,
  ) =>
    genShareId({
      jsonParam: {
        tenantSpuIds: tenantSpuIds.join(),
        showPriceFlag,
        showAddToCartFlag,
        maxFittingCount,
        maxFittingCountPerCustomer,
      },
    }),
};
