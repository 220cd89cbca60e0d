import { beforeEach, expect, test, vi } from 'vitest';
import { addFlows, total } from '../../../server/core/records/ledger';
import { AppAlert } from '../../components/popup/AppAlert';
import { stores } from '../../core/stores';
import { GoodsItem } from '../../db/GoodsItem';
import { GoodsSvc } from '../../db/GoodsSvc';
import { BillType } from '../BillType';
import { PayMode, PayType } from '../StoredPayRules';
import { ask, openTestShop, openTestShopAs, setParameters } from '../testShop';
import { BillPayingScreenStore } from './BillPayingScreenStore';
import { leftByTyped } from './leftByTyped';
import { switchScoreDeduction } from './points/deductScore';

const said: unknown[] = [];

beforeEach(() => {
  said.length = 0;
  vi.spyOn(AppAlert, 'alert').mockImplementation((_title, message, buttons) => {
    said.push(message);
    buttons?.find(({ text }) => !text?.startsWith('抹零'))?.onPress?.();
  });
});

/** A coat for 399, of which somebody types so much; nobody without a name. An old debt is due, too, and points pay. */
async function take(
  money: number,
  name?: string,
  { owes = 0, score = 0, stored = 0, comesBack = false } = {},
) {
  const { saleEditorStore: store } = stores;
  store.reset();
  const id = name ? ask('vx-mdm-saveCustomer', { userName: name }).val : 0;
  if (owes) addFlows(id, store.date, [{ what: 'balance', a: id, num: -owes }]);
  if (stored) addFlows(id, store.date, [{ what: 'stored', a: id, num: stored }]);
  if (score) addFlows(id, store.date, [{ what: 'score', a: id, num: score }]);
  if (name) await store.buyer.choose({ id, name });
  const [goods, former] = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 2 });
  await store.addDetailItem(GoodsItem.copy(goods, { price1: 399 }));
  if (comesBack) await store.addDetailItem(former, -1);
  const page = new BillPayingScreenStore({ store, type: BillType.SALE }, () => true);
  await page.refresh();
  if (owes) store.buyer.repayDebt(true);
  if (score) switchScoreDeduction(store, true);
  page.setAmount(store.accounts.items[0], money);
  const press = async (letsRestOff: boolean) => {
    const saved = await page.onPayingConfirm(letsRestOff);
    const main = saved && ask('vx-rofa-getBillFull', { id: saved.data.val, isPend: 0 }).main;
    const own = stored ? [total('stored', id)] : [];
    return main && [main.totalMoney, main.favorMoney, total('balance', id), ...own];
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
  // Nor is most of it given away by one press, whoever buys.
  expect(await (await take(180)).press(true)).toBeUndefined();
  expect(said.at(-1)).toContain('45%');
});

test('more than a third is let off only if that is meant: otherwise it is open again', async () => {
  await openTestShop();
  const { store, page, press } = await take(260, 'Anna');
  expect(await press(true)).toBeUndefined();
  expect(said).toEqual([expect.stringContaining('35%')]);
  expect([store.favorMoney, page.payingStore.takenMoney, page.restToWipe]).toEqual([0, 260, 139]);
  expect(await press(false)).toEqual([399, 0, -139]);
  // What comes back for it pays a part of its price.
  const exchange = await take(39, 'Anna', { comesBack: true });
  expect(exchange.store.totalMoney).toBe(329);
  expect(await exchange.press(true)).toBeUndefined();
  expect(said.at(-1)).toContain('27%');
});

test('nor is it let off by the question whose it is, unless that is meant', async () => {
  await openTestShop();
  const { store, page, press } = await take(39);
  vi.mocked(AppAlert.alert).mockImplementationOnce((_title, _message, buttons) => {
    buttons?.find(({ text }) => text === '抹零 ¥360.00')?.onPress?.();
  });
  expect(await press(false)).toBeUndefined();
  expect(said).toEqual([expect.stringContaining('10%')]);
  expect([store.favorMoney, page.restToWipe]).toEqual([0, 360]);
});

