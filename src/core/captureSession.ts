import { stores } from './stores';

const session = () =>
  [stores.commonStore.unitId, stores.commonStore.shopId, stores.userStore.user?.userId].join();

/** Gives a test that holds as long as unit, shop and user stay those of this moment. */
export function captureSession() {
  const captured = session();
  return () => session() === captured;
}
