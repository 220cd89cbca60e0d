/*
 * Draws a title with a subtitle below it, both styled from the current theme through getStyles.
 */
import { StyleSheet, Text, View } from 'react-native';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';

/** The head of a step. */
export function AuthTitleView({ title, subTitle }: { title: string; subTitle: string }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.head}>
      <Text style={styles.title}>{title}</Text>
      <Text style={styles.subTitle}>{subTitle}</Text>
    </View>
  );
}

function getStyles(theme: Theme) {
  const text = texts(theme);
  // The fontSize stands after the spread of text.title, so the scaled 28 replaces any size that
  // style brings.
  return StyleSheet.create({
    head: { padding: 20, gap: 6 },
    title: { ...text.title, fontSize: ScreenScale.fontSize(28) },
    subTitle: text.body,
  });
}
