import { runInAction } from 'mobx';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { seededRandom } from '../../../server/core/random';
import { type Counted, post, total } from '../../../server/core/records/ledger';
import { insert } from '../../../server/core/records/record';
import { AppAlert } from '../../components/popup/AppAlert';
import { minus, plus, times } from '../../core/numbers/DecimalMath';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { CustomerQuery } from '../../db/CustomerQuery';
import { GoodsItem } from '../../db/GoodsItem';
import { GoodsSvc } from '../../db/GoodsSvc';
import { BillCustomPayModelType } from '../BillCustomPayModelType';
import { BillType } from '../BillType';
import { BillModel } from '../editor/BillModel';
import { PayModeUtl } from '../payment/PayModeUtl';
import { PURSE } from '../payment/paymentOf';
import { PayMode, PayPriority, PayType } from '../StoredPayRules';
import type { SaleEditorStore } from '../sale/SaleEditorStore';
import { ask, openTestShop, setParameters } from '../testShop';
import { BillPayingScreenStore } from './BillPayingScreenStore';
import { switchScoreDeduction } from './points/deductScore';
import { PayEntry } from './sheet/PayEntry';

const ACCOUNTS = ['现金', '微信', '支付宝', '银行卡'];
const OF_CUSTOMER = ['balance', 'stored', 'gift', 'score'] as const satisfies Counted[];

let store: SaleEditorStore;
let shirt: GoodsItem;
let customer: { id: number; name: string };
let page: BillPayingScreenStore;
let funded = 0;

/** Whatever is asked, he goes on, and leaves with the shop what it has too much. */
const told = vi.spyOn(AppAlert, 'alert').mockImplementation((_title, _message, buttons) => {
  buttons?.findLast(({ text }) => text !== t('cancel'))?.onPress?.();
});

function account(name: string) {
  const item = store.accounts.items.find((one) => one.account.name === name);
  if (!item) throw new Error(`No account ${name}`);
  return item;
}

const books = () =>
  new Map<string, number>([
    ...store.rootStore.accountsStore.filterAccounts
      .filter(({ name }) => ACCOUNTS.includes(name))
      .map(({ id, name }) => [name, total('account', id)] as const),
    ...OF_CUSTOMER.map((what) => [what, total(what, customer.id)] as const),
  ]);

function changesSince(before: Map<string, number>) {
  const changes = [...books()].map(([what, num]) => [what, minus(num, before.get(what) ?? 0)]);
  return Object.fromEntries(changes.filter(([, num]) => num));
}

function endow(funds: Partial<Record<(typeof OF_CUSTOMER)[number], number>>) {
  funded += 1;
  const flows = OF_CUSTOMER.map((what) => {
    const num = minus(funds[what] ?? 0, total(what, customer.id));
    return { what, a: customer.id, num };
  });
  post(-funded, store.date, flows);
}

/** Opens the payment of a shirt for 80.00. */
async function open(funds: Parameters<typeof endow>[0] = {}, pieces = 1) {
  page?.close();
  endow(funds);
  store.reset();
  await store.buyer.choose(customer);
  await store.addDetailItem(shirt, pieces);
  await openPage();
}

function openPage() {
  page = new BillPayingScreenStore({ store, type: BillType.SALE }, () => true);
  return page.refresh();
}

beforeAll(async () => {
  store = await openTestShop();
  await stores.commonStore.loadScoreGenerateRules();
  const [goods] = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 1 });
  shirt = GoodsItem.copy(goods, { price1: 80 });
  const [buyer] = await CustomerQuery.getCustomerItems();
  customer = { id: buyer.id, name: buyer.userName };
  await setParameters({
    sales_discount_mode: '3',
    sale_bill_score_mode: '{"mode":"0","scoreGrades":[]}',
  });
});

beforeEach(() => setParameters({ stored_pay_first: '0' }));

