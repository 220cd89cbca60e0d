/*
 * Draws a pill-shaped button with a plain and a primary look, both from the theme's palette. It
 * keeps no state and leaves the press to its caller.
 */
import { StyleSheet, Text } from 'react-native';
import { Touchable } from '../../../components/form/Touchable';
import { ScreenScale } from '../../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { palette } from '../../chat/palette';

interface Props {
  label: string;
  primary?: boolean;
  onPress: () => void;
}

/**
 * The primary styles stand last in each array, so they override the plain colours and leave size
 * and shape alone.
 */
export function SmallButton({ label, primary, onPress }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <Touchable
      role="button"
      hitSlop={6}
      style={[styles.button, primary && styles.primary]}
      onPress={onPress}
    >
      <Text style={[styles.label, primary && styles.primaryLabel]}>{label}</Text>
    </Touchable>
  );
}

/**
 * A radius of 16 is half the height of 32, which rounds the ends fully; the hitSlop of 6 asks for
 * a touch area 44 high.
 */
function getStyles(theme: Theme) {
  const colors = palette(theme);
  return StyleSheet.create({
    button: {
      height: 32,
      justifyContent: 'center',
      paddingHorizontal: 14,
      borderRadius: 16,
      backgroundColor: colors.fill,
    },
    primary: { backgroundColor: colors.bubbleUser },
    label: { fontSize: ScreenScale.fontSize(13), color: colors.textSecondary },
    primaryLabel: { color: colors.bubbleUserText },
  });
}
