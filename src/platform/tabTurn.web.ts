const NAME = 'quillo-scanner';

/**
 * Whose turn it is among the tabs that wait for codes: that of the one touched last. When it ends or is
 * closed, another one has it.
 */
export function waitAmongTabs() {
  const locks = globalThis.navigator?.locks;
  if (!locks) return { isOurs: () => true, end() {} };
  let held: object | undefined;
  let letGo: (() => void) | undefined;
  let queued = new AbortController();
  let isOver = false;

  const ask = (options: LockOptions) => {
    const request = {};
    const hold = () =>
      new Promise<void>((done) => {
        if (isOver) return done();
        held = request;
        letGo = done;
      });
    locks.request(NAME, options, hold).catch(() => {
      if (held !== request) return;
      // Another tab was touched.
      held = undefined;
      queue();
    });
  };
  const queue = () => {
    queued.abort();
    queued = new AbortController();
    ask({ signal: queued.signal });
  };
  const take = () => {
    if (!held && document.hasFocus()) ask({ steal: true });
  };

  window.addEventListener('focus', take);
  document.addEventListener('visibilitychange', take);
  queue();
  take();
  return {
    isOurs: () => Boolean(held),
    end() {
      isOver = true;
      held = undefined;
      queued.abort();
      letGo?.();
      window.removeEventListener('focus', take);
      document.removeEventListener('visibilitychange', take);
    },
  };
}
