import { type Ref, useRef } from 'react';
import type { GestureResponderEvent, TouchableOpacityProps, View } from 'react-native';
import { endEditing } from './endEditing';
import { Touchable } from './Touchable';

interface Props extends TouchableOpacityProps {
  timeout?: number;
  ref?: Ref<View>;
}

/** A touchable that drops presses following the last accepted one within `timeout` milliseconds. */
export function DebouncedTouchable({ onPress, timeout = 1000, ...others }: Props) {
  const lastPress = useRef<number>(undefined);

  function handlePress(event: GestureResponderEvent) {
    const now = performance.now();
    if (lastPress.current !== undefined && now - lastPress.current <= timeout) return;
    lastPress.current = now;
    endEditing();
    onPress?.(event);
  }

  return <Touchable {...others} onPress={handlePress} />;
}
