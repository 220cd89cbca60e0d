/*
 * Draws a round, half-transparent button with an icon above its title, and passes presses on
 * through a debounced touchable. The title is also what a screen reader announces.
 */
import type { ComponentProps } from 'react';
import { StyleSheet, Text } from 'react-native';
import { DebouncedTouchable } from '../form/DebouncedTouchable';
import { IconFont } from '../icons/IconFont';
import { ScreenScale } from '../theme/ScreenScale';

interface Props {
  /**
   * Taken from IconFont itself, so a name that it doesn't accept fails type checking.
   */
  icon: ComponentProps<typeof IconFont>['name'];
  title: string;
  onPress: () => void;
}

/** A round button over the picture of the camera. */
export function CameraButton({ icon, title, onPress }: Props) {
  return (
    <DebouncedTouchable
      style={styles.button}
      accessibilityRole="button"
      accessibilityLabel={title}
      onPress={onPress}
    >
      <IconFont name={icon} size={20} color="#FFF" />
      <Text style={styles.title}>{title}</Text>
    </DebouncedTouchable>
  );
}

/**
 * The radius is half of 56, which makes the square a circle.
 */
const styles = StyleSheet.create({
  button: {
    width: 56,
    height: 56,
    borderRadius: 28,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: '#00000033',
  },
  title: { fontSize: ScreenScale.fontSize(13), color: '#FFF' },
});
