import { View, type ViewProps, type ViewStyle } from 'react-native';

// A finger that moves sideways would leave the application for the page before it.
const upright = { touchAction: 'pan-y pinch-zoom' } as ViewStyle;

/** Gestures need no common root there, and none of their code before the first screen. */
export const GestureRoot = ({ style, ...others }: ViewProps) => (
  <View {...others} style={[upright, style]} />
);
