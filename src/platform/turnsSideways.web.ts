import type { ViewStyle } from 'react-native';

/** For pages that a finger turns sideways: otherwise the browser takes the finger in the middle of it. */
export const turnsSideways = { touchAction: 'pan-y' } as ViewStyle;
