import { StyleSheet, Text, View } from 'react-native';
import { Touchable } from '../../../components/form/Touchable';
import { IconFont } from '../../../components/icons/IconFont';
import { SwipeRow } from '../../../components/list/SwipeRow';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { stores } from '../../../core/stores';
import { t } from '../../../core/texts/i18n';
import { listed } from '../../../core/texts/punctuation';
import { askCouponCount } from '../askCouponCount';
import { CouponEndTag } from '../CouponEndTag';
import { couponName } from '../couponName';
import type { PlannedCoupon } from './CouponPlan';

const MOST = 99;

interface RowProps {
  coupon: PlannedCoupon;
  editable: boolean;
  onNumChange: (num: number) => void;
  onDelete: () => void;
}

/** A coupon of a rule, with how many of it a customer gets. */
function CouponSwipeItem({ coupon, editable, onNumChange, onDelete }: RowProps) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { num } = coupon;
  const name = couponName(coupon);
  // The rule may act in more shops than its coupon.
  const { orgsName: shops = [] } = coupon.chainOrgs ?? {};
  const isLimited = shops.length > 0 && stores.commonStore.shops.length > 1;
  const remove = { text: t('delete'), onPress: onDelete };
  const step = (icon: 'jian' | 'jia', next: number, isPossible: boolean) => (
    <Touchable
      hitSlop={8}
      accessibilityRole="button"
      accessibilityLabel={`${name} ${icon === 'jia' ? '+' : '−'}`}
      disabled={!isPossible}
      style={!isPossible && styles.faded}
      onPress={() => onNumChange(next)}
    >
      <IconFont name={icon} size={26} color={colors.qk_primaryColor} />
    </Touchable>
  );
  return (
    <SwipeRow rightActions={[remove]} disabled={!editable}>
      <View style={styles.row}>
        <View style={styles.texts}>
          <Text style={styles.name} numberOfLines={2}>
            {name}
          </Text>
          {isLimited ? <Text style={styles.shops}>{listed(shops)}</Text> : null}
        </View>
        <CouponEndTag flag={coupon.flag} />
        {editable ? step('jian', num - 1, num > 1) : null}
        <Touchable
          hitSlop={10}
          accessibilityRole="button"
          disabled={!editable}
          onPress={() => askCouponCount(t('couponsCount'), num, onNumChange)}
        >
          <Text style={styles.num}>
            {num} <Text style={styles.unit}>{t('couponsUnit', { num })}</Text>
          </Text>
        </Touchable>
        {editable ? step('jia', num + 1, num < MOST) : null}
      </View>
    </SwipeRow>
  );
}

interface Props {
  coupons: readonly PlannedCoupon[];
  editable: boolean;
  onChange: (coupons: PlannedCoupon[]) => void;
}

/** The coupons that a rule gives together. */
export function PlannedCouponRows({ coupons, editable, onChange }: Props) {
  return coupons.map((coupon) => (
    <CouponSwipeItem
      key={coupon.id}
      coupon={coupon}
      editable={editable}
      onNumChange={(num) =>
        onChange(coupons.map((one) => (one === coupon ? { ...one, num } : one)))
      }
      onDelete={() => onChange(coupons.filter((one) => one !== coupon))}
    />
  ));
}

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      minHeight: 50,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      paddingLeft: 16,
      paddingRight: 16,
      backgroundColor: theme.colors.qk_secondaryBackgroundColor,
    },
    texts: { flex: 1, gap: 2 },
    name: text.value,
    shops: text.caption,
    num: { ...text.value, minWidth: 44, textAlign: 'center' },
    unit: text.caption,
    faded: { opacity: 0.2 },
  });
}
