import { Camera } from 'expo-camera';
import * as MediaLibrary from 'expo-media-library';
import type { PermissionAnswer } from './PermissionAnswer';

interface Response {
  status: string;
  canAskAgain: boolean;
  accessPrivileges?: 'all' | 'limited' | 'none';
}

function answerOf({ status, canAskAgain, accessPrivileges }: Response): PermissionAnswer {
  if (accessPrivileges === 'limited') return 'limited';
  if (status === 'granted') return 'granted';
  return canAskAgain ? 'denied' : 'blocked';
}

/** What the user lets the application do: "camera" and "photoLibrary". */
export const permissions = {
  async check(permission: string): Promise<PermissionAnswer> {
    if (permission === 'camera') return answerOf(await Camera.getCameraPermissionsAsync());
    return answerOf(await MediaLibrary.getPermissionsAsync());
  },

  async request(permission: string): Promise<PermissionAnswer> {
    if (permission === 'camera') return answerOf(await Camera.requestCameraPermissionsAsync());
    return answerOf(await MediaLibrary.requestPermissionsAsync());
  },
};
