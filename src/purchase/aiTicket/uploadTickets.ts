import {
  requestCameraPermission,
  requestPhotoLibraryPermission,
} from '../../components/picture/devicePermissions';
import { AppAlert } from '../../components/popup/AppAlert';
import { PromptInputDialog } from '../../components/popup/PromptInputDialog';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { loadInBackground } from '../../core/loading/loadAgain';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { imagePicker } from '../../platform/imagePicker';
import type { ReadingTaskStore } from './ReadingTaskStore';
import { supplierBillOnPhoto } from './supplierBillOnPhoto';
import { UploadSource } from './UploadSourceSheet';

const MOST_AT_ONCE = 9;

const isAllowed = (answer: string) => answer === 'granted' || answer === 'limited';

interface Upload {
  store: ReadingTaskStore;
  navigation: ScreenProps['navigation'];
  source?: UploadSource;
}

async function send({ store, navigation }: Upload, paths: string[]) {
  if (paths.length > 1) {
    const result = await store.uploadPhotos(paths, (current, total) =>
      Toast.loading(t('aiTicketUploadTaskProgress', { current, total })),
    );
    if (result.failedCount) {
      const { successCount: num, failedCount: failed } = result;
      AppAlert.alert(t('scanUploadResult', { num, failed }));
    }
    return;
  }
  const param = store.kind === 'ticket' ? await supplierBillOnPhoto(paths[0]) : undefined;
  if (param) navigation.navigate('ScanStorageScreen', { param });
  else await store.uploadPhoto(paths[0]);
}

async function upload(how: Upload, paths: string[]) {
  if (!paths.length) return;
  try {
    await withLoading(() => send(how, paths));
    await how.store.reload();
  } catch (error) {
    kzlog(`上传小票失败: ${(error as Error).message}`);
    AppAlert.alert(t('pleaseSelAgain'));
  }
}

/** Has photos read that come from the camera or the album, or the ticket behind a link. */
export async function uploadTickets(how: Upload) {
  const { source, store, navigation } = how;
  if (source === UploadSource.album) {
    if (!isAllowed(await requestPhotoLibraryPermission())) return AppAlert.alert(t('giveAlbumPre'));
    return upload(how, await imagePicker.openPickerForSeveral(MOST_AT_ONCE, showError));
  }
  if (source === UploadSource.camera) {
    if (!isAllowed(await requestCameraPermission())) return AppAlert.alert(t('giveCameraPre'));
    navigation.navigate('TakePhotoScreen', { callBack: (path: string) => upload(how, [path]) });
  }
  if (source === UploadSource.link) {
    PromptInputDialog.show({
      title: t('scanTicketLink'),
      noDismissWhenCheckFail: true,
      async onConfirm(link) {
        if (!link.trim()) return;
        await withLoading(() => store.readLink(link.trim()));
        await loadInBackground(() => store.reload());
      },
    });
  }
}
