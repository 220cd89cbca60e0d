import { transform } from 'receiptline';
import { beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { countedBy, post, total } from '../../../server/core/records/ledger';
import { dateText, insert, records } from '../../../server/core/records/record';
import { demoSecurityCode } from '../../../server/demo/seedUnit';
import { issueCoupons } from '../../../server/marketing/grantCoupons';
import { AppAlert } from '../../components/popup/AppAlert';
import { plus } from '../../core/numbers/DecimalMath';
import { stores } from '../../core/stores';
import { moneyText } from '../../core/texts/moneyText';
import { CustomerQuery } from '../../db/CustomerQuery';
import { GoodsItem } from '../../db/GoodsItem';
import { GoodsSvc } from '../../db/GoodsSvc';
import { readMarkup } from '../../print/paper/markup';
import { BillType } from '../BillType';
import type { BillFullRecord } from '../details/BillFullRecord';
import { SaleBillDetailsStore } from '../details/SaleBillDetailsStore';
import { BillHistoryStore } from '../history/BillHistoryStore';
import { dealOriginalBillToShow } from '../history/dealOriginalBillToShow';
import { cancelQuestion } from '../refund/cancelQuestion';
import { SalesBillRefundInfoStore } from '../refund/SalesBillRefundInfoStore';
import { submitRefund } from '../refund/submitRefund';
import { PayMode } from '../StoredPayRules';
import type { SaleEditorStore } from '../sale/SaleEditorStore';
import { canShowcase } from '../showcase/showcaseOrder';
import { SaleSuccessStore } from '../success/stores/SaleSuccessStore';
import { ask, openTestShop, setParameters } from '../testShop';
import { BillPayingScreenStore } from './BillPayingScreenStore';
import { switchScoreDeduction } from './points/deductScore';
import { ScanPayWaitDialog } from './scanPay/ScanPayWaitDialog';

// It ships its sources, which only the application's bundler reads.
vi.mock('react-native-qrcode-svg', () => ({ default: () => null }));

let store: SaleEditorStore;
let shirt: GoodsItem;
let customer: { id: number; name: string };
let page: BillPayingScreenStore;
let owed: number | undefined;

const told = vi.spyOn(AppAlert, 'alert').mockImplementation((_title, _message, buttons) => {
  // What he pays too much stays with the shop.
  const kept = buttons?.find(({ text }) => text === '存入余额');
  (kept ?? buttons?.at(-1))?.onPress?.();
});
// The customer shows his code at once.
vi.spyOn(ScanPayWaitDialog, 'show').mockImplementation(async ({ model, onSuccess }) => {
  const { billId } = model;
  ask('vx-rofa-salesbill-launchMisOnlinePay', { billId, payCode: '134567890123456780' });
  for (const isPaid of [false, true]) {
    expect(ask('vx-rofa-salesbill-checkMisPayFlag', { billId }).val).toBe(isPaid);
  }
  onSuccess();
});

const session = () => {
  const { unitId, shopId, userId } = stores.commonStore;
  return { unitId, shopId, userId, id: '', isBoss: true, origin: '' };
};

beforeAll(async () => {
  store = await openTestShop();
  const [goods] = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 1 });
  shirt = GoodsItem.copy(goods, { price1: 207 });
  const [buyer] = await CustomerQuery.getCustomerItems();
  customer = { id: buyer.id, name: buyer.userName };
  await setParameters({
    sales_discount_mode: '3',
    stored_pay_first: '0',
    rofa_return_price_mode: '0',
  });
  keepMoney(PayMode.SeparatePay);
  insert(
    'grouponCoupon',
    { code: '8803', title: '代金券', dealMarketPrice: 50, count: 99 },
    session(),
  );
  const funds = [
    ['gift', 5000],
    ['score', 1000],
  ] as const;
  post(
    -1,
    store.date,
    funds.map(([what, num]) => ({ what, a: customer.id, num: num - total(what, customer.id) })),
  );
  endow(5000);
});

/** The customer has so much in his purse, in which his debts are as well: he has brought it from before. */
function endow(money: number) {
  const { id } = customer;
  const has = plus(total('balance', id), total('stored', id));
  const num = plus(countedBy(id, 'stored', id), money, -has);
  post(id, store.date, [{ what: 'stored', a: id, num }]);
}

function pay(amounts: Record<string, number>) {
  for (const item of store.accounts.items) {
    const money = amounts[item.account.name];
    if (money !== undefined) page.setAmount(item, money);
  }
}

/** Keeps principal and gift money of customers apart, or in one purse. */
const keepMoney = (payMode: number) =>
  ask('vx-fin-acct-finAcctComp-saveRechargePayMode', { payMode });

