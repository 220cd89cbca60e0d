import * as Sharing from 'expo-sharing';
import { Share } from 'react-native';
import { fileOf } from './fileOf';
import type { SharedText } from './SharedText';

/** Hands texts and files to other applications, of which the user chooses one. */
export const shareSheet = {
  isAvailable: () => Sharing.isAvailableAsync(),

  /** The system's sheet takes one file at a time, so several are offered one after another. */
  async sharePictures(addresses: string[]): Promise<void> {
    for (const address of addresses) {
      await Sharing.shareAsync(await fileOf(address, 'picture.jpg'), { mimeType: 'image/jpeg' });
    }
  },

  async shareText({ title, text, url }: SharedText): Promise<void> {
    await Share.share({ title, message: [text, url].filter(Boolean).join('\n') });
  },

  async sharePdf(address: string, name: string): Promise<void> {
    const options = { mimeType: 'application/pdf', UTI: 'com.adobe.pdf' };
    await Sharing.shareAsync(await fileOf(address, name), options);
  },
};
