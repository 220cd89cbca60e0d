import { StyleSheet, Text, View } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { captioned } from '../../core/texts/punctuation';
import type { PayFlow } from './OnlinePayFlowStore';

/** Some servers send it ready to show: "1,288.00". */
const amountOf = ({ amount }: PayFlow) =>
  Number.isNaN(Number(amount)) ? amount : moneyText(Number(amount));

/** One payment by scan. */
export function OnlinePayItemView({ item }: { item: PayFlow }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.cell}>
      <View style={styles.line}>
        <Text style={styles.title}>{t('pay')}</Text>
        <Text style={styles.amount}>{amountOf(item)}</Text>
      </View>
      <Text style={styles.note} numberOfLines={1}>
        {captioned(t('belongShop'), item.shopName)}
      </Text>
      <Text style={styles.note} numberOfLines={1}>
        {captioned(t('tradeTime'), item.tradeTime)}
      </Text>
    </View>
  );
}

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    cell: {
      height: 88,
      paddingVertical: 10,
      paddingHorizontal: 20,
      justifyContent: 'space-between',
      backgroundColor: theme.colors.qk_secondaryBackgroundColor,
    },
    line: { flexDirection: 'row', justifyContent: 'space-between' },
    title: text.name,
    amount: text.amount,
    note: text.note,
  });
}