const payStored = (place: number, money: number) =>
  page.payStored(store.storedPayment.models[place], money);
function addVoucher() {
  const [coupon] = ask('vx-qtr-groupon-findCoupons', { code: '8803' }).rows;
  page.setPlatformCoupons([{ coupon, useCount: 1 }]);
}

/** The customer has a coupon that takes so much off. */
function giveCoupon(money: number) {
  const life = { effectPeriodType: 0, effectiveDate: dateText(), expiresDate: '2099-12-31' };
  const terms = { spuRange: 1, shopIds: [-1], execDto: { execType: 2, execNum: money } };
  const { id: couponId } = insert('coupon', { title: '减券', ...terms, ...life }, session());
  issueCoupons([{ couponId, custIds: [customer.id] }], session());
}

async function useCoupon() {
  await store.promotions.readCoupons();
  store.promotions.usedCoups = store.customer?.usableCoups?.slice(0, 1) ?? [];
  await store.promotions.calculate();
}

/** What lies on the shop's accounts, less what it owes this customer. */
const books = () =>
  plus(
    0,
    ...records('account', {}, session()).map(({ id }) => total('account', id)),
    -total('stored', customer.id),
    -total('gift', customer.id),
  );

/** The amounts behind the first of these words on the sale's paper. */
function onPaper(id: number, ...words: string[]) {
  const { content } = ask('vx-printer-saleBillPrint', { id, printerType: 280 });
  const { papers, printer } = readMarkup(content);
  const text = transform(papers[0], { ...printer, command: 'text' });
  return words.map((word) =>
    Number(
      text
        .match(new RegExp(`^${word} +(-?)￥?(-?[\\d.]+)`, 'm'))
        ?.slice(1)
        .join(''),
    ),
  );
}

const money = (amount: number) => `¥${amount.toFixed(2)}`;

/** What a bill came to and what was received for it, as everybody reads it who looks for it. */
async function saidOf(id: number, isBack: boolean) {
  const [row] = ask('vx-rofa-sales-bill-list', { id }).rows;
  const [[due, received]] = dealOriginalBillToShow(BillType.SALE, row).showData;
  const details = new SaleBillDetailsStore(id);
  await details.load();
  const { dueItem, realPayItem } = details;
  return {
    list: [due.num, received.num],
    details: [dueItem, realPayItem].map(({ title, value }) => [title, value]),
    paper: onPaper(id, ...(isBack ? ['应退', '实退'] : ['应收', '实收'])),
  };
}

function alike(due: number, received: number, isBack: boolean) {
  const listed = (amount: number) => (isBack && amount ? `-${money(amount)}` : money(amount));
  return {
    list: [listed(due), listed(received)],
    details: [
      [isBack ? '应退' : '应收', money(due)],
      [isBack ? '实退' : '实收', money(received)],
    ],
    paper: [due, received],
  };
}

async function openPage(pieces = 1) {
  page?.close();
  store.reset();
  await store.buyer.choose(customer);
  await store.addDetailItem(shirt, pieces);
  page = new BillPayingScreenStore({ store, type: BillType.SALE }, () => true);
  await page.refresh();
}

/** He takes a shirt that he pays for later. */
async function owe() {
  await openPage();
  page.clear();
  owed = (await page.onPayingConfirm())?.data.val;
}

interface Sale {
  due?: number;
  received?: number;
  /** What goes back with the goods, where more was received than they cost. */
  returned?: number;
  voucher?: number;
  /** What of it was due for earlier goods, which stay with the customer. */
  earlier?: number;
  pieces?: number;
  /** What he has recharged: it pays what is left open. */
  stored?: number;
  /** What the customer has before. */
  before?: () => unknown;
  steps: () => unknown;
}

