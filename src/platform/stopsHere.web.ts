import type { ViewStyle } from 'react-native';

/** For the pages of a scroll view that shows one at a time: otherwise a quick finger passes over some. */
export const stopsHere = { scrollSnapAlign: 'start', scrollSnapStop: 'always' } as ViewStyle;
