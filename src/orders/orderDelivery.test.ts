// @vitest-environment jsdom
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { seededRandom } from '../../server/core/random';
import { rows } from '../../server/core/records/db';
import { addFlows, post, stockFlows, total } from '../../server/core/records/ledger';
import { testControl } from '../../server/core/testControl';
import type { Sku } from '../../server/stock/openGoods';
import { localAdapter } from '../../server/testShop';
import { BillCustomPayModelType } from '../bill/BillCustomPayModelType';
import { BillType } from '../bill/BillType';
import { SaleBillDetailsStore } from '../bill/details/SaleBillDetailsStore';
import { roundAmount } from '../bill/editor/roundAmount';
import type { OrderRow } from '../bill/history/BillRow';
import { dealOriginalBillToShow } from '../bill/history/dealOriginalBillToShow';
import { orderToShow } from '../bill/history/orderRecords/orderToShow';
import { BillPayingScreenStore } from '../bill/paying/BillPayingScreenStore';
import { ScanPayWaitDialog } from '../bill/paying/scanPay/ScanPayWaitDialog';
import { ask, openTestShop, setParameters } from '../bill/testShop';
import { ActionSheet } from '../components/popup/ActionSheet';
import { AppAlert } from '../components/popup/AppAlert';
import { EventBus } from '../core/events/EventBus';
import { EventTypes } from '../core/events/EventTypes';
import { DateUtl } from '../core/numbers/DateUtl';
import { stores } from '../core/stores';
import type { GoodsItem } from '../db/GoodsItem';
import { GoodsSvc } from '../db/GoodsSvc';
import { NetClient } from '../net/NetClient';
import { figuresOf } from './delivery/BillDetailSPUGoodsCell';
import { changeOrder } from './delivery/changeOrder';
import { hearOfDelivery, resumeDelivery } from './delivery/resumeDelivery';
import { finishOrder } from './endOrder';
import { OrderDeliveryStore } from './OrderDeliveryStore';
import { SaleOrderDetailsStore } from './SaleOrderDetailsStore';

let goods: GoodsItem[];
let shirt: GoodsItem;
let trousers: GoodsItem;
const alert = vi.spyOn(AppAlert, 'alert').mockImplementation(() => undefined);

const PLAIN = {
  auto_fill_sales_deliver: '0',
  rofa_enable_verification: '0',
  sales_bill_allow_balance: '1',
  sales_roundoff_mode: '0',
  stored_pay_first: '0',
};

beforeAll(async () => {
  await openTestShop();
  NetClient.setRequestConfig({ adapter: localAdapter });
  testControl.start(true);
  const all = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 100, getBarcode: true });
  goods = all.filter(({ barcode, servFlag }) => barcode && !servFlag);
  [shirt] = goods;
  trousers = goods.find(({ spuID }) => spuID !== shirt.spuID) as GoodsItem;
});

beforeEach(async () => {
  alert.mockClear();
  await setParameters(PLAIN);
});

let count = 0;
const unique = () => {
  count += 1;
  return String(count).padStart(4, '0');
};

const cash = () => stores.accountsStore.availableAccounts.find(({ chanId }) => chanId === 0)?.id;
const stock = ({ spuID, colorID, sizeID }: GoodsItem) =>
  total('stock', stores.commonStore.shopId, spuID, colorID, sizeID);
const creditOf = (id: number) => total('balance', id) + total('stored', id);

interface Ordered {
  lines: [item: GoodsItem, num: number, price: number, typeId?: number][];
  /** 1 when all is paid in advance. */
  depositShare?: number;
  favorMoney?: number;
  otherCost?: number;
}

