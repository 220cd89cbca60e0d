// @vitest-environment jsdom
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { afterEach, expect, test, vi } from 'vitest';
import { type Stores, stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { ShopSelectionScreen } from './ShopSelectionScreen';

afterEach(cleanup);

const metrics = {
  frame: { x: 0, y: 0, width: 390, height: 844 },
  insets: { top: 0, left: 0, right: 0, bottom: 0 },
};

test('a chosen shop that the list lacks stays chosen', () => {
  stores.commonStore = { shopId: 11, unitId: 1 } as Stores['commonStore'];
  stores.userStore = {} as Stores['userStore'];
  stores.shopManageStore = {
    allShops: [
      { id: 11, name: '城东店' },
      { id: 12, name: '城西店' },
    ],
    loadAllShops: async () => [],
  } as unknown as Stores['shopManageStore'];
  const onSuccess = vi.fn();
  const navigation = { isFocused: () => true, addListener: () => () => {}, goBack: vi.fn() };
  const chooseList = [
    { id: 11, name: '城东店' },
    { id: 13, name: '旧店' },
  ];
  const params = { chooseList, defaultChooseAllShop: false, onSuccess };
  const route = { key: 'shops', name: 'MultiShopChooseScreen', params };
  render(
    <SafeAreaProvider initialMetrics={metrics}>
      <ShopSelectionScreen {...({ navigation, route } as unknown as ScreenProps<never>)} />
    </SafeAreaProvider>,
  );
  fireEvent.click(screen.getByText('城西店'));
  fireEvent.click(screen.getByText(t('confirm')));
  expect(onSuccess.mock.lastCall?.[0].map(({ id }: { id: number }) => id)).toEqual([11, 12, 13]);
});
