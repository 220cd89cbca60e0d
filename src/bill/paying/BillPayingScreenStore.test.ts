import { runInAction } from 'mobx';
import { beforeAll, beforeEach, describe, expect, test, vi } from 'vitest';
import { saveParam, tenantOf } from '../../../server/core/params';
import { rows } from '../../../server/core/records/db';
import { addFlows, total } from '../../../server/core/records/ledger';
import { dateText, insert, records, update } from '../../../server/core/records/record';
import { AppAlert } from '../../components/popup/AppAlert';
import { Toast } from '../../components/popup/Toast';
import { minus, plus } from '../../core/numbers/DecimalMath';
import { ParameterSvc } from '../../core/parameters/ParameterSvc';
import { Features } from '../../core/rights/Features';
import { Generals } from '../../core/rights/Generals';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { CustomerApiSvc } from '../../customer/CustomerApiSvc';
import { CustomerQuery } from '../../db/CustomerQuery';
import { GoodsItem } from '../../db/GoodsItem';
import { GoodsSvc } from '../../db/GoodsSvc';
import { KZError } from '../../net/KZError';
import { NetErrorType } from '../../net/NetErrorType';
import { SavedRecordSvc } from '../../net/SavedRecordSvc';
import { netStatus } from '../../platform/netStatus';
import { timers } from '../../platform/timers';
import { BillRecordType } from '../BillRecordType';
import { BillType } from '../BillType';
import { exchangeSale } from '../copyAs/exchangeGoods';
import { BillApiSvc } from '../editor/BillApiSvc';
import type { BillCustomer } from '../editor/BillCustomer';
import { BillDetailItem } from '../editor/BillDetailItem';
import { BillModel } from '../editor/BillModel';
import { BillResult } from '../editor/BillResult';
import type { LoadedBill } from '../editor/LoadedBill';
import { ScanPayGuard } from '../payment/ScanPayGuard';
import { PendingBillSvc } from '../pending/PendingBillSvc';
import { PayMode } from '../StoredPayRules';
import type { EraseModeName } from '../sale/eraseMoney';
import { SaleEditorStore } from '../sale/SaleEditorStore';
import { SaleSuccessStore } from '../success/stores/SaleSuccessStore';
import { ask, openTestShop, removeAll, setParameters, stopElsewhere } from '../testShop';
import { BillPayingScreenStore } from './BillPayingScreenStore';
import { CalculatorChange } from './change/CalculatorChange';
import { giveChange } from './change/giveChange';
import { switchScoreDeduction } from './points/deductScore';
import type { SalePayingStore } from './SalePayingStore';
import type { UsedVoucher } from './vouchers/VerifyCouponsStore';
import { VerifyBillListStore } from './writeOff/VerifyBillListStore';

let store: SaleEditorStore;
let goods: GoodsItem[];
let shirt: GoodsItem;
let customer: BillCustomer;
let page: BillPayingScreenStore;

const alert = vi.spyOn(AppAlert, 'alert').mockReturnValue();
const account = (name: string) => {
  const found = store.accounts.items.find((item) => item.account.name === name);
  if (!found) throw new Error(`No account ${name}`);
  return found;
};

function endow(funds: Partial<Record<'stored' | 'balance' | 'score' | 'gift', number>>) {
  const flows = Object.entries(funds) as [keyof typeof funds, number][];
  addFlows(
    customer.id,
    store.date,
    flows.map(([what, num]) => ({ what, a: customer.id, num: num - total(what, customer.id) })),
  );
}

/** Opens the payment of a shirt for 100.00. */
const open = () => openFor(customer);
const openForNobody = () => openFor();

/** Opens the payment of a sale that was paid in cash. */
async function openSaved() {
  await open();
  await edit(await pay());
  await openAgain();
}

async function edit(id: number) {
  const detail = ask('vx-rofa-getBillFull', { id, isPend: 0 });
  const bill = new BillModel(detail.main);
  runInAction(() => bill.applyDetail(detail));
  await store.loadEditor(bill, 'edit');
  return bill;
}

async function openFor(buyer?: typeof customer) {
  page?.close();
  store.reset();
  if (buyer) await store.buyer.choose(buyer);
  await store.addDetailItem(shirt);
  page = new BillPayingScreenStore({ store, type: BillType.SALE }, () => true);
  await page.refresh();
}

/** The customer has so many shirts already, for 100.00 each. */
async function buyShirts(num: number) {
  await open();
  await store.addDetailItem(shirt, num - 1);
  await page.refresh();
  await pay();
}

async function pay() {
  const paid = await page.onPayingConfirm();
  if (!paid) throw new Error(alert.mock.lastCall?.slice(0, 2).join(': '));
  return paid.data.val as number;
}

beforeAll(async () => {
  store = await openTestShop();
  await stores.commonStore.loadScoreGenerateRules();
  goods = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 5 });
  shirt = GoodsItem.copy(goods[0], { price1: 100 });
  await setParameters({ sales_discount_mode: '3', stored_pay_first: '0' });
});

beforeEach(() => {
  alert.mockClear();
  const name = '付款客户';
  customer = { id: ask('vx-mdm-saveCustomer', { userName: name }).val, name };
});

test('nothing can be paid until the accounts are known', async () => {
  const refresh = vi.spyOn(ScanPayGuard, 'refreshScanPayStatus').mockResolvedValueOnce(false);
  await open();
  expect(page.stage).toBe('closed');
  expect(await page.onPayingConfirm()).toBeUndefined();
  refresh.mockRestore();
  await page.refresh();
  expect(account('现金').value).toBe(100);
});

test('of what is asked beside a lost answer about scan pay nobody hears anything, nor does it count later', async () => {
  const toast = vi.spyOn(Toast, 'show');
  const refresh = vi.spyOn(ScanPayGuard, 'refreshScanPayStatus').mockResolvedValue(false);
  const limit = vi.spyOn(ParameterSvc, 'ofShop');
  limit.mockRejectedValueOnce(new KZError(NetErrorType.UnknownError, 'no network'));
  await open();
  let answerLate: (answer: never) => void = () => undefined;
  const late = new Promise<never>((resolve) => {
    answerLate = resolve;
  });
  limit.mockReturnValueOnce(late);
  await page.refresh();
  expect([page.stage, store.accounts.items, toast.mock.calls]).toEqual(['closed', [], []]);
  refresh.mockRestore();
  limit.mockRestore();
  await page.refresh();
  await vi.waitFor(() => expect(page.wipeZeroLimit).toBe(0));
  answerLate({ data: { favor_money_ceil: '5' } } as never);
  await late;
  expect([page.stage, page.wipeZeroLimit]).toEqual(['ready', 0]);
});

test('one lost answer about scan pay keeps nobody from paying', async () => {
  const lost = new KZError(NetErrorType.UnknownError, '');
  const read = vi.spyOn(ParameterSvc, 'ofTenant').mockRejectedValueOnce(lost);
  await open();
  read.mockRestore();
  expect(page.stage).toBe('ready');
});

test('who comes back from another page hears that scan pay has closed meanwhile', async () => {
  const { tenantParams } = stores.commonStore;
  const setScanPay = (rofa_close_scan_pay: string) =>
    runInAction(() => Object.assign(tenantParams, { rofa_close_scan_pay }));
  await open();
  const known = vi.spyOn(ScanPayGuard, 'refreshScanPayStatus').mockResolvedValue(true);
  page.moveTo(account('扫码收款'));
  page.isFocused = () => false;
  setScanPay('1');
  page.changeFavorMoney('10');
  alert.mockClear();
  page.isFocused = () => true;
  await page.refresh();
  await page.refresh();
  expect(alert.mock.calls.map(([, message]) => message)).toEqual([
    expect.stringContaining('扫码收款暂不可用'),
  ]);
  expect(account('现金').value).toBe(90);
  setScanPay('0');
  known.mockRestore();
});

test('the account that is stopped beside a payment is named, and nothing is booked until another is chosen', async () => {
  await openForNobody();
  const { id } = account('现金').account;
  await stopElsewhere(id);
  expect(alert.mock.lastCall?.[1]).toContain('“现金”已停用');
  alert.mockClear();
  await expect(pay()).rejects.toThrow('“现金”已停用');
  await expect(store.save()).rejects.toThrow('“现金”已停用');
  page.moveTo(account('微信'));
  const wechat = account('微信').account.id;
  const bill = await pay();
  const { payways } = ask('vx-rofa-getBillFull', { id: bill, isPend: 0 });
  expect(payways).toMatchObject([{ accountId: wechat, money: 100 }]);
});

test.each([
  ['银行卡', [40, 60]],
  ['微信', [100, 0]],
])(
  'a tap on %s takes there what a stopped account had, beside what others have',
  async (name, amounts) => {
    await openForNobody();
    page.setAmount(account('现金'), 60);
    page.setAmount(account('微信'), 40);
    await stopElsewhere(account('现金').account.id);
    page.moveTo(account(name));
    expect([account('微信').value, account('银行卡').value]).toEqual(amounts);
    expect(store.accounts.unplaced).toBe(0);
  },
);

test('who pays more than is due reads what of it repays his old debt', async () => {
  endow({ balance: -30 });
  await open();
  page.setAmount(account('微信'), 150);
  expect(store.payTexts).toEqual(['微信 ¥150.00', '归还欠款 ¥30.00', '存入余额 ¥20.00']);
  expect(page.payingStore.overpaidText).toBe('归还欠款 ¥30.00, 存入余额 ¥20.00');
  store.buyer.repayDebt(true);
  page.setAmount(account('微信'), 150);
  expect(page.payingStore.overpaidText).toBe('存入余额 ¥20.00');
});

test('who has paid in advance for an order reads one sum of what he owes', async () => {
  endow({ balance: -420 });
  await open();
  page.close();
  runInAction(() => {
    store.isOrder = true;
  });
  await openAgain();
  page.setAmount(account('现金'), 100);
  await pay();
  runInAction(() => {
    store.isOrder = false;
  });
  await open();
  expect(store.customer?.balance).toBe(-320);
  await vi.waitFor(() => expect(page.payingStore.balanceValue).toContain('欠款 ¥420.00'));
  expect(store.buyer.repayableMoney).toBe(420);
});

test('points fit a fee when it is typed, not at each key of it', async () => {
  endow({ score: 20_000 });
  await setParameters({ sale_bill_score_mode: '{"mode":"0","scoreGrades":[]}' });
  await open();
  page.changeOtherCost('50');
  switchScoreDeduction(store, true);
  for (const typed of [6, 60]) page.typeOtherCost(typed);
  page.otherCostTyped();
  expect([store.scorePayment.paid.money, page.payingStore.dueMoney]).toEqual([150, 10]);
});

test('a tap moves the amount, a discount stays there, and what is typed isn’t overwritten', async () => {
  endow({ stored: 30 });
  await open();
  page.moveTo(account('微信'));
  page.changeFavorMoney('10');
  expect(account('微信').value).toBe(90);
  page.setAmount(account('微信'), 50);
  page.setAmount(account('现金'), 40);
  page.moveTo(account('支付宝'));
  page.changeOtherCost('0');
  expect([account('微信').value, account('现金').value]).toEqual([50, 40]);
  page.changeOtherCost('abc');
  page.changeOtherCost('12.345');
  expect([store.otherCost, account('微信').value, account('现金').value]).toEqual([12.35, 50, 40]);

  page.fillStoredMoney(store.storedPayment.models[0]);
  expect([store.storedMoney, account('微信').value, account('现金').value]).toEqual([
    12.35, 50, 40,
  ]);
});

test('what his own money leaves open moves from one account to another by a tap, too', async () => {
  endow({ stored: 30 });
  await open();
  page.fillStoredMoney(store.storedPayment.models[0]);
  page.moveTo(account('微信'));
  expect([store.storedMoney, account('微信').value, account('现金').value]).toEqual([30, 70, 0]);
});

