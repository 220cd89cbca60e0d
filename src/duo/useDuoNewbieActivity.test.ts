/*
 * Checks how long an activity made for a route stays valid. Each test puts a faked navigation
 * state and login in place, creates the activity, changes one thing and asks valid() or
 * canMeasure() again. The state and the stores are shared by the tests, so both are set anew
 * before each one.
 */
import { beforeEach, expect, test } from 'vitest';
import { stores } from '../core/stores';
import { navigationRef } from '../navigation/navigationRef';
import { createDuoNewbieActivity } from './useDuoNewbieActivity';

const params = { customerId: 1 };
const home = { key: 'home', name: 'IndexTabScreen' };
const customer = { key: 'customer', name: 'CustomerDetailScreen', params };
/**
 * Has the name and parameters of customer, so that only the key tells the two apart.
 */
const other = { key: 'other', name: 'CustomerDetailScreen', params };

/**
 * Replaces the whole root state: root, drawer, MainStack, then the pages, of which the last is in
 * front. Another front lies over the drawer, whose pages remain in the state but are no longer on
 * the active path.
 */
function show(pages: object[], { stack = 'stack', front = 'DrawerScreen' } = {}) {
  const business = { key: 'main', name: 'MainStack', state: stackOf(stack, pages) };
  const drawer = { key: 'drawer', name: 'DrawerScreen', state: stackOf('side', [business]) };
  const routes = front === 'DrawerScreen' ? [drawer] : [drawer, { key: 'front', name: front }];
  navigationRef.current = {
    isReady: () => true,
    getRootState: () => stackOf('root', routes),
  } as never;
}

const stackOf = (key: string, routes: object[]) => ({ key, index: routes.length - 1, routes });

/**
 * Makes new store and user objects on each call. A second logIn(1) has equal ids throughout, and
 * still counts as another login.
 */
function logIn(userId: number) {
  Object.assign(stores, {
    commonStore: { unitId: 1, shopId: 1 },
    userStore: { user: { userId, sessionId: `s${userId}` } },
  });
}

beforeEach(() => {
  logIn(1);
  show([home, customer]);
});

test.each([
  ['nothing has happened', () => undefined, true],
  ['another page covers it or stands beside it', () => show([home, customer, other]), true],
  ['it moves up, since a page beneath has gone', () => show([customer]), true],
  ['it is closed', () => show([home]), false],
  ['the same screen takes its place', () => show([home, other]), false],
  [
    'it shows another customer',
    () => show([home, { ...customer, params: { customerId: 2 } }]),
    false,
  ],
  ['the whole stack is a new one', () => show([home, customer], { stack: 'new' }), false],
  ['the login page is in front', () => show([home, customer], { front: 'AuthStack' }), false],
  ['somebody else has logged in', () => logIn(2), false],
  ['the same person has logged in again', () => logIn(1), false],
  ['the shop is another one', () => Object.assign(stores.commonStore, { shopId: 2 }), false],
])('%s', (_what, happen, isValid) => {
  const activity = createDuoNewbieActivity('customer');
  // This call also records the place: the first valid() that finds the page keeps its path, and
  // later calls compare with that.
  expect(activity.valid()).toBe(true);
  happen();
  expect(activity.valid()).toBe(isValid);
  // Coming back doesn't revive it.
  Object.assign(stores.commonStore, { shopId: 1 });
  show([home, customer]);
  expect(activity.valid()).toBe(isValid);
});

test('a page counts from the moment when it is there', () => {
  show([home]);
  const activity = createDuoNewbieActivity('customer');
  // False without being retired: the page hasn't been found yet and the login is unchanged, so a
  // later call may still succeed.
  expect(activity.valid()).toBe(false);
  show([home, customer]);
  expect(activity.valid()).toBe(true);
  activity.dispose();
  expect(activity.valid()).toBe(false);
});

test('only a page in use is measured, and whoever waits for that is told', () => {
  const listeners = new Set<() => void>();
  const addListener = (_type: string, listener: () => void) => {
    listeners.add(listener);
    return () => listeners.delete(listener);
  };
  let isInUse = false;
  const activity = createDuoNewbieActivity('customer', { isFocused: () => isInUse, addListener });
  const answers: boolean[] = [];
  // The state listener is added here, focus and blur through the object given above. All three are
  // the same function, which the Set holds once, so each tell() brings one answer.
  Object.assign(navigationRef.current ?? {}, { addListener });
  activity.subscribe(() => answers.push(activity.canMeasure()));
  const tell = () => {
    for (const listener of listeners) listener();
  };
  tell();
  isInUse = true;
  tell();
  // isFocused() still says true, so the third answer is false only because the page is gone.
  show([home]);
  tell();
  expect(answers).toEqual([false, true, false]);
  activity.dispose();
  tell();
  expect(answers).toHaveLength(3);
});
