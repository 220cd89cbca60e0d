// @vitest-environment jsdom
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { ask, openTestShop } from '../bill/testShop';
import { AppAlert } from '../components/popup/AppAlert';
import { Toast } from '../components/popup/Toast';
import { navigationRef } from '../navigation/navigationRef';
import { sounds } from '../platform/sounds';
import { SmartScannerAddGoodsSvc } from './SmartScannerAddGoodsSvc';
import { SmartScannerSvc } from './SmartScannerSvc';

const navigate = vi.spyOn(navigationRef, 'navigate').mockReturnValue();
const toast = vi.spyOn(Toast, 'show').mockReturnValue();
const alert = vi.spyOn(AppAlert, 'alert').mockReturnValue();
vi.spyOn(sounds, 'play').mockResolvedValue();

beforeAll(openTestShop);
beforeEach(() => vi.clearAllMocks());

test.each([
  ['a sale', 'vx-rofa-sales-bill-list', 'SaleBillDetailsV2Screen'],
  ['a purchase', 'vx-trade-purBill-findBill', 'PurchaseDetailsScreen'],
])(
  'the receipt of %s opens it, whether or not somebody waits for goods',
  async (_bill, list, page) => {
    const [{ id, billNo }] = ask(list, { pageSize: 1 }).rows;
    const goods = new SmartScannerAddGoodsSvc();
    for (const begin of [() => undefined, () => goods.start(async () => undefined)]) {
      begin();
      navigate.mockClear();
      SmartScannerSvc.dispatch(`${billNo}\r\n`);
      await vi.waitFor(() => expect(navigate).toHaveBeenCalledWith(page, { billId: id }));
    }
    goods.stop();
    expect(toast).not.toHaveBeenCalled();
    expect(alert).not.toHaveBeenCalled();
  },
);

test('a number that no bill has is refused like any other code', async () => {
  SmartScannerSvc.dispatch('XS9901010001');
  await vi.waitFor(() => expect(toast).toHaveBeenCalled());
  expect(navigate).not.toHaveBeenCalled();
});
