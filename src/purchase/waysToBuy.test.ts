// @vitest-environment jsdom
import { randomUUID } from 'node:crypto';
import { runInAction } from 'mobx';
import { beforeAll, expect, test, vi } from 'vitest';
import type { Form } from '../../server/core/people/session';
import { total } from '../../server/core/records/ledger';
import { logIn } from '../../server/testShop';
import { BillRecordType } from '../bill/BillRecordType';
import { BillCopyAsOptions } from '../bill/copyAs/BillCopyAsOptions';
import { copyBillAs } from '../bill/copyAs/copyBillAs';
import type { BillFullLine, BillFullRecord } from '../bill/details/BillFullRecord';
import { BillDetailEditorStore } from '../bill/grid/BillDetailEditorStore';
import { readGoodsBy } from '../bill/grid/readGoodsBy';
import { leftOf } from '../bill/refund/SalesBillRefundInfoStore';
import { ask, openTestShop } from '../bill/testShop';
import { DateUtl } from '../core/numbers/DateUtl';
import { stores } from '../core/stores';
import { DbSyncSvc } from '../db/DbSyncSvc';
import type { GoodsItem } from '../db/GoodsItem';
import { GoodsSvc } from '../db/GoodsSvc';
import { PurchaseEditorStore } from './PurchaseEditorStore';

/**
 * The forms below and the figures read afterwards both use this shop, so a purchase booked
 * elsewhere would leave the measured stock unchanged.
 */
const SHOP = 11;
const BUY = 'vx-rofa-savePurchaseBill';

/** Who brings the goods, and who usually does. */
let sender: number;
/**
 * Differs from the sender on purpose: new goods name this one as their supplier, so a debt booked
 * by the goods' default shows up under owedToOthers.
 */
let usual: number;
let receipt: Form;
let seller: number;

// The shop has to be open before anything is asked, and the logged-in user is read after that. The
// cases share this one shop, which is why they compare figures before and after instead of
// absolute sums.
beforeAll(async () => {
  await openTestShop();
  const { rows } = ask('vx-rofa-ticketBrief-list', { ignoreTicketAlbum: 1, doneFlag: 0 });
  const { billId } = rows.find(({ type }: Form) => type === '1');
  receipt = ask('vx-rofa-loadScanPreData', { billId });
  sender = receipt.compId;
  usual = ask('vx-syncdata', { table: 'sc_org_supp' }).rows.find(
    ({ id }: Form) => id !== sender,
  ).id;
  // Made a number because figures() finds the seller's row with ===, which a string would not
  // match.
  seller = Number(stores.userStore.user?.userId);
});

interface Sku {
  tenantSpuId: number;
  colorId: number;
  sizeId: number;
}

/**
 * Asked afresh on each call. The first row lends its colour and size to all new goods.
 */
const skus = (): Sku[] => ask('vx-syncdata', { table: 'dres_style_detail' }).rows;

/** Goods that nobody gave a cost; they usually come from another supplier. */
function newGoods(...otherSizes: number[]): Sku {
  // Only the style is new. Colour and size are borrowed from a sku that the shop already has, so
  // their ids are known to exist.
  const { colorId, sizeId } = skus()[0];
  const { val: tenantSpuId } = ask('vx-dres-saveGoods', {
    hashKey: randomUUID(),
    spuCommonDto: {
      name: '亚麻衬衫',
      colorIds: `${colorId}`,
      sizeIds: [sizeId, ...otherSizes].join(),
      stdprice1: 100,
    },
    spuExtraDto: { orgSuppId: usual },
  });
  // Describes the first size only. Who passed other sizes builds their skus by replacing sizeId.
  return { tenantSpuId, colorId, sizeId };
}

/**
 * The sign of the number carries over to the money: -4 pieces at 70 make -280, which is how a
 * return is written.
 */
const lineOf = (sku: Sku, num: number, price: number) => ({
  ...sku,
  num,
  price,
  realPrice: price,
  money: num * price,
});

