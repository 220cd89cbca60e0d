import { Dimensions, Platform } from 'react-native';

const TABLET_WIDTH = 600;
const { width, height } = Dimensions.get('screen');

/** The device that the application runs on. */
export const device = {
  os: Platform.OS,
  /** "17.4" on iOS, the API level on Android. */
  systemVersion: String(Platform.Version ?? ''),
  isIPad: Platform.OS === 'ios' && Platform.isPad,
  /** Never in a browser, whose window may have any size. */
  isTablet: Platform.OS !== 'web' && Math.min(width, height) >= TABLET_WIDTH,
};
