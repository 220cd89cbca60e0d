import type { ViewStyle } from 'react-native';

/**
 * Shows nothing beyond a view's edges. What is merely hidden there a browser still scrolls to when a
 * field takes the focus, and nobody can scroll back.
 */
export const clipped = {
  overflow: globalThis.CSS?.supports('overflow', 'clip') ? 'clip' : 'hidden',
} as ViewStyle;
