import { autorun } from 'mobx';
import { beforeAll, expect, test, vi } from 'vitest';
import { total } from '../../../server/core/records/ledger';
import { dateText, daysAgo } from '../../../server/core/records/record';
import { payByScan } from '../../../server/demo/payByScan';
import { demoSecurityCode } from '../../../server/demo/seedUnit';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { Toast } from '../../components/popup/Toast';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { BillRecordType } from '../BillRecordType';
import { BillSubType } from '../BillSubType';
import { BillType } from '../BillType';
import { SecurityCodePrompt } from '../refund/SecurityCodePrompt';
import { ask, openTestShop } from '../testShop';
import { BillHistoryCoreStore } from './BillHistoryCoreStore';
import type { BillHistoryRow } from './BillHistoryRow';
import type { BillHistoryStore } from './BillHistoryStore';
import { BillQueryApi } from './BillQueryApi';
import { invalidateRecord } from './finance/invalidateRecord';
import { PaymentRecordStore } from './finance/PaymentRecordStore';
import { ReceiptRecordStore } from './finance/ReceiptRecordStore';
import { RechargeRecordStore } from './finance/RechargeRecordStore';
import type { HistoryListStore } from './HistoryListStore';
import { HistoryLists } from './HistoryLists';
import type { HistoryOpening } from './HistoryOpening';
import { OrderRecordStore } from './orderRecords/OrderRecordStore';

const SHOP = 11;
const day = dateText();

vi.mock('../../components/popup/asyncConfirmAlert', () => ({ asyncConfirmAlert: vi.fn() }));
vi.mock('react-native-qrcode-svg', () => ({ default: () => null }));

let sku: { tenantSpuId: number; colorId: number; sizeId: number };
let accounts: Record<string, number>;
let customer: number;
let number = 0;

beforeAll(async () => {
  await openTestShop();
  [sku] = ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 1 }).rows;
  const { rows } = ask('vx-fin-acct-list-by-tenantReal', { shopId: SHOP });
  accounts = Object.fromEntries(
    rows.map((row: { name: string; id: number }) => [row.name, row.id]),
  );
  customer = ask('vx-mdm-saveCustomer', { userName: '白小鱼', mobile: '13800990078' }).val;
});

const cash = (money: number) => ({
  typeId: 1,
  accountId: accounts.现金,
  money,
  payFlag: 1,
  tallyType: 1,
});
const scanned = (money: number, payFlag: number) => ({
  typeId: 16384 + 2,
  accountId: accounts.扫码收款,
  money,
  payFlag,
  tallyType: 2,
});

function head(main: object) {
  number += 1;
  return { hashKey: `records ${number}`, shopId: SHOP, compId: customer, proDate: day, ...main };
}

const line = (num: number, more?: object) => ({
  ...sku,
  num,
  price: 100,
  realPrice: 100,
  money: num * 100,
  ...more,
});

const ids = (store: HistoryListStore<{ key: string | number }>) =>
  store.dataSource.map(({ key }) => Number(key));

const sums = (store: HistoryListStore<unknown>) =>
  Object.fromEntries(store.sumBarDataSource.map(({ key, value }) => [key, value]));

