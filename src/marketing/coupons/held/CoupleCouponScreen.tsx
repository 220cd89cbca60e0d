import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { Features } from '../../../core/rights/Features';
import { PermissionSvc } from '../../../core/rights/PermissionSvc';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import type { GivenCoupon } from './GivenCoupon';
import { GivenCouponsPage } from './GivenCouponsPage';
import { CouponStatus, type HeldCoupon } from './HeldCoupon';
import { voidCoupon } from './voidCoupon';

/** The coupons can be taken back one by one. */
const VOIDABLE = 2;

interface Params {
  coupons?: GivenCoupon[];
  /** Instead of `coupons`, where the page before reads its bill again. */
  store?: { billGivenCoupons: GivenCoupon[] };
  type?: number;
  title?: string;
  /** After a change. */
  onUpdate?: () => void;
}

/** The coupons that came with a bill, and what became of them. */
export const CoupleCouponScreen = observer(function CoupleCouponScreen(props: ScreenProps<Params>) {
  const { coupons = [], store, type, title, onUpdate } = props.route.params;
  const [voided, setVoided] = useState<number[]>([]);
  const mayVoid = type === VOIDABLE && PermissionSvc.hasPermission(Features.customer.deleteCoupon);

  async function handleVoid(coupon: HeldCoupon) {
    if (!(await voidCoupon(coupon))) return;
    // Whatever becomes of the bill that the page before reads again.
    setVoided((ids) => [...ids, coupon.id]);
    onUpdate?.();
  }

  return (
    <GivenCouponsPage
      title={title}
      coupons={(store?.billGivenCoupons ?? coupons).map((coupon) =>
        voided.includes(coupon.id) ? { ...coupon, flag: CouponStatus.Cancelled } : coupon,
      )}
      onVoid={mayVoid ? handleVoid : undefined}
    />
  );
});
