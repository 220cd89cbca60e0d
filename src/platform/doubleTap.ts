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

let last: (Tap & { isBack?: boolean }) | undefined;
/** When what the last tap has brought was there. */
let newsAt = Number.NEGATIVE_INFINITY;

export const doubleTap = {
  /** Something else lies under the finger from now on: a page, a question, what was waited for, or what that hid. */
  noteNews() {
    newsAt = performance.now();
  },

  /** The last tap led back to a page that is known: who goes on from there means the next arrow. */
  noteBack() {
    if (last) last.isBack = true;
  },

  /**
   * Whether a tap presses what lies there. Where the last one was, nobody has read yet what has come since: a
   * double tap on something else would press it, or an impatient one.
   */
  mayPress(tap: Tap) {
    const { time, x, y, thing, covers } = tap;
    if (last && x && thing !== last.thing && Math.hypot(x - last.x, y - last.y) < FINGER_WIDTH) {
      if (!last.isBack && performance.now() - newsAt < READING_MS) return false;
      const restMs = last.isBack ? DOUBLE_TAP_MS : READING_MS;
      // A key beside the last one was there before; a row that has moved up wasn't.
      if (time - last.time < restMs && covers(last.x, last.y)) return false;
    }
    last = tap;
    newsAt = Number.NEGATIVE_INFINITY;
    return true;
  },
};
