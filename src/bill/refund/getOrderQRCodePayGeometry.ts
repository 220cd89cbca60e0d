const DESIGN_WIDTH = 375;
/** Between card and window, above and below. */
const MARGINS = 32;
/** Titles and button. */
const TEXTS_HEIGHT = 170;
const PADDING = 40;

/** The code is as large as the window lets it be, since it is read with another phone's camera. */
export function getOrderQRCodePayGeometry(width: number, height = Number.POSITIVE_INFINITY) {
  const w = Math.max(0, width);
  const cardWidth = (w * 295) / DESIGN_WIDTH;
  const inner = Math.max(0, cardWidth - PADDING);
  const room = Math.max(0, height - MARGINS - TEXTS_HEIGHT);
  return {
    cardWidth,
    qrSize: Math.min((w * 220) / DESIGN_WIDTH, inner, room),
    buttonWidth: Math.min((w * 255) / DESIGN_WIDTH, inner),
  };
}
