// @vitest-environment jsdom
import { cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { runInAction } from 'mobx';
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { RoleParamKeys } from '../../../core/parameters/RoleParamKeys';
import { Features } from '../../../core/rights/Features';
import { stores } from '../../../core/stores';
import CustomerSelectionScreen from '../../../customer/picker/CustomerSelectionScreen';
import { GoodsSvc } from '../../../db/GoodsSvc';
import { SmartScannerAddGoodsSvc } from '../../../devices/SmartScannerAddGoodsSvc';
import { SmartScannerSvc } from '../../../devices/SmartScannerSvc';
import { renderPages } from '../../../navigation/renderPages';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import { ask, openTestShop } from '../../testShop';
import { SaleEditorStore } from '../SaleEditorStore';
import { CustomerCell } from './CustomerCell';
import { takeScannedCard } from './chooseCustomer';
import type { SaleEditor } from './SaleEditor';

// The shop is opened once for all tests, and nothing here puts back the customers or role
// parameters that a test has set.
beforeAll(() => openTestShop());
// Takes the spy on `hasPermission` off again, so that each right in the table below is tried
// alone.
afterEach(() => {
  cleanup();
  vi.restoreAllMocks();
});

const { charge, chargeAdd, query } = Features.customer;

/**
 * Saves a customer, chooses him and waits for it before the cell is drawn. The editor has nothing
 * but a store, so pressing the main part, which needs `navigation`, would fail here.
 */
async function openWithCustomer() {
  const { val: id } = ask('vx-mdm-saveCustomer', { userName: '扫错的人' });
  const store = new SaleEditorStore();
  await store.buyer.choose({ id, name: '扫错的人' });
  render(<CustomerCell editor={{ store } as SaleEditor} />);
  return store;
}

/**
 * Filled by the first test. `Sale` spreads it when it is drawn, so the store and the scanner must
 * be assigned before `renderPages`.
 */
const open = {} as SaleEditor;
const Sale = ({ navigation }: ScreenProps) => <CustomerCell editor={{ ...open, navigation }} />;

test('among the customers a scanned card chooses its holder, and a scanned piece is sold', async () => {
  ask('vx-mdm-saveCustomer', { userName: '刷卡的人', mobile: '13911112222' });
  const [{ barcode }] = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 1, getBarcode: true });
  const store = new SaleEditorStore();
  const add = vi.fn(async () => undefined);
  const scannerSvc = new SmartScannerAddGoodsSvc();
  // The scanner is started with its two handlers and stopped at once. Later codes are still
  // expected to reach them, because `CustomerCell` hands `read` to the customer page as
  // `readCode`.
  scannerSvc.start(add, 'bill', (code) => takeScannedCard(store, code));
  scannerSvc.stop();
  Object.assign(open, { store, scannerSvc });
  const pages = await renderPages({ Sale, CustomerSelection: CustomerSelectionScreen });
  fireEvent.click(screen.getByText('选择客户'));
  await waitFor(() => expect(pages.getCurrentRouteName()).toBe('CustomerSelection'));
  // The piece has to come before the card: it leaves the customer page open, while the card closes
  // it.
  SmartScannerSvc.dispatch(String(barcode));
  await waitFor(() => expect(add).toHaveBeenCalled());
  expect(pages.getCurrentRouteName()).toBe('CustomerSelection');
  // The code is the mobile number saved above, by which the holder is found.
  SmartScannerSvc.dispatch('13911112222');
  await waitFor(() => expect(pages.getCurrentRouteName()).toBe('Sale'));
  expect(store.customer?.name).toBe('刷卡的人');
});

// The role parameter `1` disables the main part of the cell, but the cross must go on working.
test('who may not choose a customer takes one off whose card was scanned', async () => {
  runInAction(() => {
    stores.commonStore.roleParams = {
      ...stores.commonStore.roleParams,
      [RoleParamKeys.MODIFY_SELECT_CUSTOMER]: '1',
    };
  });
  const store = await openWithCustomer();
  fireEvent.click(screen.getByLabelText('无客户'));
  await waitFor(() => expect(store.customer).toBeFalsy());
});

test.each([
  [charge, true],
  [chargeAdd, true],
  [query, false],
])('with the right %s alone a recharge is offered: %s', async (right, isOffered) => {
  // The spy has to stand before the cell is drawn, since the right is asked for while drawing. It
  // grants just the one right of the case.
  vi.spyOn(stores.commonStore, 'hasPermission').mockImplementation((asked) => asked === right);
  await openWithCustomer();
  expect(Boolean(screen.queryByText('充值'))).toBe(isOffered);
});

// Of a balance of 900, orders hold 700, so 200 is shown and the title changes from balance to
// available balance.
test('a balance that orders hold in part is said to be what is left of it, beside the points', async () => {
  const store = await openWithCustomer();
  await screen.findByText('余额 ¥0.00');
  // The customer is changed in place after the first drawing, so this also checks that the badges
  // follow the store.
  runInAction(() =>
    Object.assign(store.customer ?? {}, { balance: 900, orderRestMoney: 700, score: 12840 }),
  );
  await screen.findByText('可用余额 ¥200.00');
  expect(screen.queryByText('积分 12,840')).not.toBeNull();
});
