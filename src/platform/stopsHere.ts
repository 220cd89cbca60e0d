import type { ViewStyle } from 'react-native';

/** For the pages of a scroll view that shows one at a time. */
export const stopsHere: ViewStyle = {};
