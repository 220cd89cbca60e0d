import { Asset } from 'expo-media-library';
import { pictureFile } from './pictureFile';

/** The photo album of the device. */
export const album = {
  async save(address: string): Promise<void> {
    await Asset.create(await pictureFile(address));
  },
};
