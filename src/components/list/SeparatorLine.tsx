/*
 * Draws a full-width strip, coloured by the theme or see-through.
 */
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { useTheme } from '../theme/ThemeKit';

interface Props {
  height?: number;
  /** A gap instead of a line. */
  transparent?: boolean;
  style?: StyleProp<ViewStyle>;
}

export function SeparatorLine({ height = 1, transparent = false, style }: Props) {
  const { colors } = useTheme();
  const backgroundColor = transparent ? 'transparent' : colors.qk_primarySeparatorColor;
  // `height` comes last and so wins over one in `style`, which may still replace width and colour.
  return <View style={[{ width: '100%', backgroundColor }, style, { height }]} />;
}
