import { StyleSheet } from 'react-native';
import type { Theme } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';

/** The rows of what was got, whichever list they stand in. */
export function gotRowStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      minHeight: 68,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      marginHorizontal: 12,
      paddingHorizontal: 12,
      paddingVertical: 10,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    content: { flex: 1, gap: 4 },
    name: { ...text.name, fontWeight: '500' },
    note: text.note,
    figures: { minWidth: '20%', alignItems: 'flex-end', gap: 4 },
    num: text.body,
    money: {
      ...text.body,
      fontWeight: '600',
      color: colors.qk_primaryInfoColor,
    },
    dashes: { width: 2, height: 44 },
    picture: { width: 44, height: 44, borderRadius: 6 },
  });
}
