import { memo } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { IconFont } from '../icons/IconFont';

interface Props {
  style?: StyleProp<ViewStyle>;
  size?: number;
  backgroundColor?: string;
}

export const CloseIcon = memo(function CloseIcon(props: Props) {
  const { style, size, backgroundColor = 'gray' } = props;
  const { width, height } = StyleSheet.flatten(style) ?? {};
  const side = size ?? Math.max(sideOf(width), sideOf(height));
  const circle: ViewStyle = {
    width: side,
    height: side,
    borderRadius: side / 2,
    backgroundColor,
    alignItems: 'center',
    justifyContent: 'center',
  };
  return (
    <View style={[style, circle]}>
      <IconFont name="ic_clear2" size={side * 0.6} color="#FFF" />
    </View>
  );
});

function sideOf(length: unknown): number {
  return typeof length === 'number' ? length : 16;
}
