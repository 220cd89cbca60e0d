// @vitest-environment jsdom
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { total } from '../../../server/core/records/ledger';
import { update } from '../../../server/core/records/record';
import type { Sku } from '../../../server/stock/openGoods';
import { BillType } from '../../bill/BillType';
import { BillCopyAsOptions } from '../../bill/copyAs/BillCopyAsOptions';
import { copyBillAs } from '../../bill/copyAs/copyBillAs';
import type { BillFullRecord } from '../../bill/details/BillFullRecord';
import { BillApiSvc } from '../../bill/editor/BillApiSvc';
import { BillPayingScreenStore } from '../../bill/paying/BillPayingScreenStore';
import { NEEDS_CONSENT } from '../../bill/saveRefusals';
import { ask, openTestShop, setParameters } from '../../bill/testShop';
import { AppAlert } from '../../components/popup/AppAlert';
import { plus } from '../../core/numbers/DecimalMath';
import { stores } from '../../core/stores';
import { DbSyncSvc } from '../../db/DbSyncSvc';
import type { GoodsItem } from '../../db/GoodsItem';
import { GoodsSvc } from '../../db/GoodsSvc';
import { KZError } from '../../net/KZError';
import { NetErrorType } from '../../net/NetErrorType';
import { PurchaseOrderDetailsStore } from '../details/PurchaseOrderDetailsStore';
import { PurchaseEditorStore } from '../PurchaseEditorStore';
import { enterPurchaseOrderDelivery } from './enterPurchaseOrderDelivery';
import { OrderBillStorageStore } from './OrderBillStorageStore';
import { PurchaseOrderDeliveryStore } from './PurchaseOrderDeliveryStore';

let shirt: GoodsItem;
let trousers: GoodsItem;
const alert = vi.spyOn(AppAlert, 'alert').mockImplementation(() => undefined);

beforeAll(async () => {
  await openTestShop();
  await DbSyncSvc.execTasks(['sc_org_supp'], true);
  stores.purchaseEditorStore = new PurchaseEditorStore();
  await setParameters({ auto_fill_sales_deliver: '0' });
  const all = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 100, getBarcode: true });
  const ofSupplier = all.filter(({ suppId, barcode }) => suppId === all[0].suppId && barcode);
  [shirt] = ofSupplier;
  trousers = ofSupplier.find(({ spuID }) => spuID !== shirt.spuID) as GoodsItem;
});

beforeEach(() => alert.mockClear());

let count = 0;

/** An order of so many pieces, line by line. */
function place(lines: [item: GoodsItem, num: number][], payways: object[] = []): number {
  count += 1;
  const details = lines.map(([item, num]) => ({
    tenantSpuId: item.spuID,
    colorId: item.colorID,
    sizeId: item.sizeID,
    num,
    price: 30,
    realPrice: 30,
    money: num * 30,
  }));
  const totalMoney = details.reduce((sum, { money }) => sum + money, 0);
  const main = { hashKey: `order ${count}`, compId: shirt.suppId, totalMoney };
  const form = { isPend: 0, main, details, payways, fin: { balance: 0 } };
  return ask('vx-rofa-savePurchaseOrder', form).val;
}

async function open(id: number) {
  const store = new PurchaseOrderDeliveryStore(id);
  await store.openOrder();
  return store;
}

async function receive(store: PurchaseOrderDeliveryStore) {
  const page = new BillPayingScreenStore({ store, type: BillType.PURCHASE }, () => true);
  await page.refresh();
  page.clear();
  return page.onPayingConfirm();
}

const press = (text: string) =>
  alert.mockImplementationOnce((_title, _message, buttons) =>
    buttons?.find((button) => button.text === text)?.onPress?.(),
  );

const stock = ({ spuID, colorID, sizeID }: GoodsItem) =>
  total('stock', stores.commonStore.shopId, spuID, colorID, sizeID);

