// @vitest-environment jsdom
import { act, cleanup, fireEvent, screen, waitFor } from '@testing-library/react';
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { ask, openTestShop } from '../../bill/testShop';
import { stores } from '../../core/stores';
import { renderPages } from '../../navigation/renderPages';
import { CustomerDetailsScreen } from '../older/CustomerDetailsScreen';
import { CustomerDetailScreen } from '../page/CustomerDetailScreen';
import { CustomerDetailsV2Screen } from './CustomerDetailsV2Screen';

// It follows a phone's keyboard, and there is none here.
vi.mock('react-native-keyboard-controller', async () => {
  const { ScrollView } = await import('react-native');
  return { KeyboardAwareScrollView: ScrollView, KeyboardStickyView: ScrollView };
});

beforeAll(() => openTestShop());
afterEach(cleanup);

test.each([
  ['own', { CustomerDetailsV2Screen }],
  ['older', { CustomerDetailsScreen }],
  ['oldest', { CustomerDetailScreen }],
])(
  'the %s page of a customer says which part of his balance waits for an order',
  async (name, page) => {
    const compId = ask('vx-mdm-saveCustomer', { userName: `定金${name}` }).val as number;
    const [sku] = ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 1 }).rows;
    const { tenantSpuId, colorId, sizeId } = sku;
    const line = { tenantSpuId, colorId, sizeId, num: 1, price: 500, realPrice: 500, money: 500 };
    const account = stores.accountsStore.availableAccounts.find((one) => one.name === '现金');
    const order = ask('vx-rofa-saveSaleOrder', {
      isPend: 0,
      main: { hashKey: name, compId, totalMoney: 500 },
      details: [line],
      payways: [{ typeId: 1, accountId: account?.id, money: 379, payFlag: 1, tallyType: 1 }],
      fin: {},
    }) as { val: number; billNo: string };
    const pages = await renderPages({ Home: null, ...page, OrderDetailsScreen: null } as never);
    act(() => pages.navigate(Object.keys(page)[0], { custId: compId, dwxxId: compId }));
    const text = `订单${order.billNo}还有货未取，定金 ¥379.00`;
    fireEvent.click(await screen.findByText(text));
    await waitFor(() => expect(pages.getCurrentRouteName()).toBe('OrderDetailsScreen'));
    expect(pages.getCurrentRouteParams()).toEqual({ key: order.val });
  },
);
