/*
 * Tests the waiting, the order and the reminders of HomeNotices on a faked clock. Showing a notice
 * only adds its name to a list, so the list tells what came and in which order.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { HomeNotices } from './HomeNotices';

/**
 * Read anew by the callback at each question, so a test can move the user without building new
 * notices.
 */
let isAtHome: boolean;
let shown: string[];
let notices: HomeNotices;

/**
 * Four minutes are 240,000 ms, still short of the 300,000 after which a reminder comes.
 */
const minutes = (count: number) => vi.advanceTimersByTime(count * 60_000);
const show = (name: string) => () => shown.push(name);

beforeEach(() => {
  vi.useFakeTimers();
  isAtHome = true;
  shown = [];
  notices = new HomeNotices(() => isAtHome);
});

afterEach(() => vi.useRealTimers());

test('a notice waits until the home page is in front', () => {
  isAtHome = false;
  notices.request('report', show('old'));
  notices.request('invite', show('invite'));
  // Takes the place of the older report, which is therefore never shown. It also goes before the
  // invitation, though that was requested earlier.
  notices.request('report', show('report'));
  expect(shown).toEqual([]);
  isAtHome = true;
  notices.refresh();
  expect(shown).toEqual(['report']);
  notices.refresh();
  expect(shown).toEqual(['report', 'invite']);
});

test('one that is put off comes back after five minutes, wherever the user was when they ended', () => {
  notices.remindLater('report', show('again'));
  notices.request('report', show('too early'));
  minutes(4);
  expect(shown).toEqual([]);
  isAtHome = false;
  // Six minutes have passed now: the reminder has fired away from home, and its notice waits for
  // the refresh.
  minutes(2);
  expect(shown).toEqual([]);
  isAtHome = true;
  notices.refresh();
  expect(shown).toEqual(['again']);
  // The next request isn't held up by the reminder that has passed.
  notices.request('report', show('next'));
  expect(shown).toEqual(['again', 'next']);
});

test('nothing comes after the logout', () => {
  notices.remindLater('report', show('again'));
  // Must stop the running reminder as well as empty the queue, or the notice would come back after
  // five minutes.
  notices.dispose();
  minutes(6);
  notices.refresh();
  expect(shown).toEqual([]);
});
