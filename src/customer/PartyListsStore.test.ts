/*
 * Checks the shared lists of customers and suppliers against a test shop: paging, sums, late
 * answers, failures and the renewal of single parties. Before each test the real request and the
 * user are put back and a new PartyListsStore is made, but the shop is opened just once, so what a
 * test saves there stays for the later ones. Many cases replace the request or spy on it to decide
 * when an answer comes or that it fails, and then look at what the list shows.
 */
import { runInAction } from 'mobx';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { ask, openTestShop } from '../bill/testShop';
import { loadAgain } from '../core/loading/loadAgain';
import { stores } from '../core/stores';
import { CustomerApiSvc } from './CustomerApiSvc';
import { PartyListsStore } from './PartyListsStore';
import { TargetType } from './TargetType';

/**
 * Kept from before any test replaces it: the replacements call it for a true answer, and it is put
 * back from here.
 */
const { fetchCustomerList } = CustomerApiSvc;

let store: PartyListsStore;
let user: typeof stores.userStore.user;

beforeAll(async () => {
  await openTestShop();
  user = stores.userStore.user;
});

beforeEach(() => {
  CustomerApiSvc.fetchCustomerList = fetchCustomerList;
  runInAction(() => {
    stores.userStore.user = user;
  });
  store = new PartyListsStore();
  stores.partyLists = store;
});

/** Holds the next answer back until it is let go. */
function delayCustomers() {
  // The first function only satisfies the type; the promise sets the real one at once. Without an
  // error letGo lets the answer through, with one the request rejects.
  let letGo = (_error?: Error) => {};
  const wait = new Promise<void>((resolve, reject) => {
    letGo = (error) => (error ? reject(error) : resolve());
  });
  CustomerApiSvc.fetchCustomerList = async (params) => {
    // Only one request is held: the real function is back before the answer is awaited, so
    // requests sent meanwhile pass at once.
    CustomerApiSvc.fetchCustomerList = fetchCustomerList;
    const answer = await fetchCustomerList(params);
    await wait;
    return answer;
  };
  return letGo;
}

const ids = () => store.customer.dataSource.map(({ id }) => id);

test('pages follow each other without a gap, also after a failure and new sums', async () => {
  await store.customer.reload();
  const first = ids();
  expect(first).toHaveLength(20);
  expect(store.customer.isNoMoreData).toBe(false);
  // With 20 rows a page, more than 40 customers reach into a third page, which the read of 60
  // below covers too.
  expect(store.customer.sumInfo.count).toBeGreaterThan(40);

  delayCustomers()(new Error('没有网络'));
  await expect(store.customer.loadMore()).rejects.toThrow('没有网络');
  expect(ids()).toEqual(first);

  await Promise.all([store.customer.loadMore(), store.customer.loadMore()]);
  await store.customer.loadSum();
  await store.customer.loadMore();
  const { data } = await fetchCustomerList({ pageSize: 60, pageNo: 1, jsonParam: {} });
  expect(ids()).toEqual(data.rows?.map(({ id }) => id));
});

test('the sums of all suppliers are those of their list, for a server that wants to know the shop too', async () => {
  const { supplier } = store;
  const send = vi.spyOn(CustomerApiSvc, 'fetchSupplierList');
  // Without a shop in the filter loadSum adds ofAllShops, with shop 12 it doesn't. Either way the
  // shop sent is 11, the one that asks, and not the filter's.
  for (const filter of [{}, { shopId: 12 }]) {
    await supplier.find(filter);
    const { balance, arrears } = supplier.sumInfo;
    await supplier.loadSum();
    expect(supplier.sumInfo).toMatchObject({ balance, arrears });
    expect(send.mock.lastCall?.[0]).toMatchObject({ shopId: 11, pageSize: 20, searchList: 0 });
  }
  send.mockRestore();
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
      // Afterwards the session looks as it did at the start, so comparing at the end would miss
      // the switch; PartyList.load watches the session throughout.
      switchShop();
      runInAction(() => {
        stores.userStore.user = user;
      });
    },
  ],
  ['the stores were emptied', 'first', () => store.endSession()],
  ['the filter changed', 'next', () => store.customer.find({ rank: 2 })],
  ['the suppliers are shown', 'next', () => store.setTargetType(TargetType.supplier)],
  ['the list was loaded anew', 'next', () => store.customer.reload()],
])('an answer is dropped when %s (%s page)', async (_reason, page, change) => {
  await store.customer.reload();
  // The late request ends once with an answer and once with an error; both times the load must
  // resolve and leave the rows alone.
  for (const outcome of [undefined, new Error('没有网络')]) {
    const letGo = delayCustomers();
    const load = page === 'first' ? store.customer.reload() : store.customer.loadMore();
    await change();
    const shown = ids();
    letGo(outcome);
    await load;
    expect(ids()).toEqual(shown);
    runInAction(() => {
      stores.userStore.user = user;
    });
    store.setTargetType(TargetType.customer);
  }
});

test('nobody of another search stays when it couldn’t be read', async () => {
  await store.customer.reload();
  expect(store.customer.isUnknown).toBe(false);
  delayCustomers()(new Error('没有网络'));
  await expect(store.customer.find({ searchToken: '李' })).rejects.toThrow('没有网络');
  // No rows could also mean that nobody was found; isUnknown tells that the read failed.
  expect([ids(), store.customer.sumInfo, store.customer.isUnknown]).toEqual([[], {}, true]);
});