/** A new customer's order. */
function place({ lines, depositShare = 0, favorMoney = 0, otherCost = 0 }: Ordered) {
  const mobile = `1370000${unique()}`;
  const compId = ask('vx-mdm-saveCustomer', { userName: `客人${mobile}`, mobile }).val as number;
  const details = lines.map(([item, num, price, typeId]) => ({
    tenantSpuId: item.spuID,
    colorId: item.colorID,
    sizeId: item.sizeID,
    typeId,
    num,
    price,
    realPrice: price,
    money: Math.round(num * price * 100) / 100,
  }));
  const sum = details.reduce((all, { money }) => all + money, 0);
  const goods = roundAmount(sum, stores.commonStore.salesRoundoffMode, 2);
  const totalMoney = Math.round((goods + otherCost - favorMoney) * 100) / 100;
  const deposit = Math.round(totalMoney * depositShare * 100) / 100;
  const payways = deposit
    ? [{ typeId: 1, accountId: cash(), money: deposit, payFlag: 1, tallyType: 1 }]
    : [];
  const main = { hashKey: `order ${unique()}`, compId, totalMoney, favorMoney, otherCost };
  const form = { isPend: 0, main, details, payways, fin: { balance: 0 } };
  return { id: ask('vx-rofa-saveSaleOrder', form).val as number, compId, totalMoney };
}

async function open(id: number) {
  const store = new OrderDeliveryStore(id);
  await store.openOrder();
  return store;
}

async function openPayment(store: OrderDeliveryStore) {
  const page = new BillPayingScreenStore({ store, type: BillType.ORDER }, () => true);
  await page.refresh();
  return page;
}

/** Answers the next question. */
const press = (text: RegExp) =>
  alert.mockImplementationOnce((_title, _message, buttons) => {
    buttons?.find((button) => text.test(String(button.text)))?.onPress?.();
  });

const deliver = async (store: OrderDeliveryStore) => (await openPayment(store)).onPayingConfirm();
const orderOf = (id: number) => ask('vx-rofa-loadOrderDetails', { id });

test('of ten pieces six are scanned and go out, then two devices have the last four', async () => {
  const { id, compId } = place({ lines: [[shirt, 10, 25]], depositShare: 0.4 });
  const before = [stock(shirt), total('account', Number(cash()))];
  const first = await open(id);
  for (let piece = 0; piece < 6; piece += 1) {
    await first.delivery.counts.addDeliverNumByBarCode(String(shirt.barcode));
  }
  const page = await openPayment(first);
  expect([first.totalMoney, first.coveredMoney, first.totalSum]).toEqual([150, 100, 50]);
  expect([first.storedMoney, page.handedOver]).toEqual([0, 50]);
  const usage = { mode: 'order_convert', scene: 'sale' };
  expect(first.tracking.getSaleTrackingContext()).toMatchObject(usage);
  const saved = await page.onPayingConfirm();
  expect(saved?.data).toMatchObject({ orderId: id, isTotalDelivery: false });
  expect(orderOf(id).main).toMatchObject({ doneFlag: 1, deliverNum: 6 });

  const devices = [await open(id), await open(id)];
  for (const { delivery } of devices) delivery.counts.fill(String(shirt.spuID));
  expect((await deliver(devices[0]))?.data.isTotalDelivery).toBe(true);
  expect(await deliver(devices[1])).toBeUndefined();
  expect(alert.mock.calls.at(-1)?.[1]).toContain('只剩0件未发货');
  expect([stock(shirt), total('account', Number(cash()))]).toEqual([
    before[0] - 10,
    before[1] + 150,
  ]);
  expect(creditOf(compId)).toBe(0);
  expect(orderOf(id).main.doneFlag).toBe(2);
});

test('what was paid beyond an order pays something else at once', () => {
  const { compId } = place({ lines: [[shirt, 4, 25]], depositShare: 1.2 });
  const purse = ask('vx-acct-get-balanceAndScore', { traderKind: 2, traderId: compId });
  expect(purse).toMatchObject({ balance: 120, orderRestMoney: 100 });
});

test.each([
  ['stored', '1'],
  ['stored', '0'],
  ['gift', '1'],
  ['gift', '0'],
] as const)(
  'beside a deposit %s money pays the rest of what goes out (the shop gives credit: %s)',
  async (kind, mayOwe) => {
    await setParameters({ ...PLAIN, sales_bill_allow_balance: mayOwe });
    const { id, compId } = place({ lines: [[shirt, 2, 50]], depositShare: 0.4 });
    const store = await open(id);
    addFlows(compId, store.date, [{ what: kind, a: compId, num: 200 }]);
    await store.buyer.load();
    store.delivery.counts.fill(String(shirt.spuID));
    const page = await openPayment(store);
    store.storedPayment.pay(BillCustomPayModelType.balancePay, 60);
    expect([store.coveredMoney, store.storedMoney, store.totalSum]).toEqual([40, 60, 0]);
    const saved = await page.onPayingConfirm();
    expect(saved, String(alert.mock.calls.at(-1))).toBeTruthy();
    const { main } = ask('vx-rofa-getBillFull', { id: saved?.data.val });
    expect([main.prepaid, main.storedPaid + main.giftPaid]).toEqual([40, 60]);
    expect([creditOf(compId), total('gift', compId)]).toEqual(
      kind === 'gift' ? [0, 140] : [140, 0],
    );
  },
);

