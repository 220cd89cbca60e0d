import { StyleSheet, Text, View } from 'react-native';
import { NumberField } from '../../components/form/NumberField';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import type { DistributionLine } from './DistributionBill';

interface Props {
  lines: readonly DistributionLine[];
  /** Takes over how many have come, where that can be said of a line. */
  counterOf?: (line: DistributionLine) => ((num: number) => void) | undefined;
}

/** How many pieces come in which colour and size. */
export function SkuChips({ lines, counterOf }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.chips}>
      {lines.map((line) => {
        const { id, color, size, num } = line;
        const name = [color, size].filter(Boolean).join(' ');
        const count = counterOf?.(line);
        return (
          <View key={id} style={styles.chip}>
            <Text style={styles.name}>{name}</Text>
            {count ? (
              <NumberField
                title={`${name} ${t('quantity')}`}
                value={num}
                emptyToZero
                style={styles.field}
                onChange={count}
              />
            ) : (
              <Text style={styles.num}>{`×${num}`}</Text>
            )}
          </View>
        );
      })}
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    chips: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
    chip: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 4,
      paddingVertical: 4,
      paddingHorizontal: 8,
      borderRadius: 4,
      backgroundColor: colors.qk_primaryFillColor,
    },
    name: text.body,
    num: { ...text.body, color: colors.qk_primaryInfoColor, fontWeight: '500' },
    field: { width: 44 },
  });
}
