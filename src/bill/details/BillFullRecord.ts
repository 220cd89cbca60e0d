import type { PictureVariants } from '../../components/picture/getUrlFromAllByHeight';
import type { GivenCoupon } from '../../marketing/coupons/held/GivenCoupon';
import type { DraftNotes } from '../editor/LoadedBill';
import type { UsedVoucher } from '../paying/vouchers/VerifyCouponsStore';
import type { SaleFormSpecial } from '../saleForm';

type Captions = Record<string, string>;

/** The head of a saved bill. */
export interface BillFullMain {
  id: number;
  ver?: number;
  createdBy?: number;
  /** Whether it counts as sold, or has; not every server says it. */
  isSold?: boolean;
  billNo: string;
  /** The type of price at which a sale began. */
  priceType?: number;
  /** That of the whole bill: 0.8 for 80%. */
  discount?: number;
  shopId: number;
  /** 0 without a customer. */
  compId: number;
  compName?: string;
  /** Who sold it, and everybody credited with it, joined by ",". */
  ownerId?: number;
  ownerIds?: string;
  vxCaption?: Captions;
  totalNum: number;
  salesNum?: number;
  /** Below 0. */
  backNum?: number;
  purNum?: number;
  purMoney?: number;
  backMoney?: number;
  totalMoney: number;
  payMoney?: number;
  favorMoney?: number;
  otherCost?: number;
  score?: number;
  usedScore?: number;
  proDate: string;
  createdDate?: string;
  updatedDate?: string;
  rem?: string;
  /** 1 in force. */
  flag: number;
  srcType: number;
  subType?: number;
  /** Its record in the books. */
  finIoId?: number;
  /** The order that it delivers goods of. */
  relBillId?: number;
  /** What that order's deposit paid of it. */
  prepaid?: number;
  /** 0 when nothing came back, 2 when everything did. */
  returnFlag?: number;
  logisFlag?: number;
  logisNo?: string;
  verifyBillNo?: string;
  /** The bill that settled its debt. */
  verifiedBy?: number;
  /** What others have paid of it, or let off. */
  settledLater?: number;
  scoreTimesFlag?: number;
  hasTimesCardDeduction?: number;
  timesCardDeductionMoney?: number;
  timesCardDeductionNum?: number;
  origPriceSum?: { sales?: number; back?: number; total?: number };
  benefits?: { total?: number; items?: { title: string; money: number }[] };
  /** Its last online payment. */
  onlinePayMoney?: number;
  onlinePayFlag?: number;
  onlinePayType?: number;
  /** What can still be given back online. */
  onlinePayMoneyRemain?: number;
  /** What the customer still owes of it. */
  unpaidMoney?: number;
  /** The part that was owed on other bills before, such as for goods that were exchanged. */
  movedDebt?: number;
  /** Of what it gives back, the part that nobody had paid. */
  neverPaid?: number;
  /** The part that came off what was owed beside it. */
  offDebtMoney?: number;
  /** What its customer's own money paid. */
  storedPaid?: number;
  giftPaid?: number;
  /** What earlier bills left that are settled with it: below 0 their debts. */
  verified?: number;
  isFromCopy?: boolean;
}

export interface BillFullLine {
  id: number;
  tenantSpuId: number;
  colorId: number;
  sizeId: number;
  /** 2 for a gift line. */
  typeId?: number;
  /** Below 0 for returned pieces. */
  num: number;
  returnNum?: number;
  price: number;
  realPrice: number;
  discount?: number;
  money: number;
  /** What can still be given back for it. */
  moneyForReturn?: number;
  /** The points that paid for it. */
  deductionScore?: number;
  dresCode?: string;
  dresName?: string;
  rem?: string;
  unit?: string | number;
  /** -1 for goods that were deleted since. */
  shopSpuFlag?: number;
  servFlag?: number;
  timeLimitDiscountActId?: number;
  actId?: number;
  actType?: number;
  secondKillActId?: number;
  dresBranchSpu?: { special?: number; flag?: number };
  repFlag?: number;
  docId?: string;
  vxDocCaptions?: { docId?: PictureVariants };
  vxCaption?: Captions;
}

export interface BillFullPayWay {
  id?: number;
  typeId: number;
  accountId?: number;
  /** Below 0 on a return. */
  money: number;
  /** 2 online. */
  tallyType: number;
  /** 1 paid. */
  payFlag: number;
  vxCaption?: Captions;
}

/** So many pieces of a colour and size. */
export interface SoldPieces {
  tenantSpuId: number;
  colorId: number;
  sizeId: number;
  num: number;
}

/** A saved bill whole, as details, editors and refunds read it. */
export interface BillFullRecord {
  main: BillFullMain;
  details?: BillFullLine[];
  payways?: BillFullPayWay[];
  isPend?: number;
  pendId?: number;
  fin?: {
    verifyBillIds?: string;
    verifyMoney?: number;
    payBillNo?: string;
    storeValueCost?: number;
    giftPayMoney?: number;
    payMoney?: number;
    balance?: number;
  };
  specials?: SaleFormSpecial[];
  acts?: { actId: number }[];
  coups?: { coupId: number; mineId: number }[];
  useGiftPay?: number;
  logis?: unknown;
  billGivenCoupons?: GivenCoupon[];
  billedCash?: { flag?: number; giftsMoney?: number };
  billGroupon?: {
    platform?: string;
    label?: string;
    deductionMoney?: number;
    /** 0 while its vouchers are used up. */
    revokeFlag?: number;
    /** The vouchers themselves; not every server has kept them. */
    coupons?: UsedVoucher[];
  };
  /** The user may say who sold it; not every server lets him. */
  canChangeStaff?: boolean;
  /** Its customer, salesperson and remark change also where its goods can't; not every server can do that. */
  canChangeParticulars?: boolean;
  /** What its customer can still get of it here; not every server knows that. */
  goodsToHandOut?: SoldPieces[];
  /** What of it can still go out in a parcel. */
  goodsHere?: SoldPieces[];
  canRefund?: boolean;
  canRefundViaOriginalPath?: boolean;
  /** What each way can still bring back, gift money apart; not every server says it. */
  waysBack?: BillFullPayWay[];
  hasRefundableCoupons?: boolean;
  scoreDigest?: string[];
  /** Of a suspended bill: the parameters that it began with, and what its editor needs to go on. */
  paramSnapshot?: Record<string, string>;
  draftNotes?: DraftNotes;
}
