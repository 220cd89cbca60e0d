import * as Sharing from 'expo-sharing';
import { pictureFile } from './pictureFile';

/** Hands pictures to other applications. */
export const shareSheet = {
  isAvailable: () => Sharing.isAvailableAsync(),

  /** The system's sheet takes one file at a time, so several are offered one after another. */
  async sharePictures(addresses: string[]): Promise<void> {
    for (const address of addresses) {
      await Sharing.shareAsync(await pictureFile(address), { mimeType: 'image/jpeg' });
    }
  },
};
