import type { View } from 'react-native';
import type { WindowFrame } from './measureInWindow';

/** Whether the user can see an element that lies there. Phones only tell its place. */
export const isInSight = (_view: View | null, frame: WindowFrame, window: { height: number }) =>
  frame.y >= 0 && frame.y + frame.height <= window.height;
