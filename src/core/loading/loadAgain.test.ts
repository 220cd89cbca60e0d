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

test.each([
  ['what was lost comes later', NetErrorType.TimeOut, 2],
  ['what was refused isn’t asked with each page again', NetErrorType.BusinessError, 1],
])('%s', async (_reason, type, times) => {
  const load = vi.fn().mockRejectedValueOnce(new KZError(type, '')).mockResolvedValue('there');
  await loadInBackground(load);
  await loadAgain();
  expect(load).toHaveBeenCalledTimes(times);
});
