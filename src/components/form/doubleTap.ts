import type { GestureResponderEvent } from 'react-native';

const LONGEST_MS = 500;
const FINGER_WIDTH = 30;

/** When the finger struck, however late a busy device hears of it, and where: a key's press has no place. */
function tapOf({ nativeEvent, timeStamp, currentTarget: target }: GestureResponderEvent) {
  const { timestamp: time = timeStamp, pageX: x = 0, pageY: y = 0 } = nativeEvent ?? {};
  return { time, x, y, target };
}

let last: ReturnType<typeof tapOf> | undefined;
let newsAt = Number.NEGATIVE_INFINITY;

export const doubleTap = {
  /** A third tap was begun on the same thing as the second. */
  note(event: GestureResponderEvent) {
    const tap = tapOf(event);
    last = last && doubleTap.isSecond(event) ? { ...tap, target: last.target } : tap;
  },

  /** Something came that is to be read first: until then a tap where the last one was is its second, too. */
  noteNews() {
    newsAt = performance.now();
  },

  /**
   * Whether a double tap has begun on something else. What lies under the finger now came with the first tap, or
   * from beneath what that has closed: nobody has seen it yet.
   */
  isSecond(event: GestureResponderEvent) {
    const { time, x, y, target } = tapOf(event);
    if (!last || !x || last.target === target) return false;
    if (time - last.time >= LONGEST_MS && performance.now() - newsAt >= LONGEST_MS) return false;
    return Math.hypot(x - last.x, y - last.y) < FINGER_WIDTH;
  },
};
