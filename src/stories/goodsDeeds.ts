/*
 * Carries out the work on goods, purchases, stock and orders by driving the app's own stores, or
 * by asking the server where a batch of goods changes at once. A deed typically opens a store,
 * loads it, changes it and saves it. Goods go by name: entering them notes their numbers in
 * till.shop.goods, where later deeds look them up, so goods must be entered before they are
 * edited, bought or counted. Deeds that change cards end by synchronising the till, since scanning
 * depends on what it knows. Purchases, corrections and deliveries all end in settlePurchase.
 */
import { runInAction } from 'mobx';
import { THERE } from '../../server/stories/people';
import { logIn } from '../../server/testShop';
import { BillType } from '../bill/BillType';
import { BillPayingScreenStore } from '../bill/paying/BillPayingScreenStore';
import { settleDirectly } from '../bill/paying/settle/settleDirectly';
import { DateUtl } from '../core/numbers/DateUtl';
import { minus } from '../core/numbers/DecimalMath';
import { stores } from '../core/stores';
import { SupplierPaymentStore } from '../customer/pay/SupplierPaymentStore';
import { settlePayment } from '../customer/pay/settlePayment';
import { DictSvc } from '../db/DictSvc';
import { ProviderQuery } from '../db/ProviderQuery';
import { scannedGoods } from '../devices/scannedGoods';
import { BatchAddGoodsStore } from '../goods/batchAdd/BatchAddGoodsStore';
import { GoodsEditStore } from '../goods/editor/GoodsEditStore';
import { skuKey, skuPriceKey } from '../goods/editor/skuKey';
import {
  GoodsInventoryManagerStore,
  type GoodsInventoryParams,
} from '../goods/editor/stock/GoodsInventoryManagerStore';
import { cancelOrder } from '../orders/endOrder';
import { OrderDeliveryStore } from '../orders/OrderDeliveryStore';
import { SaleOrderDetailsStore } from '../orders/SaleOrderDetailsStore';
import { PurchaseDetailsStore } from '../purchase/details/PurchaseDetailsStore';
import { PurchaseEditorStore } from '../purchase/PurchaseEditorStore';
import { isPaidHere } from '../purchase/saveUnpaid';
import { PurchaseOrderDeliveryStore } from '../purchase/storage/PurchaseOrderDeliveryStore';
import { CheckBillEditorStore } from '../stock/check/CheckBillEditorStore';
import { CheckPlanDetailStore } from '../stock/check/CheckPlanDetailStore';
import { TransfersEditorStore } from '../stock/shopBills/TransfersEditorStore';
import { codeOf, SIZES, type Size, specs, type Till } from './openTill';

// What an owner does with goods beside the till, each time as its page does it.

type Pieces = Partial<Record<Size, number>>;

/**
 * Sizes are taken by key and not by number, so a size counted as 0 is still counted.
 */
const sizesOf = (pieces: object) => Object.keys(pieces) as Size[];

async function specsNamed(kind: 'color' | 'size', codes: number[]) {
  const entries = await DictSvc.getItems(kind);
  return codes.map((code) => {
    // The dictionary's values are compared as numbers. An unknown code falls through to the empty
    // object and ends in the error below, not in goods with a nameless colour or size.
    const { codeValue, codeName } = entries.find((entry) => Number(entry.codeValue) === code) ?? {};
    if (!codeValue || !codeName) throw new Error(`No ${kind} ${code}`);
    return { codeValue, codeName, name: codeName };
  });
}

/**
 * Goods are entered, labelled and priced as black ones; setColor alone gives them another colour.
 */
const skuOf = (size: Size) => ({
  colorId: specs.black,
  sizeId: specs[size],
});

/**
 * The label is kept under its colour and size, and its code is the one that codeOf gives for the
 * same name and size, so that scanning finds it later.
 */
function label(store: GoodsEditStore, name: string, size: Size) {
  const sku = skuOf(size);
  store.barCodes.set(skuKey(sku), { ...sku, barcode: codeOf(name, size) });
}

/**
 * What is left out isn't touched: without a price, the price is whatever the editor works out from
 * the cost.
 */
interface Entered {
  price?: number;
  cost?: number;
  /** So many of each size. */
  pieces?: number;
  /** Goods whose copy they are. */
  copyOf?: string;
}

