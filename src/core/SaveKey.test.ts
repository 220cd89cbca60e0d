import { beforeAll, expect, test, vi } from 'vitest';
import { KZError } from '../net/KZError';
import { ALREADY_SAVED, SaveKey } from './SaveKey';
import { stores } from './stores';

beforeAll(() => {
  stores.userStore = { user: null } as never;
});

test.each([0, undefined, 7])(
  'a save that came to %s and lost its answer is told once, not asked for ever',
  async (val) => {
    const saveKey = new SaveKey();
    const refusal = Object.assign(Object.create(KZError.prototype), {
      errorCode: ALREADY_SAVED,
      extErrorInfo: { data: { val } },
    });
    const send = vi.fn().mockRejectedValue(refusal);
    const former = saveKey.current;
    await expect(saveKey.save(send)).rejects.toBe(refusal);
    expect(send.mock.calls).toEqual([
      [former, undefined],
      [former, val],
    ]);
    expect(saveKey.current).not.toBe(former);
  },
);

test('two tills with one login that begin in the same moment don’t take each other’s save for their own', async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 60_000 });
  const own = new SaveKey().current;
  vi.resetModules();
  (await import('./stores')).stores.userStore = { user: null } as never;
  const other = new (await import('./SaveKey')).SaveKey().current;
  vi.useRealTimers();
  expect(Math.floor(Number(other.split(' ').at(-1)))).toBe(
    Math.floor(Number(own.split(' ').at(-1))),
  );
  expect(other).not.toBe(own);
});
