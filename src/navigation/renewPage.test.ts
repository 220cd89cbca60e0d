// @vitest-environment jsdom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { PopupHost } from '../components/popup/PopupHost';
import { registerUnsavedPage } from '../duo/DuoContextDraft';
import { codeUpdates } from '../platform/codeUpdates';
import { navigationRef } from './navigationRef';
import { lookForNewerPage, renewWhenQuiet } from './renewPage';

// `lookForNewerPage` imports the notice only when it needs it and gets this mock then.
vi.mock('../components/popup/FlashNotice', () => ({ FlashNotice: { info: vi.fn() } }));

/**
 * The document and the served page are built from the same markup, so they differ in nothing but
 * the name in the script's path.
 */
const scripts = (name: string) =>
  `<script src="/_expo/static/js/web/index-${name}.js" defer></script>`;
const install = vi.spyOn(codeUpdates, 'install').mockResolvedValue();
/**
 * The mocked `getCurrentRouteName` reads this at each call, so a test changes the page in front by
 * assigning it.
 */
let front = '';

beforeEach(() => {
  vi.useFakeTimers();
  document.head.innerHTML = scripts('0123456789abcdef');
  vi.spyOn(navigationRef, 'getCurrentRouteName').mockImplementation(() => front);
});
afterEach(() => {
  vi.useRealTimers();
  // The spy is made once for both tests, so its calls must be forgotten; `mockClear` keeps the
  // mocked result.
  install.mockClear();
});

/**
 * Each fetch gets a new `Response`, because a body can be read only once.
 */
const served = (name: string) => vi.stubGlobal('fetch', async () => new Response(scripts(name)));

test('the page of a server that has the same version stays', async () => {
  front = 'IndexScreen';
  served('0123456789abcdef');
  expect(await lookForNewerPage()).toBe(false);
  // No newer version was found, so this returns before it starts a timer.
  renewWhenQuiet();
  vi.advanceTimersByTime(60_000);
  expect(install).not.toHaveBeenCalled();
});

// `renewPage` remembers a newer version once it has found one, so this test has to come after the
// one that finds none.
test('an old page loads anew at home, once nothing is open or unsaved', async () => {
  front = 'SaleBillEditor';
  served('fedcba9876543210');
  expect(await lookForNewerPage()).toBe(true);
  vi.advanceTimersByTime(60_000);
  front = 'IndexScreen';
  let isUnsaved = true;
  registerUnsavedPage({ route: { key: 'a', name: 'A' }, hasChanges: () => isUnsaved });
  renewWhenQuiet();
  vi.advanceTimersByTime(60_000);
  isUnsaved = false;
  renewWhenQuiet();
  // Half of the ten quiet seconds; the timer runs out within the next step and meets the open
  // popup.
  vi.advanceTimersByTime(5_000);
  // Somebody has gone on meanwhile.
  vi.spyOn(PopupHost, 'count').mockReturnValueOnce({ open: 1, shown: 1 });
  vi.advanceTimersByTime(10_000);
  vi.stubGlobal('fetch', () => Promise.reject(new Error('offline')));
  renewWhenQuiet();
  await vi.advanceTimersByTimeAsync(11_000);
  expect(install).not.toHaveBeenCalled();
  served('fedcba9876543210');
  renewWhenQuiet();
  // The timer's callback awaits the server check, so the async variant is needed to let promises
  // settle.
  await vi.advanceTimersByTimeAsync(11_000);
  await vi.waitFor(() => expect(install).toHaveBeenCalledOnce());
});
