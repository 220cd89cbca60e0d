/*
 * Wraps its child in a view that opens a spinner above it while the user drags down from the top.
 * `listenForPull` turns DOM events into a damped distance and hands it to `setPulled`, which gives
 * the spinner its height. Letting go sets that back to 0 and, after a long enough pull, calls
 * `onRefresh`; from then on the `refreshing` prop keeps the spinner open.
 */
import { type ReactElement, useEffect, useRef, useState } from 'react';
import {
  ActivityIndicator,
  type RefreshControlProps,
  StyleSheet,
  View,
  type ViewStyle,
} from 'react-native';

interface Props extends RefreshControlProps {
  children?: ReactElement;
}

const startsAfter = 8;
const refreshesAt = 56;
const longestPull = 90;

/** Browsers have no pull to refresh for parts of a page: a drag down from the top, by finger or mouse. */
export function PullToRefresh({
  refreshing,
  onRefresh,
  tintColor = '#7f858e',
  style,
  children,
}: Props) {
  const frame = useRef<View>(null);
  const refresh = useRef(onRefresh);
  // The listeners are attached once, on mounting, so they reach the newest callback through this
  // ref instead of keeping the first.
  refresh.current = onRefresh;
  const [pulled, setPulled] = useState(0);

  useEffect(() => {
    const node = frame.current as unknown as HTMLElement;
    return listenForPull(node, setPulled, () => refresh.current?.());
  }, []);

  const height = refreshing ? refreshesAt : pulled;
  return (
    <View ref={frame} style={[style as ViewStyle, styles.frame]}>
      {height > 0 ? (
        <View style={[styles.indicator, { height }]}>
          <ActivityIndicator
            animating={refreshing || pulled >= refreshesAt}
            hidesWhenStopped={false}
            color={tintColor}
          />
        </View>
      ) : null}
      {children}
    </View>
  );
}

function listenForPull(
  node: HTMLElement,
  onPull: (distance: number) => void,
  onRefresh: () => void,
): () => void {
  let startY: number | undefined;
  let distance = 0;

  function begin(event: Event, y: number) {
    startY = isAtTop(event.target as HTMLElement, node) ? y : undefined;
    distance = 0;
  }
  function move(y: number) {
    if (startY === undefined) return;
    const dragged = y - startY - startsAfter;
    // Until the pull begins, 8 pixels either way decide nothing. At 10 pixels up, `dragged` is
    // -18, below -16, and the press is given up until the next one.
    if (!distance && dragged < 0) {
      // Upwards it is an ordinary scroll.
      if (dragged < -2 * startsAfter) startY = undefined;
      return;
    }
    // A drag of 97.6 pixels gives (97.6 - 8) / 1.6 = 56, just enough to refresh; from 152 on it
    // stays at 90. Dragging back up lowers it again, which calls the refresh off.
    distance = Math.min(longestPull, Math.max(0, dragged) / 1.6);
    onPull(distance);
  }
  function end() {
    if (startY === undefined) return;
    startY = undefined;
    if (!distance) return;
    // The row under the finger must not take the end of the pull as a press.
    const swallow = (event: Event) => event.stopPropagation();
    node.addEventListener('click', swallow, { capture: true, once: true });
    // When no click follows, `once` never takes effect, and the listener would swallow a later
    // press.
    setTimeout(() => node.removeEventListener('click', swallow, { capture: true }));
    onPull(0);
    if (distance >= refreshesAt) onRefresh();
  }

  const touchStart = (event: TouchEvent) => begin(event, event.touches[0].clientY);
  const touchMove = (event: TouchEvent) => move(event.touches[0].clientY);
  const mouseDown = (event: MouseEvent) => event.button === 0 && begin(event, event.clientY);
  const mouseMove = (event: MouseEvent) => move(event.clientY);
  const selectStart = (event: Event) => distance > 0 && event.preventDefault();
  // The browser must neither wait for these before it scrolls nor reload the page itself.
  node.style.overscrollBehavior = 'contain';
  node.addEventListener('touchstart', touchStart, { passive: true });
  node.addEventListener('touchmove', touchMove, { passive: true });
  node.addEventListener('touchend', end);
  node.addEventListener('touchcancel', end);
  node.addEventListener('mousedown', mouseDown);
  node.addEventListener('selectstart', selectStart);
  // On the window, because the mouse may leave the node or be released outside it.
  window.addEventListener('mousemove', mouseMove);
  window.addEventListener('mouseup', end);
  return () => {
    window.removeEventListener('mousemove', mouseMove);
    window.removeEventListener('mouseup', end);
  };
}

/** Whether nothing between the pressed element and the list is scrolled down. */
function isAtTop(from: HTMLElement, list: HTMLElement): boolean {
  // In a text field a drag marks text or moves the caret.
  if (from.closest('input, textarea')) return false;
  // The list itself is not checked, just what lies inside it.
  for (let node: HTMLElement | null = from; node && node !== list; node = node.parentElement) {
    if (node.scrollTop > 0) return false;
  }
  return true;
}

const styles = StyleSheet.create({
  frame: { overflow: 'hidden' },
  indicator: { alignItems: 'center', justifyContent: 'center' },
});
