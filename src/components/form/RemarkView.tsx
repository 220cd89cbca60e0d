import type { Ref } from 'react';
import { type StyleProp, StyleSheet, TextInput, View, type ViewStyle } from 'react-native';
import { t } from '../../core/texts/i18n';
import { captioned } from '../../core/texts/punctuation';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';
import { plainField } from './plainField';

interface Props {
  value?: string | null;
  onChangeText?: (text: string) => void;
  placeholder?: string;
  maxLength?: number;
  editable?: boolean;
  style?: StyleProp<ViewStyle>;
  inputRef?: Ref<TextInput>;
}

/** A remark of several lines. */
export function RemarkView(props: Props) {
  const { value, onChangeText, placeholder = t('inputRemark'), maxLength = 200, editable } = props;
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  return (
    <View style={[styles.box, props.style]}>
      <TextInput
        ref={props.inputRef}
        style={styles.input}
        multiline
        accessibilityLabel={placeholder}
        value={value ?? ''}
        onChangeText={onChangeText}
        placeholder={editable === false ? captioned(t('remark'), '—') : placeholder}
        placeholderTextColor={theme.colors.qk_quaternaryInfoColor}
        selectionColor={theme.colors.qk_primaryColor}
        maxLength={maxLength}
        editable={editable}
      />
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    box: {
      paddingHorizontal: 16,
      paddingVertical: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    input: { ...text.value, height: 72, ...plainField, textAlignVertical: 'top', lineHeight: 22 },
  });
}
