/*
 * Draws a message as a small centred pill in the MONO font, without any state of its own.
 */
import { StyleSheet, Text, View } from 'react-native';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { MONO } from '../../platform/monospace';
import { palette } from './palette';

/** What the application itself says in a talk. */
export function SystemNote({ text }: { text: string }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.pill}>
      <Text style={styles.text}>{text}</Text>
    </View>
  );
}

/**
 * The pill's alignSelf shrinks it to its text and centres it, where a column would by default
 * stretch it to the full width.
 */
function getStyles(theme: Theme) {
  const colors = palette(theme);
  return StyleSheet.create({
    pill: {
      alignSelf: 'center',
      paddingHorizontal: 12,
      paddingVertical: 5,
      borderRadius: 12,
      backgroundColor: colors.fill,
    },
    text: {
      fontFamily: MONO,
      fontSize: ScreenScale.fontSize(12),
      textAlign: 'center',
      color: colors.textSecondary,
    },
  });
}
