/*
 * Runs AccountsStore against a test server that is started and logged in to once for all tests.
 * Each test gets a new store, but the server keeps what earlier tests saved, so the order of the
 * tests matters: the first expects the accounts as seeded, and a later one renames, disables and
 * reorders some. Spies on accountApi stand in only where an answer has to be altered, late or
 * missing.
 */
import { observable } from 'mobx';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { demoLogins } from '../../server/demo/seed';
import { AppAlert } from '../components/popup/AppAlert';
import type { CommonStore } from '../core/CommonStore';
import { stores } from '../core/stores';
import { authApi } from '../login/authApi';
import { startTestServer } from '../net/testServer';
import { UserStore } from '../net/UserStore';
import { AccountsStore } from './AccountsStore';
import { type Account, accountApi } from './accountApi';

/**
 * Observable, so that what the store derives from it can follow a change without another load.
 */
const commonStore = observable({ unitId: 1, shopId: 11, onlinePay: { isOpen: false } });
/**
 * Taken before any spy replaces it, so that a mock can still fetch the real answer.
 */
const { getAccountsList } = accountApi;

let store: AccountsStore;
let alert: ReturnType<typeof vi.spyOn>;

const names = () => store.availableAccounts.map(({ name }) => name);
/**
 * Searches filterAccounts, which can also hold accounts out of use, and throws so that a missing
 * account is reported by its name.
 */
const account = (name: string) => {
  const found = store.filterAccounts.find((entry) => entry.name === name);
  if (!found) throw new Error(`No account ${name}`);
  return found;
};

beforeAll(async () => {
  startTestServer();
  stores.commonStore = commonStore as unknown as CommonStore;
  stores.userStore = new UserStore();
  const [{ account: mobile, password }] = demoLogins;
  const { data } = await authApi.loginWithPwd({ mobile, password, unitId: 1 });
  await stores.userStore.saveUser(data);
});

beforeEach(() => {
  // Has to come before the spy below, which it would otherwise remove again.
  vi.restoreAllMocks();
  alert = vi.spyOn(AppAlert, 'alert').mockReturnValue();
  Object.assign(commonStore, { shopId: 11, onlinePay: { isOpen: true } });
  store = new AccountsStore();
});

test('the list holds the accounts in use, the online-pay account only while online pay is open', async () => {
  const done = vi.fn();
  await store.loadAccountsList(done);
  expect(names()).toEqual(['现金', '微信', '支付宝', '银行卡', '扫码收款', '线上商城']);
  expect(store.onlinePayAccount?.name).toBe('扫码收款');
  expect(store.tallyOrders).toEqual(['0', '1', '2', '3', '5']);
  expect(done).toHaveBeenCalledExactlyOnceWith(store.listMap);

  // No load follows: the online-pay account leaves the list although the loaded data is the same.
  Object.assign(commonStore, { onlinePay: { isOpen: false } });
  expect(names()).not.toContain('扫码收款');
  expect(store.onlinePayAccount).toBeNull();

  // With the flag set, a load also brings accounts that are out of use. They appear in
  // filterAccounts, but availableAccounts still leaves them out.
  store.flag = true;
  await store.loadAccountsList();
  expect(store.filterAccounts.map(({ name }) => name)).toContain('旧收款码');
  expect(names()).not.toContain('旧收款码');
});

test('a bill finds its account and the default one, also where a server says their numbers as texts', async () => {
  const { data, ...reply } = await getAccountsList({ shopId: 11 });
  // Turns the numbers into texts, so that a default flag of 1 arrives as '1'.
  const rows = data.rows?.map((own) => {
    return { ...own, id: String(own.id), defaultFlag: String(own.defaultFlag) };
  }) as unknown as Account[];
  vi.spyOn(accountApi, 'getAccountsList').mockResolvedValue({ ...reply, data: { rows } });
  await store.loadAccountsList();
  expect(store.getAccountInfo(account('现金').id)?.name).toBe('现金');
  // The strict comparison with 1 finds an account only if the store has made a number of the text
  // again.
  expect(store.availableAccounts.filter(({ defaultFlag }) => defaultFlag === 1)).toHaveLength(1);
});

