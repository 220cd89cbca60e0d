import type { GestureResponderEvent, ViewProps } from 'react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { doubleTap } from './doubleTap';

/** Takes the touch itself where nothing may be pressed by it. */
function isRefused({ nativeEvent }: GestureResponderEvent) {
  const { timestamp: time, pageX: x, pageY: y, target: thing } = nativeEvent;
  return !doubleTap.mayPress({ time, x, y, thing });
}

/** Whatever can be pressed lies in it. */
export const GestureRoot = (props: ViewProps) => (
  <GestureHandlerRootView {...props} onStartShouldSetResponderCapture={isRefused} />
);
