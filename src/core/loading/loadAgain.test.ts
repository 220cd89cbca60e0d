import { expect, test, vi } from 'vitest';
import { KZError } from '../../net/KZError';
import { NetErrorType } from '../../net/NetErrorType';
import { stores } from '../stores';
import { setupLogger } from '../usage/AppLogger';
import { againLater, loadAgain, loadInBackground } from './loadAgain';

setupLogger();
Object.assign(stores, { commonStore: {}, userStore: {} });

test('a network that returns while loads still wait in vain isn’t missed', async () => {
  let cut = (_error: Error) => {};
  const waiting = new Promise((_resolve, reject) => {
    cut = reject;
  });
  const load = vi.fn().mockReturnValueOnce(waiting).mockResolvedValue('there');
  againLater(load);
  const loads = loadAgain();
  loadAgain();
  cut(new Error('timeout'));
  await loads;
  expect(load).toHaveBeenCalledTimes(2);
});

test('what was lost comes with the next page', async () => {
  const lost = new KZError(NetErrorType.TimeOut, '');
  const load = vi.fn().mockRejectedValueOnce(lost).mockResolvedValue('there');
  await loadInBackground(load);
  await loadAgain();
  expect(load).toHaveBeenCalledTimes(2);
});

test.each([
  ['a server that was busy', new KZError(NetErrorType.BusinessError, '')],
  ['a fault of the server', new KZError(NetErrorType.HttpError, '')],
  ['an answer that nobody understands', new TypeError('rows')],
])('%s is asked again, but not with each page', async (_what, error) => {
  vi.useFakeTimers();
  const load = vi.fn().mockRejectedValue(error);
  await loadInBackground(load);
  // A page opens each second for an hour.
  for (let page = 0; page < 3600; page += 1) {
    vi.advanceTimersByTime(1000);
    await loadAgain();
  }
  expect(load.mock.calls.length).toBeGreaterThan(5);
  expect(load.mock.calls.length).toBeLessThan(40);
  load.mockClear();
  load.mockResolvedValue('there');
  vi.advanceTimersByTime(120_000);
  await loadAgain();
  expect(load).toHaveBeenCalledTimes(1);
  load.mockClear();
  vi.advanceTimersByTime(3_600_000 * 24);
  await loadAgain();
  expect(load).not.toHaveBeenCalled();
  vi.useRealTimers();
});