test.each([
  ['points pay in whole steps', { mode: '0', scoreGrades: [] }, 250, 2, 200],
  [
    'the best grade that the points reach',
    {
      mode: '1',
      scoreGrades: [
        { money: 5, score: 100 },
        { money: 20, score: 900 },
        { money: 10, score: 200 },
      ],
    },
    500,
    10,
    200,
  ],
  ['less than a step leaves the switch off', { mode: '0', scoreGrades: [] }, 99, 0, 0],
])('%s', async (_reason, rule, score, money, spent) => {
  endow({ score });
  await setParameters({ sale_bill_score_mode: JSON.stringify(rule) });
  await open();
  switchScoreDeduction(store, true);
  expect(store.scorePayment.paid).toEqual({ money, score: spent });
});

test('a bill that was paid with points keeps none of them when it is paid later after all', async () => {
  endow({ score: 250 });
  await setParameters({ sale_bill_score_mode: '{"mode":"0","scoreGrades":[]}' });
  await open();
  switchScoreDeduction(store, true);
  await change(await pay());
  await page.refresh();
  page.clear();
  await pay();
  expect([total('score', customer.id), total('balance', customer.id)]).toEqual([350, -100]);
});

/** Opens a saved sale to change it. */
async function change(id: number) {
  const detail = ask('vx-rofa-getBillFull', { id, isPend: 0 });
  const bill = new BillModel(detail.main);
  runInAction(() => bill.applyDetail(detail));
  page.close();
  await store.loadEditor(bill, 'edit');
  page = new BillPayingScreenStore({ store, type: BillType.SALE }, () => true);
}

test('what was paid for goods that a changed sale no longer has goes back or becomes credit, as somebody answers', async () => {
  let choice = '';
  alert.mockImplementation((_title, _message, buttons) =>
    buttons?.find(({ text }) => text?.startsWith(choice))?.onPress?.(),
  );
  await open();
  const wechat = account('微信').account.id;
  const before = total('account', wechat);
  page.setAmount(account('微信'), 150);
  const id = await pay();
  await change(id);
  await page.refresh();
  await pay();
  // That he has 50 to his credit is nothing new.
  expect([alert.mock.calls.length, total('balance', customer.id)]).toEqual([0, 50]);

  const changeTo = async (discount: number, answer: string) => {
    choice = answer;
    store.reset();
    await change(id);
    runInAction(() => store.detailItems[0].updateDiscount(discount));
    await page.refresh();
    const paid = await page.onPayingConfirm();
    return [Boolean(paid), total('account', wechat) - before, total('balance', customer.id)];
  };
  expect(await changeTo(0.7, '取消')).toEqual([false, 150, 50]);
  expect(alert.mock.lastCall?.[1]).toContain('¥30.00');
  expect(await changeTo(0.7, '确认退款 ¥30.00')).toEqual([true, 120, 50]);
  expect(await changeTo(0.6, '存入余额')).toEqual([true, 120, 60]);
  alert.mockReset().mockReturnValue();
});

test('nobody gets credit by a changed sale without a word, be it by a voucher or because another had paid too much', async () => {
  await open();
  page.setAmount(account('微信'), 150);
  const id = await pay();
  await change(id);
  await page.refresh();
  page.setPlatformCoupons([{ coupon: { dealMarketPrice: 20 }, useCount: 1 } as UsedVoucher]);
  pressNext('取消');
  expect(await page.onPayingConfirm()).toBeUndefined();
  expect(alert.mock.lastCall?.[1]).toContain('¥20.00');
  store.reset();
  await change(id);
  const [, other] = await CustomerQuery.getCustomerItems();
  await store.buyer.choose({ id: other.id, name: other.userName });
  await page.refresh();
  pressNext('取消');
  expect(await page.onPayingConfirm()).toBeUndefined();
  expect(alert.mock.lastCall?.[1]).toContain('¥50.00');
});

test.each([
  ['somebody unknown gets it', undefined, { kept: 100, credit: 0, given: 50 }],
  ['a customer gets it', '找零', { kept: 100, credit: 0, given: 50 }],
  ['a customer leaves it with the shop', '存入余额', { kept: 150, credit: 50, given: 0 }],
  [
    'a customer pays an old debt with it',
    '归还欠款 ¥30.00, 存入余额 ¥20.00',
    { kept: 150, credit: 20, given: 0 },
    30,
  ],
])('notes for more than is due are change: %s', async (_who, choice, expected, debt = 0) => {
  endow({ balance: -debt });
  alert.mockImplementation((_title, _message, buttons) =>
    buttons?.find(({ text }) => choice && text?.startsWith(choice))?.onPress?.(),
  );
  if (choice) await open();
  else await openForNobody();
  const { id } = account('现金').account;
  const before = total('account', id);
  page.setAmount(account('现金'), 150);
  expect(page.change).toBe(50);
  const paid = await page.onPayingConfirm();
  alert.mockReset().mockReturnValue();
  const credit = total('balance', customer.id);
  expect([total('account', id) - before, credit, paid?.data.change]).toEqual(
    Object.values(expected),
  );
});

test('notes that are counted pay what the page asks of them: the rest comes from his own money', async () => {
  await open();
  endow({ stored: 100 });
  await store.buyer.load();
  page.setAmount(account('现金'), 30);
  expect([store.storedMoney, page.handedOver]).toEqual([70, 100]);
  const count = vi.spyOn(CalculatorChange, 'show').mockReturnValue();
  giveChange(page, account('现金'), () => undefined);
  expect(count.mock.lastCall?.[0].value).toBe(30);
});

test('who got back too much of a return that he partly owed keeps it when that is saved again', async () => {
  await open();
  page.setAmount(account('现金'), 60);
  await pay();
  await open();
  await payAfter(() => store.addDetailItem(shirt, -2));
  page.setAmount(account('现金'), 70);
  pressNext('确定');
  await edit(await pay());
  await openAgain();
  expect([store.endedDebt, account('现金').value]).toEqual([40, 70]);
  // Somebody has agreed to it already.
  await pay();
  expect(total('balance', customer.id)).toBe(-10);
});

test('change is given once somebody has counted it, not when he looks at it', async () => {
  await open();
  page.setAmount(account('现金'), 150);
  const count = vi.spyOn(CalculatorChange, 'show').mockReturnValue();
  giveChange(page, account('现金'), () => undefined);
  const shown = count.mock.lastCall?.[0];
  expect([shown?.value, shown?.given, page.change]).toEqual([100, 150, 50]);
  shown?.onFinishPayment(50);
  expect([account('现金').value, page.change]).toEqual([100, 0]);
});

test.each(['pays by phone after all', 'goes back to the goods first'])(
  'no change is told of to somebody who %s',
  async (way) => {
    await openForNobody();
    page.setAmount(account('现金'), 150);
    page.keepCashDue();
    expect(store.accounts.change).toBe(50);
    if (way === 'goes back to the goods first') {
      page.close();
      page = new BillPayingScreenStore({ store, type: BillType.SALE }, () => true);
      await page.refresh();
    }
    page.moveTo(account('微信'));
    const paid = await page.onPayingConfirm();
    expect([paid?.isPaid, paid?.data.change]).toEqual([true, 0]);
  },
);

test('what is typed nowhere comes off her own money, and is told until somebody says so himself', async () => {
  await open();
  endow({ stored: 300 });
  await store.buyer.load();
  page.setAmount(account('现金'), 60);
  expect(store.accounts.fromPurse).toBe(40);
  page.fillStoredMoney(ownMoney());
  expect(store.accounts.fromPurse).toBe(0);
});

const ownMoney = () => store.storedPayment.models[0];

test.each<[string, number, () => unknown, number]>([
  ['own money pays all', 300, () => page.fillStoredMoney(ownMoney()), 0],
  ['own money pays a part', 30, () => page.fillStoredMoney(ownMoney()), 80],
  ['own money is typed', 300, () => page.payStored(ownMoney(), 100), 0],
  ['another way is typed', 0, () => page.setAmount(account('微信'), 100), 0],
  ['nobody pays now', 0, () => page.clear(), 0],
])('of 150 in notes, for 100, where %s after all', async (_deed, stored, pays, change) => {
  await open();
  endow({ stored });
  await store.buyer.load();
  page.setAmount(account('现金'), 150);
  page.keepCashDue();
  pays();
  page.keepCashDue();
  const paid = await page.onPayingConfirm();
  expect([paid?.isPaid, paid?.data.change]).toEqual([true, change]);
});

test.each([
  ['whose change was told', () => page.keepCashDue()],
  ['that stand on the account', () => undefined],
])('a discount after the notes %s is change, too', async (_which, tell) => {
  await openForNobody();
  page.setAmount(account('现金'), 150);
  tell();
  page.changeFavorMoney('10');
  const { id } = account('现金').account;
  const before = total('account', id);
  const paid = await page.onPayingConfirm();
  expect([paid?.data.change, total('account', id) - before]).toEqual([60, 90]);
});

test('who leaves the payment to add a piece finds all that belongs to the sale again', async () => {
  await openFor(customer);
  const vouchers = [{ useCount: 1, coupon: { dealMarketPrice: 20 } }] as never[];
  page.changeOtherCost('15');
  page.changeFavorMoney('3');
  page.setPlatformCoupons(vouchers);
  store.generateScore = false;
  const entered = () => [
    store.otherCost,
    store.favorMoney,
    store.generateScore,
    store.vouchers.worth,
  ];
  expect([...entered(), store.totalMoney]).toEqual([15, 3, false, 20, 112]);

  page.close();
  await store.addDetailItem(shirt);
  page = new BillPayingScreenStore({ store, type: BillType.SALE }, () => true);
  await page.refresh();
  expect([...entered(), store.totalMoney]).toEqual([15, 3, false, 20, 212]);
  page.close();
  store.reset();
  expect(entered()).toEqual([0, 0, true, 0]);
});

/** Leaves the payment, changes the bill and opens the payment again. */
async function payAfter(change: () => unknown) {
  page.close();
  await change();
  page = new BillPayingScreenStore({ store, type: BillType.SALE }, () => true);
  await page.refresh();
}

test('scan pay that closes while a piece is added leaves its money to another account', async () => {
  const { unitId, shopId, userId } = stores.commonStore;
  const session = { unitId, shopId, userId, id: '', isBoss: true, origin: '' };
  const close = (value: string) =>
    saveParam('tenant', tenantOf(session), 'rofa_close_scan_pay', value, session);
  await openForNobody();
  page.moveTo(account('扫码收款'));
  await payAfter(() => close('1'));
  close('0');
  expect([account('扫码收款').value, account('现金').value]).toEqual([0, 100]);
  expect(alert.mock.lastCall?.[1]).toBe(ScanPayGuard.SCAN_PAY_UNAVAILABLE);
  await ScanPayGuard.refreshScanPayStatus();
});

test('money of an account that was stopped is still said to wait when somebody comes back to the payment', async () => {
  const { val: id } = ask('vx-fin-simple-acct-save', { name: '小钱箱', acctType: 12, chanId: 0 });
  await stores.accountsStore.refresh();
  await openForNobody();
  page.setAmount(account('小钱箱'), 40);
  await stopElsewhere(id);
  await payAfter(() => undefined);
  expect(await page.onPayingConfirm()).toBeUndefined();
  expect(alert.mock.lastCall?.[1]).toContain('待分配金额：¥40.00');
});

test.each([
  [{ 微信: 100 }, [['微信', 98]]],
  [
    { 微信: 30, 支付宝: 70 },
    [
      ['微信', 28],
      ['支付宝', 70],
    ],
  ],
])(
  'what is let off after %o was typed is taken off with a tap, where nobody gives change',
  async (typed, expected) => {
    await openForNobody();
    for (const [name, amount] of Object.entries(typed)) page.setAmount(account(name), amount);
    page.changeFavorMoney('2');
    pressNext('确认收款 ¥98.00');
    const paid = await page.onPayingConfirm();
    const { payways } = ask('vx-rofa-getBillFull', { id: paid?.data.val, isPend: 0 });
    const names = stores.accountsStore.availableAccounts;
    expect(
      payways.map(({ accountId, money }: { accountId: number; money: number }) => [
        names.find(({ id }) => id === accountId)?.name,
        money,
      ]),
    ).toEqual(expected);
  },
);

