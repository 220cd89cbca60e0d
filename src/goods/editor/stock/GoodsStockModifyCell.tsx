/*
 * Draws one entry of the correction list: person and time on the left, the corrected colours and
 * sizes stacked on the right. It formats only the time; titles and values arrive as finished text
 * from the list's store.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Label } from '../../../components/form/Label';
import { DividerLineV } from '../../../components/list/DividerLineV';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import type { StockAdjustmentRow } from './GoodsStockModifyStore';

/** Who corrected the stock, when, and from what to what. */
export function GoodsStockModifyCell({ item }: { item: StockAdjustmentRow }) {
  // The titles below serve as React keys, so they must differ within one item. The separating line
  // is drawn above every change but the first, so a single change has none.
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.row}>
      <View style={styles.left}>
        <Text style={styles.person}>{item.createdBy}</Text>
        <Label type="dateTime" value={item.bizDate} style={styles.time} />
      </View>
      <DividerLineV />
      <View style={styles.right}>
        {item.colorSizeItems.map(({ title, value }, index) => (
          <View key={title} style={[styles.change, index > 0 && styles.line]}>
            <Text style={styles.sku}>{title}</Text>
            <Text style={styles.value}>{value}</Text>
          </View>
        ))}
      </View>
    </View>
  );
}

/**
 * The right column's 40% and its padding of 13, like the left side's gap of 8 and padding of 16,
 * are repeated in the header of GoodsStockModifyScreen. Change them in both places, or the titles
 * no longer stand above their columns.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: { flexDirection: 'row', backgroundColor: colors.qk_secondaryBackgroundColor },
    left: { flex: 1, flexDirection: 'row', gap: 8, paddingHorizontal: 16, paddingVertical: 12 },
    person: { ...text.value, flex: 1 },
    time: { ...text.note, flex: 1 },
    right: { width: '40%', paddingHorizontal: 13 },
    change: { paddingVertical: 10 },
    line: {
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primarySeparatorColor,
    },
    sku: text.note,
    value: { ...text.value, marginTop: 4, fontWeight: '500' },
  });
}
