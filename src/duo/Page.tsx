import { View, type ViewProps } from 'react-native';
import { usePageStyle } from './usePageStyle';

/** Fills its place with a page's background: a whole screen, or what its other parts leave of it. */
export function Page({ style, ...others }: ViewProps) {
  return <View {...others} style={[usePageStyle(), style]} />;
}
