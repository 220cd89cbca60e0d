import type { ScreenProps } from '../../../navigation/ScreenProps';
import type { GivenCoupon } from './GivenCoupon';
import { GivenCouponsPage } from './GivenCouponsPage';

/** The coupons that a recharge will bring. */
export const RechargeGiftCouponDetailsScreen = ({
  route,
}: ScreenProps<{ coupons: GivenCoupon[] }>) => <GivenCouponsPage coupons={route.params.coupons} />;
