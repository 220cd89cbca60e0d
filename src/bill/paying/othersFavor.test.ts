import { randomUUID } from 'node:crypto';
import { runInAction } from 'mobx';
import { expect, test } from 'vitest';
import { saveParam } from '../../../server/core/params';
import { sessionOf } from '../../../server/everyForm';
import { logIn } from '../../../server/testShop';
import { stores } from '../../core/stores';
import { GoodsSvc } from '../../db/GoodsSvc';
import { BillType } from '../BillType';
import { PendingBillSvc } from '../pending/PendingBillSvc';
import { RoundMode } from '../RoundMode';
import { openTestShopAs } from '../testShop';
import { BillPayingScreenStore } from './BillPayingScreenStore';

test('who may wipe nothing off sells what a colleague had lowered, but a part of it at its price', async () => {
  await openTestShopAs('13800000005');
  const { saleEditorStore: store, commonStore } = stores;
  const [{ spuID: tenantSpuId, colorID: colorId, sizeID: sizeId, price1: price }] =
    await GoodsSvc.fetchGoodsItemsWithParams({ limit: 1 });
  // The shop rounds its bills down: that isn't less than before.
  saveParam('shop', commonStore.shopId, 'sales_roundoff_mode', '3', sessionOf('13800000001'));
  runInAction(() => {
    commonStore.salesRoundoffMode = RoundMode.Floor;
  });
  const realPrice = price + 0.2;
  const goods = { tenantSpuId, colorId, sizeId, num: 3, price, realPrice };
  const favorMoney = price / 2;
  const main = { shopId: commonStore.shopId, compId: 0, favorMoney };
  for (const [num, favor, left = num] of [
    [3, favorMoney],
    [1, 0],
    // He goes back from the payment, and takes the others after all.
    [3, favorMoney, 1],
  ]) {
    const { val } = logIn().ask('vx-rofa-saveBill', {
      isPend: 1,
      main: { ...main, hashKey: randomUUID(), totalMoney: 3 * price - favorMoney },
      details: [{ ...goods, money: 3 * price + 0.6 }],
      payways: [],
      fin: {},
    });
    await store.loadEditor(await PendingBillSvc.load(val), 'pending');
    const [line] = store.detailItems;
    const open = async (taken: number) => {
      runInAction(() => {
        line.num = taken;
      });
      const page = new BillPayingScreenStore({ store, type: BillType.SALE }, () => true);
      await page.refresh();
      return page;
    };
    (await open(left)).close();
    store.resetPay();
    const page = await open(num);
    expect(store.totalMoney).toBe(num * price - favor);
    expect(await page.onPayingConfirm()).toBeDefined();
    page.close();
    store.reset();
  }
});

test('what a colleague had wiped off stays where the shop wipes change off by itself', async () => {
  await openTestShopAs('13800000001');
  const { saleEditorStore: store, commonStore } = stores;
  const [shirt] = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 1 });
  await store.addDetailItem(shirt, 3);
  const { salesMoney } = store;
  store.typeFavorMoney(20);
  const { data } = await store.suspend();
  store.reset();
  runInAction(() => {
    commonStore.roleForbidModifyFavorMoney = true;
    commonStore.systemParam.rofa_sales_auto_favor_config = '{"enable":true,"rule":1}';
  });
  await store.loadEditor(await PendingBillSvc.load(data.val), 'pending');
  const page = new BillPayingScreenStore({ store, type: BillType.SALE }, () => true);
  await page.refresh();
  expect(store.totalMoney).toBe(salesMoney - 20);
  page.close();
});
