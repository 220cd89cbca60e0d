import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createRetainedGlobalSearchReload } from './createRetainedGlobalSearchReload';

let events: string[];
/** Ends each search that was started, in its order. */
let searches: { resolve: () => void; reject: (error: Error) => void }[];

function create() {
  return createRetainedGlobalSearchReload<[string]>({
    search: (text) => {
      events.push(text);
      return new Promise<void>((resolve, reject) => {
        searches.push({ resolve, reject });
      });
    },
    loading: () => events.push('loading'),
    dismiss: (afterHidden) => {
      events.push('dismiss');
      afterHidden?.();
    },
    alert: (message) => events.push(message),
  });
}

beforeEach(() => {
  vi.useFakeTimers();
  events = [];
  searches = [];
});

afterEach(() => {
  vi.useRealTimers();
});

test('what is typed quickly is searched for once', async () => {
  const reload = create();
  reload.schedule('裙');
  await vi.advanceTimersByTimeAsync(50);
  reload.schedule('裙子');
  await vi.advanceTimersByTimeAsync(99);
  expect(events).toEqual([]);
  await vi.advanceTimersByTimeAsync(1);
  searches[0].resolve();
  await vi.advanceTimersByTimeAsync(0);
  expect(events).toEqual(['loading', '裙子', 'dismiss']);
});

test('a letter is searched for at once, and of a scanner’s the first and the last', async () => {
  const reload = create();
  for (const text of ['6', '69', '690']) reload.startTyped(text);
  expect(events).toEqual(['loading', '6']);
  await vi.advanceTimersByTimeAsync(100);
  expect(events).toEqual(['loading', '6', 'loading', '690']);
  reload.startTyped('裙');
  expect(events.slice(4)).toEqual(['loading', '裙']);
  await vi.advanceTimersByTimeAsync(100);
  expect(events).toHaveLength(6);
});

test('only the newest search ends the loading sign or tells of a failure', async () => {
  const reload = create();
  for (const text of ['a', 'b']) {
    reload.schedule(text);
    await vi.advanceTimersByTimeAsync(100);
  }
  searches[0].reject(new Error('old'));
  await vi.advanceTimersByTimeAsync(0);
  expect(events).toEqual(['loading', 'a', 'loading', 'b']);
  searches[1].reject(new Error('new'));
  await vi.advanceTimersByTimeAsync(0);
  expect(events.slice(4)).toEqual(['dismiss', 'new']);
});

test('nothing happens while the screen is away, and never again once it is closed', async () => {
  const reload = create();
  reload.schedule('a');
  await vi.advanceTimersByTimeAsync(100);
  reload.schedule('waiting');
  reload.setActive(false);
  reload.schedule('b');
  searches[0].reject(new Error('late'));
  await vi.advanceTimersByTimeAsync(200);
  expect(events).toEqual(['loading', 'a', 'dismiss']);
  reload.setActive(true);
  reload.dispose();
  reload.setActive(true);
  reload.schedule('c');
  await vi.advanceTimersByTimeAsync(200);
  expect(events).toHaveLength(3);
});