const type = (amounts: Record<string, number>) => {
  for (const [name, amount] of Object.entries(amounts)) page.setAmount(account(name), amount);
};
const payStored = (amount: number) => page.payStored(store.storedPayment.models[0], amount);
const wipeOff = () => page.changeFavorMoney('2');

test.each<[string, { funds?: object; storedFirst?: boolean; steps: () => void; booked: object }]>([
  [
    'amounts on two accounts stay when change is wiped off: the difference is his',
    { steps: () => type({ 现金: 30, 微信: 50 }), booked: { 现金: 30, 微信: 50, balance: 2 } },
  ],
  [
    'what nobody has typed or chosen beside a part stays open',
    { steps: () => type({ 微信: 50 }), booked: { 微信: 50, balance: -28 } },
  ],
  [
    'a tap on another account takes that',
    {
      steps() {
        type({ 微信: 50 });
        page.moveTo(account('现金'));
      },
      booked: { 现金: 28, 微信: 50 },
    },
  ],
  [
    'stored money that was typed stays',
    { funds: { stored: 60 }, steps: () => payStored(50), booked: { stored: -50, 现金: 28 } },
  ],
  [
    'stored money that was typed stays beside points',
    {
      funds: { stored: 60, score: 1000 },
      steps() {
        payStored(50);
        switchScoreDeduction(store, true);
      },
      booked: { stored: -50, 现金: 18, score: 68 - 1000 },
    },
  ],
  [
    'what a part on another account leaves open beside stored money is paid in cash by a tap',
    {
      funds: { stored: 50 },
      storedFirst: true,
      steps() {
        const entry = new PayEntry(page);
        entry.choose(account('微信'));
        for (const key of '20') entry.press(key);
        entry.choose(account('现金'));
      },
      booked: { stored: -50, 微信: 20, 现金: 8 },
    },
  ],
  [
    'stored money that the shop proposes gives way to what is typed',
    {
      funds: { stored: 500 },
      storedFirst: true,
      steps: () => type({ 微信: 20 }),
      booked: { stored: -58, 微信: 20 },
    },
  ],
  [
    'stored money that was typed stays beside all of it on an account: the difference is his',
    {
      funds: { stored: 60 },
      steps() {
        payStored(50);
        type({ 微信: 80 });
      },
      booked: { 微信: 80, stored: -50, balance: 52 },
    },
  ],
  ['what is to be paid later stays so', { steps: () => page.clear(), booked: { balance: -78 } }],
  [
    'what is to be paid later takes what he has',
    { funds: { stored: 60 }, steps: () => page.clear(), booked: { stored: -60, balance: -18 } },
  ],
  [
    'what a part in cash leaves open takes it, too',
    {
      funds: { stored: 60 },
      steps: () => type({ 现金: 30 }),
      booked: { 现金: 30, stored: -48 },
    },
  ],
  [
    'an old debt that is to be paid back is',
    {
      funds: { balance: -40 },
      steps: () => store.buyer.repayDebt(true),
      booked: { 现金: 118, balance: 40 },
    },
  ],
])('%s', async (_what, { funds, storedFirst, steps, booked }) => {
  if (storedFirst) await setParameters({ stored_pay_first: '1' });
  await open(funds);
  steps();
  const before = books();
  // The field of the change still has the focus when the cashier presses the button.
  page.beginPress();
  wipeOff();
  expect(await page.onPayingConfirm()).toBeUndefined();
  expect(changesSince(before)).toEqual({});
  page.beginPress();
  expect((await page.onPayingConfirm())?.isPaid).toBe(true);
  expect(changesSince(before)).toEqual({ score: 78, ...booked });
});

/** Opens a saved sale to change it. */
async function edit(id?: number) {
  const detail = ask('vx-rofa-getBillFull', { id, isPend: 0 });
  const bill = new BillModel(detail.main);
  runInAction(() => bill.applyDetail(detail));
  await store.loadEditor(bill, 'edit');
}

