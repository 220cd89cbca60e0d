import { useEffect } from 'react';
import { View, type ViewProps, type ViewStyle } from 'react-native';
import { doubleTap } from './doubleTap';

// A finger that moves sideways would leave the application for the page before it.
const upright = { touchAction: 'pan-y pinch-zoom' } as ViewStyle;

const pressableOf = (element: Element | null) =>
  element?.closest('[tabindex], a, button, input, textarea') ?? element;

function handleClick(event: MouseEvent) {
  const { timeStamp: time, clientX: x, clientY: y, target } = event;
  const thing = pressableOf(target as Element);
  const covers = (...place: [number, number]) =>
    pressableOf(document.elementFromPoint(...place)) === thing;
  if (doubleTap.mayPress({ time, x, y, thing, covers })) return;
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
    return () => removeEventListener('click', handleClick, true);
  }, []);
  return <View {...others} style={[upright, style]} />;
}
