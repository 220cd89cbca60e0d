import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { linesOf } from '../../../server/bill/billLines';
import { total } from '../../../server/core/records/ledger';
import { insert, records, update } from '../../../server/core/records/record';
import type { Kind } from '../../../server/core/records/recordFields';
import { stores } from '../../core/stores';
import { DbSyncSvc } from '../../db/DbSyncSvc';
import type { GoodsItem } from '../../db/GoodsItem';
import { GoodsSvc } from '../../db/GoodsSvc';
import { GoodsApi } from '../../goods/GoodsApi';
import { PurchaseEditorStore } from '../../purchase/PurchaseEditorStore';
import { CheckBillEditorStore } from '../../stock/check/CheckBillEditorStore';
import { TransfersEditorStore } from '../../stock/shopBills/TransfersEditorStore';
import { BillDetailItem } from '../editor/BillDetailItem';
import { BillModel } from '../editor/BillModel';
import type { CoreBillEditorStore } from '../editor/CoreBillEditorStore';
import type { PickerEditorStore } from '../goodsPicker/PickerEditorStore';
import type { SaleEditorStore } from '../sale/SaleEditorStore';
import { ask, openTestShop, removeAll, setParameters } from '../testShop';
import { BillDetailEditorStore } from './BillDetailEditorStore';
import { readGoodsBy } from './readGoodsBy';

let store: SaleEditorStore;
let small: GoodsItem;
let medium: GoodsItem;
let large: GoodsItem;

const yes = async () => true;
const session = () => {
  const { unitId, shopId, userId } = stores.commonStore;
  return { unitId, shopId, userId, id: '', isBoss: true, origin: '' };
};
const record = (kind: Kind, fields: object) => insert(kind, fields, session()).id;
const stockOf = ({ spuID, colorID = 0, sizeID }: GoodsItem) =>
  total('stock', stores.commonStore.shopId, spuID, colorID, sizeID);
const stocks = () => [small, medium].map(stockOf);

/** From now on the sizes cost so much, and were bought for 40 % of it. */
async function priceSizes(...prices: number[]) {
  const { spuID: tenantSpuId } = small;
  const priced = (price: number) => ({ stdprice1: price, purPrice: price * 0.4 });
  const priceBySku = prices.length > 1 ? 1 : 0;
  removeAll('dres_shop_sku');
  for (const [index, { colorID: colorId, sizeID: sizeId }] of [small, medium, large].entries()) {
    if (!priceBySku) break;
    record('dres_shop_sku', { tenantSpuId, colorId, sizeId, ...priced(prices[index]) });
  }
  update('dres_style', tenantSpuId, { ...priced(prices[0]), priceBySku }, session());
  await DbSyncSvc.execTasks(['dres_style', 'dres_shop_sku'], true);
  await findSizes(tenantSpuId);
}

/** For some time, the style costs 30 % less. */
async function beginOffer() {
  record('activity', {
    actType: 9,
    spuRange: 3,
    spuList: [{ spuId: small.spuID, execVal: { execType: 1, execNum: 7 } }],
    shopIds: '-1',
    startDate: '2020-01-01 00:00:00',
    endDate: '2099-12-31 23:59:59',
  });
  await store.promotions.load('timeLimit');
}

async function endOffers() {
  removeAll('activity');
  await store.promotions.load('timeLimit');
}

async function findSizes(spuID: number) {
  const goods = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 400 });
  [small, medium, large] = goods.filter((one) => one.spuID === spuID);
}

beforeAll(async () => {
  store = await openTestShop();
  const goods = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 400 });
  const inSizes = ({ spuID, colorID }: GoodsItem) =>
    goods.filter((one) => one.spuID === spuID && one.colorID === colorID);
  const [{ spuID }] = goods.filter((one) => !one.special && inSizes(one).length > 2);
  await findSizes(spuID);
});

beforeEach(async () => {
  await endOffers();
  await setParameters({ sales_discount_mode: '3', invinout_checknum: '0' });
  store.reset();
});

