/*
 * Draws a small outlined button with one text, coloured from the theme, with a greyer border and
 * text when it is quiet.
 */
import { StyleSheet, Text } from 'react-native';
import { DebouncedTouchable } from '../components/form/DebouncedTouchable';
import { type Theme, useTheme, withPropsStyles } from '../components/theme/ThemeKit';
import { texts } from '../components/theme/texts';

interface Props {
  text: string;
  onPress: () => void;
  /** For what is done seldom. */
  isQuiet?: boolean;
}

/** The small button at the end of a row. */
export function PillButton({ text, onPress, isQuiet }: Props) {
  // The quiet styles come second in each array, so they override only the colours and leave size
  // and shape as they are.
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <DebouncedTouchable
      role="button"
      hitSlop={8}
      style={[styles.button, isQuiet && styles.quiet]}
      onPress={onPress}
    >
      <Text style={[styles.text, isQuiet && styles.quietText]}>{text}</Text>
    </DebouncedTouchable>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  // A radius of 15 is half the height of 30, which makes the ends round; the hit slop of 8 on each
  // side raises the touchable height to 46.
  return StyleSheet.create({
    button: {
      height: 30,
      justifyContent: 'center',
      paddingHorizontal: 12,
      borderRadius: 15,
      borderWidth: 1,
      borderColor: colors.qk_primaryColor,
    },
    text: { ...texts(theme).note, color: colors.qk_primaryColor },
    quiet: { borderColor: colors.qk_secondaryButtonBorderColor },
    quietText: { color: colors.qk_secondaryInfoColor },
  });
}
