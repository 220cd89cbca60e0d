/*
 * Draws a row with a box and its text, which can be pressed anywhere. It keeps no state: a press
 * only calls onValueChange, and the box changes when the parent passes another value.
 */
import {
  type StyleProp,
  StyleSheet,
  Text,
  type TextStyle,
  TouchableOpacity,
  type ViewStyle,
} from 'react-native';
import { IconFont } from '../../components/icons/IconFont';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';

interface Props {
  text: string;
  /**
   * Left out, it counts as not checked.
   */
  value?: boolean;
  /**
   * Gets no new value, so the parent has to turn its own. Without it a press does nothing.
   */
  onValueChange?: () => void;
  /**
   * Both styles are applied after the built-in ones and win over them.
   */
  style?: StyleProp<ViewStyle>;
  textStyle?: StyleProp<TextStyle>;
}

export function CheckBoxText({ text, value = false, onValueChange, style, textStyle }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <TouchableOpacity
      style={[styles.row, style]}
      accessibilityRole="checkbox"
      accessibilityLabel={text}
      aria-checked={value}
      onPress={() => onValueChange?.()}
    >
      <IconFont
        name={value ? 'ic_checkbox_sel' : 'ic_checkbox_nor'}
        size={19}
        color={value ? '#FF584D' : '#C8C8C8'}
      />
      <Text style={[styles.text, textStyle]}>{text}</Text>
    </TouchableOpacity>
  );
}

function getStyles(theme: Theme) {
  return StyleSheet.create({
    row: { minHeight: 44, flexDirection: 'row', alignItems: 'center', gap: 6 },
    text: { ...texts(theme).body, color: theme.colors.qk_primaryInfoColor },
  });
}
