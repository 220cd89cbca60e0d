/*
 * Gives showError business errors and checks which alert comes up and where its last button leads.
 * A row holds the server's data, the expected button texts and the arguments of the expected
 * navigation; the last two are undefined where a plain alert is due. AppAlert and navigationRef
 * are spied on, so no screen is drawn.
 */
import { expect, test, vi } from 'vitest';
import { AppAlert } from '../components/popup/AppAlert';
import { showError } from '../components/popup/showError';
import { navigationRef } from '../navigation/navigationRef';
import { KZError } from './KZError';
import { NetErrorType } from './NetErrorType';

const page = 'http://help/';
const toPage = ['WebScreen', { url: page }];

test.each([
  [
    'upgrade',
    { type: 'upgrade' },
    ['升级'],
    ['WebScreen', { url: expect.stringMatching(/\/helpCenter\/autoService\/upgrade$/) }],
  ],
  ['a page', { type: 'localNavigate', webUrl: page }, ['取消', '查看'], toPage],
  [
    'a page that must be read',
    { type: 'localNavigate', webUrl: page, enableCancel: null },
    ['查看'],
    toPage,
  ],
  [
    'a screen before a page',
    { type: 'localNavigate', localScreen: 'ShopScreen', webUrl: page },
    ['取消', '查看'],
    ['ShopScreen'],
  ],
  ['no screen', { type: 'localNavigate', localScreen: '', webUrl: page }, ['取消', '查看'], toPage],
  ['no instruction', { type: 'other' }, undefined, undefined],
  ['no data', undefined, undefined, undefined],
])('%s', (_reason, data, texts, target) => {
  const alert = vi.spyOn(AppAlert, 'alert').mockReturnValue(undefined);
  // Spying again on the same method can give back the spy of the row before with its calls, and
  // calls[0] would then be that row's alert.
  alert.mockClear();
  const navigate = vi.spyOn(navigationRef, 'navigate').mockReturnValue(undefined);
  const error = new KZError(NetErrorType.BusinessError, '版本过低', { extErrorInfo: { data } });
  showError(error);
  const [title, message, buttons] = alert.mock.calls[0];
  expect(buttons?.map(({ text }) => text)).toEqual(texts);
  // A plain alert carries the message as its title and has no buttons to press.
  if (!buttons) return expect(title).toBe('版本过低');
  expect(message).toBe('版本过低');
  buttons.at(-1)?.onPress?.();
  expect(navigate.mock.calls.at(-1)).toEqual(target);
});
