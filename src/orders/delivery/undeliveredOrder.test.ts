// @vitest-environment jsdom
import { beforeAll, expect, test } from 'vitest';
import { BillType } from '../../bill/BillType';
import { BillPayingScreenStore } from '../../bill/paying/BillPayingScreenStore';
import { ask, openTestShop, setParameters } from '../../bill/testShop';
import type { GoodsItem } from '../../db/GoodsItem';
import { GoodsSvc } from '../../db/GoodsSvc';
import { OrderDeliveryStore } from '../OrderDeliveryStore';

let shirt: GoodsItem;

beforeAll(async () => {
  await openTestShop();
  await setParameters({ auto_fill_sales_deliver: '0', sales_roundoff_mode: '0' });
  const goods = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 100, getBarcode: true });
  shirt = goods.find(({ barcode, servFlag }) => barcode && !servFlag) as GoodsItem;
});

test('an order whose answer tells neither its rest nor the stock brings its own sum in two deliveries', async () => {
  const compId = ask('vx-mdm-saveCustomer', { userName: '订货人', mobile: '13700009999' }).val;
  const { spuID: tenantSpuId, colorID: colorId, sizeID: sizeId } = shirt;
  const line = { tenantSpuId, colorId, sizeId, num: 3, price: 30.2, realPrice: 30.2, money: 90.6 };
  const main = { hashKey: 'order', compId, totalMoney: 86.6, favorMoney: 9, otherCost: 5 };
  const form = { isPend: 0, main, details: [line], payways: [], fin: { balance: 0 } };
  const id = ask('vx-rofa-saveSaleOrder', form).val;

  const sums: number[] = [];
  for (const num of [1, 2]) {
    const store = new OrderDeliveryStore(id);
    await store.openOrder();
    const { counts } = store.delivery;
    expect(counts.inventoryMap.size).toBe(1);
    expect(counts.inventoryMap.get(shirt.key)).toBeTypeOf('number');
    for (let piece = 0; piece < num; piece += 1) {
      await counts.addDeliverNumByBarCode(String(shirt.barcode));
    }
    const page = new BillPayingScreenStore({ store, type: BillType.ORDER }, () => true);
    await page.refresh();
    sums.push(store.totalMoney);
    expect((await page.onPayingConfirm())?.data.isTotalDelivery).toBe(num === 2);
  }
  expect(sums).toEqual([30.2, 56.4]);
  expect(ask('vx-rofa-loadOrderDetails', { id }).main.doneFlag).toBe(2);
});
