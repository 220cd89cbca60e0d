interface Place {
  /** How far the columns are scrolled. */
  offset: number;
  /** Where the field begins in the pane, with the scrolled part already taken off. */
  left: number;
  width: number;
  /** What the columns slide under. */
  fixedWidth: number;
  paneWidth: number;
}

/** How far the columns have to be scrolled for a field to be seen whole. */
export function offsetToShow({ offset, left, width, fixedWidth, paneWidth }: Place): number {
  if (left < fixedWidth) return Math.max(0, offset - (fixedWidth - left));
  return offset + Math.max(0, left + width - paneWidth);
}
