/*
 * Shows a titled text box whose content belongs to the form. Each change passes through the
 * optional `inputCorrect`, goes out by `onChange` and comes back as `formItem.value`; the
 * component keeps no text of its own.
 */
import { TextInput, View } from 'react-native';
import { useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import type { FuncRowProps } from './FuncFormItem';
import { FuncTitleRow } from './FuncTitleRow';
import { funcRowStyles } from './funcRowStyles';

const MOST_LETTERS = 500;

interface Props extends FuncRowProps<string> {
  /** Makes something better of what was typed or pasted; nothing where it can't. */
  inputCorrect?: (text: string, hosts?: string[]) => string | undefined;
}

/** A text of several lines. */
export function FuncMultiInputRow({ formItem, onChange, inputCorrect }: Props) {
  // A missing value becomes an empty string, so the input is controlled from the first render on.
  const { title, value = '', placeholder, limitedLinkHost } = formItem;
  const theme = useTheme();
  const styles = withPropsStyles(theme, funcRowStyles);
  // An undefined or empty answer of `inputCorrect` falls back to the typed text, so emptying the
  // field is still reported, as ''.
  return (
    <View style={styles.block}>
      <FuncTitleRow titleItem={formItem} />
      <View style={styles.box}>
        <TextInput
          style={styles.boxInput}
          multiline
          accessibilityLabel={title}
          value={value}
          onChangeText={(text) => onChange(inputCorrect?.(text, limitedLinkHost) || text)}
          placeholder={placeholder}
          placeholderTextColor={theme.colors.qk_quaternaryInfoColor}
          selectionColor={theme.colors.qk_primaryColor}
          maxLength={MOST_LETTERS}
        />
      </View>
    </View>
  );
}
