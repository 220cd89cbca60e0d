import { stores } from '../stores';

/** Names who is at work, and where. */
export const sessionName = () =>
  [stores.commonStore.unitId, stores.commonStore.shopId, stores.userStore.user?.userId].join();

/** Gives a test that holds as long as unit, shop and user stay those of this moment. */
export function captureSession() {
  const captured = sessionName();
  return () => sessionName() === captured;
}
