import type { ScreenProps } from '../../navigation/ScreenProps';
import type { Coupon } from './Coupon';
import { CouponsStore } from './CouponsStore';

/** With `isCopy` the page goes on to the editor as soon as it has loaded. */
export function openCouponsDetail(
  navigation: ScreenProps['navigation'],
  { id, bizType }: Pick<Coupon, 'id' | 'bizType'>,
  isCopy = false,
) {
  const store = new CouponsStore({ couponsId: id, couponsType: bizType });
  navigation.navigate('CouponsDetails', { store, couponId: id, ...(isCopy && { isCopy }) });
}
