import { StyleSheet } from 'react-native';
import { FontType } from '../../components/theme/FontType';
import { ScreenScale } from '../../components/theme/ScreenScale';
import type { Theme } from '../../components/theme/ThemeKit';

/** The rows of the ways to pay. */
export function payingRowStyles({ colors }: Theme) {
  const margin = ScreenScale.marginScale();
  const height = ScreenScale.heightScale();
  return StyleSheet.create({
    row: {
      minHeight: 52 * height,
      flexDirection: 'row',
      alignItems: 'center',
      paddingRight: 19 * margin,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    left: {
      flexShrink: 1,
      minHeight: 44 * height,
      flexDirection: 'row',
      alignItems: 'center',
      paddingLeft: 25 * margin,
    },
    /** Of a row without an icon. */
    plainTitle: {
      paddingLeft: 25 * margin,
      fontSize: ScreenScale.font(FontType.inputTitle),
      color: colors.qk_primaryInfoColor,
    },
    title: {
      flexShrink: 1,
      marginLeft: 15 * margin,
      fontSize: ScreenScale.font(FontType.inputTitle),
      color: colors.qk_primaryInfoColor,
    },
    switchArea: {
      flex: 1,
      minHeight: 35 * height,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'flex-end',
    },
    switchCaption: {
      marginRight: 8 * margin,
      fontSize: ScreenScale.font(FontType.subTitle),
      color: colors.qk_tertiaryInfoColor,
    },
    value: { flex: 1, minWidth: 72, height: 44 * height, textAlign: 'right' },
    link: {
      marginLeft: 10,
      fontSize: 13,
      lineHeight: 18,
      color: colors.qk_orangeColor,
    },
  });
}