test('a changed sale says of gift money what it books, also when the shop would allow more by now', async () => {
  const rule = { giftPayMode: PayType.ByReceivableRatio, giftPayValue: 20 };
  ask('vx-fin-acct-finAcctComp-saveRechargePayMode', { payMode: PayMode.SeparatePay, ...rule });
  await setParameters({ stored_pay_first: '1' });
  await open({ gift: 100 });
  const before = books();
  const first = await page.onPayingConfirm();
  await edit(first?.data.val);
  await store.addDetailItem(shirt);
  await openPage();
  const said = store.storedPayment.deductionOf(BillCustomPayModelType.storedGiftPay);
  await page.onPayingConfirm();
  expect([said, changesSince(before).gift]).toEqual([16, -16]);
});

test('gift money in one purse with the principal pays a changed sale once', async () => {
  ask('vx-fin-acct-finAcctComp-saveRechargePayMode', { payMode: PayMode.MergePay });
  await open({ gift: 20 });
  const before = books();
  page.fillStoredMoney(page.customPayModels[0]);
  const first = await page.onPayingConfirm();
  await edit(first?.data.val);
  await openPage();
  page.fillStoredMoney(page.customPayModels[0]);
  expect(store.storedMoney).toBe(20);
  await page.onPayingConfirm();
  expect(changesSince(before)).toEqual({ gift: -20, 现金: 60, score: 60 });
});

// --- A cashier who presses whatever there is, and pays at once

const ROUNDS = 40;
const PRESSES = 6;
const { chance, int, pick } = seededRandom(7);
let entry: PayEntry;

const typedModels = () =>
  page.customPayModels.filter(({ payMode }) => PayModeUtl.isCustomAmount(payMode));
const money = () => pick([0, 5, 10, 30, 50, 80, 100, 33.33]);

/** What changes the amount due, and what says how it is paid. */
const changes: Record<string, () => void> = {
  wipeOff() {
    const amount = pick([0, 2, 5.5]);
    if (!page.checkFavorMoney(amount)) page.changeFavorMoney(String(amount));
  },
  cost: () => page.changeOtherCost(String(pick([0, 5, 12.34]))),
  points: () => switchScoreDeduction(store, chance(0.6)),
  voucher() {
    const [coupon] = ask('vx-qtr-groupon-findCoupons', { code: '8802' }).rows;
    page.setPlatformCoupons(chance(0.5) ? [{ coupon, useCount: 1 }] : []);
  },
};
const choices: Record<string, () => void> = {
  storedSwitch() {
    const [model] = page.customPayModels.filter(({ payMode }) => PayModeUtl.isDeduction(payMode));
    if (model) store.storedPayment.turn(model.type, chance(0.7));
  },
  typeOnPage: () => page.setAmount(account(pick(ACCOUNTS)), money()),
  tap: () => page.moveTo(account(pick(ACCOUNTS))),
  typeStored() {
    const model = pick(typedModels());
    if (model) page.payStored(model, Math.min(money(), store.storedPayment.spendable(model.type)));
  },
  fillStored() {
    const model = pick(typedModels());
    if (model) page.fillStoredMoney(model);
  },
  choose: () => entry.choose(pick([...ACCOUNTS.map(account), ...typedModels()])),
  keys() {
    for (const key of String(money())) entry.press(key);
  },
  later: () => page.clear(),
  repay: () => store.buyer.mayRepay && store.buyer.repayDebt(chance(0.6)),
};

const setStoredRule = () =>
  ask('vx-fin-acct-finAcctComp-saveRechargePayMode', {
    payMode: pick(Object.values(PayMode)),
    payPriority: pick(Object.values(PayPriority)),
    giftPayMode: pick(Object.values(PayType)),
    storeValuePayMode: pick(Object.values(PayType)),
    giftPayValue: 20,
    storeValuePayValue: 30,
  });

const shown = () => ({
  due: store.totalMoney,
  open: page.payingStore.owe,
  accounts: store.accounts.filled.map(({ account: { name }, value }) => [name, value]),
  stored: store.storedMoney,
});

