// @vitest-environment jsdom
import { act, cleanup, fireEvent, screen, waitFor } from '@testing-library/react';
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { Toast } from '../../../components/popup/Toast';
import { EventBus } from '../../../core/events/EventBus';
import { EventTypes } from '../../../core/events/EventTypes';
import { Features } from '../../../core/rights/Features';
import { stores } from '../../../core/stores';
import { GoodsItem } from '../../../db/GoodsItem';
import { GoodsSvc } from '../../../db/GoodsSvc';
import { renderPages } from '../../../navigation/renderPages';
import { BillApiSvc } from '../../editor/BillApiSvc';
import { BillModel } from '../../editor/BillModel';
import { ask, openTestShop } from '../../testShop';
import { SaleEditorStore } from '../SaleEditorStore';
import { LastSaleOffer } from './LastSaleOffer';

let coat: GoodsItem;
let unsold: GoodsItem;
let store: SaleEditorStore;
let sell: (to: number, num?: number) => typeof sale;
let sale: { val: number; billNo: string };

beforeAll(async () => {
  await openTestShop();
  const goods = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 60 });
  [coat, unsold] = goods.filter(({ special, spuID, colorID, sizeID }) => {
    const sku = { tenantSpuId: spuID, colorId: colorID, sizeId: sizeID };
    return !special && !ask('vx-rofa-salesbill-lastSale', { details: [sku] })?.id;
  });
  const { spuID: tenantSpuId, colorID: colorId, sizeID: sizeId, price1: price } = coat;
  const piece = { tenantSpuId, colorId, sizeId, price, realPrice: price };
  const { val: compId } = ask('vx-mdm-saveCustomer', { userName: '王女士' });
  const { shopId } = stores.commonStore;
  sell = (to, num = 1) => {
    const money = num * price;
    return ask('vx-rofa-saveBill', {
      isPend: 0,
      main: { hashKey: `coats ${to} ${num}`, shopId, compId: to, totalMoney: money },
      details: [{ ...piece, num, money }],
      payways: [],
      fin: { balance: -money },
    }) as typeof sale;
  };
  sale = sell(compId);
});
afterEach(() => {
  cleanup();
  vi.restoreAllMocks();
});

const Editor = () => <LastSaleOffer store={store} />;

async function openBill(...lines: [GoodsItem, number][]) {
  store = new SaleEditorStore();
  const pages = await renderPages({ Editor, SaleBillDetailsV2Screen: null } as never, {
    keepsBeneath: true,
  });
  for (const [goods, num] of lines) {
    await act(() => store.addDetailItem(GoodsItem.copy(goods), num));
  }
  return pages;
}

test('who may refund goes from returned goods to the sale that they are from', async () => {
  const pages = await openBill([coat, -1]);
  fireEvent.click(await screen.findByText(`最近售给王女士（${sale.billNo}），打开退货？`));
  expect(pages.getCurrentRouteName()).toBe('SaleBillDetailsV2Screen');
  expect(pages.getCurrentRouteParams()).toEqual({ billId: sale.val });
  act(() => pages.goBack());
  await screen.findByText(/王女士/);
  // Whoever has others for them could come again with the receipt as well.
  await act(() => store.addDetailItem(GoodsItem.copy(coat), 1));
  await screen.findByText(/王女士/);
});

test('what is brought back for a sale that was saved without it is asked about, too', async () => {
  const { val: sold, billNo } = sell(ask('vx-mdm-saveCustomer', { userName: '周女士' }).val);
  const { spuID: tenantSpuId, colorID: colorId, sizeID: sizeId } = unsold;
  const { shopId } = stores.commonStore;
  const { val: id } = ask('vx-rofa-saveBill', {
    isPend: 0,
    main: { hashKey: 'exchanged', shopId, totalMoney: 0 },
    details: [{ tenantSpuId, colorId, sizeId, num: 1, price: 0, realPrice: 0, money: 0 }],
    payways: [],
    fin: {},
  });
  const bill = ask('vx-rofa-getBillFull', { id, isPend: 0 });
  const model = new BillModel(bill.main);
  model.applyDetail(bill);
  await openBill();
  await act(() => store.loadEditor(model, 'edit'));
  expect(store.lastSale.question).toBe('');
  await act(() => store.addDetailItem(GoodsItem.copy(coat), -1));
  await screen.findByText(new RegExp(billNo));
  for (const done of [id, sold]) ask('vx-rofa-cancellationBill', { id: done });
});

