import { StyleSheet } from 'react-native';
import { ScreenScale } from '../../components/theme/ScreenScale';
import type { Theme } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';

/** The rows of the ways to pay. */
export function payingRowStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  const margin = ScreenScale.marginScale();
  const height = ScreenScale.heightScale();
  return StyleSheet.create({
    row: {
      minHeight: 52 * height,
      flexDirection: 'row',
      alignItems: 'center',
      paddingRight: 16,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    /** Behind a row that money goes to. */
    paying: { ...StyleSheet.absoluteFill, backgroundColor: `${colors.qk_primaryColor}14` },
    /** Up to the amount: whoever taps beside the name means it, too. */
    left: {
      flexGrow: 1,
      flexShrink: 1,
      minHeight: 44 * height,
      flexDirection: 'row',
      alignItems: 'center',
      paddingLeft: 16,
    },
    /** Of a row without an icon. */
    plainTitle: { ...text.value, paddingLeft: 16 },
    title: { ...text.value, flexShrink: 1, marginLeft: 15 * margin },
    /** Beside a switch. */
    words: {
      flex: 1,
      minHeight: 44 * height,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
    },
    switchCaption: { ...text.body, marginRight: 8 * margin, color: colors.qk_tertiaryInfoColor },
    value: {
      flexBasis: 120 * margin,
      flexShrink: 100,
      minWidth: 72,
      height: 44 * height,
    },
    /** A short word, as large as a finger. */
    press: { alignSelf: 'stretch', minWidth: 44, alignItems: 'center', justifyContent: 'center' },
    link: { ...text.note, color: colors.qk_primaryColor },
  });
}
