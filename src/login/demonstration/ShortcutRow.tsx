/*
 * Draws one shortcut as an icon above its title and opens its screen on a tap. Route and params
 * come unchanged from the item, so a new shortcut needs only an entry in ShortcutStore.
 */
import { StyleSheet, Text } from 'react-native';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { IconFont } from '../../components/icons/IconFont';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { navigationRef } from '../../navigation/navigationRef';
import type { ShortcutItem } from './ShortcutStore';

export function ShortcutRow({ item }: { item: ShortcutItem }) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  // Navigation goes through navigationRef, so the row needs no navigation prop from the card.
  return (
    <DebouncedTouchable
      accessibilityRole="button"
      style={styles.item}
      onPress={() => navigationRef.navigate(item.route, item.params)}
    >
      <IconFont
        name={item.icon}
        size={24}
        viewSize={48}
        radius={14}
        color={colors.qk_primaryColor}
        backgroundColor={colors.qk_tertiaryNoticeBackgroundColor}
      />
      <Text style={styles.title}>{item.title}</Text>
    </DebouncedTouchable>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  // Four items share a line from a width of 320 on. At 300 a quarter would be 75, minWidth raises
  // it to 80, and only three fit.
  return StyleSheet.create({
    item: { width: '25%', minWidth: 80, alignItems: 'center', gap: 8, paddingVertical: 12 },
    title: { ...text.note, textAlign: 'center', color: colors.qk_secondaryInfoColor },
  });
}
