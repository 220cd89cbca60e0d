// @vitest-environment jsdom
import { act, renderHook } from '@testing-library/react';
import { runInAction } from 'mobx';
import { beforeEach, expect, test, vi } from 'vitest';
import { AppAlert } from '../../components/popup/AppAlert';
import { CommonStore } from '../../core/CommonStore';
import { stores } from '../../core/stores';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { device } from '../../platform/device';
import { openExternalLink } from '../../platform/openExternalLink';
import { permissions } from '../../platform/permissions';
import type { WebPageHandle } from '../../platform/WebPageProps';
import { getCampSessionKey } from '../campBooking';
import { useWebPage, type WebPageParams } from './useWebPage';

// Opening fails unless a test says otherwise, so Alipay counts as missing by default.
vi.mock('../../platform/openExternalLink', () => ({
  openExternalLink: vi.fn(() => Promise.reject(new Error('missing'))),
}));

const url = 'https://pages.example/help';
/**
 * The web view, the navigation and the handlers of the tests write to one list, which makes their
 * order comparable.
 */
const steps: string[] = [];
/**
 * By default the page has no step to go back to, so "back" leaves the screen.
 */
const handle = {
  canGoBack: vi.fn(() => false),
  goBack: () => steps.push('page back'),
  stop: () => steps.push('stop'),
  post: vi.fn(),
} satisfies WebPageHandle;

/**
 * `open` replaces this with a function that hands an action to the hook's `beforeRemove` listener.
 */
let remove = (_action: object) => {};
const setOptions = vi.fn();

/**
 * Runs the hook on a screen that is always in front. `say` delivers a message as a page does, as
 * JSON text.
 */
function open(params: Partial<WebPageParams> = {}) {
  const navigation = {
    isFocused: () => true,
    goBack: () => steps.push('closed'),
    setOptions,
    // The type can be ignored, because `beforeRemove` is the only event that the hook listens for
    // here.
    addListener(_type: string, listener: (event: object) => void) {
      remove = (action) => listener({ data: { action } });
      return () => undefined;
    },
  };
  const props = { navigation, route: { key: 'web-1', params: { url, ...params } } };
  const { result } = renderHook(() => {
    const page = useWebPage(props as unknown as ScreenProps<WebPageParams>);
    // No web view is drawn that would fill the ref, so the handle is put in while rendering,
    // before the effects run.
    (page.webPage.ref as { current: WebPageHandle }).current = handle;
    return page;
  });
  const say = (message: object) =>
    act(async () => result.current.webPage.onMessage?.(JSON.stringify(message)));
  return { result, say };
}

beforeEach(() => {
  steps.length = 0;
  handle.post.mockClear();
  globalThis.kzlog = () => {};
  // A new store for each test, as one of them changes the shop.
  stores.commonStore = new CommonStore();
  vi.spyOn(AppAlert, 'alert')
    .mockReset()
    .mockImplementation(() => {});
});

test('back goes through the page first, then tells the opener and closes', () => {
  const { result } = open({ backHandler: () => steps.push('told') });
  // True for one call only: the first "back" stays within the page, the second finds nothing left
  // and leaves.
  handle.canGoBack.mockReturnValueOnce(true);
  result.current.onBack();
  result.current.onBack();
  expect(steps).toEqual(['page back', 'told', 'closed']);
});

test('a swipe goes through the page first, and then closes it as its back button does', () => {
  // The hook enables the gesture on iOS alone.
  const os = vi.spyOn(device, 'os', 'get').mockReturnValue('ios');
  const { webPage } = open({ backHandler: () => steps.push('told') }).result.current;
  // While the page has steps of its own, the screen's swipe is off, or it would close the page as
  // a whole.
  webPage.onSteps?.(true);
  expect(setOptions).toHaveBeenLastCalledWith({ gestureEnabled: false });
  webPage.onSteps?.(false);
  expect(setOptions).toHaveBeenLastCalledWith({ gestureEnabled: true });
  // `POP` with the route's own key as its source counts as a swipe. The screen is already being
  // removed, so the handler runs but `goBack` isn't called again.
  remove({ type: 'POP', source: 'web-1' });
  expect(steps).toEqual(['told']);
  os.mockRestore();
});

