/*
 * Draws the heading line of a form row: the mark of a required item, its title and, at the far
 * end, a counter.
 */
import { Text, View } from 'react-native';
import { RequiredMark } from '../../components/form/RequiredMark';
import { useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import type { FuncFormItem } from './FuncFormItem';
import { funcRowStyles } from './funcRowStyles';

interface Props {
  titleItem: Pick<FuncFormItem, 'title' | 'required'>;
  count?: number;
  /**
   * None or 0 hides the counter, so a `count` without it isn't shown; 2 with a total of 9 reads
   * 2/9.
   */
  total?: number;
}

/** Heads a row of several lines, with how many there are of how many. */
export function FuncTitleRow({ titleItem, count, total }: Props) {
  const styles = withPropsStyles(useTheme(), funcRowStyles);
  return (
    <View style={styles.line}>
      {titleItem.required ? <RequiredMark /> : null}
      <Text style={styles.title}>{titleItem.title}</Text>
      {total ? <Text style={styles.count}>{`${count}/${total}`}</Text> : null}
    </View>
  );
}