/**
 * The total is the sum of the lines unless main brings its own, since main is spread last: 4 × 75
 * = 300 becomes 280 where a discount of 20 is passed along. With no payways, nothing is paid and
 * the whole total is owed.
 */
const bill = (details: { num: number; money: number }[], main: Form = {}) => ({
  isPend: 0,
  details,
  payways: [],
  fin: { balance: 0 },
  main: {
    hashKey: randomUUID(),
    shopId: SHOP,
    proDate: DateUtl.currentDate(),
    totalMoney: details.reduce((all, { money }) => all + money, 0),
    ...main,
  },
});

/**
 * Goods are created by asking the server directly, so the local tables are synchronised first; the
 * editor would otherwise work with what was there before. Without data the editor starts empty,
 * with data it is filled as a new bill.
 */
async function inEditor(data?: object) {
  await DbSyncSvc.execTasks(
    ['sc_org_supp', 'dres_style', 'dres_style_detail', 'dres_shop_sku'],
    true,
  );
  const store = new PurchaseEditorStore();
  if (data) await store.loadEditor(data as never, 'add');
  return store;
}

const itemOf = async ({ tenantSpuId }: Sku) =>
  (
    await GoodsSvc.fetchGoodsItemsWithParams({ spuIds: [tenantSpuId], getBarcode: true } as never)
  )[0];

/** Each brings three pieces for 75. */
const WAYS: Record<string, (sku: Sku) => unknown> = {
  // The supplier is chosen before the item is added, and the price is typed over afterwards
  // because the goods have no cost that could be proposed.
  async editor(sku) {
    const store = await inEditor();
    store.setSupplier({ id: sender, name: '' });
    await store.addDetailItem(await itemOf(sku), 3);
    store.detailItems[0].realPrice = 75;
    await store.save();
  },
  form: (sku) => ask(BUY, bill([lineOf(sku, 3, 75)], { compId: sender })),
  'a form whose price is corrected'(sku) {
    // Saved at 750 first, then again with the id and version of the reply, so the same bill is
    // replaced. If the first state left a trace, the worth or the debt would be off by some of the
    // 2250.
    const { val: id, ver } = ask(BUY, bill([lineOf(sku, 3, 750)], { compId: sender }));
    ask(BUY, bill([lineOf(sku, 3, 75)], { compId: sender, id, ver }));
  },
  'a form after one that was cancelled'(sku) {
    // The cancelled bill at 750 must count neither in the debt nor in what a piece has cost.
    const { val: id } = ask(BUY, bill([lineOf(sku, 3, 750)], { compId: sender }));
    ask('vx-rofa-cancelPurchaseBill', { id });
    ask(BUY, bill([lineOf(sku, 3, 75)], { compId: sender }));
  },
  // Here the supplier stands on the line and not in main, because one list may hold goods of
  // several suppliers.
  suggestions: (sku) =>
    ask(`${BUY}Batch`, {
      hashKey: randomUUID(),
      main: { shopId: SHOP },
      details: [{ ...lineOf(sku, 3, 75), compId: sender }],
    }),
  // Taking in names only the order's line and a number. No price is passed, so the 75 a piece has
  // to come from the order.
  order(sku) {
    const order = ask('vx-rofa-savePurchaseOrder', bill([lineOf(sku, 3, 75)], { compId: sender }));
    const { details } = ask('vx-rofa-loadPurchaseUnDeliveryData', { id: order.val });
    ask('vx-rofa-orderStorage', {
      main: { hashKey: randomUUID(), relBillId: order.val, compId: sender, shopId: SHOP },
      details: [{ relBillDetId: details[0].id, num: 3 }],
    });
  },
  // The same order, but taken in through an ordinary purchase form: main points to the order and
  // its version, and the line points to the order's line.
  delivery(sku) {
    const order = ask('vx-rofa-savePurchaseOrder', bill([lineOf(sku, 3, 75)], { compId: sender }));
    const { main, details } = ask('vx-rofa-loadPurchaseUnDeliveryData', { id: order.val });
    const origin = {
      srcType: BillRecordType.OrderBill,
      relBillId: order.val,
      relBillVer: main.ver,
    };
    const come = { ...lineOf(sku, 3, 75), relBillDetId: details[0].id };
    ask(BUY, bill([come], { ...origin, compId: sender }));
  },
  // The first line of the loaded receipt serves as a template, and its goods, numbers and money
  // are replaced. Discount and extra cost are set to 0 so that the total is exactly 3 × 75 = 225.
  scan({ tenantSpuId, colorId, sizeId }) {
    const [first] = receipt.details;
    const colorSizeDetails = [{ colorId, sizeId, num: 3, price: 75, money: 225 }];
    const taken = {
      manualTenantSpuId: tenantSpuId,
      colorSizeDetails,
      num: 3,
      price: 75,
      money: 225,
    };
    ask('vx-rofa-commitScanData', {
      ...receipt,
      hashKey: randomUUID(),
      proDate: '',
      favorMoney: 0,
      otherCost: 0,
      totalMoney: 225,
      details: [{ ...first, ...taken }],
    });
  },
  async copy(sku) {
    const { val: id } = ask(BUY, bill([lineOf(sku, 3, 75)], { compId: sender }));
    // It costs otherwise by now, and the first one is taken back.
    const full = ask('vx-rofa-loadOrderDetail', { id }) as BillFullRecord;
    ask('vx-rofa-cancelPurchaseBill', { id });
    // Copying ends in a navigation. The mock catches its second argument, whose data is what the
    // editor would have been opened with.
    const navigate = vi.fn();
    const { PURCHASE_BILL } = BillCopyAsOptions;
    await copyBillAs(PURCHASE_BILL, full, { navigate } as never, { keepsParty: true });
    const store = await inEditor(navigate.mock.lastCall?.[1].data);
    await store.save();
  },
};

