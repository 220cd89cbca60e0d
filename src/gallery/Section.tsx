import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../components/theme/ThemeKit';

interface Props {
  title: string;
  children: ReactNode;
  style?: StyleProp<ViewStyle>;
}

/** A titled card of the gallery. */
export function Section({ title, children, style }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.section}>
      <Text style={styles.title}>{title}</Text>
      <View style={[styles.card, style]}>{children}</View>
    </View>
  );
}

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    section: { marginHorizontal: 16, marginTop: 16 },
    title: { marginBottom: 8, fontSize: 13, color: colors.qk_tertiaryInfoColor },
    card: {
      padding: 16,
      borderRadius: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
      ...colors.listShadow,
    },
  });
}
