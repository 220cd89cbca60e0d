import { StyleSheet, Text, TouchableOpacity } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';

interface Props {
  title: string;
  isChosen: boolean;
  onPress: () => void;
}

/** A quick choice of the filter panel. */
export function Chip({ title, isChosen, onPress }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <TouchableOpacity
      style={[styles.chip, isChosen && styles.chosen]}
      accessibilityRole="button"
      aria-selected={isChosen}
      aria-pressed={isChosen}
      onPress={onPress}
    >
      <Text style={[styles.text, isChosen && styles.chosenText]} numberOfLines={1}>
        {title}
      </Text>
    </TouchableOpacity>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    chip: {
      width: '92%',
      maxWidth: 160,
      height: 32,
      borderRadius: 18,
      borderWidth: 1,
      borderColor: colors.qk_tertiarySeparatorColor,
      backgroundColor: colors.qk_tertiarySeparatorColor,
      alignItems: 'center',
      justifyContent: 'center',
      paddingHorizontal: 4,
    },
    chosen: { borderColor: colors.qk_redColor, backgroundColor: 'transparent' },
    text: { ...text.body, color: colors.qk_primaryInfoColor },
    chosenText: { color: colors.qk_redColor },
  });
}
