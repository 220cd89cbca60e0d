import type { Ref } from 'react';
import { Animated, StyleSheet, TextInput, type TextInputProps, View } from 'react-native';
import { plainField } from '../../../components/form/plainField';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { numberEntry } from '../../../platform/numberEntry';
import { useFlashStyle } from './useFlashStyle';

interface Props extends Pick<TextInputProps, 'autoFocus' | 'onChangeText' | 'onSubmitEditing'> {
  title: string;
  text: string;
  /** The keys of the page type into it. */
  isCurrent?: boolean;
  onFocus?: () => void;
  ref?: Ref<TextInput>;
}

/** An amount that is typed with the keys of the page, or with real ones. */
export function PadField({ title, text, isCurrent = true, onFocus, ...inputProps }: Props) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <>
      <TextInput
        {...inputProps}
        style={styles.field}
        accessibilityLabel={title}
        value={text}
        placeholder="0"
        placeholderTextColor={colors.qk_tertiaryInfoColor}
        caretHidden
        showSoftInputOnFocus={false}
        {...numberEntry(onFocus)}
        blurOnSubmit={false}
      />
      {isCurrent ? <Caret /> : <View style={styles.place} />}
    </>
  );
}

function Caret() {
  const styles = withPropsStyles(useTheme(), getStyles);
  return <Animated.View style={[styles.place, styles.caret, useFlashStyle()]} />;
}

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    field: {
      ...plainField,
      flex: 1,
      minWidth: 0,
      height: 60,
      textAlign: 'right',
      fontSize: 28,
      fontWeight: '600',
      color: colors.qk_primaryInfoColor,
    },
    place: { width: 2, height: 20, marginLeft: 4 },
    caret: { backgroundColor: colors.qk_primaryColor },
  });
}
