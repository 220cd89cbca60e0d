/*
 * Draws a card of labelled figures in a bordered panel with a coloured bar at its left edge,
 * taking colours from the theme and text sizes from the screen scale.
 */
import { StyleSheet, Text, View } from 'react-native';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { captioned } from '../../core/texts/punctuation';
import { palette } from '../chat/palette';
import type { Card } from './assistantTypes';

/** Figures that belong to an answer. */
export function CardView({ card: { title, rows } }: { card: Card }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  // A card without rows draws nothing, not even its title. The styles are fetched before this
  // return.
  if (!rows.length) return null;
  // A label is captioned only if a value follows it; alone it stays plain text. The value is
  // nested in the row's text, so both flow and wrap as one.
  return (
    <View style={styles.card}>
      <View style={styles.accent} />
      {!!title && <Text style={styles.title}>{title}</Text>}
      {rows.map(({ label, value }, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: rows may read the same
        <Text key={index} selectable style={styles.row}>
          {label && value ? captioned(label) : label}
          <Text style={styles.value}>{value}</Text>
        </Text>
      ))}
    </View>
  );
}

function getStyles(theme: Theme) {
  const colors = palette(theme);
  const size = ScreenScale.fontSize;
  // The bar lies outside the layout, 3 wide, so `paddingLeft` of 18 leaves 15 between it and the
  // text. `overflow` cuts its ends to the rounded corners.
  return StyleSheet.create({
    card: {
      minHeight: 56,
      gap: 4,
      paddingVertical: 12,
      paddingLeft: 18,
      paddingRight: 14,
      borderRadius: 12,
      overflow: 'hidden',
      borderWidth: StyleSheet.hairlineWidth,
      borderColor: colors.panelBorder,
      backgroundColor: colors.panel,
    },
    accent: {
      position: 'absolute',
      left: 0,
      top: 0,
      bottom: 0,
      width: 3,
      backgroundColor: colors.primary,
    },
    title: { marginBottom: 2, fontSize: size(15), fontWeight: '600', color: colors.text },
    row: { fontSize: size(14), lineHeight: size(21), color: colors.textSecondary },
    value: { fontWeight: '500', color: colors.text },
  });
}
