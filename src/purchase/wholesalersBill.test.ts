// @vitest-environment jsdom
import { randomUUID } from 'node:crypto';
import { expect, test, vi } from 'vitest';
import { callAs } from '../../server/call';
import { sendingForm } from '../../server/chain/sendingForm';
import { asUpstream, buyerAt, type Upstream, upstreamsOf } from '../../server/chain/upstreams';
import type { Form, Session } from '../../server/core/people/session';
import { value } from '../../server/core/records/db';
import { total } from '../../server/core/records/ledger';
import { find, insert, records, update } from '../../server/core/records/record';
import { localAdapter } from '../../server/testShop';
import { BillType } from '../bill/BillType';
import { BillPayingScreenStore } from '../bill/paying/BillPayingScreenStore';
import { ask, openTestShop, openTestShopAs, setParameters } from '../bill/testShop';
import { ChainBillPayingStore } from '../chain/stockIn/ChainBillPayingStore';
import { ChainPurchaseStore } from '../chain/stockIn/ChainPurchaseStore';
import { distBillDetailStore } from '../chain/stockIn/distBillDetailStore';
import { stockInTabs } from '../chain/stockIn/stockInTabs';
import type { WrDistBillDetailStore } from '../chain/stockIn/WrDistBillDetailStore';
import { AppAlert } from '../components/popup/AppAlert';
import { minus } from '../core/numbers/DecimalMath';
import { stores } from '../core/stores';
import { DbSyncSvc } from '../db/DbSyncSvc';
import { NetClient } from '../net/NetClient';
import { OcrStorageStore } from './ocr/OcrStorageStore';
import { PurchaseEditorStore } from './PurchaseEditorStore';
import { isPaidHere } from './saveUnpaid';
import { openScanStorage } from './scan/openScanStorage';
import { ScanStorageStoreV2 } from './scan/ScanStorageStoreV2';
import { submitScanStorage } from './scan/submitScanStorage';
import { OrderBillStorageStore } from './storage/OrderBillStorageStore';
import { PurchaseOrderDeliveryStore } from './storage/PurchaseOrderDeliveryStore';

/**
 * Reads and writes the shop's records directly on the server as its boss, whoever is logged in on
 * the page. Checks therefore work the same in cases where that person may not see costs.
 */
const shop: Session = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };
/** Takes goods in without seeing what they cost. */
const RECEIVER = '13800000009';
/** Sees what they cost, and may not pay suppliers. */
const KEEPER = '13800000008';
/** Three pieces at 100 each: he lets 20 off and takes 5 for the way. */
const EXTRAS = { favorMoney: 20, otherCost: 5 };
/**
 * 3 × 100 - 20 + 5. It has to change together with the extras and the price of 100 that the forms
 * below use.
 */
const DUE = 285;

/**
 * This and the variables after it are filled by open(), so nothing that uses them may run earlier
 * in a case.
 */
let link: Upstream;
let cash: number;
/** What the wholesaler sells: the shop has it already. */
let sku: Form;

/** Chooses these buttons as questions come. */
let answers: string[];
// The first button with a listed text is pressed at once. If none matches, the question stays
// unanswered and whatever waits for it does not go on.
vi.spyOn(AppAlert, 'alert').mockImplementation((_title, _message, buttons = []) => {
  const pressed = buttons.find(({ text }) => answers.includes(text ?? ''));
  pressed?.onPress?.();
});

/** Each case has a shop of its own, in which somebody is logged in. */
async function open(who?: string) {
  // The order matters: the shop comes first, then requests are led to the local server, and only
  // then can suppliers be synchronised and ids be read. The answers are set anew each time because
  // one case replaces them.
  await (who ? openTestShopAs(who) : openTestShop());
  NetClient.setRequestConfig({ adapter: localAdapter });
  stores.purchaseEditorStore = new PurchaseEditorStore();
  await DbSyncSvc.execTasks(['sc_org_supp'], true);
  [link] = upstreamsOf(shop, 'link');
  cash = records('account', { shopId: 11, name: '现金' }, shop)[0].id;
  [sku] = records('dres_style_detail', { flag: 1 }, asUpstream(link, shop));
  answers = ['直接入库', '不恢复', '继续入库', '继续', '启用并继续'];
}

