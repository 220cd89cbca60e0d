/*
 * Draws a white glyph on a rounded gradient square. With isPlain the theme's gradient gives way to
 * translucent white, for a background that is coloured already.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { IconFont } from '../../components/icons/IconFont';
import { useTheme } from '../../components/theme/ThemeKit';

/** The product's sign. */
export function BrandMark({ size, isPlain }: { size: number; isPlain?: boolean }) {
  const { gradientColor } = useTheme().colors;
  // Everything follows the size: 56 gives corners of 14.56 and a glyph of 32.48.
  const box = {
    width: size,
    height: size,
    borderRadius: size * 0.26,
    alignItems: 'center',
    justifyContent: 'center',
  } as const;
  return (
    <LinearGradient
      colors={isPlain ? ['#ffffff30', '#ffffff18'] : gradientColor.colors}
      start={{ x: 0, y: 0 }}
      end={{ x: 1, y: 1 }}
      style={box}
    >
      <IconFont name="Quillo" size={size * 0.58} color="#ffffff" />
    </LinearGradient>
  );
}
