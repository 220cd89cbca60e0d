import { expect, test, vi } from 'vitest';
import { checkNode } from './install.mjs';

test.each([
  ['18.20.8', true],
  ['20.9.0', true],
  ['20.19.4', false],
  ['22.0.0', false],
])('Node %s is too old: %s', (version, isTooOld) => {
  vi.spyOn(console, 'error').mockReturnValue();
  const exit = vi.spyOn(process, 'exit').mockImplementation(() => undefined as never);
  checkNode(version);
  expect(exit).toHaveBeenCalledTimes(Number(isTooOld));
  vi.restoreAllMocks();
});