test('a deposit that is typed on one account brings nothing on another', async () => {
  await openFor(customer);
  page.close();
  runInAction(() => {
    store.isOrder = true;
  });
  await payAfter(() => undefined);
  page.setAmount(account('微信'), 30);
  expect(store.payTexts).toEqual(['微信 ¥30.00', '待付 ¥70.00']);
  await payAfter(() => store.addDetailItem(shirt));
  expect(store.payTexts).toEqual(['微信 ¥30.00', '待付 ¥170.00']);
  page.moveTo(account('现金'));
  const count = vi.spyOn(CalculatorChange, 'show').mockReturnValue();
  giveChange(page, account('现金'), () => undefined);
  expect(count.mock.lastCall?.[0].value).toBe(30);
  runInAction(() => {
    store.isOrder = false;
  });
});

test('a fee that the customer was to pay isn’t paid to him when goods come back after all', async () => {
  await buyShirts(2);
  await open();
  page.changeOtherCost('15');
  page.changeFavorMoney('3');
  await payAfter(() => store.addDetailItem(shirt, -2));
  expect([store.isReturn, store.otherCost, store.favorMoney, store.totalMoney]).toEqual([
    true,
    0,
    0,
    100,
  ]);
  page.changeOtherCost('5');
  await payAfter(() => undefined);
  expect(store.totalMoney).toBe(105);
});

test('who lets nothing off where the shop wipes change off needs to say so once', async () => {
  const rule = JSON.stringify({ enable: true, rule: 1 });
  await setParameters({ rofa_sales_auto_favor_config: rule });
  await open();
  runInAction(() => {
    store.detailItems[0].realPrice = 103.5;
  });
  await payAfter(() => undefined);
  expect(store.favorMoney).toBeGreaterThan(0);
  page.changeFavorMoney('0');
  await payAfter(() => undefined);
  expect([store.favorMoney, store.totalMoney]).toEqual([0, 103.5]);
  await setParameters({ rofa_sales_auto_favor_config: '' });
});

const putAside = async () => {
  const { val } = (await store.suspend()).data;
  store.reset();
  await store.loadEditor(await PendingBillSvc.load(val), 'pending');
};
const saveIt = async () => void (await edit(await pay()));

test.each([
  ['put aside, what the shop’s rule wipes off follows the goods', putAside, undefined, 7],
  ['put aside, what somebody has typed stays', putAside, '13.5', 13.5],
  ['saved, what the shop’s rule wipes off follows the goods', saveIt, undefined, 7],
  ['saved, what somebody has typed stays', saveIt, '13.5', 13.5],
  ['saved to the cent, it stays so', saveIt, '0', 0],
])('where a sale was %s', async (_name, leave, typed, then) => {
  const rule = JSON.stringify({ enable: true, rule: 1 });
  await setParameters({ rofa_sales_auto_favor_config: rule });
  await open();
  const cost = (price: number) =>
    runInAction(() => {
      store.detailItems[0].realPrice = price;
    });
  cost(103.5);
  await payAfter(() => undefined);
  if (typed) page.changeFavorMoney(typed);
  const { favorMoney } = store;
  page.close();
  await leave();
  expect(store.favorMoney).toBe(favorMoney);
  cost(107);
  await payAfter(() => undefined);
  expect(store.favorMoney).toBe(then);
  await setParameters({ rofa_sales_auto_favor_config: '' });
});

test.each<[EraseModeName, number | undefined, due: number, withAnother: number]>([
  ['eraseDecimal', undefined, 96, 196],
  ['eraseUnit', undefined, 90, 190],
  ['eraseTo', 95, 95, 195],
  ['eraseTo', 100, 96.32, 196.32],
  ['eraseCustom', 3, 93.32, 193.32],
  ['noErase', undefined, 96.32, 196.32],
])(
  'what %s %s means holds at the price that the customer’s name brings',
  async (mode, typed, due, withAnother) => {
    await openForNobody();
    const cost = (price: number) =>
      runInAction(() => {
        store.detailItems[0].realPrice = price;
      });
    cost(103.57);
    page.eraseMoney(mode, typed);
    // The page of the goods says it before the payment does.
    const says = (money: number) => {
      if (store.favorMoney) expect(store.favor.agreedMoney).toBe(money);
    };
    await payAfter(() => {
      cost(96.32);
      says(due);
    });
    expect(store.totalMoney).toBe(due);
    await payAfter(async () => {
      await store.addDetailItem(GoodsItem.copy(goods[1], { price1: 100 }));
      says(withAnother);
    });
    expect(store.totalMoney).toBe(withAnother);
  },
);

test('“170 will do” is what comes now, with an old debt that is repaid and beside a voucher', async () => {
  endow({ balance: -83.5 });
  await open();
  runInAction(() => store.buyer.repayDebt(true));
  expect([page.takeOnly(184), page.takeOnly(60)]).toEqual([
    '请输入不大于¥183.50的数值',
    '请输入不小于¥83.50的数值',
  ]);
  expect(page.takeOnly(170)).toBeUndefined();
  expect([page.handedOver, store.favorMoney]).toEqual([170, 13.5]);
  page.eraseMoney('eraseUnit');
  await openAgain();
  expect(page.handedOver).toBe(180);
  await pay();
  expect(total('balance', customer.id)).toBe(0);

  await openForNobody();
  page.setPlatformCoupons([{ coupon: { dealMarketPrice: 20 }, useCount: 1 } as UsedVoucher]);
  page.eraseMoney('eraseTo', 75);
  expect(page.handedOver).toBe(75);
});

test.each([
  ['a debt is due whole', 20, 0, 70, '请输入不小于¥83.50的数值', 163.5],
  ['it pays more where less is let off', 80, 30, 90, undefined, 90],
  ['more isn’t due than what it leaves', 150, 30, 90, '请输入不大于¥83.50的数值', 83.5],
])(
  'with a debt and a voucher, the sum that will do is what comes: %s',
  async (_reason, worth, off, typed, refusal, due) => {
    endow({ balance: -83.5 });
    await open();
    runInAction(() => store.buyer.repayDebt(true));
    page.changeFavorMoney(String(off));
    page.setPlatformCoupons([{ coupon: { dealMarketPrice: worth }, useCount: 1 } as UsedVoucher]);
    expect([page.takeOnly(typed), page.handedOver]).toEqual([refusal, due]);
  },
);

test('the end of a sum with an old debt is let off no more than the goods cost by then', async () => {
  endow({ balance: -83.5 });
  await open();
  runInAction(() => store.buyer.repayDebt(true));
  page.eraseMoney('eraseUnit');
  await payAfter(() => {
    runInAction(() => {
      store.detailItems[0].realPrice = 4;
    });
  });
  expect([store.totalMoney, page.handedOver]).toEqual([0, 83.5]);
});

test.each([
  ['less', 80, 80],
  ['more', 110, 95],
])(
  'a return for which 95 were agreed brings no more than that, and all of what it is worth, when that is %s',
  async (_what, price, due) => {
    await openForNobody();
    const cost = (realPrice: number) =>
      runInAction(() => {
        store.detailItems[0].realPrice = realPrice;
      });
    await payAfter(async () => {
      store.deleteDetailItem(store.detailItems[0].key);
      await store.addDetailItem(shirt, -1);
    });
    cost(100);
    page.eraseMoney('eraseTo', 95);
    expect(store.totalMoney).toBe(95);
    await payAfter(() => cost(price));
    expect([store.isReturn, store.totalMoney]).toEqual([true, due]);
  },
);

test('who may not add to a return leaves it what it was when he corrects it', async () => {
  await openForNobody();
  await payAfter(() => store.addDetailItem(shirt, -2));
  page.changeOtherCost('5');
  const { totalMoney } = store;
  const id = await pay();
  const saved = ask('vx-rofa-getBillFull', { id });
  const bill = new BillModel(saved.main);
  bill.applyDetail(saved);
  await store.loadEditor(bill, 'edit');
  const has = vi.spyOn(PermissionSvc, 'hasPermission').mockReturnValue(false);
  await payAfter(() => undefined);
  has.mockRestore();
  expect([store.otherCost, store.totalMoney]).toEqual([5, totalMoney]);
});

test('vouchers and "no points" go with the customer, and stay where one is only named', async () => {
  const [, other] = await CustomerQuery.getCustomerItems();
  const vouchers = [{ useCount: 1, coupon: { dealMarketPrice: 20 } }] as never[];
  const kept = () => [store.vouchers.worth, store.generateScore, store.otherCost];
  await openForNobody();
  page.changeOtherCost('15');
  page.setPlatformCoupons(vouchers);
  await payAfter(() => store.buyer.choose(customer));
  store.generateScore = false;
  expect(kept()).toEqual([20, false, 15]);
  await payAfter(() => store.buyer.choose({ id: other.id, name: other.userName }));
  expect(kept()).toEqual([0, true, 15]);
});

test('money of a changed sale of yesterday moves on the day that the cashier names', async () => {
  let id = 0;
  const moved = (day: string) =>
    rows<{ num: number }>(
      "SELECT num FROM flow WHERE what = 'account' AND a = ? AND proDate = ?",
      id,
      day,
    ).reduce((sum, { num }) => plus(sum, num), 0);
  const yesterday = dateText(new Date(Date.now() - 86_400_000));
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() - 86_400_000 });
  await openForNobody();
  id = account('现金').account.id;
  const sale = await pay();
  vi.useRealTimers();
  const before = [moved(yesterday), moved(dateText())];
  for (const [answer, expected] of [
    ['今天收付', [0, -30]],
    ['当天记错了', [30, -30]],
  ] as const) {
    await change(sale);
    const price = expected[0] ? 1 : 0.7;
    runInAction(() => store.detailItems[0].updateDiscount(price));
    await page.refresh();
    page.setAmount(account('现金'), price * 100);
    alert.mockImplementation((_title, _message, buttons) =>
      buttons?.find(({ text }) => text === answer)?.onPress?.(),
    );
    await pay();
    alert.mockReset().mockReturnValue();
    expect([moved(yesterday) - before[0], moved(dateText()) - before[1]]).toEqual(expected);
  }
});

test('who may not cancel sales reads before the save that somebody else has to give money back', async () => {
  await openForNobody();
  await change(await pay());
  await page.refresh();
  const may = vi
    .spyOn(PermissionSvc, 'hasPermission')
    .mockImplementation((right) => right !== Features.sale.invalidate);
  const warned = [page.needsColleague];
  runInAction(() => store.detailItems[0].updateDiscount(0.7));
  await page.refresh();
  page.setAmount(account('现金'), 70);
  warned.push(page.needsColleague);
  may.mockRestore();
  expect([...warned, page.needsColleague]).toEqual([false, true, false]);
});

test('so he does where a customer is named afterwards for whom the goods are cheaper', async () => {
  await openForNobody();
  await change(await pay());
  const [{ id, userName: name }] = await CustomerQuery.getCustomerItems();
  await store.buyer.choose({ id, name });
  await page.refresh();
  const may = vi
    .spyOn(PermissionSvc, 'hasPermission')
    .mockImplementation((right) => right !== Features.sale.invalidate);
  const warned = [page.needsColleague];
  runInAction(() => store.detailItems[0].updateDiscount(0.9));
  await page.refresh();
  page.setAmount(account('现金'), 100);
  warned.push(page.needsColleague);
  may.mockRestore();
  expect(warned).toEqual([false, true]);
});

test('what was the former customer’s own pays nothing for the one who gets his bill', async () => {
  endow({ stored: 30 });
  await open();
  page.fillStoredMoney(store.storedPayment.models[0]);
  await change(await pay());
  expect(page.payingStore.paidBefore).toBe(100);
  const [, next] = await CustomerQuery.getCustomerItems();
  await payAfter(() => store.buyer.choose({ id: next.id, name: next.userName }));
  page.setAmount(account('现金'), 100);
  const { paidBefore, takenMoney } = page.payingStore;
  expect([paidBefore, takenMoney]).toEqual([70, 30]);
  const may = vi
    .spyOn(PermissionSvc, 'hasPermission')
    .mockImplementation((right) => right !== Features.sale.invalidate);
  const warned = [page.needsColleague];
  page.setAmount(account('现金'), 70);
  warned.push(page.needsColleague);
  may.mockRestore();
  expect(warned).toEqual([false, true]);
});

