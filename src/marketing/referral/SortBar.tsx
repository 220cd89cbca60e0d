import { StyleSheet, View } from 'react-native';
import { type Sort, SortItem } from '../../components/ranking/SortItem';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';

interface Props {
  sortOptions: { key: string; title: string }[];
  sort: Sort;
  onSortChange: (sort: Sort) => void;
}

/** By what a list can be sorted; the first press on a column puts the largest first. */
export function SortBar({ sortOptions, sort, onSortChange }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.bar}>
      {sortOptions.map(({ key, title }) => (
        <SortItem
          key={key}
          {...{ title, sortKey: key, onSortChange }}
          sort={key === sort.sortField ? sort.sortOrder : 'none'}
          style={styles.item}
        />
      ))}
    </View>
  );
}

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    bar: { height: 44, flexDirection: 'row', backgroundColor: colors.qk_secondaryBackgroundColor },
    item: { flex: 1 },
  });
}
