import { StyleSheet } from 'react-native';
import { ScreenScale } from '../theme/ScreenScale';
import type { Theme } from '../theme/ThemeKit';
import { texts } from '../theme/texts';

/** The common look of form rows: a title, a value at the right and an arrow. */
export function formRowStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  const margin = ScreenScale.marginScale();
  return StyleSheet.create({
    row: {
      minHeight: 44 * ScreenScale.heightScale(),
      flexDirection: 'row',
      alignItems: 'center',
      paddingLeft: 16,
      paddingRight: 16,
      paddingVertical: 10 * margin,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    title: text.label,
    value: { ...text.value, flex: 1, textAlign: 'right' },
    placeholder: {
      ...text.value,
      flex: 1,
      textAlign: 'right',
      color: colors.qk_quaternaryInfoColor,
    },
    arrow: { marginLeft: 9 * margin },
  });
}
