import type { ReactNode } from 'react';
import {
  Image,
  type ImageSourcePropType,
  type Insets,
  type StyleProp,
  StyleSheet,
  type ViewStyle,
} from 'react-native';
import { Touchable } from './Touchable';

interface Props {
  imgSource?: ImageSourcePropType;
  /** Drawn in place of the picture. */
  iconView?: ReactNode;
  accessibilityLabel?: string;
  onPress: () => void;
  onLongPress?: () => void;
  hitSlop?: Insets;
  style?: StyleProp<ViewStyle>;
  disabled?: boolean;
  focusable?: boolean;
}

/** A picture or glyph to press. */
export function ImageButton({ imgSource, iconView, style, ...touch }: Props) {
  return (
    <Touchable {...touch} style={[styles.button, style]} accessibilityRole="button">
      {iconView ?? (imgSource ? <Image source={imgSource} /> : null)}
    </Touchable>
  );
}

const styles = StyleSheet.create({ button: { justifyContent: 'center' } });
