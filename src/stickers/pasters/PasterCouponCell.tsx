import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import type { Coupon } from '../../marketing/coupons/Coupon';
import { CouponState } from '../../marketing/coupons/Coupon';
import { CouponCard } from '../../marketing/coupons/CouponCard';

interface Props {
  coupon: Coupon;
  isTicked?: boolean;
  onPress?: () => void;
  /** A mark, a button or a word at the end. */
  children: ReactNode;
}

/** A coupon that a sticker gives, or can give. */
export const PasterCouponCell = observer(function PasterCouponCell(props: Props) {
  const { coupon, isTicked, onPress, children } = props;
  const card = (
    <CouponCard coupon={coupon} isFaded={coupon.flag !== CouponState.inForce}>
      <View style={styles.end}>{children}</View>
    </CouponCard>
  );
  // Around a button, one that can't be pressed would switch that off for who has the page read out.
  if (!onPress) return card;
  return (
    <Touchable accessibilityRole="checkbox" aria-checked={isTicked} onPress={onPress}>
      {card}
    </Touchable>
  );
});

const styles = StyleSheet.create({
  end: { alignItems: 'flex-end', paddingHorizontal: 14, paddingBottom: 12 },
});
