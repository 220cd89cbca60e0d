import type { Box, SeenCode } from '../../platform/CodeCameraProps';

const isInside = (box: Box, frame: Box) =>
  box.x >= frame.x &&
  box.y >= frame.y &&
  box.x + box.width <= frame.x + frame.width &&
  box.y + box.height <= frame.y + frame.height;

/** The first code in sight; with a frame the first that lies wholly inside it. */
export const chosenCode = (codes: readonly SeenCode[], frame?: Box) =>
  codes.find(({ box }) => !frame || !box || isInside(box, frame));
