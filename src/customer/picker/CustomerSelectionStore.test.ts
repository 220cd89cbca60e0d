import { runInAction } from 'mobx';
import { beforeAll, expect, test, vi } from 'vitest';
import { addFlows } from '../../../server/core/records/ledger';
import { ask, openTestShop } from '../../bill/testShop';
import { DateUtl } from '../../core/numbers/DateUtl';
import { LocalEventKeys, LocalSettings } from '../../core/parameters/LocalSettings';
import { stores } from '../../core/stores';
import { DbSvc } from '../../db/DbSvc';
import { DbSyncSvc } from '../../db/DbSyncSvc';
import { NetClient } from '../../net/NetClient';
import { ShopManageStore } from '../../staff/shops/ShopManageStore';
import { CustomerApiSvc } from '../CustomerApiSvc';
import { customerProviderLookup } from '../customerProviderLookup';
import { freeBalance } from '../heldMoney';
import { CustomerSelectionStore } from './CustomerSelectionStore';

let supplierIds: number[];

beforeAll(async () => {
  await openTestShop();
  stores.shopManageStore = new ShopManageStore();
  await stores.shopManageStore.loadAllShops();
  await DbSyncSvc.execTask('sc_org_supp', true);
  const suppliers = await customerProviderLookup.fetchProviderItems();
  supplierIds = suppliers.map(({ id }) => id);
});

const names = (store: CustomerSelectionStore) =>
  store.dataSource.map((item) => store.displayName(item));

test('customers are found by name, pinyin and phone; those of another shop are told apart', async () => {
  const store = new CustomerSelectionStore('customer');
  await store.setFilterText('lhy');
  expect(new Set(names(store))).toEqual(new Set(['刘海燕', '刘海燕(万象城店)']));
  const [{ mobile, name }] = store.dataSource;
  await store.setFilterText(`"${mobile}"`);
  expect(store.dataSource.map((item) => item.name)).toEqual([name]);
  runInAction(() => {
    stores.shopManageStore.allShops = [];
  });
  await store.setFilterText('lhy');
  expect(new Set(names(store))).toEqual(new Set(['刘海燕']));
});

test('who owes money is told apart; nobody else is', async () => {
  const { rows } = ask('vx-mdm-user-cust-list', { flag: 1, debtFlag: 1 });
  const [debtor] = rows;
  const store = new CustomerSelectionStore('customer');
  await store.setFilterText(debtor.mobile);
  await vi.waitFor(() => expect(store.dataSource[0].debt).toBeDefined());
  expect(store.dataSource.map(({ id, debt }) => [id, debt])).toEqual([
    [debtor.id, -freeBalance(debtor)],
  ]);
  expect(debtor.balance).toBeLessThan(0);

  await store.setFilterText('');
  await vi.waitFor(() => expect(store.dataSource[0].debt).toBeDefined());
  const owed = store.dataSource.filter(({ debt }) => debt).map(({ id }) => id);
  const debtors = new Set(rows.map(({ id }: { id: number }) => id));
  expect(owed.filter((id) => !debtors.has(id))).toEqual([]);
  expect(owed.length).toBeLessThan(store.dataSource.length);
});

test('of two with one name, the list says which has paid ahead', async () => {
  const [first, second] = ['13711112222', '13711113333'].map(
    (mobile) => ask('vx-mdm-saveCustomer', { userName: '陈静', mobile }).val,
  );
  addFlows(second, DateUtl.dateStr(), [{ what: 'balance', a: second, num: 3000 }]);
  const store = new CustomerSelectionStore('customer');
  await DbSyncSvc.execTask('sc_user_cust', true);
  await store.setFilterText('陈静');
  await vi.waitFor(() => expect(store.dataSource[0].credit).toBeDefined());
  const credits = new Map(store.dataSource.map(({ id, credit }) => [id, credit]));
  expect([credits.get(first), credits.get(second)]).toEqual([0, 3000]);
});

test('who opens the list right after the start sees the customers as soon as they can be read', async () => {
  // Its file isn't open yet.
  const database = DbSvc.getInstance() as unknown as { close(): Promise<void> };
  await database.close();
  const store = new CustomerSelectionStore('customer');
  await store.reload();
  expect(store.dataSource.length).toBeGreaterThan(0);
});

test('further rows are added, the newest search wins and a failed one can be repeated', async () => {
  const store = new CustomerSelectionStore('customer');
  await store.reload();
  await store.loadMore();
  const all = await customerProviderLookup.fetchCustomerItems();
  expect(store.dataSource.map(({ id }) => id)).toEqual(all.slice(0, 200).map(({ id }) => id));

  const find = vi.spyOn(customerProviderLookup, 'fetchCustomerItems');
  let letGo = () => {};
  find.mockImplementationOnce(async () => {
    await new Promise<void>((resolve) => {
      letGo = resolve;
    });
    return all;
  });
  const older = store.setFilterText('刘');
  await store.setFilterText('lhy');
  const found = store.dataSource;
  letGo();
  await older;
  expect(store.dataSource).toEqual(found);

  find.mockRejectedValueOnce(new Error('数据库已关闭'));
  await expect(store.reload()).rejects.toThrow('数据库已关闭');
  await store.reload();
  expect(store.dataSource).toHaveLength(found.length);
  find.mockRestore();
});

test('the last five suppliers are offered again, the newest first', async () => {
  await LocalSettings.setLocalSettingByKey(LocalEventKeys.SUPP_HISTORY, '1');
  const store = new CustomerSelectionStore('provider');
  await store.getSearchHistory();
  const [a, b, c, d, e, f] = supplierIds;
  for (const id of [a, b, c, d, e, 0, b, f]) await store.setLastSearchSuppId(id);
  await store.getSearchHistory();
  expect(store.suppHistoryList.map(({ id }) => id)).toEqual([f, b, e, d, c]);
});

test('suppliers come in the order of their ids, without unknown and disabled ones', async () => {
  const [a, b, c] = supplierIds;
  ask('vx-mdm-org-disable', { id: b });
  await DbSyncSvc.execTask('sc_org_supp', true);
  const found = await customerProviderLookup.fetchProviderItemsByIDs([c, 99999, b, a, c]);
  expect(found.map(({ id }) => id)).toEqual([c, a]);
  expect((await customerProviderLookup.fetchProviderItem(b)).id).toBe(b);
  expect((await customerProviderLookup.fetchCustomerItem(99999)).id).toBe(0);
});

test('the coupons of a recharge tell where they can be used', async () => {
  const rows = [
    { flag: 1, chainOrgs: { orgsName: ['总店', '万象城店'] } },
    { flag: 0, chainOrgs: {} },
    { flag: 1 },
    { flag: 2 },
    { flag: '1' },
  ];
  vi.spyOn(NetClient, 'post').mockResolvedValueOnce({ code: 0, msg: '', data: { rows } });
  const coupons = await CustomerApiSvc.getGiftsCoupon(500, '2026-12-22');
  expect(coupons.map(({ shopNameTrans }) => shopNameTrans)).toEqual([
    '总店,万象城店',
    '全部门店',
    '',
  ]);
});
