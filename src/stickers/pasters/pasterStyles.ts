/*
 * Builds the style sheet shared by the pages about a sticker: a dashed card with its texts, rows,
 * wrapping tiles and a tip. Colours and fonts come from the theme passed in, so a sheet belongs to
 * one theme and has to be built again for another.
 */
import { StyleSheet } from 'react-native';
import type { Theme } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';

/** What the pages about one sticker have in common. */
export function pasterStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  // In a row the title takes all the width left over, which pushes whatever follows it to the
  // right edge.
  return StyleSheet.create({
    card: {
      marginHorizontal: 10,
      marginTop: 10,
      marginBottom: 20,
      padding: 20,
      alignItems: 'center',
      borderWidth: 1,
      borderStyle: 'dashed',
      borderRadius: 14,
      borderColor: colors.qk_tertiaryInfoColor,
    },
    title: { ...text.figure, fontWeight: '500', textAlign: 'center' },
    subTitle: { ...text.label, marginTop: 14, textAlign: 'center' },
    row: {
      height: 50,
      flexDirection: 'row',
      alignItems: 'center',
      marginHorizontal: 10,
      paddingHorizontal: 20,
      borderRadius: 14,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    rowTitle: { ...text.value, flex: 1 },
    tiles: {
      flexDirection: 'row',
      flexWrap: 'wrap',
      gap: 10,
      paddingHorizontal: 10,
      paddingVertical: 20,
    },
    tip: { ...text.note, marginHorizontal: 16, marginTop: 12 },
  });
}
