interface Size {
  width: number;
  height: number;
}

interface Insets {
  left: number;
  right: number;
  top: number;
  bottom: number;
}

/** How much higher than wide the sample is. */
const RATIO = 1.35;

const length = (given: number) => (Number.isFinite(given) && given > 0 ? given : 0);

/** As large as the sample can be, and how far it moves to stand in the middle of what is free. */
export function posterSize(frame: Size | null, window: Size, insets: Insets) {
  const isKnown = frame && length(frame.width) > 0 && length(frame.height) > 0;
  const given = isKnown ? frame : window;
  const width = length(given.width);
  const height = length(given.height);
  const [left, right, top, bottom] = [insets.left, insets.right, insets.top, insets.bottom].map(
    length,
  );
  const free = {
    width: Math.max(0, width - left - right),
    height: Math.max(0, height - top - bottom),
  };
  const base = width > height ? 0.6 * height : 0.8 * width;
  const posterWidth = Math.min(base, 0.8 * free.width, free.height / RATIO);
  return {
    width: posterWidth,
    height: posterWidth * RATIO,
    translateX: (left - right) / 2,
    translateY: (top - bottom) / 2,
  };
}
