/** States of a coupon in a customer's hands. */
export const CouponStatus = {
  Overdue: 0,
  Unused: 1,
  Paying: 2,
  Used: 3,
  Cancelled: -1,
  ReceiveFailed: -2,
  PendingConfirmation: -3,
} as const;

/** How it came there. */
export const ReceiveChannel = {
  ManualIssue: 1,
  ShareReceive: 2,
  NewUserIssue: 3,
  BirthdayIssue: 4,
  ConsumptionIssue: 5,
  MemberDayIssue: 6,
  RechargeIssue: 7,
  PaidMemberIssue: 8,
  ReferralRewardIssue: 9,
  ScoreExchangeIssue: 10,
} as const;

/** One piece of a coupon, as a customer received it. */
export interface HeldCoupon {
  id: number;
  title: string;
  flag: number;
  execDto: { execType: number; execNum: number };
  /** What a bill must come to; 0 for anything. */
  fulfilValue: number;
  beginDate?: string;
  endDate?: string;
  receiveDate?: string;
  updatedDate?: string;
  receiveChannel?: number;
  /** The shop that gave it. */
  shopName?: string;
  /** The bill that brought it. */
  billType?: number;
  billId?: number;
  billNo?: string;
  billFlag?: number;
  usedBillNo?: string;
  usedDate?: string;
  usedShopName?: string;
}

/** Coupons as the shop issued them, with the customer who holds each. */
export interface IssuedCoupon extends HeldCoupon {
  custId: number;
  custName: string;
  mobile: string;
}
