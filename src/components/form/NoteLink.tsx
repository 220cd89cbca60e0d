import { StyleSheet, Text } from 'react-native';
import { IconFont } from '../icons/IconFont';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';
import { Touchable } from './Touchable';

interface Props {
  text: string;
  /** Nobody should go on before he has read it. */
  isWarning?: boolean;
  onPress?: () => void;
}

/** A small line that says something about what stands beside it, and may lead to where that is. */
export function NoteLink({ text, isWarning, onPress }: Props) {
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  return (
    <Touchable
      style={[styles.line, onPress && styles.link]}
      accessibilityRole={onPress && 'button'}
      disabled={!onPress}
      onPress={onPress}
    >
      <Text style={[styles.text, isWarning && styles.warning]}>{text}</Text>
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
    link: { minHeight: 44 },
    text: { ...texts(theme).note, flexShrink: 1, color: colors.qk_secondaryInfoColor },
    warning: { color: colors.qk_orangeColor },
  });
}
