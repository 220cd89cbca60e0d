// @vitest-environment jsdom
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { total } from '../../server/core/records/ledger';
import { BillCustomPayModelType } from '../bill/BillCustomPayModelType';
import { BillType } from '../bill/BillType';
import { BillPayingScreenStore } from '../bill/paying/BillPayingScreenStore';
import { ask, openTestShop, setParameters } from '../bill/testShop';
import { DateUtl } from '../core/numbers/DateUtl';
import { stores } from '../core/stores';
import { CollectionStore } from '../customer/pay/CollectionStore';
import { settlePayment } from '../customer/pay/settlePayment';
import type { GoodsItem } from '../db/GoodsItem';
import { GoodsSvc } from '../db/GoodsSvc';
import { OrderDeliveryStore } from '../orders/OrderDeliveryStore';
import { OrderDepositStore } from '../orders/OrderDepositStore';
import { PurchaseEditorStore } from '../purchase/PurchaseEditorStore';
import { PurchaseOrderDeliveryStore } from '../purchase/storage/PurchaseOrderDeliveryStore';

const DAY_MS = 24 * 60 * 60 * 1000;
let dress: GoodsItem;

beforeAll(async () => {
  await openTestShop();
  await setParameters({ stored_pay_first: '0', rofa_enable_verification: '0' });
  [dress] = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 1 });
  // Only the date is faked, so promises and timers go on as usual while months pass.
  vi.useFakeTimers({ toFake: ['Date'] });
});
afterAll(() => void vi.useRealTimers());

/**
 * Counts from the date already set, so the waits add up: 60 and four times 30 make the 180 days of
 * the first test.
 */
const wait = (days: number) => vi.setSystemTime(Date.now() + days * DAY_MS);
const cash = () => stores.accountsStore.availableAccounts.find(({ chanId }) => chanId === 0);
/**
 * The server's ledger is asked, not the app, so the sums check what was booked.
 */
const drawer = () => total('account', Number(cash()?.id));
const paid = (money: number) => [
  { typeId: 1, accountId: cash()?.id, money, payFlag: 1, tallyType: 1 },
];
const lines = (price: number) => {
  const { spuID: tenantSpuId, colorID: colorId, sizeID: sizeId } = dress;
  return [{ tenantSpuId, colorId, sizeId, num: 1, price, realPrice: price, money: price }];
};

async function pay(store: CollectionStore | OrderDepositStore, money: number) {
  await store.load();
  // The page must open with nothing filled in; the amount comes from whoever pays.
  expect(store.totalMoney).toBe(0);
  const account = cash();
  if (account) store.setAmount(money, account);
  await settlePayment(store);
}

