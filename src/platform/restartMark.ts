import { kvStore } from './kvStore';

const KEY = 'restartedForUpdate';

/** Phones name the link that has started the application again after it restarts itself. */
export const restartMark = {
  leave: () => kvStore.set(KEY, '1'),

  /** Whether it was left; it holds once. */
  async take() {
    const isLeft = Boolean(await kvStore.get(KEY));
    if (isLeft) await kvStore.remove(KEY);
    return isLeft;
  },
};