test('what somebody without a name has paid of his sale stands there again once the bill has his name', async () => {
  await openForNobody();
  page.setAmount(account('现金'), 60);
  alert.mockImplementationOnce((_title, _message, buttons) =>
    buttons?.find(({ text }) => text === '返回修改')?.onPress?.(),
  );
  expect(await page.onPayingConfirm()).toBeUndefined();
  await payAfter(() => store.buyer.choose(customer));
  expect([account('现金').value, page.payingStore.owe]).toEqual([60, 40]);
});

test('points that the former customer paid with aren’t taken from the next one, however often he comes to pay', async () => {
  endow({ score: 250 });
  await setParameters({ sale_bill_score_mode: '{"mode":"0","scoreGrades":[]}' });
  await open();
  switchScoreDeduction(store, true);
  await change(await pay());
  const [, next] = await CustomerQuery.getCustomerItems();
  await payAfter(() => store.buyer.choose({ id: next.id, name: next.userName }));
  await payAfter(() => undefined);
  expect(store.scorePayment.paid).toEqual({ money: 0, score: 0 });
});

test('points pay what they paid of a changed sale once its customer is chosen again', async () => {
  endow({ score: 250 });
  await open();
  switchScoreDeduction(store, true);
  const { paid } = store.scorePayment;
  await change(await pay());
  const [, next] = await CustomerQuery.getCustomerItems();
  await store.buyer.choose({ id: next.id, name: next.userName });
  await store.buyer.choose(customer);
  await page.refresh();
  expect(paid.money).toBeGreaterThan(0);
  expect(store.scorePayment.paid).toEqual(paid);
});

test('points that paid a sale pay nothing once more comes back on it', async () => {
  endow({ score: 250 });
  await open();
  switchScoreDeduction(store, true);
  await change(await pay());
  await store.addDetailItem(shirt, -3);
  await page.refresh();
  expect(store.scorePayment.paid.money).toBe(0);
  await pay();
});

test('what a changed sale of somebody unknown costs more is paid with the button, as the rest was', async () => {
  await openForNobody();
  page.moveTo(account('微信'));
  await change(await pay());
  await store.addDetailItem(shirt);
  await page.refresh();
  const { paidBefore, takenMoney } = page.payingStore;
  expect([paidBefore, takenMoney, page.payingStore.owe]).toEqual([100, 100, 0]);
  expect([account('微信').value, account('现金').value]).toEqual([200, 0]);
  await pay();
});

interface Correction {
  /** Whether the sale is somebody's. */
  isKnown?: boolean;
  paid: Record<string, number>;
  /** What one more shirt, or a lower price, adds to the 100.00. */
  added: number;
  taps: string[];
  handedOver: number;
  onAccounts: Record<string, number>;
}

test.each<[string, Correction]>([
  [
    'cheaper, which goes back by card',
    {
      paid: { 现金: 100 },
      added: -15,
      taps: ['银行卡'],
      handedOver: -15,
      onAccounts: { 现金: 100, 银行卡: -15 },
    },
  ],
  [
    'cheaper, which goes back by card, tapped twice',
    {
      paid: { 现金: 100 },
      added: -15,
      taps: ['银行卡', '银行卡'],
      handedOver: -15,
      onAccounts: { 现金: 100, 银行卡: -15 },
    },
  ],
  [
    'cheaper, of somebody unknown',
    {
      paid: { 现金: 0, 银行卡: 100 },
      added: -15,
      taps: [],
      handedOver: -15,
      onAccounts: { 银行卡: 85 },
    },
  ],
  [
    'cheaper, of somebody unknown who paid in two ways',
    {
      paid: { 现金: 10, 银行卡: 90 },
      added: -15,
      taps: [],
      handedOver: -15,
      onAccounts: { 现金: 10, 银行卡: 75 },
    },
  ],
  [
    'cheaper, of a customer, which goes back by card',
    {
      isKnown: true,
      paid: { 现金: 100 },
      added: -15,
      taps: ['银行卡'],
      handedOver: -15,
      onAccounts: { 现金: 100, 银行卡: -15 },
    },
  ],
  [
    'cheaper, of a customer',
    {
      isKnown: true,
      paid: { 现金: 100 },
      added: -15,
      taps: ['现金'],
      handedOver: -15,
      onAccounts: { 现金: 85 },
    },
  ],
  [
    'cheaper, paid in two ways',
    {
      isKnown: true,
      paid: { 现金: 60, 银行卡: 40 },
      added: -15,
      taps: ['银行卡'],
      handedOver: -15,
      onAccounts: { 现金: 60, 银行卡: 25 },
    },
  ],
  [
    'not paid in two ways, but in one',
    {
      paid: { 现金: 60, 银行卡: 40 },
      added: 0,
      taps: ['银行卡'],
      handedOver: 0,
      onAccounts: { 银行卡: 100 },
    },
  ],
  [
    'dearer, of a customer',
    {
      isKnown: true,
      paid: { 现金: 100 },
      added: 20,
      taps: ['现金'],
      handedOver: 20,
      onAccounts: { 现金: 120 },
    },
  ],
  [
    'owed in part until now',
    {
      isKnown: true,
      paid: { 现金: 60, 银行卡: 0 },
      added: 0,
      taps: ['银行卡'],
      handedOver: 40,
      onAccounts: { 现金: 60, 银行卡: 40 },
    },
  ],
  [
    'dearer, which is paid by card',
    {
      isKnown: true,
      paid: { 现金: 100 },
      added: 20,
      taps: ['银行卡'],
      handedOver: 20,
      onAccounts: { 现金: 100, 银行卡: 20 },
    },
  ],
  [
    'dearer, which is paid by card, tapped twice',
    {
      isKnown: true,
      paid: { 现金: 100 },
      added: 20,
      taps: ['银行卡', '银行卡'],
      handedOver: 20,
      onAccounts: { 现金: 100, 银行卡: 20 },
    },
  ],
  [
    'dearer, which is paid in cash, as a half of it was',
    {
      paid: { 现金: 50, 银行卡: 50 },
      added: 20,
      taps: ['现金'],
      handedOver: 20,
      onAccounts: { 现金: 70, 银行卡: 50 },
    },
  ],
])('taps settle a paid sale that was %s', async (_what, correction) => {
  const { isKnown, paid, added, taps, handedOver, onAccounts } = correction;
  await (isKnown ? open() : openForNobody());
  for (const [name, money] of Object.entries(paid)) page.setAmount(account(name), money);
  await change(await pay());
  runInAction(() => {
    store.otherCost = Math.max(0, added);
    store.favorMoney = Math.max(0, -added);
  });
  await page.refresh();
  for (const name of taps) page.moveTo(account(name));
  const expectSettled = () => {
    const filled = store.accounts.filled.map((item) => [item.account.name, item.value]);
    expect([Object.fromEntries(filled), page.payingStore.owe]).toEqual([onAccounts, 0]);
    expect(page.handedOver).toBe(handedOver);
  };
  expectSettled();
  // One step back, and on again.
  await payAfter(() => undefined);
  expectSettled();
  alert.mockClear();
  await pay();
  const isSent = handedOver < 0 && (onAccounts.银行卡 ?? 0) < (paid.银行卡 ?? 0);
  const told = isSent ? [[t('hint'), '请自己转给顾客 ¥15.00']] : [];
  expect(alert.mock.calls).toEqual(told);
});

test('what comes to a saved sale for which somebody paid less than it says is open, as the rest of it is', async () => {
  await openSaved();
  page.setAmount(account('现金'), 20);
  await payAfter(() => undefined);
  expect([account('现金').value, page.payingStore.owe]).toEqual([20, 80]);
  await payAfter(() => store.addDetailItem(shirt));
  expect([account('现金').value, page.payingStore.owe]).toEqual([20, 180]);
  page.clear();
  await payAfter(() => undefined);
  expect([account('现金').value, page.payingStore.owe]).toEqual([0, 200]);
});

test('whoever pays a saved sale by scanning after all is charged no more than it costs by then', async () => {
  await openSaved();
  page.moveTo(account('扫码收款'));
  page.changeFavorMoney('2');
  expect([account('扫码收款').value, page.payingStore.owe]).toEqual([98, 0]);
});

test('an old debt that is repaid with a saved sale stays so, whatever else is typed', async () => {
  await openSaved();
  endow({ balance: -40 });
  await store.buyer.load();
  page.moveTo(account('微信'));
  store.buyer.repayDebt(true);
  page.changeFavorMoney('2');
  await payAfter(() => undefined);
  expect([account('微信').value, page.payingStore.owe]).toEqual([138, 0]);
});

const tapStored = () => page.fillStoredMoney(page.customPayModels[0]);
const typeStored = () => page.payStored(page.customPayModels[0], 30);
const typeNotes = (money: number) => () => page.setAmount(account('现金'), money);

test.each([
  ['a tap on stored money', [typeNotes(100), tapStored], [100, 30, 30]],
  ['stored money that is typed', [typeNotes(80), typeStored], [80, 30, 10]],
  ['notes that are typed after a tap', [tapStored, typeNotes(100)], [100, 30, 30]],
  ['notes that are typed last', [typeStored, typeNotes(80)], [80, 30, 10]],
  ['a tap for what is open', [typeNotes(80), tapStored], [80, 20, 0]],
])('notes and stored money both stay, and change goes back: %s', async (_last, steps, said) => {
  await open();
  endow({ stored: 30 });
  await store.buyer.load();
  for (const step of steps) step();
  expect([account('现金').value, store.storedMoney, page.change]).toEqual(said);
});

test.each([
  ['that paid all of it leaves open', 100, [100, 0, 100]],
  ['that paid a part of it leaves to the usual account', 30, [30, 170, 0]],
])('what comes to a sale after stored money %s', async (_how, stored, said) => {
  await open();
  endow({ stored });
  await store.buyer.load();
  tapStored();
  await payAfter(() => store.addDetailItem(shirt));
  expect([store.storedMoney, account('现金').value, page.payingStore.owe]).toEqual(said);
});

test.each([
  ['is taken up again', () => payAfter(() => store.buyer.load())],
  [
    'is refused for it',
    async () => {
      expect(await page.onPayingConfirm()).toBeUndefined();
      await vi.waitFor(() => expect(store.storedMoney).toBe(60));
    },
  ],
])(
  'what a customer has spent elsewhere of the money for all of a sale is open when it %s',
  async (_when, goOn) => {
    await open();
    endow({ stored: 100 });
    await store.buyer.load();
    tapStored();
    endow({ stored: 60 });
    await goOn();
    const paid = () => [store.storedMoney, account('现金').value, page.payingStore.owe];
    expect(paid()).toEqual([60, 0, 40]);
    page.moveTo(account('现金'));
    expect(paid()).toEqual([60, 40, 0]);
  },
);

test('what a customer pays of it with his own money after all, a step back later, leaves the rest to the usual account', async () => {
  await open();
  endow({ stored: 300 });
  await store.buyer.load();
  tapStored();
  await payAfter(() => undefined);
  typeStored();
  expect([store.storedMoney, account('现金').value]).toEqual([30, 70]);
});

test('money that was spent elsewhere leaves the next sale as it is, however late the till hears of it', async () => {
  await open();
  endow({ stored: 100 });
  await store.buyer.load();
  tapStored();
  endow({ stored: 60 });
  const { fetchScoreAndBalance } = CustomerApiSvc;
  let answer: () => void = () => undefined;
  const line = new Promise<void>((resolve) => {
    answer = resolve;
  });
  const figures = vi
    .spyOn(CustomerApiSvc, 'fetchScoreAndBalance')
    .mockImplementation((form) => line.then(() => fetchScoreAndBalance(form)));
  expect(await page.onPayingConfirm()).toBeUndefined();
  page.close();
  store.reset();
  await store.addDetailItem(shirt);
  answer();
  await figures.mock.results[0].value;
  await new Promise((resolve) => setTimeout(resolve));
  figures.mockRestore();
  await openAgain();
  expect(account('现金').value).toBe(100);
});

