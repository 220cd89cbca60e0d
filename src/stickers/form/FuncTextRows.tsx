/*
 * Two rows that only show the form item's value as text and differ in its style.
 */
import { Text, View } from 'react-native';
import { useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import type { FuncFormItem } from './FuncFormItem';
import { funcRowStyles } from './funcRowStyles';

interface Props {
  /**
   * Only the value is needed, so a caller can pass an item without a title.
   */
  formItem: Pick<FuncFormItem<string>, 'value'>;
}

/** A paragraph to read. */
export function FuncMultiTextRow({ formItem }: Props) {
  const styles = withPropsStyles(useTheme(), funcRowStyles);
  return (
    <View style={styles.block}>
      <Text style={styles.paragraph}>{formItem.value}</Text>
    </View>
  );
}

/** A small remark. */
export function FuncInfoTextRow({ formItem }: Props) {
  const styles = withPropsStyles(useTheme(), funcRowStyles);
  // A missing value gives an empty text, while the block keeps its padding.
  return (
    <View style={styles.block}>
      <Text style={styles.info}>{formItem.value ?? ''}</Text>
    </View>
  );
}
