import { beforeAll, expect, test, vi } from 'vitest';
import { post, total } from '../../../server/core/ledger';
import { sentCode } from '../../../server/core/smsCodes';
import { logIn } from '../../../server/testShop';
import { stores } from '../../core/stores';
import { CustomerSelectionStore } from '../../customer/picker/CustomerSelectionStore';
import { DbSyncSvc } from '../../db/DbSyncSvc';
import { GoodsSvc } from '../../db/GoodsSvc';
import { findCustomers } from '../../home/search/finders';
import { BillType } from '../BillType';
import { BillPayingScreenStore } from '../paying/BillPayingScreenStore';
import { saveBill } from '../paying/settle/saveBill';
import { StoredPayCodeDialog } from '../paying/stored/StoredPayCodeDialog';
import { openTestShopAs, setParameters } from '../testShop';
import type { SaleEditorStore } from './SaleEditorStore';

const MOBILE = '13912345678';

let store: SaleEditorStore;

beforeAll(async () => {
  // He may see neither customers' numbers nor what they have.
  await openTestShopAs('13800000005');
  store = stores.saleEditorStore as SaleEditorStore;
});

test('a till finds customers whose numbers it may not show, and takes their money unseen', async () => {
  const boss = logIn();
  const custId = boss.ask('vx-mdm-saveCustomer', { userName: '林一', mobile: MOBILE }).val;
  const data = [{ ownerId: 11, code: 'sales_pay_stored_value_need_verify', val: '1' }];
  boss.ask('vx-config-saveSystemParam', { ownerKind: '9', data });
  post(-1, '2026-01-01', [{ what: 'stored', a: custId, num: 4321 }]);
  await setParameters({});
  await DbSyncSvc.execTask('sc_user_cust', true);

  const picker = new CustomerSelectionStore('customer');
  for (const text of ['5678', MOBILE]) {
    await picker.setFilterText(text);
    expect(picker.items).toMatchObject([{ id: custId, mobile: '***5678' }]);
  }
  expect(await findCustomers(MOBILE, 5)).toMatchObject([{ id: custId }]);
  await picker.setFilterText('1391234');
  expect(picker.items).toEqual([]);

  const [shirt] = await GoodsSvc.fetchGoodsItems(undefined, undefined, 1, 0);
  await picker.setFilterText(MOBILE);
  await store.setCustomer(picker.items[0]);
  expect(store.customer).toMatchObject({ balance: 0 });
  await store.addDetailItem(shirt);
  const page = new BillPayingScreenStore({ store, type: BillType.SALE }, () => true);
  await page.refresh();
  expect(store.customer?.balance).toBe(store.totalMoney);
  page.changeOtherCost('7');
  await vi.waitFor(() => expect(store.customer?.balance).toBe(store.totalMoney));

  store.storedPayment.pay(page.customPayModels[0].type, store.totalMoney);
  vi.spyOn(StoredPayCodeDialog, 'show').mockImplementation(async ({ onConfirm }) => {
    await onConfirm(String(sentCode(MOBILE, 'pay')));
  });
  const due = store.totalMoney;
  await saveBill(store);
  expect(total('stored', custId)).toBe(4321 - due);
});
