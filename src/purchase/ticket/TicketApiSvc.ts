import type { DistributionBill } from '../../chain/stockIn/DistributionBill';
import type { PictureRecord } from '../../components/picture/getUrlFromAllByHeight';
import { operation, type Rows } from '../../net/operation';

/** Storage states of a photographed ticket. */
export const TicketFlag = { open: 1, stored: 2 } as const;

interface Captions {
  vxCaption?: Record<string, string | undefined>;
  vxDocCaptions?: Record<string, PictureRecord[]>;
}

/** A photographed ticket. */
export interface AlbumTicket extends Captions {
  id: number;
  ver: number;
  /** Its pictures in their order, joined by ",". */
  docId: string;
  suppId?: number;
  rem?: string;
  flag: number;
  totalNum?: number;
  totalMoney?: number;
}

/** A photographed ticket in the list of these alone. */
export interface PhotographedTicket extends AlbumTicket {
  createdDate: string;
  matchedTokens?: string[];
}

/** A supplier's receipt in a list, or a photographed ticket among them. */
export interface TicketRow extends Omit<AlbumTicket, 'ver' | 'flag'> {
  isPhoto?: 1;
  proDate: string;
  /** 0 while its goods aren't in stock. */
  doneFlag: number;
  /** 1 while its goods are ordered, and still to come. */
  orderedFlag?: number;
  /** Its supplier has changed it since its goods came in or were ordered. */
  correctedFlag?: number;
  /** Who has marked it as received, though no bill of the shop's has its goods. */
  markedBy?: string;
  billNo?: string;
  suppName?: string;
  suppShopName?: string;
  type?: string;
  billId?: number;
  sn?: string;
  epid?: number;
  /** 1 when it was sent as a parcel. */
  parcelFlag?: number;
  /** What the search found in it. */
  matchedTokens?: string[];
}

export interface ReceiptLine extends Captions {
  id: number;
  tenantSpuId: number;
  dresCode: string;
  dresName: string;
  colorId: number;
  sizeId: number;
  num: number;
  /** What a piece costs the shop, for who may see it. */
  realPrice?: number;
}

/** A supplier's bill whole. Who may not see what goods cost gets no money. */
export interface Receipt {
  main: {
    billId: number;
    epid: number;
    billNo: string;
    compName: string;
    opName: string;
    proDate: string;
    doneFlag: number;
    orderedFlag?: number;
    correctedFlag?: number;
    markedBy?: string;
    /** What a linked wholesaler or the head office has changed of it since its goods came in. */
    toTakeInAnew?: DistributionBill & { isWr: number };
    totalNum?: number;
    salesNum: number;
    backNum: number;
    salesMoney?: number;
    backMoney?: number;
    /** What the goods come to, with what was let off them or put on top. */
    goodsMoney?: number;
    /** What is to be paid, with earlier bills that are settled along with this one. */
    totalMoney?: number;
    payMoney?: number;
  };
  details: ReceiptLine[];
  payways: { name: string; money: number }[];
  settled: { billNo: string; proDate: string; totalNum: number; totalMoney?: number }[];
  balance?: { before: number; own: number; now: number };
}

export interface TraceInfo {
  logisCompName?: string;
  waybillNo?: string;
  traces?: { acceptStation: string; acceptTime: string }[];
}

export interface TicketTotals {
  totalNum?: number;
  totalMoney?: number;
}

/** Suppliers' papers: those that the shop photographs, and those that their own systems send. */
export const TicketApiSvc = {
  fetchElectronReceiptList: operation<Rows<TicketRow>>('vx-rofa-ticketBrief-list'),
  fetchElectronFlagNum: operation<{ val: number }>('vx-rofa-ticketBrief-count'),
  fetchReceiptList: operation<Rows<PhotographedTicket>>('vx-rofa-ticketAlbum-list'),
  fetchReceiptDetail: operation<AlbumTicket>('vx-rofa-ticketAlbum-getById'),
  fetchSaveReceipt: operation<{ val: number }>('vx-rofa-ticketAlbum-save'),
  deleteReceipt: operation<{ val: number }>('vx-rofa-ticketAlbum-delete'),
  fetchElectronDetail: operation<Receipt>('vx-rofa-ticketBrief-getTicketFullV2', {
    needEncryption: true,
  }),
  fetchTraceInfo: operation<TraceInfo>('vx-rofa-serviceAccount-getTraceInfo'),
  parseTicketLite: operation<TicketTotals | null>('vx-rofa-xin-parseTicketLite'),
};
