import { AppStorage } from '../AppStorage';

/** Does something the first time on this device. Where that can't be read, it was done. */
export async function onceOnDevice(key: string, work: () => void) {
  try {
    await AppStorage.load({ key });
  } catch (error) {
    if ((error as Error).name !== 'NotFoundError') return;
    work();
    await AppStorage.save({ key, data: '1' }).catch(() => undefined);
  }
}
