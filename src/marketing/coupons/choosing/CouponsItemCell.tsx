import { observer } from 'mobx-react-lite';
import { t } from '../../../core/texts/i18n';
import { BasicCouponType } from '../BasicCouponType';
import type { Coupon } from '../Coupon';
import type { CommonSelectCouponsStore } from './CommonSelectCouponsStore';

interface Props {
  store: CommonSelectCouponsStore;
  coupon: Coupon;
}

/** A coupon with how many of it are chosen. */
export const CouponsItemCell = observer(function CouponsItemCell({ store, coupon }: Props) {
  return (
    <BasicCouponType
      coupon={coupon}
      num={store.numOf(coupon)}
      countTitle={t('singlePeoSendNumber')}
      onNumChange={(num) => store.setNum(coupon, num)}
    />
  );
});