test('returns and sales to linked shops have lists of their own', async () => {
  const sell = (num: number, main: object = {}, more?: object) =>
    ask('vx-rofa-saveBill', {
      isPend: 0,
      main: head({ ...main, totalMoney: num * 100 }),
      details: [line(num, more)],
      payways: [cash(num * 100)],
      fin: { balance: 0 },
    }).val as number;
  const sale = sell(2);
  const linked = sell(1, { srcType: BillRecordType.RetailStoreBill });
  const [{ id: relBillDetId }] = ask('vx-rofa-getBillFull', { id: sale }).details;
  const asReturn = { srcType: BillRecordType.SaleReturnBill, relBillId: sale };
  const back = sell(-1, asReturn, { relBillDetId });
  const listed = async (store: BillHistoryStore) => {
    await store.reload();
    return ids(store).filter((id) => [sale, linked, back].includes(id));
  };
  const lists = new HistoryLists({});
  expect(await listed(lists.getStore(BillSubType.SALE) as BillHistoryStore)).toEqual([back, sale]);
  expect(await listed(lists.getStore(BillSubType.LINK) as BillHistoryStore)).toEqual([linked]);
  const returns = lists.getStore(BillSubType.SALE_RETURN) as BillHistoryStore;
  expect(await listed(returns)).toEqual([back]);
  returns.setFilter({ deliverFlagIn: ['0'] });
  expect(await listed(returns)).toEqual([]);

  // A number means one bill, whichever list is asked for it.
  const { main: linkedMain } = ask('vx-rofa-getBillFull', { id: linked });
  const sales = lists.getStore(BillSubType.SALE) as BillHistoryStore;
  sales.onSearchChange({ searchToken: linkedMain.billNo });
  expect(await listed(sales)).toEqual([linked]);
  sales.onSearchChange({});

  returns.setFilter({});
  expect(await listed(returns)).toEqual([back]);
  const container = new BillHistoryCoreStore(BillType.SALE);
  container.follow(lists);
  const second = sell(-1, asReturn, { relBillDetId });
  await container.reloadBillWithBillSubType(BillSubType.SALE);
  expect(ids(returns)).toContain(second);

  // Where somebody searched before, a new one is seen as well.
  sales.onSearchChange({ searchToken: linkedMain.billNo });
  sales.setFilter({ deliverFlagIn: ['0'] });
  expect(await listed(sales)).toEqual([]);
  const newest = sell(1);
  await container.showNewest(BillSubType.SALE);
  expect([ids(sales)[0], sales.searchText, sales.isFiltered]).toEqual([newest, '', false]);

  // What one customer bought stands together.
  const own = new HistoryLists({ isFromBuyRecords: true, passedFilterParam: { compId: customer } });
  const bought = own.getStore(BillSubType.SALE) as BillHistoryStore;
  expect(await listed(bought)).toEqual([back, linked, sale]);

  const other = ask('vx-mdm-saveCustomer', { userName: '何小满', mobile: '13800990079' }).val;
  const { main, details } = ask('vx-rofa-getBillFull', { id: linked });
  const payways = [cash(100)];
  ask('vx-rofa-saveBill', {
    isPend: 0,
    main: { ...main, hashKey: 'moved', compId: other },
    details,
    payways,
    fin: { balance: 0 },
  });
  const toast = vi.spyOn(Toast, 'show').mockReturnValue();
  await bought.updateBill(linked);
  expect(toast).toHaveBeenCalledWith(expect.stringMatching(`${main.billNo}.*何小满`));
  expect(ids(bought)).not.toContain(linked);
});

test.each([
  ['sales', () => new HistoryLists({}).getStore(BillSubType.SALE) as BillHistoryStore],
  ['recharges', () => new RechargeRecordStore()],
])(
  'a list of %s that follows other tills keeps its pages, and shows no loading',
  async (_name, open) => {
    const store = open();
    store.pageSize = 1;
    store.setOuterInjectDate({ start: '2000-01-01', end: day });
    await store.reload();
    await store.loadMore();
    const states: unknown[] = [];
    const stop = autorun(() =>
      states.push([
        store.isReloading,
        'accountSummaryStatus' in store && store.accountSummaryStatus,
      ]),
    );
    await store.reloadShown();
    expect([ids(store).length, states.length]).toEqual([2, 1]);
    await store.load(true);
    stop();
    expect(states.length).toBeGreaterThan(1);
  },
);

test('an order says how much of it is still to come, until all is delivered', async () => {
  const { val: order } = ask('vx-rofa-saveSaleOrder', {
    isPend: 0,
    main: head({ totalMoney: 600 }),
    details: [line(6)],
    payways: [cash(50)],
    fin: { balance: 0 },
  });
  const orders = new OrderRecordStore();
  orders.openWith({ passedFilterParam: { compId: customer } });
  const [{ id: relBillDetId }] = ask('vx-rofa-loadOrderDetails', { id: order }).details;
  const deliver = (num: number) =>
    ask('vx-rofa-saveBill', {
      isPend: 0,
      main: head({ srcType: BillRecordType.OrderBill, relBillId: order, totalMoney: num * 100 }),
      details: [line(num, { relBillDetId })],
      payways: [cash(num * 100)],
      fin: { balance: 0 },
    }).val;
  const withState = async (state: number) => {
    orders.setFilter({ doneFlagIn: [String(state)] });
    await orders.reload();
    return ids(orders);
  };

  expect(await withState(0)).toEqual([order]);
  expect(sums(orders)).toMatchObject({ totalNum: 6, unDeliveryNum: 6, pay1: '¥50.00' });
  const part = deliver(2);
  expect(await withState(0)).toEqual([]);
  expect(await withState(1)).toEqual([order]);
  expect(sums(orders)).toMatchObject({ totalNum: 6, unDeliveryNum: 4 });
  expect(orders.dataSource[0].footerTags).toMatchObject([{ content: 'delivery_some' }]);
  deliver(4);
  expect(await withState(2)).toEqual([order]);
  ask('vx-rofa-cancellationBill', { id: part });
  expect(await withState(1)).toEqual([order]);
  expect(sums(orders)).toMatchObject({ unDeliveryNum: 2 });
  ask('vx-rofa-orderDone', { id: order });
  expect(await withState(3)).toEqual([order]);
  expect(sums(orders)).toMatchObject({ totalNum: 6, unDeliveryNum: 0 });
});

