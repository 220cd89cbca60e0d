/*
 * Draws a strip with a dot and the given text in the palette's toast colours; it holds no state,
 * so the parent decides when it appears and goes.
 */
import { StyleSheet, Text, View } from 'react-native';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { palette } from '../chat/palette';

/** Tells of an answer in a conversation that isn't open. */
export function CrossTabNotice({ text }: { text: string }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View role="status" style={styles.strip}>
      <View style={styles.dot} />
      <Text style={styles.text}>{text}</Text>
    </View>
  );
}

/**
 * The text takes the width left beside the dot, so a long one wraps inside the strip instead of
 * running past its edge.
 */
function getStyles(theme: Theme) {
  const colors = palette(theme);
  return StyleSheet.create({
    strip: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 8,
      marginHorizontal: 16,
      marginTop: 8,
      paddingHorizontal: 14,
      paddingVertical: 10,
      borderRadius: 10,
      backgroundColor: colors.toast,
    },
    dot: { width: 6, height: 6, borderRadius: 3, backgroundColor: colors.toastDot },
    text: { flex: 1, fontSize: ScreenScale.fontSize(13), color: colors.toastText },
  });
}
