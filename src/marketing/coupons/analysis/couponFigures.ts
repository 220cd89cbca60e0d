/** What a kind of coupon has come to. */
export interface CouponFigures {
  id: number;
  title: string;
  couponNum: number;
  /** The money that it took off bills. */
  favorMoney: number;
  /** Of a hundred that were given. */
  usedRate: number;
  expiredRate: number;
}

/** A customer with the coupons that he got. */
export interface CouponHolder {
  id: number;
  name: string;
  couponNum: number;
  usedQuantity: number;
  validQuantity: number;
}
