// @vitest-environment jsdom
import { cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { afterEach, expect, test, vi } from 'vitest';
import { NewbieTaskManager } from '../../components/guide/newbie/NewbieTaskManager';
import { AppAlert } from '../../components/popup/AppAlert';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { exchangeGoods } from '../copyAs/exchangeGoods';
import { GIFT_LINE } from '../giftLine';
import { type RefundSomeParams, SalesBillRefundSomeScreen } from './SalesBillRefundSomeScreen';

vi.mock('./SalesRefundHeader', () => ({ SalesRefundHeader: () => null }));
vi.mock('../../components/picture/GoodsKZImageView', () => ({ GoodsKZImageView: () => null }));

afterEach(cleanup);

const metrics = {
  frame: { x: 0, y: 0, width: 390, height: 844 },
  insets: { top: 0, left: 0, right: 0, bottom: 0 },
};

const open = (navigation: object, params: object) =>
  render(
    <SafeAreaProvider initialMetrics={metrics}>
      <SalesBillRefundSomeScreen
        {...({ navigation, route: { params } } as unknown as ScreenProps<RefundSomeParams>)}
      />
    </SafeAreaProvider>,
  );

test('for an exchange only that comes back which somebody has chosen', async () => {
  stores.commonStore = { priceScale: 2, curMoneySymbol: '¥' } as typeof stores.commonStore;
  const replace = vi.fn();
  const details = [1, 2].map((id) => ({ id, num: 2, moneyForReturn: 200 }));
  const bill = { main: {}, details } as never;
  await exchangeGoods(bill, {
    navigate: (_page: string, params: object) => open({ replace }, params),
  } as never);
  const exchange = screen.getByRole('button', { name: /^换货/ });
  fireEvent.click(exchange);
  expect(replace).not.toHaveBeenCalled();
  fireEvent.click(screen.getAllByRole('checkbox')[1]);
  fireEvent.click(exchange);
  await waitFor(() => expect(replace).toHaveBeenCalled());
  const [page, { data }] = replace.mock.lastCall ?? [];
  expect(page).toBe('SaleBillEditor');
  expect(data.details).toMatchObject([{ num: -1, relBillDetId: 2 }]);
});

test('once the goods are chosen, nothing points at them any more', async () => {
  stores.commonStore = { priceScale: 2, curMoneySymbol: '¥' } as typeof stores.commonStore;
  vi.spyOn(PermissionSvc, 'hasPermission').mockReturnValue(true);
  const manager = NewbieTaskManager.shared();
  manager.startTask('createSalesBackBill');
  manager.report('createSalesBackBillSelSalesBill', 'createSalesBackBillClickRefund');
  const navigate = vi.fn();
  const billItem = { details: [{ id: 1, num: 3, moneyForReturn: 300 }] };
  open({ navigate }, { billItem });
  fireEvent.click(screen.getAllByRole('checkbox')[0]);
  expect(manager.isDue('createSalesBackBillAdjustReturnNum')).toBe(true);
  fireEvent.click(screen.getByText(/^退货.1.$/));
  await waitFor(() => expect(navigate).toHaveBeenCalled());
  await waitFor(() => expect(manager.isDue('createSalesBackBillAdjustReturnNum')).toBe(false));
});

test('whoever brings back what he paid for is asked for the gift that came with it', async () => {
  stores.commonStore = { priceScale: 2, curMoneySymbol: '¥' } as typeof stores.commonStore;
  vi.spyOn(PermissionSvc, 'hasPermission').mockReturnValue(true);
  const alert = vi.spyOn(AppAlert, 'alert').mockReturnValue();
  const navigate = vi.fn();
  const hoodie = { num: 2, dresName: '卫衣' };
  const details = [
    { ...hoodie, id: 1, moneyForReturn: 400 },
    { ...hoodie, id: 2, typeId: GIFT_LINE, moneyForReturn: 0 },
  ];
  open({ navigate }, { billItem: { details } });
  fireEvent.click(screen.getAllByRole('checkbox')[0]);
  const returnNums = async (answer: string) => {
    fireEvent.click(screen.getByText(/^退货.\d.$/));
    await waitFor(() => expect(alert).toHaveBeenCalled());
    const [, message, buttons] = alert.mock.lastCall ?? [];
    expect(message).toContain('卫衣 1件');
    alert.mockClear();
    buttons?.find(({ text }) => text === answer)?.onPress?.();
    await waitFor(() => expect(navigate).toHaveBeenCalled());
    const [, { refundNums }] = navigate.mock.lastCall ?? [];
    navigate.mockClear();
    return [...refundNums];
  };
  expect(await returnNums('赠品不退')).toEqual([[1, 1]]);
  vi.spyOn(performance, 'now').mockReturnValue(performance.now() + 2000);
  expect(await returnNums('一起退回')).toEqual([
    [1, 1],
    [2, 1],
  ]);
});
