import { Asset } from 'expo-media-library';
import { fileOf } from './fileOf';

let lastAdded: Promise<void> = Promise.resolve();

/** The photo album of the device. */
export const album = {
  /** Pictures are fetched side by side; the library takes in one after the other. */
  async save(address: string, name = 'picture.jpg'): Promise<void> {
    const file = await fileOf(address, name);
    const added = lastAdded.then(async () => {
      await Asset.create(file);
    });
    lastAdded = added.catch(() => undefined);
    return added;
  },

  async saveVideo(address: string): Promise<void> {
    await Asset.create(await fileOf(address, 'video.mp4'));
  },
};
