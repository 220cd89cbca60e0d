import { expect, test, vi } from 'vitest';
import { EntryQueue } from './EntryQueue';

const refused = () => Promise.reject(new Error('库存不足'));

test('a refusal stops whoever goes on at once, not who has read it', async () => {
  const queue = new EntryQueue();
  queue.add(refused()).catch(() => undefined);
  await expect(queue.settle()).rejects.toThrow('库存不足');
  await queue.settle();

  queue.add(refused()).catch(() => undefined);
  queue.add(Promise.resolve());
  await queue.settle();

  const typed = queue.add(refused());
  await typed.catch(() => undefined);
  vi.spyOn(performance, 'now').mockReturnValue(performance.now() + 1500);
  await queue.settle();
});
