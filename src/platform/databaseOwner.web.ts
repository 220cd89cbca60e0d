const NAME = 'quillo-database';

const locks = globalThis.navigator?.locks;
const channel = locks && new BroadcastChannel(NAME);
let letGo: (() => void) | undefined;

function own(options: LockOptions): Promise<boolean> {
  return new Promise((resolve, reject) => {
    const hold = (lock: Lock | null) => {
      resolve(lock !== null);
      if (!lock) return;
      return new Promise<void>((done) => {
        letGo = done;
      });
    };
    locks.request(NAME, options, hold).catch(reject);
  });
}

export const databaseOwner = {
  async tryToOwn() {
    return !locks || Boolean(letGo) || own({ ifAvailable: true });
  },

  async takeOver() {
    const owned = own({});
    // Had it not been noted before the other tab lets go, that one would get the files back at once.
    await locks.query();
    channel.postMessage('wanted');
    await owned;
  },

  release() {
    letGo?.();
    letGo = undefined;
  },

  onWanted(listener: () => void) {
    channel?.addEventListener('message', () => {
      if (letGo) listener();
    });
  },
};
