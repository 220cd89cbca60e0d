import { Text } from 'react-native';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { useTheme } from '../../components/theme/ThemeKit';

interface Props {
  text: string;
  disabled?: boolean;
  onPress: () => void;
}

/** A small action under a form. */
export function TextLink({ text, disabled, onPress }: Props) {
  const { colors } = useTheme();
  const color = disabled ? colors.qk_quaternaryInfoColor : colors.qk_primaryColor;
  return (
    <DebouncedTouchable
      accessibilityRole="button"
      hitSlop={10}
      disabled={disabled}
      onPress={onPress}
    >
      <Text style={{ fontSize: ScreenScale.fontSize(15), lineHeight: 22, color }}>{text}</Text>
    </DebouncedTouchable>
  );
}