const onBill = (bill: PickerEditorStore = store) =>
  bill.detailItems.map(({ goodsItem, num, realPrice, rem }) => [
    goodsItem.sizeName,
    num,
    realPrice,
    rem,
  ]);

/** Chooses another size for the first line, as its page does. */
async function changeSize(to = medium, bill: PickerEditorStore = store) {
  const [line] = bill.detailItems;
  const editor = new BillDetailEditorStore(line, bill);
  editor.addObs();
  await editor.load(bill.priceType);
  const sizes = await readGoodsBy('size', line.goodsItem);
  const goods = sizes.find(({ sizeID }) => sizeID === to.sizeID) as GoodsItem;
  await editor.changeGoods(goods, yes);
  const { realPrice } = editor.item;
  await editor.save();
  editor.removeObs();
  return realPrice;
}

async function pay(bill: CoreBillEditorStore = store) {
  await bill.preparePayment();
  const { data } = await bill.save();
  return Number(data.val);
}

async function openAgain(
  id: number,
  bill: CoreBillEditorStore = store,
  method = 'vx-rofa-getBillFull',
) {
  const detail = ask(method, { id });
  const model = new BillModel(detail.main);
  model.applyDetail(detail);
  bill.reset();
  await bill.loadEditor(model, 'edit');
}

test('another size takes over all that a line says, and its place', async () => {
  await priceSizes(100);
  await store.addDetailItem(small, 2);
  await store.addDetailItem(large, 1);
  const editor = new BillDetailEditorStore(store.detailItems[0], store);
  editor.updatePrice(80);
  editor.updateRem('改裤脚');
  await editor.save();
  await changeSize();
  expect(onBill()).toEqual([
    [medium.sizeName, 2, 80, '改裤脚'],
    [large.sizeName, 1, 100, ''],
  ]);
  // At another price it stands beside those that were there.
  store.updateDetailItem(BillDetailItem.copy(store.detailItems[1], { rem: '送礼' }));
  await changeSize(large);
  expect(onBill()).toEqual([
    [large.sizeName, 2, 80, '改裤脚'],
    [large.sizeName, 1, 100, '送礼'],
  ]);
  // At the same one both are one line, with what both say.
  await changeSize();
  store.updateDetailItem(BillDetailItem.copy(store.detailItems[0], { realPrice: 100 }));
  await changeSize(large);
  expect(onBill()).toEqual([[large.sizeName, 3, 100, '送礼、改裤脚']]);
});

test.each([
  ['a typed price stays', async (editor: BillDetailEditorStore) => editor.updatePrice(88), 88],
  ['the usual one is another', async () => undefined, 120],
  ['and so is that with the discount of the bill', async () => store.updateDiscount(0.9), 108],
  ['during an offer, its part', beginOffer, 84],
])('where sizes have prices of their own, %s', async (_case, agree, price) => {
  await priceSizes(100, 120, 140);
  await store.addDetailItem(small, 1);
  const editor = new BillDetailEditorStore(store.detailItems[0], store);
  await agree(editor);
  await editor.save();
  store.prices.renew([], store.prices.agreedLines());
  expect(await changeSize()).toBe(price);
  expect([onBill()[0][2], store.totalMoney]).toEqual([price, price]);
});

const nothing = async () => undefined;

test.each([
  ['it costs what it did', [100], nothing, [100], 100, 100],
  ['that was on an offer', [100], beginOffer, [100], 70, 70],
  ['a dearer one keeps the offer', [100, 120, 140], beginOffer, [100, 120, 140], 70, 84],
  ['goods cost twice as much by now', [100], nothing, [200], 100, 100],
  ['each size does', [100, 120, 140], nothing, [200, 240, 280], 100, 120],
])(
  'a paid sale gets the other size, in its stock and its profit: %s',
  async (_case, prices, begin, pricesNow, paid, due) => {
    await priceSizes(...prices);
    await begin();
    await store.addDetailItem(small, 1);
    const before = stocks();
    const id = await pay();
    expect(store.totalSum).toBe(paid);
    expect(stocks()).toEqual([before[0] - 1, before[1]]);

    // What holds today says nothing of that sale.
    await endOffers();
    await priceSizes(...pricesNow);
    await openAgain(id);
    expect(await changeSize()).toBe(due);
    expect(store.detailItems).toHaveLength(1);
    await pay();
    expect(stocks()).toEqual([before[0], before[1] - 1]);
    const [sale] = records('sale', { id }, session());
    expect(sale).toMatchObject({ payMoney: due, due });
    const cost = (pricesNow[1] ?? pricesNow[0]) * 0.4;
    expect(linesOf(id)).toMatchObject([{ sizeId: medium.sizeID, num: 1, money: due, cost }]);
  },
);

