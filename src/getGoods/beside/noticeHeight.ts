const BUTTON = 44;
const LEAST = 2 * BUTTON;

/** How high a notice is: its text scrolls where it has more to say than there is room. */
export const noticeHeight = (text: number, most: number, border: number) =>
  Math.min(most, Math.max(LEAST, text + BUTTON) + 2 * border);
