import { StyleSheet, Text } from 'react-native';
import { IconFont } from '../icons/IconFont';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';
import { Touchable } from './Touchable';

/** A small line that says something about what stands above it, and leads to where that is; without `onPress` nowhere. */
export function NoteLink({ text, onPress }: { text: string; onPress?: () => void }) {
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  return (
    <Touchable style={styles.line} accessibilityRole="button" disabled={!onPress} onPress={onPress}>
      <Text style={styles.text}>{text}</Text>
      {onPress ? (
        <IconFont name="ic_arrow_10" size={10} color={theme.colors.qk_tertiaryInfoColor} />
      ) : null}
    </Touchable>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    line: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 8,
      paddingHorizontal: 16,
      paddingVertical: 8,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    text: { ...texts(theme).note, flexShrink: 1, color: colors.qk_secondaryInfoColor },
  });
}
