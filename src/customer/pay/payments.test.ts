import { runInAction } from 'mobx';
import { beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { rows } from '../../../server/core/records/db';
import { post } from '../../../server/core/records/ledger';
import { dateText, records } from '../../../server/core/records/record';
import { testControl } from '../../../server/core/testControl';
import { localAdapter } from '../../../server/testShop';
import { ScanPayWaitDialog } from '../../bill/paying/scanPay/ScanPayWaitDialog';
import { OnlinePaySvc } from '../../bill/payment/OnlinePaySvc';
import { ask, openTestShop, setParameters, stopElsewhere } from '../../bill/testShop';
import { AppAlert } from '../../components/popup/AppAlert';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { loadAgain } from '../../core/loading/loadAgain';
import { minus, plus, round } from '../../core/numbers/DecimalMath';
import { stores } from '../../core/stores';
import { i18n, t, updateLanguage } from '../../core/texts/i18n';
import { isCancel } from '../../net/isCancel';
import { KZError } from '../../net/KZError';
import { NetClient } from '../../net/NetClient';
import { NetErrorType } from '../../net/NetErrorType';
import { CustomerApiSvc } from '../CustomerApiSvc';
import { BalanceRefundStore } from './BalanceRefundStore';
import { CollectionStore } from './CollectionStore';
import type { CustomerPayStore, PaidParty } from './CustomerPayStore';
import { RechargeStore } from './RechargeStore';
import { SupplierPaymentStore } from './SupplierPaymentStore';
import { settlePayment } from './settlePayment';
import { tellRefusedPayment } from './tellRefusedPayment';

type Opened = [party?: PaidParty, billId?: number];

let customer: PaidParty;
let supplier: PaidParty;
let stop: () => void = () => undefined;

vi.spyOn(AppAlert, 'alert').mockReturnValue();

const accountOf = (store: CustomerPayStore, name: string) => {
  const item = store.accounts.items.find(({ account }) => account.name === name);
  if (!item) throw new Error(`没有${name}`);
  return item.account;
};

function pay(store: CustomerPayStore, amounts: Record<string, number | string>) {
  for (const [name, amount] of Object.entries(amounts)) {
    store.setAmount(amount, accountOf(store, name));
  }
}

async function openRecharge(billId?: number, tier = {}) {
  const store = new RechargeStore(billId ? undefined : customer, billId, tier);
  await store.load();
  stop();
  const stops = store.setupObs();
  stop = () => {
    for (const end of stops) end();
  };
  return store;
}

const figures = (traderKind: number, { id: traderId }: PaidParty) => {
  const { balance, giftBalance, score } = ask('vx-acct-get-balanceAndScore', {
    traderKind,
    traderId,
  });
  return { balance: round(balance, 2), gift: giftBalance, score };
};

beforeAll(async () => {
  await openTestShop();
  testControl.start(true);
  NetClient.setRequestConfig({ adapter: localAdapter });
  stores.commonStore.useScore = true;
  const [first] = ask('vx-mdm-fetchSupplierList', {}).rows;
  supplier = { id: first.id, name: first.name };
});
beforeEach(() => {
  const mobile = `137${Math.floor(Math.random() * 90_000_000 + 10_000_000)}`;
  const { val: id } = ask('vx-mdm-saveCustomer', { userName: '储值客户', mobile });
  customer = { id, name: '储值客户' };
});

test('money that goes back to a customer leaves his balance, with a minus or without', async () => {
  const recharge = await openRecharge();
  pay(recharge, { 现金: 100 });
  await recharge.submit();
  const { balance } = figures(2, customer);
  for (const [index, amount] of [40, -10].entries()) {
    const refund = new BalanceRefundStore(customer);
    await refund.load();
    pay(refund, { 现金: amount });
    await refund.submit();
    expect(figures(2, customer).balance).toBe(minus(balance, [40, 50][index]));
  }
});

test('money that goes back to a customer moves to the account that is tapped', async () => {
  const refund = new BalanceRefundStore(customer);
  await refund.load();
  pay(refund, { 现金: 40 });
  const amounts = () => refund.accounts.filled.map(({ account, value }) => [account.name, value]);
  const [, weChat, , card] = refund.accounts.items;
  refund.moveMoney(card.account);
  expect(amounts()).toEqual([['银行卡', -40]]);
  // Who then types a part elsewhere pays both.
  refund.tapAmount();
  pay(refund, { 微信: 10 });
  refund.moveMoney(weChat.account);
  expect(amounts()).toEqual([
    ['微信', -10],
    ['银行卡', -40],
  ]);
});

test('gift money and points that are typed beside a refund are taken back, with a minus or without', async () => {
  const recharge = await openRecharge();
  pay(recharge, { 现金: 100 });
  recharge.giftMoneyChange('30');
  recharge.giftScoreChange('50');
  await recharge.submit();
  for (const sign of ['', '-']) {
    const refund = new BalanceRefundStore(customer);
    await refund.load();
    pay(refund, { 现金: 50 });
    refund.giftMoneyChange(`${sign}15`);
    refund.giftScoreChange(`${sign}25`);
    await refund.submit();
  }
  expect(figures(2, customer)).toEqual({ balance: 0, gift: 0, score: 0 });
});

test('money that is taken in the morning, on a page that stood open overnight, is of that day', async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-12-22T21:00:00') });
  const store = await openRecharge();
  vi.setSystemTime('2026-12-23T08:00:00');
  pay(store, { 现金: 10 });
  expect(store.proDate).toBe('2026-12-23');
  store.setProDate(new Date('2026-12-20T08:00:00'));
  pay(store, { 现金: 20 });
  expect(store.proDate).toBe('2026-12-20');
  vi.useRealTimers();
});

