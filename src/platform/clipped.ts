import type { ViewStyle } from 'react-native';

/** Shows nothing beyond a view's edges. */
export const clipped: ViewStyle = { overflow: 'hidden' };
