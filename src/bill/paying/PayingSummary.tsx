import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { t } from '../../core/i18n';
import { stores } from '../../core/stores';
import type { BillPayingScreenStore } from './BillPayingScreenStore';

/** What is due, what is still missing of it, and what the customer has. */
export const PayingSummary = observer(function PayingSummary(props: {
  page: BillPayingScreenStore;
}) {
  const { page } = props;
  const { payingStore, bill, openBalance } = page;
  const styles = withPropsStyles(useTheme(), getStyles);
  const { curMoneySymbol } = stores.commonStore;
  const balances = [
    [payingStore.balanceTitle, payingStore.balanceValue],
    [payingStore.storedBalanceTitle, payingStore.storedBalanceValue],
  ].filter(([title, value]) => title && value);

  const isOver = openBalance > 0;
  const overTitle = bill.customer ? 'chargeMoney' : 'paidTooMuch';
  const openTitle = bill.isReturn ? 'balanceReturn' : 'stillToPay';
  return (
    <View style={styles.card}>
      <Text style={styles.title}>{payingStore.totalSumTitle}</Text>
      <Text style={styles.total} testID="totalSum" numberOfLines={1} adjustsFontSizeToFit>
        <Text style={styles.symbol}>{curMoneySymbol}</Text>
        {payingStore.totalSum}
      </Text>
      {openBalance ? (
        <Text style={[styles.open, isOver && styles.over]} testID="openBalance">
          {`${t(isOver ? overTitle : openTitle)} ${curMoneySymbol}${Math.abs(openBalance)}`}
        </Text>
      ) : null}
      {balances.map(([title, value]) => (
        <Text key={title} style={styles.balance} numberOfLines={1}>
          {`${title}：${value}`}
        </Text>
      ))}
    </View>
  );
});

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    card: {
      alignItems: 'center',
      gap: 4,
      paddingVertical: 18,
      paddingHorizontal: 20,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    title: { fontSize: 14, color: colors.qk_tertiaryInfoColor },
    total: {
      fontSize: 44,
      lineHeight: 54,
      fontWeight: '600',
      fontVariant: ['tabular-nums'],
      color: colors.qk_bigTitleInfoColor,
    },
    symbol: { fontSize: 26 },
    open: { fontSize: 18, fontWeight: '500', color: colors.qk_redColor },
    over: { color: colors.qk_orangeColor },
    balance: { fontSize: 13, color: colors.qk_tertiaryInfoColor },
  });
}
