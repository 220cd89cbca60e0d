// @vitest-environment jsdom
import { act, cleanup, fireEvent, screen, waitFor } from '@testing-library/react';
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { Features } from '../../../core/rights/Features';
import { stores } from '../../../core/stores';
import { GoodsItem } from '../../../db/GoodsItem';
import { GoodsSvc } from '../../../db/GoodsSvc';
import { KZMessageType } from '../../../message/KZMessageType';
import { pushMessageCenter } from '../../../message/pushMessageCenter';
import { renderPages } from '../../../navigation/renderPages';
import { PendingBillSvc } from '../../pending/PendingBillSvc';
import { openTestShop } from '../../testShop';
import type { SaleEditorStore } from '../SaleEditorStore';
import { SaleBillEditor } from './SaleBillEditor';

let store: SaleEditorStore;

beforeAll(async () => {
  store = await openTestShop();
});
afterEach(async () => {
  await store.dropDraft();
  store.reset();
  cleanup();
  vi.restoreAllMocks();
});

test.each([
  ['may refund', true],
  ['may not', false],
])(
  'who takes goods back is led on to the other ones of an exchange: he %s',
  async (_who, mayRefund) => {
    const { hasPermission } = stores.commonStore;
    vi.spyOn(stores.commonStore, 'hasPermission').mockImplementation((right) =>
      right === Features.sale.refund ? mayRefund : hasPermission.call(stores.commonStore, right),
    );
    const pages = await renderPages(
      { Home: null, SaleBillEditor, GoodsAddScreenV2: null },
      { keepsBeneath: true },
    );
    act(() => pages.navigate('SaleBillEditor'));
    await screen.findByText('扫描条码或选择货品');
    expect(screen.queryByText('销售单')).not.toBeNull();

    const [shirt, other] = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 2 });
    await act(() => store.addDetailItem(shirt, -1));
    expect(screen.queryByText('退换货')).not.toBeNull();
    fireEvent.click(screen.getByRole('button', { name: '换货请继续添加货品' }));
    expect(pages.getCurrentRouteName()).toBe('GoodsAddScreenV2');
    act(() => pages.goBack());
    await act(() => store.addDetailItem(other, 1));
    expect(screen.queryByText('换货请继续添加货品')).toBeNull();
    expect(screen.queryByText('退换货')).not.toBeNull();
  },
);

test('a bill that another till took up no longer waits beside one with goods', async () => {
  const count = vi.spyOn(PendingBillSvc, 'count').mockResolvedValue(1);
  const pages = await renderPages(
    { Home: null, SaleBillEditor, BillPendingScreen: null },
    { keepsBeneath: true },
  );
  act(() => pages.navigate('SaleBillEditor'));
  const [shirt] = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 1 });
  await act(() => store.addDetailItem(shirt, 1));
  fireEvent.click(await screen.findByRole('button', { name: '1张挂单' }));
  count.mockResolvedValue(0);
  act(() => pages.goBack());
  await waitFor(() => expect(screen.queryByRole('button', { name: '1张挂单' })).toBeNull());
});

test('beside an open bill stands how many wait, while another till sells them', async () => {
  const count = vi.spyOn(PendingBillSvc, 'count').mockResolvedValue(2);
  const pages = await renderPages({ Home: null, SaleBillEditor });
  act(() => pages.navigate('SaleBillEditor'));
  await screen.findByRole('button', { name: '2张挂单' });
  count.mockResolvedValue(1);
  const bizType = KZMessageType.KZMessageQuilloIndexUpdate;
  pushMessageCenter.handleMessage({ msgBean: { bizType } });
  await screen.findByRole('button', { name: '1张挂单' });
});

test('an empty bill leads to one that another till has put aside since it was opened', async () => {
  const count = vi.spyOn(PendingBillSvc, 'count').mockResolvedValue(0);
  const pages = await renderPages({ Home: null, SaleBillEditor, BillPendingScreen: null });
  act(() => pages.navigate('SaleBillEditor'));
  const button = await screen.findByText('挂单');
  count.mockResolvedValue(1);
  fireEvent.click(button);
  await waitFor(() => expect(pages.getCurrentRouteName()).toBe('BillPendingScreen'));
});

test('a bill on whose price somebody has agreed says it beside that of its goods', async () => {
  const [shirt] = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 1 });
  await store.addDetailItem(GoodsItem.copy(shirt, { price1: 299 }));
  store.typeFavorMoney(49);
  const { data } = await store.suspend();
  store.reset();
  const bill = await PendingBillSvc.load(data.val);
  const pages = await renderPages({ Home: null, SaleBillEditor });
  act(() => pages.navigate('SaleBillEditor', { type: 'pending', data: bill }));
  await screen.findByText('抹零后金额：¥250.00');
  expect(screen.getByTestId('due').textContent).toBe(' ¥299.00');
});
