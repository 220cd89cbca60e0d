import { afterEach, expect, test, vi } from 'vitest';
import { imageResizer } from '../platform/imageResizer';
import { NetClient } from './NetClient';
import { UploadSvc } from './UploadSvc';

afterEach(() => vi.restoreAllMocks());

const MB = 1024 * 1024;

test.each([
  ['small after one pass', [2 * MB], 1],
  ['small after two', [3 * MB, 1 * MB], 2],
  ['never small enough', [9 * MB, 8 * MB, 7 * MB, 6 * MB], 3],
])('a picture that is %s', async (_reason, sizes, passes) => {
  let pass = 0;
  vi.spyOn(imageResizer, 'resize').mockImplementation(async () => {
    pass += 1;
    return { uri: `data:image/jpeg,pass ${pass}`, size: sizes[pass - 1] };
  });
  const sent: FormData[] = [];
  NetClient.setRequestConfig({
    adapter: async (config) => {
      sent.push(config.data as FormData);
      const data = { code: 0, data: { val: 'doc1' } };
      return data;
    },
  });
  expect(await UploadSvc.uploadPicture('data:image/png,x')).toBe('doc1');
  const file = sent[0].get('file') as File;
  const uploaded = [file.name, file.type, await file.text()];
  expect(uploaded).toEqual(['file.jpeg', 'image/jpeg', `pass ${passes}`]);
});
