/*
 * Passes calls on to the native configuration; user information that is left out goes over as an
 * empty record.
 */
import { nativeConfig } from '../platform/nativeConfig';

export const NativeConfigBridge = {
  setScreenStatus(status: unknown) {
    nativeConfig.setScreenStatus(status);
  },
  startGetui() {
    nativeConfig.startGetui();
  },
  identifierForVendor: () => nativeConfig.identifierForVendor(),
  syncUserInfoToNative(info: Record<string, unknown> = {}) {
    nativeConfig.syncUserInfoToNative(info);
  },
};
