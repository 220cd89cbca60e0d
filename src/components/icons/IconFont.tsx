import { LinearGradient } from 'expo-linear-gradient';
import { memo } from 'react';
import { type StyleProp, StyleSheet, type TextStyle, View, type ViewStyle } from 'react-native';
import type { Gradient } from '../theme/ThemeKit';
import { IconFontSet, type IconName } from './IconFontSet';

export interface IconFontProps {
  name: IconName;
  size?: number;
  color?: string;
  style?: StyleProp<ViewStyle>;
  /** Side of a box with the glyph in its middle. */
  viewSize?: number;
  circle?: boolean;
  /** Corner radius of a box that isn't a circle. */
  radius?: number;
  backgroundColor?: string | Gradient;
}

/** A glyph of the icon font, on request in a coloured box or disc. */
export const IconFont = memo(function IconFont(props: IconFontProps) {
  const { name, size, color, style, viewSize, circle, radius, backgroundColor } = props;
  if (!viewSize && !circle && !radius && !backgroundColor) {
    return (
      <IconFontSet name={name} size={size} color={color} style={style as StyleProp<TextStyle>} />
    );
  }

  const side = viewSize ?? size;
  const box = [
    styles.box,
    { width: side, height: side, borderRadius: circle && side ? side / 2 : radius },
    style,
  ];
  const glyph = <IconFontSet name={name} size={size} color={color} />;
  if (typeof backgroundColor === 'object') {
    return (
      <LinearGradient {...backgroundColor} style={box}>
        {glyph}
      </LinearGradient>
    );
  }
  return <View style={[box, { backgroundColor }]}>{glyph}</View>;
});

const styles = StyleSheet.create({
  box: { alignItems: 'center', justifyContent: 'center', overflow: 'hidden' },
});
