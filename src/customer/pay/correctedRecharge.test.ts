import { beforeAll, expect, test } from 'vitest';
import { ask, openTestShop } from '../../bill/testShop';
import { RechargeStore } from './RechargeStore';

beforeAll(() => openTestShop());

test('a recharge is corrected though the server tells neither whose it is nor how it was split', async () => {
  const id = ask('vx-mdm-saveCustomer', { userName: '储值客户', mobile: '13700008888' }).val;
  const customer = { id, name: '储值客户' };
  const setCash = (store: RechargeStore, money: number) => {
    const cash = store.accounts.items.find(({ account }) => account.name === '现金');
    if (cash) store.setAmount(money, cash.account);
  };
  const store = new RechargeStore(customer);
  await store.load();
  setCash(store, 100);
  const { data } = await store.submit();

  const corrected = new RechargeStore(customer, data.val);
  await corrected.load();
  setCash(corrected, 80);
  await corrected.submit();
  const who = { traderKind: 2, traderId: id };
  expect(ask('vx-acct-get-balanceAndScore', who)).toMatchObject({ balance: 80, giftBalance: 0 });
});
