import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import type { TextKey } from '../../core/texts/i18n';
import { type Coupon, CouponGoodsRange, CouponState } from './Coupon';

interface CouponAction {
  title: TextKey;
  deed: 'stop' | 'copy' | 'addGoods';
}

const COPY: CouponAction = { title: 'copy', deed: 'copy' };

/** What the page of a coupon offers at the top. Who cares for customers comes to stop it. */
export function couponAction(
  { flag, spuRange, mayChange = true }: Pick<Coupon, 'flag' | 'spuRange' | 'mayChange'>,
  isFormCustomerOpeDetail = false,
): CouponAction | undefined {
  const isEnded = flag === CouponState.stopped || flag === CouponState.over;
  const { stop, add } = Features.coupons;
  if (isFormCustomerOpeDetail && !isEnded && mayChange && PermissionSvc.hasPermission(stop)) {
    return { title: 'stopUsing', deed: 'stop' };
  }
  if (!PermissionSvc.hasPermission(add)) return undefined;
  if (isEnded) return COPY;
  if (spuRange === CouponGoodsRange.part && mayChange) {
    return { title: 'addDiscountGoods', deed: 'addGoods' };
  }
  return flag === CouponState.inForce ? COPY : undefined;
}
