import { transform } from 'receiptline';
import { beforeAll, expect, test, vi } from 'vitest';
import { post, total } from '../../../server/core/ledger';
import { insert, records } from '../../../server/core/record';
import { AppAlert } from '../../components/popup/AppAlert';
import { plus } from '../../core/DecimalMath';
import { stores } from '../../core/stores';
import { CustomerQuery } from '../../db/CustomerQuery';
import { GoodsItem } from '../../db/GoodsItem';
import { GoodsSvc } from '../../db/GoodsSvc';
import { readMarkup } from '../../print/paper/markup';
import { BillType } from '../BillType';
import { SaleBillDetailsV2Store } from '../details/SaleBillDetailsV2Store';
import { dealOriginalBillToShow } from '../history/dealOriginalBillToShow';
import { PayMode } from '../StoredPayRules';
import type { SaleEditorStore } from '../sale/SaleEditorStore';
import { canShowcase } from '../showcase/showcaseOrder';
import { SaleSuccessStore } from '../success/stores/SaleSuccessStore';
import { ask, openTestShop, setParameters } from '../testShop';
import { BillPayingScreenStore } from './BillPayingScreenStore';
import { switchScoreDeduction } from './points/deductScore';
import { ScanPayWaitDialog } from './scanPay/ScanPayWaitDialog';

let store: SaleEditorStore;
let shirt: GoodsItem;
let customer: { id: number; name: string };
let page: BillPayingScreenStore;

const told = vi.spyOn(AppAlert, 'alert').mockImplementation((_title, _message, buttons) => {
  buttons?.at(-1)?.onPress?.();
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
  const [goods] = await GoodsSvc.fetchGoodsItems(undefined, undefined, 1, 0);
  shirt = GoodsItem.copy(goods, { price1: 207 });
  const [buyer] = await CustomerQuery.getCustomerItems();
  customer = { id: buyer.id, name: buyer.userName };
  await setParameters({ sales_discount_mode: '3', stored_pay_first: '0' });
  ask('vx-fin-acct-finAcctComp-saveRechargePayMode', { payMode: PayMode.SeparatePay });
  insert(
    'grouponCoupon',
    { code: '8803', title: '代金券', dealMarketPrice: 50, count: 99 },
    session(),
  );
  const funds = [
    ['stored', 5000],
    ['gift', 5000],
    ['score', 1000],
  ] as const;
  post(
    -1,
    store.date,
    funds.map(([what, num]) => ({ what, a: customer.id, num: num - total(what, customer.id) })),
  );
});

function pay(amounts: Record<string, number>) {
  for (const item of store.accounts.items) {
    const money = amounts[item.account.name];
    if (money !== undefined) page.setAmount(item, money);
  }
}

const payStored = (place: number, money: number) =>
  page.payStored(store.storedPayment.models[place], money);
function addVoucher() {
  const [coupon] = ask('vx-qtr-groupon-findCoupons', { code: '8803' }).rows;
  page.setPlatformCoupons([{ coupon, useCount: 1 }]);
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
  return words.map((word) => Number(text.match(new RegExp(`^${word} +(-?[\\d.]+)`, 'm'))?.[1]));
}

test.each<
  [
    string,
    { due?: number; received?: number; voucher?: number; pieces?: number; steps: () => void },
  ]
>([
  ['with points', { due: 197, received: 197, steps: () => switchScoreDeduction(store, true) }],
  ['in cash', { steps: () => pay({ 现金: 207 }) }],
  ['back in cash', { pieces: -1, steps: () => pay({ 现金: 207 }) }],
  ['on three accounts', { steps: () => pay({ 现金: 100, 微信: 57, 支付宝: 50 }) }],
  ['by a scanned code', { steps: () => pay({ 现金: 0, 扫码收款: 207 }) }],
  ['from stored money', { steps: () => payStored(0, 207) }],
  ['with gift money', { steps: () => payStored(1, 207) }],
  ['with a voucher', { steps: addVoucher, voucher: 50 }],
  ['in part', { received: 100, steps: () => pay({ 现金: 100 }) }],
  ['later', { received: 0, steps: () => page.clear() }],
  ['too much', { received: 250, steps: () => pay({ 现金: 250 }) }],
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
])(
  'a sale that is paid %s says so alike on its page, in lists, on paper and in the books',
  async (_how, sale) => {
    const { due = 207, received = due, voucher = 0, pieces = 1, steps } = sale;
    page?.close();
    store.reset();
    await store.buyer.choose(customer);
    await store.addDetailItem(shirt, pieces);
    page = new BillPayingScreenStore({ store, type: BillType.SALE }, () => true);
    await page.refresh();
    steps();
    const before = books();
    const saved = await page.onPayingConfirm();
    const id = Number(saved?.data.val);
    if (!saved) throw new Error(told.mock.lastCall?.slice(0, 2).join(': '));

    const money = (amount: number) => `¥${amount.toFixed(2)}`;
    const [, ...totals] = new SaleSuccessStore(saved.data).dataSource.totalItems;
    const [row] = ask('vx-rofa-sales-bill-list', { id }).rows;
    const [[listedDue, listed]] = dealOriginalBillToShow(BillType.SALE, row).showData;
    const details = new SaleBillDetailsV2Store(id);
    await details.load();
    const isBack = pieces < 0;
    expect({
      page: totals.map(({ value }) => value),
      list: [listedDue.num, listed.num],
      details: details.realPayItem.value,
      paper: onPaper(id, ...(isBack ? ['应退', '实退'] : ['应收', '实收'])),
      books: plus(books(), -before, voucher),
      isShown: canShowcase(saved.data),
    }).toEqual({
      page: [money(due), money(received)],
      list: [due, received].map((amount) => (isBack ? `-${money(amount)}` : money(amount))),
      details: money(received),
      paper: [due, received],
      books: isBack ? -received : received,
      isShown: !isBack && received > 0,
    });
    expect(details.canShowOrderShowcase).toBe(!isBack && received > 0);
  },
);

test('the change that the cashier had worked out is on the page and on the paper, and on no other', async () => {
  const sell = async (change: number) => {
    store.reset();
    await store.addDetailItem(shirt);
    page = new BillPayingScreenStore({ store, type: BillType.SALE }, () => true);
    await page.refresh();
    if (change) store.change = change;
    const saved = await page.onPayingConfirm();
    return [saved?.data.change, ...onPaper(Number(saved?.data.val), '实收', '收到现金', '找零')];
  };
  expect(await sell(43)).toEqual([43, 207, 250, 43]);
  expect(await sell(0)).toEqual([0, 207, Number.NaN, Number.NaN]);
});