test('a new order, the default account and an opening balance are kept by the server', async () => {
  const { saveAccount, confirmDefaultAccount, disableAccount } = accountApi;
  const texts = { rem: '', printFlag: 0, bankingName: '', acctNo: '' };
  const cash = { ...texts, name: '备用金', acctType: 12, chanId: 0, balMoney: 500 };
  await saveAccount({ jsonParam: cash, hashKey: 'new' });
  await store.loadAccountsList();
  expect(account('备用金')).toMatchObject({ balMoney: 500, vxCaption: { acctType: '现金' } });
  // Sends a new name together with a balance of 1 in place of 500. The name is taken, while the
  // opening balance is still 500 after the next load.
  const renamed = { ...account('备用金'), balMoney: 1, name: '零钱' };
  await saveAccount({ jsonParam: renamed, hashKey: 'edit' });
  await confirmDefaultAccount({ id: account('微信').id, defaultFlag: 1 });
  await disableAccount({ id: account('银行卡').id });
  // The store hasn't loaded since the renaming, so the account is still found under its former
  // name here.
  const moved = ['备用金', '微信', '现金'].map((name) => account(name).id);
  // Puts the three in front and leaves the others in their order, without listing any id twice.
  store.finalSortList = [...moved, ...store.finalSortList.filter((id) => !moved.includes(id))];
  await new Promise<void>((resolve) => store.saveAccountsOrder(resolve));
  await store.loadAccountsList();
  expect(names()).toEqual(['零钱', '微信', '现金', '支付宝', '扫码收款', '线上商城']);
  expect(account('零钱').balMoney).toBe(500);
  expect(store.availableAccounts.filter((entry) => entry.defaultFlag === 1)).toEqual([
    account('微信'),
  ]);

  const { id } = account('现金');
  // A callback that gives something truthy keeps the loaded detail from being selected; 1 serves
  // as well as true.
  await store.loadAccountDetail(id, () => 1 as unknown as boolean);
  expect(store.selectedAccount).toBeUndefined();
  await store.loadAccountDetail(id);
  expect(store.selectedAccount?.name).toBe('现金');
  // Once the detail is loaded, getAccountInfo() gives that very object for its id, not an equal
  // one from the list.
  expect(store.getAccountInfo(id)).toBe(store.selectedAccount);
});

test('no answer for the former shop or of an older load counts', async () => {
  let answerLate = () => {};
  // Holds back the first answer only. The next call falls through to the real function and can
  // finish earlier.
  vi.spyOn(accountApi, 'getAccountsList').mockImplementationOnce((params) => {
    const answer = getAccountsList(params);
    return new Promise((resolve) => {
      answerLate = () => resolve(answer);
    });
  });
  const older = store.loadAccountsList();
  store.flag = true;
  await store.loadAccountsList();
  // The older answer arrives after the newer one, which was loaded with the flag set. If it
  // counted, it would replace the list that holds 旧收款码.
  answerLate();
  await older;
  expect(store.filterAccounts.map(({ name }) => name)).toContain('旧收款码');

  const former = store.loadAccountsList();
  // The session ends and the shop changes while the request is under way. Its answer leaves no
  // data behind, and the store doesn't stay in the loading state.
  store.endSession();
  Object.assign(commonStore, { shopId: 12 });
  await former;
  expect(store.listData).toBeUndefined();
  expect(store.isLoading).toBe(false);
});

test('without a connection the last known accounts serve, else the failure is shown', async () => {
  await store.loadAccountsList();
  const known = names();
  vi.spyOn(accountApi, 'getAccountsList').mockRejectedValue(new Error('没有网络'));
  // A new store has nothing in memory and each request now fails, so its accounts can only come
  // from what the earlier load kept outside the store.
  store = new AccountsStore();
  expect((await store.getAvailableAccountsSync()).map(({ name }) => name)).toEqual(known);
  expect(alert).not.toHaveBeenCalled();
  // Unlike getAvailableAccountsSync(), which stayed silent, a plain load shows the failure. The
  // known accounts remain listed all the same.
  await store.loadAccountsList();
  expect(alert).toHaveBeenCalledWith('没有网络');
  expect(names()).toEqual(known);
});

// Each row gives kind, channel and expected type. Under 14 and 15 the type equals the channel, as
// 4 gives 4, except that 15 with 6 has none. For 13 with channel 1 it is 10000, and for 16 with
// channel 0 it is 6.
test.each([
  [13, 1, 10000],
  [14, 1, 1],
  [14, 4, 4],
  [14, 0, 0],
  [15, 5, 5],
  [15, 7, 7],
  [15, 6, undefined],
  [16, 0, 6],
  [12, 0, 0],
])('an account of kind %i and channel %i has the type %j', (kind, channel, type) => {
  expect(store.getAccountType(kind, channel)).toBe(type);
});
