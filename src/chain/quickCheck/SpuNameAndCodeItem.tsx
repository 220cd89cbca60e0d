import { ScrollView, StyleSheet, Text, TouchableOpacity } from 'react-native';
import { EmptyView } from '../../components/list/EmptyView';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import type { GoodsOption } from './WrSearchBarStore';

interface Props {
  items: readonly GoodsOption[];
  maxHeight: number;
  onConfirm: (option: GoodsOption) => void;
  searchEmptyText: string;
}

/** The styles that a search offers. */
export function SpuNameAndCodeItem({ items, maxHeight, onConfirm, searchEmptyText }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <ScrollView
      style={[styles.list, { maxHeight }]}
      showsVerticalScrollIndicator={false}
      keyboardShouldPersistTaps="handled"
    >
      {items.length ? (
        items.map((option, index) => (
          <TouchableOpacity
            key={option.key}
            style={[styles.row, index > 0 && styles.ruled]}
            accessibilityRole="button"
            onPress={() => onConfirm(option)}
          >
            <Text style={styles.text} numberOfLines={1}>
              {option.displayName}
            </Text>
          </TouchableOpacity>
        ))
      ) : (
        <EmptyView style={styles.empty} desc={searchEmptyText} />
      )}
    </ScrollView>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    list: { flexGrow: 0, backgroundColor: colors.qk_secondaryBackgroundColor },
    row: { height: 44, justifyContent: 'center', paddingHorizontal: 16 },
    ruled: {
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primarySeparatorColor,
    },
    text: { ...texts(theme).note, color: colors.qk_secondaryInfoColor },
    empty: { height: 200 },
  });
}