test('a purchase of another size puts that into the stock, at its price', async () => {
  await priceSizes(100, 120, 140);
  const purchase = new PurchaseEditorStore();
  purchase.hashkey = purchase.getHashkey();
  await purchase.addDetailItem(small, 3);
  const before = stocks();
  const id = await pay(purchase);
  expect(stocks()).toEqual([before[0] + 3, before[1]]);
  await openAgain(id, purchase, 'vx-rofa-loadOrderDetail');
  expect(await changeSize(medium, purchase)).toBe(48);
  await pay(purchase);
  expect(stocks()).toEqual([before[0], before[1] + 3]);
  expect(linesOf(id)).toMatchObject([{ sizeId: medium.sizeID, num: 3, money: 144 }]);
});

test.each([
  ['for all that had none', undefined, 90],
  ['but not for what was agreed', 77, 77],
])('a discount that is typed once the size is put right counts, %s', async (_what, agreed, due) => {
  await priceSizes(100);
  await store.addDetailItem(small, 1);
  if (agreed)
    store.updateDetailItem(BillDetailItem.copy(store.detailItems[0], { realPrice: agreed }));
  await openAgain(await pay());
  await changeSize();
  await store.promotions.settle();
  store.updateDiscount(0.9);
  await store.promotions.settle();
  expect(store.totalMoney).toBe(due);
});

test('who takes another size and then the former one again changes nothing', async () => {
  await priceSizes(100, 120, 7);
  await store.addDetailItem(small, 1);
  store.updateDetailItem(BillDetailItem.copy(store.detailItems[0], { realPrice: 77.77 }));
  await openAgain(await pay());
  const [line] = store.detailItems;
  const editor = new BillDetailEditorStore(line, store);
  editor.addObs();
  await editor.load('sale');
  for (const goods of (await readGoodsBy('size', small)).toReversed())
    await editor.changeGoods(goods, yes);
  await vi.waitFor(() => expect(editor.hasChanges).toBe(false));
  await store.addDetailItem(small, 1);
  await editor.save();
  editor.removeObs();
  expect(onBill()).toEqual([[small.sizeName, 2, 77.77, '']]);
});

test('what another size costs doesn’t depend on the sizes that were chosen before it', async () => {
  await priceSizes(100, 120, 7);
  await store.addDetailItem(small, 1);
  store.updateDetailItem(BillDetailItem.copy(store.detailItems[0], { realPrice: 77.77 }));
  await openAgain(await pay());
  const editor = new BillDetailEditorStore(store.detailItems[0], store);
  await editor.load('sale');
  const [, second, third] = await readGoodsBy('size', small);
  for (const goods of [third, second]) await editor.changeGoods(goods, yes);
  expect(editor.item.realPrice).toBe(93.32);
});

test.each([
  ['a transfer', () => new TransfersEditorStore(), 2],
  ['a count of nothing', () => new CheckBillEditorStore(), 0],
])('%s has the other size alone', async (_bill, open, num) => {
  const bill = open();
  await bill.addDetailItem(small, 1);
  bill.detailItems[0].num = num;
  await changeSize(medium, bill);
  expect(bill.detailItems.map(({ goodsItem, num }) => [goodsItem.key, num])).toEqual([
    [medium.key, num],
  ]);
});

