import type { RefObject } from 'react';
import type { View } from 'react-native';
import { t } from '../../core/texts/i18n';
import { album } from '../../platform/album';
import { captureView } from '../../platform/captureView';
import { ShareSvc } from '../../platform/ShareSvc';
import { shareSheet } from '../../platform/shareSheet';
import { AppAlert } from '../popup/AppAlert';
import { showError } from '../popup/showError';
import { Toast } from '../popup/Toast';
import { withLoading } from '../popup/withLoading';
import { requestPhotoLibraryPermission } from './devicePermissions';

type ViewRef = RefObject<View | null>;

function tellResult(isShared: boolean, error?: Error | string) {
  const reason = typeof error === 'string' ? error : error?.message;
  Toast.show(isShared ? t('shareSuccess') : reason || t('shareFail'));
}

/** Hands a view over to other applications as a picture, or keeps it where nothing can be shared. */
export async function shareView(view: ViewRef): Promise<boolean> {
  try {
    if (!(await shareSheet.isAvailable())) return await saveView(view);
    const shareImgUrl = await withLoading(() => captureView(view));
    ShareSvc.shareLocalImage({ shareImgUrl }, tellResult);
    return true;
  } catch (error) {
    showError(error);
    return false;
  }
}

/** Keeps a view as a picture among the user's photos. Says whether it is there. */
export async function saveView(view: ViewRef, done = t('savedToAlbum')): Promise<boolean> {
  try {
    const answer = await requestPhotoLibraryPermission();
    if (answer !== 'granted' && answer !== 'limited') {
      AppAlert.alert(t('photoPermissionMissing'));
      return false;
    }
    await withLoading(async () => album.save(await captureView(view)));
    Toast.success(done);
    return true;
  } catch (error) {
    showError(error);
    return false;
  }
}
