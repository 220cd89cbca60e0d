import { BackHandler, Platform } from 'react-native';

/** Closes the application; false where only the user can do that. */
export function leaveApplication(): boolean {
  BackHandler.exitApp();
  return Platform.OS === 'android';
}
