import { StyleSheet, Text, View } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import type { DistributionLine } from './DistributionBill';

/** How many pieces come in which colour and size. */
export function SkuChips({ lines }: { lines: readonly DistributionLine[] }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.chips}>
      {lines.map(({ id, color, size, num }) => (
        <Text key={id} style={styles.chip}>
          {[color, size].filter(Boolean).join(' ')}
          <Text style={styles.num}>{` ×${num}`}</Text>
        </Text>
      ))}
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    chips: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
    chip: {
      ...text.body,
      paddingVertical: 4,
      paddingHorizontal: 8,
      borderRadius: 4,
      overflow: 'hidden',
      backgroundColor: colors.qk_primaryFillColor,
    },
    num: { color: colors.qk_primaryInfoColor, fontWeight: '500' },
  });
}
