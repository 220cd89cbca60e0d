/*
 * Draws a tick and its text as one touchable row that screen readers meet as a checkbox. It keeps
 * no state: a press only calls `onValueChange`, and the tick changes when the owner passes a new
 * `value`.
 */
import {
  type StyleProp,
  StyleSheet,
  Text,
  type TextStyle,
  TouchableOpacity,
  type ViewStyle,
} from 'react-native';
import { Tick } from '../icons/Tick';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';

interface Props {
  text: string;
  value?: boolean;
  /**
   * Gets no argument, so the owner has to work out the new value from the one it holds.
   */
  onValueChange?: () => void;
  style?: StyleProp<ViewStyle>;
  textStyle?: StyleProp<TextStyle>;
}

/** A tick with its words. */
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
      <Tick isOn={value} />
      <Text style={[styles.text, textStyle]}>{text}</Text>
    </TouchableOpacity>
  );
}

/**
 * The colour stands after the spread so that it wins over one from the body text; `textStyle` can
 * still override both.
 */
function getStyles(theme: Theme) {
  return StyleSheet.create({
    row: { minHeight: 44, flexDirection: 'row', alignItems: 'center', gap: 6 },
    text: { ...texts(theme).body, color: theme.colors.qk_primaryInfoColor },
  });
}
