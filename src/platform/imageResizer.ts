import { ImageManipulator, type ImageRef, SaveFormat } from 'expo-image-manipulator';
import { localFile } from './localFile';
import { middleOf } from './middleOf';
import { onWhite } from './onWhite';
import type { ResizeSettings } from './ResizeSettings';

async function save(picture: ImageRef, quality: number) {
  const { uri } = await picture.saveAsync({ compress: quality / 100, format: SaveFormat.JPEG });
  return { uri, size: await localFile.size(uri) };
}

const CUT_QUALITY = 80;

export const imageResizer = {
  /** A JPEG that fits within the limits; a smaller picture keeps its size. */
  async resize(uri: string, { maxWidth, maxHeight, quality }: ResizeSettings) {
    const original = await ImageManipulator.manipulate(await onWhite(uri)).renderAsync();
    const scale = Math.min(1, maxWidth / original.width, maxHeight / original.height);
    const width = Math.round(original.width * scale);
    return save(
      await ImageManipulator.manipulate(original).resize({ width }).renderAsync(),
      quality,
    );
  },

  /** A JPEG of exactly this size, from the middle of the picture. */
  async cut(uri: string, size: { width: number; height: number }) {
    const original = await ImageManipulator.manipulate(await onWhite(uri)).renderAsync();
    const { x, y, width, height } = middleOf(original, size);
    const crop = { originX: x, originY: y, width, height };
    const middle = ImageManipulator.manipulate(original).crop(crop).resize(size);
    return save(await middle.renderAsync(), CUT_QUALITY);
  },
};
