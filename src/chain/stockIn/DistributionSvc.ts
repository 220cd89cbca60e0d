/*
 * Declares the server calls about distribution bills together with the shapes of their replies.
 * Each call is made by operation from its name on the server, and its type argument tells callers
 * what comes back.
 */
import type { PictureVariants } from '../../components/picture/getUrlFromAllByHeight';
import { operation, type Rows } from '../../net/operation';
import type { ChainDistBillDetailItem, DistributionBill } from './DistributionBill';

/** One colour and size before and after a change. */
export interface Difference {
  color: string;
  size: string;
  beforeNum: number;
  afterNum: number;
  beforePrice?: number;
  afterPrice?: number;
}

export interface DifferenceLine extends Difference {
  chainSpuId: number;
  dresCode?: string;
  dresName?: string;
}

/**
 * Partial, so a reader must reckon with a missing sum.
 */
type Sums = Partial<Record<'beforeNum' | 'afterNum' | 'beforeMoney' | 'afterMoney', number>>;

export interface StockInDifferences {
  main: DistributionBill & Sums;
  details: DifferenceLine[];
}

/**
 * Half a minute, in milliseconds. Only detail is given it; the other calls pass no timeout and
 * keep to what operation does without one.
 */
const DETAIL_TIMEOUT_MS = 30_000;

/** New goods that a bill has brought, with their prices. */
export interface SyncedGoods extends Record<string, unknown> {
  id: number;
  name: string;
  code: string;
  vxDocCaptions?: { docId?: PictureVariants };
}

/** What the head office and linked wholesalers have sent. */
export const DistributionSvc = {
  listFromOffice: operation<Rows<DistributionBill>>('vx-rofa-chain-pur-distBill-list'),
  listFromLink: operation<Rows<DistributionBill>>('vx-rofa-chain-link-getLinkDistBillList'),
  detail: operation<ChainDistBillDetailItem>('vx-rofa-chain-pur-distBill-detail', {
    timeout: DETAIL_TIMEOUT_MS,
  }),
  differences: operation<StockInDifferences>('vx-rofa-chain-pur-distBill-diff'),
  syncedGoods: operation<Rows<SyncedGoods>>('vx-rofa-chain-pur-distBill-newSpuList'),
};
