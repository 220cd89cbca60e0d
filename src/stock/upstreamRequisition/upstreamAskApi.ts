import { operation, type Rows } from '../../net/operation';

/** A colour and size that the upstream is asked for, by his codes and in his words. */
export interface AskedLine {
  tenantSpuId: number;
  colorId: number;
  sizeId: number;
  code: string;
  name: string;
  docId?: string;
  colorName: string;
  sizeName: string;
  num: number;
  /** What came of it, once he has answered. */
  sentNum?: number;
  rem?: string;
}

export const AskState = { open: 1, answered: 2 } as const;

/** What the shop asked of its head office or wholesaler; lists leave the goods out. */
export interface UpstreamAsk {
  id: number;
  ver: number;
  billNo: string;
  askDate: string;
  type: 'chain' | 'link';
  shopId: number;
  suppId: number;
  flag: number;
  askFlag: number;
  totalNum: number;
  sentNum?: number;
  /** The delivery that it became. */
  distBillNo?: string;
  rem?: string;
  details?: AskedLine[];
  vxCaption?: Record<string, string>;
}

export interface AskReply {
  val: number;
  billNo: string;
  ver: number;
}

export const upstreamAskApi = {
  ofChain: operation<Rows<UpstreamAsk>>('vx-rofa-chain-askBill-list'),
  ofLink: operation<Rows<UpstreamAsk>>('vx-rofa-chain-link-getLinkAskBillList'),
  load: operation<UpstreamAsk>('vx-rofa-chain-askBill-detail'),
  save: operation<AskReply>('vx-rofa-chain-askBill-save'),
  cancel: operation('vx-rofa-chain-askBill-cancel'),
};