test('goods that have come back with their sale leave the bill, lest somebody pays them out again', async () => {
  const told = vi.spyOn(Toast, 'show');
  const asked = vi.spyOn(BillApiSvc, 'fetchLastSale');
  await openBill([coat, -1]);
  fireEvent.click(await screen.findByText(/王女士/));
  // Another one sold meanwhile changes nothing.
  sell(ask('vx-mdm-saveCustomer', { userName: '李女士' }).val);
  EventBus.emit(EventTypes.SYNC_SALE);
  await waitFor(() => expect(asked).toHaveBeenCalledTimes(2));
  await screen.findByText(/王女士/);
  ask('vx-rofa-cancellationBill', { id: sale.val });
  EventBus.emit(EventTypes.SYNC_SALE);
  await waitFor(() => expect(store.isEmpty).toBe(true));
  expect(told).toHaveBeenCalledWith(`货品已在单据${sale.billNo}退回，已从退货单移除`);
});

test('as many leave it as have come back, whoever the bill is for by now and whatever he takes for them', async () => {
  const compId = ask('vx-mdm-saveCustomer', { userName: '赵女士' }).val;
  const { val: id } = sell(compId, 3);
  await openBill([coat, -2], [unsold, -1]);
  fireEvent.click(await screen.findByText(/赵女士/));
  const taken = GoodsItem.copy(unsold, { price1: 3 * coat.price1 });
  await act(() => store.addDetailItem(taken, 1));
  const customer = { id: ask('vx-mdm-saveCustomer', { userName: '孙女士' }).val, name: '孙女士' };
  await act(() => store.buyer.choose(customer));
  expect(store.isReturn).toBe(false);
  const [{ id: relBillDetId, tenantSpuId, colorId, sizeId, price }] = ask('vx-rofa-getBillFull', {
    id,
  }).details;
  const piece = { tenantSpuId, colorId, sizeId, relBillDetId, price, realPrice: price };
  ask('vx-rofa-saveBill', {
    isPend: 0,
    main: { hashKey: 'one comes back', compId, totalMoney: -price },
    details: [{ ...piece, num: -1, money: -price }],
    payways: [],
    fin: {},
  });
  EventBus.emit(EventTypes.SYNC_SALE);
  const nums = () => store.detailItems.map(({ num }) => num).sort();
  await waitFor(() => expect(nums()).toEqual([-1, -1, 1]));
});

test('goods that nobody has bought lead to no sale', async () => {
  const asked = vi.spyOn(BillApiSvc, 'fetchLastSale');
  await openBill([unsold, -1]);
  await waitFor(() => expect(asked).toHaveBeenCalled());
  await act(() => asked.mock.results[0].value);
  expect(screen.queryByRole('button')).toBeNull();
});

test('a sale that is found when the returned goods are off the bill is not asked about', async () => {
  const fetch = BillApiSvc.fetchLastSale;
  let arrive = () => {};
  const arrival = new Promise<void>((resolve) => {
    arrive = resolve;
  });
  const asked = vi.spyOn(BillApiSvc, 'fetchLastSale').mockImplementation(async (request) => {
    const answer = await fetch(request);
    await arrival;
    return answer;
  });
  await openBill([coat, -1]);
  await waitFor(() => expect(asked).toHaveBeenCalled());
  await act(() => store.reset());
  arrive();
  await act(() => asked.mock.results[0].value);
  expect(store.lastSale.sale).toBeUndefined();
});

test('no sale is spoken of to who may not refund, nor where the server can’t tell it', async () => {
  const asked = vi.spyOn(BillApiSvc, 'fetchLastSale').mockRejectedValue(new Error('?'));
  await openBill([coat, -1]);
  await waitFor(() => expect(asked).toHaveBeenCalled());
  expect(screen.queryByRole('button')).toBeNull();
  cleanup();
  asked.mockClear();
  vi.spyOn(stores.commonStore, 'hasPermission').mockImplementation(
    (right) => right !== Features.sale.refund,
  );
  await openBill([coat, -1]);
  expect(store.refundRefusal).toBeTruthy();
  expect(asked).not.toHaveBeenCalled();
});