test('the gift follows the amount until somebody writes his own', async () => {
  const store = await openRecharge();
  pay(store, { 现金: 1000 });
  await vi.waitFor(() => expect(store.giftMoney).toBe(120));
  pay(store, { 现金: 10 });
  await vi.waitFor(() => expect(store.giftMoney).toBe(0));
  pay(store, { 现金: 500 });
  await vi.waitFor(() => expect([store.giftMoney, store.giftScore]).toEqual([50, 100]));
  store.giftMoneyChange('一些');
  expect(store.giftMoney).toBe(0);
  store.giftMoneyChange('66.6');
  pay(store, { 现金: 200, 银行卡: 300 });
  await store.submit();
  expect(figures(2, customer)).toEqual({ balance: 500, gift: 66.6, score: 100 });
});

test('an amount that was typed while the page loaded brings its gift, too', async () => {
  const store = new RechargeStore(customer);
  await stores.accountsStore.getAvailableAccountsSync();
  pay(store, { 现金: 500 });
  await store.load();
  const stops = store.setupObs();
  await vi.waitFor(() => expect(store.giftMoney).toBe(50));
  for (const end of stops) end();
});

test('whoever confirms at once gets the gift that belongs to the amount', async () => {
  const store = await openRecharge();
  pay(store, { 现金: 500 });
  await store.submit();
  expect(figures(2, customer)).toEqual({ balance: 500, gift: 50, score: 100 });
});

test('who has recharged reads what he has now', async () => {
  const store = await openRecharge();
  pay(store, { 现金: 500 });
  const { data } = await store.submit();
  expect(data.balance).toBe('本金¥500.00/赠送¥50.00');
});

test('a saved recharge is told of with its bill', async () => {
  const hear = vi.fn();
  EventBus.on(EventTypes.SYNC_RECHARGE_BILL, hear);
  const store = await openRecharge();
  pay(store, { 现金: 10 });
  const { data } = await store.submit();
  expect(hear).toHaveBeenCalledExactlyOnceWith({ billId: data.val });
});

test.each([
  ['one lost answer costs nobody his gift', 1, { balance: 500, gift: 50, score: 100 }],
  ['a gift that can’t be read is asked about', 99, { balance: 0, gift: 0, score: 0 }],
])('%s', async (_name, times, expected) => {
  const store = await openRecharge();
  testControl.set('vx-mdm-applyForRechargeMoney', { drop: 'after', times });
  vi.mocked(AppAlert.alert).mockImplementationOnce((_title, message, buttons) => {
    expect(message).toContain('未能读取充值赠送规则');
    buttons?.[0].onPress?.();
  });
  pay(store, { 现金: 500 });
  await store.submit().catch((error) => expect(isCancel(error)).toBe(true));
  vi.mocked(AppAlert.alert).mockReset().mockReturnValue();
  testControl.set('vx-mdm-applyForRechargeMoney', {});
  expect(figures(2, customer)).toEqual(expected);
});

test.each([
  ['by the rule', '0', undefined],
  ['by hand', '0', '33'],
  ['all-in', '1', undefined],
])(
  'a recharge with its gift %s keeps every figure when its remark changes',
  async (_how, allIn, own) => {
    await setParameters({ recharge_allin_give_account: allIn });
    const first = await openRecharge();
    pay(first, { 现金: 500 });
    await vi.waitFor(() => expect(first.giftMoney).toBe(50));
    if (own) first.giftMoneyChange(own);
    const { data } = await first.submit();
    const before = figures(2, customer);
    await setParameters({ recharge_allin_give_account: '0' });
    const edited = await openRecharge(data.val);
    expect(edited.giftMoney).toBe(Number(own ?? 50));
    edited.setRem('补充说明');
    await edited.submit();
    expect(figures(2, customer)).toEqual(before);
  },
);

test('an answer that got lost leaves one recharge, as it was corrected last', async () => {
  const store = await openRecharge();
  pay(store, { 现金: 100 });
  testControl.set('vx-mdm-payForRechargeMoney', { drop: 'after', times: 1 });
  await expect(store.submit()).rejects.toThrow();
  // The page says what he has by now, once the line is back.
  await loadAgain();
  expect(Number(store.balanceInfo?.balance)).toBe(100);
  pay(store, { 现金: 120 });
  await store.submit();
  expect(figures(2, customer).balance).toBe(120);
});

test('where customers have no points, a tier that names some is paid, and put right after a lost answer', async () => {
  await setParameters({ usescore: '0' });
  const { id: rechargeEventId } = ask('vx-act-recharge-getActive', { shopId: 11 });
  const tierOf = (num: number, value: number) => ({
    fixedRechargeRuleItem: { num, value, score: 100 },
    rechargeEventId,
  });
  const store = await openRecharge(undefined, tierOf(500, 50));
  pay(store, { 现金: 500 });
  testControl.set('vx-mdm-payForRechargeMoney', { drop: 'after', times: 1 });
  await expect(store.submit()).rejects.toThrow('可能已经保存');
  store.takeTier(tierOf(1000, 120));
  pay(store, { 现金: 1000 });
  await store.submit();
  expect(figures(2, customer)).toEqual({ balance: 1000, gift: 120, score: 0 });
  await setParameters({ usescore: '1' });
});

