// @vitest-environment jsdom
import { act, screen, waitFor } from '@testing-library/react';
import { beforeAll, expect, test } from 'vitest';
import { BillRecordType } from '../../bill/BillRecordType';
import { PurchaseOrderHistoryRecordScreen } from '../../bill/changes/PurchaseOrderHistoryRecordScreen';
import { ask, openTestShop } from '../../bill/testShop';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { GoodsSvc } from '../../db/GoodsSvc';
import { KZMessageType } from '../../message/KZMessageType';
import { pushMessageCenter } from '../../message/pushMessageCenter';
import { measurePages } from '../../navigation/measurePages';
import { renderPages } from '../../navigation/renderPages';
import { PurchaseOrderDetailsScreen } from './PurchaseOrderDetailsScreen';

beforeAll(async () => {
  measurePages();
  await openTestShop();
});

async function order(hashKey: string) {
  const [{ spuID, colorID, sizeID, suppId }] = await GoodsSvc.fetchGoodsItemsWithParams({
    limit: 1,
    getBarcode: true,
  });
  const line = { tenantSpuId: spuID, colorId: colorID, sizeId: sizeID, num: 3, price: 30 };
  const form = {
    isPend: 0,
    main: { hashKey, compId: suppId, totalMoney: 90 },
    details: [{ ...line, realPrice: 30, money: 90 }],
    payways: [],
    fin: { balance: 0 },
  };
  return { form, id: ask('vx-rofa-savePurchaseOrder', form).val };
}

test('an open order follows what others do with it, and a closed one awaits nothing', async () => {
  const { id } = await order('order');
  const pages = await renderPages({ List: null, PurchaseOrderDetailsScreen });
  act(() => pages.current?.navigate('PurchaseOrderDetailsScreen', { key: id }));
  await screen.findByText('未入库 3');
  ask('vx-rofa-purchaseOrderDone', { id });
  const bizType = KZMessageType.KZMessageQuilloIndexUpdate;
  pushMessageCenter.handleMessage({ msgBean: { bizType } });
  expect(await screen.findByText('未入库 0')).toBeTruthy();
});

test('a purchase that is cancelled beside the list of its order leaves that', async () => {
  const { form, id } = await order('another');
  const [{ id: relBillDetId }] = ask('vx-rofa-loadPurchaseOrderDetails', { id }).details;
  const { val, billNo } = ask('vx-rofa-savePurchaseBill', {
    ...form,
    main: { ...form.main, hashKey: 'part', srcType: BillRecordType.OrderBill, relBillId: id },
    details: [{ ...form.details[0], relBillDetId }],
  });
  const pages = await renderPages({ List: null, PurchaseOrderHistoryRecordScreen });
  act(() => pages.current?.navigate('PurchaseOrderHistoryRecordScreen', { key: id }));
  const row = await screen.findByText(new RegExp(billNo));
  ask('vx-rofa-cancelPurchaseBill', { id: val });
  EventBus.emit(EventTypes.SYNC_PURCHASE);
  await waitFor(() => expect(row.isConnected).toBe(false));
});
