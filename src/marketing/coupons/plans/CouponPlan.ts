import type { Coupon, CouponEffect } from '../Coupon';

/** A coupon with how many of it are given. */
export type PlannedCoupon = Coupon & { num: number; shopNameTrans?: string };

interface PlanHead {
  id?: number;
  ver?: number;
  /** 1 in force. */
  flag?: number;
  /** The shop that made it. */
  shopId?: number;
  /** Those in which it holds; -1 for all. */
  shopIds?: (number | string)[];
}

/** What gives coupons for sales or recharges: from some amounts on, or as a share of the amount. */
export interface CouponPlan extends PlanHead {
  rules?: { treshold: number; coupons?: PlannedCoupon[] }[];
  ratio?: number;
  roundMode?: string;
}

/** What gives them to members: to all the same, or by their level. */
export interface MemberPlan<Coupons> extends PlanHead {
  triggerTime?: number | string;
  eventPeriodUnit?: number;
  execs?: Coupons;
}

/** A coupon that a rule would give. */
export interface CouponGrant {
  caption: string;
  num: number;
  execDto: { execType: CouponEffect; execNum: number };
  groupValueLimit: number;
  beginDate: string;
  endDate: string;
}

/** Which plans there are, and which act. */
export type PlanStates = {
  [plan in
    | ('billedCoupsPlan' | 'billRatioCoupPlan' | 'rechargeCoupsPlan')
    | ('birthdayCoupPlan' | 'memberDayCoupPlan' | 'newUserCoupPlan')]?: {
    flag?: number /** 1 while a coupon of it is given no more. */;
    endedFlag?: number;
  };
};
