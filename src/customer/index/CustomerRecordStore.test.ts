import { beforeAll, expect, test, vi } from 'vitest';
import { ask, openTestShop } from '../../bill/testShop';
import { choicePage } from '../../components/filter/choicePage';
import type { SlideFilterItem } from '../../components/filter/SlideFilterItem';
import { SlideFilterStore } from '../../components/filter/SlideFilterStore';
import { AppAlert } from '../../components/popup/AppAlert';
import { DateUtl } from '../../core/numbers/DateUtl';
import { stores } from '../../core/stores';
import { DbSyncSvc } from '../../db/DbSyncSvc';
import { CustomerApiSvc } from '../CustomerApiSvc';
import { PartyListsStore } from '../PartyListsStore';
import { tellMoneyChanged } from '../pay/tellMoneyChanged';
import { TargetType } from '../TargetType';
import { CustomerIndexStore } from './CustomerIndexStore';
import { CustomerRecordStore } from './CustomerRecordStore';
import { customerFilterItems, customerFilterOptions } from './partyFilterPanel';

beforeAll(openTestShop);

test.each([
  [{ debtFlag: true }, { debtFlag: 1 }],
  [{ debtFlag: false }, {}],
  [{ flag: true }, { flag: 0 }],
  [{ staffIds: '0' }, { staffIds: '0' }],
  [{ staffIds: '3,4' }, { staffIds: '3,4' }],
  [
    { createDate: { start: '2026-01-02', end: '2026-01-03' } },
    { createdDateGte: '2026-01-02 00:00:00', createdDateLte: '2026-01-03 23:59:59' },
  ],
  [
    { birthdayDate: { start: '2026-12-30', end: '2027-01-05' } },
    { nextBirthdayGte: '2026-12-30', nextBirthdayLte: '2027-01-05' },
  ],
  [{ birthdayDate: { start: '2026-12-30' } }, { nextBirthdayGte: '2026-12-30' }],
  [{ unConsumeDaysGte: 'lastDateNull' }, { lastDateNull: 1 }],
  [{ unConsumeDaysGte: '180' }, { unConsumeDaysGte: 180 }],
  [{ unConsumeDaysGte: '0' }, {}],
  [{ vipFlag: [0], cardRecFlag: [] }, { vipFlag: 0 }],
  [{ referrerId: '', vipFlag: null }, {}],
])('the panel %j asks both lists for %j', (panel, asked) => {
  const records = new CustomerRecordStore();
  records.updateSlideFilter(panel);
  const smart = { orderBy: 'updatedDate', orderByDesc: true };
  expect(records.formData().jsonParam).toEqual({ flag: 1, ...smart, ...asked });

  const index = new CustomerIndexStore();
  stores.partyLists = new PartyListsStore();
  index.setupFilterParam(TargetType.customer, panel);
  expect(index.queryOf(TargetType.customer)).toEqual({ flag: 1, ...smart, ...asked });
});

test('the panel’s first choice of staff finds customers whom nobody looks after; who has left is there, too', async () => {
  const left = '离职的小周';
  const [{ roleIds }] = ask('vx-mdm-loadAllStaff', {}).rows;
  ask('vx-mdm-saveStaff', { userName: left, roleIds, flag: 0 });
  await DbSyncSvc.execTasks(['hr_staff'], true);
  const store = new SlideFilterStore();
  store.lazyLoadOptions = customerFilterOptions;
  store.updateOriginalDataSource(customerFilterItems());
  await store.open();
  const item = store.dataSource.get('staffIds') as SlideFilterItem;
  const [nobody] = item.options ?? [];
  expect(nobody.title).toBe('无所属员工');
  expect(item.options?.map(({ title }) => title)).toContain(left);
  const page = choicePage(item, ({ result }) => store.setResult('staffIds', result));
  (page.params.itemMultiSelectedHandler as (options: unknown[]) => void)([nobody]);
  const records = new CustomerRecordStore();
  records.updateSlideFilter(store.confirm());
  expect(records.formData().jsonParam).toMatchObject({ staffIds: '0' });
});

test('opened for the customers of a rank, the first page has them alone, and a choice outlives the options', async () => {
  const store = new CustomerRecordStore(2);
  expect(store.formData().jsonParam).toMatchObject({ rank: 2 });
  // The first level isn't everybody.
  expect(new CustomerRecordStore(0).formData().jsonParam).toMatchObject({ rank: 0 });
  expect(new CustomerIndexStore(0).queryOf(TargetType.customer)).toMatchObject({ rank: 0 });
  const smart = store.bar[0];
  smart.currentSelectedKey = '2';
  await store.loadBar();
  expect(store.formData().jsonParam).toMatchObject({ rank: 2, orderBy: 'balance' });

  const index = new CustomerIndexStore(2);
  await index.loadRanks();
  await index.loadRanks();
  expect(index.queryOf(TargetType.customer)).toMatchObject({ rank: 2 });
  expect(index.filterBarDataSource.map(({ key }) => key)).toEqual(['smart', 'rank', 'shop']);
});

