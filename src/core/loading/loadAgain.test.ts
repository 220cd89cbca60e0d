import { expect, test, vi } from 'vitest';
import { stores } from '../stores';
import { setupLogger } from '../usage/AppLogger';
import { againLater, loadAgain } from './loadAgain';

test('a network that returns while loads still wait in vain isn’t missed', async () => {
  setupLogger();
  Object.assign(stores, { commonStore: {}, userStore: {} });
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
