import {
  type StyleProp,
  StyleSheet,
  Text,
  type TextStyle,
  TouchableOpacity,
  type ViewStyle,
} from 'react-native';
import { IconFont } from '../../components/icons/IconFont';

interface Props {
  checked?: boolean;
  /** Some of what it stands for is chosen. */
  halfChecked?: boolean;
  disabled?: boolean;
  label?: string;
  labelStyle?: StyleProp<TextStyle>;
  checkedColor?: string;
  checkboxStyle?: { width?: unknown; height?: unknown };
  style?: StyleProp<ViewStyle>;
  onChange?: () => void;
}

const SIZE = 19;

const sizeOf = (given: unknown) => (typeof given === 'number' ? given : SIZE);

function glyphOf({ checked, halfChecked, disabled }: Props) {
  if (disabled || (checked && !halfChecked)) return 'ic_checkbox_sel';
  return halfChecked ? 'radio_half' : 'ic_checkbox_nor';
}

export function SimpleCheckBox(props: Props) {
  const { checked, halfChecked, disabled, label, checkedColor = '#FF584D' } = props;
  const { width, height } = props.checkboxStyle ?? {};
  const color = disabled ? '#F9CAC4' : checked ? checkedColor : '#C8C8C8';
  return (
    <TouchableOpacity
      style={[styles.row, props.style]}
      accessibilityRole="checkbox"
      aria-checked={halfChecked ? 'mixed' : Boolean(checked)}
      accessibilityLabel={label}
      disabled={disabled}
      hitSlop={12}
      onPress={props.onChange}
    >
      <IconFont
        name={glyphOf(props)}
        size={Math.max(sizeOf(width), sizeOf(height))}
        color={color}
      />
      {label ? <Text style={[styles.label, props.labelStyle]}>{label}</Text> : null}
    </TouchableOpacity>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  label: { fontSize: 15 },
});
