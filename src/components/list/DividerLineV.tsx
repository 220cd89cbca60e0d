import { type StyleProp, View, type ViewStyle } from 'react-native';
import { useTheme } from '../theme/ThemeKit';

interface Props {
  width?: number;
  /** Only keeps the room. */
  transparent?: boolean;
  style?: StyleProp<ViewStyle>;
}

/** A line between things that stand side by side. */
export function DividerLineV({ width = 1, transparent, style }: Props) {
  const { qk_primarySeparatorColor } = useTheme().colors;
  const backgroundColor = transparent ? 'transparent' : qk_primarySeparatorColor;
  return <View style={[{ width, alignSelf: 'stretch', backgroundColor }, style]} />;
}