test.each([
  ['one of a team pays his own shirt', 1, '现金', 50, /^本人/, { drawer: 50, left: 100 }],
  ['he pays on his phone', 1, '微信', 50, /^本人/, { drawer: 50, left: 100 }],
  ['he gets change for a larger note', 1, '现金', 60, /^本人/, { drawer: 50, left: 100 }],
  ['he pays a part of it', 1, '现金', 20, /^本人/, { drawer: 20, left: 70 }],
  ['the deposit covers a part only', 0.3, '微信', 50, /^本人/, { drawer: 50, left: 30 }],
  ['the money was typed by habit', 1, '现金', 50, /^找零/, { drawer: 0, left: 50 }],
])('who pays goods himself that a deposit covers is asked about it: %s', async (...given) => {
  const [, depositShare, way, money, choice, expected] = given;
  // A shop that keeps balances would ask about the rest of the larger note, too.
  await setParameters({ ...PLAIN, sales_bill_allow_balance: '0' });
  const { id } = place({ lines: [[shirt, 2, 50]], depositShare });
  const store = await open(id);
  await store.delivery.counts.addDeliverNumByBarCode(String(shirt.barcode));
  const page = await openPayment(store);
  const item = store.accounts.items.find(({ account }) => account.name === way);
  const before = total('account', item?.account.id ?? 0);
  if (item) page.setAmount(item, money);

  press(/^取消/);
  expect(await page.onPayingConfirm()).toBeUndefined();
  press(choice);
  const saved = await page.onPayingConfirm();
  expect(saved?.data, String(alert.mock.calls.at(-1))).toMatchObject({
    totalMoney: 50,
    totalSum: 50,
  });
  const drawer = total('account', item?.account.id ?? 0) - before;
  expect({ drawer, left: orderOf(id).main.prepaid }).toEqual(expected);
});

test('who may not owe the rest pays it on another way, and still leaves the deposit', async () => {
  await setParameters({ ...PLAIN, sales_bill_allow_balance: '0' });
  const { id } = place({ lines: [[shirt, 2, 50]], depositShare: 0.3 });
  const store = await open(id);
  await store.delivery.counts.addDeliverNumByBarCode(String(shirt.barcode));
  const page = await openPayment(store);
  const itemOf = (name: string) =>
    store.accounts.items.find(({ account }) => account.name === name);
  const [notes, phone] = [itemOf('现金'), itemOf('微信')];
  if (!notes || !phone) throw new Error('No such accounts');
  store.buyer.spareDeposit();
  page.setAmount(notes, 10);
  press(/^取消/);
  expect(await page.onPayingConfirm()).toBeUndefined();
  page.moveTo(phone);
  expect(itemOf('微信')?.value).toBe(40);
  page.clear();
  expect([page.payingStore.dueMoney, page.payingStore.depositValue]).toEqual([20, '¥30.00']);
});

test('who says first that he pays himself is charged the whole price', async () => {
  const { id } = place({ lines: [[shirt, 2, 50]], depositShare: 0.3 });
  const store = await open(id);
  await store.delivery.counts.addDeliverNumByBarCode(String(shirt.barcode));
  const page = await openPayment(store);
  const { payingStore } = page;
  expect([payingStore.dueMoney, payingStore.depositValue]).toEqual([20, '¥30.00']);
  store.buyer.spareDeposit();
  expect([payingStore.dueMoney, payingStore.depositValue]).toEqual([50, '¥0.00']);
  // What he doesn't pay now, the deposit does: no page speaks of a debt that the books don't have.
  const [notes] = store.accounts.items.filter(({ account }) => account.id === cash());
  page.setAmount(notes, 40);
  const saved = await page.onPayingConfirm();
  expect(alert).not.toHaveBeenCalled();
  expect(saved?.data.payway).toBe('现金 ¥40.00, 定金抵扣 ¥10.00');
  expect(orderOf(id).main.prepaid).toBe(20);
});

