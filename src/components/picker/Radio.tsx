import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { px } from '../icons/lineIcons';
import { type Option, type OptionItemProps, type OptionValue, RadioItem } from './optionItems';
import { useGroupValue } from './useGroupValue';

export interface RadioProps
  extends Pick<OptionItemProps, 'size' | 'activeOpacity' | 'mode' | 'itemStyle' | 'labelStyle'> {
  options: Option[];
  value?: OptionValue;
  defaultValue?: OptionValue;
  disabledValue?: OptionValue[];
  onChange?: (value: OptionValue) => void;
  containerStyle?: StyleProp<ViewStyle>;
}

/** Options of which one is chosen. */
export function Radio({
  options,
  value,
  defaultValue,
  disabledValue = [],
  size = px(24),
  onChange,
  activeOpacity = 0.6,
  containerStyle,
  ...itemProps
}: RadioProps) {
  const [chosen, choose] = useGroupValue<OptionValue | undefined>(value, defaultValue, (next) =>
    onChange?.(next as OptionValue),
  );
  return (
    <View role="radiogroup" style={[styles.row, containerStyle]}>
      {options.map((option, index) => (
        <RadioItem
          key={option.value}
          {...itemProps}
          {...option}
          size={size}
          activeOpacity={activeOpacity}
          status={option.value === chosen ? 'checked' : 'unchecked'}
          disabled={disabledValue.includes(option.value)}
          isLast={index === options.length - 1}
          onChange={(next, status) => status === 'unchecked' && choose(next)}
        />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap' },
});
