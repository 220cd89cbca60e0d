import type { ServerResponse } from 'node:http';
import { pipeline } from 'node:stream/promises';
import { setImmediate as othersTurn } from 'node:timers/promises';

const PART_BYTES = 64 * 1024;

let nextPart: Promise<unknown> = Promise.resolve();

async function* partsOf(pieces: Iterable<Uint8Array>) {
  for (const piece of pieces) {
    for (let place = 0; place < piece.length; place += PART_BYTES) {
      nextPart = nextPart.then(() => othersTurn());
      await nextPart;
      yield piece.subarray(place, place + PART_BYTES);
    }
  }
}

/**
 * However many download, one part goes out at a time, and between two of them everybody else is heard. Each
 * follows when the last one is read: encrypted, all of it would wait in the memory for a slow reader.
 */
export const sendParts = (response: ServerResponse, pieces: Iterable<Uint8Array>) =>
  // Whoever breaks off needs no more of it.
  pipeline(partsOf(pieces), response).catch(() => undefined);
