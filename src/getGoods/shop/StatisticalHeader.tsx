import { StyleSheet, Text, View } from 'react-native';
import { UNKNOWN_SUM } from '../../components/list/ListBaseStore';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { seesCosts } from '../../core/rights/seesCosts';
import { figureText } from '../../core/texts/figureText';
import { HIDDEN } from '../../core/texts/hidden';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { FittingText } from '../../platform/FittingText';
import type { BoughtSums } from '../supplierPlatform';

/** What the shop got from a supplier so far; without an item nobody knows yet. */
export function StatisticalHeader({ item }: { item?: BoughtSums }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { billCount = 0, totalNum = 0, totalSum = 0 } = item ?? {};
  const figures = [
    { title: t('CumulativeReceiptNumber'), value: figureText(billCount) },
    { title: t('CumulativeGoodsNumber'), value: figureText(totalNum) },
    { title: t('CumulativeGoodsAmount'), value: seesCosts() ? moneyText(totalSum) : HIDDEN },
  ];
  return (
    <View style={styles.card}>
      {figures.map(({ title, value }) => (
        <View key={title} style={styles.column}>
          <Text style={styles.title} numberOfLines={2}>
            {title}
          </Text>
          <FittingText style={styles.value}>{item ? value : UNKNOWN_SUM}</FittingText>
        </View>
      ))}
    </View>
  );
}

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    card: {
      flexDirection: 'row',
      margin: 12,
      paddingVertical: 14,
      borderRadius: 12,
      backgroundColor: theme.colors.qk_secondaryBackgroundColor,
    },
    column: { width: '33.3%', alignItems: 'center', gap: 6, paddingHorizontal: 6 },
    title: { ...text.caption, textAlign: 'center' },
    value: text.amount,
  });
}
