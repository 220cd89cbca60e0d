import { ImageManipulator, SaveFormat } from 'expo-image-manipulator';
import { localFile } from './localFile';
import type { ResizeSettings } from './ResizeSettings';

export const imageResizer = {
  /** A JPEG that fits within the limits; a smaller picture keeps its size. */
  async resize(uri: string, { maxWidth, maxHeight, quality }: ResizeSettings) {
    const original = await ImageManipulator.manipulate(uri).renderAsync();
    const scale = Math.min(1, maxWidth / original.width, maxHeight / original.height);
    const width = Math.round(original.width * scale);
    const resized = await ImageManipulator.manipulate(original).resize({ width }).renderAsync();
    const saved = await resized.saveAsync({ compress: quality / 100, format: SaveFormat.JPEG });
    return { uri: saved.uri, size: await localFile.size(saved.uri) };
  },
};