test('who hands over one style of several begins with nothing, or takes all again', async () => {
  await setParameters({ ...PLAIN, auto_fill_sales_deliver: '1' });
  const others = goods.filter(({ spuID }) => spuID !== shirt.spuID).slice(0, 5);
  const lines = [shirt, ...others].map((item): Ordered['lines'][number] => [item, 2, 10]);
  const store = await open(place({ lines }).id);
  const { counts } = store.delivery;
  expect(counts.totalDeliveryNum).toBe(12);
  counts.fillAll(false);
  expect(store.isEmpty).toBe(true);
  counts.fill(String(shirt.spuID));
  expect([counts.totalDeliveryNum, store.totalMoney]).toEqual([2, 20]);
  counts.fillAll();
  expect([counts.totalDeliveryNum, store.isTotalDelivery]).toEqual([12, true]);
});

const settings: [reason: string, parameters: Record<string, string>][] = [
  ['one purse', {}],
  ['one purse that pays first', { stored_pay_first: '1' }],
  [
    'debts kept apart and forbidden',
    { rofa_enable_verification: '1', sales_bill_allow_balance: '0' },
  ],
  ['debts forbidden', { sales_bill_allow_balance: '0' }],
  ['rounded', { sales_roundoff_mode: '1', sales_bill_allow_balance: '0' }],
  ['rounded up', { sales_roundoff_mode: '2' }],
  ['rounded down', { sales_roundoff_mode: '3', rofa_enable_verification: '1' }],
];

test.each(settings)(
  'orders in random portions end at their own figures: %s',
  async (_reason, parameters) => {
    await setParameters({ ...PLAIN, ...parameters });
    const random = seededRandom(parameters.rofa_enable_verification ? 5 : 7);
    for (let round = 0; round < 8; round += 1) {
      const ordered: Ordered['lines'] = [
        [shirt, random.int(1, 6), random.int(100, 9999) / 100],
        [trousers, random.int(1, 4), random.int(100, 9999) / 100],
        [trousers, random.int(1, 2), random.int(100, 9999) / 100],
        [shirt, 1, 0, 2],
      ];
      const sum = ordered.reduce((all, [, num, price]) => all + num * price, 0);
      const favorMoney = random.chance(0.7) ? Math.floor(sum * random.next() * 90) / 100 : 0;
      const otherCost = random.chance(0.5) ? random.int(1, 20) : 0;
      const depositShare = random.pick([0, 0.1, 0.5, 1]);
      const money = total('account', Number(cash()));
      const pieces = [stock(shirt), stock(trousers)];
      const { id, compId, totalMoney } = place({
        lines: ordered,
        depositShare,
        favorMoney,
        otherCost,
      });

      let paidByGift = 0;
      for (let portion = 0; orderOf(id).main.doneFlag < 2; portion += 1) {
        const store = await open(id);
        for (const skus of store.delivery.counts.orgSPUsMap.values()) {
          for (const sku of skus.values()) {
            const open = sku.num - sku.deliverNum;
            store.delivery.counts.setNum(sku, portion > 5 ? open : random.int(0, open));
          }
        }
        if (store.isEmpty) continue;
        const saved = await deliver(store);
        expect(saved, String(alert.mock.calls.at(-1))).toBeTruthy();
        // The cash back of one portion pays for the next.
        paidByGift += ask('vx-rofa-getBillFull', { id: saved?.data.val }).fin.giftPayMoney;
      }
      const taken = total('account', Number(cash())) - money + paidByGift;
      expect([round, Math.round(taken * 100) / 100]).toEqual([round, totalMoney]);
      expect(Math.abs(creditOf(compId))).toBeLessThan(0.001);
      const nums = [ordered[0][1] + 1, ordered[1][1] + ordered[2][1]];
      expect([pieces[0] - stock(shirt), pieces[1] - stock(trousers)]).toEqual(nums);
    }
  },
);

