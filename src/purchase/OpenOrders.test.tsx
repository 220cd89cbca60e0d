// @vitest-environment jsdom
import { cleanup, fireEvent, screen } from '@testing-library/react';
import { afterEach, beforeAll, expect, test } from 'vitest';
import { openTestShop } from '../bill/testShop';
import { HeldDeposits } from '../customer/file/HeldDeposits';
import { UnpaidOrders } from '../customer/pay/UnpaidOrders';
import { renderPages } from '../navigation/renderPages';
import { OpenOrders } from './OpenOrders';
import type { PurchaseEditorStore } from './PurchaseEditorStore';

beforeAll(() => openTestShop());
afterEach(cleanup);

const orders = Array.from({ length: 30 }, (_, id) => ({ id: id + 1, billNo: `D${id}`, money: 5 }));
const purchase = { type: 'new', customer: { id: 7, openOrders: orders } };

test.each([
  ['purchase', () => <OpenOrders store={purchase as unknown as PurchaseEditorStore} />],
  ['sale', () => <HeldDeposits figures={{ deposits: orders, orderRestMoney: 150 }} />],
  ['payment', () => <UnpaidOrders figures={{ unpaidOrders: orders }} onSelect={() => undefined} />],
])('thirty open orders leave room on the page of a %s', async (_name, Editor) => {
  await renderPages({ Editor } as never);
  expect(await screen.findAllByText(/订单D\d+/)).toHaveLength(3);
  fireEvent.click(screen.getByText('查看更多'));
  expect(screen.getAllByText(/订单D\d+/)).toHaveLength(30);
});
