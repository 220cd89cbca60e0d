/*
 * Lays out cells in wrapping rows by giving each a share of the width, and leaves their content to
 * the caller.
 */
import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';

interface Props {
  /**
   * Cells are keyed by index, so state inside a cell stays with the place when items are
   * reordered.
   */
  items: readonly ReactNode[];
  /** Columns. */
  numberOFCol?: number;
  /**
   * Applied after the computed width, so a width given here replaces the column's.
   */
  itemStyle?: StyleProp<ViewStyle>;
  /** False for cells that only show something. */
  itemEnable?: boolean;
  containerStyle?: StyleProp<ViewStyle>;
}

/** Elements in columns of the same width. */
export function GridView(props: Props) {
  // Three columns give each cell 33.33 % of the width inside the grid's padding.
  const { items, numberOFCol = 3, itemStyle, itemEnable = true, containerStyle } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={[styles.grid, containerStyle]}>
      {items.map((item, index) => (
        <View
          // biome-ignore lint/suspicious/noArrayIndexKey: a cell is told by its place
          key={index}
          style={[styles.cell, { width: `${100 / numberOFCol}%` }, itemStyle]}
          pointerEvents={itemEnable ? 'auto' : 'none'}
        >
          {item}
        </View>
      ))}
    </View>
  );
}

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    grid: {
      width: '100%',
      flexDirection: 'row',
      flexWrap: 'wrap',
      paddingHorizontal: 8,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    cell: { alignItems: 'center', marginBottom: 9 },
  });
}
