import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { IconFont } from '../../../components/icons/IconFont';
import { ScreenScale } from '../../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { t } from '../../../core/texts/i18n';
import { moneyText } from '../../../core/texts/moneyText';
import type { UsedVoucher } from './VerifyCouponsStore';

interface Props {
  voucher: UsedVoucher;
  onCountChange: (count: number) => void;
}

/** A voucher and how many of it are used. */
export function VerifyCouponsCell({ voucher, onCountChange }: Props) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { coupon, useCount } = voucher;
  const step = (name: 'jian' | 'jia', label: string, count: number) => (
    <TouchableOpacity
      style={styles.step}
      disabled={count > coupon.count}
      accessibilityRole="button"
      accessibilityLabel={label}
      onPress={() => onCountChange(count)}
    >
      <IconFont
        name={name}
        size={16}
        color={count > coupon.count ? colors.qk_quaternaryInfoColor : colors.qk_primaryColor}
      />
    </TouchableOpacity>
  );
  return (
    <View style={styles.row}>
      <View style={styles.texts}>
        <Text style={styles.title} numberOfLines={1}>
          {coupon.title}
        </Text>
        <Text style={styles.detail}>{coupon.code}</Text>
      </View>
      <Text style={styles.money}>{moneyText(Number(coupon.dealMarketPrice))}</Text>
      {step('jian', t('oneLess'), useCount - 1)}
      <Text style={styles.count}>{useCount}</Text>
      {step('jia', t('oneMore'), useCount + 1)}
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      minHeight: 64,
      flexDirection: 'row',
      alignItems: 'center',
      paddingLeft: 20,
      paddingRight: 8,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    texts: { flex: 1, gap: 4 },
    title: text.value,
    detail: text.caption,
    money: {
      marginHorizontal: 12,
      fontSize: ScreenScale.fontSize(17),
      fontWeight: '600',
      color: colors.qk_primaryInfoColor,
    },
    step: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
    count: {
      minWidth: 24,
      textAlign: 'center',
      fontSize: ScreenScale.fontSize(17),
      color: colors.qk_primaryInfoColor,
    },
  });
}