test('who recharges while he owes something hears first that no tier would be left', async () => {
  const owing = {
    id: ask('vx-mdm-saveCustomer', { userName: '欠款', balance: -80 }).val,
    name: '',
  };
  customer = owing;
  const store = await openRecharge(undefined, { fixedRechargeRuleItem: { num: 500, value: 50 } });
  pay(store, { 现金: 500 });
  await vi.waitFor(() => expect(store.refusal).toBe('客户还欠¥80.00，请先收款，再按档位充值'));
  expect(store.giftMoney).toBe(50);
});

test('a recharge whose answer got lost goes to the right customer, with all that belongs to it', async () => {
  const wrong = customer;
  const right = { id: ask('vx-mdm-saveCustomer', { userName: '另一位' }).val, name: '另一位' };
  const store = await openRecharge();
  pay(store, { 现金: 500 });
  await vi.waitFor(() => expect(store.giftMoney).toBe(50));
  testControl.set('vx-mdm-payForRechargeMoney', { drop: 'after', times: 1 });
  await expect(store.submit()).rejects.toThrow('可能已经保存');
  expect(figures(2, wrong)).toEqual({ balance: 500, gift: 50, score: 100 });
  store.setParty(right);
  vi.mocked(AppAlert.alert).mockImplementationOnce((_title, _message, buttons) =>
    buttons?.find(({ text }) => text === '更正')?.onPress?.(),
  );
  await store.submit();
  expect([wrong, right].map((one) => figures(2, one))).toEqual([
    { balance: 0, gift: 0, score: 0 },
    { balance: 500, gift: 50, score: 100 },
  ]);
});

test.each([
  ['', 0],
  [', where his balance can’t be read too', 2],
])('who left after a lost answer hears that the money is booked%s', async (_where, times) => {
  const first = await openRecharge();
  pay(first, { 现金: 100 });
  testControl.set('vx-mdm-payForRechargeMoney', { drop: 'after', times: 1 });
  await expect(first.submit()).rejects.toThrow();

  if (times) testControl.set('vx-acct-get-balanceAndScore', { drop: 'after', times });
  await expect(openRecharge()).rejects.toThrow(/¥100.*已保存成功/s);
  expect(figures(2, customer).balance).toBe(100);
  // He knows now, and means another one.
  const second = await openRecharge();
  pay(second, { 现金: 100 });
  await second.submit();
  expect(figures(2, customer).balance).toBe(200);
});

test.each([
  ['paid', true, { balance: 500, gift: 50, score: 100 }],
  ['given up', false, { balance: 0, gift: 0, score: 0 }],
])('by scan pay nothing is credited before the money: %s', async (_how, pays, expected) => {
  const wait = vi.spyOn(ScanPayWaitDialog, 'show').mockImplementation(async (props) => {
    const { model, onSuccess, onFail } = props;
    expect(figures(2, customer).balance).toBe(0);
    if (!pays) return onFail?.();
    ask('vx-rofa-viprecharge-launchMisOnlinePay', {
      billId: model.billId,
      payCode: '280000000000000001',
    });
    while ((await OnlinePaySvc.paymentState(model)) !== 'paid');
    onSuccess();
  });
  const store = await openRecharge();
  pay(store, { 扫码收款: 500 });
  expect(await settlePayment(store)).toMatchObject({ isPaid: pays });
  expect(figures(2, customer)).toEqual(expected);
  wait.mockRestore();
});

test('a debt is settled by money and a discount, which can’t be below 0', async () => {
  const store = new CollectionStore(customer);
  await store.load();
  await expect(store.submit()).rejects.toThrow('请输入金额');
  pay(store, { 现金: 100 });
  store.setFavorMoney('-1');
  await expect(store.submit()).rejects.toThrow('优惠金额');
  store.setFavorMoney('20');
  // The button says what is taken.
  expect(store.submitBtnTitle).toBe('确认收款 ¥100.00');
  const { data } = await store.submit();
  // Nothing was owed of which it could be let off.
  expect(figures(2, customer).balance).toBe(100);

  const edited = new CollectionStore(undefined, data.val);
  await edited.load();
  expect([edited.totalMoney, edited.favorMoney, edited.party?.id]).toEqual([100, 20, customer.id]);
  pay(edited, { 现金: 0, 银行卡: 70 });
  await edited.submit();
  expect(figures(2, customer).balance).toBe(70);
});

test.each([
  ['a recharge', (...bill: Opened) => new RechargeStore(...bill), () => customer, 1],
  ['a paid debt', (...bill: Opened) => new CollectionStore(...bill), () => customer, 1],
  [
    'money to a supplier',
    (...bill: Opened) => new SupplierPaymentStore(...bill),
    () => supplier,
    -1,
  ],
])(
  'a correction of %s of yesterday leaves the counted drawer, if the money moves today',
  async (...row) => {
    const [, open, party, direction] = row;
    const days = [Date.now() - 86_400_000, Date.now()].map((time) => dateText(new Date(time)));
    vi.useFakeTimers({ toFake: ['Date'], now: Date.now() - 86_400_000 });
    const first = open(party());
    await first.load();
    const { id } = accountOf(first, '现金');
    pay(first, { 现金: 100 });
    const { data } = await first.submit();
    vi.useRealTimers();
    const inDrawer = () =>
      days.map((day) =>
        rows<{ num: number }>(
          "SELECT num FROM flow WHERE what = 'account' AND a = ? AND proDate = ?",
          id,
          day,
        ).reduce((sum, { num }) => plus(sum, num), 0),
      );
    const before = inDrawer();
    for (const [money, answer, expected] of [
      [70, '今天收付', [0, -30]],
      [90, '当天记错了', [20, -30]],
    ] as const) {
      const edited = open(undefined, data.val);
      await edited.load();
      pay(edited, { 现金: money });
      vi.mocked(AppAlert.alert).mockImplementationOnce((_title, _message, buttons) =>
        buttons?.find(({ text }) => text === answer)?.onPress?.(),
      );
      await settlePayment(edited);
      const moved = inDrawer().map((now, day) => direction * minus(now, before[day]) + 0);
      expect(moved).toEqual(expected);
    }
  },
);

