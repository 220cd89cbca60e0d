const DOUBLE_TAP_MS = 350;
let lastPress = Number.NEGATIVE_INFINITY;

/**
 * For rows that come and go with a press: the next one takes the place under the finger, and the second
 * press of a double tap would be meant for nobody.
 */
export function unlessDoubleTap(action: () => void) {
  const now = performance.now();
  const isSecond = now - lastPress < DOUBLE_TAP_MS;
  lastPress = now;
  if (!isSecond) action();
}
