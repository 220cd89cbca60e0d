/*
 * A titled button that hands all other props to `Touchable`, after the role, so a caller can set
 * another `accessibilityRole`.
 */
import type { ComponentProps } from 'react';
import { type StyleProp, Text, type TextStyle } from 'react-native';
import { Touchable } from '../../components/form/Touchable';

interface ShapButtonProps extends ComponentProps<typeof Touchable> {
  title: string;
  textStyle?: StyleProp<TextStyle>;
}

export const ShapButton = ({ title, textStyle, ...others }: ShapButtonProps) => (
  <Touchable accessibilityRole="button" {...others}>
    <Text style={textStyle}>{title}</Text>
  </Touchable>
);