test.each([
  ['a debt', () => new CollectionStore(customer), () => figures(2, customer)],
  ['a recharge', () => new RechargeStore(customer), () => figures(2, customer)],
  ['what a supplier gets', () => new SupplierPaymentStore(supplier), () => figures(1, supplier)],
])('%s that a colleague has just settled is told before money moves again', async (...row) => {
  const [, open, read] = row;
  const pages = [open(), open()];
  for (const page of pages) {
    await page.load();
    pay(page, { 现金: 100 });
  }
  const { balance: before } = read();
  const [first, second] = pages;
  await first.submit();
  await expect(second.submit()).rejects.toThrow('余额');
  const { balance } = read();
  expect([balance, second.balanceInfo?.balance]).toEqual([before + 100, balance]);
  await second.submit();
  expect(read().balance).toBe(before + 200);
});

test('of two who pay a supplier at the same moment, the second one hears of the first', async () => {
  const { val: id } = ask('vx-mdm-saveSupplier', { org: { name: '两人付款' } });
  const store = new SupplierPaymentStore({ id, name: '两人付款' });
  await store.load();
  pay(store, { 现金: 300 });
  const send = CustomerApiSvc.payForGiveMoney;
  vi.spyOn(CustomerApiSvc, 'payForGiveMoney').mockImplementationOnce((form) => {
    const { jsonParam } = form as { jsonParam: object };
    ask('vx-mdm-payForGiveMoney', { ...jsonParam, hashKey: 'another device' });
    return send(form);
  });
  await expect(store.submit()).rejects.toThrow(t('changedMeanwhile'));
  expect([figures(1, { id }).balance, store.balanceInfo?.balance]).toEqual([300, 300]);
  await store.submit();
  expect(figures(1, { id }).balance).toBe(600);
});

test('a supplier is paid from one account', async () => {
  const before = figures(1, supplier).balance;
  const store = new SupplierPaymentStore(supplier);
  await store.load();
  expect(store.accounts.items.map(({ account }) => account.name)).not.toContain('扫码收款');
  pay(store, { 现金: 2000 });
  store.tapAmount(accountOf(store, '银行卡'));
  pay(store, { 银行卡: 3000 });
  expect([store.payText, store.refusal]).toEqual([
    '现金:2000,银行卡:3000',
    '一次付款只能用一个账户，请分开付款',
  ]);
  await expect(store.submit()).rejects.toThrow('一个账户');
  expect(store.totalMoney).toBe(5000);
  pay(store, { 现金: 0, 银行卡: 100_000_001 });
  expect(store.refusal).toBeUndefined();
  await expect(store.submit()).rejects.toThrow('超出范围');
  pay(store, { 银行卡: 400 });
  const { data } = await store.submit();
  expect(figures(1, supplier).balance - before).toBe(400);

  const edited = new SupplierPaymentStore(undefined, data.val);
  await edited.load();
  expect([edited.totalMoney, edited.party]).toEqual([400, supplier]);
  pay(edited, { 银行卡: 150 });
  await edited.submit();
  expect(figures(1, supplier).balance - before).toBe(150);
});

/** Somebody between whom and the shop so much is open. */
function owing(kind: 'customer' | 'supplier', money: number): PaidParty {
  const { val: id } =
    kind === 'supplier'
      ? ask('vx-mdm-saveSupplier', { org: { name: `供货 ${money}` } })
      : ask('vx-mdm-saveCustomer', { userName: `赊账 ${money}` });
  post(-id, '2026-01-01', [{ what: 'balance', a: id, num: -money }]);
  return { id, name: '欠款' };
}

test.each([
  ['customer', '现金:100,微信:75', CollectionStore],
  // He is paid from one account.
  ['supplier', '微信:100', SupplierPaymentStore],
] as const)('a tap after a part of a debt with a %s makes that %s', async (kind, paid, Store) => {
  const store = new Store(owing(kind, 175));
  await store.load();
  store.tapAmount(accountOf(store, '现金'));
  for (const typed of ['1', '10', '100']) pay(store, { 现金: typed });
  store.moveMoney(accountOf(store, '微信'));
  expect(store.payText).toBe(paid);
  // More than is owed moves as it is.
  pay(store, { 现金: 0, 微信: 200 });
  store.moveMoney(accountOf(store, '银行卡'));
  expect(store.payText).toBe('银行卡:200');
});

test.each([
  ['customer', CollectionStore, { 现金: 30, 微信: 50 }, { 微信: 50, 银行卡: 30 }, {}],
  ['supplier', SupplierPaymentStore, { 现金: 50 }, { 现金: 50, 银行卡: 30 }, { 现金: 0 }],
] as const)(
  'what is open with a %s is filled in, and goes where somebody taps until he types a part',
  async (kind, Store, tapped, typedBeside, oneAccount) => {
    const store = new Store(owing(kind, 296.8));
    await store.load();
    const filled = () =>
      Object.fromEntries(store.accounts.filled.map(({ account, value }) => [account.name, value]));
    expect([filled(), store.isTouched]).toEqual([{ 现金: 296.8 }, false]);
    store.moveMoney(accountOf(store, '微信'));
    expect(filled()).toEqual({ 微信: 296.8 });
    store.tapAmount(accountOf(store, '现金'));
    expect(filled()).toEqual({ 现金: 296.8 });
    // Somebody else is chosen after all.
    store.setParty(owing(kind, 80));
    expect(filled()).toEqual({});
    await store.meetParty();
    expect(filled()).toEqual({ 现金: 80 });
    // Who pays a part pays only that.
    store.tapAmount(accountOf(store, '微信'));
    pay(store, { 微信: 5 });
    pay(store, { 微信: 50 });
    expect(filled()).toEqual({ 微信: 50 });
    store.tapAmount(accountOf(store, '现金'));
    expect(filled()).toEqual(tapped);
    // What is typed after the tap comes beside it.
    store.tapAmount(accountOf(store, '银行卡'));
    pay(store, { 银行卡: 30 });
    expect(filled()).toEqual(typedBeside);
    pay(store, oneAccount);
    await store.submit();
  },
);

