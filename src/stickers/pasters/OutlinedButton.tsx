import { StyleSheet, Text } from 'react-native';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';

interface Props {
  title: string;
  onPress: () => void;
}

/** A small button of a sticker's card. */
export function OutlinedButton({ title, onPress }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <DebouncedTouchable
      style={styles.button}
      hitSlop={8}
      accessibilityRole="button"
      onPress={onPress}
    >
      <Text style={styles.text}>{title}</Text>
    </DebouncedTouchable>
  );
}

function getStyles(theme: Theme) {
  return StyleSheet.create({
    button: {
      height: 28,
      minWidth: 64,
      paddingHorizontal: 12,
      alignItems: 'center',
      justifyContent: 'center',
      borderWidth: 1,
      borderRadius: 14,
      borderColor: theme.colors.qk_secondaryButtonBorderColor,
    },
    text: texts(theme).note,
  });
}
