import { useRef, useState } from 'react';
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
  /** Says below the title what the amount that is being typed comes to. */
  sumOf: (amount: number) => string | undefined;
}

/** An amount that lowers or raises what is due; a tap anywhere on the row starts to type. */
export function MoneyCell({ title, value, onChange, sumOf }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const field = useRef<TextInput>(null);
  const [typed, setTyped] = useState<number>();
  const sum = typed === undefined ? undefined : sumOf(typed);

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
        {sum ? <Text style={styles.sum}>{sum}</Text> : null}
      </TouchableOpacity>
      <NumberField
        ref={field}
        title={title}
        style={[styles.field, !(typed ?? value) && styles.none]}
        value={value}
        isMoney
        placeholder="0"
        emptyToZero
        onType={setTyped}
        onChange={(amount) => {
          setTyped(undefined);
          return onChange(amount);
        }}
        onBlur={() => setTyped(undefined)}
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
    sum: text.note,
    field: {
      width: 110,
      textAlign: 'right',
      fontSize: ScreenScale.fontSize(18),
      borderBottomColor: colors.qk_secondaryButtonBorderColor,
    },
    none: { color: colors.qk_quaternaryInfoColor },
  });
}
