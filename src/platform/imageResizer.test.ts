import { expect, test, vi } from 'vitest';
import { t } from '../core/texts/i18n';
import { imageResizer } from './imageResizer';

test('a picture that the browser can’t read is refused in the user’s language', async () => {
  const cause = new DOMException('The source image could not be decoded.', 'InvalidStateError');
  vi.stubGlobal('createImageBitmap', () => Promise.reject(cause));
  const resized = imageResizer.resize('data:image/heic;base64,AAAA', {
    maxWidth: 9,
    maxHeight: 9,
    quality: 80,
  });
  await expect(resized).rejects.toThrow(t('pictureUnusable'));
});
