import { isValidElement, type ReactNode } from 'react';
import { type StyleProp, StyleSheet, TouchableOpacity, View, type ViewStyle } from 'react-native';
import { IconFont } from '../icons/IconFont';

interface Props {
  /** Key of the chosen option. */
  value?: string | number | null;
  onValueChanged?: (index: number, value: string) => void;
  disable?: boolean;
  /** Puts the mark before its option. */
  textBack?: boolean;
  style?: StyleProp<ViewStyle>;
  itemStyle?: StyleProp<ViewStyle>;
  /** The options; each one's key is its value. */
  children: ReactNode;
}

/** A choice between rows that the screen draws itself. */
export function KeyedRadio(props: Props) {
  const { value, onValueChanged, disable, textBack, style, itemStyle, children } = props;
  // React's own helpers put a prefix before the keys.
  const options = [children].flat(2).filter(isValidElement);
  return (
    <View style={style} accessibilityRole="radiogroup">
      {options.map((option, index) => {
        const key = String(option.key);
        const isChosen = key === String(value);
        return (
          <TouchableOpacity
            key={key}
            style={[styles.item, textBack && styles.markFirst, itemStyle]}
            disabled={disable}
            accessibilityRole="radio"
            accessibilityState={{ checked: isChosen, disabled: disable }}
            onPress={() => onValueChanged?.(index, key)}
          >
            <View style={styles.option} pointerEvents="none">
              {option}
            </View>
            <IconFont
              name={isChosen ? 'ic_checkbox_sel' : 'ic_checkbox_nor'}
              size={18}
              color={isChosen ? (disable ? '#F9CAC4' : '#FF584D') : '#C8C8C8'}
              style={styles.mark}
            />
          </TouchableOpacity>
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({
  item: { flexDirection: 'row', alignItems: 'center' },
  markFirst: { flexDirection: 'row-reverse' },
  option: { flexShrink: 1, flexGrow: 1 },
  mark: { marginHorizontal: 8 },
});
