import { Platform, Text, TextInput, View } from 'react-native';
import { RequiredMark } from '../../components/form/RequiredMark';
import { useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { fieldHint } from '../../core/texts/punctuation';
import type { FuncRowProps } from './FuncFormItem';
import { funcRowStyles } from './funcRowStyles';

const MOST_LETTERS = 100;

/** One line of text beside its title. */
export function FuncInputRow({ formItem, onChange }: FuncRowProps<string>) {
  const { title, value = '', placeholder, required = true } = formItem;
  const theme = useTheme();
  const styles = withPropsStyles(theme, funcRowStyles);
  return (
    <View style={styles.block}>
      <View style={styles.line}>
        {required ? <RequiredMark /> : null}
        <Text style={styles.title}>{title}</Text>
        <TextInput
          style={[styles.input, styles.alignedRight]}
          accessibilityLabel={title}
          value={value}
          onChangeText={onChange}
          placeholder={placeholder ?? fieldHint(title)}
          placeholderTextColor={theme.colors.qk_quaternaryInfoColor}
          selectionColor={theme.colors.qk_primaryColor}
          multiline={Platform.OS === 'android'}
          maxLength={MOST_LETTERS}
        />
      </View>
    </View>
  );
}