test('nobody pays more than was typed: an older debt stays, and points pay their share of the new price', async () => {
  await openTestShop();
  expect(await (await take(300, 'Anna', { owes: 340 })).press(true)).toEqual([300, 99, -340]);
  const scoreDeductionLimit = { limit: 1, rate: 10 };
  await stores.commonStore.loadScoreGenerateRules();
  await setParameters({
    sale_bill_score_mode: '{"mode":"0","scoreGrades":[]}',
    sale_bill_score_config: JSON.stringify({ scoreDeductionLimit }),
  });
  const { store, page, press } = await take(350, 'Anna', { score: 10_000 });
  expect([store.scorePayment.paid.money, store.totalMoney]).toEqual([39, 360]);
  // Of a lower price they pay less.
  expect(page.restToWipe).toBe(11);
  expect(await press(true)).toEqual([350, 11, 0]);
  // Where they pay most of it, more is let off than was due.
  scoreDeductionLimit.rate = 80;
  await setParameters({ sale_bill_score_config: JSON.stringify({ scoreDeductionLimit }) });
  const most = await take(60, 'Anna', { score: 100_000 });
  expect([most.store.totalMoney, leftByTyped(most.page), most.page.restToWipe]).toEqual([
    80, 20, 99,
  ]);
  expect(await most.press(true)).toEqual([60, 99, 0]);
});

test('"four hundred for all": an older debt that is due with it is paid whole', async () => {
  await openTestShop();
  expect(await (await take(400, 'Anna', { owes: 40 })).press(true)).toEqual([360, 39, 0]);
  expect(await (await take(380, 'Anna', { owes: 8 })).press(true)).toEqual([372, 27, 0]);
  expect(await (await take(380, 'Anna', { owes: 8 })).press(false)).toEqual([399, 0, -27]);
  expect(said).toEqual([]);
});

test('her own money pays what she was let off only if the press says so', async () => {
  await openTestShop();
  const { store, page, press } = await take(380, 'Anna', { stored: 250 });
  expect([page.restToWipe, page.besideTyped]).toEqual([19, { name: '余额抵扣', money: 19 }]);
  // Counting the notes says nothing of it.
  expect(page.takeCash(store.accounts.items[0])).toBe(false);
  expect(await press(true)).toEqual([380, 19, 0, 250]);
  expect(await (await take(380, 'Anna', { stored: 250 })).press(false)).toEqual([399, 0, 0, 231]);
  // It may pay a part of it.
  expect(await (await take(380, 'Anna', { stored: 10 })).press(true)).toEqual([380, 19, 0, 10]);
  // The shop may let it pay first.
  await setParameters({ stored_pay_first: '1' });
  const first = await take(380, 'Anna', { stored: 450 });
  expect(first.page.restToWipe).toBe(19);
  expect(await first.press(true)).toEqual([380, 19, 0, 450]);
  await setParameters({ stored_pay_first: '0' });
  // Nobody has paid anything, or said a price.
  const { page: later } = await take(380, 'Anna', { stored: 250 });
  later.clear();
  expect(later.restToWipe).toBe(0);
  expect(said).toEqual([]);
});

test('of a lower price her own money pays its share, and nothing is owed', async () => {
  await openTestShop();
  const saveRule = 'vx-fin-acct-finAcctComp-saveRechargePayMode';
  const share = { storeValuePayMode: PayType.ByReceivableRatio, storeValuePayValue: 30 };
  ask(saveRule, { payMode: PayMode.SeparatePay, ...share });
  await setParameters({ stored_pay_first: '1' });
  const { page, press } = await take(210, 'Anna', { stored: 500 });
  expect([page.payingStore.owe, page.restToWipe]).toEqual([69.3, 99]);
  expect(await press(true)).toEqual([300, 99, 0, 410]);
  await setParameters({ stored_pay_first: '0' });
  ask(saveRule, { payMode: PayMode.MergePay });
});

test('a price that is typed as her own money brings no cash that nobody gave', async () => {
  await openTestShop();
  async function takeOwn(money: number, stored: number) {
    const taken = await take(0, 'Anna', { stored });
    const { page, store } = taken;
    store.accounts.say([]);
    page.payStored(page.customPayModels[0], money);
    return taken;
  }
  const { page, press } = await takeOwn(370, 800);
  expect([page.restToWipe, page.besideTyped]).toEqual([29, { name: '现金', money: 29 }]);
  expect(await press(true)).toEqual([370, 29, 0, 430]);
  expect(await (await takeOwn(370, 800)).press(false)).toEqual([399, 0, 0, 430]);
  // It is all that she has.
  expect((await takeOwn(370, 370)).page.restToWipe).toBe(0);
  expect(said).toEqual([]);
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

test('nobody is offered to let off more than he may', async () => {
  await openTestShopAs('13800000003');
  const offered = async (money: number) => (await take(money, 'Anna')).page.restToWipe;
  expect([await offered(390), await offered(389)]).toEqual([9, 0]);
});
