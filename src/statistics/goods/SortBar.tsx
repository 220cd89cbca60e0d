import { StyleSheet, View } from 'react-native';
import { SortItem } from '../../components/ranking/SortItem';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';

interface Props<Key extends string> {
  items: readonly { key: Key; displayName: string }[];
  orderBy: string;
  isDesc: boolean;
  onSort: (key: Key) => void;
}

/** By what a list of goods can be sorted. */
export function SortBar<Key extends string>({ items, orderBy, isDesc, onSort }: Props<Key>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.bar}>
      {items.map(({ key, displayName }) => (
        <SortItem
          key={key}
          title={displayName}
          sortKey={key}
          sort={key !== orderBy ? 'none' : isDesc ? 'desc' : 'asc'}
          onSortChange={() => onSort(key)}
          style={styles.item}
        />
      ))}
    </View>
  );
}

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    bar: {
      height: 44,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-around',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    item: { flexShrink: 1 },
  });
}
