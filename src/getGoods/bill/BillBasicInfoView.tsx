/*
 * Draws a card with the number, date, customer and clerk of a supplier's bill. The entries are put
 * together as pairs of label and value, and one loop draws them all.
 */
import { StyleSheet, Text, View } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { DateUtl } from '../../core/numbers/DateUtl';
import { t } from '../../core/texts/i18n';

/**
 * Everything is optional: without a bill nothing is drawn, and a bill without `main` gives an
 * empty card.
 */
export interface SupplierBill {
  main?: {
    billNo?: string;
    proDate?: string | number;
    compName?: string;
    ownerName?: string;
    totalNum?: number;
    backNum?: number;
    totalMoney?: number;
  };
}

/** Which bill it is, for whom and by whom. */
export function BillBasicInfoView({ data }: { data?: SupplierBill }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  if (!data) return null;
  const { main } = data;
  // The label is also the key of its entry, so the four translated labels must differ from one
  // another. A value that is undefined leaves its label standing alone.
  const entries = main
    ? [
        [t('billNo'), main.billNo],
        [t('date'), DateUtl.dateText(main.proDate)],
        [t('customer'), main.compName],
        [t('clerk'), main.ownerName],
      ]
    : [];
  return (
    <View style={styles.card}>
      {entries.map(([label, value]) => (
        <Text key={label} style={styles.label} numberOfLines={1}>
          {`${label} `}
          <Text style={styles.value}>{value}</Text>
        </Text>
      ))}
    </View>
  );
}

/**
 * Labels take half the width, so the four entries wrap into two rows of two, 12 apart.
 */
function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    card: {
      flexDirection: 'row',
      flexWrap: 'wrap',
      rowGap: 12,
      padding: 14,
      borderRadius: 12,
      backgroundColor: theme.colors.qk_secondaryBackgroundColor,
    },
    label: { ...text.note, width: '50%', paddingRight: 8 },
    value: { ...text.body, color: theme.colors.qk_primaryInfoColor },
  });
}
