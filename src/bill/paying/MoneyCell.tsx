import { useRef } from 'react';
import { StyleSheet, Text, type TextInput, TouchableOpacity, View } from 'react-native';
import { AmountField } from '../../components/form/AmountField';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { device } from '../../platform/device';
import { interactions } from '../../platform/interactions';
import { shouldFocusFavorMoneyInputAfterInteractions } from './shouldFocusFavorMoneyInputAfterInteractions';

interface Props {
  title: string;
  /** What there is to know before an amount is typed. */
  note?: string;
  value: number;
  /** Says why an amount can't be taken. */
  check?: (amount: number) => string | undefined;
  /** Follows every key: what the page says is due, and what its button takes, is what is saved. */
  onChange: (amount: number) => void;
  /** The amount is typed; told only when it has changed. */
  onEnd?: () => void;
}

/** An amount that lowers or raises what is due; a tap anywhere on the row starts to type. */
export function MoneyCell({ title, note, value, check, onChange, onEnd }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const field = useRef<TextInput>(null);

  function focus() {
    const start = () => field.current?.focus();
    if (shouldFocusFavorMoneyInputAfterInteractions(device.os, device.systemVersion)) {
      interactions.after(start);
    } else {
      start();
    }
  }

  return (
    <View style={styles.row}>
      <TouchableOpacity style={styles.title} onPress={focus}>
        <Text style={styles.text}>{title}</Text>
        {note ? <Text style={styles.note}>{note}</Text> : null}
      </TouchableOpacity>
      <AmountField
        ref={field}
        title={title}
        style={styles.field}
        value={value}
        placeholder="0"
        canBeNegative={false}
        check={check}
        onChange={(amount, former) => onChange(check?.(amount) ? former : amount)}
        onEnd={onEnd}
      />
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      minHeight: 48 * ScreenScale.heightScale(),
      flexDirection: 'row',
      alignItems: 'center',
      paddingRight: 16,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    title: { flex: 1, alignSelf: 'stretch', justifyContent: 'center', paddingLeft: 16 },
    text: text.value,
    note: text.note,
    field: {
      width: 110,
      height: 32,
      fontSize: ScreenScale.fontSize(18),
      borderBottomWidth: StyleSheet.hairlineWidth * 2,
      borderBottomColor: colors.qk_secondaryButtonBorderColor,
    },
  });
}
