import { useRef } from 'react';
import { View } from 'react-native';
import type { TapAreaProps } from './TapAreaProps';

const MOVED = 10;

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
