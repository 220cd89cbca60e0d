import { launchImageLibraryAsync } from 'expo-image-picker';
import { expect, test, vi } from 'vitest';
import { imagePicker } from './imagePicker';
import { imageResizer } from './imageResizer';

vi.mock('expo-image-picker', () => ({ launchImageLibraryAsync: vi.fn() }));

test.each([
  ['small enough for the server', false, 1080],
  ['in full size, where the shop wants them so', true, Number.POSITIVE_INFINITY],
])('chosen pictures come %s, and no more than may be', async (_how, inFullSize, maxWidth) => {
  const assets = ['a', 'b', 'c'].map((name) => ({ uri: `blob:${name}` }));
  vi.mocked(launchImageLibraryAsync).mockResolvedValue({ assets } as never);
  const resize = vi
    .spyOn(imageResizer, 'resize')
    .mockImplementation(async (uri) => ({ uri: `${uri}.jpg`, size: 1 }));
  expect(await imagePicker.openPickerForSeveral(2, vi.fn(), inFullSize)).toEqual([
    'blob:a.jpg',
    'blob:b.jpg',
  ]);
  expect(resize.mock.lastCall?.[1].maxWidth).toBe(maxWidth);
});

test('a chosen picture that the device can’t read takes none of the others along, and is told', async () => {
  const assets = ['a', 'heic', 'c'].map((name) => ({ uri: `blob:${name}` }));
  vi.mocked(launchImageLibraryAsync).mockResolvedValue({ assets } as never);
  const unreadable = new Error('浏览器无法处理此图片');
  vi.spyOn(imageResizer, 'resize').mockImplementation(async (uri) => {
    if (uri === 'blob:heic') throw unreadable;
    return { uri, size: 1 };
  });
  const tell = vi.fn();
  expect(await imagePicker.openPickerForSeveral(9, tell)).toEqual(['blob:a', 'blob:c']);
  expect(tell.mock.calls).toEqual([[unreadable]]);
});
