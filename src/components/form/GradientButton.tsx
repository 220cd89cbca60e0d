import { LinearGradient } from 'expo-linear-gradient';
import { type ReactNode, useRef } from 'react';
import { type StyleProp, StyleSheet, TouchableOpacity, type ViewStyle } from 'react-native';
import { type Gradient, useTheme } from '../theme/ThemeKit';
import { afterEditing } from './endEditing';

interface Props extends Partial<Gradient> {
  style?: StyleProp<ViewStyle>;
  /** Style of the gradient, which fills the button. */
  containerStyle?: StyleProp<ViewStyle>;
  children?: ReactNode;
  disabled?: boolean;
  onPress?: () => void;
}

/** A pressable area on the accent gradient. */
export function GradientButton(props: Props) {
  const { gradientColor } = useTheme().colors;
  const latest = useRef(props);
  latest.current = props;
  return (
    <TouchableOpacity
      style={[props.style, styles.button]}
      disabled={props.disabled}
      accessibilityRole="button"
      onPress={() =>
        afterEditing(() => {
          if (!latest.current.disabled) latest.current.onPress?.();
        })
      }
    >
      <LinearGradient
        colors={props.colors ?? gradientColor.colors}
        start={props.start ?? gradientColor.start}
        end={props.end ?? gradientColor.end}
        style={[styles.gradient, props.containerStyle]}
      >
        {props.children}
      </LinearGradient>
    </TouchableOpacity>
  );
}

const styles = StyleSheet.create({
  button: { backgroundColor: 'transparent' },
  gradient: { flex: 1 },
});
