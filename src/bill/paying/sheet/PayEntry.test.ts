import { runInAction } from 'mobx';
import { beforeAll, beforeEach, expect, test } from 'vitest';
import { post, total } from '../../../../server/core/records/ledger';
import { stores } from '../../../core/stores';
import { CustomerQuery } from '../../../db/CustomerQuery';
import { GoodsItem } from '../../../db/GoodsItem';
import { GoodsSvc } from '../../../db/GoodsSvc';
import { BillType } from '../../BillType';
import type { SaleEditorStore } from '../../sale/SaleEditorStore';
import { openTestShop, setParameters } from '../../testShop';
import { BillPayingScreenStore } from '../BillPayingScreenStore';
import { PayEntry } from './PayEntry';

let store: SaleEditorStore;
let shirt: GoodsItem;
let customer: { id: number; name: string };
let page: BillPayingScreenStore;
let entry: PayEntry;

const account = (name: string) => {
  const found = store.accounts.items.find((item) => item.account.name === name);
  if (!found) throw new Error(`No account ${name}`);
  return found;
};

beforeAll(async () => {
  store = await openTestShop();
  const [goods] = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 1 });
  shirt = GoodsItem.copy(goods, { price1: 100 });
  const [buyer] = await CustomerQuery.getCustomerItems();
  customer = { id: buyer.id, name: buyer.userName };
  await setParameters({ sales_discount_mode: '3', stored_pay_first: '0' });
  const funds = { balance: 30, gift: 0, stored: 0 };
  const change = ([what, num]: [string, number]) => {
    const kind = what as keyof typeof funds;
    return { what: kind, a: customer.id, num: num - total(kind, customer.id) };
  };
  post(-1, store.date, Object.entries(funds).map(change));
});

beforeEach(async () => {
  page?.close();
  store.reset();
  await store.buyer.choose(customer);
  await store.addDetailItem(shirt);
  page = new BillPayingScreenStore({ store, type: BillType.SALE }, () => true);
  await page.refresh();
  entry = new PayEntry(page);
});

/** C clears and D deletes; anything else is a key of that name. */
function press(keys: string) {
  for (const key of keys) {
    if (key === 'C') entry.clear();
    else if (key === 'D') entry.erase();
    else entry.press(key);
  }
}

test.each([
  ['the first digit replaces the amount, the next go on', '80', 80],
  ['one account holds as many decimals as the shop has', '12.345', 12.34],
  ['a point alone begins below 1', '.5', 0.5],
  ['a second point and a minus mean nothing', '1.-5.', 1.5],
  ['deleting shortens what is there', 'D', 10],
  ['nothing is left after clearing', 'C', 0],
  ['no amount is longer than any bill', '123456789012', 12345678901],
])('%s', (_case, keys, amount) => {
  expect([entry.title, entry.text]).toEqual(['现金', '100']);
  press(keys);
  expect(account('现金').value).toBe(amount);
});

test('a thousand is keyed as people write it where the shop is', () => {
  const { moneyUnitData } = stores.commonStore;
  runInAction(() => {
    stores.commonStore.moneyUnitData = { ...moneyUnitData, abbr: 'TRY' } as typeof moneyUnitData;
  });
  press('1.250');
  expect([entry.text, account('现金').value]).toEqual(['1250', 1250]);
  runInAction(() => {
    stores.commonStore.moneyUnitData = moneyUnitData;
  });
});

test('another account takes the amount over, or the rest of it', () => {
  entry.choose(account('微信'));
  expect([account('现金').value, account('微信').value]).toEqual([0, 100]);
  press('60');
  entry.choose(account('银行卡'));
  press('25');
  entry.choose(account('现金'));
  const split = ['微信', '银行卡', '现金'].map((name) => account(name).value);
  expect([...split, page.payingStore.owe]).toEqual([60, 25, 15, 0]);
});

test('a field hands over its whole text, the first time with the old amount in it', () => {
  entry.change('1007');
  expect(account('现金').value).toBe(7);
  entry.change('75');
  expect(account('现金').value).toBe(75);
  entry.change('5');
  entry.end();
  // The 5 that was typed over the 5 is no change, so the field said nothing of it.
  entry.change('50');
  expect(account('现金').value).toBe(50);
});

test('stored money pays what it can, more is refused, and closed accounts take nothing', () => {
  entry.choose(store.storedPayment.models[0]);
  expect([store.storedMoney, account('现金').value]).toEqual([30, 70]);
  press('31');
  expect([store.storedMoney, entry.error]).toEqual([3, '余额不足，最多可用¥30.00']);

  entry.choose(account('扫码收款'));
  entry.clear();
  const close = (value: string) =>
    runInAction(() => {
      stores.commonStore.tenantParams = { rofa_close_scan_pay: value };
    });
  close('1');
  press('5');
  close('0');
  expect([account('扫码收款').value, entry.error]).toEqual([0, '暂不可用']);
});

test('a key pressed after the pay button no longer changes the bill', async () => {
  const paying = page.onPayingConfirm();
  press('5');
  expect(account('现金').value).toBe(100);
  expect((await paying)?.isPaid).toBe(true);
});
