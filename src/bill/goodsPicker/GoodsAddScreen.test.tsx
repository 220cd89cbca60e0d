// @vitest-environment jsdom
import { act, cleanup, screen } from '@testing-library/react';
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { renderPages } from '../../navigation/renderPages';
import { PurchaseEditorStore } from '../../purchase/PurchaseEditorStore';
import { CheckBillEditorStore } from '../../stock/check/CheckBillEditorStore';
import { BillType } from '../BillType';
import type { SaleEditorStore } from '../sale/SaleEditorStore';
import { openTestShop } from '../testShop';
import { GoodsAddScreen } from './GoodsAddScreen';

// The swipes ask for it as soon as they are imported.
vi.hoisted(() => {
  window.matchMedia = () => ({ matches: false }) as MediaQueryList;
});

let sale: SaleEditorStore;

beforeAll(async () => {
  sale = await openTestShop();
});
afterEach(cleanup);

test.each([
  ['a sale', BillType.SALE, () => sale, {}, ['新增', '全部分类']],
  [
    'a purchase from the linked wholesaler',
    BillType.PURCHASE,
    () => new PurchaseEditorStore(),
    { isWr: true },
    ['全部分类'],
  ],
  ['a stock check', BillType.CHECK, () => new CheckBillEditorStore(), {}, []],
])('%s offers new goods and filters as it may', async (_bill, billType, store, params, offered) => {
  const pages = await renderPages({ Home: null, GoodsAddView: GoodsAddScreen });
  act(() => pages.navigate('GoodsAddView', { billType, store: store(), ...params }));
  await screen.findByText('完成');
  expect(['新增', '全部分类'].filter((text) => screen.queryByText(text))).toEqual(offered);
});
