import type { View } from 'react-native';
import type { WindowFrame } from './measureInWindow';

/** Whether the middle of an element is neither scrolled away nor covered by anything. */
export function isInSight(
  view: View | null,
  { x, y, width, height }: WindowFrame,
  _window: { height: number },
) {
  const front = document.elementFromPoint(x + width / 2, y + height / 2);
  return Boolean(front && (view as unknown as HTMLElement | null)?.contains(front));
}
