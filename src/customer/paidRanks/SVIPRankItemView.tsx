import { StyleSheet, Text, View } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { stores } from '../../core/stores';
import { discountText } from '../../core/texts/discountText';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import type { PaidRank } from './paidRankApi';

/** What a rank costs, how long it lasts and what it brings, as titles and values. */
export function rankRows({ price, effectiveMonths, benefits = {} }: PaidRank): [string, string][] {
  const { discount, score, giftMoney, coupons = [] } = benefits;
  return [
    [t('price'), moneyText(price)],
    [t('rankMonths'), t('monthsOf', { num: effectiveMonths })],
    ...(discount ? ([[t('rankDiscount'), discountText(discount)]] as const) : []),
    ...(score && stores.commonStore.useScore ? ([[t('rankScore'), String(score)]] as const) : []),
    ...(giftMoney ? ([[t('rankGiftMoney'), moneyText(giftMoney)]] as const) : []),
    ...coupons.map(
      ({ title = '', num }) =>
        [t('rankCoupons'), `${title} ${t('piecesOf', { num })}`.trim()] as const,
    ),
  ] as [string, string][];
}

/** A rank's price, term and benefits. */
export function SVIPRankItemView({ rank }: { rank: PaidRank }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.block}>
      {rankRows(rank).map(([title, value]) => (
        <View key={title + value} style={styles.row}>
          <Text style={styles.title}>{title}</Text>
          <Text style={styles.value}>{value}</Text>
        </View>
      ))}
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    block: {
      gap: 6,
      marginVertical: 12,
      padding: 10,
      borderRadius: 5,
      backgroundColor: colors.qk_primaryBackgroundColor,
    },
    row: { flexDirection: 'row', justifyContent: 'space-between', gap: 12 },
    title: { ...text.note, color: colors.qk_secondaryInfoColor },
    value: { ...text.note, flexShrink: 1, textAlign: 'right', color: colors.qk_primaryInfoColor },
  });
}
