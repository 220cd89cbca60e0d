import { setTimeout as pause } from 'node:timers/promises';

const LONG_MS = 5;
const LONGEST_PAUSE_MS = 100;
let nextTurn: Promise<unknown> = Promise.resolve();

/**
 * Whoever hasn't logged in waits for his turn. What takes long is followed by as long a pause, in which
 * tills are answered: strangers get half of the time at most, however many they are.
 */
export function strangersTurn() {
  const turn = nextTurn;
  nextTurn = turn.then(async () => {
    const begun = performance.now();
    await new Promise(setImmediate);
    const took = performance.now() - begun;
    if (took > LONG_MS) await pause(Math.min(took, LONGEST_PAUSE_MS));
  });
  return turn;
}