test('a page hands its messages to who opened it, and may ask to be left', async () => {
  const messageHandler = vi.fn();
  const { say } = open({ messageHandler });
  await say({ eventType: 'smsModel', data: { id: 5 } });
  // `smsModel` is no key of `pageRequests`, so only the opener's handler gets it.
  expect(messageHandler).toHaveBeenCalledExactlyOnceWith({
    eventType: 'smsModel',
    data: { id: 5 },
  });
  await say({ type: 'goBack' });
  expect(steps).toEqual(['closed']);
});

test('a scanned address is shown, but not heard', () => {
  // Without `onMessage` neither the opener's handler nor `pageRequests` can be reached.
  expect(open({ isForeign: true }).result.current.webPage).toMatchObject({
    url,
    onMessage: undefined,
  });
});

test.each([
  ['hears when the user is back from Alipay', true, 1],
  ['hears nothing where Alipay is missing', false, 0],
])('a page %s', async (_case, isInstalled, replies) => {
  if (isInstalled) vi.mocked(openExternalLink).mockResolvedValueOnce(true);
  // `AppState` follows the document's visibility here, so the events below report `active`.
  vi.spyOn(document, 'visibilityState', 'get').mockReturnValue('visible');
  const { say } = open();
  await say({ eventType: 'openAliMiniProgram', data: { path: 'pages/pay?id=1&to=2' } });
  const [[address]] = vi.mocked(openExternalLink).mock.calls;
  expect(address).toMatch(/&page=pages\/pay\?id%3D1%26to%3D2$/);
  expect(AppAlert.alert).toHaveBeenCalledTimes(isInstalled ? 0 : 1);
  // Two returns give one reply at the most: the first clears `isAlipaying`. If the link failed to
  // open, the flag was already taken back.
  act(() => void document.dispatchEvent(new Event('visibilitychange')));
  act(() => void document.dispatchEvent(new Event('visibilitychange')));
  expect(handle.post).toHaveBeenCalledTimes(replies);
});

test('a page that belongs to a user and a shop closes with them', () => {
  // The key is made from the present user and shop, so the page stays open until one of them
  // changes.
  const { result } = open({ campSessionKey: getCampSessionKey() });
  expect(result.current.webPage.url).toBe(url);
  // The new shop changes what `getCampSessionKey` gives, and the hook's `autorun` then stops the
  // page before it closes the screen.
  act(() => runInAction(() => stores.commonStore.setUnitId(2)));
  expect(steps).toEqual(['stop', 'closed']);
  expect(result.current.webPage.url).toBe('');
});

test('pictures that a page keeps are pictures to the device, each under a name of its own', async () => {
  vi.spyOn(permissions, 'request').mockResolvedValue('granted');
  const names: string[] = [];
  // Here a picture is saved by a click on a download link; its file name is noted instead.
  vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(function (
    this: HTMLAnchorElement,
  ) {
    names.push(this.download);
  });
  // jsdom doesn't provide object URLs, so both functions are added.
  vi.stubGlobal('URL', Object.assign(URL, { createObjectURL: () => '', revokeObjectURL() {} }));
  const urls = ['AA==', 'AQ=='].map((content) => `data:image/jpeg;base64,${content}`);
  await open().say({ eventType: 'saveImages', data: { urls } });
  // `onMessage` doesn't hand back the promise of the request, so the saving can outlast `say`.
  await vi.waitFor(() => expect(names).toHaveLength(2));
  // At least one character has to stand before `.jpg`: the ending alone is no name.
  expect(names.filter((name) => /.\.jpg$/.test(name))).toHaveLength(2);
  expect(names[0]).not.toBe(names[1]);
});
