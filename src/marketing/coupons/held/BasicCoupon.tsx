import { StyleSheet, Text, View } from 'react-native';
import { IconFont } from '../../../components/icons/IconFont';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { DateUtl } from '../../../core/numbers/DateUtl';
import { t } from '../../../core/texts/i18n';
import { captioned } from '../../../core/texts/punctuation';
import { writtenDays } from '../../../core/texts/writtenDay';
import { FittingText } from '../../../platform/FittingText';
import { CouponEffect } from '../Coupon';
import { couponLimit, couponWorth } from '../couponTerms';
import { CouponStatus, type HeldCoupon } from './HeldCoupon';
import { channelText, getStatusIconConfig, transBillInfo } from './heldCouponTexts';

const joined = (...parts: (string | undefined)[]) => parts.filter(Boolean).join('  ');

/** A coupon that a customer holds: its terms, where he got it and where he used it. */
export function BasicCoupon({ coupon }: { coupon: HeldCoupon }) {
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  const { flag, execDto, fulfilValue, beginDate, endDate, title, receiveDate } = coupon;
  const stamp = getStatusIconConfig(flag);
  const bill = transBillInfo(coupon);
  const received = joined(channelText(coupon.receiveChannel), coupon.shopName);
  const isDiscount = Number(execDto.execType) === CouponEffect.discount;
  return (
    <View style={styles.card}>
      <View style={styles.worth}>
        <FittingText style={styles.figure}>
          {couponWorth({ execDto: { ...execDto, execType: isDiscount ? 1 : 5 } })}
        </FittingText>
        <Text style={styles.limit} numberOfLines={2}>
          {couponLimit({ groupValueLimit: fulfilValue })}
        </Text>
      </View>
      <View style={[styles.texts, stamp && styles.besideStamp]}>
        <Text style={styles.title} numberOfLines={2}>
          {title}
        </Text>
        <Text style={styles.detail}>{writtenDays(beginDate, endDate)}</Text>
        <Text style={styles.source}>{joined(received, DateUtl.dateText(receiveDate))}</Text>
        {bill.billType ? (
          <Text style={styles.source}>{joined(bill.billType, bill.billNo, bill.billFlag)}</Text>
        ) : null}
        {coupon.usedBillNo ? (
          <Text style={styles.source}>
            {joined(
              captioned(t('used'), coupon.usedBillNo),
              coupon.usedShopName,
              DateUtl.dateTimeText(coupon.usedDate),
            )}
          </Text>
        ) : null}
      </View>
      {stamp ? (
        <View style={styles.stamp}>
          <IconFont {...stamp} />
        </View>
      ) : null}
      {flag === CouponStatus.Unused ? null : <View style={styles.cover} />}
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors, isDark } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    card: {
      flexDirection: 'row',
      minHeight: 106,
      borderRadius: 10,
      overflow: 'hidden',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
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
    texts: { flex: 1, gap: 4, paddingHorizontal: 14, paddingVertical: 12 },
    besideStamp: { paddingRight: 76 },
    title: text.heading,
    detail: text.note,
    source: text.caption,
    stamp: { position: 'absolute', right: 8, bottom: -8 },
    cover: {
      ...StyleSheet.absoluteFill,
      pointerEvents: 'none',
      backgroundColor: isDark ? '#0000004D' : '#FFFFFF4D',
    },
  });
}
