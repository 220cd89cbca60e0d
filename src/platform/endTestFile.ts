import { vi } from 'vitest';

let hasEnded = false;

for (const name of ['setTimeout', 'setInterval', 'setImmediate'] as const) {
  const apply = (
    start: typeof setTimeout,
    _: unknown,
    [callback, ...rest]: Parameters<typeof setTimeout>,
  ) => start((...args) => !hasEnded && callback(...args), ...rest);
  Object.assign(globalThis, { [name]: new Proxy(globalThis[name], { apply }) });
}

/**
 * A file's process outlives its tests for a moment, and then has no window. So whatever they have
 * drawn is taken away, what is being loaded has come, and no timer does anything any more.
 */
export async function endTestFile() {
  if (globalThis.document?.body.firstChild) {
    const { cleanup } = await import('@testing-library/react');
    cleanup();
  }
  await vi.dynamicImportSettled();
  hasEnded = true;
}
