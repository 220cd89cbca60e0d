import { beforeEach, expect, test, vi } from 'vitest';
import { addFlows, total } from '../../../server/core/records/ledger';
import { AppAlert } from '../../components/popup/AppAlert';
import { stores } from '../../core/stores';
import { GoodsItem } from '../../db/GoodsItem';
import { GoodsSvc } from '../../db/GoodsSvc';
import { BillType } from '../BillType';
import { ask, openTestShop, openTestShopAs, setParameters } from '../testShop';
import { BillPayingScreenStore } from './BillPayingScreenStore';
import { switchScoreDeduction } from './points/deductScore';

const said: unknown[] = [];

beforeEach(() => {
  said.length = 0;
  vi.spyOn(AppAlert, 'alert').mockImplementation((_title, message, buttons) => {
    said.push(message);
    buttons?.[0].onPress?.();
  });
});

/** A coat for 399, of which somebody types so much; nobody without a name. An old debt is due, too, and points pay. */
async function take(money: number, name?: string, { owes = 0, score = 0 } = {}) {
  const { saleEditorStore: store } = stores;
  store.reset();
  const id = name ? ask('vx-mdm-saveCustomer', { userName: name }).val : 0;
  if (owes) addFlows(id, store.date, [{ what: 'balance', a: id, num: -owes }]);
  if (score) addFlows(id, store.date, [{ what: 'score', a: id, num: score }]);
  if (name) await store.buyer.choose({ id, name });
  const [goods] = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 1 });
  await store.addDetailItem(GoodsItem.copy(goods, { price1: 399 }));
  const page = new BillPayingScreenStore({ store, type: BillType.SALE }, () => true);
  await page.refresh();
  if (owes) store.buyer.repayDebt(true);
  if (score) switchScoreDeduction(store, true);
  page.setAmount(store.accounts.items[0], money);
  const press = async (letsRestOff: boolean) => {
    page.letsRestOff = letsRestOff;
    const saved = await page.onPayingConfirm();
    const main = saved && ask('vx-rofa-getBillFull', { id: saved.data.val, isPend: 0 }).main;
    return main && [main.totalMoney, main.favorMoney, total('balance', id)];
  };
  return { store, page, press };
}

test('what a typed amount leaves open is let off or owed, as the press says, and nobody is asked', async () => {
  await openTestShop();
  for (const name of ['Anna', undefined]) {
    const { page, press } = await take(300, name);
    expect(page.restToWipe).toBe(99);
    expect(await press(true)).toEqual([300, 99, 0]);
  }
  expect(await (await take(300, 'Anna')).press(false)).toEqual([399, 0, -99]);
  expect(said).toEqual([]);
  // Somebody has to owe it.
  expect(await (await take(300)).press(false)).toBeUndefined();
  expect(said).toEqual([expect.stringContaining('请先选择客户')]);
});

test('more than a third is let off only if that is meant: otherwise it is open again', async () => {
  await openTestShop();
  const { store, page, press } = await take(260, 'Anna');
  expect(await press(true)).toBeUndefined();
  expect(said).toEqual([expect.stringContaining('35%')]);
  expect([store.favorMoney, page.payingStore.takenMoney, page.restToWipe]).toEqual([0, 260, 139]);
  expect(await press(false)).toEqual([399, 0, -139]);
});

test('nobody pays more than was typed: an older debt stays, and points pay their share of the new price', async () => {
  await openTestShop();
  expect(await (await take(300, 'Anna', { owes: 40 })).press(true)).toEqual([300, 99, -40]);
  const scoreDeductionLimit = { limit: 1, rate: 10 };
  await stores.commonStore.loadScoreGenerateRules();
  await setParameters({
    sale_bill_score_mode: '{"mode":"0","scoreGrades":[]}',
    sale_bill_score_config: JSON.stringify({ scoreDeductionLimit }),
  });
  const { store, press } = await take(350, 'Anna', { score: 10_000 });
  expect([store.scorePayment.paid.money, store.totalMoney]).toEqual([39, 360]);
  expect(await press(true)).toEqual([350, 11, 0]);
});

test('who may not let so much off hears who may, and has it owed', async () => {
  await openTestShopAs('13800000003');
  const { store, press } = await take(300, 'Anna');
  expect(await press(true)).toBeUndefined();
  expect(said).toEqual(['抹零不能超过¥9.99，更多请找老板']);
  expect(store.favorMoney).toBe(0);
  expect(await press(false)).toEqual([399, 0, -99]);
  expect(await (await take(390, 'Anna')).press(true)).toEqual([390, 9, 0]);
});