/**
 * Worth and debts cover more than the one sku, so only differences between two readings mean
 * anything. The balance is negative while the shop owes, hence the minus: goods for 225 raise owed
 * by 225.
 */
function figures({ tenantSpuId, colorId, sizeId }: Sku) {
  const day = DateUtl.currentDate();
  const days = { proDateGte: day, proDateLte: day, shopIds: `${SHOP}`, pageSize: 0 };
  // Goods that were not sold yet have no row in the report. The empty object then lets the callers
  // fall back to 0.
  const row = (method: string, field: string, id: number): Form =>
    ask(method, days).rows.find((one: Form) => one[field] === id) ?? {};
  return {
    stock: total('stock', SHOP, tenantSpuId, colorId, sizeId),
    worth: ask('vx-rofa-index-diary', { startDate: day, endDate: day }).invDiary.stockMoney,
    profit: row('vx-rofa-fetchProfitBySku', 'id', tenantSpuId).profit ?? 0,
    owed: -total('balance', sender),
    owedToOthers: -total('balance', usual),
    performance:
      row('vx-rofa-fetchStatisticsStaffPerformanceData', 'ownerId', seller).performance ?? 0,
  };
}

// Three at 75 are worth 225. One sold for 100 earns 25, and one goes back for 75, which leaves one
// piece, worth 75, and a debt of 225 - 75 = 150. Each way of buying must end there.
test.each(Object.keys(WAYS))(
  'three pieces for 75, of which one is sold for 100 and one goes back: bought by %s',
  async (way) => {
    const sku = newGoods();
    const before: Record<string, number> = figures(sku);
    await WAYS[way](sku);
    const cash = ask('vx-fin-acct-list-by-tenantReal', { shopId: SHOP, name: '现金' }).rows[0].id;
    const sale = bill([lineOf(sku, 1, 100)], { ownerId: seller });
    ask('vx-rofa-saveBill', {
      ...sale,
      payways: [{ typeId: 1, accountId: cash, money: 100, payFlag: 1, tallyType: 1 }],
    });
    // No supplier is set for the return. That owed falls to 150 while owedToOthers stays 0 shows
    // that the sender was found, not the usual supplier of the goods.
    const store = await inEditor();
    store.isAutoMatchProvider = true;
    await store.addDetailItem(await itemOf(sku), -1);
    await store.returnPrices.settle();
    await store.save();
    const changes = Object.entries(figures(sku)).map(([name, now]) => [name, now - before[name]]);
    expect(Object.fromEntries(changes)).toEqual({
      stock: 1,
      worth: 75,
      profit: 25,
      owed: 150,
      owedToOthers: 0,
      performance: 100,
    });
  },
);

