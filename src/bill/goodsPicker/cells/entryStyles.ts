import { StyleSheet } from 'react-native';
import { FontType } from '../../../components/theme/FontType';
import { ScreenScale } from '../../../components/theme/ScreenScale';
import type { Theme } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';

/** The rows below picked goods, in which their price and quantity are typed. */
export function getEntryStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  const small = ScreenScale.font(FontType.smallTitle);
  return StyleSheet.create({
    swipe: { width: '100%' },
    row: {
      width: '100%',
      height: 44 * ScreenScale.heightScale(),
      flexDirection: 'row',
      alignItems: 'center',
      gap: 8,
      paddingLeft: 16,
      paddingRight: 16,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    title: { ...text.body, color: colors.qk_primaryInfoColor },
    space: { flex: 1 },
    field: { width: 80 },
    discount: {
      paddingHorizontal: 8,
      borderRadius: 9,
      overflow: 'hidden',
      lineHeight: 18,
      fontSize: small,
      color: '#fff',
      backgroundColor: colors.qk_greenTagColor,
    },
    badge: {
      minWidth: 20,
      paddingHorizontal: 6,
      borderRadius: 10,
      overflow: 'hidden',
      textAlign: 'center',
      lineHeight: 20,
      fontSize: small,
      color: colors.qk_orangeColor,
      backgroundColor: colors.qk_noticeBackgroundColor,
    },
    gift: { color: '#333', backgroundColor: colors.qk_yellowColor },
    note: { ...text.note, paddingHorizontal: 16, paddingBottom: 8, color: colors.qk_primaryColor },
    stepper: { marginLeft: 8 },
  });
}
