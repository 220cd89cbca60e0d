/*
 * Draws one choice as a pill whose look depends wholly on its props; the parent holds the choice
 * and changes it in onPress. A long title gets smaller letters and may take two lines, while the
 * pill keeps its height.
 */
import { StyleSheet, Text } from 'react-native';
import { widthInLetters } from '../../core/texts/widthInLetters';
import { Touchable } from '../form/Touchable';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';

interface Props {
  title: string;
  isChosen: boolean;
  onPress: () => void;
}

/** What fits beside two others in letters of the usual size; Chinese ones are twice as wide. */
const LONGEST = 9;

/**
 * The limit itself still counts as short. Four Chinese characters measure 8 and keep the usual
 * size; five measure 10 and turn small.
 */
const isLong = (title: string) => widthInLetters(title) > LONGEST;

/** A quick choice of the filter panel. */
export function Chip({ title, isChosen, onPress }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <Touchable
      hitSlop={6}
      style={[styles.chip, isChosen && styles.chosen]}
      accessibilityRole="button"
      aria-selected={isChosen}
      aria-pressed={isChosen}
      onPress={onPress}
    >
      <Text
        style={[styles.text, isLong(title) && styles.long, isChosen && styles.chosenText]}
        numberOfLines={2}
      >
        {title}
      </Text>
    </Touchable>
  );
}

/**
 * Two small lines take 2 × 14 = 28, which fits into the 30 left between the borders of a pill 32
 * high. The long style repeats the plain colour after spreading the caption, and chosenText comes
 * last in the list of styles, so a chosen long title is still red.
 */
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
    text: { ...text.body, textAlign: 'center', color: colors.qk_primaryInfoColor },
    long: {
      ...text.caption,
      lineHeight: 14,
      color: colors.qk_primaryInfoColor,
    },
    chosenText: { color: colors.qk_redColor },
  });
}
