import { IDBFactory } from 'fake-indexeddb';
import { afterAll, afterEach, aroundAll, beforeEach, expect, vi } from 'vitest';
import { testContract } from './server/contract/testContract';
import { closeDb } from './server/core/records/db';
import { endTestFile } from './src/platform/endTestFile';
import { prepareThread } from './vitest.thread';

const thread = globalThis as { isPrepared?: boolean };
if (!thread.isPrepared) prepareThread();
thread.isPrepared = true;

globalThis.indexedDB = new IDBFactory();

const { warn } = console;

// Also when the file's own last steps fail.
aroundAll(async (runFile) => {
  try {
    await runFile();
  } finally {
    await endTestFile();
    console.warn = warn;
    closeDb();
  }
});

// No font ever comes here, and the loader would go on waiting after the end of a test file.
vi.mock('expo-font', () => ({ loadAsync: async () => undefined }));

// No server pushes anything, unless a test plays one.
vi.mock('expo/fetch', () => ({ fetch: () => new Promise(() => undefined) }));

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

// Screens are tested as a phone shows them.
if (typeof window !== 'undefined') window.innerWidth = 390;

// MobX only warns about state that changes outside an action; here it is a failure.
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
