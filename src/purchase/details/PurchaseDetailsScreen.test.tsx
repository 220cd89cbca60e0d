// @vitest-environment jsdom
import { act, cleanup, screen } from '@testing-library/react';
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { ask, openTestShop } from '../../bill/testShop';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { measurePages } from '../../navigation/measurePages';
import { renderPages } from '../../navigation/renderPages';
import { PurchaseDetailsScreen } from './PurchaseDetailsScreen';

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
