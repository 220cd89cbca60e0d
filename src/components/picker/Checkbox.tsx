import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { t } from '../../core/texts/i18n';
import { px } from '../icons/lineIcons';
import {
  CheckboxItem,
  type Option,
  type OptionItemProps,
  type OptionStatus,
  type OptionValue,
} from './optionItems';
import { useGroupValue } from './useGroupValue';

export interface CheckboxProps
  extends Pick<OptionItemProps, 'size' | 'activeOpacity' | 'mode' | 'itemStyle' | 'labelStyle'> {
  options: Option[];
  value?: OptionValue[];
  defaultValue?: OptionValue[];
  disabledValue?: OptionValue[];
  showCheckAll?: boolean;
  onChange?: (value: OptionValue[]) => void;
  containerStyle?: StyleProp<ViewStyle>;
}

/** Options of which several can be checked, with an item that checks them all. */
export function Checkbox({
  options,
  value,
  defaultValue = [],
  disabledValue = [],
  showCheckAll = true,
  size = px(24),
  onChange,
  activeOpacity = 0.6,
  containerStyle,
  ...itemProps
}: CheckboxProps) {
  const [checked, change] = useGroupValue(value, defaultValue, onChange);
  const shared = { ...itemProps, size, activeOpacity };

  // A disabled option keeps its state, so only the others count for the item in front.
  const changeable = options
    .map((option) => option.value)
    .filter((v) => !disabledValue.includes(v));
  const checkedCount = changeable.filter((v) => checked.includes(v)).length;
  const isAllChecked = checkedCount > 0 && checkedCount === changeable.length;
  const someChecked = checkedCount ? 'halfchecked' : 'unchecked';
  const checkedAllStatus: OptionStatus = isAllChecked ? 'checked' : someChecked;

  function handleAllChange() {
    const kept = checked.filter((v) => !changeable.includes(v));
    change(isAllChecked ? kept : [...kept, ...changeable]);
  }
  function handleChange(changed: OptionValue, status: OptionStatus) {
    change(status === 'checked' ? checked.filter((v) => v !== changed) : [...checked, changed]);
  }

  return (
    <View style={[styles.row, containerStyle]}>
      {showCheckAll && (
        <CheckboxItem
          {...shared}
          label={t('selectAll')}
          value="checkbox-select-all"
          status={checkedAllStatus}
          onChange={handleAllChange}
        />
      )}
      {options.map((option, index) => (
        <CheckboxItem
          key={option.value}
          {...shared}
          {...option}
          status={checked.includes(option.value) ? 'checked' : 'unchecked'}
          disabled={disabledValue.includes(option.value)}
          isLast={index === options.length - 1}
          onChange={handleChange}
        />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap' },
});
