import type { Ref } from 'react';
import {
  type StyleProp,
  StyleSheet,
  Text,
  type TextStyle,
  TouchableOpacity,
  View,
  type ViewStyle,
} from 'react-native';
import { ScreenScale } from '../components/theme/ScreenScale';

interface Props {
  label: string;
  isFocused: boolean;
  labelStyle?: StyleProp<TextStyle>;
  labelContainerStyle?: StyleProp<ViewStyle>;
  isUnderlined?: boolean;
  activeColor?: string;
  inactiveColor?: string;
  ref?: Ref<View>;
  onPress: () => void;
}

/** One title in a bar of tabs. */
export function VxTabBarItem(props: Props) {
  const { label, isFocused, activeColor = '#ffffff', inactiveColor = '#ffffffcc' } = props;
  return (
    <TouchableOpacity
      role="tab"
      aria-selected={isFocused}
      disabled={isFocused}
      style={[styles.item, props.labelContainerStyle]}
      ref={props.ref}
      onPress={props.onPress}
    >
      <Text
        style={[
          isFocused ? styles.focused : styles.label,
          { color: isFocused ? activeColor : inactiveColor },
          props.labelStyle,
        ]}
      >
        {label}
      </Text>
      {props.isUnderlined ? (
        <View style={[styles.underline, { backgroundColor: activeColor }]} />
      ) : null}
    </TouchableOpacity>
  );
}

const styles = StyleSheet.create({
  item: { justifyContent: 'center', paddingHorizontal: 8 },
  underline: { position: 'absolute', bottom: 0, width: 30, height: 2, borderRadius: 1 },
  label: { fontSize: ScreenScale.fontSize(17) },
  focused: { fontSize: ScreenScale.fontSize(18), fontWeight: '600' },
});
