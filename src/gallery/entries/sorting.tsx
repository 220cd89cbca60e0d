/*
 * Lets the user drag 20 names into a new order, either as a single column with drag handles or as
 * tiles in four columns. The page owns the order: the list reports a changed one through `onSort`,
 * and it comes back as `items`. The line of text above the list shows the current order and can be
 * found by its `testID`.
 */
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import { IconFont } from '../../components/icons/IconFont';
import { SortableList } from '../../components/list/SortableList';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';

const names = [
  '连衣裙',
  '衬衫',
  'T恤',
  '风衣',
  '牛仔裤',
  '半身裙',
  '针织衫',
  '羽绒服',
  '卫衣',
  '西装',
];
/**
 * The names double as item keys, so they must differ; the suffix keeps the second ten apart from
 * the first.
 */
const manyNames = [...names, ...names.map((name) => `${name}（童装）`)];

export default function Sorting() {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  // Kept here and not in the list, so the order survives when the switch replaces the list.
  const [items, setItems] = useState(manyNames);
  // Also forms the `key` of the list, so that switching mounts a new `SortableList` instead of
  // changing columns and handles in a living one. With tiles, `hasHandles` is false and `Handle`
  // isn't rendered; the two must change together.
  const [areTiles, setTiles] = useState(false);
  return (
    <View style={styles.page}>
      <FormSwitchCell title="宫格" value={areTiles} onValueChange={setTiles} />
      <Text testID="order" style={styles.order} numberOfLines={1}>
        {items.join(' ')}
      </Text>
      <SortableList
        key={String(areTiles)}
        items={items}
        itemKey={(name) => name}
        onSort={setItems}
        columns={areTiles ? 4 : 1}
        gap={areTiles ? 8 : 1}
        hasHandles={!areTiles}
        renderItem={(name, Handle) => (
          <View style={[styles.row, areTiles && styles.tile]}>
            <Text style={styles.name}>{name}</Text>
            {!areTiles && (
              <Handle>
                <IconFont name="ic_drag" size={20} color={colors.qk_tertiaryInfoColor} />
              </Handle>
            )}
          </View>
        )}
      />
    </View>
  );
}

/**
 * A tile gets `row` first and `tile` after it, so its height is 72 instead of 52 and its padding 4
 * instead of 20, while the background and the row direction remain.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    page: { flex: 1 },
    order: { ...text.note, padding: 12 },
    row: {
      height: 52,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      paddingHorizontal: 20,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    tile: { height: 72, justifyContent: 'center', paddingHorizontal: 4, borderRadius: 8 },
    name: text.name,
  });
}
