/*
 * Registers the device screens by route name, each with a role for its presentation and a `load`
 * function whose dynamic import puts off fetching the screen's module until it is called.
 */
import { defineRoutes } from '../navigation/defineRoutes';

export default defineRoutes({
  CommonScanScreen: { role: 'native_fullscreen', load: () => import('./scan/CommonScanScreen') },
  CameraScanSettingScreen: {
    role: 'native_fullscreen',
    load: () => import('./scan/CameraScanSettingScreen'),
  },
  TakePhotoScreen: { role: 'native_fullscreen', load: () => import('./scan/TakePhotoScreen') },
  SmartScannerConfigScreen: {
    role: 'business_detail',
    load: () => import('./settings/SmartScannerConfigScreen'),
  },
  CloudDeviceNetConfigScreen: {
    role: 'business_detail',
    load: () => import('./setup/CloudDeviceNetConfigScreen'),
  },
});
