import { crc32, deflateSync } from 'node:zlib';
import { encode } from 'jpeg-js';
import { expect, test } from 'vitest';
import { readPicture } from './readPicture';

test('tills go on while a large photo is read, and a broken one stops no other', async () => {
  const size = { width: 4032, height: 3024 };
  const data = Buffer.alloc(4 * size.width * size.height, Buffer.from([200, 40, 30, 255]));
  const photo = encode({ ...size, data }, 50).data;
  const broken = readPicture('color', new Uint8Array([1, 2, 3]));
  const answered: string[] = [];
  const reading = readPicture('color', photo).finally(() => answered.push('photo'));
  await expect(broken).rejects.toThrow();
  await new Promise((resolve) => setImmediate(resolve));
  answered.push('till');
  const [red, green, blue] = await reading;
  expect([red > 190, green < 50, blue < 40, answered]).toEqual([
    true,
    true,
    true,
    ['till', 'photo'],
  ]);
});

/** A white picture, which takes next to no room. */
function emptyPng(side: number) {
  const part = (name: string, content: Buffer) => {
    const body = Buffer.concat([Buffer.from(name), content]);
    const [length, check] = [content.length, crc32(body)].map((number) => {
      const bytes = Buffer.alloc(4);
      bytes.writeUInt32BE(number >>> 0);
      return bytes;
    });
    return Buffer.concat([length, body, check]);
  };
  const head = Buffer.from([0, 0, 0, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0]);
  head.writeUInt32BE(side, 0);
  head.writeUInt32BE(side, 4);
  const points = deflateSync(Buffer.alloc(side * (side / 8 + 1)));
  const signature = Buffer.from([137, 80, 78, 71, 13, 10, 26, 10]);
  const parts = [part('IHDR', head), part('IDAT', points), part('IEND', Buffer.alloc(0))];
  return new Uint8Array(Buffer.concat([signature, ...parts]));
}

test('a small file with a huge picture keeps no other photo waiting', async () => {
  expect(await readPicture('codes', emptyPng(800))).toEqual([]);
  await expect(readPicture('codes', emptyPng(20_000))).rejects.toThrow('too large');
});
