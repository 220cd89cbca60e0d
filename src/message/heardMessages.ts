import { AppStorage } from '../core/AppStorage';
import { stores } from '../core/stores';

const storageKey = () => {
  const { unitId, userId } = stores.commonStore;
  return `newestMessage-${unitId}-${userId}`;
};

/** The newest message that its reader has been told of on this device; undefined before his first start there. */
export const newestHeard = () =>
  AppStorage.load<number>({ key: storageKey() }).catch(() => undefined);

/** He has been told of these, so they are nothing new at the next start. */
export async function noteHeard(ids: number[]) {
  const key = storageKey();
  const known = (await newestHeard()) ?? 0;
  await AppStorage.save({ key, data: Math.max(known, ...ids) });
}