test.each([
  ['customer', CollectionStore],
  ['supplier', SupplierPaymentStore],
] as const)(
  'what a tap brings of the debt with one %s isn’t paid by another',
  async (kind, Store) => {
    const store = new Store(owing(kind, 50));
    await store.load();
    pay(store, { 现金: 0 });
    store.tapAmount(accountOf(store, '银行卡'));
    expect(store.payText).toBe('银行卡:50');
    store.setParty(owing(kind, 0));
    await store.meetParty();
    expect(store.totalMoney).toBe(0);
  },
);

test.each([
  ['customer', CollectionStore, '微信:750,银行卡:400', '现金:650,银行卡:500'],
  ['supplier', SupplierPaymentStore, '银行卡:400', '现金:400,银行卡:500'],
] as const)(
  'of a debt with a %s that a tap has moved, only the whole of what is typed beside it goes off',
  async (kind, Store, first, second) => {
    const store = new Store(owing(kind, 1150));
    await store.load();
    store.moveMoney(accountOf(store, '微信'));
    for (const typed of ['4', '4000', '40', '', '.', '400']) pay(store, { 银行卡: typed });
    expect(store.payText).toBe(first);
    // So it is after another tap.
    store.moveMoney(accountOf(store, '现金'));
    for (const typed of ['5', '50', '500']) pay(store, { 银行卡: typed });
    expect(store.payText).toBe(second);
  },
);

test.each([
  ['customer', CollectionStore],
  ['supplier', SupplierPaymentStore],
] as const)(
  'a debt with a %s comes where somebody has tapped before it was there',
  async (kind, Store) => {
    const store = new Store(owing(kind, 90));
    const loading = store.load();
    store.moveMoney(accountOf(store, '银行卡'));
    store.moveMoney(accountOf(store, '微信'));
    await loading;
    expect(store.payText).toBe('微信:90');
    pay(store, { 现金: 40 });
    expect(store.payText).toBe('现金:40');
  },
);

test('what is typed key by key beside a saved amount leaves that as it is', async () => {
  const store = new CollectionStore(owing('customer', 1150));
  await store.load();
  pay(store, { 现金: 100 });
  const edited = new CollectionStore(undefined, (await store.submit()).data.val);
  await edited.load();
  edited.tapAmount(accountOf(edited, '银行卡'));
  for (const typed of ['3', '30']) pay(edited, { 银行卡: typed });
  expect(edited.payText).toBe('现金:100,银行卡:30');
});

test('a part of a debt that was paid without an answer moves as it is, and nobody is told what is left', async () => {
  const debtor = owing('customer', 175);
  const store = new CollectionStore(debtor);
  await store.load();
  pay(store, { 现金: 100 });
  testControl.set('vx-rofa-saveBill', { drop: 'after', times: 1 });
  await expect(store.submit()).rejects.toThrow('可能已经保存');
  await store.refreshBalance();
  store.moveMoney(accountOf(store, '微信'));
  const { data } = await store.submit();
  expect([data.payway, data.owed, data.balance]).toEqual(['微信:100', undefined, '']);
  expect(figures(2, debtor).balance).toBe(-75);
});

test('a debt that was paid without an answer stands there as it was sent', async () => {
  const store = new CollectionStore(owing('customer', 87));
  await store.load();
  testControl.set('vx-rofa-saveBill', { drop: 'after', times: 1 });
  await expect(store.submit()).rejects.toThrow('可能已经保存');
  await store.refreshBalance();
  expect([store.balanceInfo?.balance, store.payText]).toEqual([0, '现金:87']);
});

test('who transfers more than he owes reads what he has now', async () => {
  const store = new CollectionStore(owing('customer', 127.8));
  await store.load();
  pay(store, { 微信: 130 });
  const { data } = await store.submit();
  expect([data.owed, data.balance]).toEqual([0, '¥2.20']);
});

test('what is let off lowers what a customer is asked for, until somebody types that', async () => {
  const store = new CollectionStore(owing('customer', 87));
  await store.load();
  store.setFavorMoney('7');
  expect(store.totalMoney).toBe(80);
  pay(store, { 微信: 30 });
  store.setFavorMoney('0');
  expect(store.payText).toBe('微信:30');
});

test.each([
  ['找零', '1', 0],
  ['存入余额', '1', 13],
  ['找零', '0', 0],
])(
  'who hands over 100 for a debt of 87 is asked about the rest: %s (the shop keeps balances: %s)',
  async (choice, keepsBalances, balance) => {
    await setParameters({ sales_bill_allow_balance: keepsBalances });
    const debtor = owing('customer', 87);
    const store = new CollectionStore(debtor);
    await store.load();
    pay(store, { 现金: 100 });
    const alert = vi.mocked(AppAlert.alert).mockImplementationOnce((_title, _message, buttons) => {
      buttons?.find(({ text }) => text?.startsWith(choice))?.onPress?.();
    });
    await settlePayment(store);
    expect(alert.mock.lastCall?.[1]).toContain('多收了¥13.00');
    alert.mockClear();
    expect(figures(2, debtor).balance).toBe(balance);
    await setParameters({ sales_bill_allow_balance: '1' });
  },
);

