// @vitest-environment jsdom
import { NavigationContext } from '@react-navigation/native';
import { fireEvent, render, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { Toast } from '../../../components/popup/Toast';
import { Features } from '../../../core/rights/Features';
import { RightsSvc } from '../../../core/rights/RightsSvc';
import { stores } from '../../../core/stores';
import { OrdersToDeliver } from './OrdersToDeliver';

test('who may not deliver an order reads at once who may', async () => {
  stores.commonStore = { hasPermission: () => false } as never;
  const options = [{ code: Features.saleOrder.delivery, value: '销售订单发货' }];
  vi.spyOn(RightsSvc, 'catalogue').mockResolvedValue({ code: 0, data: { options } } as never);
  const tell = vi.spyOn(Toast, 'show');
  const navigate = vi.fn();
  const buyer = { ordersToDeliver: [{ id: 5, billNo: 'DD5' }] };
  render(
    <NavigationContext value={{ navigate } as never}>
      <OrdersToDeliver buyer={buyer as never} />
    </NavigationContext>,
  );
  fireEvent.click(screen.getByText(/DD5/));
  expect(navigate).toHaveBeenCalledWith('OrderDetailsScreen', { key: 5 });
  await vi.waitFor(() => expect(tell).toHaveBeenCalled());
  expect(tell.mock.lastCall?.[0]).toBe('需要有“销售订单发货”权限的同事办理');
});
