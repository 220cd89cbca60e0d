import { once } from 'node:events';
import { join } from 'node:path';
import { Worker } from 'node:worker_threads';

/** What can be read on a picture: the colour in the middle of a photo, and the texts of all codes. */
interface Readings {
  color: [red: number, green: number, blue: number];
  codes: string[];
}

const READER = join(__dirname, 'pictureReader.mjs');

/** Phones give a little more than twelve. */
const MOST_PIXELS = 16e6;

const PNG = 0x89504e47;
/** With these a JPEG tells its size; the others between them hold tables. */
const TELLS_SIZE = /^c[0-35-79-bd-f]$/;

/** How large a photo says it is: a small file can hold one that takes a minute. */
function pixelsOf(photo: Uint8Array) {
  const bytes = new DataView(photo.buffer, photo.byteOffset, photo.byteLength);
  if (bytes.getUint32(0) === PNG) return bytes.getUint32(16) * bytes.getUint32(20);
  let part = 2;
  while (bytes.getUint8(part) === 0xff) {
    const size = bytes.getUint16(part + 5) * bytes.getUint16(part + 7);
    if (TELLS_SIZE.test(bytes.getUint8(part + 1).toString(16))) return size;
    part += 2 + bytes.getUint16(part + 2);
  }
  throw new Error('Only photos are read');
}

let last: Promise<unknown> = Promise.resolve();

/**
 * Reads a picture in a thread of its own: a large photo takes seconds, and the tills go on meanwhile. One
 * after the other, since each needs much memory.
 */
export async function readPicture<What extends keyof Readings>(
  what: What,
  content: Uint8Array,
): Promise<Readings[What]> {
  if (pixelsOf(content) > MOST_PIXELS) throw new Error('The photo is too large to be read');
  const reading = last.then(async () => {
    const reader = new Worker(READER, { workerData: { what, content } });
    const [found] = await once(reader, 'message');
    return found as Readings[What];
  });
  last = reading.catch(() => undefined);
  return reading;
}
