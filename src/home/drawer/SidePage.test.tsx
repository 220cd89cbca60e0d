// @vitest-environment jsdom
import { type DrawerContentComponentProps, DrawerStatusContext } from '@react-navigation/drawer';
import { act, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { openTestShop } from '../../bill/testShop';
import { AppStorage } from '../../core/AppStorage';
import { stores } from '../../core/stores';
import { renderPages } from '../../navigation/renderPages';
import { OverlayHost } from '../../platform/overlay';
import { SidePage } from './SidePage';

vi.mock('react-native-qrcode-svg', () => ({ default: () => null }));
const frame = vi.hoisted(() => ({ x: 10, y: 100, width: 20, height: 20 }));
vi.mock('../../platform/measureInWindow', () => ({ measureInWindow: async () => frame }));

const Menu = (props: object) => (
  <DrawerStatusContext.Provider value="open">
    <OverlayHost />
    <SidePage {...(props as DrawerContentComponentProps)} />
  </DrawerStatusContext.Provider>
);

test('only who has another shop is told how to change to it', async () => {
  await openTestShop();
  const { shopManageStore } = stores;
  await shopManageStore.getShopList();
  const { list } = shopManageStore;
  shopManageStore.takeOrder(list.slice(0, 1));
  const asked = vi.spyOn(AppStorage, 'load');
  await renderPages({ Menu });
  await screen.findByText('切换门店');
  expect(asked).not.toHaveBeenCalled();
  act(() => shopManageStore.takeOrder(list));
  await screen.findByText('有多家店？点这里切换');
});
