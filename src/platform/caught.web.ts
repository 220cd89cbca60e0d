import type { ViewStyle } from 'react-native';

/** For what a finger pushes away in any direction: the browser has no use of its own for it there. */
export const caught = { touchAction: 'none' } as ViewStyle;
