import type { BillFullLine } from '../../details/BillFullRecord';

type Goods = 'tenantSpuId' | 'colorId' | 'sizeId' | 'dresCode' | 'dresName' | 'docId' | 'unit';

/** Goods on a bill between shops. */
export interface ShopBillLine
  extends Pick<BillFullLine, Goods | 'rem' | 'shopSpuFlag' | 'vxCaption'> {
  /** How many go, or are asked for. In a chain a demand calls it `num`. */
  commitNum?: number;
  num?: number;
  /** What was sent of what was asked for; in a chain `actualMoveNum`. */
  deliverNum?: number;
  actualMoveNum?: number;
  /** Missing where the user may not see it. */
  price?: number;
  money?: number;
  purPrice?: number;
  purMoney?: number;
  /** Of a requisition: 2 sent, 3 ended. */
  doneFlag?: number;
}

/** What all bills between shops have; lists leave the goods out. */
export interface ShopBill {
  id: number;
  ver: number;
  billNo: string;
  /** The shop whose record it is. */
  shopId: number;
  flag: number;
  bizDate?: string;
  createdDate?: string;
  rem?: string;
  totalNum?: number;
  vxCaption?: Record<string, string>;
  /** What the search found in it. */
  matchedTokens?: string[];
}

/** Goods on their way between two shops of one business. */
export interface Transfer extends ShopBill {
  otherShopId: number;
  /** The sender's number, on the receiver's record. */
  outBillNo?: string;
  deliver?: number;
  /** So many had gone, where the receiver has counted another number. */
  sentNum?: number;
  totalMoney?: number;
  purMoney?: number;
  billDetails?: ShopBillLine[];
}

/** The same between two businesses of a chain. */
export interface ChainTransfer extends ShopBill {
  inOutFlag: number;
  /** The receiver had it, and its goods wait for the sender to cancel it. */
  isSentBack?: boolean;
  moveType?: number;
  outShopId?: number;
  outShopName: string;
  inShopId: number;
  inShopName: string;
  ownerId?: number;
  ownerName?: string;
  chainUnitId?: number;
  details?: ShopBillLine[];
  billDetails?: ShopBillLine[];
}

/** What one of them asks another for. */
export interface Demand extends ShopBill {
  askFlag: number;
  /** The system that it was written in. */
  source?: string;
  proDate?: string;
  shopName: string;
  targetShopId: number;
  targetShopName: string;
  totalAskNum?: number;
  actualTotalMoveNum?: number;
  /** Of the transfer that answered it. */
  moveOutBillNo?: string;
  ownerId?: number;
  ownerName?: string;
  chainUnitId?: number;
  details?: ShopBillLine[];
}
