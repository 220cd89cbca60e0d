// @vitest-environment jsdom
import { cleanup, fireEvent, screen } from '@testing-library/react';
import type { ComponentType } from 'react';
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { ask, openTestShop } from '../../bill/testShop';
import { measurePages } from '../../navigation/measurePages';
import { modalHosts } from '../../navigation/modalHosts';
import { renderPages } from '../../navigation/renderPages';
import { GoodsInventoryManagerScreen } from '../editor/stock/GoodsInventoryManagerScreen';
import { GoodPurchaseSaleStockStore, type SheetGoods } from './GoodPurchaseSaleStockStore';
import { openStockSheet } from './GoodPurchaseSaleStockView';

// Plain scroll views stand in for the keyboard-aware ones. The import is inside the factory
// because vitest moves this call above the file's own imports.
vi.mock('react-native-keyboard-controller', async () => {
  const { ScrollView } = await import('react-native');
  return { KeyboardAwareScrollView: ScrollView, KeyboardStickyView: ScrollView };
});

beforeAll(async () => {
  measurePages();
  await openTestShop();
});
afterEach(cleanup);

/**
 * Opens the sheet over an empty page, turns it to its records, and returns the stock in the own
 * shop as text. It waits for the button, so the sheet is rendered when a test goes on.
 */
async function open(more: Partial<SheetGoods> = {}) {
  const [{ id: key, name, code, invNum }] = ask('vx-dres-spu-list', {
    orderBy: 'invNum desc',
  }).rows;
  const pages = await renderPages({
    Home: null,
    ModalScreen: modalHosts.ModalScreen.screen as ComponentType<never>,
    GoodsInventoryManagerScreen,
  });
  const navigation = pages.current as never;
  openStockSheet(new GoodPurchaseSaleStockStore(), { key, name, code, ...more }, navigation);
  fireEvent.click(await screen.findByRole('button', { name: '调整记录' }));
  return String(invNum);
}

test('the stock of a style is corrected from its sheet, also where nobody has done so yet', async () => {
  const pieces = await open();
  fireEvent.click(screen.getByRole('button', { name: '修改库存' }));
  expect(await screen.findByRole('button', { name: '保存' })).toBeTruthy();
  // The page for corrections starts from the stock that the goods list states.
  expect(screen.getAllByText(pieces)).not.toEqual([]);
  // While the records are shown, the button that turns the sheet has this name; its absence shows
  // that the sheet has closed.
  expect(screen.queryByRole('button', { name: '进销存' })).toBeNull();
});

test('not from the list of another shop', async () => {
  await open({ isElsewhere: true });
  // The style has stock and the sheet is open, so only `isElsewhere` differs from the test above.
  expect(screen.queryByRole('button', { name: '修改库存' })).toBeNull();
});
