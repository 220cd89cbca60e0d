import { t } from '../core/texts/i18n';
import { saveFile } from './download.web';
import type { SharedText } from './SharedText';

async function fileOf(address: string, name: string): Promise<File> {
  const answer = await fetch(address);
  if (!answer.ok) throw new Error(`${answer.status} ${answer.statusText}`);
  const content = await answer.blob();
  return new File([content], name, { type: content.type });
}

/** Who closes the sheet again has changed his mind, which is no failure. */
async function share(data: ShareData) {
  if (!navigator.canShare?.(data)) {
    if (!data.files) throw new Error(t('sharingMissing'));
    // Without a sheet they are saved, and the browser shows where.
    for (const file of data.files) saveFile(file, file.name);
    return;
  }
  await navigator.share(data).catch((error: Error) => {
    if (error.name !== 'AbortError') throw error;
  });
}

/** Phone browsers share files and texts; most others can't. */
export const shareSheet = {
  async isAvailable(): Promise<boolean> {
    const probe = new File([''], 'picture.jpg', { type: 'image/jpeg' });
    return Boolean(navigator.canShare?.({ files: [probe] }));
  },

  async sharePictures(addresses: string[]): Promise<void> {
    const files = addresses.map((address, index) => fileOf(address, `picture-${index + 1}.jpg`));
    await share({ files: await Promise.all(files) });
  },

  shareText: (content: SharedText) => share({ ...content }),

  async sharePdf(address: string, name: string): Promise<void> {
    await share({ files: [await fileOf(address, name)] });
  },
};