/**
 * A function and not a constant, since each case gets another link.
 */
const there = () => asUpstream(link, shop);
/**
 * Nought gives no payment at all, while a negative sum does give one: -100 is money that he hands
 * back.
 */
const inHisCash = (money: number) => {
  const { shopId } = there();
  const [{ id: accountId }] = records('account', { shopId, name: '现金' }, there());
  return money ? [{ typeId: 1, accountId, money, payFlag: 1, tallyType: 1 }] : [];
};

/** He sends three pieces and notes what he has got for them. */
function send(paid: number, num = 3): number {
  // The prepared form supplies the goods and the buyer; prices and sums are overwritten so that
  // the cases can count with 100 a piece.
  const { main, details, ...form } = sendingForm(
    [[sku as never, num]],
    buyerAt(link, shop),
    there(),
  );
  const lines = details.map((line) => ({ ...line, price: 100, realPrice: 100, money: 100 * num }));
  const bill = { ...form, details: lines, payways: inHisCash(paid) };
  // The extras apply only to goods that are sent: 3 pieces make 300 - 15 = 285 and 5 make 485,
  // while one taken back is plainly -100.
  const head = { ...main, ...(num > 0 && EXTRAS), totalMoney: 100 * num - (num > 0 ? 15 : 0) };
  return callAs(there(), 'vx-rofa-saveBill', { ...bill, main: head }).data.val;
}

const nameOf = (billId: number) => ({
  billid: billId,
  sn: link.upUniCode,
  epid: link.upUnitId,
});

/** Whether the page on which the supplier is paid comes first, since he has got something. */
async function byScan(billId: number, missing = 0, isPaying = false) {
  const store = new ScanStorageStoreV2(nameOf(billId));
  await openScanStorage(store, () => true);
  const [style] = store.styles;
  // Left alone when nothing is missing, so bills of five pieces or of minus one pass unchanged.
  // The subtraction from 3 fits only the usual bill of three.
  if (missing) {
    store.edits.updateCustomSkuNumEdit(style, style.rows[0], 3 - missing);
  }
  // What he has noted is known only after this, and paidMoney on the next line depends on it.
  await store.bill.payment.begin();
  expect(await submitScanStorage(store, isPaying || store.bill.payment.paidMoney > 0)).toBeTruthy();
}

/**
 * Searches the tabs for the one that lists the bill and goes from its row to the page that takes
 * it in. The last argument is ignored, because that page decides by itself whether it is paid
 * first.
 */
async function byDelivery(billId: number, missing = 0, _isPaying = false) {
  for (const { store, isWr } of await stockInTabs()) {
    await store.reload();
    const row = store.dataSource.find(({ distBillId }) => distBillId === billId);
    if (!row) continue;
    const detail = distBillDetailStore(row, { isWr });
    await detail.loadDistBillDetail();
    const [line] = detail.details;
    if (missing) (detail as WrDistBillDetailStore).count(line, line.num - missing);
    const { suppItem, chainBillInfo, details, prices, codeRepeatStrategy } = detail.stockInParams;
    const page = new ChainPurchaseStore(
      suppItem,
      chainBillInfo,
      details,
      prices,
      codeRepeatStrategy,
      isWr,
    );
    // Has to come before isPaidFirst is read, as credit with the supplier bears on whether there
    // is anything to pay.
    await page.readBalance();
    if (page.isPaidFirst) await new ChainBillPayingStore(page.payParams).save();
    else await page.quickStorage();
    return;
  }
  // Without this, a bill that appears in no tab would end quietly, and the case would fail later
  // with unchanged books and no hint why.
  throw new Error('no such delivery');
}

/**
 * The inserted row ties a picture to the bill, so loading by docId finds the wholesaler's bill.
 * The id contains the bill's number, which keeps pictures of several bills in one case apart.
 */
