import type { ShopBill, ShopBillLine } from '../../bill/history/transfers/ShopBill';
import type { SeenRecord } from '../../core/saving/SaveKeys';

/** What a shop asks another one of the same business for; lists leave the goods out. */
export interface Requisition extends ShopBill {
  targetShopId: number;
  /** Who asked. */
  deliver?: number;
  /** How much was sent. */
  deliverNum: number;
  /** 1 open, 2 sent, 3 ended. */
  doneFlag: number;
  billDetails?: ShopBillLine[];
}

/** Goods that a shop asks for, among those of several requisitions. */
export interface AskedLine extends ShopBillLine {
  shopId: number;
  name?: string;
}

/** What several requisitions come to, with what each shop has of it. */
export interface RequisitionSum {
  askBillIds: number[];
  /** As they were when they were added up. */
  seen?: SeenRecord[];
  details?: AskedLine[];
  stocks?: {
    /** The shop. */
    invId: number;
    tenantSpuId: number;
    colorId: number;
    sizeId: number;
    stockNum: number;
  }[];
}