test('of ten pieces six arrive and are scanned in; two devices then have the last four', async () => {
  const id = place([[shirt, 10]]);
  const before = stock(shirt);
  const first = await open(id);
  expect([first.totalNum, first.customer?.id]).toEqual([0, shirt.suppId]);
  const code = String(shirt.barcode);
  const answers = await Promise.all(
    Array.from({ length: 6 }, () => first.delivery.counts.addDeliverNumByBarCode(code)),
  );
  expect(answers.at(-1)).toContain('本次入库:6 未入库:10');
  // Where an order's goods come in, servers know the key of the save by this name.
  expect(first.formData().main.hashkey).toBe(first.hashkey);
  const saved = await receive(first);
  expect(saved?.data).toMatchObject({ totalNum: 6, totalMoney: 180, printTag: true });
  expect(first.delivery.counts.hasCounted).toBe(false);

  const details = new PurchaseOrderDetailsStore(id);
  await details.loadMallDetails();
  expect(details.basicCells.map(({ value }) => value)).toEqual(
    expect.arrayContaining(['部分入库', 10, 4, 6]),
  );

  const devices = [await open(id), await open(id)];
  for (const { delivery } of devices) delivery.counts.fill(String(shirt.spuID));
  expect(await receive(devices[0])).toBeTruthy();
  expect(await receive(devices[1])).toBeUndefined();
  const said = `${shirt.code} ${shirt.colorName} ${shirt.sizeName}只剩0件未入库`;
  expect(alert.mock.calls.at(-1)?.[1]).toContain(said);
  // The page shows what is left of it.
  expect(devices[1].delivery.counts.visibleRows).toEqual([]);
  expect(stock(shirt)).toBe(before + 10);
  await details.loadMallDetails();
  expect(details.footerOptions.map(({ type }) => type)).toEqual(['print', 'done']);
});

test('what a delivery without an answer has moved stays on it when a correction is refused', async () => {
  const id = place([
    [shirt, 4],
    [trousers, 2],
  ]);
  const [own, other] = [await open(id), await open(id)];
  own.delivery.counts.fill(String(shirt.spuID));
  other.delivery.counts.fill(String(trousers.spuID));
  const { savePurchaseBill } = BillApiSvc;
  vi.spyOn(BillApiSvc, 'savePurchaseBill').mockImplementationOnce(async (form) => {
    await savePurchaseBill(form);
    throw new KZError(NetErrorType.TimeOut, '请求超时');
  });
  press('取消');
  expect(await receive(own)).toBeUndefined();
  expect(await receive(other)).toBeTruthy();
  own.delivery.counts.fill(String(trousers.spuID));
  press('更新单据');
  expect(await receive(own)).toBeUndefined();
  expect(alert.mock.calls.at(-1)?.[1]).toContain('只剩0件未入库');
  expect(own.delivery.counts.countOf(shirt.key)).toBe(4);
});

test('a delivery is received as it was counted, or not at all, also after a question', async () => {
  const id = place([[shirt, 4]]);
  const before = stock(shirt);
  const [own, other] = [await open(id), await open(id)];
  own.delivery.counts.fill(String(shirt.spuID));
  await other.delivery.counts.addDeliverNumByBarCode(String(shirt.barcode));
  vi.spyOn(BillApiSvc, 'savePurchaseBill').mockImplementationOnce(async () => {
    expect(await receive(other)).toBeTruthy();
    throw new KZError(NetErrorType.BusinessError, '是否继续？', { errorCode: NEEDS_CONSENT });
  });
  press('继续');
  expect(await receive(own)).toBeUndefined();
  expect(stock(shirt)).toBe(before + 1);
});

test('what was paid with an order isn’t paid again for its goods', async () => {
  const cash = stores.accountsStore.availableAccounts.find(({ chanId }) => chanId === 0);
  const before = [total('account', Number(cash?.id)), total('balance', Number(shirt.suppId))];
  const id = place([[shirt, 4]], [{ typeId: 1, accountId: cash?.id, money: 80, payFlag: 1 }]);
  for (const [portion, paid, payway] of [
    [2, 0, '定金抵扣 ¥60.00'],
    [2, 40, '现金 ¥40.00, 定金抵扣 ¥20.00'],
  ] as const) {
    const store = await open(id);
    const [sku] = store.delivery.counts.orgSPUsMap.get(String(shirt.spuID))?.values() ?? [];
    store.delivery.counts.setNum(sku as never, portion);
    const page = new BillPayingScreenStore({ store, type: BillType.PURCHASE }, () => true);
    await page.refresh();
    expect([store.totalMoney, store.totalSum, page.payingStore.owe]).toEqual([60, paid, 0]);
    const { dueMoney, takenMoney } = page.payingStore;
    expect([dueMoney, takenMoney]).toEqual([paid, paid]);
    expect(await page.onPayingConfirm()).toMatchObject({ data: { payway } });
  }
  const after = [total('account', Number(cash?.id)), total('balance', Number(shirt.suppId))];
  expect(after).toEqual([before[0] - 120, before[1]]);
});