test('the next page goes on with the customers on show, whatever is being typed', async () => {
  const store = new CustomerRecordStore();
  store.pageSize = 4;
  await store.reload();
  const { total } = store;
  const [first] = store.rowsByKey.values();
  store.updateSearchToken(first.mobile ?? '');
  await store.loadMore();
  expect([store.rowsByKey.size, store.total]).toEqual([8, total]);
});

test('a batch over everybody changes those on the screen, whatever was typed since', async () => {
  const store = new CustomerRecordStore();
  await store.reload();
  const all = store.total;
  const [first] = store.rowsByKey.values();
  store.updateSearchToken(first.mobile ?? '');
  await store.reload();
  expect(store.total).toBe(1);

  store.updateSearchToken('');
  expect(store.batchCount).toBe(1);
  store.setBatchEditing(true);
  const question = vi.spyOn(AppAlert, 'alert').mockImplementation((_title, _message, buttons) => {
    buttons?.at(-1)?.onPress?.();
  });
  await store.batchChangeCustEnableState(false);
  expect(question.mock.lastCall?.[1]).toContain(`${first.userName}还有未结清的款项`);
  await store.reload();
  expect(store.total).toBe(all - 1);
  expect([...store.rowsByKey.keys()]).not.toContain(String(first.id));

  store.updateSlideFilter({ flag: true });
  await store.reload();
  store.ticked.toggle(first);
  expect(store.batchItems.map(({ key }) => key)).toEqual(['enableCust']);
  const enable = vi.spyOn(CustomerApiSvc, 'enableCustomers');
  await store.batchChangeCustEnableState(true);
  expect(enable.mock.calls[0][0]).toMatchObject({ ids: String(first.id) });
  store.updateSlideFilter({});
  await store.reload();
  expect(store.total).toBe(all);
});

test('who was stopped without an answer is taken into use again', async () => {
  const store = new CustomerRecordStore();
  await store.reload();
  const [first] = store.rowsByKey.values();
  const stop = CustomerApiSvc.disableCustomers;
  const sent = vi.spyOn(CustomerApiSvc, 'disableCustomers').mockImplementation(async (params) => {
    await stop(params);
    sent.mockRestore();
    throw new Error('timeout');
  });
  store.ticked.toggle(first);
  await expect(store.batchChangeCustEnableState(false)).rejects.toThrow('timeout');
  await store.batchChangeCustEnableState(true);
  await store.reload();
  expect([...store.rowsByKey.keys()]).toContain(String(first.id));
});

test('a customer who pays on his page no longer owes it in the list behind', async () => {
  const store = new CustomerRecordStore();
  const stop = store.addObs();
  const { val } = ask('vx-mdm-saveCustomer', { userName: '欠款客户', balance: -120 });
  const balance = () => store.rowsByKey.get(String(val))?.balance;
  await store.reload();
  expect(balance()).toBe(-120);
  const main = { hashKey: 'paid', compId: val, srcType: 8, totalMoney: 0, favorMoney: 20 };
  const [{ id: accountId }] = stores.accountsStore.availableAccounts;
  const way = { typeId: 1, accountId, money: 100, payFlag: 1, tallyType: 1 };
  ask('vx-rofa-saveBill', { isPend: 0, main, details: [], payways: [way], fin: {} });
  tellMoneyChanged('receipt', Number(val));
  await expect.poll(balance).toBe(0);
  stop();
});

test('opened for near birthdays, both pages have as many customers as home says', async () => {
  const birthday = `1990${DateUtl.daysAgo(-7).slice(4)}`;
  ask('vx-mdm-saveCustomer', { userName: '寿星', mobile: '13700991133', birthday });
  const { total } = ask('vx-mdm-customerListByBirth', {});
  const records = new CustomerRecordStore(undefined, 'recentBirthdays');
  await records.reload();
  const { customer } = new PartyListsStore();
  await customer.find(
    new CustomerIndexStore(undefined, 'recentBirthdays').queryOf(TargetType.customer),
  );
  expect([records.total, customer.total]).toEqual([total, total]);
  expect(total).toBeLessThan(ask('vx-mdm-user-cust-list', { flag: 1 }).total);
});

test('a list that stays open over night tells the birthdays that are near then', async () => {
  const birthday = `1991${DateUtl.daysAgo(-8).slice(4)}`;
  const { val } = ask('vx-mdm-saveCustomer', { userName: '明天的寿星', birthday });
  const store = new CustomerRecordStore(undefined, 'recentBirthdays');
  const isListed = async () => {
    await store.reload();
    return store.dataSource.some(({ id }) => id === val);
  };
  expect(await isListed()).toBe(false);
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 86_400_000 });
  expect(await isListed()).toBe(true);
  vi.useRealTimers();
});
