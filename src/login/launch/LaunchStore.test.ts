/*
 * Checks how LaunchStore behaves when a start fails or is left early: a timeout is retried by
 * timer, a refusal is not, and nothing navigates after leave. Each test gets a new store from
 * open, with navigation stubbed and the network spied on.
 */
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { openTestShop } from '../../bill/testShop';
import { stores } from '../../core/stores';
import { navigationRef } from '../../navigation/navigationRef';
import { KZError } from '../../net/KZError';
import { NetClient } from '../../net/NetClient';
import { NetErrorType } from '../../net/NetErrorType';
import { LaunchStore } from './LaunchStore';

beforeAll(() => openTestShop());
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

function open() {
  // Only these two are faked, so a test can fire or count the retry timers by hand.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  // Plain assignment on the shared stores, which restoreAllMocks does not undo; each call of open
  // sets both again.
  Object.assign(stores, { loadCache: async () => {}, startSync: async () => {} });
  const navigate = vi.spyOn(navigationRef, 'navigate').mockReturnValue(undefined);
  return { store: new LaunchStore(), navigate, net: vi.spyOn(NetClient, 'post') };
}

test('a start that found no line goes on by itself when there is one', async () => {
  const { store, navigate, net } = open();
  // Two failures are queued: the first meets syncData, the second the retry of the first timer.
  // The retry of the second timer finds none left and gets through.
  for (const _ of [1, 2]) net.mockRejectedValueOnce(new KZError(NetErrorType.TimeOut, '超时'));
  await store.syncData();
  expect(store.syncError?.message).toBe('超时');
  await vi.advanceTimersToNextTimerAsync();
  expect(navigate).not.toHaveBeenCalled();
  await vi.advanceTimersToNextTimerAsync();
  vi.useRealTimers();
  await vi.waitFor(() => expect(navigate).toHaveBeenCalledOnce());
});

test('whoever went on to the login stays there', async () => {
  const { store, navigate, net } = open();
  net.mockRejectedValueOnce(new KZError(NetErrorType.TimeOut, '超时'));
  await store.syncData();
  // Starts a second attempt and leaves while it is under way, with the retry of the first failure
  // possibly still waiting.
  const late = store.syncData();
  store.leave();
  await late;
  // Leaving must do both: clear the timer and keep the late attempt from navigating.
  expect([vi.getTimerCount(), navigate.mock.calls]).toEqual([0, []]);
});

test('nor is he taken into the shop when its data arrives late', async () => {
  const { store, navigate } = open();
  vi.useRealTimers();
  let arrive = () => {};
  const sync = new Promise<void>((resolve) => {
    arrive = resolve;
  });
  const startSync = vi.fn(() => sync);
  Object.assign(stores, { startSync });
  const late = store.syncData();
  // Waits until the sync has begun, so that leave falls in the middle of it and not before.
  await vi.waitFor(() => expect(startSync).toHaveBeenCalled());
  store.leave();
  arrive();
  await late;
  expect(navigate).not.toHaveBeenCalled();
});

test('a refusal is not asked again', async () => {
  const { store, net } = open();
  net.mockRejectedValueOnce(new KZError(NetErrorType.BusinessError, '账号已停用'));
  await store.syncData();
  // Unlike a timeout, a business error leaves its message and no timer.
  expect([store.syncError?.message, vi.getTimerCount()]).toEqual(['账号已停用', 0]);
});
