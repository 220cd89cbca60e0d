// @vitest-environment jsdom
import { beforeEach, expect, test, vi } from 'vitest';
import { PopupHost } from '../components/popup/PopupHost';
import { stores } from '../core/stores';
import { navigationRef } from '../navigation/navigationRef';
import { ownedNavigation } from './ownedNavigation';

/**
 * The fake getRootState reads this at each call, so assigning a longer array brings another page
 * to the front.
 */
let routes: { key: string }[];

beforeEach(() => {
  routes = [{ key: 'home' }];
  navigationRef.current = {
    isReady: () => true,
    addListener: () => () => undefined,
    getRootState: () => ({ index: routes.length - 1, routes }),
  } as never;
  // New store objects for each case, as switchShop writes into the shared ones.
  Object.assign(stores, {
    commonStore: { unitId: 1, shopId: 1 },
    userStore: { user: { userId: 1 } },
  });
});

const openAnother = () => {
  routes = [...routes, { key: 'customer' }];
};
const switchShop = () => Object.assign(stores.commonStore, { shopId: 2 });
/**
 * The sheet comes and goes without a change to routes, so the front key is the same afterwards.
 */
const openAndCloseSheet = () => PopupHost.show({ type: 'sheet' } as never).close();

test.each([
  ['nothing has happened', () => undefined, true],
  ['the user has opened something else', openAnother, false],
  ['the shop is another one', switchShop, false],
  ['a sheet was part of the way', openAndCloseSheet, true],
])('a page opens after a wait in which %s', async (_what, happen, opens) => {
  const navigate = vi.fn();
  // The session and the front key are taken here, before the wait. Taken after it, they would
  // match whatever had happened.
  const navigation = ownedNavigation({ navigate } as never);
  await happen();
  navigation.navigate('CustomerPayScreen');
  // A navigate that is dropped gives no sign of it, so the calls that reach the inner one are
  // counted.
  expect([navigation.isCurrent(), navigate.mock.calls.length]).toEqual([opens, opens ? 1 : 0]);
  await PopupHost.hide();
});
