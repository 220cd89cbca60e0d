import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { Tick } from '../../../components/icons/Tick';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { DateUtl } from '../../../core/numbers/DateUtl';
import { t } from '../../../core/texts/i18n';
import { moneyText } from '../../../core/texts/moneyText';
import { FittingText } from '../../../platform/FittingText';
import type { UsableCoupon } from './UsableCoupon';

interface Props {
  coupon: UsableCoupon;
  isChosen?: boolean;
  /** Missing for a coupon that can't be chosen now. */
  onPress?: () => void;
}

/** A coupon with what it saves, under which condition and until when. */
export function CouponRow({ coupon, isChosen = false, onPress }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { title, subTitle, expiresDate, money } = coupon;
  return (
    <TouchableOpacity
      style={[styles.row, !onPress && styles.closed]}
      disabled={!onPress}
      accessibilityRole="checkbox"
      aria-checked={isChosen}
      aria-disabled={!onPress}
      onPress={onPress}
    >
      <View style={styles.worth}>
        <FittingText style={styles.money}>{money ? moneyText(money) : '—'}</FittingText>
      </View>
      <View style={styles.texts}>
        <Text style={styles.title} numberOfLines={1}>
          {subTitle || title}
        </Text>
        {subTitle && title ? (
          <Text style={styles.detail} numberOfLines={1}>
            {title}
          </Text>
        ) : null}
        {expiresDate ? (
          <Text style={styles.detail}>
            {t('validUntil', { date: DateUtl.dateText(expiresDate) })}
          </Text>
        ) : null}
      </View>
      {onPress ? <Tick isOn={isChosen} /> : <Text style={styles.detail}>{t('notUsableNow')}</Text>}
    </TouchableOpacity>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      minHeight: 84,
      flexDirection: 'row',
      alignItems: 'center',
      paddingRight: 16,
      borderRadius: 10,
      overflow: 'hidden',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    closed: { opacity: 0.55 },
    worth: {
      width: 104,
      alignSelf: 'stretch',
      alignItems: 'center',
      justifyContent: 'center',
      paddingHorizontal: 8,
      backgroundColor: `${colors.qk_primaryColor}14`,
    },
    money: { ...text.figure, color: colors.qk_primaryColor },
    texts: { flex: 1, gap: 4, paddingHorizontal: 14, paddingVertical: 12 },
    title: { ...text.name, fontWeight: '500' },
    detail: text.caption,
  });
}