/** The page on which somebody chooses what of a purchase goes back. */
async function chooseOf(id: number) {
  // What comes back are the parameters of the choosing page. Its returning.make takes a map from
  // line id to pieces and gives a pair, the second part of which holds the data for the editor.
  const navigate = vi.fn();
  const full = ask('vx-rofa-loadOrderDetail', { id }) as BillFullRecord;
  const { PURCHASE_RETURN } = BillCopyAsOptions;
  await copyBillAs(PURCHASE_RETURN, full, { navigate } as never, { keepsParty: true });
  return navigate.mock.lastCall?.[1];
}

/** Each gives back the four pieces that cost 280 in all, though a piece is said to cost 29 by now. */
const WAYS_BACK: Record<string, (sku: Sku, purchase: number) => unknown> = {
  async 'the editor'(sku) {
    const store = await inEditor();
    store.setSupplier({ id: sender, name: '' });
    await store.addDetailItem(await itemOf(sku), -4);
    await store.returnPrices.settle();
    await store.save();
  },
  async 'the editor, which finds the supplier'(sku) {
    const store = await inEditor();
    store.isAutoMatchProvider = true;
    await store.addDetailItem(await itemOf(sku), -4);
    await store.returnPrices.settle();
    // The goods name the usual supplier, so this holds only if the one who really brought them was
    // looked up.
    expect(store.detailItems[0].goodsItem.suppId).toBe(sender);
    await store.save();
  },
  async 'a copy'(_sku, id) {
    const { billItem, returning } = await chooseOf(id);
    const all = billItem.details.map(({ id: line, num }: BillFullLine) => [line, num]);
    const [, { data }] = await returning.make(new Map(all));
    const store = await inEditor(data);
    await store.save();
  },
  'a list of suggestions': (sku) =>
    ask(`${BUY}Batch`, {
      hashKey: randomUUID(),
      main: { shopId: SHOP },
      details: [lineOf(sku, -4, 70)],
    }),
  'who sees no costs': (sku) =>
    logIn('13800000009').ask(BUY, bill([{ ...sku, num: -4 } as never], { compId: sender })),
};

// Four at 75 less 20 cost 280, or 70 a piece. Going back at the newer price of 29 would take off
// just 116 and leave 164 owed, so equal figures prove that the price paid was used.
test.each(Object.keys(WAYS_BACK))(
  'goods go back for what was paid for them: by %s',
  async (way) => {
    const sku = newGoods();
    const before = figures(sku);
    const main = { compId: sender, favorMoney: 20, totalMoney: 280 };
    const { val: id } = ask(BUY, bill([lineOf(sku, 4, 75)], main));
    ask('vx-dres-saveGoods', { id: sku.tenantSpuId, spuCommonDto: { purPrice: 29 } });
    await WAYS_BACK[way](sku, id);
    expect(figures(sku)).toEqual(before);
  },
);

test('what went back of a purchase isn’t offered there again', async () => {
  const { val: id } = ask(BUY, bill([lineOf(newGoods(), 10, 75)], { compId: sender }));
  const { billItem, returning } = await chooseOf(id);
  const [, { data }] = await returning.make(new Map([[billItem.details[0].id, 2]]));
  const store = await inEditor(data);
  await store.save();
  // The purchase is loaded anew, since the number left is known only after the return was saved:
  // 10 - 2 = 8 pieces for 600.
  const [left] = (await chooseOf(id)).billItem.details;
  expect([leftOf(left), left.moneyForReturn]).toEqual([8, 8 * 75]);
});