/** New goods are entered, in S and L. */
export async function enter(till: Till, name: string, { price, cost, pieces, copyOf }: Entered) {
  // A copy starts from the card of the other goods; without copyOf there is no number to start
  // from.
  const store = new GoodsEditStore({ type: 'add', goodsId: copyOf && till.shop.goods[copyOf] });
  await store.load();
  const [colors, sizes] = [
    await specsNamed('color', [specs.black]),
    await specsNamed(
      'size',
      SIZES.map((size) => specs[size]),
    ),
  ];
  store.changeProperty('name', name);
  store.changeProperty('code', name);
  // Colours, sizes and labels change in one action, so nothing that observes the store sees the
  // sizes without their labels.
  runInAction(() => {
    store.changeProperty('enableColorSize', true);
    Object.assign(store, { colors, sizes });
    for (const size of SIZES) label(store, name, size);
  });
  // The cost goes first, because a price may follow from it by the shop's rules.
  if (cost !== undefined) store.changeProperty('purPrice', cost);
  // Prices that follow from the cost may come late. Without this wait, one of them could overwrite
  // the price set next.
  await store.prices.settled();
  if (price !== undefined) {
    store.changeProperty('stdprice1', price);
    // Lets the other prices follow from this one, as they do when somebody types it.
    store.prices.commonCalPrice('stdprice1', price);
  }
  // The number is for one size, so 5 makes ten pieces. Without it the goods start with no stock.
  if (pieces) {
    const data = SIZES.map((size) => ({
      ...skuOf(size),
      stockNum: pieces,
    }));
    await store.stock.refreshInv({ spuId: '', data });
  }
  // Later deeds and the till find the new goods by this entry.
  till.shop.goods[name] = (await store.saving.save()).val;
  store.dispose();
  await till.synchronise();
}

/** Goods are opened in their editor, changed, and saved; whoever is asked agrees. */
export async function edit(till: Till, goods: string, change: (store: GoodsEditStore) => unknown) {
  const store = new GoodsEditStore({ type: 'edit', goodsId: till.shop.goods[goods] });
  await store.load();
  // The change may be synchronous or not; saving waits for it in either case.
  await change(store);
  // Saving fails at first where a size or colour with stock is taken away. The second try carries
  // the consent. If something else was wrong, it fails again, and that error reaches the story.
  await store.saving.save().catch(() => {
    store.saving.confirmDeleteHasStockSpec = true;
    return store.saving.save();
  });
  store.dispose();
  await till.synchronise();
}

/** The goods cost another price from now on, or one size of them alone. */
export const reprice = (
  till: Till,
  goods: string,
  price: number,
  size?: Size,
  field = 'stdprice1',
) =>
  edit(till, goods, async (store) => {
    if (size) {
      // From here on each size has a price of its own, so the sizes that don't change need one as
      // well. With 450 for L, S is written down with its old 400.
      store.changeProperty('priceBySku', true);
      // The old price is read before anything is written, to be given to the other sizes.
      const own = Number(store.getPropertyFormValue(field));
      for (const each of SIZES) {
        const sku = { colorId: specs.black, sizeId: specs[each] };
        store.stashPrices.set(skuPriceKey('stdprice1', sku), each === size ? price : own);
        // Other prices, such as the members', follow from the first one for each size separately,
        // so those of L move while those of S stay.
        const follows = await store.prices.pricesFrom('stdprice1', each === size ? price : own);
        for (const [key, value] of Object.entries(follows))
          store.stashPrices.set(skuPriceKey(key as 'stdprice2', sku), value);
      }
      // The price on the card itself stays as it is; only the sizes carry the new one.
      return;
    }
    store.changeProperty(field, price);
    store.prices.commonCalPrice(field, price);
  });

/** The goods come in these sizes from now on, each with its label. */
export const setSizes = (till: Till, goods: string, sizes: Size[]) =>
  edit(till, goods, async (store) => {
    // The names are fetched before the action begins, since an action doesn't reach past an await.
    const chosen = await specsNamed(
      'size',
      sizes.map((size) => specs[size]),
    );
    runInAction(() => {
      // This replaces the whole list: a size that isn't named is taken off, and if it still has
      // stock, edit agrees to that when saving.
      store.sizes = chosen;
      for (const size of sizes) label(store, goods, size);
    });
  });

