import { StyleSheet } from 'react-native';
import type { WindowFrame } from '../../platform/measureInWindow';

interface Bounds {
  left: number;
  top: number;
  right: number;
  bottom: number;
}

const GAP = 5;
/** Less would show no search whole. */
const LEAST_HEIGHT = 124 + 4 * StyleSheet.hairlineWidth;

/** Where the list of searches fits beside its field: below it, or above where more room is. */
export function getDuoSearchHistoryGeometry(
  field: WindowFrame,
  bounds: Bounds,
  windowHeight: number,
) {
  const { left, top, right, bottom } = bounds;
  const width = Math.min(field.width, right - left);
  const fieldBottom = field.y + field.height;
  if (width <= 0 || field.x >= right || field.x + field.width <= left) return undefined;
  if (field.y < top || fieldBottom > bottom) return undefined;

  const below = bottom - fieldBottom - GAP;
  const above = field.y - top - GAP;
  const isBelow = below >= LEAST_HEIGHT || below >= above;
  const maxHeight = isBelow ? below : above;
  if (maxHeight < LEAST_HEIGHT) return undefined;
  return {
    left: Math.min(Math.max(field.x, left), right - width),
    ...(isBelow ? { top: fieldBottom + GAP } : { bottom: windowHeight - field.y + GAP }),
    width,
    maxHeight,
  };
}