test('pieces that are counted beside the open payment bring what the order says', async () => {
  const { id, totalMoney } = place({ lines: [[shirt, 4, 30]], favorMoney: 9, otherCost: 5 });
  const store = await open(id);
  const [sku] = store.delivery.counts.orgSPUsMap.get(String(shirt.spuID))?.values() ?? [];
  store.delivery.counts.setNum(sku as never, 1);
  const page = await openPayment(store);
  expect(store.totalMoney).toBe(30);
  store.delivery.counts.fill(String(shirt.spuID));
  expect([store.totalMoney, store.totalSum]).toEqual([totalMoney, totalMoney]);
  expect(await page.onPayingConfirm()).toBeTruthy();
  expect(ask('vx-rofa-findMallBillSales', { id }).rows).toMatchObject([{ totalMoney }]);
});

test('a fee that is typed stays when the payment is left, and follows other goods', async () => {
  const { id } = place({ lines: [[shirt, 4, 25]], otherCost: 10 });
  const store = await open(id);
  store.delivery.counts.fillAll();
  const page = await openPayment(store);
  page.changeOtherCost('15');
  store.resetPay();
  await openPayment(store);
  expect(store.totalMoney).toBe(115);
  store.resetPay();
  store.delivery.counts.setNum(store.delivery.counts.lines[0], 3);
  await openPayment(store);
  expect(store.totalMoney).toBe(75);
});

test('a gift is counted apart, and a full line leaves the next one room', async () => {
  const { id } = place({
    lines: [
      [shirt, 1, 30],
      [shirt, 2, 20],
      [shirt, 1, 0, 2],
      [trousers, 1, 0, 2],
    ],
  });
  const { counts } = (await open(id)).delivery;
  const scan = ({ barcode }: GoodsItem) => counts.addDeliverNumByBarCode(String(barcode));
  await Promise.all([scan(shirt), scan(shirt), scan(shirt)]);
  expect(counts.shares.map(({ share }) => share)).toEqual([1, 2, 0, 0]);
  await expect(scan(shirt)).rejects.toThrow('最大数量');
  await expect(scan(trousers)).rejects.toThrow('不在此订单');
  await expect(counts.addDeliverNumByBarCode('0000')).rejects.toThrow('不存在条码为0000的货品');
});

test('whoever fetches his order isn’t the customer of the next one’s sale', async () => {
  const { id, compId } = place({ lines: [[shirt, 2, 30]], depositShare: 1 });
  const { saleEditorStore: sale } = stores;
  const fetchOne = async () => {
    const store = await open(id);
    await store.delivery.counts.addDeliverNumByBarCode(String(shirt.barcode));
    await deliver(store);
  };
  await sale.buyer.choose({ id: compId, name: '客人' });
  await sale.addDetailItem(trousers);
  await fetchOne();
  expect(sale.customer?.id).toBe(compId);
  sale.deleteDetailItem(sale.detailItems[0].key);
  await fetchOne();
  expect(sale.customer).toBeNull();
});

test('ordered goods whose label names only their style go out by it', async () => {
  const { id } = place({ lines: [[shirt, 2, 30]] });
  const { counts } = (await open(id)).delivery;
  const variants = await GoodsSvc.fetchStyleVariants(shirt.code);
  const index = variants.findIndex(({ key }) => key === shirt.key);
  const sheet = vi.spyOn(ActionSheet, 'showActionSheetWithOptions');
  sheet.mockImplementationOnce((_options, choose) => choose(index));
  await counts.addDeliverNumByBarCode(shirt.code);
  expect(counts.countOf(shirt.key)).toBe(1);
});

test('what was counted half-way is there after a restart, within what is still open', async () => {
  await setParameters({ auto_fill_sales_deliver: '1' });
  const { id } = place({
    lines: [
      [shirt, 5, 30],
      [trousers, 2, 20],
    ],
  });
  const first = await open(id);
  await resumeDelivery(first);
  const [sku] = first.delivery.counts.orgSPUsMap.get(String(shirt.spuID))?.values() ?? [];
  first.delivery.counts.setNum(sku as never, 4);
  first.delivery.counts.fill(String(trousers.spuID), false);
  await first.keepDraft();

  // Somebody else delivers two shirts meanwhile.
  const other = await open(id);
  other.delivery.counts.setNum(sku as never, 2);
  other.delivery.counts.fill(String(trousers.spuID), false);
  await deliver(other);
  const restarted = await open(id);
  expect(restarted.totalNum).toBe(5);
  await resumeDelivery(restarted);
  expect(restarted.delivery.counts.shares.map(({ share }) => share)).toEqual([3, 0]);
});

