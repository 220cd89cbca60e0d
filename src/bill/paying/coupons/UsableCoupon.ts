/** A coupon that a customer holds, weighed against the sale that is being made. */
export interface UsableCoupon {
  /** The customer's own, and its kind. */
  mineId: number;
  coupId: number;
  title: string;
  subTitle?: string;
  expiresDate?: string;
  /** 0 for a discount. */
  cardType: number;
  /** 1 when the sale can use it. */
  usableFlag: number;
  /** What it takes off. */
  money: number;
}

/** A coupon on a bill. One that was loaded with it is known by its ids alone. */
export type UsedCoupon = Pick<UsableCoupon, 'mineId' | 'coupId'> & Partial<UsableCoupon>;
