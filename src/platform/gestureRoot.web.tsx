import { useEffect } from 'react';
import { View, type ViewProps, type ViewStyle } from 'react-native';
import { doubleTap } from './doubleTap';

// A finger that moves sideways would leave the application for the page before it.
const upright = { touchAction: 'pan-y pinch-zoom' } as ViewStyle;

const pressableOf = (element: Element | null) =>
  element?.closest('[tabindex], a, button, input, textarea') ?? element;

function handleClick(event: MouseEvent) {
  const { timeStamp: time, clientX: x, clientY: y, target } = event;
  // A key's click has no place.
  if (!x) return;
  const thing = pressableOf(target as Element);
  const covers = (...place: [number, number]) =>
    pressableOf(document.elementFromPoint(...place)) === thing;
  if (doubleTap.mayPress({ time, x, y, thing, covers })) return;
  event.stopPropagation();
  event.preventDefault();
}

/** Far from whatever a finger presses. */
const KEY = { x: -1000, y: -1000, covers: () => false };

/** Enter presses what has the focus: held down or pressed twice, it would press what comes next, too. */
function handleKey(event: KeyboardEvent) {
  const { key, repeat, isComposing, timeStamp: time, target: thing } = event;
  if (key !== 'Enter' || isComposing || thing instanceof HTMLTextAreaElement) return;
  if (!repeat && doubleTap.mayPress({ ...KEY, time, thing })) return;
  event.stopPropagation();
  event.preventDefault();
}

/**
 * Whatever can be pressed lies in it. Gestures need no common root there, and none of their code before the first
 * screen.
 */
export function GestureRoot({ style, ...others }: ViewProps) {
  useEffect(() => {
    addEventListener('click', handleClick, true);
    addEventListener('keydown', handleKey, true);
    return () => {
      removeEventListener('click', handleClick, true);
      removeEventListener('keydown', handleKey, true);
    };
  }, []);
  return <View {...others} style={[upright, style]} />;
}
