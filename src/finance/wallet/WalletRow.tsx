import { StyleSheet, Text, View } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { DateUtl } from '../../core/numbers/DateUtl';

interface Props {
  title: string;
  time: string;
  money: string;
  state?: string;
  onPress?: () => void;
}

/** Two lines about money of the wallet. */
export function WalletRow({ title, time, money, state, onPress }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <Touchable style={styles.row} disabled={!onPress} onPress={onPress}>
      <View style={styles.line}>
        <Text style={styles.title}>{title}</Text>
        <Text style={styles.money}>{money}</Text>
      </View>
      <View style={styles.line}>
        <Text style={styles.note}>{DateUtl.dateTimeText(time)}</Text>
        <Text style={styles.note}>{state}</Text>
      </View>
    </Touchable>
  );
}

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      paddingVertical: 12,
      paddingHorizontal: 20,
      gap: 4,
      backgroundColor: theme.colors.qk_secondaryBackgroundColor,
    },
    line: { flexDirection: 'row', justifyContent: 'space-between', gap: 12 },
    title: text.name,
    money: text.amount,
    note: text.note,
  });
}
