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
  expect(await imagePicker.openPickerForSeveral(2, inFullSize)).toEqual([
    'blob:a.jpg',
    'blob:b.jpg',
  ]);
  expect(resize.mock.lastCall?.[1].maxWidth).toBe(maxWidth);
});
