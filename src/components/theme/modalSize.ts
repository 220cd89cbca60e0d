export function getGlobalModalWidth(windowWidth: number): number {
  return windowWidth > 600 ? 480 : windowWidth * 0.8;
}

export function getModalWidthWithSideMargins(width: number, margin: number): number {
  return Math.max(0, Math.min(getGlobalModalWidth(width), width - 2 * margin));
}
