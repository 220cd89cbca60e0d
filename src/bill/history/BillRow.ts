import type { BillFullLine, BillFullMain, BillFullPayWay } from '../details/BillFullRecord';
import type { BillGroupon } from './BillHistoryRow';

type Head = 'id' | 'ver' | 'billNo' | 'shopId' | 'compId' | 'proDate' | 'flag' | 'vxCaption';
type Amounts =
  | 'totalNum'
  | 'totalMoney'
  | 'payMoney'
  | 'favorMoney'
  | 'prepaid'
  | 'verified'
  | 'timesCardDeductionMoney';
/** Not every server says these in a list. */
type Origin =
  'createdDate' | 'srcType' | 'salesNum' | 'backNum' | 'returnFlag' | 'createdBy' | 'isSold';
type OnlinePay = 'onlinePayMoney' | 'onlinePayFlag';

/** A saved bill in a list: its head, how it was paid, and what there is of it beside the goods. */
export interface BillRow
  extends Pick<BillFullMain, Head | Amounts | OnlinePay>,
    Partial<Pick<BillFullMain, Origin>> {
  /** Names the wallet. */
  onlinePayType?: string;
  payways?: BillFullPayWay[];
  /** Paid less due. */
  balance?: number;
  /** What the customer paid from stored money. */
  storedPaid?: number;
  giftPaid?: number;
  grouponPaid?: number;
  hasDelivery?: boolean;
  logisNo?: string;
  printFlag?: number;
  /** The membership that the customer has paid for; not every server says it. */
  svip?: { name: string };
  usedCoupon?: boolean;
  hasGrantCoupon?: boolean;
  hasBilledCash?: boolean;
  billGroupon?: BillGroupon;
  /** What vouchers had paid for goods that came back, and the customer has again. */
  vouchersBack?: number;
  /** What was let off of its debt later, less what it has let off of others. */
  letOff?: number;
  /** How much of what it left open has ended since. */
  settledLater?: number;
  /** What of it was taken off older debts; not every server says it. */
  offDebtMoney?: number;
  /** What the search found in it. */
  matchedTokens?: string[];
}

/** An order, with how much of it has come. */
export interface OrderRow extends BillRow {
  doneFlag?: number;
  deliverNum?: number;
  diffNum?: number;
  /** What is still to be paid for goods that haven't gone out; not every server says it. */
  unpaid?: number;
}

type Goods =
  | 'id'
  | 'num'
  | 'money'
  | 'typeId'
  | 'dresCode'
  | 'dresName'
  | 'docId'
  | 'rem'
  | 'vxCaption'
  | 'discount'
  | 'dresBranchSpu'
  | 'timeLimitDiscountActId'
  | 'secondKillActId'
  | 'actId'
  | 'actType';

/** A line in a list of lines, with what is needed of its bill. */
export interface BillLineRow extends Pick<BillFullLine, Goods> {
  ver?: number;
  billNo: string;
  proDate: string;
  price?: number;
  realPrice?: number;
  /** With its part of what was taken off the whole bill; not every server says it. */
  actualMoney?: number;
  /** What the shop has of it now. */
  invNum?: number;
  matchedTokens?: string[];
}
