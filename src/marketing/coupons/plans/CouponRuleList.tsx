/*
 * Shows the coupons of one rule under a title with their total number, and lets them be changed if
 * the rule is editable. It keeps no state: the list comes from the parent, and both the rows and
 * the selection screen report a whole new list through the same onChange. The parent has to pass
 * that list back in for the change to be seen.
 */
import { StyleSheet, Text, View } from 'react-native';
import { DebouncedTouchable } from '../../../components/form/DebouncedTouchable';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { couponsText } from '../../../core/texts/couponsText';
import { t } from '../../../core/texts/i18n';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import { CouponKind } from '../Coupon';
import type { PlannedCoupon } from './CouponPlan';
import { PlannedCouponRows } from './CouponSwipeItem';

interface Props {
  title?: string;
  coupons: PlannedCoupon[];
  editable: boolean;
  /** The kind of coupons that are offered, and of those made on the way. */
  couponsType?: number;
  navigation: ScreenProps['navigation'];
  onChange: (coupons: PlannedCoupon[]) => void;
}

/** The coupons that somebody gets by a rule, with the way to choose them. */
export function CouponRuleList(props: Props) {
  const { title, coupons, editable, couponsType = CouponKind.ordinary, navigation } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  // Each num is made a number first, since adding text would join it: 2 and "3" give 5 here, but
  // "23" without the conversion. No coupons give 0.
  const count = coupons.reduce((sum, { num }) => sum + Number(num), 0);
  const isForBirthdays = couponsType === CouponKind.birthday;
  // The selection is narrowed in one of two ways: a list for birthdays asks for that kind alone,
  // every other list asks for all but that kind. So an ordinary list doesn't offer birthday
  // coupons, while couponsType still tells the screen which kind was asked for.
  const choose = () =>
    navigation.navigate('SendCoupsScreen', {
      selectCoupons: coupons,
      couponsType,
      onSelect: props.onChange,
      ...(isForBirthdays ? { bizType: couponsType } : { bizTypeNe: CouponKind.birthday }),
    });
  return (
    <View style={styles.list}>
      <View style={styles.head}>
        <Text style={styles.title} numberOfLines={1}>
          {title ?? t('givenCoupons')}
        </Text>
        <Text style={styles.sum}>{couponsText(count)}</Text>
      </View>
      <PlannedCouponRows coupons={coupons} editable={editable} onChange={props.onChange} />
      {editable ? (
        <DebouncedTouchable style={styles.choose} accessibilityRole="button" onPress={choose}>
          <Text style={styles.link}>{t('selCoupons')}</Text>
        </DebouncedTouchable>
      ) : null}
    </View>
  );
}

/**
 * The title may shrink to a single cut line, so that a long one doesn't push the total out of the
 * row.
 */
function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    list: { marginTop: 10, backgroundColor: theme.colors.qk_secondaryBackgroundColor },
    head: {
      height: 44,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      gap: 12,
      paddingHorizontal: 20,
    },
    title: { ...text.heading, flexShrink: 1 },
    sum: text.note,
    choose: { height: 44, alignItems: 'center', justifyContent: 'center' },
    link: text.link,
  });
}
