import {
  type StyleProp,
  StyleSheet,
  Text,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native';
import { type Theme, useTheme } from '../theme/ThemeKit';

/** The theme's colour for each kind of state. */
export const statusColors = {
  success: 'qk_greenTagColor',
  warning: 'qk_yellowTagColor',
  error: 'qk_redTagColor',
  info: 'qk_blueTagColor',
  default: 'qk_grayTagColor',
  orange: 'qk_orangeTagColor',
} as const satisfies Record<string, keyof Theme['colors']>;

export type StatusTone = keyof typeof statusColors;

export interface StatusTagProps {
  text: string;
  status?: string;
  /** As #RRGGBB, in place of the status's own. */
  color?: string;
  bgOpacity?: number;
  containerStyle?: StyleProp<ViewStyle>;
  textStyle?: StyleProp<TextStyle>;
}

/** A word about something's state, on a light ground of its own colour. */
export function StatusTag(props: StatusTagProps) {
  const { text, status = 'default', bgOpacity = 0.1 } = props;
  const { colors } = useTheme();
  const role = statusColors[status as StatusTone] ?? statusColors.default;
  const color = props.color ?? colors[role];
  const backgroundColor = withOpacity(color, bgOpacity);
  return (
    <View style={[styles.tag, { backgroundColor }, props.containerStyle]}>
      <Text style={[styles.text, { color }, props.textStyle]} numberOfLines={1}>
        {text}
      </Text>
    </View>
  );
}

export function withOpacity(color: string, opacity: number) {
  const parts = [1, 3, 5].map((at) => Number.parseInt(color.slice(at, at + 2), 16));
  return `rgba(${parts.join(', ')}, ${opacity})`;
}

const styles = StyleSheet.create({
  tag: {
    height: 26,
    maxWidth: '100%',
    borderRadius: 13,
    paddingHorizontal: 10,
    alignItems: 'center',
    justifyContent: 'center',
  },
  text: { fontSize: 13 },
});
