// @vitest-environment jsdom
import { act, cleanup, render, screen } from '@testing-library/react';
import { afterEach, beforeAll, expect, test } from 'vitest';
import { BillType } from '../../bill/BillType';
import { BillPayingScreenStore } from '../../bill/paying/BillPayingScreenStore';
import { PayingDeductions } from '../../bill/paying/PayingDeductions';
import { ask, openTestShop, setParameters } from '../../bill/testShop';
import type { GoodsItem } from '../../db/GoodsItem';
import { GoodsSvc } from '../../db/GoodsSvc';
import { PurchaseOrderDeliveryStore } from '../../purchase/storage/PurchaseOrderDeliveryStore';
import { OrderDeliveryStore } from '../OrderDeliveryStore';

let shirt: GoodsItem;

beforeAll(async () => {
  await openTestShop();
  await setParameters({ auto_fill_sales_deliver: '0' });
  [shirt] = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 1 });
});

afterEach(cleanup);

const customer = () => ask('vx-mdm-saveCustomer', { userName: 'Ann' }).val as number;

const orders = [
  [
    'a customer',
    'vx-rofa-saveSaleOrder',
    customer,
    (id: number) => new OrderDeliveryStore(id),
    BillType.ORDER,
  ],
  [
    'the shop',
    'vx-rofa-savePurchaseOrder',
    () => shirt.suppId,
    (id: number) => new PurchaseOrderDeliveryStore(id),
    BillType.PURCHASE,
  ],
] as const;

test.each(orders)(
  'what was noted when %s ordered stands on the bill of its goods',
  async (...kind) => {
    const [, method, party, open] = kind;
    const { spuID: tenantSpuId, colorID: colorId, sizeID: sizeId } = shirt;
    const line = { tenantSpuId, colorId, sizeId, num: 1, price: 10, realPrice: 10, money: 10 };
    const rem = '周六婚礼用';
    const main = { hashKey: `noted ${method}`, compId: party(), totalMoney: 10, rem };
    const form = { isPend: 0, main, details: [line], payways: [], fin: { balance: 0 } };
    const store = open(ask(method, form).val);
    await store.openOrder();
    expect(store.formData().main.rem).toBe(rem);
  },
);

test.each(orders)(
  'what %s ordered comes in parts: those before the last say that the fee is still to come',
  async (_who, method, party, open, type) => {
    const { spuID: tenantSpuId, colorID: colorId, sizeID: sizeId } = shirt;
    const line = { tenantSpuId, colorId, sizeId, num: 3, price: 10, realPrice: 10, money: 30 };
    const main = { hashKey: method, compId: party(), otherCost: 12.6, totalMoney: 42.6 };
    const form = { isPend: 0, main, details: [line], payways: [], fin: { balance: 0 } };
    const id: number = ask(method, form).val;
    const note = () => screen.queryByText('12.6元计入最后一批货');

    for (const [num, isLater, totalMoney] of [
      [1, true, 10],
      [2, false, 32.6],
    ] as const) {
      const store = open(id);
      await store.openOrder();
      store.delivery.counts.setNum(store.delivery.counts.lines[0], num);
      const page = new BillPayingScreenStore({ store, type }, () => true);
      await page.refresh();
      render(<PayingDeductions page={page} navigation={{} as never} />);
      expect([Boolean(note()), store.totalMoney]).toEqual([isLater, totalMoney]);
      expect(await act(() => page.onPayingConfirm())).toBeTruthy();
      cleanup();
    }
  },
);