test('another customer than the one whose money was to pay all pays as usual', async () => {
  await open();
  endow({ stored: 100 });
  await store.buyer.load();
  tapStored();
  const [next] = await CustomerQuery.getCustomerItems();
  await payAfter(() => store.buyer.choose({ id: next.id, name: next.userName }));
  expect([store.storedMoney, account('现金').value]).toEqual([0, 100]);
});

test('a tap on an empty amount settles there what is still to pay', async () => {
  await open();
  page.setAmount(account('现金'), 60);
  page.tapAmount(account('银行卡'));
  expect([account('现金').value, account('银行卡').value]).toEqual([60, 40]);
});

test.each([
  ['somebody unknown that gives less back', openForNobody, 1, true],
  ['a customer that has become a sale', open, 3, false],
])('a changed return of %s is paid with the button', async (_whose, begin, added, isReturn) => {
  await begin();
  await store.addDetailItem(shirt, -3);
  const id = await pay();
  await change(id);
  await store.addDetailItem(shirt, added);
  await page.refresh();
  expect([store.isReturn, account('现金').value]).toEqual([isReturn, store.totalMoney]);
  await pay();
});

test('what was given back another way stays there when a changed return becomes a sale', async () => {
  await buyShirts(3);
  await open();
  await store.addDetailItem(shirt, -3);
  page.moveTo(account('微信'));
  const id = await pay();
  await change(id);
  await store.addDetailItem(shirt, 3);
  await page.refresh();
  expect([account('微信').value, account('现金').value]).toEqual([-200, 300]);
  await pay();
  expect(total('balance', customer.id)).toBe(0);
});

test('who has typed a part is offered the rest on the next way to pay', async () => {
  await open();
  page.setAmount(account('现金'), 30);
  expect(page.moveTo(account('微信'))).toBe(true);
  expect([account('现金').value, account('微信').value]).toEqual([30, 70]);
});

test('a sale that stored money paid is owed by whom it is moved to, if he has none', async () => {
  endow({ stored: 100 });
  await open();
  page.fillStoredMoney(store.storedPayment.models[0]);
  const id = await pay();
  const mobile = '13900990077';
  const { val: other } = ask('vx-mdm-saveCustomer', { userName: '没有储值', mobile });
  await change(id);
  await store.buyer.choose({ id: other, name: '没有储值' }, async () => false);
  await page.refresh();
  expect([store.storedMoney, account('现金').value]).toEqual([0, 0]);
  await pay();
  expect([total('stored', customer.id), total('balance', other)]).toEqual([100, -100]);
});

test('a voucher that is shown last leaves the customer as much of his own money', async () => {
  endow({ stored: 100 });
  await setParameters({ stored_pay_first: '1' });
  await open();
  expect(store.storedMoney).toBe(100);
  const [coupon] = ask('vx-qtr-groupon-findCoupons', { code: '880050' }).rows;
  page.setPlatformCoupons([{ coupon, useCount: 1 }]);
  expect([store.storedMoney, store.totalSum, store.balance]).toEqual([50, 0, 0]);
  await pay();
  expect(total('stored', customer.id)).toBe(50);
  await setParameters({ stored_pay_first: '0' });
});

test('an old debt is repaid with a sale also where the shop gives no credit', async () => {
  endow({ balance: -80 });
  await setParameters({ sales_bill_allow_balance: '0' });
  await open();
  runInAction(() => store.buyer.repayDebt(true));
  await pay();
  expect(total('balance', customer.id)).toBe(0);
  await setParameters({ sales_bill_allow_balance: '1' });
});

test.each([
  ['let off', 15, 85],
  ['let off no more', 5, 95],
])(
  'what is %s while a sale of somebody unknown is changed goes to his card or comes from it',
  async (_what, typed, due) => {
    await openForNobody();
    page.changeFavorMoney('10');
    page.moveTo(account('银行卡'));
    await change(await pay());
    await page.refresh();
    for (const off of [1, typed]) page.typeFavorMoney(off);
    page.favorMoneyTyped();
    expect([account('银行卡').value, page.handedOver]).toEqual([due, minus(due, 90)]);
    await pay();
  },
);

test('a discount on what a changed sale costs more lowers that, wherever it is paid', async () => {
  await openForNobody();
  await change(await pay());
  await store.addDetailItem(shirt, 1);
  await page.refresh();
  page.moveTo(account('微信'));
  page.changeFavorMoney('9');
  expect([account('现金').value, account('微信').value]).toEqual([100, 91]);
});

test('what a changed sale costs more is paid by a tap beside his own money, which stays', async () => {
  endow({ stored: 60 });
  await open();
  page.fillStoredMoney(store.storedPayment.models[0]);
  await change(await pay());
  await store.addDetailItem(shirt, 1);
  await page.refresh();
  page.moveTo(account('银行卡'));
  const onAccounts = ['现金', '银行卡'].map((name) => account(name).value);
  expect([store.storedMoney, ...onAccounts]).toEqual([60, 40, 100]);
});

test('where the shop keeps no balances, what a changed sale costs less goes back with the button', async () => {
  await setParameters({ sales_bill_allow_balance: '0' });
  await open();
  await change(await pay());
  runInAction(() => {
    store.favorMoney = 15;
  });
  await page.refresh();
  expect([account('现金').value, page.handedOver]).toEqual([85, -15]);
  await pay();
  await setParameters({ sales_bill_allow_balance: '1' });
});

test('whose money another till has spent, the page says what is left of it', async () => {
  endow({ stored: 100 });
  await open();
  page.fillStoredMoney(store.storedPayment.models[0]);
  endow({ stored: 30 });
  expect(await page.onPayingConfirm()).toBeUndefined();
  expect(alert.mock.lastCall?.[1]).toContain('余额不足');
  await expect.poll(() => store.buyer.principal).toBe(30);
});

test.each([
  ['pay with what is left of them', 130, 1, 100],
  ['that are too few by now pay nothing', 99, 0, 0],
])('points that another till has spent %s', async (_reason, score, money, spent) => {
  endow({ score: 250 });
  await setParameters({ sale_bill_score_mode: '{"mode":"0","scoreGrades":[]}' });
  await open();
  switchScoreDeduction(store, true);
  endow({ score });
  expect(await page.onPayingConfirm()).toBeUndefined();
  expect(alert.mock.lastCall?.[1]).toContain('积分不足');
  await expect.poll(() => store.scorePayment.paid.score).toBe(spent);
  expect(account('现金').value).toBe(100 - money);
  // Nobody has to look for the switch.
  await pay();
  expect(total('score', customer.id)).toBe(score - spent + 100 - money);
});

test('earlier bills are chosen, marked when the list opens again, and settled once', async () => {
  await open();
  page.clear();
  const debt = String(await pay());
  const openList = async (billIds = '') => {
    const list = new VerifyBillListStore({ compId: customer.id, billIds });
    await list.reload();
    return list;
  };
  await open();
  const list = await openList();
  await list.toggleAll();
  expect(list.selectedBill.size).toBe(list.total);
  for (const [id, bill] of list.rowsByKey) if (id !== debt) list.toggle(bill);
  const chosen = list.finish();
  expect(chosen).toMatchObject({ balance: -100, billIds: debt });
  expect((await openList(chosen.billIds)).balance).toBe(-100);

  expect(store.buyer.mayRepay).toBe(true);
  page.setVerifiedBills(chosen);
  const { verifyBalance, billBalance } = page.payingStore as SalePayingStore;
  expect([verifyBalance, billBalance]).toEqual(['核销欠款：¥100.00', '拿货：¥100.00']);
  // The debt is in the sum, and isn't to be repaid beside it.
  expect([store.totalMoney, store.buyer.mayRepay]).toEqual([200, false]);
  expect(account('现金').value).toBe(200);
  await pay();
  expect(total('balance', customer.id)).toBe(0);
  expect((await openList()).rowsByKey.has(debt)).toBe(false);
});

test('an exchange that an earlier bill turns into a payment is paid where money usually comes', async () => {
  await open();
  page.moveTo(account('微信'));
  const bill = ask('vx-rofa-getBillFull', { id: await pay() });
  const [, params] = exchangeSale(bill, new Map([[bill.details[0].id, 1]]));
  store.reset();
  await store.loadEditor(null, 'add', (params as { data: LoadedBill }).data);
  page = new BillPayingScreenStore({ store, type: BillType.SALE }, () => true);
  await page.refresh();
  expect(account('微信').value).toBe(100);
  page.setVerifiedBills({ billIds: '1', balance: -300 });
  expect([account('微信').value, account('现金').value]).toEqual([0, 200]);
  page.setVerifiedBills({ billIds: '', balance: 0 });
  expect(account('微信').value).toBe(100);
});

test('who comes only to pay and brings nothing keeps his debt where it is', async () => {
  await open();
  page.clear();
  const billIds = String(await pay());
  store.reset();
  await store.buyer.choose(customer);
  page = new BillPayingScreenStore({ store, type: BillType.SALE }, () => true);
  await page.refresh();
  page.setVerifiedBills({ billIds, balance: -100 });
  expect(account('现金').value).toBe(100);
  page.clear();
  expect(await page.onPayingConfirm()).toBeUndefined();
  expect(alert.mock.lastCall?.[1]).toBe('请输入金额');
  page.moveTo(account('现金'));
  await pay();
  expect(total('balance', customer.id)).toBe(0);
});

/** Has the customer pay an earlier bill of 100 with this one. */
async function settleToo(debt: number) {
  const list = new VerifyBillListStore({ compId: customer.id });
  await list.reload();
  for (const [id, bill] of list.rowsByKey) if (Number(id) === debt) list.toggle(bill);
  page.setVerifiedBills(list.finish());
  expect(store.totalSum).toBe(200);
}

test.each<[string, () => void, Record<string, number>]>([
  ['proposed', () => undefined, { 现金: 200 }],
  ['moved to another account', () => page.moveTo(account('微信')), { 微信: 200 }],
  [
    'typed in part, with a tap for the rest,',
    () => {
      page.setAmount(account('微信'), 40);
      page.moveTo(account('现金'));
    },
    { 现金: 160, 微信: 40 },
  ],
])('money that was %s also pays the earlier bill that is chosen then', async (_how, enter, all) => {
  await open();
  page.clear();
  const debt = await pay();
  await open();
  enter();
  await settleToo(debt);
  const filled = store.accounts.filled.map(({ account: { name }, value }) => [name, value]);
  expect(Object.fromEntries(filled)).toEqual(all);
  await pay();
  expect(total('balance', customer.id)).toBe(0);
});

/** The customer pays money in at another till. */
const collect = (money: number) =>
  ask('vx-rofa-saveBill', {
    isPend: '0',
    main: {
      hashKey: `collection ${Date.now()}`,
      compId: customer.id,
      srcType: BillRecordType.CollectionBill,
      totalMoney: 0,
    },
    details: [],
    payways: [{ accountId: account('现金').account.id, money, payFlag: 1 }],
    fin: { balance: money },
  });

test.each([
  ['all of it', 100, 100],
  ['a part', 30, 170],
  ['more than that', 150, 100],
])(
  'a debt that is paid elsewhere while it is chosen here isn’t taken twice: %s',
  async (_part, money, due) => {
    await open();
    page.clear();
    const debt = await pay();
    await open();
    await settleToo(debt);
    collect(money);
    expect(await page.onPayingConfirm()).toBeUndefined();
    expect(alert.mock.lastCall?.[1]).toContain(`已另行还款¥${Math.min(money, 100)}`);
    expect([store.totalMoney, store.totalSum]).toEqual([due, due]);
    await pay();
    expect(total('balance', customer.id)).toBe(Math.max(0, money - 100));
  },
);

