/*
 * Gives the navigation header the colours of a dark bar; the caller's props are spread last, so a
 * page can replace any of these defaults.
 */
import type { ComponentProps } from 'react';
import { useTheme } from '../../components/theme/ThemeKit';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';

/** The dark bar above a bill that is being made. */
export function BillEditorHeader(props: ComponentProps<typeof NavigationHeaderWithRoute>) {
  const { colors } = useTheme();
  return (
    <NavigationHeaderWithRoute
      backgroundColor={colors.chromeColor}
      themeStyle="light-content"
      titleItemTextStyle={{ color: colors.qk_depthBgInfoColor }}
      {...props}
    />
  );
}
