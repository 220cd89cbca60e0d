/*
 * Counts the calls of a loader to tell a kept answer from a new question. The steps of the test
 * depend on their order, since each starts with the answer that the one before has left.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { CommonStore } from '../core/CommonStore';
import { stores } from '../core/stores';
import { cacheLastSameRequest } from './cacheLastSameRequest';
import { UserStore } from './UserStore';

beforeEach(() => {
  // Only Date is faked; promises and real timers run as usual.
  vi.useFakeTimers({ toFake: ['Date'] });
  stores.commonStore = { unitId: 1, shopId: 1 } as unknown as CommonStore;
  stores.userStore = new UserStore();
});
afterEach(() => void vi.useRealTimers());

test('the same question is answered once within its time and its shop', async () => {
  let answer: unknown = { total: 1 };
  const load = vi.fn(async (_params: object) => answer);
  const ask = cacheLastSameRequest(load);
  const asked = async (params: object, ...rest: ['clearCache'?]) => {
    load.mockClear();
    // Swallows the rejection, so that a failed load is counted too.
    await ask(...([params, ...rest] as Parameters<typeof ask>)).catch(() => undefined);
    return load.mock.calls.length === 1;
  };

  expect(await asked({ ids: [1] })).toBe(true);
  vi.advanceTimersByTime(5000);
  expect(await asked({ ids: [1] })).toBe(false);
  vi.advanceTimersByTime(5000);
  // Exactly 10000 ms have passed, which is no longer less than ten seconds.
  expect(await asked({ ids: [1] })).toBe(true);
  expect(await asked({ ids: [1] }, 'clearCache')).toBe(true);
  expect(await asked({ ids: [2] })).toBe(true);
  // The question for [2] has displaced the answer for [1], as just one is kept.
  expect(await asked({ ids: [1] })).toBe(true);

  Object.assign(stores.commonStore, { shopId: 2 });
  expect(await asked({ ids: [1] })).toBe(true);

  load.mockRejectedValueOnce(new Error('down'));
  expect(await asked({ ids: [3] })).toBe(true);
  // The failure of [3] has dropped the kept answer as well.
  expect(await asked({ ids: [1] })).toBe(true);
  answer = null;
  expect(await asked({ ids: [4] })).toBe(true);
  // An empty answer such as null is not reused.
  expect(await asked({ ids: [4] })).toBe(true);
});
