import {
  type StyleProp,
  StyleSheet,
  Text,
  type TextStyle,
  TouchableOpacity,
  type ViewStyle,
} from 'react-native';
import { Tick } from '../../components/icons/Tick';

interface Props {
  checked?: boolean;
  /** Some of what it stands for is chosen. */
  halfChecked?: boolean;
  label?: string;
  labelStyle?: StyleProp<TextStyle>;
  style?: StyleProp<ViewStyle>;
  onChange?: () => void;
}

export function SimpleCheckBox(props: Props) {
  const { checked = false, halfChecked, label, labelStyle, style, onChange } = props;
  return (
    <TouchableOpacity
      style={[styles.row, style]}
      accessibilityRole="checkbox"
      aria-checked={halfChecked ? 'mixed' : checked}
      accessibilityLabel={label}
      hitSlop={12}
      onPress={onChange}
    >
      <Tick isOn={checked} isPartly={halfChecked} />
      {label ? <Text style={[styles.label, labelStyle]}>{label}</Text> : null}
    </TouchableOpacity>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  label: { fontSize: 15 },
});
