import { beforeEach, expect, test, vi } from 'vitest';
import { stores } from '../../core/stores';
import { album } from '../../platform/album';
import { PictureDownload } from './PictureDownload';

const pictures = Array.from({ length: 10 }, (_, index) => ({
  urls: [`https://a.test/${index}`, `https://b.test/${index}`],
  name: `JX-${index}`,
}));

let running = 0;
let most = 0;
/** Addresses that can't be fetched. */
let missing: RegExp | undefined;

beforeEach(() => {
  vi.restoreAllMocks();
  Object.assign(stores, { commonStore: { unitId: 1, shopId: 11 }, userStore: {} });
  running = 0;
  most = 0;
  missing = undefined;
  vi.spyOn(album, 'save').mockImplementation(async (url) => {
    running += 1;
    most = Math.max(most, running);
    await Promise.resolve();
    running -= 1;
    if (missing?.test(url)) throw new Error('no network');
  });
});

const fetched = () => vi.mocked(album.save).mock.calls.map(([, name]) => name);

test('pictures come a few at a time; what was cut off is named, and fetched alone the next time', async () => {
  const download = new PictureDownload();
  missing = /[678]$/;
  await download.run(pictures);
  expect([most, download.done, download.total, download.isRunning]).toEqual([4, 10, 10, false]);
  expect(download.failed.map(({ name }) => name)).toEqual(['JX-6', 'JX-7', 'JX-8']);
  vi.mocked(album.save).mockClear();
  missing = undefined;
  await download.run(pictures);
  expect(fetched()).toEqual(['JX-6.jpg', 'JX-7.jpg', 'JX-8.jpg']);
  expect(download.failed).toEqual([]);
});

test('another address serves where the first one fails', async () => {
  const download = new PictureDownload();
  missing = /a\.test/;
  await download.run(pictures.slice(0, 1));
  expect(download.failed).toEqual([]);
  expect(fetched()).toHaveLength(2);
});

test('a code that names no file keeps no picture out of the album', async () => {
  const download = new PictureDownload();
  missing = /1$/;
  await download.run([0, 1].map((index) => ({ ...pictures[index], name: `88/2#${index}` })));
  expect(fetched()).toContain('88-2-0.jpg');
  expect(download.failed.map(({ name }) => name)).toEqual(['88/2#1']);
});
