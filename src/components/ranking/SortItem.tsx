import { type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import { FittingText } from '../../platform/FittingText';
import { Touchable } from '../form/Touchable';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';
import { SortIcon, SortType } from './SortIcon';

export interface Sort<Key extends string = string> {
  sortField: Key;
  sortOrder: 'asc' | 'desc';
}

interface Props<Key extends string> {
  title: string;
  sortKey: Key;
  /** "none" where another column is the sorted one. */
  sort?: 'none' | Sort['sortOrder'];
  onSortChange?: (sort: Sort<Key>) => void;
  style?: StyleProp<ViewStyle>;
}

/** A title has one line, and a finger finds three. */
const HIT_SLOP = { top: 15, bottom: 15 };

const typeOf = { none: SortType.Default, asc: SortType.Asc, desc: SortType.Desc };

/** The title of a column by which a table can be sorted, the largest first. */
export function SortItem<Key extends string>(props: Props<Key>) {
  const { title, sortKey, sort = 'none', onSortChange, style } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <Touchable
      hitSlop={HIT_SLOP}
      accessibilityRole="button"
      style={[styles.title, style]}
      onPress={() =>
        onSortChange?.({ sortField: sortKey, sortOrder: sort === 'desc' ? 'asc' : 'desc' })
      }
    >
      <FittingText style={[styles.text, sort !== 'none' && styles.sorted]} numberOfLines={3}>
        {title}
      </FittingText>
      <SortIcon sortType={typeOf[sort]} />
    </Touchable>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    title: {
      // A word that is wider than its column gets smaller.
      maxWidth: '100%',
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'center',
      gap: 2,
      paddingHorizontal: 3,
    },
    text: { ...texts(theme).caption, flexShrink: 1, textAlign: 'center' },
    sorted: { color: colors.qk_primaryColor },
  });
}
