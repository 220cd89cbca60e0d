import { type StyleProp, StyleSheet, Text, type TextStyle, type ViewStyle } from 'react-native';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';

interface Props {
  title: string;
  disabled?: boolean;
  style?: StyleProp<ViewStyle>;
  titleStyle?: StyleProp<TextStyle>;
  onPress: () => void;
}

/** A small outlined button on a card. */
export function ShapeButton({ title, disabled, style, titleStyle, onPress }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <DebouncedTouchable
      style={[styles.button, style]}
      disabled={disabled}
      hitSlop={8}
      accessibilityRole="button"
      onPress={onPress}
    >
      <Text style={[styles.title, titleStyle]}>{title}</Text>
    </DebouncedTouchable>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    button: {
      minWidth: 46,
      height: 28,
      alignItems: 'center',
      justifyContent: 'center',
      paddingHorizontal: 10,
      borderWidth: 2 * StyleSheet.hairlineWidth,
      borderRadius: 5,
      borderColor: colors.qk_primaryBorderColor,
    },
    title: { ...texts(theme).note, color: colors.qk_primaryInfoColor },
  });
}
