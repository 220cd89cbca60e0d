/*
 * Checks when a route may be closed, with one registered screen whose answer, store, parameters
 * and stack each test can change. The setup registers it anew before each test, and the cases then
 * alter the shared variables to see the exit refused. Further tests cover answers that come late,
 * a screen that goes away while it is asked, and the default dialog for a route without an owner.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { AppAlert } from '../components/popup/AppAlert';
import {
  confirmDuoOwnedExit,
  confirmDuoPrimaryLeftExit,
  hasDuoOwnedExit,
  registerDuoOwnedExit,
  requestDuoOwnedExit,
} from './DuoOwnedExits';

const always = () => true;
let route: { key: string; name: string; params: Record<string, unknown> };
let state: { index: number; routes: (typeof route)[] };
let store: object;
let mayLeave: ReturnType<typeof vi.fn>;
let unregister: () => void;

beforeEach(() => {
  route = { key: 'editor-1', name: 'GoodsEditScreen', params: { id: 1 } };
  state = { index: 0, routes: [route] };
  store = {};
  mayLeave = vi.fn(() => true);
  // The registration holds the store of this moment while getStore reads the variable later, so a
  // test that reassigns it makes the two differ.
  const registered = store;
  unregister = registerDuoOwnedExit({
    route,
    navigation: { getState: () => state as never },
    requestExit: mayLeave as never,
    store: registered,
    getStore: () => store,
  });
  // Vitest runs a function returned here after the test. Tests that have already unregistered call
  // it twice, which does nothing more.
  return unregister;
});

// The parameter case changes the object in place, so its reference still matches and only the
// copied values reveal it: 1 was saved, 2 is found.
test.each<[string, () => void, boolean]>([
  ['nothing has changed', () => {}, true],
  ['the owner says no', () => mayLeave.mockReturnValue(false), false],
  ['the owner fails', () => mayLeave.mockRejectedValue(new Error()), false],
  ['only true means yes', () => mayLeave.mockReturnValue(1), false],
  ['the screen works on another store', () => (store = {}), false],
  ['a parameter has changed', () => (route.params.id = 2), false],
  ['the route has left the stack', () => (state.routes = []), false],
])('a route may be left: %s', async (_why, happens, expected) => {
  happens();
  expect(await requestDuoOwnedExit({ route, isCurrent: always })).toBe(expected);
});

test('an answer counts only while its screen is the same and nobody else is asked', async () => {
  let answer = (_value: boolean) => {};
  mayLeave.mockReturnValue(new Promise<boolean>((resolve) => (answer = resolve)));
  const first = requestDuoOwnedExit({ route, isCurrent: always });
  expect(await requestDuoOwnedExit({ route, isCurrent: always })).toBe(false);
  // The content is equal but the object is new, and that alone makes the screen another one, so
  // the true that follows is discarded.
  route.params = { id: 1 };
  answer(true);
  expect(await first).toBe(false);
  expect(hasDuoOwnedExit(route)).toBe(false);
});

test('a screen that goes ends its open question', async () => {
  // This promise never settles, so only the withdrawal can end the wait.
  mayLeave.mockReturnValue(new Promise(() => {}));
  const asked = requestDuoOwnedExit({ route, isCurrent: always });
  unregister();
  expect(await asked).toBe(false);
});

test('without an owner the user is asked, and a repeated question counts as no', async () => {
  unregister();
  const alert = vi.spyOn(AppAlert, 'alert');
  // Presses the second button, confirm, while the dialog is still being opened.
  alert.mockImplementationOnce((_title, _message, buttons) => buttons?.[1].onPress?.());
  expect(await confirmDuoPrimaryLeftExit({ route, isCurrent: always })).toBe(true);
  // No button is pressed here; the alert only reports that it was suppressed.
  alert.mockImplementationOnce((_title, _message, _buttons, options) => options?.onSuppressed?.());
  expect(await confirmDuoPrimaryLeftExit({ route, isCurrent: always })).toBe(false);
});

test('a dialog confirmed too late changes nothing', async () => {
  let isCurrent = true;
  const asked = confirmDuoOwnedExit(
    () => isCurrent,
    (onConfirm) => {
      // The exit was current when the dialog opened, so it is the second check, at the
      // confirmation, that turns the answer into no.
      isCurrent = false;
      onConfirm();
    },
  );
  expect(await asked).toBe(false);
});
