import type { DimensionValue } from 'react-native';

export const MOST_IN_A_ROW = 4;

/** How wide an item of a sum bar is; before the bar was measured a share of it. */
export function getSummaryItemWidth(width: number | undefined, count: number): DimensionValue {
  const columns = Math.min(MOST_IN_A_ROW, Math.max(1, count));
  return width ? Math.max(1, Math.floor((width - 1) / columns)) : `${99 / columns}%`;
}
