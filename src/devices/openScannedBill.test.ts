// @vitest-environment jsdom
import { screen } from '@testing-library/react';
import { createElement, useState } from 'react';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { ask, openTestShop } from '../bill/testShop';
import { AppAlert } from '../components/popup/AppAlert';
import { Toast } from '../components/popup/Toast';
import { navigationRef } from '../navigation/navigationRef';
import { renderPages } from '../navigation/renderPages';
import { sounds } from '../platform/sounds';
import { SmartScannerAddGoodsSvc } from './SmartScannerAddGoodsSvc';
import { SmartScannerSvc } from './SmartScannerSvc';

/**
 * The spies on navigation, toast and alert replace the real functions, so a test sees where a scan
 * would lead without any page being there.
 */
const navigate = vi.spyOn(navigationRef, 'navigate').mockReturnValue();
const toast = vi.spyOn(Toast, 'show').mockReturnValue();
const alert = vi.spyOn(AppAlert, 'alert').mockReturnValue();
vi.spyOn(sounds, 'play').mockResolvedValue();

const PAYMENT = 'PayRecordsDetailV3Screen';

beforeAll(openTestShop);
// Clears the recorded calls but keeps the empty implementations.
beforeEach(() => vi.clearAllMocks());

test.each([
  ['a sale', 'vx-rofa-sales-bill-list', {}, 'SaleBillDetailsV2Screen', 'billId'],
  ['a purchase', 'vx-trade-purBill-findBill', {}, 'PurchaseDetailsScreen', 'billId'],
  ['an order', 'vx-rofa-sales-order-list', {}, 'OrderDetailsScreen', 'key'],
  ['an order of the shop', 'vx-rofa-loadPurOrderBills', {}, 'PurchaseOrderDetailsScreen', 'key'],
  [
    'a sent transfer',
    'vx-inv-move-bill-list',
    { inOutType: 1, shopId: 11 },
    'TransfersDetailsScreen',
    'id',
  ],
  [
    'a received one',
    'vx-inv-move-bill-list',
    { inOutType: 2, shopId: 11 },
    'TransfersDetailsScreen',
    'id',
  ],
  ['a recharge', 'vx-rofa-finInVipRechargeBill-listWithPayWays', {}, PAYMENT, 'billId'],
  ['a payment', 'vx-mdm-payMoneyList', {}, PAYMENT, 'billId'],
  ['a visit pass', 'vx-rofa-custTimesCard-holders', {}, 'TimesCardOpenDetailScreen', 'billId'],
])(
  'the receipt of %s opens it, whether or not somebody waits for goods',
  async (_bill, list, form, page, key) => {
    // Takes a real bill from the shop's own list, so number and id belong together.
    const [{ id, billNo, outBillNo }] = ask(list, { pageSize: 1, ...form }).rows;
    const goods = new SmartScannerAddGoodsSvc();
    // The first round has nobody waiting for goods, the second starts a listener for them, which
    // must not swallow the receipt. The order matters, as the listener stays until `goods.stop`.
    for (const begin of [() => undefined, () => goods.start(async () => undefined)]) {
      begin();
      // Otherwise the call of the first round would satisfy the second one at once.
      navigate.mockClear();
      // The line break stands for what a scanner may send after a code. The outer bill number goes
      // first where a bill has one.
      SmartScannerSvc.dispatch(`${outBillNo ?? billNo}\r\n`);
      // Whoever sees all shops stands in one of them, and a transfer is there as his shop has it.
      const side = 'inOutType' in form && { type: form.inOutType };
      // Pages take the id under different names, hence `key`. For bills other than transfers
      // `side` is false, and spreading that adds nothing.
      const params = expect.objectContaining({ [key]: id, ...side });
      await vi.waitFor(() => expect(navigate).toHaveBeenCalledWith(page, params));
    }
    goods.stop();
    expect(toast).not.toHaveBeenCalled();
    expect(alert).not.toHaveBeenCalled();
  },
);

test('a number that no bill has is refused like any other code', async () => {
  SmartScannerSvc.dispatch('XS9901010001');
  await vi.waitFor(() => expect(alert).toHaveBeenCalled());
  expect(navigate).not.toHaveBeenCalled();
});

/** A page of one bill, as long as it is open. */
function Bill({ route }: { route: { params: { billId: number } } }) {
  // State keeps the first id even if the route's params change, so the second receipt shows up
  // only if the page itself is replaced.
  const [billId] = useState(route.params.billId);
  return createElement('span', null, `bill ${billId}`);
}

test('a receipt that is scanned over the page of another one opens its own', async () => {
  // From here on navigation is real, so tests that count calls of `navigate` have to stand above
  // this one.
  navigate.mockRestore();
  const pages = await renderPages({ Home: null, SaleBillDetailsV2Screen: Bill });
  navigationRef.current = pages.current;
  // The first bill is opened from `Home` by navigating; the second finds a page of the same name
  // in front and goes through `StackActions.replace`.
  for (const { id, billNo } of ask('vx-rofa-sales-bill-list', { pageSize: 2 }).rows) {
    SmartScannerSvc.dispatch(billNo);
    await screen.findByText(`bill ${id}`);
  }
});