test('a correction asks about money above the debt as the payment did, and about nothing that was paid already', async () => {
  const { val: id } = ask('vx-mdm-saveCustomer', { userName: '欠款', balance: -50 });
  const debtor = { id, name: '欠款' };
  const first = new CollectionStore(debtor);
  await first.load();
  first.setFavorMoney('10');
  const { data } = await first.submit();
  const alert = vi.mocked(AppAlert.alert).mockClear();
  const corrected = async () => {
    const store = new CollectionStore(undefined, data.val);
    await store.load();
    return store;
  };

  const slip = await corrected();
  pay(slip, { 现金: 450 });
  alert.mockImplementationOnce((_title, _message, buttons) => buttons?.at(-1)?.onPress?.());
  await expect(slip.submit()).rejects.toSatisfy(isCancel);
  expect(alert.mock.lastCall?.[1]).toContain('多收了¥410.00');
  alert.mockImplementationOnce((_title, _message, buttons) => buttons?.[1].onPress?.());
  pay(slip, { 现金: 45 });
  await slip.submit();
  expect(figures(2, debtor).balance).toBe(5);

  alert.mockClear();
  const later = await corrected();
  later.setRem('多付的留着');
  await later.submit();
  expect(alert).not.toHaveBeenCalled();
});

test('scan pay that closes meanwhile leaves its money to be placed', async () => {
  const store = new CollectionStore(customer);
  await store.load();
  pay(store, { 扫码收款: 100 });
  runInAction(() => {
    stores.commonStore.tenantParams.rofa_close_scan_pay = '1';
  });
  store.accounts.handleClosedScanPay();
  expect([store.totalMoney, store.accounts.amountOn(accountOf(store, '扫码收款'))]).toEqual([
    100, 0,
  ]);
  runInAction(() => {
    stores.commonStore.tenantParams.rofa_close_scan_pay = '0';
  });
  store.moveMoney(accountOf(store, '微信'));
  expect(store.accounts.amountOn(accountOf(store, '微信'))).toBe(100);
});

test('a recharge that somebody else has corrected meanwhile asks for no other tier', async () => {
  const store = await openRecharge();
  pay(store, { 现金: 500 });
  const { data } = await store.submit();
  const [first, second] = [await openRecharge(data.val), await openRecharge(data.val)];
  first.setRem('客户来电');
  await first.submit();
  const refusal = await second.submit().catch((error) => error);
  vi.mocked(AppAlert.alert).mockClear();
  tellRefusedPayment(refusal, () => undefined);
  const [title, message, buttons = []] = vi.mocked(AppAlert.alert).mock.lastCall ?? [];
  expect([title, message].join()).toMatch(/他人刚修改了.*备注/);
  expect(buttons.map(({ text }) => text)).not.toContain('重新选择');
});

test('two people who correct one recharge both have their way, and nobody types twice', async () => {
  const store = await openRecharge();
  pay(store, { 现金: 500 });
  const { data } = await store.submit();
  const second = new RechargeStore(undefined, data.val);
  const first = new RechargeStore(undefined, data.val);
  await Promise.all([first.load(), second.load()]);
  pay(first, { 现金: 0, 银行卡: 300 });
  first.giftMoneyChange('33');
  await first.submit();
  const stops = second.setupObs();
  second.setRem('客户来电');
  await expect(second.submit()).rejects.toThrow(/现金.*赠送金/);
  await second.submit();
  for (const end of stops) end();
  const saved = await openRecharge(data.val);
  expect([saved.payText, saved.giftMoney, saved.rem]).toEqual(['银行卡:300', 33, '客户来电']);
});

test('in Spanish a recharge tells its amounts as the other pages do', async () => {
  const before = i18n.locale;
  await updateLanguage('es');
  const store = await openRecharge();
  pay(store, { 现金: 1500.5 });
  store.giftMoneyChange('120');
  const told = [store.payText, store.submitBtnTitle];
  await updateLanguage(before);
  expect(told).toEqual([
    '现金 1.500,50\u00a0¥',
    'Recargar 1.620,50\u00a0¥ (incl. regalo 120,00\u00a0¥)',
  ]);
});

const kinds = {
  recharge: (id?: number) => new RechargeStore(id ? undefined : customer, id),
  collection: (id?: number) => new CollectionStore(id ? undefined : customer, id),
  supplier: (id?: number) => new SupplierPaymentStore(id ? undefined : supplier, id),
};

async function openPayment(kind: keyof typeof kinds, id?: number): Promise<CustomerPayStore> {
  const store = kinds[kind](id);
  await store.load();
  return store;
}

/** Answers the next question, which is handed back when it was asked. */
function answerNext(choice: string) {
  const asked = { question: '' };
  vi.mocked(AppAlert.alert).mockImplementationOnce((_title, message = '', buttons = []) => {
    asked.question = message;
    buttons.find(({ text }) => text === choice)?.onPress?.();
  });
  return asked;
}

const [OWN, THEIRS] = ['保存我的', '保留他人的'];
const CASH = '现金：¥120.00（您填写的是 ¥90.00）';

