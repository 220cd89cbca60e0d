import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { DateUtl } from '../../core/numbers/DateUtl';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import type { InExpRow } from './incomeExpenseApi';

interface Props {
  bill: InExpRow;
  /** The list isn't divided by days. */
  showDate?: boolean;
  onPress: () => void;
}

/** An income or an expense in a list. */
export const InExpBillRow = observer(function InExpBillRow({ bill, showDate, onPress }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { inExpType, money, rem, flag, proDate, vxCaption = {} } = bill;
  const isIncome = inExpType === 1;
  const notes = [
    showDate && DateUtl.dateText(proDate),
    vxCaption.accountId,
    vxCaption.ownerId,
    rem,
  ];
  return (
    <Touchable style={styles.row} accessibilityRole="button" onPress={onPress}>
      <View style={styles.texts}>
        <Text style={styles.name} numberOfLines={1}>
          {vxCaption.catId}
          {flag === -1 ? <Text style={styles.voided}>{`  ${t('voided')}`}</Text> : null}
        </Text>
        <Text style={styles.note} numberOfLines={1}>
          {notes.filter(Boolean).join(' · ')}
        </Text>
      </View>
      <Text style={[styles.money, !isIncome && styles.expense]}>
        {`${isIncome ? '+' : '-'}${moneyText(money)}`}
      </Text>
    </Touchable>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      gap: 12,
      paddingHorizontal: 16,
      paddingVertical: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    texts: { flexShrink: 1, gap: 6 },
    name: text.value,
    note: text.note,
    voided: { ...text.caption, color: colors.qk_redColor },
    money: { ...text.amount, flexShrink: 0 },
    expense: { color: colors.qk_redColor },
  });
}
