import { t } from '../core/texts/i18n';

/** Browsers can't show every kind of picture that phones take, such as HEIC. */
export const readPicture = (file: Blob) =>
  createImageBitmap(file).catch(() => {
    throw new Error(t('pictureUnusable'));
  });