test.each([
  ['recharge', { 现金: 120 }, { 银行卡: 50 }, '', '', '现金', '现金:120,银行卡:50'],
  ['collection', { 现金: 120 }, { 银行卡: 50 }, '', '', '现金', '现金:120,银行卡:50'],
  ['recharge', { 现金: 120 }, { 现金: 90 }, OWN, CASH, '', '现金:90'],
  ['recharge', { 现金: 120 }, { 现金: 90 }, THEIRS, CASH, '现金', '现金:120'],
  ['collection', { 现金: 120, 微信: 5 }, { 现金: 90 }, OWN, CASH, '微信', '现金:90,微信:5'],
  [
    'supplier',
    { 现金: 0, 微信: 80 },
    { 现金: 90 },
    OWN,
    '微信:80（您填写的是 现金:90）',
    '',
    '现金:90',
  ],
  ['supplier', { 现金: 120 }, { 现金: 0, 微信: 80 }, THEIRS, '现金:120', '金额', '现金:120'],
] as const)(
  'two people correct a %s of 80, one to %o, the other to %o: %s',
  async (kind, first, second, choice, question, news, booked) => {
    const store = await openPayment(kind);
    pay(store, { 现金: 80 });
    const { val: id } = (await store.submit()).data;
    const [one, other] = [await openPayment(kind, id), await openPayment(kind, id)];
    pay(one, first);
    await one.submit();
    pay(other, second);
    const asked = choice ? answerNext(choice) : { question: '' };
    const refusal = await other.submit().then(
      () => '',
      ({ message }) => message,
    );
    expect(asked.question).toContain(question);
    expect(refusal).toBe(news && `他人刚修改了：${news}。现在显示的是最新内容，请核对后再操作`);
    if (refusal) await other.submit();
    expect((await openPayment(kind, id)).payText).toBe(booked);
  },
);

test('a collection keeps what was typed beside what somebody else wrote', async () => {
  const store = await openPayment('collection');
  pay(store, { 现金: 100 });
  const { data } = await store.submit();
  const [first, second] = [1, 2].map(() => new CollectionStore(undefined, data.val));
  await Promise.all([first.load(), second.load()]);
  pay(first, { 现金: 80 });
  first.setRem('少收二十');
  await first.submit();
  pay(second, { 现金: 0, 银行卡: 70 });
  second.setFavorMoney('5');
  answerNext(OWN);
  await expect(second.submit()).rejects.toThrow('他人刚修改了：备注。');
  expect([second.payText, second.favorMoney, second.rem]).toEqual(['银行卡:70', 5, '少收二十']);
  await second.submit();
});

/** Sends it, and its answer gets lost; then somebody else puts 50 on another account. */
async function loseAnswer(store: CustomerPayStore, id: () => number) {
  testControl.set('vx-mdm-payForRechargeMoney', { drop: 'after', times: 1 });
  await expect(store.submit()).rejects.toThrow('可能已经保存');
  const other = await openPayment('recharge', id());
  pay(other, { 银行卡: 50 });
  await other.submit();
  return id();
}

function newestRecharge() {
  const { unitId, shopId, userId } = stores.commonStore;
  const session = { unitId, shopId, userId, id: '', isBoss: true, origin: '' };
  return records('recharge', { compId: customer.id }, session).at(-1)?.id ?? 0;
}

test('a recharge that somebody else has corrected after its lost answer isn’t replaced unseen', async () => {
  const store = await openPayment('recharge');
  pay(store, { 现金: 80 });
  const id = await loseAnswer(store, newestRecharge);
  pay(store, { 现金: 90 });
  await expect(store.submit()).rejects.toThrow(/¥80.*之后有人修改过/s);
  expect((await openPayment('recharge', id)).payText).toBe('现金:80,银行卡:50');
});

test('a correction goes on after its lost answer, beside what somebody else has corrected since', async () => {
  const store = await openPayment('recharge');
  pay(store, { 现金: 80 });
  const { val: id } = (await store.submit()).data;
  const edited = await openPayment('recharge', id);
  pay(edited, { 现金: 90 });
  await loseAnswer(edited, () => id as number);
  pay(edited, { 现金: 95 });
  await expect(edited.submit()).rejects.toThrow('他人刚修改了：银行卡。');
  await edited.submit();
  expect((await openPayment('recharge', id)).payText).toBe('现金:95,银行卡:50');

  // Where nobody has, he isn't bothered.
  const again = await openPayment('recharge', id);
  testControl.set('vx-mdm-payForRechargeMoney', { drop: 'after', times: 1 });
  pay(again, { 现金: 96 });
  await expect(again.submit()).rejects.toThrow('可能已经保存');
  pay(again, { 现金: 97 });
  await again.submit();
  expect((await openPayment('recharge', id)).payText).toBe('现金:97,银行卡:50');
});

test('what two people’s amounts come to together brings its own gift', async () => {
  const store = await openRecharge();
  pay(store, { 现金: 100 });
  const { data } = await store.submit();
  const first = await openPayment('recharge', data.val);
  const second = await openRecharge(data.val);
  pay(first, { 现金: 300 });
  await first.submit();
  pay(second, { 银行卡: 200 });
  await expect(second.submit()).rejects.toThrow('他人刚修改了：现金');
  expect(second.submitBtnTitle).toContain('¥550.00');
  await second.submit();
  expect(figures(2, customer)).toEqual({ balance: 500, gift: 50, score: 100 });
});

