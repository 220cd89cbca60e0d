/*
 * Draws one group of shortcuts as a card: the title of the module on top and below it one
 * ShortcutRow for each of its items, wrapping onto further lines as needed.
 */
import { StyleSheet, Text, View } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { ShortcutRow } from './ShortcutRow';
import type { ShortcutModule } from './ShortcutStore';

export function ShortcutCard({ item }: { item: ShortcutModule }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  // The title of a shortcut is its React key, so two items of one module must not have the same
  // title.
  return (
    <View style={styles.card}>
      <Text role="heading" style={styles.title}>
        {item.title}
      </Text>
      <View style={styles.items}>
        {item.items.map((shortcut) => (
          <ShortcutRow key={shortcut.title} item={shortcut} />
        ))}
      </View>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    card: {
      paddingVertical: 16,
      borderRadius: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    title: { ...text.heading, textAlign: 'center' },
    items: { flexDirection: 'row', flexWrap: 'wrap', marginTop: 8 },
  });
}
