// @vitest-environment jsdom
import { act, cleanup, fireEvent, screen } from '@testing-library/react';
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { renderPages } from '../../navigation/renderPages';
import { BillResult } from '../editor/BillResult';
import { openTestShop } from '../testShop';
import { BillSuccessScreen } from './BillSuccessScreen';

vi.mock('./followUpSave', () => ({ followUpSave: async () => undefined }));

beforeAll(openTestShop);
afterEach(cleanup);

test.each([
  ['a sale can be shared on every device', false],
  ['an order has no ticket', true],
])('%s', async (_case, isOrder) => {
  const data = Object.assign(new BillResult(), { val: 1, billNo: 'XS1', isOrder });
  const pages = await renderPages({ SaleBillEditor: null, BillSuccessScreen });
  act(() => pages.navigate('BillSuccessScreen', { type: 'sale', isOrder, data }));
  await screen.findByRole('button', { name: '打印' });
  expect(screen.queryAllByRole('button', { name: '分享' })).toHaveLength(isOrder ? 0 : 1);
});

test.each([
  ['a purchase can be corrected', {}, 1],
  ['one that brought in an order can’t', { isFinished: true }, 0],
])('%s', async (_case, result, count) => {
  const data = Object.assign(new BillResult(), { val: 1, billNo: 'CG1' }, result);
  const pages = await renderPages({ PurchaseBillEditor: null, BillSuccessScreen });
  act(() => pages.navigate('BillSuccessScreen', { type: 'purchase', data }));
  await screen.findByRole('button', { name: '打印' });
  expect(screen.queryAllByRole('button', { name: '改单' })).toHaveLength(count);
});

test('who may sell but change no sale isn’t led to change one', async () => {
  const may = PermissionSvc.hasPermission;
  const rights = vi.spyOn(PermissionSvc, 'hasPermission');
  rights.mockImplementation((right) => right !== Features.sale.update && may(right));
  const data = Object.assign(new BillResult(), { val: 1, billNo: 'XS1' });
  const pages = await renderPages({ SaleBillEditor: null, BillSuccessScreen });
  act(() => pages.navigate('BillSuccessScreen', { type: 'sale', data }));
  await screen.findByRole('button', { name: '打印' });
  expect(screen.queryByRole('button', { name: '改单' })).toBeNull();
  rights.mockRestore();
});

test.each([
  ['a changed sale leads back to that sale', true, 'SaleBillDetailsV2Screen'],
  ['a new one to the next', false, 'SaleBillEditor'],
])('%s', async (_case, isChanged, expected) => {
  const data = Object.assign(new BillResult(), { val: 1, billNo: 'XS1', isChanged });
  const pages = await renderPages({
    IndexTabScreen: null,
    SaleBillDetailsV2Screen: null,
    SaleBillEditor: null,
    BillPayingScreen: null,
    BillSuccessScreen,
  });
  for (const name of ['SaleBillDetailsV2Screen', 'SaleBillEditor', 'BillPayingScreen']) {
    act(() => pages.navigate(name));
  }
  act(() => pages.navigate('BillSuccessScreen', { type: 'sale', data }));
  fireEvent.click(await screen.findByRole('button', { name: '返回' }));
  expect(pages.current?.getCurrentRoute()?.name).toBe(expected);
});
