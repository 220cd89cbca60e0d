import type { Coupon } from '../Coupon';
import type { HeldCoupon } from './HeldCoupon';

/** What a bill brings its customer: a coupon that he holds, or a kind of which he will get some. */
export type GivenCoupon = (HeldCoupon | Coupon) & { num?: number };

export const isHeld = (coupon: GivenCoupon): coupon is HeldCoupon => 'fulfilValue' in coupon;

const numOf = ({ num = 1 }: GivenCoupon) => Number(num);

/** All pieces of a kind in one row. */
export function byKind(coupons: readonly GivenCoupon[]): GivenCoupon[] {
  const kinds = new Map<number, GivenCoupon>();
  for (const coupon of coupons) {
    const known = kinds.get(coupon.id);
    kinds.set(coupon.id, known ? { ...known, num: numOf(known) + numOf(coupon) } : coupon);
  }
  return [...kinds.values()];
}

export const totalNum = (coupons: readonly GivenCoupon[]) =>
  coupons.reduce((sum, coupon) => sum + numOf(coupon), 0);
