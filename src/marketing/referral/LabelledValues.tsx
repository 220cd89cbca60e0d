import { StyleSheet, Text, View } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';

interface Props {
  values: [label: string, value: string | number][];
  isHighlighted?: boolean;
}

/** Lines of a card, each a name with what it says. */
export function LabelledValues({ values, isHighlighted }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return values.map(([label, value]) => (
    <View key={label} style={styles.line}>
      <Text style={styles.label}>{label}</Text>
      <Text style={[styles.value, isHighlighted && styles.highlighted]}>{value}</Text>
    </View>
  ));
}

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    line: { flexDirection: 'row', gap: 12 },
    label: text.note,
    value: { ...text.body, flex: 1, textAlign: 'right' },
    highlighted: { fontWeight: '600', color: theme.colors.qk_primaryInfoColor },
  });
}
