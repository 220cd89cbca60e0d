import { t } from '../core/texts/i18n';
import { middleOf } from './middleOf';
import type { ResizeSettings } from './ResizeSettings';
import { readPicture } from './readPicture.web';

const CUT_QUALITY = 80;

const read = async (uri: string) => readPicture(await (await fetch(uri)).blob());

async function draw(
  picture: ImageBitmap,
  size: { width: number; height: number },
  quality: number,
  { x, y, width, height } = { x: 0, y: 0, width: picture.width, height: picture.height },
) {
  const canvas = document.createElement('canvas');
  canvas.width = size.width;
  canvas.height = size.height;
  const context = canvas.getContext('2d') as CanvasRenderingContext2D;
  // A JPEG would show black where the picture shows through.
  context.fillStyle = 'white';
  context.fillRect(0, 0, canvas.width, canvas.height);
  context.drawImage(picture, x, y, width, height, 0, 0, canvas.width, canvas.height);
  picture.close();
  const blob = await new Promise<Blob | null>((resolve) =>
    canvas.toBlob(resolve, 'image/jpeg', quality / 100),
  );
  if (!blob) throw new Error(t('pictureUnusable'));
  return { uri: URL.createObjectURL(blob), size: blob.size };
}

export const imageResizer = {
  async resize(uri: string, { maxWidth, maxHeight, quality }: ResizeSettings) {
    const original = await read(uri);
    const scale = Math.min(1, maxWidth / original.width, maxHeight / original.height);
    const width = Math.round(original.width * scale);
    const height = Math.round(original.height * scale);
    return draw(original, { width, height }, quality);
  },

  async cut(uri: string, size: { width: number; height: number }) {
    const original = await read(uri);
    return draw(original, size, CUT_QUALITY, middleOf(original, size));
  },
};
