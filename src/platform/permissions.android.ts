import { type Permission, PermissionsAndroid } from 'react-native';
import type { PermissionAnswer } from './PermissionAnswer';

/** Android's permissions have the system's own names. */
export const permissions = {
  async check(permission: string): Promise<PermissionAnswer> {
    return (await PermissionsAndroid.check(permission as Permission)) ? 'granted' : 'denied';
  },

  async request(permission: string): Promise<PermissionAnswer> {
    const answer = await PermissionsAndroid.request(permission as Permission);
    return answer === 'never_ask_again' ? 'blocked' : answer;
  },
};
