/** A finger on something: a press by a key has no place. */
interface Tap {
  time: number;
  x: number;
  y: number;
  thing: unknown;
  /** Whether that thing lies at another place, too. */
  covers: (x: number, y: number) => boolean;
}

const DOUBLE_TAP_MS = 500;
const READING_MS = 900;
const FINGER_WIDTH = 30;

let last: (Tap & { isInHeader?: boolean; isBack?: boolean }) | undefined;
/** When what the last tap has brought was there. */
let newsAt = Number.NEGATIVE_INFINITY;

export const doubleTap = {
  /**
   * Something else lies under the finger from now on: a page, a question, what was waited for, or what that hid.
   * Whoever has left a page by its header knows the one beneath, and means the next arrow, or another new record.
   */
  noteNews(isShownAgain = false) {
    newsAt = performance.now();
    if (isShownAgain && last) last.isBack = last.isInHeader;
  },

  /** The last tap was in a page's header, where nothing pays. */
  noteHeader() {
    if (last) last.isInHeader = true;
  },

  /**
   * Whether a tap presses what lies there. Where the last one was, nobody has read yet what has come since: a
   * double tap on something else would press it, or an impatient one.
   */
  mayPress(tap: Tap) {
    const { time, x, y, thing, covers } = tap;
    if (last && x && thing !== last.thing && Math.hypot(x - last.x, y - last.y) < FINGER_WIDTH) {
      const restMs = last.isBack ? DOUBLE_TAP_MS : READING_MS;
      if (performance.now() - newsAt < restMs) return false;
      // A key beside the last one was there before; a row that has moved up wasn't.
      if (time - last.time < restMs && covers(last.x, last.y)) return false;
    }
    last = tap;
    newsAt = Number.NEGATIVE_INFINITY;
    return true;
  },
};
