/** A finger on something: a press by a key has no place. */
interface Tap {
  time: number;
  x: number;
  y: number;
  thing: unknown;
  /** Whether that thing lies at another place, too. */
  covers: (x: number, y: number) => boolean;
}

/** Until somebody has seen what is new, and keeps his finger still. Who waits longer means it. */
const NOTICING_MS = 500;
const FINGER_WIDTH = 30;

let last: Tap | undefined;
/** When what the last tap has brought was there. */
let newsAt = Number.NEGATIVE_INFINITY;

export const doubleTap = {
  /** Something else lies under the finger from now on: a page, a question, what was waited for, or what that hid. */
  noteNews() {
    newsAt = performance.now();
  },

  /**
   * Whether a tap presses what lies there. Where the last one was, nobody has seen yet what has come since: a
   * double tap on something else would press it, or an impatient one.
   */
  mayPress(tap: Tap) {
    const { time, x, y, thing, covers } = tap;
    if (last && x && thing !== last.thing && Math.hypot(x - last.x, y - last.y) < FINGER_WIDTH) {
      if (performance.now() - newsAt < NOTICING_MS) return false;
      // A key beside the last one was there before; a row that has moved up wasn't.
      if (time - last.time < NOTICING_MS && covers(last.x, last.y)) return false;
    }
    last = tap;
    newsAt = Number.NEGATIVE_INFINITY;
    return true;
  },
};
