import { vi } from 'vitest';

let hasEnded = false;

/** A thread with a window ends with its file. */
const isShared = typeof window === 'undefined';

const timers = (['setTimeout', 'setInterval', 'setImmediate'] as const).map((name) => {
  const timer = globalThis[name];
  const apply = (
    start: typeof setTimeout,
    _: unknown,
    [callback, ...rest]: Parameters<typeof setTimeout>,
  ) => {
    // A package that the thread's next file has, too, goes on using what it found here.
    const isLater = isShared && hasEnded;
    return start((...args) => hasEnded === isLater && callback(...args), ...rest);
  };
  Object.assign(globalThis, { [name]: new Proxy(timer, { apply }) });
  return { [name]: timer };
});

/**
 * A file's thread outlives its tests, for a moment without a window or for the next file. So whatever they
 * have drawn is taken away, what is being loaded has come, and no timer of theirs does anything any more.
 */
export async function endTestFile() {
  if (globalThis.document?.body.firstChild) {
    const { cleanup } = await import('@testing-library/react');
    cleanup();
  }
  await vi.dynamicImportSettled();
  hasEnded = true;
  if (!isShared) return;
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.unstubAllEnvs();
  Object.assign(globalThis, ...timers);
  vi.resetModules();
}