async function byPhoto(billId: number, missing = 0, isPaying = false) {
  const docId = `photo ${billId}`;
  insert('ticketPicture', { docId, billId }, { ...shop, unitId: 0, shopId: 0, userId: 0 });
  const store = new OcrStorageStore('sync', undefined, docId);
  await store.load();
  for (const style of store.styles) {
    for (const line of style.lines) {
      style.changeLine(line, { num: line.num - missing });
      // Lines that already have a size keep it. The others are given the size of the shop's first
      // sku before they are submitted.
      if (line.size) continue;
      const { sizeId: codeValue } = records('dres_style_detail', { flag: 1 }, shop)[0];
      style.choose(line, 'size', { codeValue, codeName: '均码', name: '均码' });
    }
  }
  await store.payment.begin();
  await store.submit(isPaying || store.payment.paidMoney > 0);
}

/** What the shop has: pieces, money in the drawer, and credit with the wholesaler. */
const books = () => [
  value('SELECT sum(num) FROM stock WHERE shopId = 11') ?? 0,
  total('account', cash),
  total('balance', link.suppId),
];
/**
 * Gives pieces, drawer and credit in this order. [3, -100, -185] reads: three pieces came, 100
 * left the drawer, and 185 more is owed, since debt is negative credit.
 */
const changed = (before: number[]) => books().map((now, index) => minus(now, before[index]));

/** Somebody pays him before he sends anything. */
const pay = (payMoney: number) =>
  ask('vx-mdm-payForGiveMoney', {
    hashKey: randomUUID(),
    shopId: 11,
    compId: link.suppId,
    accountId: cash,
    payCap: 1,
    payMoney,
  });

/**
 * All three take the bill, the number of missing pieces and whether to pay. A way that is added
 * here runs through each of the cases built from ways.
 */
const WAYS = { byScan, byDelivery, byPhoto };
const ways = Object.keys(WAYS) as (keyof typeof WAYS)[];

test.each(ways.flatMap((way) => [0, 100, DUE].map((paid) => [way, paid] as const)))(
  '%s: of 285 he has got %d, which leaves the drawer, and the rest is owed',
  async (way, paid) => {
    await open();
    const billId = send(paid);
    const before = books();
    await WAYS[way](billId);
    // Written as 0 - paid because toEqual tells -0 from 0, and -paid would be -0 where nothing was
    // paid. For 100 the line expects [3, -100, -185].
    expect(changed(before)).toEqual([3, 0 - paid, paid - DUE]);
  },
);

test.each(ways)(
  '%s: what he has got leaves the drawer, also where the shop pays nothing on taking in',
  async (way) => {
    await open();
    // Both settings are off, so no payment is offered on taking in. The 100 must still leave the
    // drawer, as it is money he already has.
    await setParameters({ sc_qrImportShowPay: '0', rofa_link_pur_dist_show_pay: '0' });
    const billId = send(100);
    const before = books();
    await WAYS[way](billId);
    expect(changed(before)).toEqual([3, -100, 100 - DUE]);
  },
);

// Five pieces are taken in first, unpaid, so that there is stock to give back. The books are read
// after that: one piece leaves, 100 comes in, and the credit doesn't move.
test.each(ways)('%s: money that he gave for goods he took back is in the drawer', async (way) => {
  await open();
  await WAYS[way](send(0, 5));
  const billId = send(-100, -1);
  const before = books();
  await WAYS[way](billId);
  expect(changed(before)).toEqual([-1, 100, 0]);
});

test.each(ways.flatMap((way) => [100, DUE].map((paid) => [way, paid] as const)))(
  '%s: who sees no costs moves no money: of 285 he has got %d, and all of it is owed until somebody says so',
  async (way, paid) => {
    await open(RECEIVER);
    const billId = send(paid);
    const before = books();
    await WAYS[way](billId);
    // The same for 100 and for 285: whatever he noted, the drawer stays untouched and the full 285
    // is owed.
    expect(changed(before)).toEqual([3, 0, -DUE]);
    // Who may pay suppliers hears of it, but nobody of how much.
    const told = records('message', { tagOne: 'supplierPaidBefore', userId: 101 }, shop);
    expect(told.map(({ content }) => content)).toEqual([expect.stringContaining('欠款')]);
    expect(told[0].content).not.toMatch(/285/);
  },
);

