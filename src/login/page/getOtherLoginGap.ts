const MARGINS = 60;
const ICONS = 280;

/** The room between the icons of the other ways to log in. */
export function getOtherLoginGap(width: number) {
  return Math.max(0, (Math.max(0, width) - MARGINS - ICONS) / 4);
}
