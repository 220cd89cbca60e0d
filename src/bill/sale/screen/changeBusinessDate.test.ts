import { afterEach, expect, test, vi } from 'vitest';
import type { Json } from '../../../core/Json';
import { openTestShop } from '../../testShop';
import { watchNewDay } from './changeBusinessDate';

afterEach(() => vi.useRealTimers());

test('a till that stays on overnight books the next bill on the new day', async () => {
  const store = await openTestShop();
  vi.useFakeTimers({ toFake: ['Date', 'setInterval', 'clearInterval'] });
  vi.setSystemTime('2026-12-22T21:00:00');
  store.reset();
  let hasContent = true;
  const stop = watchNewDay(store, () => hasContent);
  vi.setSystemTime('2026-12-23T00:10:00');
  vi.advanceTimersByTime(60_000);
  expect(store.date).toBe('2026-12-22');
  hasContent = false;
  vi.advanceTimersByTime(60_000);
  expect(store.date).toBe('2026-12-23');
  stop();

  // That bill isn't finished before the day after; another one was dated by hand.
  const draft = store.formData();
  const dated: Json = { ...draft, main: { ...draft.main, proDate: '2026-12-20' } };
  vi.setSystemTime('2026-12-24T09:00:00');
  await store.loadDraft(draft);
  expect(store.date).toBe('2026-12-24');
  await store.loadDraft(dated);
  expect(store.date).toBe('2026-12-20');
});