test('orders begin with what is still to come, whenever it was ordered; of one supplier all stand together', async () => {
  const { val: supplier } = ask('vx-mdm-saveSupplier', { org: { name: '青禾制衣' } });
  const place = (proDate: string, payways: object[] = []): number =>
    ask('vx-rofa-savePurchaseOrder', {
      isPend: 0,
      main: head({ compId: supplier, proDate, totalMoney: 200 }),
      details: [line(2)],
      payways,
      fin: { balance: 0 },
    }).val;
  const earlier = place(daysAgo(40));
  const over = place(day);
  const paid = place(day, [cash(50)]);
  ask('vx-rofa-purchaseOrderDone', { id: over });
  const open = async (opening: HistoryOpening) => {
    const lists = new HistoryLists(opening);
    lists.getStore(BillSubType.PURCHASE);
    const store = lists.getStore(BillSubType.PURCHASE_ORDER);
    await store.reload();
    return store;
  };
  const own = (store: HistoryListStore<BillHistoryRow>) =>
    ids(store).filter((id) => [earlier, over, paid].includes(id));

  const today = { start: day, end: day };
  for (const opening of [{}, { date: today }]) {
    const orders = await open(opening);
    expect([own(orders), orders.showsWaiting]).toEqual([[paid, earlier], true]);
    await orders.showAll();
    expect([own(orders), orders.showsWaiting]).toEqual([[paid, over, earlier], false]);
  }
  const passedFilterParam = { compId: supplier };
  const all = await open({ isFromBuyRecords: true, passedFilterParam });
  expect(ids(all)).toEqual([paid, over, earlier]);
  // Nothing was paid of the others yet, and what their goods cost is paid with the goods.
  const amounts = all.dataSource.map(({ showData }: BillHistoryRow) => showData[0].slice(1));
  expect(amounts).toMatchObject([[{ title: '定金', num: '¥50.00' }], [], []]);
});

test('whoever goes from one list to another sees the same days, but all that still waits', () => {
  const { SALE, SALE_ORDER, SALE_DETAILS, SALE_RETURN } = BillSubType;
  const lists = new HistoryLists({});
  const daysOf = (kind: BillSubType) => lists.getStore(kind).days;
  const today = daysOf(SALE_DETAILS);
  const january = { start: '2026-01-01', end: '2026-01-31' };
  lists.getStore(SALE).chooseDays(january);
  for (const [from, to] of [
    [SALE, SALE_DETAILS],
    [SALE_DETAILS, SALE_ORDER],
    [SALE_ORDER, SALE_RETURN],
  ])
    lists.turn(from, to);
  expect([SALE_DETAILS, SALE_ORDER, SALE_RETURN].map(daysOf)).toEqual([january, {}, today]);
});

test('whoever goes from one list to another sees the same shops', () => {
  const { SALE, SALE_DETAILS, RECEIPT_BILL, SALE_ORDER } = BillSubType;
  const lists = new HistoryLists({});
  const choose = (kind: BillSubType, key: string) => {
    const list = lists.getStore(kind);
    list.setFilter(list.panel.choose(list.filterDataSource, 'shopId', { key, name: '' }));
  };
  const askedBy = (from: BillSubType, to: BillSubType) =>
    lists.getStore(lists.turn(from, to)).requestParams().shopId;
  choose(SALE, '-1');
  const all = [SALE_DETAILS, RECEIPT_BILL, SALE_ORDER].map((kind) => askedBy(SALE, kind));
  expect(all).toEqual([undefined, undefined, undefined]);
  choose(RECEIPT_BILL, String(SHOP));
  expect(askedBy(RECEIPT_BILL, SALE)).toBe(String(SHOP));
});

