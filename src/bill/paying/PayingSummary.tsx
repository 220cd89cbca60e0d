import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { minus } from '../../core/numbers/DecimalMath';
import { stores } from '../../core/stores';
import { marksHere } from '../../core/texts/figureText';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { FittingText } from '../../platform/FittingText';
import type { BillPayingScreenStore } from './BillPayingScreenStore';
import { DepositOffer } from './DepositOffer';
import { BalanceOffer } from './stored/BalanceOffer';

const OPEN_HEIGHT = ScreenScale.fontSize(26);

/** What is due, what is still missing of it, and what the customer has. */
export const PayingSummary = observer(function PayingSummary(props: {
  page: BillPayingScreenStore;
}) {
  const { page } = props;
  const { payingStore, bill } = page;
  const styles = withPropsStyles(useTheme(), getStyles);
  const { curMoneySymbol } = stores.commonStore;
  const { isBehind } = marksHere();
  const { paidBefore, owe } = payingStore;
  const balances = [
    [t('paidBefore'), paidBefore ? moneyText(paidBefore) : ''],
    [t('paidByDeposit'), payingStore.depositValue],
    [t(bill.creditTitle), payingStore.creditValue],
    [t('neverPaidOfReturn'), payingStore.unpaidValue],
    [payingStore.balanceTitle, payingStore.balanceValue],
    [payingStore.storedBalanceTitle, payingStore.storedBalanceValue],
  ].filter(([title, value]) => title && value);

  const isOver = owe < 0;
  const isOpen = minus(owe, payingStore.openRest) !== 0;
  const money = moneyText(Math.abs(owe));
  const overText = page.change ? `${t('changeToGive')} ${money}` : payingStore.overpaidText;
  return (
    <View style={styles.card}>
      <Text style={styles.title}>{payingStore.totalSumTitle}</Text>
      <FittingText style={styles.total} testID="totalSum">
        {isBehind ? `${payingStore.totalSum}\u00a0` : null}
        <Text style={styles.symbol}>{curMoneySymbol}</Text>
        {isBehind ? null : payingStore.totalSum}
      </FittingText>
      {/* Its place is kept: whoever types would miss the next row, were it pushed away. */}
      <View style={styles.openPlace}>
        {isOpen && !(isOver && page.needsColleague) ? (
          <FittingText style={[styles.open, isOver && styles.over]} testID="openBalance">
            {isOver ? overText : payingStore.openText}
          </FittingText>
        ) : null}
      </View>
      {balances.map(([title, value]) => (
        <Text key={title} style={styles.balance}>
          {title + t('colon') + value}
        </Text>
      ))}
      <DepositOffer bill={bill} />
      <BalanceOffer page={page} />
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    card: {
      alignItems: 'center',
      gap: 4,
      paddingVertical: 18,
      paddingHorizontal: 20,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    title: { ...text.body, color: colors.qk_tertiaryInfoColor },
    total: {
      fontSize: ScreenScale.fontSize(44),
      lineHeight: 54,
      fontWeight: '600',
      fontVariant: ['tabular-nums'],
      color: colors.qk_bigTitleInfoColor,
    },
    symbol: { fontSize: ScreenScale.fontSize(26) },
    openPlace: {
      alignSelf: 'stretch',
      height: OPEN_HEIGHT,
      flexDirection: 'row',
      justifyContent: 'center',
      gap: 12,
    },
    open: {
      ...text.title,
      flexShrink: 1,
      lineHeight: OPEN_HEIGHT,
      fontWeight: '500',
      textAlign: 'center',
      color: colors.qk_redColor,
    },
    over: { color: colors.qk_orangeColor },
    balance: { ...text.note, textAlign: 'center' },
  });
}
