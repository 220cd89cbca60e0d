import { expect, test, vi } from 'vitest';
import { frontNavigation } from '../../navigation/frontNavigation';
import { BillSubType } from '../BillSubType';
import { pageToReturnTo, returnFromBill } from './returnFromBill';

const home = { name: 'IndexTabScreen' };
const sales = { name: 'BillHistoryScreen', params: { store: { billType: 'sale' } } };
const purchases = { name: 'BillHistoryScreen', params: { billType: 'purchase' } };
const order = { name: 'PurchaseOrderDetailsScreen' };
const customer = { name: 'CustomerDetailScreen' };
const editor = { name: 'SaleBillEditor' };

test.each([
  ['begun at home', [home, editor], { type: 'sale' }, undefined],
  ['begun from its list', [home, sales, editor], { type: 'sale' }, sales],
  ['begun from the list of other bills', [home, purchases, editor], { type: 'sale' }, undefined],
  [
    'goods taken in against an order',
    [home, purchases, order, editor],
    { type: 'purchase' },
    order,
  ],
  [
    'begun for a customer',
    [home, sales, customer, editor],
    { type: 'sale', successBackScreen: 'CustomerDetailScreen' },
    customer,
  ],
  [
    'whose origin has closed',
    [home, sales, editor],
    { type: 'sale', successBackScreen: 'CustomerDetailScreen' },
    sales,
  ],
])('a finished bill %s', (_case, beneath, bill, page) => {
  expect(pageToReturnTo(beneath, bill)).toBe(page);
});

test.each([BillSubType.PURCHASE, BillSubType.PURCHASE_ORDER])(
  'a finished %s is seen in the list that has it',
  (subtype) => {
    const navigate = vi.spyOn(frontNavigation, 'navigate').mockReturnValue();
    const routes = [
      { ...home, key: 'home' },
      { ...editor, key: 'editor' },
    ];
    const navigation = { getState: () => ({ routes, index: 1 }), dispatch: vi.fn() };
    returnFromBill(navigation as never, { type: 'purchase', subtype });
    expect(navigate).toHaveBeenLastCalledWith('BillHistoryScreen', {
      billType: 'purchase',
      tabKey: subtype,
    });
  },
);
