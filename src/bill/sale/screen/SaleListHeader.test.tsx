// @vitest-environment jsdom
import { cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { afterEach, beforeAll, expect, test } from 'vitest';
import { GoodsItem } from '../../../db/GoodsItem';
import { GoodsSvc } from '../../../db/GoodsSvc';
import { openTestShop } from '../../testShop';
import { SaleEditorStore } from '../SaleEditorStore';
import type { SaleEditorSession } from './SaleEditorSession';
import { SaleListHeader } from './SaleListHeader';

beforeAll(() => openTestShop());
afterEach(cleanup);

test('a discount that was refused isn’t spoken of on the next bill', async () => {
  const store = new SaleEditorStore();
  render(<SaleListHeader editor={{ store } as SaleEditorSession} />);
  const field = screen.getByLabelText('折扣');
  fireEvent.focus(field);
  fireEvent.change(field, { target: { value: '-5' } });
  fireEvent.blur(field);
  await screen.findByText(/^“-5”未采用/);
  store.reset();
  await waitFor(() => expect(screen.queryByText(/未采用/)).toBeNull());
});

test('the sum due follows the discount while it is typed, and is right again where that is left', async () => {
  const store = new SaleEditorStore();
  const [goods] = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 1 });
  await store.addDetailItem(GoodsItem.copy(goods, { price1: 80 }));
  const page = render(<SaleListHeader editor={{ store } as SaleEditorSession} />);
  const field = screen.getByLabelText('折扣');
  fireEvent.focus(field);
  fireEvent.change(field, { target: { value: '90' } });
  expect([store.shownSums.total, store.billPageTotalMoney]).toEqual([72, 80]);
  fireEvent.change(field, { target: { value: '' } });
  expect(store.shownSums.total).toBe(80);
  fireEvent.change(field, { target: { value: '70' } });
  expect(store.shownSums.total).toBe(56);
  page.unmount();
  expect(store.shownSums.total).toBe(80);
});