/** Their colour was noted wrongly. */
export const setColor = (till: Till, goods: string, color: 'black' | 'white') =>
  edit(till, goods, async (store) => {
    const colors = await specsNamed('color', [specs[color]]);
    runInAction(() => {
      // The one colour takes the place of the old one and isn't added to it.
      store.colors = colors;
    });
  });

/** Somebody says on the goods' page how many there are of each size. */
export async function count(till: Till, goods: string, pieces: Pieces) {
  // The editor is opened just to supply the counting page with its colours, sizes and stock. It is
  // closed again without being saved.
  const store = new GoodsEditStore({ type: 'edit', goodsId: till.shop.goods[goods] });
  await store.load();
  const { colors, sizes } = store;
  const params: GoodsInventoryParams = {
    tenantSpuId: till.shop.goods[goods],
    type: 'edit',
    colors,
    sizes,
    inventoryList: store.stock.rows,
    defaultColors: store.originalData?.spuCommonDto.colorIds,
    defaultSizes: store.originalData?.spuCommonDto.sizeIds,
  };
  const page = new GoodsInventoryManagerStore(params);
  for (const size of sizesOf(pieces)) {
    const row = sizes.find(({ codeValue }) => codeValue === specs[size]);
    // The number is what is there now, not what is added: 5 where five are noted changes nothing.
    // The count goes to the first colour on the card.
    page.numbers.change(Number(pieces[size]), colors[0], row);
  }
  await page.save();
  store.dispose();
}

/**
 * Without terms it is a plain purchase: at the card's cost, paid in cash at once, with nothing let
 * off.
 */
interface Bought {
  /** Else they cost what their card says. */
  cost?: number;
  /** Lee is owed it. */
  onCredit?: boolean;
  /** He lets so much off. */
  off?: number;
  /** They are still to come. */
  isOrder?: boolean;
}

/** Pays a purchase in cash; who doesn't see what it costs leaves it owed. */
async function settlePurchase(
  till: Till,
  store: PurchaseEditorStore,
  { onCredit = false, off = 0 }: Bought = {},
) {
  // Such a purchase is saved without a payment page, so the terms don't apply and the till's tally
  // stays as it was.
  if (!isPaidHere(store)) {
    const saved = await settleDirectly({
      store,
      billType: BillType.PURCHASE,
      onSaved: () => undefined,
    });
    if (!saved) throw new Error('Not saved');
    return saved.data;
  }
  const page = new BillPayingScreenStore({ store, type: BillType.PURCHASE }, () => true);
  await page.refresh();
  // A sum that may not be let off is noted as a refusal, and the purchase goes on at its full
  // price.
  const refusal = off ? page.checkFavorMoney(off) : undefined;
  if (refusal) till.refused.push(refusal);
  else if (off) page.changeFavorMoney(String(off));
  // This comes after the sum let off, so that what is owed is already the lower total.
  if (onCredit) store.accounts.payNothing();
  const saved = await page.onPayingConfirm();
  page.close();
  if (!saved) throw new Error('Not bought');
  // A purchase takes money out, so its total comes off what the till has said so far: one of 600
  // lowers it by 600.
  till.said = minus(till.said, Number(saved.data.totalSum));
  return saved.data;
}

/** Goods come from Lee, who is paid in cash, or go back to him. */
export async function buy(till: Till, goods: string, pieces: Pieces, terms: Bought = {}) {
  const { cost, isOrder = false } = terms;
  const store = new PurchaseEditorStore();
  // The new store takes the place of the last purchase in the shared stores before it is loaded.
  stores.purchaseEditorStore = store;
  // The kind is set before loading, so that the editor opens as an order or as a purchase from the
  // start.
  store.setKind({ isOrder });
  await store.loadEditor(null);
  const lee = (await ProviderQuery.getProviderItems()).find(({ name }) => name === 'Lee');
  if (!lee) throw new Error('No Lee');
  store.setSupplier({ ...lee });
  for (const size of sizesOf(pieces)) {
    // Goods are found by their label as with a scanner. Goods that the till hasn't synchronised
    // yet would end in the error below.
    const item = await scannedGoods.find(codeOf(goods, size));
    if (!item) throw new Error(`No ${goods} ${size}`);
    await store.addDetailItem(item, pieces[size]);
  }
  if (cost !== undefined) {
    runInAction(() => {
      // One cost goes for all lines, so it is set after the last size has been added.
      for (const line of store.detailItems) line.agreePrice(cost);
    });
  }
  // Prices for goods going back may still be on their way; paying before they settle could save
  // the wrong total.
  await store.returnPrices.settle();
  return Number((await settlePurchase(till, store, terms)).val);
}

