import { Children, isValidElement, type ReactNode } from 'react';
import { type StyleProp, StyleSheet, TouchableOpacity, View, type ViewStyle } from 'react-native';
import { Tick } from '../icons/Tick';

interface Props {
  /** The chosen child's key. */
  value?: string | number;
  onValueChanged: (index: number, value: string) => void;
  disable?: boolean;
  /** Puts the mark before the option instead of after it. */
  textBack?: boolean;
  style?: StyleProp<ViewStyle>;
  itemStyle?: StyleProp<ViewStyle>;
  /** The options, each with its value as key. */
  children: ReactNode;
}

/** A choice among views of the caller's own. */
export function RadioList(props: Props) {
  const { value, onValueChanged, disable, textBack, style, itemStyle, children } = props;
  return (
    <View role="radiogroup" style={style}>
      {Children.toArray(children)
        .filter(isValidElement)
        .map((child, index) => {
          // React puts ".$" before the keys of a list of children.
          const key = String(child.key).replace(/^\.\$/, '');
          const isChosen = key === String(value);
          return (
            <TouchableOpacity
              key={key}
              role="radio"
              aria-checked={isChosen}
              disabled={disable}
              style={[styles.item, textBack && styles.markFirst, itemStyle]}
              onPress={() => onValueChanged(index, key)}
            >
              <View style={styles.option}>{child}</View>
              <Tick isOn={isChosen} />
            </TouchableOpacity>
          );
        })}
    </View>
  );
}

const styles = StyleSheet.create({
  item: { flexDirection: 'row', alignItems: 'center', gap: 8, minHeight: 44 },
  markFirst: { flexDirection: 'row-reverse' },
  option: { flex: 1 },
});
