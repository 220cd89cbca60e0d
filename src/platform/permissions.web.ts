import type { PermissionAnswer } from './PermissionAnswer';

/** Browsers ask for the camera when it starts; pictures come through a file dialog, which needs no leave. */
export const permissions = {
  async check(permission: string): Promise<PermissionAnswer> {
    if (permission !== 'camera') return 'granted';
    if (!navigator.mediaDevices) return 'unavailable';
    const devices = await navigator.mediaDevices.enumerateDevices().catch(() => undefined);
    if (devices && !devices.some(({ kind }) => kind === 'videoinput')) return 'unavailable';
    const name = 'camera' as PermissionName;
    const state = await navigator.permissions?.query({ name }).catch(() => undefined);
    if (state?.state === 'granted') return 'granted';
    return state?.state === 'denied' ? 'blocked' : 'denied';
  },

  async request(permission: string): Promise<PermissionAnswer> {
    if (permission !== 'camera') return 'granted';
    if (!navigator.mediaDevices) return 'unavailable';
    try {
      const stream = await navigator.mediaDevices.getUserMedia({ video: true });
      for (const track of stream.getTracks()) track.stop();
      return 'granted';
    } catch (error) {
      return (error as Error).name === 'NotAllowedError' ? 'blocked' : 'unavailable';
    }
  },
};
