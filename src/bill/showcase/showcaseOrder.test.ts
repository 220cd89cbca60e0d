import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { stores } from '../../core/stores';
import { ShopManageStore } from '../../staff/shops/ShopManageStore';
import { BillResult } from '../editor/BillResult';
import { openTestShop } from '../testShop';
import { OrderShowcasePosterView } from './OrderShowcasePosterView';
import { canShowcase, showcaseOrder } from './showcaseOrder';

beforeAll(async () => {
  await openTestShop();
  stores.shopManageStore = new ShopManageStore();
});
afterEach(() => vi.restoreAllMocks());

test.each([
  ['a paid sale', {}, true],
  ['an unpaid sale', { totalSum: 0 }, false],
  ['a return', { isReturn: true }, false],
  ['an order', { isOrder: true }, false],
  ['hidden amounts', { totalMoney: '***', totalSum: '***' }, false],
])('%s as a poster', (_case, fields, isOffered) => {
  const sale = Object.assign(new BillResult(), { totalMoney: 138, totalSum: 138 }, fields);
  expect(canShowcase(sale)).toBe(isOffered);
});

test('the poster names the shop that sold, not the one looked at last', async () => {
  const show = vi.spyOn(OrderShowcasePosterView, 'show').mockReturnValue({ close: vi.fn() });
  const { shopManageStore } = stores;
  const { name } = await shopManageStore.loadCurrentShopInfo(shopManageStore.shopId);
  Object.assign(shopManageStore.detail, { id: -1, name: '别的店' });
  const createdDate = '2026-03-05 14:07:09';
  await showcaseOrder({ totalMoney: 138, totalNum: 2, customer: '***', createdDate }, 'details');
  expect(name).toBeTruthy();
  expect(show.mock.lastCall?.[0]).toMatchObject({
    shopName: name,
    amount: 138,
    itemCount: 2,
    customerName: '',
    dealTime: '14:07',
    dateStr: '2026-03-05',
  });
});
