import 'fake-indexeddb/auto';
import { isMainThread } from 'node:worker_threads';
import { afterAll, afterEach, beforeEach, expect, vi } from 'vitest';
import { testContract } from './server/contract/testContract';
import { endTestFile } from './src/platform/endTestFile';

// Threads have one time zone and one account of their work between them.
if (!isMainThread) {
  const refuse = () => {
    throw new Error('This test needs a process of its own: name it in vitest.config.mts');
  };
  process.cpuUsage = refuse;
  process.env = new Proxy(process.env, {
    set: (env, name, value) => (name === 'TZ' ? refuse() : Reflect.set(env, name, value)),
  });
}

// The first one is the last to run.
afterAll(endTestFile);

// No font ever comes here, and the loader would go on waiting after the end of a test file.
vi.mock('expo-font', () => ({ loadAsync: async () => undefined }));

// No server pushes anything, unless a test plays one.
vi.mock('expo/fetch', () => ({ fetch: () => new Promise(() => undefined) }));

// A busy machine needs more than the usual second.
const { waitFor } = vi;
vi.waitFor = (callback, options) =>
  waitFor(callback, { ...(typeof options === 'object' && options), timeout: 60_000 });

// Whoever finds something on a page finds the page listening too, however busy the machine is.
if (typeof window !== 'undefined') {
  const { configure, getConfig, render } = await import('@testing-library/react');
  const { asyncWrapper } = getConfig();
  configure({
    asyncUtilTimeout: 60_000,
    asyncWrapper: async (search) => {
      const found = await asyncWrapper(search);
      // Before it draws anything, React does what pages left for after their drawing.
      render(null, { container: document.createElement('div') }).unmount();
      return found;
    },
  });
}

globalThis.ResizeObserver ??= class {
  observe() {}
  unobserve() {}
  disconnect() {}
};

// Nothing is drawn here.
globalThis.requestAnimationFrame ??= (draw) => Number(setTimeout(() => draw(performance.now())));

// Screens are tested as a phone shows them.
if (typeof window !== 'undefined') window.innerWidth = 390;

// The shop's people read Chinese, whatever this machine's owner does.
globalThis.navigator ??= {} as Navigator;
Object.defineProperty(navigator, 'languages', { configurable: true, get: () => ['zh-CN'] });

// MobX only warns about state that changes outside an action; here it is a failure.
const { warn } = console;
const broken: string[] = [];
console.warn = (...args: unknown[]) => {
  if (String(args[0]).startsWith('[MobX]')) {
    broken.push(args.join(' '));
    throw new Error(args.join(' '));
  }
  warn(...args);
};
afterAll(() => {
  if (broken.length) throw new Error(broken[0]);
});

// Whoever sent a form that only our own server could read may have kept the refusal to himself.
testContract.file = expect.getState().testPath ?? '';
beforeEach(() => {
  testContract.test = expect.getState().currentTestName ?? '';
});
const tellRefused = () => {
  const refused = testContract.refused.splice(0);
  if (refused.length) throw new Error(refused.join('\n'));
};
afterEach(tellRefused);
afterAll(tellRefused);
