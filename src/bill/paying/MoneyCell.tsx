import { useRef } from 'react';
import { StyleSheet, Text, type TextInput, TouchableOpacity, View } from 'react-native';
import { NumberField } from '../../components/form/NumberField';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { device } from '../../platform/device';
import { interactions } from '../../platform/interactions';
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
        style={[styles.field, !value && styles.none]}
        value={value}
        isMoney
        placeholder="0"
        emptyToZero
        onChange={onChange}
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
    field: {
      width: 110,
      textAlign: 'right',
      fontSize: ScreenScale.fontSize(18),
      borderBottomColor: colors.qk_secondaryButtonBorderColor,
    },
    none: { color: colors.qk_quaternaryInfoColor },
  });
}