/**
 * What is left out stays as the purchase has it.
 */
interface Corrected {
  num?: number;
  cost?: number;
}

/** Other numbers came than the purchase says, or at another price. */
export async function correctBought(till: Till, id: number, { num, cost }: Corrected) {
  const page = new PurchaseDetailsStore(id);
  // The bill has to be loaded first, as the editor is filled from it.
  await page.updateBillItem();
  const store = new PurchaseEditorStore();
  stores.purchaseEditorStore = store;
  await store.loadEditor(page.bill as never, 'edit');
  // Only the first line is corrected, so this suits purchases of a single size.
  const [line] = store.detailItems;
  // Adding counts on top of what the line has, so just the difference goes in: 3 where the line
  // says 5 adds -2.
  if (num !== undefined) await store.addDetailItem(line.goodsItem, minus(num, line.num));
  if (cost !== undefined) runInAction(() => line.agreePrice(cost));
  return settlePurchase(till, store);
}

/** So many pieces of an order have come. */
export async function takeIn(till: Till, orderId: number, num: number) {
  const store = new PurchaseOrderDeliveryStore(orderId);
  await store.openOrder();
  const { counts } = store.delivery;
  // The pieces lie in maps within maps, by goods and then by size. The first one is taken, which
  // is enough for an order of one size.
  const [line] = [...counts.orgSPUsMap.values()].flatMap((skus) => [...skus.values()]);
  counts.setNum(line, num);
  // Without terms, what has come is paid in full.
  return settlePurchase(till, store);
}

/** Lee gets money in cash before he brings anything. */
export async function payLee(till: Till, money: number) {
  const page = new SupplierPaymentStore({ id: till.shop.suppliers.Lee, name: 'Lee' });
  await page.load();
  // The cash account is found by its name; without one the payment stops here and isn't booked
  // elsewhere.
  const cash = page.accounts.items.find(({ account }) => account.name === '现金');
  if (!cash) throw new Error('No cash');
  page.setAmount(money, cash.account);
  await settlePayment(page);
}

// --- Counting, and the other shop

const found = async (goods: string) => {
  // Fails at once where the label isn't known, so that no empty line gets onto a count or a
  // transfer.
  const item = await scannedGoods.find(codeOf(goods));
  if (!item) throw new Error(`No ${goods}`);
  return item;
};

/** Somebody counts what is at hand, and the stock follows. */
export async function countAtHand(goods: string, num: number) {
  const store = new CheckBillEditorStore();
  stores.checkEditorStore = store;
  // The count belongs to a plan, which has to exist before the editor can be opened for it.
  const { val: id, billNo } = await store.beginQuickCheck();
  // The empty lists leave the plan without any limit by supplier, class, brand or season.
  store.openPlan({ id, billNo, scope: { suppIds: [], classIds: [], brandIds: [], seasonIds: [] } });
  await store.loadEditor(null);
  await store.addDetailItem(await found(goods), num);
  // The stock noted so far is loaded before saving, so that the count has something to be compared
  // with.
  await store.loadStock();
  await settleDirectly({ store, billType: store.billType, onSaved: () => undefined });
  // Saving the count doesn't move the stock yet. The plan is loaded afresh so that it includes the
  // saved count, and dealing with it brings the stock in line.
  const plan = new CheckPlanDetailStore(id);
  await plan.reload();
  await plan.deal(plan.seen, DateUtl.currentDate());
}

/** Goods leave for the other shop, where they are taken in. */
export async function sendOver(goods: string, num: number) {
  const store = new TransfersEditorStore();
  stores.transfersEditorStore = store;
  await store.loadEditor(null);
  // The receiving shop is chosen before goods are added.
  store.setShop({ id: THERE, name: 'the other shop' });
  await store.addDetailItem(await found(goods), num);
  const { billType } = store;
  const saved = await settleDirectly({ store, billType, onSaved: () => undefined });
  // A session of its own takes the goods in, so the till stays in its own shop while this one
  // changes over to the other.
  const there = logIn();
  there.ask('vx-mdm-rofa-change-unit', { unitId: stores.commonStore.unitId, shopId: THERE });
  // Until this is asked the goods have left one shop without arriving in the other.
  there.ask('vx-inv-move-in-bill-receive', { id: saved?.data.val });
}

