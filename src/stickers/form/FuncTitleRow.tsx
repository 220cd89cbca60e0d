import { Text, View } from 'react-native';
import { useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import type { FuncFormItem } from './FuncFormItem';
import { funcRowStyles } from './funcRowStyles';

/** The red mark in the margin of what has to be there. */
export function RequiredView() {
  const styles = withPropsStyles(useTheme(), funcRowStyles);
  return <Text style={styles.required}>*</Text>;
}

interface Props {
  titleItem: Pick<FuncFormItem, 'title' | 'required'>;
  count?: number;
  total?: number;
}

/** Heads a row of several lines, with how many there are of how many. */
export function FuncTitleRow({ titleItem, count, total }: Props) {
  const styles = withPropsStyles(useTheme(), funcRowStyles);
  return (
    <View style={styles.line}>
      {titleItem.required ? <RequiredView /> : null}
      <Text style={styles.title}>{titleItem.title}</Text>
      {total ? <Text style={styles.count}>{`${count}/${total}`}</Text> : null}
    </View>
  );
}
