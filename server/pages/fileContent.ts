import { readFile } from 'node:fs/promises';
import { promisify } from 'node:util';
import { brotliCompress, constants, gzip } from 'node:zlib';

const pack = {
  // The best quality takes seconds for a large bundle and saves little more.
  br: (content: Buffer) =>
    promisify(brotliCompress)(content, { params: { [constants.BROTLI_PARAM_QUALITY]: 6 } }),
  gzip: promisify(gzip),
};

export type Packing = keyof typeof pack;

const contents = new Map<string, Promise<Buffer>>();

/** What a file holds, packed or as it is. It is read once, however many ask for it. */
export function fileContent(file: string, changed = 0, packing?: Packing) {
  const key = [file, changed, packing].join();
  const known = contents.get(key);
  if (known) return known;
  const reading = readFile(file);
  const content = packing ? reading.then((whole) => pack[packing](whole)) : reading;
  contents.set(key, content);
  content.catch(() => contents.delete(key));
  return content;
}