test('a delivery whose answer was lost with the application isn’t made once more', async () => {
  const { id } = place({ lines: [[shirt, 4, 50]] });
  const store = await open(id);
  await resumeDelivery(store);
  const [sku] = store.delivery.counts.orgSPUsMap.get(String(shirt.spuID))?.values() ?? [];
  store.delivery.counts.setNum(sku as never, 2);
  testControl.set('vx-rofa-saveBill', { drop: 'after', times: 1 });
  alert.mockImplementationOnce((_title, _message, buttons) => buttons?.[0].onPress?.());
  await deliver(store);
  const restarted = await open(id);
  await resumeDelivery(restarted);
  expect(restarted.totalNum).toBe(0);
  expect(orderOf(id).main.deliverNum).toBe(2);
});

test('a delivery that was saved unheard, and whose correction ended with the application, is heard of', async () => {
  const { id } = place({ lines: [[shirt, 4, 50]] });
  const press = (button: number) =>
    alert.mockImplementationOnce((_title, _message, buttons) => buttons?.at(button)?.onPress?.());
  const count = ({ delivery }: OrderDeliveryStore, num: number) => {
    const [sku] = delivery.counts.orgSPUsMap.get(String(shirt.spuID))?.values() ?? [];
    delivery.counts.setNum(sku as never, num);
  };
  const store = await open(id);
  await resumeDelivery(store);
  count(store, 1);
  testControl.set('vx-rofa-saveBill', { drop: 'after', times: 1 });
  press(0);
  await deliver(store);
  count(store, 2);
  press(-1);
  await openPayment(store);
  expect(alert.mock.lastCall?.[1]).toContain('要更新该单据吗');
  await store.keepDraft();

  const restarted = await open(id);
  await resumeDelivery(restarted);
  expect(restarted.totalNum).toBe(0);
  // Under the old key, a second lost answer would pass for that of the first save.
  count(restarted, 2);
  testControl.set('vx-rofa-saveBill', { drop: 'after', times: 1 });
  press(-1);
  expect((await deliver(restarted))?.data.totalMoney).toBe(100);
  expect(orderOf(id).main.deliverNum).toBe(3);
});

test('a delivery to be paid online is heard of on its order’s page, and its money waited for', async () => {
  const { id } = place({ lines: [[shirt, 1, 50]] });
  const store = await open(id);
  await resumeDelivery(store);
  store.delivery.counts.fill(String(shirt.spuID));
  const page = await openPayment(store);
  const online = store.accounts.items.find(({ account }) => account.name === '扫码收款');
  page.moveTo(online as NonNullable<typeof online>);
  testControl.set('vx-rofa-saveBill', { drop: 'after', times: 1 });
  alert.mockImplementationOnce((_title, _message, buttons) => buttons?.[0].onPress?.());
  await page.onPayingConfirm();
  const wait = vi.spyOn(ScanPayWaitDialog, 'show').mockReturnValue(undefined as never);
  await hearOfDelivery(new OrderDeliveryStore(id));
  await vi.waitFor(() => expect(wait.mock.lastCall?.[0].model.value).toBe(50));
  await hearOfDelivery(new OrderDeliveryStore(id));
  expect(wait).toHaveBeenCalledTimes(1);
});

test('nothing goes out that the shop doesn’t have, where it may not owe pieces', async () => {
  const plenty = goods.find((item) => item.spuID !== shirt.spuID && stock(item) > 2) as GoodsItem;
  const left = stock(plenty);
  const { id } = place({
    lines: [
      [plenty, left + 5, 10],
      [plenty, 1, 0, 2],
    ],
  });
  await setParameters({
    auto_fill_sales_deliver: '1',
    invinout_checknum: '1',
  });
  const strict = await open(id);
  expect(strict.totalNum).toBe(left);
  const [sku] = strict.delivery.counts.orgSPUsMap.get(String(plenty.spuID))?.values() ?? [];
  expect(() => strict.delivery.counts.setNum(sku as never, left + 1)).toThrow('库存不足');
  await setParameters({ invinout_checknum: '0' });
  const lenient = await open(id);
  expect(lenient.totalNum).toBe(left);
  lenient.delivery.counts.fillAll();
  expect(lenient.totalNum).toBe(left + 6);
});

