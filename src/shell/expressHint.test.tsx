// @vitest-environment jsdom
import { cleanup, screen } from '@testing-library/react';
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { records, update } from '../../server/core/records/record';
import { BillHistoryScreen } from '../bill/history/BillHistoryScreen';
import { openTestShop } from '../bill/testShop';
import { AppStorage } from '../core/AppStorage';
import { stores } from '../core/stores';
import { measurePages } from '../navigation/measurePages';
import { renderPages } from '../navigation/renderPages';
import { businessStores } from './businessStores';

vi.mock('react-native-qrcode-svg', () => ({ default: () => null }));
vi.mock('react-native-keyboard-controller', async () => {
  const { ScrollView } = await import('react-native');
  return { KeyboardAwareScrollView: ScrollView, KeyboardStickyView: ScrollView };
});

const session = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };
/**
 * The spy has no replacement, so loading still works. Its calls are never cleared here, so they
 * add up over both openings.
 */
const asked = vi.spyOn(AppStorage, 'load');
const isExplained = () => asked.mock.calls.some(([{ key }]) => key === 'isFirstLookExpressBatch');

beforeAll(async () => {
  measurePages();
  await openTestShop();
  Object.assign(stores, businessStores);
});
afterEach(cleanup);

test('sending several sales is explained once a listed one was sent', async () => {
  const sales = records('sale', { shopId: 11 }, session);
  // Every sale loses its number first, so the first opening lists none that was sent.
  for (const { id } of sales) update('sale', id, { logisNo: '' }, session);
  const open = async () => {
    const pages = await renderPages({ Home: null, BillHistoryScreen });
    pages.current?.navigate('BillHistoryScreen', { billType: 'sale', date: {} });
    // Waits for listed bills: the check that nothing was explained would also pass on a page that
    // is still empty.
    await vi.waitFor(() => expect(screen.getAllByText(/^XS/).length).toBeGreaterThan(0));
  };
  await open();
  expect(isExplained()).toBe(false);
  // Takes the first page away, or its bill numbers would satisfy the wait of the second opening
  // before the new list is there.
  cleanup();
  for (const { id } of sales) update('sale', id, { logisNo: 'SF7001' }, session);
  await open();
  // The key may be asked for after the list is drawn, hence another wait.
  await vi.waitFor(() => expect(isExplained()).toBe(true));
});
