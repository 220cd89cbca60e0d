// @vitest-environment jsdom
import { beforeEach, expect, test, vi } from 'vitest';
import { PopupHost } from '../components/popup/PopupHost';
import { stores } from '../core/stores';
import { navigationRef } from '../navigation/navigationRef';
import { ownedNavigation } from './ownedNavigation';

let routes: { key: string }[];

beforeEach(() => {
  routes = [{ key: 'home' }];
  navigationRef.current = {
    isReady: () => true,
    addListener: () => () => undefined,
    getRootState: () => ({ index: routes.length - 1, routes }),
  } as never;
  Object.assign(stores, {
    commonStore: { unitId: 1, shopId: 1 },
    userStore: { user: { userId: 1 } },
  });
});

const openAnother = () => {
  routes = [...routes, { key: 'customer' }];
};
const switchShop = () => Object.assign(stores.commonStore, { shopId: 2 });
const openSheet = () => PopupHost.show({ type: 'sheet' } as never);
const openAndCloseSheet = () => openSheet().close();

test.each([
  ['nothing has happened', () => undefined, {}, true],
  ['the user has opened something else', openAnother, {}, false],
  ['the shop is another one', switchShop, {}, false],
  ['a sheet was part of the way', openAndCloseSheet, {}, true],
  ['a sheet came between', openAndCloseSheet, { unlessCovered: true }, false],
  ['a sheet is open', openSheet, { unlessCovered: true }, false],
])('a page opens after a wait in which %s: %#', async (_what, happen, options, opens) => {
  const navigate = vi.fn();
  const navigation = ownedNavigation({ navigate } as never, options);
  await happen();
  navigation.navigate('CustomerPayScreen');
  expect([navigation.isCurrent(), navigate.mock.calls.length]).toEqual([opens, opens ? 1 : 0]);
  await PopupHost.hide();
});