test('who scrolls while others make or stop customers misses none', async () => {
  await store.customer.find({ flag: 1 });
  const [first] = store.customer.dataSource;
  const consent = `${first.userName}还有未结清的款项或余额\n是否继续？`;
  // The rows behind the disabled one move up: the 21st becomes the 20th and would be missed by a
  // second page that simply starts at 21.
  ask('vx-mdm-user-cust-disable', { id: first.id, consent });
  while (!store.customer.isNoMoreData) await store.customer.loadMore();
  const { total } = ask('vx-mdm-user-cust-list', { flag: 1, pageSize: 1 });
  expect(ids()).not.toContain(first.id);
  expect(ids()).toHaveLength(total);
  ask('vx-mdm-user-cust-enable', { id: first.id });
});

test('the answer for the newest filter stays, whichever comes last', async () => {
  const letGo = delayCustomers();
  const older = store.customer.find({ searchToken: '刘' });
  await store.customer.find({ searchToken: '刘海' });
  letGo();
  await older;
  expect(new Set(store.customer.dataSource.map(({ userName }) => userName))).toEqual(
    new Set(['刘海燕']),
  );
});

test('a changed customer is brought up to date; one outside the list asks for nothing', async () => {
  await store.customer.reload();
  const [id] = ids();
  await CustomerApiSvc.saveCustomer({
    jsonParam: { userCust: { id, rem: '常客' } },
    hashKey: 'rem',
  });
  await store.renewParty(id, 'customer');
  expect(store.customer.get(String(id))?.rem).toBe('常客');

  const ask = vi.spyOn(CustomerApiSvc, 'fetchCustomerList');
  // No row shown has the id 1, so renew returns before it notes anything.
  await store.renewParty(1, 'customer');
  expect(ask).not.toHaveBeenCalled();
  ask.mockRestore();

  const found = await CustomerApiSvc.fetchSupplierList({
    pageNo: 1,
    pageSize: 1,
    jsonParam: { searchToken: '织里童装' },
  });
  expect(await store.supplier.fetch(Number(found.data.rows?.[0].id))).toMatchObject({
    name: '织里童装',
  });
  expect(store.supplier.dataSource).toEqual([]);
});

test('customers whose sales fell into a line that was cut are read again together, once', async () => {
  await store.customer.reload();
  const [first, second] = ids();
  const ask = vi
    .spyOn(CustomerApiSvc, 'fetchCustomerList')
    .mockRejectedValue(new Error('没有网络'));
  // renewParty resolves though the requests fail, and the ids stay noted until loadAgain. They are
  // kept in a Set, so the first customer counts once.
  for (const id of [first, second, first]) await store.renewParty(id, 'customer');
  ask.mockReset().mockImplementation(fetchCustomerList);
  await loadAgain();
  // Only requests for a single party carry an id; those for whole pages drop out here.
  const fetched = ask.mock.calls.flatMap(([params]) => Object(params).jsonParam.id ?? []);
  expect(fetched).toEqual([first, second]);
  ask.mockRestore();
});

test('many who are read again come one after the other, and whoever has come isn’t asked for once more', async () => {
  await store.customer.reload();
  const listed = ids().slice(0, 6);
  let running = 0;
  let most = 0;
  const asked: unknown[] = [];
  CustomerApiSvc.fetchCustomerList = async (params) => {
    const { id } = Object(params).jsonParam;
    if (id) asked.push(id);
    running += 1;
    most = Math.max(most, running);
    const answer = await fetchCustomerList(params).finally(() => {
      running -= 1;
    });
    // The fourth fails only when first asked for: his place in asked is then 3 and the length 4.
    // The second time indexOf still gives 3, but the length is 5.
    if (id === listed[3] && asked.indexOf(id) === asked.length - 1) throw new Error('没有网络');
    return answer;
  };
  await Promise.all(listed.map((id) => store.renewParty(id, 'customer')));
  expect(asked).toEqual(listed.slice(0, 4));
  most = 0;
  await loadAgain();
  // The first three were struck off as they came. The fourth, who failed, and the two behind him
  // remain for the second run: 4 + 3 requests.
  expect(asked).toEqual([...listed.slice(0, 4), ...listed.slice(3)]);
  expect(most).toBe(1);
});

test('customers who change one upon the other are asked for once, and no more by who has logged out', async () => {
  await store.customer.reload();
  const [first, second] = ids();
  const ask = vi.spyOn(CustomerApiSvc, 'fetchCustomerList');
  const fetched = () => ask.mock.calls.flatMap(([params]) => Object(params).jsonParam.id ?? []);
  await Promise.all([first, second, first].map((id) => store.renewParty(id, 'customer')));
  expect(fetched()).toEqual([first, second]);
  ask.mockClear();
  const renewed = store.renewParty(first, 'customer');
  // The renewal isn't awaited yet, so the log-out falls into its course; after that no single
  // customer may be asked for.
  runInAction(() => {
    stores.userStore.user = null;
  });
  await renewed;
  expect(fetched()).toEqual([]);
  ask.mockRestore();
});

test('sums are hidden from who may not see them, the number of customers is not', async () => {
  await store.customer.reload();
  const values = () => store.customerSumBarDataSource.map(({ key, value }) => [key, value]);
  const { balance, arrears, score, count } = store.customer.sumInfo;
  expect(values()).toEqual(Object.entries({ balance, arrears, score, count }));

  // Without these rights the money turns into ***, while with useScore off the score loses its
  // place altogether.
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
