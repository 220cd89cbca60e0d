import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import { device } from '../../platform/device';
import type { PermissionAnswer } from '../../platform/PermissionAnswer';
import { permissions } from '../../platform/permissions';
import { AppAlert } from '../popup/AppAlert';

const ANDROID_13 = 33;

/** The system's names of the permissions for the camera and for the photos. */
export function permissionSymbol() {
  if (device.os !== 'android') return { CAMERA: 'camera', PHOTO_LIBRARY: 'photoLibrary' };
  const canReadPhotosOnly = Number(device.systemVersion) >= ANDROID_13;
  return {
    CAMERA: 'android.permission.CAMERA',
    PHOTO_LIBRARY: canReadPhotosOnly
      ? 'android.permission.READ_MEDIA_IMAGES'
      : 'android.permission.WRITE_EXTERNAL_STORAGE',
  };
}

export function requestPhotoLibraryPermission(): Promise<PermissionAnswer> {
  return permissions.request(permissionSymbol().PHOTO_LIBRARY);
}

/** Android shows no reason of its own, so the application gives it before the system asks. */
export async function checkAndShowReason(
  permission: string,
  reason: string,
): Promise<PermissionAnswer> {
  const current = await permissions.check(permission);
  if (current === 'granted') return current;
  if (device.os !== 'android') return permissions.request(permission);
  return new Promise((resolve) => {
    AppAlert.alert(
      t('reminder'),
      reason,
      [
        { text: t('reject'), onPress: () => resolve(current) },
        { text: t('agree'), onPress: () => resolve(permissions.request(permission)) },
      ],
      { onSuppressed: () => resolve(current) },
    );
  });
}

/** Says what the camera is for, then lets the system ask. */
export async function requestCameraPermission(
  reason = t('cameraPermission'),
): Promise<PermissionAnswer> {
  const { CAMERA } = permissionSymbol();
  const current = await permissions.check(CAMERA);
  // Where the system won't ask, the question needs no preparation.
  if (current !== 'denied') return current;
  PermissionSvc.checkCameraPermission(reason);
  return permissions.request(CAMERA);
}
