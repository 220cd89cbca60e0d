import type { ViewStyle } from 'react-native';

/** For pages that a finger turns sideways. */
export const turnsSideways: ViewStyle = {};
