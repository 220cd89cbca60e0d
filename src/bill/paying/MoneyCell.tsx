import { useRef } from 'react';
import { StyleSheet, Text, type TextInput, TouchableOpacity, View } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { device } from '../../platform/device';
import { interactions } from '../../platform/interactions';
import { NumberField } from '../goodsPicker/controls/NumberField';
import { shouldFocusFavorMoneyInputAfterInteractions } from './shouldFocusFavorMoneyInputAfterInteractions';

interface Props {
  title: string;
  value: number;
  /** By an error it refuses the amount. */
  onChange: (amount: number) => void;
}

/** An amount that lowers or raises what is due; a tap anywhere on the row starts to type. */
export function MoneyCell({ title, value, onChange }: Props) {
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
      </TouchableOpacity>
      <NumberField
        ref={field}
        title={title}
        style={styles.field}
        value={value}
        placeholder="0"
        emptyToZero
        onChange={onChange}
      />
    </View>
  );
}

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    row: {
      minHeight: 48,
      flexDirection: 'row',
      alignItems: 'center',
      paddingRight: 19,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    title: { flex: 1, minHeight: 48, justifyContent: 'center', paddingLeft: 25 },
    text: { fontSize: 15, color: colors.qk_primaryInfoColor },
    field: { width: 110, textAlign: 'right', fontSize: 18 },
  });
}