test.each(ways)(
  '%s: what he has got in advance pays his goods, and isn’t paid again',
  async (way) => {
    await open();
    await setParameters({ sc_qrImportShowPay: '1', rofa_link_pur_dist_show_pay: '1' });
    // Paid before the books are read, so they start with a credit of 200. The goods use it up, and
    // only the remaining 85 leaves the drawer.
    pay(200);
    const before = books();
    await WAYS[way](send(0), 0, true);
    expect(changed(before)).toEqual([3, 200 - DUE, -200]);
    // He notes what he has got, and somewhere a nought too much.
    pay(DUE);
    // Now the credit is 285 and covers the bill in full. The noted 2850 must not lead to any
    // payment, so just the credit falls.
    const then = books();
    await WAYS[way](send(10 * DUE), 0, true);
    expect(changed(then)).toEqual([3, 0, -DUE]);
  },
);

test.each(ways.flatMap((way) => [undefined, KEEPER, RECEIVER].map((who) => [way, who] as const)))(
  '%s: a piece that is missing isn’t paid, whatever he has noted: %s',
  async (way, who) => {
    await open(who);
    const billId = send(DUE);
    const before = books();
    await WAYS[way](billId, 1);
    // Two pieces cost 285 - 100 = 185. Though he has noted 285, only 185 is paid, or owed where
    // the receiver takes them in.
    const due = DUE - 100;
    expect(changed(before)).toEqual(who === RECEIVER ? [2, 0, -due] : [2, -due, 0]);
  },
);

/** He takes a piece off his bill, and keeps what he has got for it. */
function sendOneLess(id: number) {
  // Starting from the stored bill keeps its id, so the same bill is saved again, now with two
  // pieces for 185 and still 285 received.
  const { main, details } = callAs(there(), 'vx-rofa-getBillFull', { id, isPend: 0 }).data;
  const lines = details.map((line: Form) => ({ ...line, num: 2, money: 200 }));
  const head = { ...main, ...EXTRAS, hashKey: randomUUID(), totalMoney: DUE - 100 };
  const form = { isPend: 0, main: head, details: lines, payways: inHisCash(DUE), fin: {} };
  expect(callAs(there(), 'vx-rofa-saveBill', form).msg).toBe('');
}

// The first taking in gives [3, -285, 0]. The corrected bill takes one piece off and leaves its
// price of 100 as credit, without moving the drawer again.
test.each([undefined, KEEPER])(
  'for a piece that he takes off a bill which was paid he owes its price, whoever takes that in: %s',
  async (who) => {
    await open(who);
    const before = books();
    const id = send(DUE);
    await byDelivery(id);
    sendOneLess(id);
    await byDelivery(id);
    expect(changed(before)).toEqual([2, -DUE, 100]);
  },
);

test('who leaves as owed what he has got is asked again once his bill was read anew', async () => {
  await open();
  const docId = 'corrected';
  insert(
    'ticketPicture',
    { docId, billId: send(100) },
    { ...shop, unitId: 0, shopId: 0, userId: 0 },
  );
  const store = new OcrStorageStore('sync', undefined, docId);
  const { payment } = store;
  await store.load();
  // Set after open(), which would overwrite it. This button chooses to leave the sum as owed.
  answers = ['仍记为欠款'];
  const owe = vi.fn();
  payment.ask({ owe, pay: vi.fn() });
  expect([owe.mock.calls.length, payment.isUnclear]).toEqual([1, false]);
  await store.load();
  // The answer applied to the bill as it was read then. Loading may bring other sums, so the
  // question has to be open again.
  expect(payment.isUnclear).toBe(true);
});

// --- Ordered before

const inCash = (money: number) => [{ typeId: 1, accountId: cash, money, payFlag: 1, tallyType: 1 }];

/** The shop orders three of its goods at 100, less 20 and with 5 on top, and pays so much in advance. */
function order(
  prepaid: number,
  { tenantSpuId, colorId, sizeId }: Form = records('dres_style_detail', { flag: 1 }, shop)[0],
): number {
  const line = { tenantSpuId, colorId, sizeId, num: 3, price: 100, realPrice: 100, money: 300 };
  // Unlike inHisCash, this gives a payment even for nought, with 0 as its money.
  const payways = inCash(prepaid);
  const main = { hashKey: randomUUID(), compId: link.suppId, totalMoney: DUE, ...EXTRAS };
  const form = { isPend: 0, main, details: [line], payways, fin: { balance: 0 } };
  // Sent with the boss's session, so the order and its deposit are booked even in cases where the
  // person logged in may not pay.
  return callAs(shop, 'vx-rofa-savePurchaseOrder', form).data.val;
}

