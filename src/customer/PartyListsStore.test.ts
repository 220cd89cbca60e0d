import { runInAction } from 'mobx';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { ask, openTestShop } from '../bill/testShop';
import { AppAlert } from '../components/popup/AppAlert';
import { stores } from '../core/stores';
import { CustomerApiSvc } from './CustomerApiSvc';
import { PartyListsStore } from './PartyListsStore';
import { TargetType } from './TargetType';

const alert = vi.spyOn(AppAlert, 'alert').mockReturnValue();
const { fetchCustomerList } = CustomerApiSvc;

let store: PartyListsStore;
let user: typeof stores.userStore.user;

beforeAll(async () => {
  await openTestShop();
  user = stores.userStore.user;
});

beforeEach(() => {
  CustomerApiSvc.fetchCustomerList = fetchCustomerList;
  alert.mockClear();
  runInAction(() => {
    stores.userStore.user = user;
  });
  store = new PartyListsStore();
  stores.partyLists = store;
});

/** Holds the next answer back until it is let go. */
function delayCustomers() {
  let letGo = (_error?: Error) => {};
  const wait = new Promise<void>((resolve, reject) => {
    letGo = (error) => (error ? reject(error) : resolve());
  });
  CustomerApiSvc.fetchCustomerList = async (params) => {
    CustomerApiSvc.fetchCustomerList = fetchCustomerList;
    const answer = await fetchCustomerList(params);
    await wait;
    return answer;
  };
  return letGo;
}

const ids = () => store.customers.map(({ id }) => id);

test('pages follow each other without a gap, also after a failure and new sums', async () => {
  await store.loadCustomers();
  const first = ids();
  expect(first).toHaveLength(20);
  expect(store.customerNoMore).toBe(false);
  expect(store.customerSum.count).toBeGreaterThan(40);

  delayCustomers()(new Error('没有网络'));
  await store.loadMore();
  expect(alert).toHaveBeenCalledExactlyOnceWith('没有网络');
  expect(ids()).toEqual(first);

  await Promise.all([store.loadMore(), store.loadMore()]);
  await store.loadCustomersSumData();
  await store.loadMore();
  const { data } = await fetchCustomerList({ pageSize: 60, pageNo: 1, jsonParam: {} });
  expect(ids()).toEqual(data.rows?.map(({ id }) => id));
});

const switchShop = () =>
  runInAction(() => {
    if (user) stores.userStore.user = { ...user, shopId: 12 };
  });

test.each<[string, 'first' | 'next', () => unknown]>([
  ['the shop is another', 'first', switchShop],
  ['the shop is another', 'next', switchShop],
  [
    'the shop was another for a moment',
    'first',
    () => {
      switchShop();
      runInAction(() => {
        stores.userStore.user = user;
      });
    },
  ],
  ['the stores were emptied', 'first', () => store.endSession()],
  ['the filter changed', 'next', () => store.addFilterParam({ rank: 2 })],
  ['the suppliers are shown', 'next', () => store.setTargetType(TargetType.supplier)],
  ['the list was loaded anew', 'next', () => store.loadCustomers()],
])('an answer is dropped when %s (%s page)', async (_reason, page, change) => {
  await store.loadCustomers();
  for (const outcome of [undefined, new Error('没有网络')]) {
    const letGo = delayCustomers();
    const load = page === 'first' ? store.loadCustomers() : store.loadMore();
    await change();
    const shown = ids();
    letGo(outcome);
    await load;
    expect(ids()).toEqual(shown);
    expect(alert).not.toHaveBeenCalled();
    runInAction(() => {
      stores.userStore.user = user;
    });
    store.setTargetType(TargetType.customer);
  }
});

test('nobody of another search stays when it couldn’t be read', async () => {
  await store.loadCustomers();
  expect(store.isUnread(TargetType.customer)).toBe(false);
  store.addFilterParam({ searchToken: '李' });
  delayCustomers()(new Error('没有网络'));
  await store.loadCustomers();
  expect([ids(), store.customerSum]).toEqual([[], undefined]);
  expect(store.isUnread(TargetType.customer)).toBe(true);
});

test('who scrolls while others make or stop customers misses none', async () => {
  store.addFilterParam({ flag: 1 });
  await store.loadCustomers();
  const [first] = store.customers;
  ask('vx-mdm-user-cust-disable', { id: first.id });
  while (!store.customerNoMore) await store.loadMore();
  const { total } = ask('vx-mdm-user-cust-list', { flag: 1, pageSize: 1 });
  expect(ids()).not.toContain(first.id);
  expect(ids()).toHaveLength(total);
  ask('vx-mdm-user-cust-enable', { id: first.id });
});

test('the answer for the newest filter stays, whichever comes last', async () => {
  store.addFilterParam({ searchToken: '刘' });
  const letGo = delayCustomers();
  const older = store.loadCustomers();
  store.addFilterParam({ searchToken: '刘海' });
  await store.loadCustomers();
  letGo();
  await older;
  expect(new Set(store.customers.map(({ userName }) => userName))).toEqual(new Set(['刘海燕']));
});

test('a changed customer is brought up to date; one outside the list asks for nothing', async () => {
  await store.loadCustomers();
  const [id] = ids();
  await CustomerApiSvc.saveCustomer({
    jsonParam: { userCust: { id, rem: '常客' } },
    hashKey: 'rem',
  });
  await store.renewParty(id, 'customer');
  expect(store.partyOf(String(id))?.rem).toBe('常客');

  const ask = vi.spyOn(CustomerApiSvc, 'fetchCustomerList');
  await store.renewParty(1, 'customer');
  expect(ask).not.toHaveBeenCalled();
  ask.mockRestore();

  const found = await CustomerApiSvc.fetchSupplierList({ jsonParam: { name: '织里童装' } });
  const supplierId = Number(found.data.rows?.[0].id);
  await store.loadSupplier(supplierId);
  store.setTargetType(TargetType.supplier);
  expect(store.partyOf(supplierId)?.name).toBe('织里童装');
  expect(store.suppliers).toEqual([]);
});

test('one customer at a time is chosen for a visitor, and nobody once he is linked', async () => {
  await store.loadCustomers();
  const [a, b] = ids();
  const checked = () => store.customers.filter((row) => row.checked).map(({ id }) => id);
  store.selectCustomer(a);
  store.selectCustomer(b);
  await store.loadCustomers();
  expect(checked()).toEqual([b]);

  const link = vi.spyOn(CustomerApiSvc, 'relevanceVisitor');
  link.mockRejectedValueOnce(new Error('没有网络'));
  await expect(store.linkVisitor(7)).rejects.toThrow('没有网络');
  expect(checked()).toEqual([b]);
  link.mockResolvedValueOnce({ code: 0 } as never);
  await store.linkVisitor(7);
  expect(link).toHaveBeenLastCalledWith({ id: 7, localCustId: b });
  expect(checked()).toEqual([]);
  expect(store.selectedItem).toBeUndefined();
});

test('sums are hidden from who may not see them, the number of customers is not', async () => {
  await store.loadCustomers();
  const values = () => store.customerSumBarDataSource.map(({ key, value }) => [key, value]);
  const { balance, arrears, score, count } = store.customerSum;
  expect(values()).toEqual(Object.entries({ balance, arrears, score, count }));

  vi.spyOn(stores.userStore, 'isBoss').mockReturnValue(false);
  runInAction(() => {
    stores.commonStore.useScore = false;
  });
  expect(values()).toEqual([
    ['balance', '***'],
    ['arrears', '***'],
    ['count', count],
  ]);
});
