/** What a coupon is made for (`bizType`). */
export const CouponKind = {
  ordinary: 0,
  birthday: 1,
  newCustomer: 2,
  /** Given for sales; all of these have one name. */
  sale: 3,
} as const;

export const CouponEffect = { discount: 1, moneyOff: 5 } as const;
export type CouponEffect = (typeof CouponEffect)[keyof typeof CouponEffect];

/** States of a kind of coupon. What customers hold of it stays valid after it was stopped. */
export const CouponState = { inForce: 0, coming: 1, stopped: 2, over: 3 } as const;

/** In which customers still get it. */
export const USABLE: readonly number[] = [CouponState.inForce, CouponState.coming];

export const CouponGoodsRange = { all: 1, exceptSpecial: 2, part: 3 } as const;

/** How coupons reach customers. */
export const CouponSending = { byShop: 1, claimed: 2 } as const;

export const CouponValidity = { fixedDays: 0, fromReceipt: 1, birthday: 3 } as const;

export const PeriodUnit = { month: 1, day: 2, week: 4 } as const;

export interface CouponGoods {
  spuId: number;
  spuName: string;
}

/** A kind of coupon, as the server keeps it. It is never changed, except that it gets more goods. */
export interface Coupon {
  id: number;
  title: string;
  bizType: number;
  actType?: number;
  flag: number;
  execDto: { execType: CouponEffect; execNum: number };
  /** The amount from which on it holds; 0 for any. */
  groupValueLimit: number;
  spuRange: number;
  /** Lists of coupons leave the goods out. */
  spuList?: CouponGoods[];
  effectPeriodType: number;
  effectiveDate?: string;
  expiresDate?: string;
  receiveEffectPeriod?: number;
  receiveEffectPeriodUnit?: number;
  triggerTime?: number;
  sendType: number;
  totalQuantity?: number;
  getLimit?: number;
  /** How many of it each customer gets from what gives it by itself. */
  num?: number;
  /** A paid rank brings it. */
  svipFlag?: number;
  /** 1 for those that a rule gives by itself. */
  planFlag?: number;
  /** Without names it holds in all shops. */
  chainOrgs?: { orgs?: { value: number }[]; orgsName?: string[] };
  createdDate?: string;
  rem?: string;
  /** False for one of another shop, where the server says it. */
  mayChange?: boolean;
}
