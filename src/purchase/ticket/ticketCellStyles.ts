import { StyleSheet } from 'react-native';
import type { Theme } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';

/** The rows of tickets, whoever wrote them. */
export function ticketCellStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      marginHorizontal: 10,
      padding: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    content: { flex: 1, gap: 6 },
    line: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: 8 },
    name: { ...text.name, flex: 1 },
    note: { ...text.note, flexShrink: 1 },
    figures: { ...text.body, flex: 1 },
    state: text.note,
    open: { color: colors.qk_orangeColor },
    tag: {
      ...text.caption,
      paddingHorizontal: 6,
      paddingVertical: 1,
      borderRadius: 3,
      overflow: 'hidden',
      color: colors.qk_secondaryInfoColor,
      backgroundColor: colors.qk_primaryFillColor,
    },
    icon: { width: 48, height: 48, borderRadius: 6 },
  });
}