test('nobody chooses a size that isn’t there, where the shop looks at its stock', async () => {
  await setParameters({ invinout_checknum: '1' });
  await store.addDetailItem(small, 1);
  const left = { [small.key]: { stockNum: 3 }, [medium.key]: { stockNum: 1 } };
  vi.spyOn(GoodsApi, 'fetchGoodsInventory').mockResolvedValue(left);
  await expect(changeSize(large)).rejects.toThrow('库存不足');
  const editor = new BillDetailEditorStore(store.detailItems[0], store);
  await editor.load('sale');
  const [, other] = await readGoodsBy('size', small);
  await editor.changeGoods(other, yes);
  await expect(editor.updateNum(2, yes)).rejects.toThrow('库存不足');
  vi.restoreAllMocks();
});

test('pieces that are scanned beside the page stay what they are', async () => {
  await store.addDetailItem(small, 2);
  const editor = new BillDetailEditorStore(store.detailItems[0], store);
  editor.addObs();
  await editor.load('sale');
  const [, other] = await readGoodsBy('size', small);
  await editor.changeGoods(other, yes);
  await store.addDetailItem(small, 1);
  expect(editor.item.num).toBe(2);
  await editor.save();
  editor.removeObs();
  expect(onBill().map(([size, num]) => [size, num])).toEqual([
    [small.sizeName, 1],
    [medium.sizeName, 2],
  ]);
});

test('what comes back of a certain sale, or came of an order, has its size from there', async () => {
  await store.addDetailItem(small, 1);
  const id = await pay();
  const [{ id: relBillDetId }] = linesOf(id);
  const { spuID: tenantSpuId, colorID: colorId, sizeID: sizeId } = small;
  const isFixed = async (type: 'add' | 'edit', num: number) => {
    const details = [{ tenantSpuId, colorId, sizeId, num, relBillDetId }];
    store.reset();
    await store.loadEditor({ main: {}, details } as never, type);
    return new BillDetailEditorStore(store.detailItems[0], store).hasFixedGoods;
  };
  expect([await isFixed('add', -1), await isFixed('edit', 1)]).toEqual([true, true]);
  // A copy is a bill of its own.
  expect(await isFixed('add', 1)).toBe(false);
});

test('a gift was of another size', async () => {
  await store.addDetailItem(small, 1);
  await store.addDetailItem(small, 1, true);
  const [gift] = store.giftDetails.values();
  const editor = new BillDetailEditorStore(gift, store);
  const [, other] = await readGoodsBy('size', small);
  await editor.changeGoods(other, yes);
  await editor.save();
  const goods = [store.details, store.giftDetails].map((lines) => [...lines.keys()]);
  expect(goods).toEqual([[`${small.key}_1`], [`${medium.key}_1`]]);
});

test('a piece of another size brings back what was paid for that', async () => {
  await priceSizes(100);
  await setParameters({ rofa_return_price_mode: '1', sales_check_backnum: '1' });
  const { val: id } = ask('vx-mdm-saveCustomer', { userName: '退货客户' });
  const choose = () => store.buyer.choose({ id, name: '退货客户' });
  await choose();
  await store.addDetailItem(medium, 1);
  store.updateDetailItem(BillDetailItem.copy(store.detailItems[0], { realPrice: 80 }));
  await pay();
  store.reset();
  await choose();
  await store.addDetailItem(small, -1);
  expect(await changeSize()).toBe(80);
  expect(onBill()).toEqual([[medium.sizeName, -1, 80, '']]);
});

test('who may let off less corrects the size of what a colleague has sold, and lets off no more', async () => {
  await priceSizes(100);
  await store.addDetailItem(small, 1);
  store.updateDetailItem(BillDetailItem.copy(store.detailItems[0], { realPrice: 50 }));
  await openAgain(await pay());
  const limit = vi.spyOn(store, 'minDiscount', 'get').mockReturnValue(0.9);
  expect(await changeSize()).toBe(50);
  const editor = new BillDetailEditorStore(store.detailItems[0], store);
  editor.updatePrice(40);
  await expect(editor.save()).rejects.toThrow();
  limit.mockRestore();
});
