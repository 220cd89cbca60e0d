/*
 * Draws a coloured bar with the given text, marked as an alert for screen readers and styled from
 * the current theme.
 */
import { StyleSheet, Text, View } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';

/** What is wrong with a step, at its top. */
export function AuthTopTip({ title }: { title: string }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.bar} accessibilityRole="alert">
      <Text style={styles.text}>{title}</Text>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  // The colour has to follow the spread of caption, so that it wins over any colour in that style.
  return StyleSheet.create({
    bar: {
      paddingVertical: 8,
      paddingHorizontal: 16,
      backgroundColor: colors.qk_noticeBackgroundColor,
    },
    text: { ...texts(theme).caption, color: colors.qk_redColor },
  });
}