// She pays 3000, 2000 and 1000 beforehand and 6800 on fetching, together 12800; the shop pays the
// maker 2000 and then 1900. Each payment must reach the drawer once, which the last line adds up.
test('what a bride and her shop pay in half a year for one dress is asked for once', async () => {
  const before = drawer();
  const compId = ask('vx-mdm-saveCustomer', { userName: '新娘' }).val as number;
  const order = { compId, totalMoney: 10_800 };
  const { val: id } = ask('vx-rofa-saveSaleOrder', {
    isPend: 0,
    main: { ...order, hashKey: 'bride' },
    details: lines(10_800),
    payways: paid(3000),
    fin: {},
  });
  const maker = ask('vx-mdm-saveSupplier', { name: '婚纱厂' }).val as number;
  const { val: ordered } = ask('vx-rofa-savePurchaseOrder', {
    isPend: 0,
    main: { hashKey: 'maker', compId: maker, totalMoney: 3900 },
    details: lines(3900),
    payways: paid(2000),
    fin: {},
  });

  wait(60);
  const figures = () => ask('vx-acct-get-balanceAndScore', { traderKind: 2, traderId: compId });
  // 10800 less the 3000 already paid.
  expect(figures().unpaidOrders).toMatchObject([{ id, money: 7800 }]);
  const former = drawer();
  await pay(new OrderDepositStore(id), 2000);
  expect(drawer() - former).toBe(2000);
  // The report starts at today, 60 days after the first deposit, so just the new one may appear,
  // tied to the order by its id.
  const ofToday = ask('vx-fin-acct-flow-list-report', {
    accId: cash()?.id,
    proDateGte: DateUtl.dateStr(),
  });
  expect(ofToday.rows).toMatchObject([{ finIoId: id, money: 2000 }]);

  // She takes a dearer one.
  wait(30);
  // The order is loaded for its version and its payments, which go back with the change as they
  // are; the drawer would show it if they were booked a second time.
  const saved = ask('vx-rofa-loadOrderDetails', { id });
  ask('vx-rofa-saveSaleOrder', {
    isPend: 0,
    main: { ...order, id, ver: saved.main.ver, hashKey: 'dearer', totalMoney: 12_800 },
    details: lines(12_800),
    payways: saved.payways,
    fin: {},
  });

  // Nobody says what this is for.
  wait(30);
  await pay(new CollectionStore({ id: compId }), 1000);

  wait(30);
  const purchase = new PurchaseEditorStore();
  purchase.setSupplier({ id: maker, name: '婚纱厂' });
  await purchase.loadBalance();
  // For the supplier's order, money is the deposit already paid, 2000, not the 1900 still to come.
  expect(purchase.customer?.openOrders).toMatchObject([{ id: ordered, money: 2000 }]);
  const arrival = new PurchaseOrderDeliveryStore(ordered);
  await arrival.openOrder();
  const bought = new BillPayingScreenStore({ store: arrival, type: BillType.PURCHASE }, () => true);
  await bought.refresh();
  expect(bought.payingStore.dueMoney).toBe(1900);
  await bought.onPayingConfirm();

  wait(30);
  const delivery = new OrderDeliveryStore(id);
  await delivery.openOrder();
  const page = new BillPayingScreenStore({ store: delivery, type: BillType.ORDER }, () => true);
  await page.refresh();
  // The dearer dress costs 12800 and 5000 are paid on the order, so 7800 remain. The 1000 paid
  // without a purpose isn't taken off here; it is offered as a balance to pay with.
  expect(page.payingStore.dueMoney).toBe(7800);
  // A function, so that the value compared below is read after the filling.
  const own = () =>
    page.customPayModels.filter(({ type }) => type === BillCustomPayModelType.balancePay);
  for (const model of own()) page.fillStoredMoney(model);
  expect([own()[0].value, delivery.accounts.total]).toEqual([1000, 6800]);
  await page.onPayingConfirm();
  expect(figures()).toMatchObject({ balance: 0, unpaidOrders: [] });
  expect(drawer() - before).toBe(12_800 - 3900);
});

test('an order of an old ledger leaves the counted drawer as it is, and its deposit pays when the dress is fetched', async () => {
  const counted = drawer();
  // The balance of 1000 comes with the new customer and not through a payment, so the drawer has
  // to stay as it was.
  const compId = ask('vx-mdm-saveCustomer', { userName: '老顾客', balance: 1000 }).val as number;
  const { val: id } = ask('vx-rofa-saveSaleOrder', {
    isPend: 0,
    main: { compId, totalMoney: 3900, hashKey: 'old ledger' },
    details: lines(3900),
    payways: [],
    fin: {},
  });
  expect(drawer()).toBe(counted);

  const delivery = new OrderDeliveryStore(id);
  await delivery.openOrder();
  const page = new BillPayingScreenStore({ store: delivery, type: BillType.ORDER }, () => true);
  await page.refresh();
  const [own] = page.customPayModels.filter(
    ({ type }) => type === BillCustomPayModelType.balancePay,
  );
  page.fillStoredMoney(own);
  await page.onPayingConfirm();
  // 3900 less the 1000 of the balance is 2900 in cash, and nothing of the balance is left.
  expect([drawer() - counted, total('stored', compId)]).toEqual([2900, 0]);
});
