/** A finger on something: a press by a key has no place. */
interface Tap {
  time: number;
  x: number;
  y: number;
  thing: unknown;
}

const DRUMMING_MS = 500;
const READING_MS = 1000;
const FINGER_WIDTH = 30;

let last: (Tap & { isBack?: boolean }) | undefined;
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
    const { time, x, y, thing } = tap;
    const isThere = last && x && Math.hypot(x - last.x, y - last.y) < FINGER_WIDTH;
    if (last && isThere && last.thing !== thing) {
      const isUnread = !last.isBack && performance.now() - newsAt < READING_MS;
      if (isUnread || time - last.time < DRUMMING_MS) {
        last.time = time;
        return false;
      }
    }
    last = tap;
    return true;
  },
};
