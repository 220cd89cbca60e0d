// @vitest-environment jsdom
import { act, cleanup, fireEvent, screen, waitFor } from '@testing-library/react';
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { BillQueryApi } from '../../bill/history/BillQueryApi';
import { ask, openTestShop } from '../../bill/testShop';
import { AppAlert } from '../../components/popup/AppAlert';
import { GoodsSvc } from '../../db/GoodsSvc';
import { frontNavigation } from '../../navigation/frontNavigation';
import { measurePages } from '../../navigation/measurePages';
import { renderPages } from '../../navigation/renderPages';
import { OrderBillStorageScreen } from './OrderBillStorageScreen';

vi.mock('react-native-qrcode-svg', () => ({ default: () => null }));

beforeAll(async () => {
  measurePages();
  await openTestShop();
});
afterEach(() => {
  cleanup();
  vi.restoreAllMocks();
});

test.each([
  ['a press leaves its field the focus, as on phones', false],
  ['a press ends the entry as soon as it begins, as in browsers', true],
])(
  'what came besides is asked about before the goods are stored, where %s',
  async (hashKey, isBrowser) => {
    const [{ spuID, colorID, sizeID, suppId }] = await GoodsSvc.fetchGoodsItemsWithParams({
      limit: 1,
    });
    const line = { tenantSpuId: spuID, colorId: colorID, sizeId: sizeID, num: 3, realPrice: 30 };
    const { val: id } = ask('vx-rofa-savePurchaseOrder', {
      isPend: 0,
      main: { hashKey, compId: suppId, totalMoney: 90 },
      details: [{ ...line, price: 30, money: 90 }],
      payways: [],
      fin: { balance: 0 },
    });
    const order = ask('vx-rofa-loadPurchaseOrderDetails', { id });
    const alert = vi.spyOn(AppAlert, 'alert').mockImplementation(() => undefined);
    const storing = vi.spyOn(BillQueryApi, 'loadOrderStorageInfo');
    const opened = vi.spyOn(frontNavigation, 'navigate').mockImplementation(() => undefined);
    const pages = await renderPages({
      List: null,
      OrderBillStorageScreen,
      PutStorageCompeleteScreen: null,
    });
    act(() => pages.current?.navigate('OrderBillStorageScreen', { order }));
    const field = await screen.findByRole('textbox');
    fireEvent.focus(field);
    fireEvent.change(field, { target: { value: '5' } });
    const button = screen.getByText('确认入库');
    if (isBrowser) {
      fireEvent.mouseDown(button);
      fireEvent.blur(field);
      fireEvent.mouseUp(button);
    }
    fireEvent.click(button);
    await waitFor(() => expect(alert).toHaveBeenCalled());
    await act(() => new Promise((resolve) => setTimeout(resolve)));
    expect(storing).not.toHaveBeenCalled();
    alert.mock.calls[0][2]?.at(-1)?.onPress?.();
    await waitFor(() => expect(opened).toHaveBeenCalled());
    const [, { data }] = opened.mock.calls[0] as unknown as [string, { data: typeof order }];
    expect(data.details.map(({ num }: { num: number }) => num)).toEqual([2]);
  },
);
