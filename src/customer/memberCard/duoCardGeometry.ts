const WIDTH = 315;
const HEIGHT = 190;
const MARGIN = 35;

const length = (given: number) => (Number.isFinite(given) && given > 0 ? given : 0);

/** How large the card stands in a pane; elsewhere it has its own size. */
export function getDuoVipCardGeometry(paneWidth: number, isDuo: boolean) {
  if (!isDuo) return {};
  const pane = length(paneWidth);
  const margin = Math.min(MARGIN, pane / 4);
  const width = Math.min(WIDTH, Math.max(0, pane - 2 * margin));
  return { margin, width, height: (width * HEIGHT) / WIDTH };
}

/** Two backgrounds stand side by side. */
export function templateSize(paneWidth: number) {
  const width = Math.max(0, (length(paneWidth) - 60) / 2);
  return { width, height: (width * 94) / 157 };
}
