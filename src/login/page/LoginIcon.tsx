import { IconFont, type IconFontProps } from '../../components/icons/IconFont';
import { useTheme } from '../../components/theme/ThemeKit';

/** The glyph of a way to log in, in a bordered circle. */
export function LoginIcon({ config }: { config: IconFontProps }) {
  const { colors, isDark } = useTheme();
  return (
    <IconFont
      {...config}
      color={isDark ? colors.qk_secondaryInfoColor : config.color}
      style={{ borderWidth: 1, borderColor: colors.qk_secondaryButtonBorderColor }}
    />
  );
}