test.each<[string, Sale]>([
  ['with points', { due: 197, steps: () => switchScoreDeduction(store, true) }],
  ['with a coupon', { due: 187, before: () => giveCoupon(20), steps: useCoupon }],
  ['in cash', { steps: () => pay({ 现金: 207 }) }],
  ['back in cash', { pieces: -1, steps: () => pay({ 现金: 207 }) }],
  ['on three accounts', { steps: () => pay({ 现金: 100, 微信: 57, 支付宝: 50 }) }],
  ['by a scanned code', { steps: () => pay({ 现金: 0, 扫码收款: 207 }) }],
  ['from stored money', { steps: () => payStored(0, 207) }],
  ['with gift money', { steps: () => payStored(1, 207) }],
  ['with a voucher', { steps: addVoucher, voucher: 50 }],
  ['in part', { stored: 0, received: 100, steps: () => pay({ 现金: 100 }) }],
  ['later', { stored: 0, received: 0, steps: () => page.clear() }],
  ['too much', { received: 250, returned: 207, steps: () => pay({ 现金: 250 }) }],
  [
    'in every way at once',
    {
      voucher: 50,
      steps() {
        addVoucher();
        payStored(0, 40);
        payStored(1, 30);
        pay({ 现金: 47, 微信: 20, 扫码收款: 20 });
      },
    },
  ],
  [
    'from one purse with gift money',
    { before: () => keepMoney(PayMode.MergePay), steps: () => payStored(0, 207) },
  ],
  [
    'together with an earlier sale',
    {
      stored: 0,
      due: 414,
      earlier: 207,
      before: owe,
      steps() {
        page.setVerifiedBills({ balance: -207, billIds: String(owed) });
        pay({ 现金: 414 });
      },
    },
  ],
  [
    'together with an old debt',
    {
      received: 247,
      returned: 207,
      before() {
        endow(-40);
      },
      steps: () => store.buyer.repayDebt(true),
    },
  ],
])(
  'a sale that is paid %s says so alike on its page, in lists, on paper and in the books, and so does its refund',
  async (_how, sale) => {
    const {
      stored = 5000,
      due = 207,
      received = due,
      voucher = 0,
      earlier = 0,
      pieces = 1,
      before,
      steps,
    } = sale;
    const isBack = pieces < 0;
    endow(stored);
    await before?.();
    await openPage(pieces);
    await steps();
    const empty = books();
    const saved = await page.onPayingConfirm();
    const id = Number(saved?.data.val);
    if (!saved) throw new Error(told.mock.lastCall?.slice(0, 2).join(': '));

    const [, ...totals] = new SaleSuccessStore(saved.data).dataSource.totalItems;
    expect(totals.map(({ value }) => value)).toEqual([money(due), money(received)]);
    expect(await saidOf(id, isBack)).toEqual(alike(due, received, isBack));
    const full = books();
    expect(plus(full, -empty, voucher)).toBe(isBack ? -received : received);
    const details = new SaleBillDetailsStore(id);
    await details.load();
    const isShown = !isBack && received > 0;
    expect([canShowcase(saved.data), details.canShowOrderShowcase]).toEqual([isShown, isShown]);
    if (isBack) return;

    const refund = new SalesBillRefundInfoStore(details.billItem as BillFullRecord);
    refund.setText('security', demoSecurityCode);
    await submitRefund(refund);
    const [{ id: refundId }] = ask('vx-rofa-sales-bill-list', { relBillId: id }).rows;
    // The voucher is the customer's again.
    const [dueBack, returned] = [due, sale.returned ?? received].map((money) =>
      plus(money, -earlier, -voucher),
    );
    expect(await saidOf(refundId, true)).toEqual(alike(dueBack, returned, true));
    expect(plus(full, -books())).toBe(returned);
  },
);

test('gift money that comes back with its goods is named on the page of their return', async () => {
  keepMoney(PayMode.SeparatePay);
  endow(5000);
  await openPage();
  await payStored(1, 207);
  await page.onPayingConfirm();
  await openPage(-1);
  page.clear();
  const details = new SaleBillDetailsStore(Number((await page.onPayingConfirm())?.data.val));
  await details.load();
  expect(details.realPayItem).toEqual({
    title: '实退',
    value: money(207),
    items: [expect.stringMatching(/^赠.*207\.00$/)],
  });
});

test('the page of a sale says what was due, what came on top of its goods and what is still owed', async () => {
  endow(0);
  await openPage();
  page.changeOtherCost('10');
  page.clear();
  pay({ 现金: 100 });
  const { data } = (await page.onPayingConfirm()) ?? {};
  const details = new SaleBillDetailsStore(Number(data?.val));
  const shown = async () => {
    await details.load();
    const { dueItem, realPayItem, unpaidItem } = details;
    return [dueItem.value, dueItem.items, realPayItem.value, unpaidItem?.value];
  };
  const otherCost = { title: '其他费用', value: money(10) };
  expect(await shown()).toEqual([money(217), [otherCost], money(100), money(117)]);

  // Paid with the next sale: nothing of it is open any more.
  await openPage();
  page.setVerifiedBills({ balance: -117, billIds: String(data?.val) });
  pay({ 现金: 324 });
  await page.onPayingConfirm();
  expect(await shown()).toEqual([money(217), [otherCost], money(100), undefined]);
});