test.each([
  ['as it was', 1, { collected: 60, credit: 60, owe: 0, taken: 0, left: 0 }],
  ['10.00 cheaper', 0.9, { collected: 60, credit: 60, owe: -10, taken: 0, left: 10 }],
  [
    'so much cheaper that less is due than he had paid at once',
    0.3,
    { collected: 60, credit: 60, owe: -70, taken: 0, left: 70 },
  ],
  ['10.00 dearer', 1.1, { collected: 60, credit: 60, owe: 0, taken: 10, left: 0 }],
  [
    '10.00 cheaper after he has paid a part',
    0.9,
    { collected: 20, credit: 20, owe: 30, taken: 0, left: -30 },
  ],
  [
    '10.00 dearer after he has paid a part',
    1.1,
    { collected: 20, credit: 20, owe: 50, taken: 0, left: -50 },
  ],
  [
    '10.00 cheaper while he owes it',
    0.9,
    { collected: 0, credit: 0, owe: 50, taken: 0, left: -50 },
  ],
])(
  'what a customer has paid later of a sale isn’t due again when that becomes %s',
  async (_change, rate, { collected, left, ...said }) => {
    await open();
    page.setAmount(account('现金'), 40);
    const id = await pay();
    await open();
    if (collected) collect(collected);
    store.reset();
    await change(id);
    runInAction(() => store.detailItems[0].updateDiscount(rate));
    await page.refresh();
    // A tap on the account that has the money takes no more of it.
    if (!said.owe) page.moveTo(account('现金'));
    const { owe } = page.payingStore;
    expect({ credit: store.creditMoney, owe, taken: page.handedOver }).toEqual(said);
    alert.mockImplementation((_title, _message, buttons) => buttons?.[1]?.onPress?.());
    await pay();
    alert.mockReset().mockReturnValue();
    expect(total('balance', customer.id)).toBe(left);
  },
);

test('what a sale that was paid later costs again after a wrong correction comes from where that money went', async () => {
  await open();
  page.clear();
  const id = await pay();
  await open();
  collect(100);
  alert.mockImplementation((_title, _message, buttons) => buttons?.[1]?.onPress?.());
  const cash = account('现金').account.id;
  const before = total('account', cash);
  for (const [rate, left] of [
    [0.8, 20],
    [1, 0],
  ]) {
    store.reset();
    await change(id);
    runInAction(() => store.detailItems[0].updateDiscount(rate));
    await page.refresh();
    await pay();
    expect(total('balance', customer.id) + total('stored', customer.id)).toBe(left);
  }
  expect(total('account', cash)).toBe(before);
  alert.mockReset().mockReturnValue();
});

test('what a changed sale gives back to its customer’s balance isn’t called a refund that somebody hands out', async () => {
  endow({ stored: 500 });
  await open();
  page.fillStoredMoney(store.storedPayment.models[0]);
  const id = await pay();
  await change(id);
  runInAction(() => store.detailItems[0].updateDiscount(0.4));
  await page.refresh();
  expect(page.handedOver).toBe(0);
  await pay();
  expect(total('stored', customer.id)).toBe(460);
});

test.each([
  ['as proposed', '现金', { 现金: 300 }],
  ['on another account', '微信', { 现金: 200, 微信: 100 }],
])(
  'one more piece on a sale that repaid an old debt is paid in full, and that debt stays repaid: %s',
  async (_way, tapped, paid) => {
    await open();
    page.clear();
    await pay();
    await open();
    store.buyer.repayDebt(true);
    const id = await pay();
    await change(id);
    await store.addDetailItem(shirt);
    await page.refresh();
    page.moveTo(account(tapped));
    const filled = store.accounts.filled.map(({ account: { name }, value }) => [name, value]);
    expect([page.handedOver, Object.fromEntries(filled)]).toEqual([100, paid]);
    await pay();
    expect(total('balance', customer.id)).toBe(0);
  },
);

test.each([
  ['', '1'],
  [', also where the shop gives no credit', '0'],
])('a part of an old debt is repaid without a question%s', async (_where, givesCredit) => {
  endow({ balance: -954 });
  await setParameters({ sales_bill_allow_balance: givesCredit });
  await open();
  store.buyer.repayDebt(true);
  page.setAmount(account('现金'), 600);
  page.amountTyped();
  expect([page.payingStore.owe, page.handedOver, page.change]).toEqual([454, 600, 0]);
  await pay();
  expect(alert).not.toHaveBeenCalled();
  expect(total('balance', customer.id)).toBe(-454);
  await setParameters({ sales_bill_allow_balance: '1' });
});

test.each([
  ['emptied first', { isEmptied: true }],
  ['left as it is', {}],
  ['emptied by who may not see what he owes', { isEmptied: true, isHidden: true }],
] as [string, { isEmptied?: boolean; isHidden?: boolean }][])(
  'a repaid debt stays repaid when a sale was paid by WeChat instead of cash, which is %s',
  async (_how, { isEmptied, isHidden }) => {
    endow({ balance: -420 });
    await open();
    store.buyer.repayDebt(true);
    const id = await pay();
    // What he owes since is no part of it.
    await open();
    page.clear();
    await pay();
    const rights = vi.spyOn(stores.commonStore, 'hasGeneralPermission');
    if (isHidden) rights.mockImplementation((right) => right !== Generals.customerBalance);
    await edit(id);
    await openAgain();
    const paid = () => [account('现金').value, account('微信').value, page.payingStore.owe];
    expect(paid()).toEqual([520, 0, 0]);
    if (isEmptied) {
      page.setAmount(account('现金'), 0);
      page.amountTyped();
    }
    page.moveTo(account('微信'));
    expect(paid()).toEqual([0, 520, 0]);
    await pay();
    expect(total('balance', customer.id)).toBe(-100);
    rights.mockRestore();
  },
);

test('nor is it due again where the shop keeps debts apart from what was recharged', async () => {
  await setParameters({ rofa_enable_verification: '1' });
  await open();
  page.setAmount(account('现金'), 40);
  const id = await pay();
  await open();
  collect(60);
  store.reset();
  await change(id);
  runInAction(() => store.detailItems[0].updateDiscount(1.1));
  await page.refresh();
  page.moveTo(account('现金'));
  expect([store.creditMoney, page.payingStore.owe, page.handedOver]).toEqual([60, 0, 10]);
  await pay();
  expect(total('balance', customer.id)).toBe(0);
  await setParameters({ rofa_enable_verification: '0' });
});

test('a debt that was paid with this very sale, though nobody heard of it, isn’t paid elsewhere', async () => {
  await open();
  page.clear();
  const debt = await pay();
  await open();
  await settleToo(debt);
  await payUnheard();
  alert.mockClear();
  const paid = await page.onPayingConfirm();
  expect([paid?.data.totalSum, alert.mock.calls]).toEqual([200, []]);
  expect(total('balance', customer.id)).toBe(0);
});

test('a debt that can’t be read just then isn’t taken for paid', async () => {
  endow({ balance: -80 });
  await open();
  runInAction(() => store.buyer.repayDebt(true));
  const offline = new KZError(NetErrorType.TimeOut, '请求超时');
  const read = vi.spyOn(CustomerApiSvc, 'fetchScoreAndBalance').mockRejectedValue(offline);
  await expect(page.onPayingConfirm()).rejects.toThrow('请求超时');
  read.mockRestore();
  expect(store.totalSum).toBe(180);
  await pay();
  expect(total('balance', customer.id)).toBe(0);
});

test('who repays his whole debt with a sale and pays it elsewhere before pays it once', async () => {
  endow({ balance: -80 });
  await open();
  runInAction(() => store.buyer.repayDebt(true));
  expect(store.totalSum).toBe(180);
  collect(80);
  expect(await page.onPayingConfirm()).toBeUndefined();
  expect(store.totalSum).toBe(100);
  await pay();
  expect(total('balance', customer.id)).toBe(0);
});

const session = () => {
  const { unitId, shopId, userId } = stores.commonStore;
  return { unitId, shopId, userId, id: '', isBoss: true, origin: '' };
};

test('a lost answer before the save costs the customer no coupon, and says that nothing is saved', async () => {
  const coupon = insert('coupon', { title: '满减券', spuRange: 1 }, session());
  const rules = [{ treshold: 0, coupons: [{ id: coupon.id, num: 2 }] }];
  removeAll('couponPlan');
  insert('couponPlan', { planKind: 'billedCoupsPlan', flag: 1, rules }, session());
  await setParameters({ rofa_coupon_owner_mode: '1' });
  const lost = new KZError(NetErrorType.TimeOut, '请求超时', {});
  const plans = vi.spyOn(BillApiSvc, 'getGiftCoupon').mockRejectedValue(lost);
  await open();
  // Another till made the rule: this one hears of it when it opens the payment.
  await expect.poll(() => stores.commonStore.hasConsumeCouponRule).toBe(true);
  vi.spyOn(store.promotions, 'settle').mockRejectedValueOnce(lost);
  expect(await page.onPayingConfirm()).toBeUndefined();
  expect([page.stage, ...(alert.mock.lastCall ?? [])]).toEqual(['ready', '单据未保存', '请求超时']);
  await pay();
  plans.mockRestore();
  expect(records('custCoupon', { coupId: coupon.id }, session())).toHaveLength(2);
});

test('a sale that never left a device without a network isn’t taken for one that may be saved', async () => {
  await open();
  vi.spyOn(netStatus, 'isConnected').mockResolvedValueOnce(false);
  const offline = new KZError(NetErrorType.NotInternet, '网络未连接');
  const send = vi.spyOn(BillApiSvc, 'saveSaleBill').mockRejectedValue(offline);
  expect(await page.onPayingConfirm()).toBeUndefined();
  send.mockRestore();
  expect(alert.mock.lastCall?.slice(0, 2)).toEqual(['单据未保存', '网络未连接']);
  expect([page.stage, store.sent]).toEqual(['ready', undefined]);
  await pay();
});

test('a sale that stays unpaid promises its coupons for the day when it is paid', async () => {
  const [{ id, rules }] = records('couponPlan', { planKind: 'billedCoupsPlan' }, session());
  update('couponPlan', id, { rules: [{ ...rules[0], treshold: 50 }] }, session());
  await open();
  const paying = page.payingStore as SalePayingStore;
  await expect.poll(() => paying.giftCoupons.length).toBe(2);
  expect(paying.couponsTitle).toBe('本单将赠送2张优惠券');
  page.clear();
  expect(paying.couponsTitle).toBe('付清后赠送2张优惠券');
  const held = () => records('custCoupon', { custId: customer.id }, session()).length;
  const before = held();
  await pay();
  expect(held()).toBe(before);
});

/** The bill reaches the server, but nobody hears of it. */
async function payUnheard() {
  const { saveSaleBill } = BillApiSvc;
  const lost = vi.spyOn(BillApiSvc, 'saveSaleBill').mockImplementation(async (form) => {
    await saveSaleBill(form);
    throw new KZError(NetErrorType.TimeOut, '请求超时');
  });
  pressNext('取消');
  expect(await page.onPayingConfirm()).toBeUndefined();
  expect(page.stage).toBe('unclear');
  lost.mockRestore();
}

test('an answer that stays out is asked for, and a refusal that comes late is no matter of the next bill', async () => {
  const { saveSaleBill } = BillApiSvc;
  let refuse = (_late: KZError) => {};
  const unheard = vi.spyOn(BillApiSvc, 'saveSaleBill').mockImplementation(async (form) => {
    await saveSaleBill(form);
    return new Promise((_resolve, reject) => {
      refuse = reject;
    });
  });
  const { sleep } = timers;
  const wait = vi.spyOn(timers, 'sleep').mockImplementation(() => sleep(50));
  await open();
  await pay();
  for (const mock of [unheard, wait]) mock.mockRestore();
  await open();
  await payUnheard();
  refuse(new KZError(NetErrorType.BusinessError, '已保存'));
  await sleep(0);
  expect(store.sent?.hashKey).toBe(store.hashkey);
});

/** The same, and the cashier goes back. */
async function loseAnswer() {
  await payUnheard();
  page.close();
}

function pressNext(text: string) {
  alert.mockImplementationOnce((_title, _message, buttons) => {
    buttons?.find((button) => button.text === text)?.onPress?.();
  });
}

