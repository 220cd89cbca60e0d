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
  return (
    <Touchable
      accessibilityRole={onPress && 'checkbox'}
      aria-checked={onPress && isTicked}
      disabled={!onPress}
      onPress={onPress}
    >
      <CouponCard coupon={coupon} isFaded={coupon.flag !== CouponState.inForce}>
        <View style={styles.end}>{children}</View>
      </CouponCard>
    </Touchable>
  );
});

const styles = StyleSheet.create({
  end: { alignItems: 'flex-end', paddingHorizontal: 14, paddingBottom: 12 },
});