test('recharges are summed up by account and state of payment, and gone from all sums when invalidated', async () => {
  const recharge = (rechargeMoney: number, giftsMoney: number, payway: object) =>
    ask('vx-mdm-payForRechargeMoney', {
      isPend: '0',
      main: head({ rechargeMoney, giftsMoney }),
      payways: [payway],
      fin: { balance: 0 },
    }).val;
  const before = total('account', accounts.现金);
  const failed = recharge(300, 0, scanned(300, -1));
  const paid = recharge(500, 50, cash(500));
  expect([total('stored', customer), total('gift', customer)]).toEqual([500, 50]);

  const recharges = new RechargeRecordStore();
  const passedFilterParam = { compId: customer };
  recharges.openWith({ passedFilterParam });
  const load = async () => {
    await recharges.reload();
    await vi.waitFor(() => expect(recharges.accountSummaryStatus).toBe('success'));
  };
  await load();
  expect(ids(recharges)).toEqual([paid, failed]);
  expect(sums(recharges)).toMatchObject({
    rechargeMoney: '¥500.00',
    giftsMoney: '¥50.00',
    'account:现金': '¥500.00',
    'scan-pay:-1': '¥300.00',
  });
  const [row, unpaid] = recharges.dataSource;
  vi.mocked(asyncConfirmAlert).mockResolvedValue(false);
  await invalidateRecord('recharge', unpaid);
  // Nothing came that could go back.
  expect(vi.mocked(asyncConfirmAlert).mock.lastCall?.[0].message).toBe(t('isSureCancelBill'));
  await invalidateRecord('recharge', row);
  expect(total('stored', customer)).toBe(500);
  vi.mocked(asyncConfirmAlert).mockResolvedValueOnce(true);
  await invalidateRecord('recharge', row);
  await load();
  expect(ids(recharges)).toEqual([failed]);
  expect(sums(recharges)).toMatchObject({ rechargeMoney: '¥0.00', giftsMoney: '¥0.00' });
  expect(sums(recharges)).not.toHaveProperty('account:现金');
  expect([total('stored', customer), total('gift', customer)]).toEqual([0, 0]);
  expect(total('account', accounts.现金)).toBe(before);

  // Among one customer's payments the cancelled ones can stand with the others, and don't count.
  recharges.setFilter({ withInvalid: true });
  expect(recharges.requestParams()).not.toHaveProperty('flag');
  await load();
  expect(ids(recharges)).toEqual([paid, failed]);
  expect(sums(recharges)).toMatchObject({ rechargeMoney: '¥0.00', giftsMoney: '¥0.00' });
  for (const [wallets, found] of [
    [['hasAliOnlinePay'], [failed]],
    [['hasWxOnlinePay'], []],
    [['hasAliOnlinePay', 'hasWxOnlinePay'], [failed]],
  ]) {
    recharges.setFilter({ wallets });
    await load();
    expect(ids(recharges)).toEqual(found);
  }
  const offered = (store: RechargeRecordStore) => store.filterDataSource.map(({ key }) => key);
  expect(offered(recharges)).toEqual(expect.arrayContaining(['wallets', 'withInvalid']));
  expect(offered(new RechargeRecordStore())).not.toContain('withInvalid');

  recharges.openWith({ passedFilterParam, filter: { onlinePayFlagIn: -1 } });
  const state = recharges.filterDataSource.find(({ key }) => key === 'onlinePayFlagIn');
  expect(state?.result).toMatchObject([{ key: -1 }]);
  await load();
  expect(ids(recharges)).toEqual([failed]);
  recharges.setFilter({ onlinePayFlagIn: [1] });
  await load();
  expect(ids(recharges)).toEqual([]);
});

