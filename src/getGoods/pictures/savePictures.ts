import { requestPhotoLibraryPermission } from '../../components/picture/devicePermissions';
import { AppAlert } from '../../components/popup/AppAlert';
import { Toast } from '../../components/popup/Toast';
import { captureSession } from '../../core/loading/captureSession';
import { t } from '../../core/texts/i18n';
import { listed } from '../../core/texts/punctuation';
import type { StylePictures } from '../supplierPlatform';
import type { PictureDownload, SuppliedPicture } from './PictureDownload';

const MOST_NAMED = 8;

/** The pictures of styles, named by their code and their place. */
export const picturesOf = (styles: readonly StylePictures[]): SuppliedPicture[] =>
  styles.flatMap(({ code, pictures }) =>
    pictures.flatMap(({ org }, index) =>
      org?.length ? { urls: org, name: `${code}-${index + 1}` } : [],
    ),
  );

/** Saves pictures to the album, and says at the end which are missing: these can be tried again. */
export async function savePictures(download: PictureDownload, pictures: SuppliedPicture[]) {
  if (download.isRunning) return;
  const answer = await requestPhotoLibraryPermission();
  if (answer !== 'granted' && answer !== 'limited') {
    AppAlert.alert(t('giveAlbumPre'));
    return;
  }
  if (pictures.every(download.isSaved)) {
    Toast.show(t('picturesSavedAlready'));
    return;
  }
  const isSameSession = captureSession();
  await download.run(pictures);
  if (!isSameSession()) return;
  const { failed } = download;
  if (!failed.length) {
    Toast.success(t('saveSuccess'));
    return;
  }
  const names = failed.slice(0, MOST_NAMED).map(({ name }) => name);
  const more = failed.length > names.length ? '…' : '';
  const message = t('picturesMissing', { count: failed.length, names: listed(names) + more });
  AppAlert.alert(
    t('hint'),
    message,
    [{ text: t('cancel') }, { text: t('retry'), onPress: () => savePictures(download, pictures) }],
    { belongsTo: 'session' },
  );
}
