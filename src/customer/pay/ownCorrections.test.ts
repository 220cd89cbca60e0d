import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { testControl } from '../../../server/core/testControl';
import { localAdapter } from '../../../server/testShop';
import { ask, openTestShopAs } from '../../bill/testShop';
import { stores } from '../../core/stores';
import { NetClient } from '../../net/NetClient';
import { RechargeStore } from './RechargeStore';

const PAY = 'vx-mdm-payForRechargeMoney';
const CLERK = '13800000003';

let customer: { id: number; name: string };
let store: RechargeStore;

function enter(money: number) {
  const cash = stores.accountsStore.availableAccounts.find(({ name }) => name === '现金');
  store.setAmount(money, cash as NonNullable<typeof cash>);
}

const later = (minutes: number) =>
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + minutes * 60_000 });

const balance = () =>
  ask('vx-acct-get-balanceAndScore', { traderKind: 2, traderId: customer.id }).balance;

/** Somebody may take recharges in, but not change them. */
beforeAll(async () => {
  await openTestShopAs(CLERK);
  testControl.start(true);
  NetClient.setRequestConfig({ adapter: localAdapter });
});
beforeEach(async () => {
  const userName = `储值客户${Math.random()}`;
  customer = { id: ask('vx-mdm-saveCustomer', { userName }).val, name: userName };
  store = new RechargeStore(customer);
  await store.load();
  enter(100);
  testControl.set(PAY, { drop: 'after', times: 1 });
  await expect(store.submit()).rejects.toThrow('可能已经保存');
});
afterEach(() => vi.useRealTimers());

test('who lost the answer to his recharge corrects it, and from then on it is closed to him', async () => {
  const before = balance();
  enter(120);
  const { val: id } = (await store.submit()).data;
  expect(balance()).toBe(before + 20);
  const change = { main: { id, compId: customer.id, rechargeMoney: 90 }, hashKey: 'later' };
  expect(() => ask(PAY, change)).toThrow('权限');
});

test('where he can’t any more, he hears what is booked', async () => {
  const before = balance();
  later(11);
  enter(120);
  await expect(store.submit()).rejects.toThrow(/¥100.*已保存成功.*没有保存.*权限/s);
  expect(balance()).toBe(before);
});

test('his corrections win him no more time', async () => {
  later(8);
  enter(120);
  await store.submit();
  const correction = JSON.parse(testControl.calls(PAY).at(-1)?.jsonParam);
  later(8);
  expect(() => ask(PAY, { ...correction, rem: '又改了' })).toThrow('权限');
});
