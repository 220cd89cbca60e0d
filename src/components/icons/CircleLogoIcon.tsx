import { type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import { useTheme } from '../theme/ThemeKit';
import { IconFont } from './IconFont';

const SIDE = 80;

const sideOf = (length: unknown) => (typeof length === 'number' ? length : SIDE);

/** The product's mark in a disc; as large as the larger side of its style. */
export function CircleLogoIcon({ style = {} }: { style?: StyleProp<ViewStyle> }) {
  const { gradientColor } = useTheme().colors;
  const { width, height } = StyleSheet.flatten(style) ?? {};
  const side = Math.max(sideOf(width), sideOf(height));
  return (
    <IconFont
      circle
      name="Quillo"
      color="#FFF"
      size={side * 0.8}
      viewSize={side}
      backgroundColor={gradientColor}
      style={style}
    />
  );
}
