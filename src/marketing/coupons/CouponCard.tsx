import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { FittingText } from '../../platform/FittingText';
import type { Coupon } from './Coupon';
import { couponLimit, couponPeriod, couponWorth } from './couponTerms';
import { shopNames } from './shopNames';

interface Props {
  coupon: Coupon;
  isFaded?: boolean;
  /** On the coupon itself, not on what stands below it. */
  onPress?: () => void;
  children?: ReactNode;
}

/** A coupon as customers know it: what it takes off, from which amount on, when and where. */
export function CouponCard({ coupon, isFaded = false, onPress, children }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.card}>
      <Touchable
        style={[styles.face, isFaded && styles.faded]}
        accessibilityRole={onPress && 'button'}
        disabled={!onPress}
        onPress={onPress}
      >
        <View style={styles.worth}>
          <FittingText style={styles.figure}>{couponWorth(coupon)}</FittingText>
          <Text style={styles.limit} numberOfLines={2}>
            {couponLimit(coupon)}
          </Text>
        </View>
        <View style={styles.texts}>
          <Text style={styles.title} numberOfLines={2}>
            {coupon.title}
          </Text>
          <Text style={styles.detail}>{couponPeriod(coupon)}</Text>
          <Text style={styles.detail} numberOfLines={2}>
            {`${t('applicableStores')}: ${shopNames(coupon.chainOrgs)}`}
          </Text>
        </View>
      </Touchable>
      {children}
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    card: {
      borderRadius: 10,
      overflow: 'hidden',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    face: { flexDirection: 'row' },
    faded: { opacity: 0.55 },
    worth: {
      width: 108,
      alignItems: 'center',
      justifyContent: 'center',
      gap: 4,
      paddingHorizontal: 8,
      backgroundColor: `${colors.qk_primaryColor}14`,
    },
    figure: { ...text.figure, color: colors.qk_primaryColor },
    limit: { ...text.caption, textAlign: 'center', color: colors.qk_primaryColor },
    texts: { flex: 1, gap: 6, paddingHorizontal: 14, paddingVertical: 14 },
    title: text.heading,
    detail: text.note,
  });
}
