import { StyleSheet, Text, View } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { percentText } from '../../core/texts/figureText';
import { t } from '../../core/texts/i18n';
import type { RecordStat } from './AiTryOnApi';

const UNKNOWN = '—';

/** What the month's shares have brought. */
export function RecordStatBanner({ stat }: { stat: RecordStat }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { shareCount, fittingCount, purchasedCount, conversionRate } = stat;
  const hasRate = conversionRate !== undefined && conversionRate !== null;
  const cells = [
    ['aiTryOnStatShare', shareCount ?? 0],
    ['aiTryOnStatFitting', fittingCount ?? 0],
    ['aiTryOnStatPurchased', purchasedCount ?? UNKNOWN],
    ['aiTryOnStatConversion', hasRate ? percentText(conversionRate) : UNKNOWN],
  ] as const;
  return (
    <View style={styles.banner}>
      {cells.map(([label, value]) => (
        <View key={label} style={styles.cell}>
          <Text
            style={[styles.value, label === 'aiTryOnStatConversion' && styles.primary]}
            numberOfLines={1}
          >
            {value}
          </Text>
          <Text style={styles.label} numberOfLines={1}>
            {t(label)}
          </Text>
        </View>
      ))}
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    banner: {
      flexDirection: 'row',
      paddingVertical: 16,
      borderRadius: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    cell: { flex: 1, alignItems: 'center', gap: 6, paddingHorizontal: 4 },
    value: { ...text.figure, fontSize: 20 },
    primary: { color: colors.qk_primaryColor },
    label: text.caption,
  });
}
