import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import type { Gradient } from '../theme/ThemeKit';
import { IconFont } from './IconFont';
import type { IconName } from './IconFontSet';

interface Props {
  name: IconName;
  backgroundColor: Gradient | string;
  viewSize?: number;
  showShadow?: boolean;
  style?: StyleProp<ViewStyle>;
}

/** The round icon of a function. */
export function FuncIcon({ viewSize = 44, showShadow = true, style, ...icon }: Props) {
  return (
    <View style={[showShadow && styles.shadow, { borderRadius: viewSize / 2 }, style]}>
      <IconFont {...icon} circle viewSize={viewSize} size={viewSize * 0.54} color="#FFFFFF" />
    </View>
  );
}

const styles = StyleSheet.create({
  shadow: { boxShadow: '0 2px 6px #0000001f' },
});
