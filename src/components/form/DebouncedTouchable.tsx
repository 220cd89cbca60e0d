import { type Ref, useRef } from 'react';
import type { GestureResponderEvent, TouchableOpacityProps, View } from 'react-native';
import { afterEditing } from './endEditing';
import { Touchable } from './Touchable';

interface Props extends TouchableOpacityProps {
  timeout?: number;
  ref?: Ref<View>;
}

/** A touchable that drops presses following the last accepted one within `timeout` milliseconds. */
export function DebouncedTouchable(props: Props) {
  const { timeout = 1000, ...others } = props;
  const lastPress = useRef<number>(undefined);
  const latest = useRef(props);
  latest.current = props;

  function handlePress(event: GestureResponderEvent) {
    const now = performance.now();
    if (lastPress.current !== undefined && now - lastPress.current <= timeout) return;
    lastPress.current = now;
    afterEditing(() => {
      if (!latest.current.disabled) latest.current.onPress?.(event);
    });
  }

  return <Touchable {...others} onPress={handlePress} />;
}
