/*
 * Draws a stock grid as two blocks side by side: a fixed column of row names and one horizontal
 * scroll view with the cells. Both blocks walk the same rows in the same order, and equal cell
 * heights keep each name level with its values. The head row takes the same path as the others,
 * with its own text and colours.
 */
import { ScrollView, StyleSheet, Text, type TextStyle, View } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { type GridRow, HEAD_ROW } from './WrInventoryQuickcheckStore';

const isHead = ({ rowId }: GridRow) => rowId === HEAD_ROW;

/** Stock by colour and size. The sizes move together beside the colours. */
export function ColorSizeInventoryGroup({ rows }: { rows: readonly GridRow[] }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  // The cells of all rows share one scroll view, so the columns cannot drift apart. A head cell
  // shows its detailName, another its detailValue; a missing value becomes a dash, while 0 stays
  // 0.
  return (
    <View style={styles.grid}>
      <View style={styles.fixed}>
        {rows.map((row) => (
          <Text
            key={row.rowId}
            style={[styles.cell, styles.color, isHead(row) && styles.head]}
            numberOfLines={1}
          >
            {row.rowName}
          </Text>
        ))}
      </View>
      <ScrollView horizontal contentContainerStyle={styles.sizes} testID="sizes">
        <View style={styles.table}>
          {rows.map((row) => (
            <View key={row.rowId} style={styles.row}>
              {row.details.map(({ detailId, detailName, detailValue }) => (
                <Text key={detailId} style={[styles.cell, styles.size, isHead(row) && styles.head]}>
                  {isHead(row) ? detailName : (detailValue ?? '-')}
                </Text>
              ))}
            </View>
          ))}
        </View>
      </ScrollView>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  // The line height of 39 and the border of 1 fill the height of 40, which centres a single line
  // of text. A change to one of them needs the others changed too.
  const cell: TextStyle = {
    ...texts(theme).body,
    height: 40,
    lineHeight: 39,
    textAlign: 'center',
    borderBottomWidth: 1,
    borderBottomColor: colors.qk_primaryBorderColor,
    color: colors.qk_primaryInfoColor,
  };
  // Each size column is at least 60 wide and shares spare width equally: five sizes in a space of
  // 400 get 80 each, but in 250 they keep 60 and the 300 scrolls. Columns line up when the rows
  // have equally many details.
  return StyleSheet.create({
    grid: { flexDirection: 'row', backgroundColor: colors.qk_secondaryBackgroundColor },
    fixed: { width: 84 },
    sizes: { flexGrow: 1 },
    table: { flexGrow: 1 },
    row: { flexDirection: 'row' },
    cell,
    color: { paddingHorizontal: 6 },
    size: { flexGrow: 1, flexBasis: 60, minWidth: 60 },
    head: { color: colors.qk_tertiaryInfoColor, backgroundColor: colors.qk_actionSheetBottomBg },
  });
}