/** What nobody pays out for goods that come back: gift money is that again, and a debt takes its part. */
function keptBack() {
  if (!store.isReturn) return 0;
  const { calculated } = store.promotions;
  const gift = (store.type !== 'edit' && calculated?.giftForReturns) || 0;
  return plus(gift, store.accounts.moneyOn(PURSE));
}

/** What happened so far, for who has to find out why. */
let log: unknown[];
/** The cashier has left nothing open. */
let isEven: boolean;

function press(name: string) {
  const before = shown();
  const typed = store.accounts.said.filter(({ money }) => money);
  ({ ...changes, ...choices })[name]();
  const after = shown();
  log.push(name, after);
  if (name in choices) isEven = after.open === keptBack() && after.due > 0;
  if (name in choices || store.type === 'edit') return;
  // What somebody typed stays. Otherwise nobody owes or gets more because something else has changed.
  expect(
    store.accounts.said.filter(({ money }) => money),
    JSON.stringify(log),
  ).toEqual(typed);
  if (isEven && !typed.length) expect(after.open, JSON.stringify(log)).toBe(keptBack());
  const isLater = before.open > 0 && !before.accounts.length && !before.stored;
  if (isLater) expect(after.accounts, JSON.stringify(log)).toEqual([]);
}

/** Presses around, and pays with the last change still in its field. */
async function payInAHurry(before: ReturnType<typeof books>) {
  entry = new PayEntry(page);
  isEven = true;
  log.push(shown());
  for (let count = int(0, PRESSES); count > 0; count -= 1) {
    press(pick(Object.keys(chance(0.4) ? changes : choices)));
  }
  page.beginPress();
  const seen = JSON.stringify(shown());
  press(pick(Object.keys(changes)));
  if (JSON.stringify(shown()) !== seen) {
    expect(await page.onPayingConfirm(), JSON.stringify(log)).toBeUndefined();
    page.beginPress();
  }
  const { accounts, open: left, stored: spent } = shown();
  const sign = store.isReturn ? -1 : 1;
  // What was never paid of goods that come back is owed no more.
  const credit = plus(times(sign, minus(store.buyer.repaidMoney, left)), store.endedDebt);
  const paid = await page.onPayingConfirm();
  const refusal = told.mock.lastCall?.[1] ?? '';
  // What gift money has paid for comes back with its own sale only.
  if (!paid && /赠送金支付/.test(refusal)) {
    expect(changesSince(before)).toEqual({});
    return undefined;
  }
  expect(paid?.isPaid, JSON.stringify([log, refusal])).toBe(true);

  const { balance = 0, stored = 0, gift = 0, score: _points, ...booked } = changesSince(before);
  const expected = accounts.map(([name, value]) => [name, times(sign, Number(value))]);
  expect(booked, JSON.stringify(log)).toEqual(Object.fromEntries(expected));
  expect(plus(balance, stored, gift), JSON.stringify(log)).toBe(minus(credit, spent));
  return paid?.data.val;
}

test('whatever is pressed in whatever order, the books get what the page says', async () => {
  const { unitId, shopId, userId } = stores.commonStore;
  const voucher = { code: '8802', title: '代金券', dealMarketPrice: 10, count: 10_000 };
  insert('grouponCoupon', voucher, { unitId, shopId, userId, id: '', isBoss: true, origin: '' });

  for (let round = 1; round <= ROUNDS; round += 1) {
    await setParameters({ stored_pay_first: String(int(0, 1)) });
    setStoredRule();
    const funds = { stored: pick([0, 30, 500]), gift: pick([0, 20]), score: pick([0, 1000]) };
    log = [{ round, ...funds }];
    await open({ ...funds, balance: pick([0, 0, -40]) }, chance(0.2) ? -1 : 1);
    const before = books();
    const id = await payInAHurry(before);
    if (!id || chance(0.6)) continue;

    await edit(id);
    log.push('edit');
    await openPage();
    await payInAHurry(before);
  }
});
