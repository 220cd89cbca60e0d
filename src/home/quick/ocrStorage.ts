import {
  requestCameraPermission,
  requestPhotoLibrayPermission,
} from '../../components/picture/devicePermissions';
import { ActionSheet } from '../../components/popup/ActionSheet';
import { AppAlert } from '../../components/popup/AppAlert';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { t } from '../../core/i18n';
import { PermissionSvc } from '../../core/PermissionSvc';
import { hasRoute } from '../../navigation/routeRegistry';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { UploadSvc } from '../../net/UploadSvc';
import { imagePicker } from '../../platform/imagePicker';

const PURPOSE = '用于新增货品添加图片的场景';

const sources = [
  {
    title: 'takePhotos',
    allow: () => requestCameraPermission(PURPOSE),
    refused: 'giveCameraPre',
    pick: () => imagePicker.openCamera(),
    failed: 'pleaseTakePhotosAgain',
    log: '拍照失败',
  },
  {
    title: 'selectFromLibrary',
    allow() {
      PermissionSvc.checkStoragePermission(PURPOSE);
      return requestPhotoLibrayPermission();
    },
    refused: 'giveAlbumPre',
    pick: () => imagePicker.openPicker(),
    failed: 'pleaseSelAgain',
    log: '从相册选择照片失败',
  },
] as const;

async function pickTicket({ allow, refused, pick, failed, log }: (typeof sources)[number]) {
  const answer = await allow();
  if (answer !== 'granted' && answer !== 'limited') {
    AppAlert.alert(t(refused));
    return undefined;
  }
  try {
    return await pick();
  } catch (error) {
    kzlog(log);
    kzlog(JSON.stringify((error as Error).message));
    AppAlert.alert(t(failed));
    return undefined;
  }
}

/** Puts the goods of a supplier's paper ticket into stock: its photo is read on the server. */
export function ocrStorage(navigation: ScreenProps['navigation']) {
  if (!hasRoute('OcrStorageScreen')) {
    navigation.navigate('OcrStorageScreen');
    return;
  }
  const options = sources.map(({ title }) => t(title));
  const sheet = { title: t('selectedHintPrefix'), options, cancelText: t('cancel') };
  ActionSheet.showActionSheetWithOptions(sheet, async (index) => {
    const photo = await pickTicket(sources[index]);
    if (!photo) return;
    Toast.loading();
    try {
      const docId = await UploadSvc.uploadFileV2(photo);
      Toast.dismiss();
      navigation.navigate('OcrStorageScreen', { docId, type: 'sync' });
    } catch (error) {
      Toast.dismiss(() => showError(error));
    }
  });
}
