import type { ServerResponse } from 'node:http';
import { setTimeout as pause } from 'node:timers/promises';

const LONG_MS = 5;
const LONGEST_PAUSE_MS = 100;
const LONGEST_READING_MS = 1_000;

/** What the strangers at each address wait for, the first one included. */
const waiting = new Map<string, Map<ServerResponse, () => void>>();
let nextTurn: Promise<unknown> = Promise.resolve();

/** What takes long is followed by as long a pause, in which tills are answered. */
function inTurn(begin: () => void) {
  nextTurn = nextTurn.then(async () => {
    const begun = performance.now();
    begin();
    await new Promise(setImmediate);
    const took = performance.now() - begun;
    if (took > LONG_MS) await pause(Math.min(took, LONGEST_PAUSE_MS));
  });
  return nextTurn;
}

/** Answers that nobody reads would fill the memory. */
const isRead = (response: ServerResponse) =>
  new Promise<void>((resolve) => {
    if (response.closed) return resolve();
    const timer = setTimeout(resolve, LONGEST_READING_MS).unref();
    response.once('close', () => {
      clearTimeout(timer);
      resolve();
    });
  });

async function answerAddress(from: string, own: Map<ServerResponse, () => void>) {
  for (const [response, begin] of own) {
    await inTurn(begin);
    await isRead(response);
    own.delete(response);
  }
  waiting.delete(from);
}

/**
 * Whoever hasn't logged in waits for his turn: strangers get half of the time at most, however many they
 * are. One request of each address stands in the queue, its others behind it.
 */
export function strangersTurn(response: ServerResponse) {
  const from = response.req.socket.remoteAddress ?? '';
  return new Promise<void>((begin) => {
    const known = waiting.get(from);
    const own = known ?? new Map<ServerResponse, () => void>();
    own.set(response, begin);
    // Who has gone meanwhile is forgotten, with all that he sent.
    response.once('close', () => own.delete(response));
    if (known) return;
    waiting.set(from, own);
    answerAddress(from, own);
  });
}