test('coupons of a recharge whose plan couldn’t be read are given nevertheless', async () => {
  await setParameters({ rofa_coupon_owner_mode: '1' });
  testControl.set('vx-rofa-rechargeCoupsPlan-apply', { drop: 'after', times: 99 });
  const store = await openRecharge();
  pay(store, { 现金: 500 });
  const { data } = await store.submit();
  testControl.set('vx-rofa-rechargeCoupsPlan-apply', {});
  const saved = ask('vx-rofa-finInVipRechargeBill-getBillFull', { id: data.val });
  expect(saved.billGivenCoupons).toMatchObject([{ title: '满减券' }, { title: '满减券' }]);
});

test('who has no member card is told that only those with one get coupons', async () => {
  await setParameters({ rofa_coupon_owner_mode: '0' });
  const store = await openRecharge();
  pay(store, { 现金: 500 });
  await vi.waitFor(() => expect(store.missesCoupons).toBe(true));
  expect(store.coupons).toEqual([]);
  expect(store.formData('no card')).not.toHaveProperty('giveCoupons');
  // One of plastic has a number, and no record online.
  const { val: id } = ask('vx-amkt-createCustomer', { cardNo: '70077' });
  customer = { id, name: '会员' };
  const holder = await openRecharge();
  pay(holder, { 现金: 500 });
  await vi.waitFor(() => expect(holder.coupons).toHaveLength(1));
  expect(holder.formData('plastic')).toMatchObject({ giveCoupons: 1 });
  await setParameters({ rofa_coupon_owner_mode: '1' });
  expect([store.missesCoupons, store.coupons.length]).toEqual([false, 1]);
});

test('coupons of a recharge that are taken back while it is edited leave what was typed', async () => {
  await setParameters({ rofa_coupon_owner_mode: '1' });
  const store = await openRecharge();
  pay(store, { 现金: 500 });
  await vi.waitFor(() => expect(store.coupons).toMatchObject([{ title: '满减券', num: 2 }]));
  const { data } = await store.submit();
  const edited = await openRecharge(data.val);
  const coupon = { title: '满减券', billType: 7100, billNo: data.billNo, flag: 1 };
  expect(edited.billGivenCoupons).toMatchObject([coupon, coupon]);
  edited.setRem('客户来电');
  ask('vx-rofa-deleteCoupon', { id: edited.billGivenCoupons[0].id });
  await edited.reloadGivenCoupons();
  expect(edited.billGivenCoupons.map(({ flag }) => flag)).toEqual([-1, 1]);
  expect(edited.rem).toBe('客户来电');
});

test.each([
  ['stays as it was sent', true, '现金'],
  ['waits for another account where it never arrived', false, '微信'],
])(
  'a recharge without an answer %s when its account is stopped',
  async (_what, hasArrived, name) => {
    const store = await openRecharge();
    onTestFinished(store.accounts.watchStopped());
    pay(store, { 现金: 200 });
    const { payForRechargeMoney } = CustomerApiSvc;
    const lost = vi
      .spyOn(CustomerApiSvc, 'payForRechargeMoney')
      .mockImplementation(async (form) => {
        if (hasArrived) await payForRechargeMoney(form);
        throw new KZError(NetErrorType.TimeOut, '请求超时');
      });
    await expect(store.submit()).rejects.toThrow('可能已经保存');
    lost.mockRestore();
    await stopElsewhere(accountOf(store, '现金').id);
    expect(store.accounts.stoppedNote).toBeUndefined();
    if (!hasArrived) {
      await expect(store.submit()).rejects.toThrow('“现金”已停用');
      expect(store.accounts.unplaced).toBe(200);
      store.moveMoney(accountOf(store, name));
    }
    expect((await store.submit()).data.payway).toBe(`${name}:200`);
    expect(figures(2, customer).balance).toBe(200);
  },
);

test('who recharges while he owes something pays that first, and gets what the rest brings', async () => {
  post(-2, '2026-01-01', [{ what: 'balance', a: Number(customer.id), num: -400 }]);
  const store = await openRecharge();
  pay(store, { 现金: 300 });
  await store.settled();
  expect([store.paidDebt, store.giftMoney, store.complimentaryCouponEnable]).toEqual([
    300,
    0,
    false,
  ]);
  pay(store, { 现金: 900 });
  await vi.waitFor(() => expect([store.paidDebt, store.giftMoney]).toEqual([400, 50]));
  const { data } = await store.submit();
  expect(figures(2, customer)).toEqual({ balance: 500, gift: 50, score: 100 });
  const edited = await openRecharge(data.val);
  expect(edited.paidDebt).toBe(400);
  pay(edited, { 现金: 500 });
  await vi.waitFor(() => expect(edited.giftMoney).toBe(0));
  await edited.submit();
  expect(figures(2, customer)).toEqual({ balance: 100, gift: 0, score: 0 });
});

test('who recharges while he owes something reads what reaches the tier, and has it by a tap', async () => {
  post(-3, '2026-01-01', [{ what: 'balance', a: Number(customer.id), num: -0.2 }]);
  const store = await openRecharge();
  pay(store, { 现金: 400, 银行卡: 600 });
  const read = () => [store.paidDebt, store.giftMoney, store.moneyForTier];
  await vi.waitFor(() => expect(read()).toEqual([0.2, 50, 1000.2]));
  store.takeMoneyForTier();
  await vi.waitFor(() => expect(read()).toEqual([0.2, 120, 0]));
  await store.submit();
  expect(figures(2, customer)).toMatchObject({ balance: 1000, gift: 120 });
  // Nobody knows how much more he owes than this pays.
  post(-4, '2026-01-01', [{ what: 'balance', a: Number(customer.id), num: -3000 }]);
  const small = await openRecharge();
  pay(small, { 现金: 1000 });
  await small.settled();
  expect([small.paidDebt, small.moneyForTier]).toEqual([1000, 0]);
});
