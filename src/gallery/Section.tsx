/*
 * Draws a title above a rounded card that holds the children, with text style, colors and shadow
 * taken from the current theme.
 */
import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../components/theme/ThemeKit';
import { texts } from '../components/theme/texts';

interface Props {
  title: string;
  children: ReactNode;
  style?: StyleProp<ViewStyle>;
}

/** A titled card of the gallery. */
export function Section({ title, children, style }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  // The caller's style follows the card's own in the array, so it can add a gap or override the
  // padding.
  return (
    <View style={styles.section}>
      <Text style={styles.title}>{title}</Text>
      <View style={[styles.card, style]}>{children}</View>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    section: { marginHorizontal: 16, marginTop: 16 },
    title: { ...text.note, marginBottom: 8 },
    card: {
      padding: 16,
      borderRadius: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
      ...colors.listShadow,
    },
  });
}
