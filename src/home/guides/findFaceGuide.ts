import { Toast } from '../../components/popup/Toast';
import { Base64 } from '../../core/Base64';
import { captureSession } from '../../core/loading/captureSession';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { faceIDStoreInstance } from '../../login/biometric/FaceIDStore';
import { PasswordSvc } from '../../login/PasswordSvc';
import type { KZError } from '../../net/KZError';
import { FaceGuideDialog } from './FaceGuideDialog';
import { PasswordConfirmDialog } from './PasswordConfirmDialog';
import { passwordFault } from './passwordFault';

/** Offers biometric login once to each account, on devices that can recognise their user. */
export async function findFaceGuide() {
  await faceIDStoreInstance.getSysFaceIDState();
  await faceIDStoreInstance.getStorageFaceInfo();
  const { supportLogin, isAppOpen, isHasGrid, isSupportFaceID } = faceIDStoreInstance;
  if (!supportLogin || isAppOpen || isHasGrid) return;
  return () =>
    FaceGuideDialog.show({
      icon: isSupportFaceID ? 'ic_face' : 'denglu_zhiwen',
      title: t(isSupportFaceID ? 'face_gride_title' : 'fingerprint_gride_title'),
      message: t(isSupportFaceID ? 'face_gride_explain' : 'fingerprint_gride_explain'),
      onConfirm: confirmPassword,
      onCancel: decline,
    });
}

const decline = () => faceIDStoreInstance.handleSaveFaceInfo(false, undefined, true);

/** The password is what the device will log in with, so it has to be the right one. */
function confirmPassword() {
  const isSameSession = captureSession();
  PasswordConfirmDialog.show({
    title: t('confirm_pwd'),
    message: t('please_input'),
    account: stores.userStore.user?.loginName ?? '',
    messageEnd: t('account_pwd'),
    options: [{ hint: t('input_pwd') }],
    closeWhenConfirm: false,
    onCancel: decline,
    async onConfirm([password], close, input) {
      const fault = passwordFault(password, stores.userStore.isBoss());
      if (fault) {
        Toast.show(t(fault));
        if (!password) input.resetValue();
        return;
      }
      Toast.loading();
      try {
        await PasswordSvc.check(password);
        if (!isSameSession()) return;
        await faceIDStoreInstance.handleSaveFaceInfo(true, Base64.encode(password), true);
      } catch (error) {
        Toast.dismiss(() => Toast.show((error as KZError).message));
        input.resetValue();
        return;
      }
      close();
      Toast.success(t(faceIDStoreInstance.isSupportFaceID ? 'faceid_open' : 'fingerprint_open'));
    },
  });
}