// The chosen purchase is the second one, with two pieces, and both are chosen. The third piece can
// therefore only come from the first purchase: 5 + 2 - 3 = 4 remain.
test('a piece of another purchase goes back beside those that were chosen of one', async () => {
  const sku = newGoods();
  const [, id] = [5, 2].map(
    (num) => ask(BUY, bill([lineOf(sku, num, 60)], { compId: sender })).val,
  );
  const { billItem, returning } = await chooseOf(id);
  const [, { data }] = await returning.make(new Map([[billItem.details[0].id, 2]]));
  const store = await inEditor(data);
  await store.addDetailItem(await itemOf(sku), -1);
  await store.save();
  expect(figures(sku).stock).toBe(4);
});

test('nine pieces and a free one of a bill cost what they did: after another remark, and when all go back', async () => {
  const sku = newGoods();
  const before = figures(sku);
  const main = { compId: sender };
  const { val: id } = ask(BUY, bill([lineOf(sku, 9, 60), lineOf(sku, 1, 0)], main));
  const store = await inEditor();
  await store.loadEditor(ask('vx-rofa-loadOrderDetail', { id }) as never, 'edit');
  runInAction(() => {
    store.rem = '缺一箱';
  });
  // Two lines share one style, which is listed once.
  expect(store.billResult().formerlyPriced).toEqual([sku.tenantSpuId]);
  await store.save();
  expect(figures(sku).owed - before.owed).toBe(540);
  const { billItem, returning } = await chooseOf(id);
  // Keyed by line id and not by sku, since the priced line and the free one are the same sku and
  // would otherwise overwrite each other.
  const all = billItem.details.map(({ id: line, num }: BillFullLine) => [line, num]);
  const [, { data }] = await returning.make(new Map(all));
  const back = await inEditor(data);
  await back.save();
  expect(figures(sku)).toEqual(before);
});

// The typed 29 equals the cost now noted on the goods, so it can't be told from an untouched price
// by its value. If settling took it for one, the line would end at 75.
test('a price that is typed before it is known what was paid stays, also where it is the usual one', async () => {
  const sku = newGoods();
  ask(BUY, bill([lineOf(sku, 4, 75)], { compId: sender }));
  ask('vx-dres-saveGoods', { id: sku.tenantSpuId, spuCommonDto: { purPrice: 29 } });
  const store = await inEditor();
  store.setSupplier({ id: sender, name: '' });
  await store.addDetailItem(await itemOf(sku), -1);
  const [line] = store.detailItems;
  const page = new BillDetailEditorStore(line, store);
  page.updatePrice(29);
  await page.save();
  await store.returnPrices.settle();
  expect(line.realPrice).toBe(29);
});

test('a piece of another size goes back for what that had cost', async () => {
  const other = skus().find(({ sizeId }) => sizeId !== skus()[0].sizeId)?.sizeId ?? 0;
  const sku = newGoods(other);
  const lines = [lineOf(sku, 1, 31), lineOf({ ...sku, sizeId: other }, 1, 32)];
  ask(BUY, bill(lines, { compId: sender }));
  const store = await inEditor();
  store.setSupplier({ id: sender, name: '' });
  await store.addDetailItem(await itemOf(sku), -1);
  await store.returnPrices.settle();
  const [line] = store.detailItems;
  expect(line.realPrice).toBe(31);
  const editor = new BillDetailEditorStore(line, store);
  const sizes = await readGoodsBy('size', line.goodsItem);
  const goods = sizes.find(({ sizeID }) => sizeID === other) as GoodsItem;
  // The callback answers yes to whatever is asked during the change. The price of 31 belonged to
  // the former size and must not be carried over, so prices are settled a second time before 32 is
  // expected.
  await editor.changeGoods(goods, async () => true);
  await editor.save();
  await store.returnPrices.settle();
  expect(
    store.detailItems.map(({ goodsItem, realPrice }) => [goodsItem.sizeID, realPrice]),
  ).toEqual([[other, 32]]);
});
