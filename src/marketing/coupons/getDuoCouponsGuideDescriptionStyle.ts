import type { ViewStyle } from 'react-native';

interface Size {
  width: number;
  height: number;
}

/** In the coordinates of the window. */
interface Frame extends Size {
  x: number;
  y: number;
}

/** Where the picture's pointer is, as a share of its width. */
const POINTER = 141 / 232;
const SIDE = 30;
const BELOW_ROW = 10;
const ABOVE_END = 50;

/** Measured frames may differ by a point from their surroundings. */
const TOLERANCE = 1;

const isArea = ({ width, height }: Size) =>
  Number.isFinite(width) && Number.isFinite(height) && width > 0 && height > 0;

function isInside(inner: Frame, outer: Frame, atStart: number) {
  return (
    inner.x >= outer.x - atStart &&
    inner.y >= outer.y - atStart &&
    inner.x + inner.width <= outer.x + outer.width + TOLERANCE &&
    inner.y + inner.height <= outer.y + outer.height + TOLERANCE
  );
}

/**
 * The place of a guide's picture below a row, so that it points at the row and stays within the
 * list's pane. None where it doesn't fit.
 */
export function getDuoCouponsGuideDescriptionStyle(
  anchor: Frame,
  pane: Frame,
  image: Size,
  window: Size,
): ViewStyle | undefined {
  if (![anchor, pane, image, window].every(isArea)) return undefined;
  if (!isInside(pane, { x: 0, y: 0, ...window }, 0)) return undefined;
  if (!isInside(anchor, pane, TOLERANCE) || image.width > pane.width) return undefined;

  const pointer = image.width * POINTER;
  const end = pane.x + pane.width - image.width;
  let lowest = Math.max(pane.x, anchor.x - pointer);
  let highest = Math.min(end, anchor.x + anchor.width - pointer);
  if (lowest > highest) return undefined;
  const lowestInside = Math.max(lowest, pane.x + SIDE);
  const highestInside = Math.min(highest, end - SIDE);
  if (lowestInside <= highestInside) [lowest, highest] = [lowestInside, highestInside];

  const top = anchor.y + anchor.height + BELOW_ROW;
  if (top + image.height + ABOVE_END > pane.y + pane.height) return undefined;
  const centred = anchor.x + anchor.width / 2 - pointer;
  const left = Math.min(Math.max(centred, lowest), highest);
  return { position: 'absolute', left, top, width: image.width, marginHorizontal: 0 };
}
