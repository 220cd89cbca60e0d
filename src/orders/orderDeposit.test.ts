// @vitest-environment jsdom
import { beforeAll, expect, test, vi } from 'vitest';
import { testControl } from '../../server/core/testControl';
import { localAdapter } from '../../server/testShop';
import { OrderRecordStore } from '../bill/history/orderRecords/OrderRecordStore';
import { ask, openTestShop } from '../bill/testShop';
import { stores } from '../core/stores';
import { t } from '../core/texts/i18n';
import { settlePayment } from '../customer/pay/settlePayment';
import { NetClient } from '../net/NetClient';
import { OrderDepositStore } from './OrderDepositStore';
import { SaleOrderDetailsStore } from './SaleOrderDetailsStore';

const PAY = 'vx-rofa-sales-order-pay';

beforeAll(async () => {
  await openTestShop();
  testControl.start(true);
  NetClient.setRequestConfig({ adapter: localAdapter });
});

function place() {
  const [{ tenantSpuId, colorId, sizeId }] = ask('vx-syncdata', {
    table: 'dres_style_detail',
    pageSize: 1,
  }).rows;
  const compId = ask('vx-mdm-saveCustomer', { userName: `新娘${Math.random()}` }).val;
  const price = { num: 1, price: 1000, realPrice: 1000, money: 1000 };
  return ask('vx-rofa-saveSaleOrder', {
    isPend: 0,
    main: { hashKey: `order ${compId}`, compId, totalMoney: 1000 },
    details: [{ tenantSpuId, colorId, sizeId, ...price }],
    payways: [],
    fin: {},
  }).val as number;
}

async function open(id: number, money: number) {
  const store = new OrderDepositStore(id);
  await store.load();
  enter(store, money);
  return store;
}

function enter(store: OrderDepositStore, money: number) {
  const cash = stores.accountsStore.availableAccounts.find(({ chanId }) => chanId === 0);
  if (cash) store.setAmount(money, cash);
}

const paidOf = (id: number) => ask('vx-rofa-loadOrderDetails', { id }).main.payMoney;

test('who takes money for an order takes it for what he sees of it', async () => {
  const id = place();
  const [one, other] = [await open(id, 500), await open(id, 500)];
  await settlePayment(one);
  await expect(settlePayment(other)).rejects.toThrow('修改');
  expect([paidOf(id), other.order?.unpaid]).toEqual([500, 500]);
  await settlePayment(other);
  expect(paidOf(id)).toBe(1000);
});

test('a tap on an account brings what is still to be paid for the order', async () => {
  const id = place();
  await settlePayment(await open(id, 300));
  const store = new OrderDepositStore(id);
  await store.load();
  expect(store.totalMoney).toBe(0);
  const wechat = store.shownAccounts.find(({ account }) => account.name === '微信');
  if (wechat) store.moveMoney(wechat.account);
  expect(store.payText).toBe('微信:700');
  // A typed part is all that he pays today, on whatever account.
  const part = await open(id, 200);
  if (wechat) part.moveMoney(wechat.account);
  expect(part.payText).toBe('微信:200');
});

test('what an order still costs stands in the list, until it is paid', async () => {
  const id = place();
  const orders = new OrderRecordStore();
  const missing = async () => {
    await orders.reload();
    const order = orders.dataSource.find(({ key }) => key === String(id));
    return order?.showData.flat().find(({ title }) => title === t('stillToPay'))?.num;
  };
  expect(await missing()).toBe('¥1,000.00');
  await settlePayment(await open(id, 300));
  expect(await missing()).toBe('¥700.00');
  await settlePayment(await open(id, 700));
  expect(await missing()).toBeUndefined();
});

test('money that was entered before its order was chosen is there with the order', async () => {
  const id = place();
  const before = await open(id, 300);
  const store = new OrderDepositStore(id, before.handOver());
  expect(before.isTouched).toBe(false);
  await store.load();
  await settlePayment(store);
  expect(paidOf(id)).toBe(300);
});

test('an order that couldn’t be read takes no money, and what was typed meanwhile is there once it is read', async () => {
  const store = new OrderDepositStore(place());
  testControl.set('vx-rofa-loadOrderDetails', { drop: 'before', times: 1 });
  const reading = store.load();
  enter(store, 200);
  await expect(reading).rejects.toThrow();
  expect(store.isLoaded).toBe(false);
  await store.load();
  expect([store.isLoaded, store.totalMoney]).toEqual([true, 200]);
});

test('money for an order whose answer got lost is there once, and who corrected it or came back hears of it', async () => {
  const id = place();
  const pay = async (money: number) => {
    const store = await open(id, money);
    testControl.set(PAY, { drop: 'after', times: 1 });
    await expect(settlePayment(store)).rejects.toThrow('可能已经保存');
    return store;
  };
  await settlePayment(await pay(300));
  const corrected = await pay(200);
  enter(corrected, 250);
  await expect(settlePayment(corrected)).rejects.toThrow('¥200.00');
  await pay(100);
  await expect(open(id, 100)).rejects.toThrow('¥100.00');
  expect(paidOf(id)).toBe(600);
});

test('an order’s page and paper say on which day a part was paid later', async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() - 86_400_000 });
  const id = place();
  await settlePayment(await open(id, 300));
  vi.useRealTimers();
  await settlePayment(await open(id, 500));
  const order = new SaleOrderDetailsStore(id);
  await order.loadMallDetails();
  const deposit = order.basicCells.find(({ title }) => title === t('orderDeposit'));
  expect(deposit?.value).toMatch(/^¥800.00（\d\d-\d\d ¥500.00）$/);
  const paper = ask('vx-printer-saleOrderPrint', { id }).content.replaceAll('\\', '');
  expect(paper).toMatch(/· 现金 .* 300.00\|\n.*· 现金 \d\d-\d\d .* 500.00/);
});
