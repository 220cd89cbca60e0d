import { runInAction } from 'mobx';
import { beforeAll, expect, test } from 'vitest';
import { total } from '../../../server/core/records/ledger';
import { stores } from '../../core/stores';
import { DbSyncSvc } from '../../db/DbSyncSvc';
import { GoodsItem } from '../../db/GoodsItem';
import { GoodsSvc } from '../../db/GoodsSvc';
import { ProviderQuery } from '../../db/ProviderQuery';
import { BillType } from '../BillType';
import { BillPayingScreenStore } from '../paying/BillPayingScreenStore';
import { BillPendingStore } from '../pending/BillPendingStore';
import { PendingBillSvc } from '../pending/PendingBillSvc';
import { TestPurchaseStore } from '../testPurchase';
import { openTestShop } from '../testShop';
import { changedBillOf } from './BillEditorStore';

let shirt: GoodsItem;
let supplier: { id: number; name: string };

beforeAll(async () => {
  await openTestShop();
  await DbSyncSvc.execTask('sc_org_supp', true);
  const [goods] = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 1 });
  shirt = GoodsItem.copy(goods, { purchasePrice: 40 });
  const [{ id, name }] = await ProviderQuery.getProviderItems();
  supplier = { id, name };
});

const stock = () =>
  total('stock', stores.commonStore.shopId, shirt.spuID, shirt.colorID, shirt.sizeID);

test('a purchase is put aside, taken up, lost with the application and paid with the common parts', async () => {
  const purchase = new TestPurchaseStore();
  const before = [stock(), total('balance', supplier.id)];
  await purchase.loadEditor(null);
  runInAction(() => {
    purchase.customer = { ...supplier };
    purchase.rem = '秋季';
  });
  await purchase.addDetailItem(shirt, 3);
  await purchase.suspend();
  purchase.reset();

  const list = new BillPendingStore(BillType.PURCHASE);
  await list.loadPendingBill();
  const [pending, ...others] = list.showDataSource;
  const suspended = await PendingBillSvc.load(pending.id);
  await purchase.loadEditor(suspended, 'pending');
  await purchase.addDetailItem(shirt);
  await purchase.cacheFormData();

  const restarted = new TestPurchaseStore();
  const [draft] = await restarted.loadDrafts(changedBillOf(suspended, 'pending'));
  await restarted.loadDraft(draft.formCacheData as never, suspended);
  expect(restarted).toMatchObject({ rem: '秋季', totalMoney: 160, customer: supplier });

  const page = new BillPayingScreenStore({ store: restarted, type: BillType.PURCHASE }, () => true);
  await page.refresh();
  restarted.accounts.setAmount(restarted.accounts.items[0].account, 100);
  const paid = await page.onPayingConfirm();
  expect(paid?.data).toMatchObject({ totalMoney: 160, payway: '现金 ¥100.00, 未付 ¥60.00' });
  expect([stock(), total('balance', supplier.id)]).toEqual([before[0] + 4, before[1] - 60]);
  await list.loadPendingBill();
  expect(list.showDataSource).toEqual(others);
});
