import { kvStore } from './kvStore';
import { randomUuid } from './randomUuid';

const VENDOR_KEY = 'identifierForVendor';

/** The device's own side of the application: what it was told, for whoever serves it there. */
export const NativeConfigBridge = {
  screenStatus: undefined as unknown,
  userInfo: {} as Record<string, unknown>,

  setScreenStatus(status: unknown) {
    NativeConfigBridge.screenStatus = status;
  },

  /** The same as long as the application stays installed. */
  async identifierForVendor() {
    const known = await kvStore.get(VENDOR_KEY);
    if (known) return known;
    const made = randomUuid();
    await kvStore.set(VENDOR_KEY, made);
    return made;
  },

  syncUserInfoToNative(info: Record<string, unknown> = {}) {
    NativeConfigBridge.userInfo = info;
  },
};
