/*
 * Draws a tick that can be pressed and tells screen readers its state as a checkbox. It keeps no
 * state: onChange carries no value, so the parent changes checked.
 */
import { TouchableOpacity } from 'react-native';
import { Tick } from '../../components/icons/Tick';

interface Props {
  checked?: boolean;
  /** Some of what it stands for is chosen. */
  halfChecked?: boolean;
  onChange?: () => void;
}

export function SimpleCheckBox({ checked = false, halfChecked, onChange }: Props) {
  return (
    <TouchableOpacity
      accessibilityRole="checkbox"
      aria-checked={halfChecked ? 'mixed' : checked}
      hitSlop={12}
      onPress={onChange}
    >
      <Tick isOn={checked} isPartly={halfChecked} />
    </TouchableOpacity>
  );
}
