import type { ViewStyle } from 'react-native';

/** For what a finger pushes away in any direction. */
export const caught: ViewStyle = {};
