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
