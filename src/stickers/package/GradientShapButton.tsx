/*
 * A throttled button with its title over a gradient. The shared theme gives the looks, and the
 * caller's `gradient` and `style` come after it, so they win.
 */
import { LinearGradient } from 'expo-linear-gradient';
import type { ComponentProps } from 'react';
import { StyleSheet, Text } from 'react-native';
import { ThrottleButton, type ThrottleButtonProps } from './ThrottleButton';
import { useTouchStickerThemedStyle } from './useTouchSticker';

interface Props extends ThrottleButtonProps {
  title: string;
  gradient?: ComponentProps<typeof LinearGradient>;
}

export function GradientShapButton({ title, gradient, style, ...others }: Props) {
  const { common } = useTouchStickerThemedStyle();
  const { container, title: caption } = common.gradientShapButton;
  // The gradient comes before the text and so lies beneath it. `absoluteFill` stands last and
  // takes it out of the layout, whatever `gradient` brings.
  return (
    <ThrottleButton {...others} style={[container, style]}>
      <LinearGradient {...common.gradient} {...gradient} style={StyleSheet.absoluteFill} />
      <Text style={caption}>{title}</Text>
    </ThrottleButton>
  );
}
