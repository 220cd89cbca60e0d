/*
 * Checks the search history against the app's storage: each user has a list of his own, trimmed,
 * newest first and limited in length.
 */
import { expect, test } from 'vitest';
import { CommonStore } from '../../core/CommonStore';
import { stores } from '../../core/stores';
import type { LoginRecord } from '../../net/LoginRecord';
import { UserStore } from '../../net/UserStore';
import { searchHistory } from './searchHistory';

const KEY = 'customerRecord';

test('whoever logs in next finds his own searches, not those of the last one', async () => {
  stores.commonStore = new CommonStore();
  stores.userStore = new UserStore();
  const logIn = (userId: number) => stores.userStore.saveUser({ userId } as LoginRecord);
  logIn(101);
  await searchHistory.add(KEY, '13912345678');
  await searchHistory.add(KEY, ' 刘海燕 ');
  logIn(201);
  expect(await searchHistory.load(KEY)).toEqual([]);
  // User 201 clears a history under the same key, which must leave that of 101 alone.
  await searchHistory.add(KEY, '王');
  await searchHistory.clear(KEY);
  logIn(101);
  expect(await searchHistory.load(KEY)).toEqual(['刘海燕', '13912345678']);
});

// Runs on the stores that the first test has set up.
test('the last five searches are kept, and one that comes again moves to the front', async () => {
  // Each add is awaited because it loads the list and saves it again. After 'f' the list is f, e,
  // d, c, b, and the second 'd' only moves up.
  for (const text of ['a', 'b', 'c', 'd', 'e', 'f', 'd']) await searchHistory.add('order', text);
  expect(await searchHistory.load('order')).toEqual(['d', 'f', 'e', 'c', 'b']);
});
