import { StyleSheet, Text, View } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { plus } from '../../core/numbers/DecimalMath';
import { isChineseLocale, t } from '../../core/texts/i18n';
import { piecesText } from '../../core/texts/piecesText';
import { sumText } from '../boughtFigures';
import type { SupplierBill } from './BillBasicInfoView';

/** What was sold and given back, and what it comes to. */
export function BillSumInfoView({ data }: { data?: SupplierBill }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  if (!data) return null;
  const gap = isChineseLocale() ? '' : ' ';
  const { totalNum = 0, backNum = 0, totalMoney } = data.main ?? {};
  return (
    <View style={styles.card}>
      <Text style={styles.label}>
        {t('mainSale') + gap}
        <Text style={styles.value}>{plus(totalNum, backNum)}</Text>
        {` / ${t('mainReturn')}${gap}`}
        <Text style={styles.value}>{backNum}</Text>
      </Text>
      <Text style={styles.label}>
        {t('total')}
        <Text style={styles.value}>{`${piecesText(totalNum)} `}</Text>
        <Text style={styles.money}>{sumText(totalMoney)}</Text>
      </Text>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    card: {
      flexDirection: 'row',
      flexWrap: 'wrap',
      justifyContent: 'space-between',
      gap: 8,
      padding: 14,
      borderRadius: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    label: text.note,
    value: { ...text.body, color: colors.qk_primaryInfoColor },
    money: { ...text.body, fontWeight: '600', color: colors.qk_primaryInfoColor },
  });
}