test('receipts stand apart from sales; sums that can’t be had leave the rows and are asked for again', async () => {
  const { val: receipt } = ask('vx-rofa-saveBill', {
    isPend: 0,
    main: head({ srcType: BillRecordType.CollectionBill, totalMoney: 0 }),
    details: [],
    payways: [cash(80)],
    fin: { balance: 80 },
  });
  const receipts = new ReceiptRecordStore();
  receipts.openWith({ passedFilterParam: { compId: customer } });
  vi.spyOn(BillQueryApi, 'loadBillSum').mockRejectedValueOnce(new Error('合计暂不可用'));
  await receipts.reload();
  await vi.waitFor(() => expect(receipts.accountSummaryStatus).toBe('error'));
  expect(receipts.accountSummaryError).toBe('合计暂不可用');
  expect(ids(receipts)).toEqual([receipt]);
  await receipts.retryAccountSummary();
  expect(sums(receipts)).toMatchObject({ payMoney: '¥80.00', 'account:现金': '¥80.00' });

  const may = vi.spyOn(stores.commonStore, 'hasPermission').mockReturnValue(false);
  expect(new Set(Object.values(sums(receipts)))).toEqual(new Set(['***']));
  expect(receipts.requestParams().shopId).toBe(SHOP);
  may.mockRestore();
});

test('payments to suppliers have the money that left each account', async () => {
  const { id: compId } = ask('vx-syncdata', { table: 'sc_org_supp', pageSize: 1 }).rows[0];
  const payment = { ...head({ compId }), accountId: accounts.银行卡, payMoney: 120, payCap: 4 };
  const { val } = ask('vx-mdm-payForGiveMoney', payment);
  const payments = new PaymentRecordStore();
  payments.openWith({ passedFilterParam: { compId } });
  await payments.reload();
  await vi.waitFor(() => expect(payments.accountSummaryStatus).toBe('success'));
  expect(ids(payments)).toEqual([val]);
  expect(sums(payments)).toEqual({ payMoney: '¥120.00', 'account:银行卡': '¥120.00' });
});

test('a recharge that came by scan goes back with the security code', async () => {
  const main = head({ rechargeMoney: 200 });
  const payways = [scanned(200, 0)];
  const { val } = ask('vx-mdm-payForRechargeMoney', { isPend: '0', main, payways });
  payByScan(ask, val, { kind: 'recharge' });
  const recharges = new RechargeRecordStore();
  recharges.openWith({ passedFilterParam: { id: val } });
  await recharges.reload();
  const code = vi.spyOn(SecurityCodePrompt, 'show').mockResolvedValueOnce(undefined);
  vi.mocked(asyncConfirmAlert).mockResolvedValue(true);
  const [row] = recharges.dataSource;
  await invalidateRecord('recharge', row);
  expect(total('stored', customer)).toBe(200);
  code.mockResolvedValueOnce(demoSecurityCode);
  await invalidateRecord('recharge', row);
  expect(total('stored', customer)).toBe(0);
});

test('days that are chosen above a list hold in its panel too, and today is tomorrow another day', () => {
  const store = new HistoryLists({}).getStore(BillSubType.SALE);
  const { panel, days: today = {} } = store;
  const confirmPanel = (shape?: object) => {
    panel.follow(store.filterDataSource);
    panel.open();
    if (shape) panel.setResult('shape', shape);
    store.setFilter(panel.confirm());
  };
  const july = { start: '2026-07-01', end: '2026-07-31' };
  confirmPanel(july);
  expect(store.days).toEqual(july);
  store.chooseDays(today);
  confirmPanel();
  expect(store.days).toEqual(today);

  const tomorrow = Date.now() + 24 * 3600 * 1000;
  vi.useFakeTimers({ now: tomorrow, toFake: ['Date'] });
  store.load(true).catch(() => undefined);
  expect(store.days).not.toEqual(today);
  vi.useRealTimers();
});

test.each([
  ['the last 7 days stay seven', 6, 6],
  ['others grow', 4, 5],
])('a list that stays open overnight has the new day: %s', (_case, from, fromThen) => {
  const chosen = { start: daysAgo(from), end: daysAgo(0) };
  const byHand = new HistoryLists({}).getStore(BillSubType.SALE);
  byHand.chooseDays(chosen);
  const opened = new HistoryLists({}).getStore(BillSubType.SALE);
  opened.openWith({ date: chosen });
  vi.useFakeTimers({ now: Date.now() + 24 * 3600 * 1000, toFake: ['Date'] });
  for (const store of [byHand, opened]) {
    store.load(true).catch(() => undefined);
    expect(store.days).toEqual({ start: daysAgo(fromThen), end: daysAgo(0) });
  }
  vi.useRealTimers();
});
