import type { PictureRecord } from '../../components/picture/getUrlFromAllByHeight';
import { operation, type Rows } from '../../net/operation';

/** A supplier whose system sends receipts. */
export interface ReceiptSupplier {
  id: number;
  sn: string;
  suppShopName: string;
  suppShopAddr: string;
  /** 0 while the shop doesn't get his receipts. */
  flag: number;
  /** Who he is in the shop's own books; 0 for nobody. */
  suppId: number;
  suppName: string;
  vxDocCaptions?: { logoDocId?: PictureRecord[] };
}

export interface RankedSupplier {
  id: number;
  idx: number;
  suppName: string;
  suppShopName: string;
  totalNum: number;
  /** Missing for who may not see what the shop buys for. */
  totalMoney?: number;
  salesNum: number;
  /** 0.25 for a quarter; empty where nothing was kept. */
  sellThroughRate: number | '';
}

/** A style of the receipts of three months. */
export interface CheckedGoods {
  id: string;
  code: string;
  name: string;
  suppName?: string;
  proDate: string;
  sentNum: number;
  storedNum: number;
  vxDocCaptions?: { docId?: PictureRecord[] };
}

export const ReceiptSuppSvc = {
  list: operation<Rows<ReceiptSupplier>>('vx-rofa-receiptSupp-list'),
  subscribe: operation('vx-rofa-receiptSupp-subscribe'),
  cancel: operation('vx-rofa-receiptSupp-cancel'),
  bindLocal: operation('vx-rofa-receiptSupp-bindLocal'),
  purRank: operation<Rows<RankedSupplier>>('vx-rofa-purRank'),
  checkGoods: operation<Rows<CheckedGoods>>('vx-rofa-receiptGoods-list'),
};
