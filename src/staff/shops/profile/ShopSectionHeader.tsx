import { StyleSheet, Text, View } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';

/** Above a group of rows in the shop's record. */
export function ShopSectionHeader({ title, description }: { title: string; description?: string }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.row}>
      <Text style={styles.title}>{title}</Text>
      {description ? <Text style={styles.description}>{`(${description})`}</Text> : null}
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      height: 50,
      maxWidth: '100%',
      flexDirection: 'row',
      alignItems: 'center',
      gap: 6,
      paddingHorizontal: 16,
    },
    title: { ...text.value, fontWeight: '700' },
    description: { ...text.note, flexShrink: 1, color: colors.qk_tertiaryInfoColor },
  });
}
