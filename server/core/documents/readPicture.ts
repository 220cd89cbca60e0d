import { once } from 'node:events';
import { join } from 'node:path';
import { Worker } from 'node:worker_threads';

/** What can be read on a picture: the colour in the middle of a photo, and the texts of all codes. */
interface Readings {
  color: [red: number, green: number, blue: number];
  codes: string[];
}

const READER = join(__dirname, 'pictureReader.mjs');

let last: Promise<unknown> = Promise.resolve();

/**
 * Reads a picture in a thread of its own: a large photo takes seconds, and the tills go on meanwhile. One
 * after the other, since each needs much memory.
 */
export function readPicture<What extends keyof Readings>(
  what: What,
  content: Uint8Array,
): Promise<Readings[What]> {
  const reading = last.then(async () => {
    const reader = new Worker(READER, { workerData: { what, content } });
    const [found] = await once(reader, 'message');
    return found as Readings[What];
  });
  last = reading.catch(() => undefined);
  return reading;
}
