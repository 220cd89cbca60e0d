// A type and not an interface: the animation library takes plain records of numbers.
export type Zoom = { scale: number; x: number; y: number };

export interface Size {
  width: number;
  height: number;
}

export const unzoomed: Zoom = { scale: 1, x: 0, y: 0 };
export const largestScale = 4;

/**
 * Scales a picture so that the point under the fingers stays there. The point is given on the
 * unmoved frame. Beyond the limits the picture stands still.
 */
export function zoomAt(start: Zoom, factor: number, point: { x: number; y: number }, frame: Size) {
  'worklet';
  const wanted = start.scale * factor;
  const scale = Math.min(4, Math.max(1, wanted));
  const fromCentre = { x: point.x - frame.width / 2, y: point.y - frame.height / 2 };
  const ratio = scale / start.scale;
  return {
    scale,
    x: fromCentre.x - (fromCentre.x - start.x) * ratio,
    y: fromCentre.y - (fromCentre.y - start.y) * ratio,
    isWithinLimits: wanted === scale,
  };
}

/** Keeps the edges of a zoomed picture outside its frame. */
export function keepInBounds({ scale, x, y }: Zoom, frame: Size): Zoom {
  'worklet';
  const maxX = ((scale - 1) * frame.width) / 2;
  const maxY = ((scale - 1) * frame.height) / 2;
  return {
    scale,
    x: Math.min(maxX, Math.max(-maxX, x)),
    y: Math.min(maxY, Math.max(-maxY, y)),
  };
}
