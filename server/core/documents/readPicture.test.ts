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