const openAgain = (bill = store) => {
  page = new BillPayingScreenStore({ store: bill, type: BillType.SALE }, () => true);
  return page.refresh();
};

test('a bill whose answer got lost is finished as it was paid, whatever way leads back to it', async () => {
  await open();
  page.moveTo(account('微信'));
  await loseAnswer();
  const settled = await openAgain();
  expect(settled?.data).toMatchObject({ totalMoney: 100, payway: '微信 ¥100.00' });
  expect(store.details.size).toBe(0);

  // The saved bill has used up the points: worked out anew, it couldn't be saved.
  endow({ score: 250 });
  await setParameters({ sale_bill_score_mode: '{"mode":"0","scoreGrades":[]}' });
  await open();
  switchScoreDeduction(store, true);
  await loseAnswer();
  const restarted = new SaleEditorStore();
  const { formCacheData, originData } = await restarted.loadCacheData();
  await restarted.loadDraft(formCacheData as LoadedBill, originData);
  expect((await openAgain(restarted))?.data).toMatchObject({ totalMoney: 98, totalSum: 98 });
  expect(total('score', customer.id)).toBe(250 - 200 + 98);
});

test.each([
  ['after', false],
  ['before', true],
])(
  'a bill stays paid as it was sent when its account is stopped %s its answer gets lost',
  async (_when, isEarly) => {
    await openForNobody();
    const { id } = account('现金').account;
    const { saveSaleBill } = BillApiSvc;
    const lost = vi.spyOn(BillApiSvc, 'saveSaleBill').mockImplementation(async (form) => {
      await saveSaleBill(form);
      if (isEarly) await stopElsewhere(id);
      throw new KZError(NetErrorType.TimeOut, '请求超时');
    });
    pressNext('取消');
    expect(await page.onPayingConfirm()).toBeUndefined();
    lost.mockRestore();
    if (!isEarly) await stopElsewhere(id);
    expect([page.stage, store.accounts.stoppedNote]).toEqual(['unclear', undefined]);
    const bill = await pay();
    const { payways } = ask('vx-rofa-getBillFull', { id: bill, isPend: 0 });
    expect(payways).toMatchObject([{ accountId: id, money: 100 }]);
  },
);

test('a bill that never arrived can be paid anew once the server has refused its stopped account', async () => {
  await openForNobody();
  const timeOut = new KZError(NetErrorType.TimeOut, '请求超时');
  const lost = vi.spyOn(BillApiSvc, 'saveSaleBill').mockRejectedValue(timeOut);
  pressNext('取消');
  expect(await page.onPayingConfirm()).toBeUndefined();
  lost.mockRestore();
  await stopElsewhere(account('现金').account.id);
  await expect(pay()).rejects.toThrow('“现金”已停用');
  expect([page.stage, store.accounts.unplaced]).toEqual(['ready', 100]);
  page.moveTo(account('微信'));
  const { id } = account('微信').account;
  const { payways } = ask('vx-rofa-getBillFull', { id: await pay(), isPend: 0 });
  expect(payways).toMatchObject([{ accountId: id, money: 100 }]);
});

describe.each([
  ['new', open],
  ['changed', openSaved],
])('a %s bill that never arrived', (kind, openBill) => {
  const fillStored = () => page.fillStoredMoney(store.storedPayment.models[0]);
  const type = (money: Record<string, number>) => {
    for (const [name, value] of Object.entries(money)) page.setAmount(account(name), value);
  };

  test.each<[string, number, () => void]>([
    ['in part', 0, () => type({ 现金: 0, 微信: 40 })],
    ['later', 0, () => page.clear()],
    ['from his purse', 100, () => [type({ 现金: 0 }), fillStored()]],
    ['in part, also from his purse', 30, () => [type({ 现金: 40 }), fillStored()]],
  ])('is paid %s, as somebody has confirmed, though he went back', async (how, stored, enter) => {
    await openBill();
    endow({ stored });
    await store.buyer.renewBalance(customer.id);
    enter();
    const payment = () => [store.payTexts, store.balance];
    const confirmed = payment();
    const timeOut = new KZError(NetErrorType.TimeOut, '请求超时');
    const lost = vi.spyOn(BillApiSvc, 'saveSaleBill').mockRejectedValue(timeOut);
    // It had been paid in full.
    if (kind === 'changed' && how.startsWith('in part')) pressNext('确定');
    pressNext('取消');
    expect(await page.onPayingConfirm()).toBeUndefined();
    expect(page.stage).toBe('unclear');
    lost.mockRestore();
    page.close();
    await openAgain();
    expect(payment()).toEqual(confirmed);
    // Of more goods nobody has said that they are paid later.
    page.close();
    await store.addDetailItem(shirt);
    await openAgain();
    expect([store.storedMoney, store.totalSum]).toEqual([stored, 200 - stored]);
  });
});

/** The save doesn't arrive, and the cashier leaves it at that. */
async function loseSave() {
  const lost = vi
    .spyOn(BillApiSvc, 'saveSaleBill')
    .mockRejectedValue(new KZError(NetErrorType.TimeOut, '请求超时'));
  pressNext('取消');
  expect(await page.onPayingConfirm()).toBeUndefined();
  lost.mockRestore();
  page.close();
}

test('points pay what they paid of a bill that never arrived, as long as its goods are the same', async () => {
  endow({ score: 250 });
  await setParameters({ sale_bill_score_mode: '{"mode":"0","scoreGrades":[]}' });
  await open();
  switchScoreDeduction(store, true);
  await loseSave();
  await openAgain();
  const payment = () => [store.scorePayment.paid.score, store.totalSum];
  expect(payment()).toEqual([200, 98]);
  page.close();
  await store.addDetailItem(shirt);
  await openAgain();
  expect(payment()).toEqual([0, 200]);
});

test('points that were taken off a changed sale stay off when the change never arrived', async () => {
  endow({ score: 250 });
  await open();
  switchScoreDeduction(store, true);
  await change(await pay());
  await page.refresh();
  switchScoreDeduction(store, false);
  page.setAmount(account('现金'), 100);
  await loseSave();
  await openAgain();
  expect([store.scorePayment.paid.score, store.totalSum]).toEqual([0, 100]);
});

test('a debt that was repaid with a sale without an answer is also repaid when goods are added', async () => {
  endow({ balance: -80 });
  await open();
  runInAction(() => store.buyer.repayDebt(true));
  await loseAnswer();
  await store.addDetailItem(shirt);
  pressNext('更新单据');
  await openAgain();
  expect(store.totalSum).toBe(280);
  await pay();
  expect(total('balance', customer.id)).toBe(0);
});

test('what a sale without an answer took from a purse still pays it when goods are added', async () => {
  endow({ stored: 100 });
  await open();
  page.fillStoredMoney(store.storedPayment.models[0]);
  await loseAnswer();
  await store.addDetailItem(shirt);
  pressNext('更新单据');
  await openAgain();
  expect([store.storedMoney, store.totalSum]).toEqual([100, 100]);
  await pay();
  expect(total('stored', customer.id)).toBe(0);
});

test('a bill that was changed after its answer got lost says what was, and keeps its account', async () => {
  await open();
  page.moveTo(account('微信'));
  await loseAnswer();
  await store.addDetailItem(shirt);
  pressNext('更新单据');
  expect(await openAgain()).toBeUndefined();
  expect(alert.mock.lastCall?.[1]).toMatch(/单据XS\d+上次提交时已保存成功。之后您修改了：货品。/);
  expect(account('微信').value).toBe(200);
  const id = await pay();
  const { main, details } = ask('vx-rofa-getBillFull', { id, isPend: 0 });
  expect([main.totalMoney, details[0].num, main.flag]).toEqual([200, 2, 1]);
});

test('what a bill without an answer has on an account that is stopped since doesn’t move by itself when it is changed', async () => {
  await openForNobody();
  const { id } = account('现金').account;
  await loseAnswer();
  await stopElsewhere(id);
  await store.addDetailItem(shirt);
  pressNext('更新单据');
  await openAgain();
  expect(await page.onPayingConfirm()).toBeUndefined();
  expect(alert.mock.lastCall?.[1]).toContain('“现金”已停用，请将 ¥200.00');
  page.moveTo(account('微信'));
  const { payways } = ask('vx-rofa-getBillFull', { id: await pay(), isPend: 0 });
  expect(payways).toMatchObject([{ money: 200, vxCaption: { accountId: '微信' } }]);
});

test('where the correction of a bill whose answer got lost is refused, the bill stays as it was saved and its new goods go on', async () => {
  await open();
  await loseAnswer();
  const { hashkey } = store;
  await store.addDetailItem(shirt);
  pressNext('更新单据');
  await openAgain();
  const refusal = new KZError(NetErrorType.BusinessError, '您当前暂无该权限');
  vi.spyOn(BillApiSvc, 'saveSaleBill').mockRejectedValueOnce(refusal);
  expect(await page.onPayingConfirm()).toBeUndefined();
  pressNext('另开一单');
  // Its page lets what came since go on as the next customer's.
  await expect(page.onPayingConfirm()).rejects.toMatchObject({
    extErrorInfo: { data: { isEnded: 1 } },
  });
  const { val: id } = ask('vx-rofa-findSavedBill', { hashKey: hashkey });
  const { main } = ask('vx-rofa-getBillFull', { id, isPend: 0 });
  expect(main.totalMoney).toBe(100);
  expect(alert.mock.lastCall?.[2]?.map(({ text }) => text)).not.toContain('不更新');
});

test('another way to pay, chosen after the answer got lost, isn’t passed over', async () => {
  await open();
  const { saveSaleBill } = BillApiSvc;
  const lost = vi.spyOn(BillApiSvc, 'saveSaleBill').mockImplementationOnce(async (form) => {
    await saveSaleBill(form);
    throw new KZError(NetErrorType.TimeOut, '请求超时');
  });
  pressNext('取消');
  expect(await page.onPayingConfirm()).toBeUndefined();
  lost.mockRestore();
  page.moveTo(account('微信'));
  pressNext('更新单据');
  const id = await pay();
  expect(alert.mock.lastCall?.[1]).toContain('修改了：支付方式。');
  const { payways } = ask('vx-rofa-getBillFull', { id, isPend: 0 });
  expect(payways).toMatchObject([{ money: 100, vxCaption: { accountId: '微信' } }]);
});

test('as long as nobody can tell what became of a bill, no other one takes its place', async () => {
  await open();
  await loseAnswer();
  await store.addDetailItem(shirt);
  const offline = new KZError(NetErrorType.TimeOut, '请求超时');
  const lookup = vi.spyOn(SavedRecordSvc, 'find').mockRejectedValue(offline);
  const lost = vi.spyOn(BillApiSvc, 'saveSaleBill').mockRejectedValue(offline);
  await openAgain();
  pressNext('取消');
  expect(await page.onPayingConfirm()).toBeUndefined();
  expect(page.stage).toBe('unclear');
  lookup.mockRestore();
  lost.mockRestore();
  pressNext('更新单据');
  const id = await pay();
  expect(ask('vx-rofa-getBillFull', { id, isPend: 0 }).main.totalMoney).toBe(200);
});

test('who hands over what he owes and what he buys pays both, whether that is typed first or not', async () => {
  endow({ balance: -324 });
  await open();
  const paid = () => [account('现金').value, page.change];
  page.setAmount(account('现金'), 424);
  expect(paid()).toEqual([424, 324]);
  store.buyer.repayDebt(true);
  expect(paid()).toEqual([424, 0]);
  store.buyer.repayDebt(false);
  expect(paid()).toEqual([424, 324]);
  store.buyer.repayDebt(true);
  await pay();
  expect(total('balance', customer.id)).toBe(0);
});