test('a shop that keeps no stock begins with all that was ordered', async () => {
  const { id } = place({ lines: [[shirt, 2, 10]] });
  await setParameters({ auto_fill_sales_deliver: '1' });
  // Its books have some that came back, and beyond them only what it has sold.
  const back = goods.find((item) => item.spuID !== shirt.spuID && stock(item) > 0);
  const counted = rows<Sku & { num: number }>(
    `SELECT tenantSpuId, colorId, sizeId, num FROM stock
     WHERE shopId = ? AND num > 0 AND tenantSpuId <> ?`,
    stores.commonStore.shopId,
    Number(back?.spuID),
  );
  const move = (sign: number) => {
    const moved = counted.map(({ num, ...sku }) => ({ ...sku, commitNum: sign * num }));
    post(999_999, DateUtl.dateStr(), stockFlows(moved, Number(stores.commonStore.shopId), 1));
  };
  move(-2);
  expect((await open(id)).totalNum).toBe(2);
  move(2);
});

test('a lost answer and a second press leave one sale, and the cashier gets it', async () => {
  const { id, compId } = place({ lines: [[shirt, 2, 50]], depositShare: 0.5 });
  const before = stock(shirt);
  const store = await open(id);
  store.delivery.counts.fill(String(shirt.spuID));
  alert.mockImplementation((_title, _message, buttons) => buttons?.at(-1)?.onPress?.());
  testControl.set('vx-rofa-saveBill', { drop: 'after', times: 1 });
  const saved = await deliver(store);
  alert.mockImplementation(() => undefined);
  expect(saved?.data.billNo).toBeTruthy();
  expect([before - stock(shirt), creditOf(compId)]).toEqual([2, 0]);
  expect(ask('vx-rofa-findMallBillSales', { id }).rows).toHaveLength(1);
});

test('where debts are kept apart, a delivery shows its deposit beside what was paid now', async () => {
  await setParameters({ rofa_enable_verification: '1' });
  const { id } = place({ lines: [[shirt, 2, 50]], depositShare: 0.3 });
  const store = await open(id);
  store.delivery.counts.fill(String(shirt.spuID));
  const page = await openPayment(store);
  const { takenMoney, dueMoney } = page.payingStore;
  expect([takenMoney, dueMoney]).toEqual([70, 70]);
  const saved = await page.onPayingConfirm();
  expect(saved?.data.payway).toMatch(/ ¥70.00, 定金抵扣 ¥30.00$/);
  const sale = new SaleBillDetailsStore(Number(saved?.data.val));
  await sale.load();
  expect(sale.realPayItem.items).toEqual([expect.stringMatching(/:¥70.00$/), '定金抵扣:¥30.00']);
  const [row] = ask('vx-rofa-sales-bill-list', { id: saved?.data.val }).rows;
  const [money] = dealOriginalBillToShow(BillType.SALE, row).showData;
  expect(money.map(({ num }) => num)).toEqual(['¥100.00', '¥100.00']);
});

test('“sixty will do” at a delivery is what comes now, beside the deposit', async () => {
  const { id } = place({ lines: [[shirt, 2, 50]], depositShare: 0.3 });
  const store = await open(id);
  store.delivery.counts.fill(String(shirt.spuID));
  const page = await openPayment(store);
  expect([page.takeOnly(-5), page.takeOnly(71)]).toEqual([
    '请输入金额',
    '请输入不大于¥70.00的数值',
  ]);
  expect(page.takeOnly(60)).toBeUndefined();
  expect([page.payingStore.dueMoney, store.favorMoney, store.totalMoney]).toEqual([60, 10, 90]);
  const saved = await page.onPayingConfirm();
  expect(saved?.data.payway).toMatch(/ ¥60.00, 定金抵扣 ¥30.00$/);
});

test('what an order was let off is agreed: its goods go out without a question', async () => {
  const { id } = place({ lines: [[shirt, 2, 50]], favorMoney: 60, depositShare: 0.5 });
  const store = await open(id);
  store.delivery.counts.fill(String(shirt.spuID));
  const saved = await deliver(store);
  expect([saved?.data.payway, alert.mock.calls]).toEqual([expect.stringMatching(/ ¥20.00, /), []]);
});

