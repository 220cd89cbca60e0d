// @vitest-environment jsdom
import { act, cleanup, screen } from '@testing-library/react';
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { ask, openTestShop } from '../../bill/testShop';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { measurePages } from '../../navigation/measurePages';
import { renderPages } from '../../navigation/renderPages';
import { PurchaseDetailsScreen } from './PurchaseDetailsScreen';
import { FooterOptionType, PurchaseDetailsStore } from './PurchaseDetailsStore';
import { purchaseActions } from './purchaseActions';

vi.mock('react-native-qrcode-svg', () => ({ default: () => null }));

let billId: number;

beforeAll(async () => {
  measurePages();
  await openTestShop();
  const { val: compId } = ask('vx-mdm-saveSupplier', { name: '林记' });
  const main = { hashKey: 'purchase', compId, totalMoney: 0 };
  billId = ask('vx-rofa-savePurchaseBill', { isPend: 0, main, details: [], payways: [] }).val;
});

afterEach(cleanup);

test.each([
  ['who may look at suppliers', true],
  ['nobody else', false],
])('a saved purchase leads %s to its supplier', async (_who, mayLook) => {
  const { hasPermission } = PermissionSvc;
  const rights = vi.spyOn(PermissionSvc, 'hasPermission');
  rights.mockImplementation((right) =>
    right === Features.provider.query ? mayLook : hasPermission(right),
  );
  const pages = await renderPages({ List: null, PurchaseDetailsScreen });
  act(() => pages.current?.navigate('PurchaseDetailsScreen', { billId }));
  const supplier = await screen.findByText('林记');
  expect(Boolean(supplier.closest('[role=button]'))).toBe(mayLook);
  rights.mockRestore();
});

test.each([
  ['the shop that bought them', 0, 1],
  ['no other one', 1, 0],
])('goods go back from %s', async (_where, further, times) => {
  const store = new PurchaseDetailsStore(1);
  const main = { id: 1, shopId: stores.commonStore.shopId + further, compId: 0 };
  store.setData({ main, details: [{ id: 1, num: 2, realPrice: 5 }] } as never);
  const navigate = vi.fn();
  await purchaseActions(store, { navigate } as never).footer[FooterOptionType.sendBack]();
  expect(navigate).toHaveBeenCalledTimes(times);
});
