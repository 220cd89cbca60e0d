import { StyleSheet, Text, View } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { Tick } from '../../components/icons/Tick';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { couponsText } from '../../core/texts/couponsText';
import { t } from '../../core/texts/i18n';
import { askCouponCount } from './askCouponCount';
import type { Coupon } from './Coupon';
import { CouponCard } from './CouponCard';

/** How coupons are chosen: one of each at most, or any number. */
const ChooseType = { one: 1, count: 2 } as const;

interface Props {
  coupon: Coupon;
  num: number;
  chooseType?: number;
  /** Over the field in which the number is typed. */
  countTitle: string;
  onNumChange: (num: number) => void;
}

/** A kind of coupon of which some are chosen: a tap takes one or none, the number more. */
export function BasicCouponType(props: Props) {
  const { coupon, num, chooseType = ChooseType.count, countTitle, onNumChange } = props;
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const toggle = () => onNumChange(num ? 0 : 1);
  return (
    <CouponCard coupon={coupon} onPress={toggle}>
      <View style={styles.row}>
        <Touchable
          style={styles.choice}
          hitSlop={8}
          accessibilityRole="checkbox"
          accessibilityLabel={coupon.title}
          aria-checked={num > 0}
          onPress={toggle}
        >
          <Tick isOn={num > 0} />
          <Text style={styles.text}>{num ? t('alreadySel') : t('notChosen')}</Text>
        </Touchable>
        {chooseType === ChooseType.count ? (
          <Touchable
            style={styles.count}
            hitSlop={8}
            accessibilityRole="button"
            accessibilityLabel={countTitle}
            onPress={() => askCouponCount(countTitle, num, onNumChange)}
          >
            <Text style={styles.number}>{couponsText(num)}</Text>
            <IconFont name="ic_arrow_10" size={10} color={colors.qk_tertiaryInfoColor} />
          </Touchable>
        ) : null}
      </View>
    </CouponCard>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      height: 50,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      paddingHorizontal: 14,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primaryBorderColor,
    },
    choice: { flexDirection: 'row', alignItems: 'center', gap: 8 },
    text: text.note,
    count: { flexDirection: 'row', alignItems: 'center', gap: 6 },
    number: { ...text.body, fontWeight: '600', color: colors.qk_primaryInfoColor },
  });
}
