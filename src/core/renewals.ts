import { captureSession } from './loading/captureSession';
import { loadInBackground } from './loading/loadAgain';

const AT_ONCE = 3;
/** The first screen may not be the one that lets them go. */
const LONGEST_HOLD_MS = 4000;

const waiting: (() => Promise<unknown>)[] = [];
let running = 0;
let hold: ReturnType<typeof setTimeout> | undefined;

function runNext() {
  while (!hold && running < AT_ONCE && waiting.length) {
    running += 1;
    waiting
      .shift()?.()
      .finally(() => {
        running -= 1;
        runNext();
      });
  }
}

/** Asks anew for what is known well enough to work with; a few at a time, out of the way of the rest. */
export function renewInBackground(load: () => Promise<unknown>) {
  const isSameSession = captureSession();
  waiting.push(async () => isSameSession() && loadInBackground(load));
  runNext();
}

/** At the start the line belongs to the first screen. */
export function holdRenewals() {
  clearTimeout(hold);
  hold = setTimeout(releaseRenewals, LONGEST_HOLD_MS);
}

export function releaseRenewals() {
  clearTimeout(hold);
  hold = undefined;
  runNext();
}