/** Counts on the order's page what has come, and pays what that page proposes. */
async function byOrder(id: number, num: number) {
  // Mirrors what a person does on the page: open the order, count its only line, then either save
  // directly or go through the paying screen, as isPaidHere decides.
  const store = new PurchaseOrderDeliveryStore(id);
  await store.openOrder();
  const { counts } = store.delivery;
  const [line] = [...counts.orgSPUsMap.values()].flatMap((skus) => [...skus.values()]);
  counts.setNum(line, num);
  if (!isPaidHere(store)) return store.save();
  const page = new BillPayingScreenStore({ store, type: BillType.PURCHASE }, () => true);
  // The proposal has to be worked out before it is confirmed, since the case types no sum of its
  // own.
  await page.refresh();
  return page.onPayingConfirm();
}

/**
 * Takes goods in without a paying screen, so what is owed or covered by a deposit is settled by
 * the commit alone.
 */
async function inOneStep(id: number, num: number) {
  const store = new OrderBillStorageStore(ask('vx-rofa-loadPurchaseOrderDetails', { id }) as never);
  store.editStorageNum(store.orderStorageInfo[0].key, num);
  await store.commitOrderStorage();
}

// Two ways, whole or in parts, for two people: eight cases. The drawer's 285 is the deposit, as
// the books are read before the order. Taking in one piece and then two must spread that deposit
// without a rest or a second payment.
test.each(
  [byOrder, inOneStep].flatMap((takeIn) =>
    [[3], [1, 2]].flatMap((parts) =>
      [false, true].map((isReceiver) => ({ takeIn, parts, isReceiver })),
    ),
  ),
)(
  '$takeIn.name: an order that is paid costs nothing more, in parts $parts, for who sees no costs: $isReceiver',
  async ({ takeIn, parts, isReceiver }) => {
    await open(isReceiver ? RECEIVER : undefined);
    const before = books();
    const id = order(DUE);
    for (const num of parts) await takeIn(id, num);
    expect(changed(before)).toEqual([3, -DUE, 0]);
  },
);

/** The wholesaler has the order in his books too, and sends its goods. */
function deliver(noted: number): number {
  const { main, details, ...form } = sendingForm([[sku as never, 3]], buyerAt(link, shop), there());
  const lines = details.map((line) => ({ ...line, price: 100, realPrice: 100, money: 300 }));
  const head = { ...main, ...EXTRAS, totalMoney: DUE };
  const ordered = { ...form, details: lines, payways: inHisCash(noted), main: head };
  return callAs(there(), 'vx-rofa-saveSaleOrder', ordered).data.val;
}

/**
 * Turns the open part of his order into a bill. Its payways are empty, because the deposit stands
 * on the order and must not be noted twice.
 */
function sendOrdered(id: number): number {
  const { main, details } = callAs(there(), 'vx-rofa-loadUnDeliveryData', { id }).data;
  const { shopId } = there();
  const head = { ...main, ...EXTRAS, shopId, hashKey: randomUUID(), totalMoney: DUE };
  const lines = details.map((line: Form) => ({ ...line, num: 3, money: 300 }));
  const form = { isPend: 0, main: head, details: lines, payways: [], fin: {} };
  const reply = callAs(there(), 'vx-rofa-saveBill', form);
  expect(reply.msg).toBe('');
  return reply.data.val;
}

