/*
 * Takes a numeric code through one invisible text field over a row of boxes that merely display
 * it. The caller owns the code: an edit is cleaned, goes out through onChange and comes back as
 * value, from which the boxes are drawn. Only the focus is kept here, to mark the box that the
 * next digit fills.
 */
import { type Ref, useState } from 'react';
import { StyleSheet, Text, TextInput, View } from 'react-native';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';

/**
 * Sets both the number of boxes and the cut of the input, so the two can't drift apart.
 */
export const CODE_LENGTH = 6;

interface Props {
  value: string;
  /**
   * Gets digits only, cut to CODE_LENGTH: a pasted '12 34-5678' arrives as '123456'. It also runs
   * for unfinished codes.
   */
  onChange: (code: string) => void;
  ref?: Ref<TextInput>;
}

/** A code from a text message, one digit in each box. */
export function CodeBoxes({ value, onChange, ref }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  // With '123' entered the fourth box, index 3, is marked; with six digits the index is 6, which
  // no box has.
  const [isFocused, setIsFocused] = useState(false);
  return (
    <View style={styles.row}>
      {Array.from({ length: CODE_LENGTH }, (_, index) => (
        <View
          // biome-ignore lint/suspicious/noArrayIndexKey: a box is its place
          key={index}
          style={[styles.box, isFocused && index === value.length && styles.current]}
        >
          <Text style={styles.digit}>{value[index]}</Text>
        </View>
      ))}
      <TextInput
        ref={ref}
        autoFocus
        caretHidden
        style={styles.input}
        accessibilityLabel={t('inputSmsCode')}
        keyboardType="number-pad"
        autoComplete="sms-otp"
        textContentType="oneTimeCode"
        value={value}
        onChangeText={(text) => onChange(text.replace(/\D/g, '').slice(0, CODE_LENGTH))}
        onFocus={() => setIsFocused(true)}
        onBlur={() => setIsFocused(false)}
      />
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: { flexDirection: 'row', gap: 10, marginTop: 36, marginBottom: 24 },
    box: {
      flex: 1,
      maxWidth: 56,
      height: 56,
      alignItems: 'center',
      justifyContent: 'center',
      borderWidth: 1,
      borderRadius: 12,
      borderColor: colors.qk_secondaryButtonBorderColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    current: { borderWidth: 2, borderColor: colors.qk_primaryColor },
    digit: { ...text.figure, color: colors.qk_bigTitleInfoColor },
    // Lies over the boxes, so that a tap anywhere opens the keyboard.
    input: { position: 'absolute', inset: 0, opacity: 0, fontSize: ScreenScale.fontSize(16) },
  });
}