test('with a cancelled order its deposit leaves the statements and books that stand open', async () => {
  const { id } = place({ lines: [[shirt, 2, 50]], depositShare: 0.5 });
  const details = new SaleOrderDetailsStore(id);
  await details.loadMallDetails();
  const renew = vi.fn();
  EventBus.on(EventTypes.SYNC_RCBILL, renew);
  await changeOrder(details, () => details.orderCancellation(details.seen));
  EventBus.off(EventTypes.SYNC_RCBILL, renew);
  expect(renew).toHaveBeenCalled();
});

test('an order names what was let off and came on top, and nothing of a cancelled one is still to come', async () => {
  const { id } = place({ lines: [[shirt, 2, 50]], favorMoney: 3, otherCost: 5 });
  const details = new SaleOrderDetailsStore(id);
  await details.loadMallDetails();
  const said = details.basicCells.map(({ title, value }) => `${title} ${value}`);
  expect(said).toEqual(expect.arrayContaining(['抹零 ¥3.00', '其他费用 ¥5.00']));
  const open = async () => {
    await details.loadMallDetails();
    const row = orderToShow(BillType.SALE, details.orderOriginalData?.main as OrderRow, '');
    return [figuresOf(details.goodsLines, details).note, row.showData[1][1].num];
  };
  expect(await open()).toEqual(['未发货 2', '2']);
  await details.orderCancellation(details.seen);
  expect(await open()).toEqual(['未发货 0', '0']);
});

test('an order that was finished without an answer isn’t said to be cancelled', async () => {
  const { id } = place({ lines: [[shirt, 1, 50]] });
  const order = new SaleOrderDetailsStore(id);
  testControl.set('vx-rofa-orderDone', { drop: 'after', times: 1 });
  await expect(order.orderDone(order.seen)).rejects.toThrow();
  await expect(order.orderCancellation(order.seen)).rejects.toThrow('不能作废');
});

test('who ends an order while its customer takes the goods along reads how they are handed over', async () => {
  const { id } = place({ lines: [[shirt, 1, 50]] });
  const order = new SaleOrderDetailsStore(id);
  await order.loadMallDetails();
  finishOrder(order);
  expect(alert.mock.lastCall?.[1]).toMatch(/^顾客取走货品，请改点“发货”。\n/);
});

test('an order that is finished takes no delivery, and frees its deposit', async () => {
  const { id, compId } = place({ lines: [[shirt, 4, 50]], depositShare: 0.5 });
  const restMoney = () =>
    ask('vx-acct-get-balanceAndScore', { traderKind: 2, traderId: compId }).orderRestMoney;
  const store = await open(id);
  const [sku] = store.delivery.counts.orgSPUsMap.get(String(shirt.spuID))?.values() ?? [];
  store.delivery.counts.setNum(sku as never, 1);
  const late = await open(id);
  late.delivery.counts.fill(String(shirt.spuID));
  await deliver(store);
  expect(restMoney()).toBe(50);
  ask('vx-rofa-orderDone', { id });
  expect([restMoney(), creditOf(compId)]).toEqual([0, 50]);
  expect(await deliver(late)).toBeUndefined();
  expect(alert.mock.calls.at(-1)?.[1]).toContain('已完成');
});

test('an order that was changed while it was counted goes out as it is now', async () => {
  const { id, compId } = place({ lines: [[shirt, 5, 50]] });
  const store = await open(id);
  const [sku] = store.delivery.counts.orgSPUsMap.get(String(shirt.spuID))?.values() ?? [];
  store.delivery.counts.setNum(sku, 4);
  const { main, details } = orderOf(id);
  const line = { ...details[0], num: 3, price: 40, realPrice: 40, money: 120 };
  const edited = { ...main, id, compId, totalMoney: 120 };
  ask('vx-rofa-saveSaleOrder', { main: edited, details: [line], payways: [] });
  const page = await openPayment(store);
  expect(await page.onPayingConfirm()).toBeUndefined();
  expect(alert.mock.calls.at(-1)?.[1]).toContain('最新内容');
  expect([store.totalNum, store.totalMoney]).toEqual([3, 120]);
  expect((await page.onPayingConfirm())?.data.isTotalDelivery).toBe(true);
});
