/** The picture and its button as they were drawn, for a page of this width. */
const DRAWN_WIDTH = 375;
const MARGINS = 50;
const PICTURE_RATIO = 6035 / 3126;
const BUTTON_RATIO = 317 / 49;

/** How large the picture that advertises the reading of tickets is, and the button on it. */
export function getAIPromotionArtGeometry(width: number) {
  const imageWidth = Math.max(0, width);
  const scale = imageWidth / DRAWN_WIDTH;
  const buttonWidth = imageWidth - MARGINS * scale;
  return {
    imageWidth,
    scale,
    buttonWidth,
    imageHeight: imageWidth * PICTURE_RATIO,
    buttonHeight: buttonWidth / BUTTON_RATIO,
  };
}
