import { StyleSheet, Text, View } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import type { ShortcutModule } from './ShortcutStore';
import { ShotcutItem } from './ShotcutItem';

export function ShortcutCard({ item }: { item: ShortcutModule }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.card}>
      <Text role="heading" style={styles.title}>
        {item.title}
      </Text>
      <View style={styles.items}>
        {item.items.map((shortcut) => (
          <ShotcutItem key={shortcut.title} item={shortcut} />
        ))}
      </View>
    </View>
  );
}

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    card: {
      paddingVertical: 16,
      borderRadius: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    title: {
      textAlign: 'center',
      fontSize: 16,
      fontWeight: '600',
      color: colors.qk_primaryInfoColor,
    },
    items: { flexDirection: 'row', flexWrap: 'wrap', marginTop: 8 },
  });
}
