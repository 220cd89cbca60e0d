/*
 * Draws one tile, a figure above its title, that can be pressed as a tab. It keeps no state: the
 * parent says which tile is active and what a press does.
 */
import { StyleSheet, Text, TouchableOpacity } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { FittingText } from '../../platform/FittingText';

interface Props {
  /**
   * The active tile is disabled too, so pressing it again does not empty and reload the list that
   * is open.
   */
  isActive: boolean;
  title?: string;
  /**
   * Only undefined becomes an empty text; a figure of 0 is drawn as 0.
   */
  value?: string | number;
  onPress: () => void;
}

/** A figure of the goods, and the list behind it. Three of them fill a row. */
export function StatisticalDashboardItem({ isActive, title = '', value = '', onPress }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <TouchableOpacity
      style={styles.tile}
      accessibilityRole="tab"
      aria-selected={isActive}
      disabled={isActive}
      onPress={onPress}
    >
      <FittingText style={[styles.value, isActive && styles.activeValue]}>
        {String(value)}
      </FittingText>
      <Text style={[styles.title, isActive && styles.active]}>{title}</Text>
    </TouchableOpacity>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  // Used for the figure and the title, so both take the same colour when active.
  const active = { color: colors.qk_primaryColor };
  return StyleSheet.create({
    tile: { width: '32%', minHeight: 60, alignItems: 'center', justifyContent: 'center', gap: 4 },
    value: { ...text.heading, textAlign: 'center' },
    activeValue: { ...active, fontSize: text.title.fontSize },
    title: text.caption,
    active,
  });
}
