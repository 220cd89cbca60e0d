import { runInAction } from 'mobx';
import { beforeAll, expect, test, vi } from 'vitest';
import { saveParam } from '../../../server/core/params';
import { post } from '../../../server/core/records/ledger';
import { dateText } from '../../../server/core/records/record';
import { testControl } from '../../../server/core/testControl';
import { sessionOf } from '../../../server/everyForm';
import { localAdapter } from '../../../server/testShop';
import { BillType } from '../../bill/BillType';
import { SaleBillDetailsStore } from '../../bill/details/SaleBillDetailsStore';
import { dealOriginalBillToShow } from '../../bill/history/dealOriginalBillToShow';
import { ask, openTestShopAs } from '../../bill/testShop';
import { AppAlert } from '../../components/popup/AppAlert';
import { stores } from '../../core/stores';
import { NetClient } from '../../net/NetClient';
import { CollectionStore } from './CollectionStore';

beforeAll(async () => {
  await openTestShopAs('13800000003');
  testControl.start(true);
  NetClient.setRequestConfig({ adapter: localAdapter });
  // Without a limit he lets off no more than change.
  saveParam('shop', 11, 'favor_money_ceil', '1000', sessionOf('13800000001'));
  runInAction(() => {
    stores.commonStore.systemParam.favor_money_ceil = '1000';
  });
});

async function debtorOf(money: number) {
  const userName = `欠款客户${Math.random()}`;
  const { val: id } = ask('vx-mdm-saveCustomer', { userName });
  if (money) post(id, dateText(), [{ what: 'balance', a: id, num: -money }]);
  const store = new CollectionStore({ id, name: userName });
  await store.load();
  return store;
}

test('a clerk lets off what is still owed, and hears how much that is', async () => {
  const store = await debtorOf(100);
  const [cash] = stores.accountsStore.availableAccounts;
  store.setAmount(60, cash);
  store.setFavorMoney('50');
  await expect(store.submit()).rejects.toThrow('¥40.00');
  store.setFavorMoney('40');
  // One press lets off as much, and may have been a slip.
  const asked = vi.spyOn(AppAlert, 'alert');
  asked.mockImplementationOnce((_title, _message, buttons) => buttons?.[0].onPress?.());
  await expect(store.submit()).rejects.toThrow('cancel');
  asked.mockImplementationOnce((_title, _message, buttons) => buttons?.[1].onPress?.());
  expect((await store.submit()).data).toMatchObject({ favorMoney: 40, owed: 0 });
  expect(asked.mock.lastCall?.[1]).toBe('只收欠款的60%（减40%），确定吗？');
  await store.refreshBalance();
  expect(Number(store.balanceInfo?.balance)).toBe(0);

  const [row] = ask('vx-rofa-sales-bill-list', { compId: store.party?.id }).rows;
  expect(dealOriginalBillToShow(BillType.SALE, row).footerTags).toEqual([]);
  const details = new SaleBillDetailsStore(row.id);
  await details.load();
  expect([details.dueItem, details.realPayItem]).toMatchObject([
    { title: '应收', value: '-¥40.00' },
    { title: '实收', value: '¥60.00' },
  ]);

  const nobody = await debtorOf(0);
  nobody.setFavorMoney('500');
  await expect(nobody.submit()).rejects.toThrow('¥0.00');
  nobody.setFavorMoney('1500');
  await expect(nobody.submit()).rejects.toThrow('¥1,000.00');
});

test('whoever lets off a third of a debt is asked once, and not about one that nobody knows', async () => {
  const asked = vi.spyOn(AppAlert, 'alert').mockClear();
  asked.mockImplementation((_title, _message, buttons) => buttons?.at(-1)?.onPress?.());
  const store = await debtorOf(1000);
  const [cash] = stores.accountsStore.availableAccounts;
  store.setAmount(100, cash);
  store.setFavorMoney('340');
  testControl.set('vx-rofa-saveBill', { drop: 'after', times: 1 });
  await expect(store.submit()).rejects.toThrow('可能已经保存');
  await store.refreshBalance();
  const { data } = await store.submit();
  // It doesn't say what he had owed.
  const correction = new CollectionStore(store.party, data.val);
  await correction.load();
  correction.setFavorMoney('350');
  await correction.submit();
  expect(asked.mock.calls.map(([, message]) => message)).toEqual([
    '只收欠款的66%（减34%），确定吗？',
  ]);
  asked.mockRestore();
});

test('of a debt that is paid in part the rest can be let off, and otherwise stays', async () => {
  const store = await debtorOf(388);
  store.setAmount(380, stores.accountsStore.availableAccounts[0]);
  expect(store.restToWipe).toBe(8);
  store.setFavorMoney('8');
  expect([store.restToWipe, store.totalMoney]).toEqual([0, 380]);
});

test('no rest is offered once a payment without an answer may have lowered the debt', async () => {
  const store = await debtorOf(388);
  store.setAmount(60, stores.accountsStore.availableAccounts[0]);
  testControl.set('vx-rofa-saveBill', { drop: 'after', times: 1 });
  await expect(store.submit()).rejects.toThrow('可能已经保存');
  await store.refreshBalance();
  expect([Number(store.balanceInfo?.balance), store.restToWipe]).toEqual([-328, 0]);
});

test('who may wipe no change off a sale is offered no discount on a debt', async () => {
  const store = await debtorOf(100);
  expect(store.mayLetOff).toBe(true);
  stores.commonStore.roleForbidModifyFavorMoney = true;
  expect(store.mayLetOff).toBe(false);
  stores.commonStore.roleForbidModifyFavorMoney = false;
});

test('what was let off one customer isn’t let off the next', async () => {
  const store = await debtorOf(100);
  store.setFavorMoney('10');
  const { party } = await debtorOf(50);
  if (party) store.setParty(party);
  await store.refreshBalance();
  expect([store.favorMoney, store.totalMoney]).toEqual([0, 50]);
});
