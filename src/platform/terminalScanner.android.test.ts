/*
 * Subscribes to the terminal's scanner through a fake native module, calls its listeners by hand,
 * and checks that stopping removes them.
 */
import { expect, test, vi } from 'vitest';
import { terminalScanner } from './terminalScanner.android';

/**
 * Mocks are lifted above the imports, so the set their factory uses must be hoisted as well.
 */
const { heard } = vi.hoisted(() => ({ heard: new Set<(scan: { code: string }) => void>() }));
vi.mock('expo', () => ({
  requireOptionalNativeModule: () => ({
    addListener(_event: 'PDA_RECEIVE', listener: (scan: { code: string }) => void) {
      heard.add(listener);
      return { remove: () => heard.delete(listener) };
    },
  }),
}));

test('codes of the built-in scanner arrive until nobody wants them any more', () => {
  const codes: string[] = [];
  const stop = terminalScanner.subscribe((code) => codes.push(code));
  for (const listener of heard) listener({ code: 'A1001' });
  stop();
  expect([codes, heard.size]).toEqual([['A1001'], 0]);
});
