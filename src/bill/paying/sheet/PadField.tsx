import type { Ref } from 'react';
import { Animated, StyleSheet, type TextInput, View } from 'react-native';
import { NumberInput, type NumberInputProps } from '../../../components/form/NumberInput';
import { plainField } from '../../../components/form/plainField';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { hasReplacedAll } from '../../../platform/numberEntry';
import { useFlashStyle } from './useFlashStyle';

interface Props extends Pick<NumberInputProps, 'autoFocus' | 'isWhole' | 'onSubmitEditing'> {
  title: string;
  text: string;
  /** Nothing of it was typed yet: the next key replaces it. */
  isNew: boolean;
  /** The keys of the page type into it. */
  isCurrent?: boolean;
  /** With `replacesAll` the old text was selected: what is pasted over 10 may begin with 10 as well. */
  onChangeText: (text: string, replacesAll: boolean) => void;
  onFocus?: () => void;
  ref?: Ref<TextInput>;
}

/** An amount that is typed with the keys of the page, or with real ones. */
export function PadField({ title, text, isNew, isCurrent = true, ...props }: Props) {
  const { onChangeText, ...inputProps } = props;
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);

  return (
    <>
      <NumberInput
        {...inputProps}
        style={styles.field}
        accessibilityLabel={title}
        value={text}
        isNew={isNew}
        isAmount
        placeholder="0"
        placeholderTextColor={colors.qk_tertiaryInfoColor}
        caretHidden
        showSoftInputOnFocus={false}
        onChangeText={(typed) => onChangeText(typed, hasReplacedAll())}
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
