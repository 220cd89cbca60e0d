import { randomUUID } from 'node:crypto';
import { expect, test } from 'vitest';
import { total } from '../../../server/core/records/ledger';
import { logIn } from '../../../server/testShop';
import { stores } from '../../core/stores';
import { CustomerQuery } from '../../db/CustomerQuery';
import { GoodsItem } from '../../db/GoodsItem';
import { GoodsSvc } from '../../db/GoodsSvc';
import { BillRecordType } from '../BillRecordType';
import { BillType } from '../BillType';
import { openTestShopAs } from '../testShop';
import { BillPayingScreenStore } from './BillPayingScreenStore';

test('who may not refund sells on a customer’s credit, and leaves him the rest of it', async () => {
  await openTestShopAs('13800000003');
  const { saleEditorStore: store, accountsStore, commonStore } = stores;
  const customers = await CustomerQuery.getCustomerItems();
  const [{ id: compId, userName }] = customers.filter(({ id }) => !total('balance', id));
  const accountId = accountsStore.availableAccounts.find(({ name }) => name === '现金')?.id;
  const { val: credit } = logIn().ask('vx-rofa-saveBill', {
    isPend: 0,
    main: {
      hashKey: randomUUID(),
      shopId: commonStore.shopId,
      compId,
      srcType: BillRecordType.CollectionBill,
      totalMoney: 0,
    },
    details: [],
    payways: [{ typeId: 1, accountId, money: 5000, payFlag: 1, tallyType: 1 }],
    fin: {},
  });
  await store.buyer.choose({ id: compId, name: userName });
  const [shirt] = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 1 });
  await store.addDetailItem(GoodsItem.copy(shirt), 1);
  const page = new BillPayingScreenStore({ store, type: BillType.SALE }, () => true);
  await page.refresh();
  const price = store.totalMoney;
  expect(store.accounts.total).toBe(price);
  page.setVerifiedBills({ billIds: String(credit), balance: 5000 });
  expect(store.accounts.total).toBe(0);
  // As it was, when he thinks better of it.
  page.setVerifiedBills({ billIds: '', balance: 0 });
  expect(store.accounts.total).toBe(price);
  page.setVerifiedBills({ billIds: String(credit), balance: 5000 });
  expect(await page.onPayingConfirm()).toBeDefined();
  expect(total('balance', compId)).toBe(5000 - price);
  page.close();
});