// --- Many goods at once

const rangeOf = (till: Till, goods: string[]) => ({
  tenantSpuIds: goods.map((name) => till.shop.goods[name]).join(),
  spuQryParam: {},
});

/** They cost so much more; gives the batch. */
export async function raisePrices(till: Till, goods: string[], by: number) {
  // Here stdprice1 is the rise and not the new price: 10 makes a coat of 400 cost 410.
  const form = { spuRange: rangeOf(till, goods), typeid: 1, stdprice1: by };
  const { val } = till.ask('vx-dres-spu-adjustPriceInBatch-saveByWhere', form);
  await till.synchronise();
  // The number of the batch is what takeBack needs to undo the rise.
  return Number(val);
}

export async function takeBack(till: Till, batch: number) {
  // Undoes one batch by its number. A price set by hand after the batch stays as it is.
  till.ask('vx-dres-spu-adjustPriceInBatch-revoke', { id: batch });
  await till.synchronise();
}

/**
 * The endings of the server's calls. Their keys are also the states that setState accepts.
 */
const STATES = { enable: 'enableByWhere', disable: 'disableByWhere', delete: 'deleteInBatch' };

/** The goods are switched on or off, or deleted. */
export async function setState(till: Till, goods: string, state: keyof typeof STATES) {
  till.ask(`vx-dres-spu-${STATES[state]}`, { spuRange: rangeOf(till, [goods]) });
  await till.synchronise();
}

/** Several new goods are entered on one page, with five of each size. */
export async function enterTogether(till: Till, names: string[], price: number, cost: number) {
  const store = new BatchAddGoodsStore();
  await store.loadLocalConfig();
  const colors = await specsNamed('color', [specs.black]);
  const sizes = await specsNamed(
    'size',
    SIZES.map((size) => specs[size]),
  );
  for (const name of names) {
    const id = store.addEmptyGoods();
    // The page keeps a value and what it shows for it apart; here they are the same.
    const set = (propKey: string, value: string | number) =>
      store.setProps(propKey, { propKey, value, showValue: value, uniqueID: id });
    await set('name', name);
    await store.updateCode(id, name);
    // Colours and sizes come before stock and labels, because both of those are kept by colour and
    // size.
    store.setSpec('spec1', id, colors);
    store.setSpec('spec2', id, sizes);
    // Cost before price, as in enter, so that a price worked out from the cost can't replace the
    // one given.
    await set('purPrice', cost);
    await set('stdprice1', price);
    // Five for each of the two sizes, so ten pieces of each of the goods.
    store.batchUpdateInv(id, 5);
    store.updateBarcodes(
      id,
      SIZES.map((size) => [skuKey(skuOf(size)), codeOf(name, size)]),
    );
  }
  const ids = (await store.commit()).ids.split(',');
  // The numbers come back in the order in which the goods were entered, and are matched to the
  // names by their place.
  for (const [place, name] of names.entries()) till.shop.goods[name] = Number(ids[place]);
  await till.synchronise();
}

// --- Orders

/** A customer orders a piece, and pays so much of it in advance. */
export async function order(till: Till, goods: string, money: number, customer = 'Anna') {
  await till.beginSale({ isOrder: true });
  // The customer is named before the goods are scanned, so the line gets her price from the start.
  await till.name(customer);
  await till.scan(goods);
  // With 0 nothing is paid in advance, and the whole sum is due when she fetches the goods.
  return Number(await till.pay({ money }));
}

/** The order is called off on its page. */
export async function callOff(orderId: number) {
  const page = new SaleOrderDetailsStore(orderId);
  // The order has to be loaded before it can be cancelled, as cancelOrder works on the page's
  // store.
  await page.loadMallDetails();
  await cancelOrder(page);
}

/** She fetches all of it, and pays the rest in cash. */
export async function fetch(orderId: number) {
  const store = new OrderDeliveryStore(orderId);
  await store.openOrder();
  // Every piece still open counts as fetched, so the payment below covers the whole rest of the
  // order.
  store.delivery.counts.fillAll();
  const page = new BillPayingScreenStore({ store, type: BillType.ORDER }, () => true);
  // The page has to know what is due before it is confirmed: for a coat ordered at 360 with
  // nothing paid yet, all 360.
  await page.refresh();
  await page.onPayingConfirm();
  page.close();
}
