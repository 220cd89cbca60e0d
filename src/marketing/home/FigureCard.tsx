import { StyleSheet, Text, View } from 'react-native';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { FittingText } from '../../platform/FittingText';
import type { Figure } from './MarketingHomeStore';

interface Props {
  title: string;
  figures: Figure[];
  onPress: () => void;
}

/** The figures of one area, which a press opens. */
export function FigureCard({ title, figures, onPress }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <DebouncedTouchable
      style={[styles.card, figures.length > 2 && styles.wide]}
      accessibilityRole="button"
      onPress={onPress}
    >
      <Text style={styles.title}>{title}</Text>
      <View style={styles.figures}>
        {figures.map((figure) => (
          <View key={figure.title} style={styles.figure}>
            <FittingText style={styles.value}>{figure.value}</FittingText>
            <FittingText style={styles.name} numberOfLines={2}>
              {figure.title}
            </FittingText>
          </View>
        ))}
      </View>
    </DebouncedTouchable>
  );
}

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    card: {
      flexGrow: 1,
      flexBasis: '45%',
      padding: 12,
      gap: 10,
      borderRadius: 12,
      backgroundColor: theme.colors.qk_secondaryBackgroundColor,
    },
    wide: { flexBasis: '100%' },
    title: text.label,
    figures: { flexDirection: 'row', gap: 8 },
    figure: { flex: 1, gap: 2 },
    value: text.figure,
    name: text.caption,
  });
}
