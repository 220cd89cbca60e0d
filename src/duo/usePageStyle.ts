import { StyleSheet } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../components/theme/ThemeKit';

/** Fills its place with the background that all pages have. */
export const usePageStyle = () => withPropsStyles(useTheme(), getStyles).page;

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: colors.qk_primaryBackgroundColor },
  });
}
