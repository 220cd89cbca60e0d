import { type Permission, PermissionsAndroid } from 'react-native';
import type { PermissionAnswer } from './PermissionAnswer';

/** The user lets the application see some photos; it may save others all the same. */
const hasSelectedPhotos = async (permission: string) =>
  permission === 'android.permission.READ_MEDIA_IMAGES' &&
  (await PermissionsAndroid.check(
    'android.permission.READ_MEDIA_VISUAL_USER_SELECTED' as Permission,
  ));

/** Android's permissions have the system's own names. */
export const permissions = {
  async check(permission: string): Promise<PermissionAnswer> {
    if (await PermissionsAndroid.check(permission as Permission)) return 'granted';
    return (await hasSelectedPhotos(permission)) ? 'limited' : 'denied';
  },

  async request(permission: string): Promise<PermissionAnswer> {
    const answer = await PermissionsAndroid.request(permission as Permission);
    if (answer !== 'granted' && (await hasSelectedPhotos(permission))) return 'limited';
    return answer === 'never_ask_again' ? 'blocked' : answer;
  },
};