test('how a sale is to be paid is known after a restart, too, and not for the next one', async () => {
  endow({ stored: 20, score: 250 });
  await setParameters({ sale_bill_score_mode: '{"mode":"0","scoreGrades":[]}' });
  await open();
  switchScoreDeduction(store, true);
  page.setAmount(account('银行卡'), 30);
  page.moveTo(account('微信'));
  page.fillStoredMoney(store.storedPayment.models[0]);
  const chosen = ['微信 ¥48.00', '银行卡 ¥30.00', '储值支付 ¥20.00'];
  const shown = (bill = store) => [bill.totalMoney, [...bill.payTexts].sort()];
  expect(shown()).toEqual([98, [...chosen].sort()]);
  await store.cacheFormData();
  const { formCacheData, originData } = await store.loadCacheData();

  const restarted = new SaleEditorStore();
  await restarted.loadDraft(formCacheData as LoadedBill, originData);
  await openAgain(restarted);
  expect(shown(restarted)).toEqual([98, [...chosen].sort()]);
  page.close();
  // Nobody else has his money and his points.
  await restarted.buyer.choose(null);
  await openAgain(restarted);
  expect(restarted.accounts.filled).toMatchObject([
    { account: { name: '微信' }, value: minus(restarted.totalMoney, 30) },
    { account: { name: '银行卡' }, value: 30 },
  ]);

  // An older version wrote nothing of it.
  const { payment, ...draftNotes } = formCacheData?.draftNotes ?? { discount: 1 };
  const older = new SaleEditorStore();
  await older.loadDraft({ ...formCacheData, draftNotes } as LoadedBill, originData);
  await openAgain(older);
  expect([payment, shown(older)]).toMatchObject([{}, [98, ['现金 ¥98.00']]]);
  await open();
  expect(shown()).toEqual([100, ['现金 ¥100.00']]);
});

test('what a changed bill was paid with counts for it after a restart too', async () => {
  endow({ balance: 100 });
  await open();
  page.fillStoredMoney(store.storedPayment.models[0]);
  const id = await pay();
  const bill = await edit(id);
  expect(Number(store.customer?.balance)).toBe(100);
  // He recharges while the bill is open, say.
  await store.buyer.renewBalance(customer.id);
  expect(Number(store.customer?.balance)).toBe(100);
  await store.cacheFormData();
  const restarted = new SaleEditorStore();
  const [{ formCacheData }] = await restarted.loadDrafts(String(id));
  await restarted.loadDraft(formCacheData as LoadedBill, bill);
  expect(Number(restarted.customer?.balance)).toBe(100);
});

test('what was let off a saved sale by mistake is open after a restart, too', async () => {
  await open();
  page.changeFavorMoney('9');
  const id = await pay();
  const bill = await edit(id);
  await openAgain();
  page.changeFavorMoney('0');
  expect(page.payingStore.owe).toBe(9);
  await store.cacheFormData();
  const restarted = new SaleEditorStore();
  const [{ formCacheData }] = await restarted.loadDrafts(String(id));
  await restarted.loadDraft(formCacheData as LoadedBill, bill);
  await openAgain(restarted);
  expect(page.payingStore.owe).toBe(9);
});

test('a piece that was made dearer and put back leaves what was let off the others, and nothing open', async () => {
  await open();
  const scarf = GoodsItem.copy(goods[1], { price1: 50 });
  await store.addDetailItem(scarf);
  await page.refresh();
  page.changeFavorMoney('60');
  await edit(await pay());
  const line = store.linesLike({ goodsItem: scarf, num: 1 })[0];
  store.updateDetailItem(BillDetailItem.copy(line, { realPrice: 80, isPriced: true }));
  expect(store.favorMoney).toBe(60);
  store.deleteDetailItem(line.key);
  await openAgain();
  expect([store.favorMoney, account('现金').value, page.payingStore.owe]).toEqual([10, 90, 0]);
});

test('vouchers pay what they are worth, and only once', async () => {
  const voucher = { code: '8801', title: '代金券', dealMarketPrice: 40, count: 2 };
  insert('grouponCoupon', voucher, session());
  await open();
  const find = () => ask('vx-qtr-groupon-findCoupons', { code: '8801' })?.rows;
  const [coupon] = find();
  page.setPlatformCoupons([{ coupon, useCount: 2 }]);
  expect(account('现金').value).toBe(20);
  // The page and its button say what the customer still pays.
  expect([page.payingStore.dueMoney, page.handedOver]).toEqual([20, 20]);
  const id = await pay();
  expect([total('balance', customer.id), find()]).toEqual([0, []]);
  ask('vx-rofa-cancellationBill', { id });
  expect(find()).toEqual([coupon]);
});

test.each([
  ['nothing else', 0],
  ['debts beside it', -80],
])('in one purse gift money pays also for who has %s', async (_what, balance) => {
  ask('vx-fin-acct-finAcctComp-saveRechargePayMode', { payMode: PayMode.Unopened });
  endow({ gift: 50, balance });
  await open();
  const [purse] = store.storedPayment.models;
  expect(store.storedPayment.spendable(purse.type)).toBe(50);
  page.fillStoredMoney(purse);
  expect(account('现金').value).toBe(50);
  await pay();
  expect([total('gift', customer.id), total('stored', customer.id)]).toEqual([0, 0]);
  expect(total('balance', customer.id)).toBe(balance);
});

test('what his own money pays of an open rest is told before it goes', async () => {
  endow({ stored: 30 });
  await open();
  page.clear();
  expect([page.payingStore.owe, store.storedMoney]).toEqual([70, 30]);
  await pay();
  expect([total('stored', customer.id), total('balance', customer.id)]).toEqual([0, -70]);
});

test('gift money can’t pay while the rule for it is unknown', async () => {
  endow({ stored: 30, gift: 50 });
  const lost = new KZError(NetErrorType.TimeOut, '请求超时', {});
  const rule = vi.spyOn(BillApiSvc, 'fetchRechargePayMode').mockRejectedValue(lost);
  await open();
  rule.mockRestore();
  const models = store.storedPayment.models;
  expect(models.map((model) => store.storedPayment.spendable(model.type))).toEqual([30]);
  page.fillStoredMoney(models[0]);
  expect(account('现金').value).toBe(70);
});

test('where gift money is spent with the rest, his balance names both', async () => {
  ask('vx-fin-acct-finAcctComp-saveRechargePayMode', { payMode: PayMode.Unopened });
  endow({ stored: 700, gift: 100 });
  await open();
  const [model] = store.storedPayment.models;
  expect(store.storedPayment.spendable(model.type)).toBe(800);
  await vi.waitFor(() =>
    expect(page.payingStore.balanceValue).toContain('本金¥700.00/赠送¥100.00'),
  );
  const saved = await page.onPayingConfirm();
  const { items } = new SaleSuccessStore(saved?.data ?? new BillResult()).dataSource;
  expect(items).toContainEqual({ title: '客户余额', value: '本金¥700.00/赠送¥100.00' });
});

test('what he overspent of his gift money is told while he pays, and afterwards', async () => {
  endow({ gift: -14.85 });
  await open();
  const told = '本金¥0.00/多用赠金 ¥14.85';
  await vi.waitFor(() => expect(page.payingStore.balanceValue).toContain(told));
  const saved = await page.onPayingConfirm();
  const { items } = new SaleSuccessStore(saved?.data ?? new BillResult()).dataSource;
  expect(items).toContainEqual({ title: '客户余额', value: told });
});

test('the deposit of an order pays no debt on the page after a sale either', async () => {
  const [{ id: accountId }] = ask('vx-fin-acct-list-by-tenantReal', { shopId: 11 }).rows;
  const [sku] = ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 1 }).rows;
  const { tenantSpuId, colorId, sizeId } = sku;
  const goods = { tenantSpuId, colorId, sizeId, num: 1, price: 300, realPrice: 300, money: 300 };
  const main = { hashKey: 'deposit', shopId: 11, compId: customer.id, proDate: store.date };
  const { val: id } = ask('vx-rofa-saveSaleOrder', {
    isPend: 0,
    main: { ...main, totalMoney: 300 },
    details: [goods],
    payways: [{ typeId: 1, accountId, money: 100, payFlag: 1, tallyType: 1 }],
    fin: {},
  });
  endow({ balance: -320 });
  await open();
  const saved = await page.onPayingConfirm();
  ask('vx-rofa-orderCancellation', { id });
  const { items } = new SaleSuccessStore(saved?.data ?? new BillResult()).dataSource;
  expect(items).toContainEqual({ title: '客户余额', value: '欠款 ¥420.00' });
});

test('all earlier bills are those that nobody has scrolled to, too, and one less is one less', async () => {
  const name = '常赊账';
  const debtor = { id: ask('vx-mdm-saveCustomer', { userName: name }).val, name };
  for (let count = 0; count < 24; count += 1) {
    await openFor(debtor);
    page.clear();
    await pay();
  }
  const list = new VerifyBillListStore({ compId: debtor.id });
  await list.reload();
  expect(list.rowsByKey.size).toBeLessThan(list.total);
  await list.toggleAll();
  expect([list.isAllSelected, list.balance]).toEqual([true, -2400]);
  const { balance } = list;
  const [one] = list.rowsByKey.values();
  list.toggle(one);
  const chosen = list.finish();
  expect([list.isAllSelected, chosen.balance]).toEqual([false, balance - one.balance]);
  expect(chosen.billIds.split(',')).toHaveLength(list.total - 1);
});

describe('319.20 are due, and 300 are taken', () => {
  async function take300(buyer?: typeof customer) {
    await openFor(buyer);
    page.changeOtherCost('219.2');
    page.setAmount(account('现金'), 300);
  }
  const pressWipe = () =>
    alert.mockImplementationOnce((_title, _message, buttons) => {
      buttons?.find(({ text }) => text?.startsWith('抹零'))?.onPress?.();
    });

  test('one tap lets the rest off: nothing is owed, and the cash stays as it was typed', async () => {
    await take300(customer);
    expect([page.payingStore.owe, page.restToWipe]).toEqual([19.2, 19.2]);
    page.wipeRest();
    expect([store.favorMoney, account('现金').value, page.payingStore.owe]).toEqual([19.2, 300, 0]);
    const id = await pay();
    expect(ask('vx-rofa-getBillFull', { id, isPend: 0 }).main).toMatchObject({
      totalMoney: 300,
      favorMoney: 19.2,
    });
    expect(total('balance', customer.id)).toBe(0);
  });

  test('the question for somebody without a name offers it, too, and the payment goes on', async () => {
    await take300();
    pressWipe();
    const id = await pay();
    expect(alert).toHaveBeenCalledOnce();
    expect(ask('vx-rofa-getBillFull', { id, isPend: 0 }).main.totalMoney).toBe(300);
  });

  test('a bill that nobody has begun to pay isn’t given away', async () => {
    await take300();
    page.clear();
    expect([page.payingStore.owe, page.restToWipe]).toEqual([319.2, 0]);
  });

  test('who goes back from that question to name the customer has typed them for good', async () => {
    await take300();
    let wasBusy = true;
    page.goBack = () => {
      wasBusy = page.isBusy;
      page.close();
    };
    alert.mockImplementationOnce((_title, _message, buttons) => buttons?.at(-1)?.onPress?.());
    expect(await page.onPayingConfirm()).toBeUndefined();
    // The page lets nobody leave before.
    await vi.waitFor(() => expect(wasBusy).toBe(false));
    await store.buyer.choose(customer);
    page = new BillPayingScreenStore({ store, type: BillType.SALE }, () => true);
    await page.refresh();
    expect([account('现金').value, page.payingStore.owe]).toEqual([300, 19.2]);
  });
});

test.each([
  ['falls', 1, 0.9, 90],
  ['rises', 0.9, 1, 100],
])(
  'who is asked about change while the price %s gives none before he has seen it',
  async (_way, before, after, due) => {
    await open();
    store.buyer.takeDiscount(before);
    page.setAmount(account('现金'), 200);
    alert.mockImplementationOnce((_title, _message, buttons) => {
      store.buyer.takeDiscount(after);
      buttons?.[0].onPress?.();
    });
    expect([await page.onPayingConfirm(), store.totalMoney]).toEqual([undefined, due]);
    expect([account('现金').value, page.bill.accounts.change]).toEqual([due, 200 - due]);
    const { payways } = ask('vx-rofa-getBillFull', { id: await pay(), isPend: 0 });
    expect(payways).toMatchObject([{ money: due }]);
  },
);