// The deposit first becomes credit: [0, -285, 285]. When the goods come they use that credit up,
// and the drawer stays where it was.
test.each(ways)(
  '%s: goods that were ordered and paid aren’t paid again when they come',
  async (way) => {
    await open();
    const before = books();
    const ordered = deliver(DUE);
    const { billid: billId, sn, epid: targetUnitId } = nameOf(ordered);
    const preview = ask('vx-rofa-loadScanOrderPreData', { billId, sn, targetUnitId });
    const form = { ...preview, hashKey: randomUUID(), totalMoney: DUE, payways: inCash(DUE) };
    ask('vx-rofa-commitScanOrderData', form);
    expect(changed(before)).toEqual([0, -DUE, DUE]);
    await WAYS[way](sendOrdered(ordered));
    expect(changed(before)).toEqual([3, -DUE, 0]);
  },
);

test.each([KEEPER, RECEIVER])(
  'a deposit that a wholesaler notes is paid by who may: %s may not, and notes the order',
  async (who) => {
    await open(who);
    const before = books();
    const { billid: billId, sn, epid: targetUnitId } = nameOf(deliver(DUE));
    const preview = ask('vx-rofa-loadScanOrderPreData', { billId, sn, targetUnitId });
    const form = { ...preview, hashKey: randomUUID(), totalMoney: DUE, payways: [] };
    const { val: id } = ask('vx-rofa-commitScanOrderData', form);
    expect(changed(before)).toEqual([0, 0, 0]);
    // The order itself moves no money, so the boss gets one message that a deposit is waiting.
    expect(records('message', { tagOne: 'supplierPaidOrder', userId: 101 }, shop)).toHaveLength(1);
    await byOrder(id, 3);
    // The keeper, who couldn't pay the deposit, does pay on taking the goods in. The receiver pays
    // nothing there either, and the 285 stays owed.
    expect(changed(before)).toEqual(who === KEEPER ? [3, -DUE, 0] : [3, 0, -DUE]);
  },
);

test('an order that was paid and finished has left its money as credit, which pays the goods that come after all', async () => {
  await open();
  const before = books();
  const ordered = deliver(DUE);
  const { billid: billId, sn, epid: targetUnitId } = nameOf(ordered);
  const preview = ask('vx-rofa-loadScanOrderPreData', { billId, sn, targetUnitId });
  const form = { ...preview, hashKey: randomUUID(), totalMoney: DUE, payways: inCash(DUE) };
  const { val: id } = ask('vx-rofa-commitScanOrderData', form);
  // Finishing comes before the goods are sent, so the deposit is no longer bound to an open order
  // and has to be found as plain credit.
  ask('vx-rofa-purchaseOrderDone', { id });
  await byDelivery(sendOrdered(ordered));
  expect(changed(before)).toEqual([3, -DUE, 0]);
});

// The shop never noted the order and the bill itself shows no payment, so the 285 can only be
// known from the deposit on his order.
test.each(ways)('%s: a deposit that only he has noted leaves the drawer', async (way) => {
  await open();
  const billId = sendOrdered(deliver(DUE));
  const before = books();
  await WAYS[way](billId);
  expect(changed(before)).toEqual([3, -DUE, 0]);
});

test.each([...ways, 'byOrder', 'inOneStep'] as const)(
  '%s: goods that somebody has stopped are in use again once whoever takes them in agrees',
  async (way) => {
    await open();
    await byDelivery(send(0));
    // The first delivery gives the shop goods of its own. The newest purchase leads to their
    // style, which is then stopped.
    const bought = records('purchase', { compId: link.suppId }, shop).at(-1)?.id;
    const [own] = ask('vx-rofa-loadOrderDetail', { id: bought }).details;
    const id: number = own.tenantSpuId;
    const isUsed = () => find('dres_style', id, shop)?.flag === 1;
    const stop = () => update('dres_style', id, { flag: 0 }, shop);
    const before = books();
    // The two order ways need an order of the shop for exactly these goods, the others a bill from
    // the wholesaler. Either is made before the goods are stopped, so the question comes only on
    // taking in.
    if (way === 'byOrder' || way === 'inOneStep') {
      const ordered = order(0, own);
      stop();
      await (way === 'byOrder' ? byOrder : inOneStep)(ordered, 3);
    } else {
      const billId = send(0);
      stop();
      await WAYS[way](billId);
    }
    // Only the pieces are compared, as the money is covered by the cases above. The flag is read
    // from the records again, so it shows what was stored.
    expect([changed(before)[0], isUsed()]).toEqual([3, true]);
  },
);
