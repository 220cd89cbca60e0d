import { useState } from 'react';
import {
  type KeyboardTypeOptions,
  type StyleProp,
  StyleSheet,
  TextInput,
  type TextInputProps,
  View,
  type ViewStyle,
} from 'react-native';
import { ScreenScale } from '../theme/ScreenScale';
import { useTheme } from '../theme/ThemeKit';
import { ClearButton } from './ClearButton';
import { plainField } from './plainField';

interface Props extends Omit<TextInputProps, 'secureTextEntry' | 'style'> {
  /** Hides the text, which then comes from `secretValue`. */
  secret?: boolean;
  secretValue?: string;
  type?: 'default' | 'phone' | 'number';
  style?: StyleProp<ViewStyle>;
}

const keyboards: Record<string, KeyboardTypeOptions> = {
  default: 'default',
  phone: 'phone-pad',
  number: 'numeric',
};

/** An input for names, phone numbers and passwords, with a clear button while it is typed in. */
export function SecretTextInput(props: Props) {
  const { secret, secretValue, type = 'default', style, ...others } = props;
  const { colors } = useTheme();
  const [isEditing, setIsEditing] = useState(false);
  const text = (secret ? secretValue : undefined) ?? others.value ?? secretValue ?? '';
  return (
    <View style={[styles.row, style]}>
      <TextInput
        keyboardType={keyboards[type]}
        placeholderTextColor={colors.qk_quaternaryInfoColor}
        selectionColor={colors.qk_primaryColor}
        accessibilityLabel={others.placeholder}
        autoCapitalize="none"
        autoCorrect={false}
        {...others}
        style={[styles.input, { color: colors.qk_primaryInfoColor }]}
        value={text}
        secureTextEntry={secret}
        onFocus={(event) => {
          setIsEditing(true);
          others.onFocus?.(event);
        }}
        onBlur={(event) => {
          setIsEditing(false);
          others.onBlur?.(event);
        }}
      />
      {isEditing && text ? <ClearButton onPress={() => others.onChangeText?.('')} /> : null}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  input: {
    flex: 1,
    minWidth: 0,
    height: 44,
    ...plainField,
    marginRight: 8,
    fontSize: ScreenScale.fontSize(16),
  },
});
