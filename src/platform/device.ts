import { Platform } from 'react-native';

/** The device that the application runs on. */
export const device = {
  os: Platform.OS,
  /** "17.4" on iOS, the API level on Android. */
  systemVersion: String(Platform.Version ?? ''),
  isIPad: Platform.OS === 'ios' && Platform.isPad,
};
