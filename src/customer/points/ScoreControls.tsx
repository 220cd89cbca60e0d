import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';

export const getScoreControlBorderColor = ({ colors }: Theme) =>
  colors.qk_secondaryButtonBorderColor;

/** The card that holds one rule. */
export function ScoreGroup({ children }: { children: ReactNode }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return <View style={styles.group}>{children}</View>;
}

interface RatioProps {
  leftTitle: string;
  rightTitle: string;
  left: ReactNode;
  right: ReactNode;
  centered?: boolean;
}

/** So much of one thing for so much of another. */
export function ScoreRatio({ leftTitle, rightTitle, left, right, centered }: RatioProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const side = (title: string, value: ReactNode) => (
    <View style={[styles.side, centered && styles.centered]}>
      <Text style={styles.caption}>{title}</Text>
      {value}
    </View>
  );
  return (
    <View style={styles.ratio}>
      {side(leftTitle, left)}
      <Text style={styles.equals}>=</Text>
      {side(rightTitle, right)}
    </View>
  );
}

interface ValueProps {
  value: number | string;
  unit: string;
  centered?: boolean;
}

export function ScoreValue({ value, unit, centered }: ValueProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <Text style={[styles.value, centered && styles.centeredText]}>
      {value}
      <Text style={styles.caption}>{` ${unit}`}</Text>
    </Text>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    group: {
      marginTop: 10,
      marginHorizontal: 12,
      padding: 14,
      gap: 12,
      borderRadius: 8,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    ratio: { flexDirection: 'row', alignItems: 'center', gap: 10 },
    side: { flex: 1, gap: 6 },
    centered: { alignItems: 'center' },
    centeredText: { textAlign: 'center' },
    caption: text.note,
    equals: text.value,
    value: text.amount,
  });
}