test('what isn’t open can’t be scanned, and no count goes beyond the order', async () => {
  const { counts } = (await open(place([[shirt, 1]]))).delivery;
  await expect(counts.addDeliverNumByBarCode('0000')).rejects.toThrow('不存在条码为0000的货品');
  await expect(counts.addDeliverNumByBarCode(String(trousers.barcode))).rejects.toThrow('不在此单');
  await counts.addDeliverNumByBarCode(String(shirt.barcode));
  await expect(counts.addDeliverNumByBarCode(String(shirt.barcode))).rejects.toThrow(
    '超过了订单未入库的数量',
  );
  expect(counts.totalDeliveryNum).toBe(1);
});

test('a size is counted in the colour that is chosen, and only where that colour has it', async () => {
  const skus: Sku[] = ask('vx-syncdata', { table: 'dres_style_detail' }).rows;
  const ofStyle = skus.filter(({ tenantSpuId }) => tenantSpuId === shirt.spuID);
  const [colorA, colorB] = [...new Set(ofStyle.map(({ colorId }) => colorId))];
  const [small, large] = [...new Set(ofStyle.map(({ sizeId }) => sizeId))];
  const sku = (colorID: number, sizeID: number) => ({ ...shirt, colorID, sizeID }) as GoodsItem;
  const {
    delivery: { counts },
  } = await open(
    place([
      [sku(colorA, small), 2],
      [sku(colorB, small), 3],
      [sku(colorB, large), 4],
    ]),
  );
  const spuId = String(shirt.spuID);
  const shown = () =>
    counts.visibleRows.flatMap((row) =>
      row.type === 'header' ? [] : (counts.skuOf(row.data) ?? []),
    );
  counts.toggle(spuId);
  expect(shown().map(({ colorId, sizeId }) => [colorId, sizeId])).toEqual([[colorA, small]]);
  counts.setNum(shown()[0], 2);
  counts.selectColor(spuId, colorB);
  expect(shown()).toHaveLength(2);
  counts.setNum(shown()[0], 1);
  expect(() => counts.setNum(shown()[1], 5)).toThrow('超过了订单未入库的数量');
  expect(counts.shares.map(({ share }) => share)).toEqual([2, 1, 0]);
});

test('goods that the shop has deleted count nowhere, and one hears of them first', async () => {
  const id = place([
    [shirt, 2],
    [trousers, 3],
  ]);
  const session = { unitId: stores.commonStore.unitId } as never;
  update('dres_style', trousers.spuID, { flag: -1 }, session);
  const store = new PurchaseOrderDetailsStore(id);
  await store.loadMallDetails();
  const navigate = vi.fn();
  const entering = enterPurchaseOrderDelivery({
    store,
    orderId: id,
    navigation: { navigate } as never,
  });
  await vi.waitFor(() => expect(alert).toHaveBeenCalled());
  const [, message, buttons] = alert.mock.calls.at(-1) ?? [];
  expect(message).toContain('部分货品已被删除');
  buttons?.at(-1)?.onPress?.();
  await entering;
  expect(navigate).toHaveBeenCalledWith('PurchaseOrderDeliveryScreen', { orderId: id });
  const delivery = await open(id);
  for (const spuId of delivery.delivery.counts.orgSPUsMap.keys())
    delivery.delivery.counts.fill(spuId);
  expect([delivery.totalNum, delivery.totalMoney]).toEqual([2, 60]);
  update('dres_style', trousers.spuID, { flag: 1 }, session);
});