test.each([
  ['with all that he owes', () => store.buyer.repayDebt(true)],
  ['by its bill', () => page.setVerifiedBills({ balance: -207, billIds: String(owed) })],
])(
  'before a sale is cancelled that has repaid an older debt %s, both pages say that this is owed again',
  async (_how, repay) => {
    endow(0);
    await owe();
    await openPage();
    repay();
    const id = Number((await page.onPayingConfirm())?.data.val);
    const details = new SaleBillDetailsStore(id);
    await details.load();
    const [row] = ask('vx-rofa-sales-bill-list', { id }).rows;
    for (const bill of [details.cancellable, dealOriginalBillToShow(BillType.SALE, row)]) {
      expect(cancelQuestion('isSureCancelBill', bill ?? {}).split('\n')).toEqual([
        expect.any(String),
        `退还现金 ${money(414)}`,
        `仍记为欠款 ${money(207)}`,
      ]);
    }
  },
);

test('the page of a sale says how much of what was received has repaid an older debt', async () => {
  endow(0);
  await owe();
  await openPage();
  store.buyer.repayDebt(true);
  const details = new SaleBillDetailsStore(Number((await page.onPayingConfirm())?.data.val));
  await details.load();
  expect([details.dueItem.value, details.realPayItem]).toEqual([
    money(207),
    { title: '实收', value: money(414), items: [`现金:${money(414)}`, `归还欠款:${money(207)}`] },
  ]);
});

test('who exchanges goods before they are paid finds their debt on both pages, and on both papers', async () => {
  const { val: compId } = ask('vx-mdm-saveCustomer', { userName: '换货还欠款' });
  const { spuID: tenantSpuId, colorID: colorId, sizeID: sizeId } = shirt;
  const pieces = (num: number, price: number) => {
    return { tenantSpuId, colorId, sizeId, num, price, realPrice: price, money: num * price };
  };
  const [{ id: accountId }] = stores.accountsStore.availableAccounts;
  const sell = (details: object[], totalMoney: number, paid: number): number =>
    ask('vx-rofa-saveBill', {
      isPend: 0,
      main: { hashKey: `exchange, ${totalMoney}`, compId, totalMoney },
      details,
      payways: [{ typeId: 1, accountId, money: paid, payFlag: 1, tallyType: 1 }],
      fin: {},
    }).val;
  const ids = [sell([pieces(3, 100)], 300, 50), sell([pieces(-1, 100), pieces(1, 140)], 40, 40)];
  const said = ids.map(async (id) => {
    const details = new SaleBillDetailsStore(id);
    await details.load();
    const { value, items } = details.unpaidItem ?? {};
    return [value, items, ...onPaper(id, '本单欠款', '其他单据转来的欠款')];
  });
  expect(await Promise.all(said)).toEqual([
    [money(150), [], 150, Number.NaN],
    [money(100), [{ title: '其他单据转来的欠款', value: money(100) }], 100, 100],
  ]);
});

test.each([
  [79.98, 0.02],
  [79.92, -0.02],
  [79.95, undefined],
])('what a sale of %d is rounded by is named on its page as on its paper', async (price, by) => {
  await setParameters({ sales_roundoff_mode: '4' });
  onTestFinished(() => setParameters({ sales_roundoff_mode: '0' }));
  store.reset();
  await store.addDetailItem(GoodsItem.copy(shirt, { price1: price }));
  page = new BillPayingScreenStore({ store, type: BillType.SALE }, () => true);
  await page.refresh();
  page.changeOtherCost('10');
  const id = Number((await page.onPayingConfirm())?.data.val);
  const details = new SaleBillDetailsStore(id);
  await details.load();
  expect(details.dueItem.items).toEqual([
    { title: '其他费用', value: money(10) },
    ...(by ? [{ title: '取整', value: moneyText(by) }] : []),
  ]);
  expect(onPaper(id, '取整')).toEqual([by ?? Number.NaN]);
});

test('sales stand in the order of what the list says was received', async () => {
  const sales = new BillHistoryStore(BillType.SALE);
  sales.sortUpdate({ key: 'payMoney' });
  await sales.reload();
  const received = sales.dataSource.map(({ showData }) => showData[0][1].num);
  const amounts = received.map((text) => Number(text.replace(/[¥,]/g, '')));
  expect(amounts.length).toBeGreaterThan(10);
  expect(amounts).toEqual(amounts.toSorted((one, other) => other - one));
});

test('the change that the cashier had worked out is on the page and on the paper, and on no other', async () => {
  const sell = async (change: number) => {
    store.reset();
    await store.addDetailItem(shirt);
    page = new BillPayingScreenStore({ store, type: BillType.SALE }, () => true);
    await page.refresh();
    if (change) store.accounts.change = change;
    const saved = await page.onPayingConfirm();
    return [saved?.data.change, ...onPaper(Number(saved?.data.val), '实收', '收到现金', '找零')];
  };
  expect(await sell(43)).toEqual([43, 207, 250, 43]);
  expect(await sell(0)).toEqual([0, 207, Number.NaN, Number.NaN]);
});
