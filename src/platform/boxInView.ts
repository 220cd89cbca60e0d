import type { Box } from './CodeCameraProps';

interface Size {
  width: number;
  height: number;
}

/** Where something in a film lies in a view that the film fills, cut off at two sides. */
export function boxInView({ x, y, width, height }: Box, film: Size, view: Size): Box {
  const scale = Math.max(view.width / film.width, view.height / film.height);
  const [left, top] = [view.width - film.width * scale, view.height - film.height * scale];
  return {
    x: x * scale + left / 2,
    y: y * scale + top / 2,
    width: width * scale,
    height: height * scale,
  };
}