test('a new price is entered in the order, or in a purchase once something of it has come', async () => {
  const owed = () => -total('balance', Number(shirt.suppId));
  const stateOf = (id: number) => ask('vx-rofa-loadPurchaseOrderDetails', { id }).main;
  const takeIn = async (id: number, num: number) => {
    const store = await open(id);
    const [sku] = store.delivery.counts.orgSPUsMap.get(String(shirt.spuID))?.values() ?? [];
    store.delivery.counts.setNum(sku as never, num);
    expect(await receive(store)).toBeTruthy();
  };
  const before = owed();
  const id = place([[shirt, 2]]);
  const { main, details } = ask('vx-rofa-loadPurchaseOrderDetails', { id });
  const dearer = details.map((line: object) => ({ ...line, realPrice: 32.4, money: 64.8 }));
  const form = { main: { ...main, totalMoney: 64.8 }, details: dearer, payways: [] };
  ask('vx-rofa-savePurchaseOrder', form);
  await takeIn(id, 2);
  expect([owed(), stateOf(id).doneFlag]).toEqual([plus(before, 64.8), 2]);

  const begun = place([[shirt, 2]]);
  await takeIn(begun, 1);
  const { ver } = stateOf(begun);
  ask('vx-rofa-purchaseOrderDone', { id: begun, ver });
  const { spuID: tenantSpuId, colorID: colorId, sizeID: sizeId, suppId: compId } = shirt;
  const line = { tenantSpuId, colorId, sizeId, num: 1, price: 32.4, realPrice: 32.4, money: 32.4 };
  const bought = { hashKey: 'dearer', compId, totalMoney: 32.4 };
  ask('vx-rofa-savePurchaseBill', { main: bought, details: [line], payways: [] });
  expect([owed(), stateOf(begun).diffNum]).toEqual([plus(before, 64.8, 62.4), 0]);
});

test('all that is open is stored in one step, and owed at the order’s prices', async () => {
  const id = place([[shirt, 3]]);
  const order = ask('vx-rofa-loadPurchaseOrderDetails', { id });
  const store = new OrderBillStorageStore(order as never);
  store.storageAll();
  const before = [stock(shirt), total('balance', Number(shirt.suppId))];
  expect(await store.commitOrderStorage()).toBe(3);
  expect([stock(shirt), total('balance', Number(shirt.suppId))]).toEqual([
    before[0] + 3,
    before[1] - 90,
  ]);
});

test('who stores an order that was changed meanwhile keeps his count, and sees what is open now', async () => {
  const id = place([[shirt, 3]]);
  const order = ask('vx-rofa-loadPurchaseOrderDetails', { id });
  const store = new OrderBillStorageStore(order as never);
  store.storageAll();
  const { main, details } = order;
  const changed = details.map((line: object) => ({ ...line, num: 2, money: 60 }));
  const form = { main: { ...main, totalMoney: 60 }, details: changed, payways: [] };
  ask('vx-rofa-savePurchaseOrder', form);
  const before = stock(shirt);
  await expect(store.commitOrderStorage()).rejects.toThrow('3 → 2');
  expect([store.totalStorageNum, stock(shirt)]).toEqual([2, before]);
  await store.commitOrderStorage();
  expect(stock(shirt)).toBe(before + 2);
});

test('twelve came of ten: the order takes ten, and two get a purchase at its price', async () => {
  const id = place([[shirt, 10]]);
  const store = new OrderBillStorageStore(ask('vx-rofa-loadPurchaseOrderDetails', { id }));
  const [{ key }] = store.orderStorageInfo;
  store.editStorageNum(key, 12);
  store.noteSurplus(key, 2);
  expect(await store.commitOrderStorage()).toBe(10);
  const navigate = vi.fn();
  const { PURCHASE_BILL } = BillCopyAsOptions;
  const options = { keepsParty: true };
  await copyBillAs(
    PURCHASE_BILL,
    store.surplusBill as BillFullRecord,
    { navigate } as never,
    options,
  );
  const [route, { data }] = navigate.mock.lastCall ?? [];
  expect([route, data.main.compId]).toEqual(['PurchaseBillEditor', shirt.suppId]);
  expect(data.details).toMatchObject([{ tenantSpuId: shirt.spuID, num: 2, realPrice: 30 }]);
  // Who corrects the number has nothing left over.
  store.editStorageNum(key, 9);
  expect(store.surplusBill).toBeUndefined();
});
