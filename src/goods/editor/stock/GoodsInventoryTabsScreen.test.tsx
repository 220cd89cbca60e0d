// @vitest-environment jsdom
import { fireEvent, screen } from '@testing-library/react';
import { beforeAll, expect, test, vi } from 'vitest';
import { openTestShop } from '../../../bill/testShop';
import { measurePages } from '../../../navigation/measurePages';
import { renderPages } from '../../../navigation/renderPages';
import { GoodsInventoryManagerScreen } from './GoodsInventoryManagerScreen';
import { GoodsInventoryTabsScreen } from './GoodsInventoryTabsScreen';

vi.mock('react-native-keyboard-controller', async () => {
  const { ScrollView } = await import('react-native');
  return { KeyboardAwareScrollView: ScrollView, KeyboardStickyView: ScrollView };
});

beforeAll(async () => {
  measurePages();
  await openTestShop();
});

test('the stock of goods that head office sent is corrected like any other', async () => {
  const pages = await renderPages({
    Home: null,
    GoodsInventoryTabsScreen,
    GoodsInventoryManagerScreen,
  });
  const [colors, sizes] = [1, 2].map((codeValue) => [{ codeValue, name: `${codeValue}` }]);
  const params = { tenantSpuId: 1, type: 'check', colors, sizes, inventoryList: [] };
  pages.current?.navigate('GoodsInventoryTabsScreen', params);
  fireEvent.click(await screen.findByRole('button', { name: '修改库存' }));
  expect(await screen.findByRole('button', { name: '保存' })).toBeTruthy();
});
