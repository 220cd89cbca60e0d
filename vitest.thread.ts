import 'fake-indexeddb/auto';
import { isMainThread } from 'node:worker_threads';
import { vi } from 'vitest';
import { makeMachineQuick } from './server/quickMachine';

/** What holds for all files of tests that a thread runs, one after the other. */
export function prepareThread() {
  // Threads have one time zone and one account of their work between them. What measures has a process, and a real disk.
  if (!isMainThread) {
    makeMachineQuick();
    const refuse = () => {
      throw new Error('This test needs a process of its own: name it in vitest.config.mts');
    };
    process.cpuUsage = refuse;
    process.env = new Proxy(process.env, {
      set: (env, name, value) => (name === 'TZ' ? refuse() : Reflect.set(env, name, value)),
    });
  }

  // A busy machine needs more than the usual second.
  const { waitFor } = vi;
  vi.waitFor = (callback, options) =>
    waitFor(callback, { ...(typeof options === 'object' && options), timeout: 60_000 });

  globalThis.ResizeObserver ??= class {
    observe() {}
    unobserve() {}
    disconnect() {}
  };

  // Nothing is drawn here.
  globalThis.requestAnimationFrame ??= (draw) => Number(setTimeout(() => draw(performance.now())));

  // The shop's people read Chinese, whatever this machine's owner does.
  globalThis.navigator ??= {} as Navigator;
  Object.defineProperty(navigator, 'languages', { configurable: true, get: () => ['zh-CN'] });
}
