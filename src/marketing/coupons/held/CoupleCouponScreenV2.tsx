import { SaleSheetFrame } from '../../../bill/paying/sheet/SaleSheetFrame';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import type { GivenCoupon } from './GivenCoupon';
import { GivenCouponsPage } from './GivenCouponsPage';

/** Over the payment of a sale: the coupons that it brings. */
export const CoupleCouponScreenV2 = ({ route }: ScreenProps<{ coupons: GivenCoupon[] }>) => (
  <SaleSheetFrame>
    <GivenCouponsPage coupons={route.params.coupons} />
  </SaleSheetFrame>
);
