import { type ReactNode, type Ref, useRef } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';

const MOVED = 10;

export interface TapAreaProps {
  /** Something inside was pressed. Whatever it does, it does as well. */
  onTap: () => void;
  style?: StyleProp<ViewStyle>;
  ref?: Ref<View>;
  children: ReactNode;
}

/** Hears of presses on what stands in it, without taking them. */
export function TapArea({ onTap, ...others }: TapAreaProps) {
  const start = useRef({ pageX: 0, pageY: 0 });
  return (
    <View
      collapsable={false}
      onTouchStart={({ nativeEvent }) => {
        start.current = nativeEvent;
      }}
      onTouchEnd={({ nativeEvent: { pageX, pageY } }) => {
        const { pageX: x, pageY: y } = start.current;
        // Whoever scrolls begins and ends elsewhere.
        if (Math.hypot(pageX - x, pageY - y) < MOVED) onTap();
      }}
      {...others}
    />
  );
}
