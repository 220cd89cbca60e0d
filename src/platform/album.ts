import { Asset } from 'expo-media-library';
import { fileOf } from './fileOf';

/** The photo album of the device. */
export const album = {
  async save(address: string): Promise<void> {
    await Asset.create(await fileOf(address, 'picture.jpg'));
  },

  async saveVideo(address: string): Promise<void> {
    await Asset.create(await fileOf(address, 'video.mp4'));
  },
};
