import type { GestureResponderEvent } from 'react-native';
// biome-ignore lint/suspicious/noReactNativeDeepImports: all that can be pressed has only this in common
import Pressing from 'react-native/Libraries/Pressability/Pressability';
import { doubleTap } from './doubleTap';

export { GestureHandlerRootView as GestureRoot } from 'react-native-gesture-handler';

function mayPress({ nativeEvent, target, currentTarget: thing }: GestureResponderEvent) {
  const { timestamp: time, pageX: x, pageY: y } = nativeEvent;
  const covers = (...place: [number, number]) =>
    [thing, target].some((view) => isIn(view.getBoundingClientRect(), ...place));
  return doubleTap.mayPress({ time, x, y, thing, covers });
}

const isIn = ({ left, right, top, bottom }: DOMRect, x: number, y: number) =>
  left <= x && x <= right && top <= y && y <= bottom;

// Whatever can be pressed hears of it from there. A root that took the touch would keep pages from scrolling.
const { configure } = Pressing.prototype;
Pressing.prototype.configure = function (config) {
  const { onPress } = config;
  const press = (event: GestureResponderEvent) => mayPress(event) && onPress?.(event);
  configure.call(this, { ...config, onPress: onPress && press });
};
