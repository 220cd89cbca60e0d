import type { ShownStep } from './newbieTaskSteps';

const SHOWN_MS = 4000;

/** Steps that are due and in sight; the first has its bubble. */
const waiting: ShownStep[] = [];
let shownSince = 0;

/** Bubbles that are in sight together come one after the other, again and again. */
export const bubbleTurns = {
  get isAnyInSight() {
    return waiting.length > 0;
  },

  /** Is asked as long as the step's element is in sight. */
  isTurnOf(step: ShownStep) {
    if (!waiting.includes(step)) waiting.push(step);
    if (!shownSince) shownSince = Date.now();
    if (waiting[0] !== step) return false;
    if (waiting.length === 1 || Date.now() - shownSince < SHOWN_MS) return true;
    bubbleTurns.leave(step);
    waiting.push(step);
    return false;
  },

  leave(step: ShownStep) {
    const index = waiting.indexOf(step);
    if (index < 0) return;
    waiting.splice(index, 1);
    if (!index) shownSince = 0;
  },
};
