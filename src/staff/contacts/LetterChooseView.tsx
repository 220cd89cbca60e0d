import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';

interface Props {
  letters: string[];
  onChoose: (index: number) => void;
}

/** The letters at the edge of a long list of names. */
export function LetterChooseView({ letters, onChoose }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  if (!letters.length) return null;
  return (
    <View style={styles.strip}>
      {letters.map((letter, index) => (
        <TouchableOpacity
          key={letter}
          style={styles.cell}
          accessibilityRole="button"
          onPress={() => onChoose(index)}
        >
          <Text style={styles.letter}>{letter}</Text>
        </TouchableOpacity>
      ))}
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors, isDark } = theme;
  return StyleSheet.create({
    strip: {
      position: 'absolute',
      top: 0,
      right: 0,
      bottom: 0,
      width: 24,
      justifyContent: 'center',
      backgroundColor: isDark ? colors.qk_popupPrimaryBackgroundColor : '#00000080',
    },
    cell: { flexShrink: 1, minHeight: 12, alignItems: 'center', justifyContent: 'center' },
    letter: { ...texts(theme).caption, color: '#FFF' },
  });
}
