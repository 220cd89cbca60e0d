// @vitest-environment jsdom
import { randomUUID } from 'node:crypto';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { callAs } from '../../server/call';
import { sendingForm } from '../../server/chain/sendingForm';
import { asUpstream, buyerAt, type Upstream, upstreamsOf } from '../../server/chain/upstreams';
import type { Session } from '../../server/core/people/session';
import { total } from '../../server/core/records/ledger';
import { insert, records, update } from '../../server/core/records/record';
import { testControl } from '../../server/core/testControl';
import { localAdapter } from '../../server/testShop';
import { ChainTransfersHistoryStore } from '../bill/history/transfers/ChainTransfersHistoryStore';
import { TransfersHistoryStore } from '../bill/history/transfers/TransfersHistoryStore';
import { TransfersTypes } from '../bill/history/transfers/TransfersTypes';
import type { SaleFormLine } from '../bill/saleForm';
import { ask, openTestShop, setParameters } from '../bill/testShop';
import { ChainBillPayingStore } from '../chain/stockIn/ChainBillPayingStore';
import { ChainPurchaseStore } from '../chain/stockIn/ChainPurchaseStore';
import type { DistributionBill } from '../chain/stockIn/DistributionBill';
import { distBillDetailStore } from '../chain/stockIn/distBillDetailStore';
import { type StockInTab, stockInTabs } from '../chain/stockIn/stockInTabs';
import { AppAlert } from '../components/popup/AppAlert';
import { asSeen } from '../core/saving/asSeen';
import { stores } from '../core/stores';
import { DbSyncSvc } from '../db/DbSyncSvc';
import { StorageType } from '../goods/editor/ScanStorageTypes';
import { NetClient } from '../net/NetClient';
import { OcrStorageStore } from '../purchase/ocr/OcrStorageStore';
import { readable } from '../purchase/ocr/readable';
import { openScanStorage } from '../purchase/scan/openScanStorage';
import { type ScanResult, ScanStorageStoreV2 } from '../purchase/scan/ScanStorageStoreV2';
import type { ScanStyle } from '../purchase/scan/ScanStyle';
import { submitScanStorage } from '../purchase/scan/submitScanStorage';
import type { TicketRow } from '../purchase/ticket/TicketApiSvc';
import { ticketState } from '../purchase/ticket/ticketState';
import { ChainTransfersDetailsStore } from '../stock/shopBills/ChainTransfersDetailsStore';
import { TransfersDetailsStore } from '../stock/shopBills/TransfersDetailsStore';

/**
 * The receiving side in every test here: shop 11 of business 1. Forms and stock totals below write
 * this shop as a plain 11, so the two must stay alike.
 */
const shop: Session = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };
const ONE_SIZE = { sizeId: 8, size: '均码' };

/**
 * Instead of showing an alert, this presses the first button whose text is among the answers:
 * store directly, restore, or submit again. An alert without such a button stays unanswered, but
 * its call is still recorded and can be checked.
 */
const alert = vi.spyOn(AppAlert, 'alert').mockImplementation((_title, _message, buttons = []) => {
  const answers = ['直接入库', '恢复', '重新提交'];
  buttons.find(({ text }) => answers.includes(text ?? ''))?.onPress?.();
});

// The order counts: the shop must exist and the adapter must be in place before the suppliers are
// synced, as that sync already goes through the adapter. The two history stores are put into
// `stores` by hand for the transfer tests.
beforeAll(async () => {
  await openTestShop();
  testControl.start(true);
  NetClient.setRequestConfig({ adapter: localAdapter });
  await DbSyncSvc.execTasks(['sc_org_supp'], true);
  stores.transfersInHistoryStore = new TransfersHistoryStore(TransfersTypes.IN);
  stores.chainTransfersInHistoryStore = new ChainTransfersHistoryStore(TransfersTypes.IN);
});
// Clearing the mock forgets the recorded calls but keeps its implementation, so alerts are still
// answered in the next test.
beforeEach(() => {
  testControl.reset();
  alert.mockClear();
});

/** So many pieces of two colours and sizes are on their way, or are so after a change of the bill. */
function send(upstream: Upstream, num: number, main = {}) {
  // The bill is written as the supplier's session, not the shop's. An empty `main` makes a new
  // bill; with the `id` and `ver` of an earlier one the same call corrects that bill.
  const there = asUpstream(upstream, shop);
  // Two variants with `num` pieces each: 25 makes a bill of 50 pieces, and a correction to 3 makes
  // one of 6. The totals expected below rest on this.
  const skus = records('dres_style_detail', {}, there).slice(0, 2);
  const form = sendingForm(
    skus.map((sku) => [sku, num]),
    buyerAt(upstream, shop),
    there,
    main,
  );
  const { data, msg } = callAs(there, 'vx-rofa-saveBill', form);
  // Without this a refused bill would only show up later, as a puzzling failure of the page under
  // test.
  if (!data) throw new Error(msg);
  // `ver` has to be handed back with a correction. `totalMoney` is taken from the form that was
  // sent, so that tests compare the purchase with the supplier's own figure.
  return { id: data.val as number, ver: data.ver as number, totalMoney: form.main.totalMoney };
}

/** The page on which the user puts a delivery into stock. */
interface Page {
  /**
   * Rejects with the message the user would get. Calling it again is the user's second try on the
   * same page, which by then may hold renewed data.
   */
  store(): Promise<{ val?: number; totalMoney?: number | string } | undefined>;
}

/**
 * The three sources differ in what they tell: a scanned code names supplier and bill at once,
 * while a link and a photo give only an id of their own, from which the bill has to be found.
 */
const asScanned = ({ upUniCode, upUnitId }: Upstream, billId: number): ScanResult => ({
  sn: upUniCode,
  epid: upUnitId,
  billid: billId,
});

/**
 * The bill is named only by `pk` in the link. The key contains the bill's id too, so links to
 * different bills are saved as different tickets.
 */
function asLink(_upstream: Upstream, billId: number): ScanResult {
  const link = `http://127.0.0.1/eTicket?pk=${billId}`;
  const { val: id } = ask('vx-rofa-ocrTicket-save', { link, hashKey: `link ${billId}` });
  return { id, type: 'async', storageType: StorageType.AI };
}

/**
 * The inserted row is the sole tie between the photo and the bill, since the result carries
 * nothing but `docId`. It belongs to no business, shop or user: all three are 0.
 */
function asPhoto(_upstream: Upstream, billId: number): ScanResult {
  const docId = `photo ${billId}`;
  insert('ticketPicture', { docId, billId }, { ...shop, unitId: 0, shopId: 0, userId: 0 });
  return { docId, type: 'sync', storageType: StorageType.AI };
}

/**
 * Opens the list as a scan would, and also hands out the list itself, so that tests can edit it
 * before they store it.
 */
async function scanPage(source: ScanResult): Promise<Page & { list: ScanStorageStoreV2 }> {
  const list = new ScanStorageStoreV2(source);
  await openScanStorage(list, () => true);
  return {
    list,
    async store() {
      // Nobody reads a photo without a mistake.
      for (const style of list.styles) {
        // A size that wasn't recognised has a negative id. One such row per style is given a real
        // size before the submission; this is repeated at each try, because a refused list may
        // have been loaded afresh with the gap in it.
        const unread = style.rows.find(({ sizeId }) => sizeId < 0);
        if (unread) list.edits.updateCustomSizeOrColorEdit(style, unread, ONE_SIZE);
      }
      return submitScanStorage(list);
    },
  };
}

/**
 * The same photo in the older store. Here an unread line is one with an empty `size`, not one with
 * a negative id, and the correction is made on the style itself.
 */
async function olderPhotoPage(upstream: Upstream, billId: number): Promise<Page> {
  const list = new OcrStorageStore('sync', undefined, asPhoto(upstream, billId).docId);
  await list.load();
  return {
    async store() {
      for (const style of list.styles) {
        const unread = style.lines.find(({ size }) => !size);
        if (unread) style.changeLine(unread, ONE_SIZE);
      }
      return list.submit();
    },
  };
}

/** Refused, the user is back in the list, where he opens the bill again if it is still there. */
async function distributionPage({ type }: Upstream, billId: number): Promise<Page> {
  const isWr = type === 'link';
  // Walks the user's whole way: the tab for this kind of supplier, its reloaded list, the bill's
  // row, its details, the purchase made of them and at last the payment page. Nothing is kept from
  // an earlier opening, so a second call sees the corrected bill.
  const open = async () => {
    const { store: list } = (await stockInTabs()).find((tab) => tab.isWr === isWr) as StockInTab;
    await list.reload();
    const row = list.dataSource.find(({ distBillId }) => distBillId === billId);
    const detail = distBillDetailStore(row as DistributionBill, { isWr });
    await detail.loadDistBillDetail();
    const { suppItem, chainBillInfo, details, prices, codeRepeatStrategy } = detail.stockInParams;
    const { payParams } = new ChainPurchaseStore(
      suppItem,
      chainBillInfo,
      details,
      prices,
      codeRepeatStrategy,
      isWr,
    );
    return new ChainBillPayingStore(payParams);
  };
  let page = await open();
  return {
    // After a refusal the bill is opened anew for the next try. If that fails, as for a bill that
    // is no longer listed, the old page stays. The first error is rethrown either way, so a test
    // sees why the saving was refused and not why the reopening failed.
    store: () =>
      page.save().catch(async (error) => {
        page = await open().catch(() => page);
        throw error;
      }),
  };
}

const [office, link] = ['chain', 'link'] as const;

test.each<[string, typeof office | typeof link, (from: Upstream, billId: number) => Promise<Page>]>(
  [
    ['a scanned code', link, (from, billId) => scanPage(asScanned(from, billId))],
    ['the link of a ticket', link, (from, billId) => scanPage(asLink(from, billId))],
    ['a photographed ticket', link, (from, billId) => scanPage(asPhoto(from, billId))],
    ['a ticket in the older list', link, olderPhotoPage],
    ['the head office', office, distributionPage],
    ['a linked wholesaler', link, distributionPage],
  ],
)('a delivery by %s that is corrected while it is open comes in as it is now', async (...given) => {
  // The first value only serves the title.
  const [, type, open] = given;
  const [upstream] = upstreamsOf(shop, type);
  const { id, ver } = send(upstream, 25);
  // The page must be open before the correction is sent; otherwise it would load the new figures
  // at once and there would be nothing to refuse.
  const page = await open(upstream, id);
  const { totalMoney } = send(upstream, 3, { id, ver });
  // The first try must fail with a word about the change, so that nobody stores figures he hasn't
  // seen. The second try, on the same page, then takes the new ones: 2 × 3 = 6 pieces instead of
  // 50.
  await expect(page.store()).rejects.toThrow(/修改/);
  const saved = await page.store();
  const { main } = ask('vx-rofa-loadOrderDetail', { id: saved?.val });
  expect([main.totalNum, main.totalMoney]).toEqual([6, totalMoney]);
});

test.each<[string, typeof office | typeof link, (from: Upstream, billId: number) => Promise<Page>]>(
  [
    ['a scanned code', link, (from, billId) => scanPage(asScanned(from, billId))],
    ['the link of a ticket', link, (from, billId) => scanPage(asLink(from, billId))],
    ['a photographed ticket', link, (from, billId) => scanPage(asPhoto(from, billId))],
    ['a ticket in the older list', link, olderPhotoPage],
    ['the head office', office, distributionPage],
    ['a linked wholesaler', link, distributionPage],
  ],
)('a delivery by %s that is taken back while it is open doesn’t come in', async (...given) => {
  const [, type, open] = given;
  const [upstream] = upstreamsOf(shop, type);
  const { id } = send(upstream, 5);
  const page = await open(upstream, id);
  // A function, because the count is needed before and after the refused try. Purchases of other
  // tests may be in it, so only the difference tells something.
  const purchases = () => ask('vx-trade-purBill-findBill', {}).total as number;
  const before = purchases();
  const form = { id, hashKey: `back ${id}` };
  // Code 0 shows that the bill was really cancelled. Without this check a failed cancellation
  // could be mistaken for a fault of the page.
  expect(callAs(asUpstream(upstream, shop), 'vx-rofa-cancellationBill', form).code).toBe(0);
  await expect(page.store()).rejects.toThrow(/没有|撤回/);
  expect(purchases()).toBe(before);
});

test.each([
  ['the head office', office],
  ['a linked wholesaler', link],
])('%s corrects what was stored unheard: the shop hears of it, and follows', async (_who, type) => {
  const [upstream] = upstreamsOf(shop, type);
  const { id, ver } = send(upstream, 25);
  const page = await distributionPage(upstream, id);
  // The purchase is saved but its answer gets lost, once. The page can't know which of the two
  // happened and says that it may have been saved.
  testControl.set('vx-rofa-savePurchaseBill', { drop: 'after', times: 1 });
  await expect(page.store()).rejects.toThrow('可能已经保存');
  // Sent between the lost answer and the second try, so the shop repeats a submission whose source
  // has changed in the meantime.
  const { totalMoney } = send(upstream, 3, { id, ver });
  // The repeated try yields the purchase that the first one had made, still with 2 × 25 = 50
  // pieces, and neither a second purchase nor the corrected figures.
  const stored = await page.store();
  const purchase = () => ask('vx-rofa-loadOrderDetail', { id: stored?.val }).main;
  expect(purchase().totalNum).toBe(50);
  // It waits once more.
  const corrected = await distributionPage(upstream, id);
  // Taking in the correction changes the stored purchase in place: the id is the same, and the
  // pieces go from 50 to 6.
  expect((await corrected.store())?.val).toBe(stored?.val);
  expect(purchase()).toMatchObject({ totalNum: 6, totalMoney });
});

/**
 * What differs between a sender in the same business and one in another: the session, the API
 * names and the details page. Within the business one call both saves and changes, and the `id` in
 * the form makes the difference.
 */
const TRANSFERS = {
  transfer: {
    sender: { ...shop, shopId: 12 },
    save: 'vx-rofa-saveTransfersBill',
    change: 'vx-rofa-saveTransfersBill',
    cancel: 'vx-inv-move-out-bill-cancel',
    open: (id: number) => new TransfersDetailsStore(id, TransfersTypes.IN),
  },
  'transfer from another business': {
    sender: { ...shop, unitId: 2, shopId: 21, userId: 201 },
    save: 'vx-inv-chain-move-out-bill-save',
    change: 'vx-inv-chain-move-bill-edit',
    cancel: 'vx-inv-chain-move-bill-cancel',
    open: (id: number) => new ChainTransfersDetailsStore(id, TransfersTypes.IN),
  },
};

test.each([
  ['transfer', 'corrected', 3],
  ['transfer', 'taken back', 0],
  ['transfer from another business', 'corrected', 3],
  ['transfer from another business', 'taken back', 0],
] as const)('a %s that is %s while it is open comes in as it is now', async (kind, _fate, num) => {
  // `num` says what is left of the 25 pieces: 3 after a correction, 0 when the transfer is taken
  // back. The fate in words is only for the title.
  const { sender, save, change, cancel, open } = TRANSFERS[kind];
  const [sku] = records('dres_style_detail', {}, shop);
  // The sender's record of the same article is found by its barcode, as another business has its
  // own ids for style, colour and size.
  const [theirs] = records('dres_style_detail', { barcode: sku.barcode }, sender);
  // Hides the outer `send` within this test. Each call gets a fresh key, so that the change isn't
  // taken for a repetition of the first request.
  const send = (apiKey: string, form: object) => {
    const { data, msg } = callAs(sender, apiKey, { hashKey: randomUUID(), ...form });
    if (!data) throw new Error(msg);
    return data;
  };
  const pieces = (commitNum: number) => {
    const { tenantSpuId, colorId, sizeId } = theirs;
    return { otherShopId: 11, billDetails: [{ tenantSpuId, colorId, sizeId, commitNum }] };
  };
  // Counts with the shop's own ids, not with `theirs`: only what arrives in shop 11 matters.
  const stock = () => total('stock', 11, sku.tenantSpuId, sku.colorId, sku.sizeId);
  const before = stock();
  const { val: id } = send(save, pieces(25));
  const incoming =
    kind === 'transfer' ? stores.transfersInHistoryStore : stores.chainTransfersInHistoryStore;
  await incoming?.reload();
  // The transfer just sent is expected as the first row of the reloaded list.
  const [row] = incoming?.dataSource ?? [];
  const page = open(Number(row.key));
  await page.syncDetail();
  // `page.seen` is read anew at each call. A refused try renews the page, so the next one goes out
  // with the state that the user has seen by then.
  const receive = () =>
    asSeen(
      async () => page.store?.transfersIn(page.seen),
      () => page.renew(),
    );
  if (num) send(change, { id, ...pieces(num) });
  else send(cancel, { id });
  // Corrected or taken back, the first try is refused, and a refusal must leave the stock
  // untouched.
  await expect(receive()).rejects.toThrow(/改/);
  expect(stock()).toBe(before);
  // A corrected transfer comes in at the second try with 3 pieces. One that was taken back is
  // refused again, for its state has changed, and adds 0.
  if (num) await receive();
  else await expect(receive()).rejects.toThrow('单据状态已改变');
  expect(stock()).toBe(before + num);
});

test.each([
  ['a scanned code', asScanned],
  ['the link of a ticket', asLink],
])('unfinished work on %s goes on with what is sent now', async (_kind, sourceOf) => {
  const [upstream] = upstreamsOf(shop, link);
  const { id, ver } = send(upstream, 25);
  // Made once and used for both openings, since the unfinished work has to be found again by the
  // same source.
  const source = sourceOf(upstream, id);
  const { list } = await scanPage(source);
  // Three edits of different kinds: a date that doesn't depend on the bill's content, a number of
  // pieces that does, and a discount.
  list.updateProDate('2026-01-02');
  list.edits.updateCustomSpuNumEdit(list.styles[0], 24);
  list.setFavorMoney(5);
  await list.stash.stash();

  const { totalMoney } = send(upstream, 3, { id, ver });
  // Drops the alerts of the first opening, so that the last one found below surely belongs to the
  // second.
  alert.mockClear();
  const later = await scanPage(source);
  expect(alert.mock.calls.at(-1)?.[1]).toContain('供应商修改了这张单据');
  // The date outlives the correction, the edited number of 24 does not: the list shows the 2 × 3
  // pieces and the sum that the supplier sends now.
  expect(later.list.proDate).toBe('2026-01-02');
  expect([later.list.bill.totalNum, later.list.bill.totalMoney]).toEqual([6, totalMoney]);
});

test('a bill that got lost on its way is not sent again as it was before its correction', async () => {
  const [upstream] = upstreamsOf(shop, link);
  const { id, ver } = send(upstream, 25);
  const source = asScanned(upstream, id);
  const page = await scanPage(source);
  // Here the request is lost before it has any effect, unlike in the test where only the answer
  // was dropped. The page can't tell, and asks to confirm the last submission.
  testControl.set('vx-rofa-commitScanData', { drop: 'before', times: 1 });
  await expect(page.store()).rejects.toThrow('确认上次提交');
  const { totalMoney } = send(upstream, 3, { id, ver });
  const later = await scanPage(source);
  // The new page still has the old submission to deal with. It may not go out as it was, so the
  // first try is refused over the supplier's change and the second one saves the 6 pieces.
  await expect(later.store()).rejects.toThrow('供应商修改了这张单据');
  const saved = await later.store();
  expect(ask('vx-rofa-loadOrderDetail', { id: saved?.val }).main).toMatchObject({
    totalNum: 6,
    totalMoney,
  });
});

// A price of 0 stands for twice the purchase price. The profit rate is a share of the selling
// price: at 50, goods bought for 60 sell for 60 / (1 − 0.5) = 120.
test.each<[string, (list: ScanStorageStoreV2) => unknown, number]>([
  ['the price that somebody set meanwhile', () => undefined, 129],
  [
    'the one that was typed here',
    ({ prices, styles }) => prices.savePrices(styles[0], { stdprice1: 99 }),
    99,
  ],
  [
    'the one that a profit rate made here',
    ({ prices }) => prices.setCommonProfit('stdprice1', 50),
    0,
  ],
])('known goods that come in again are sold for %s', async (_case, decide, price) => {
  const [upstream] = upstreamsOf(shop, link);
  // The first delivery makes the goods known to the shop; the second, opened below, is the one
  // under test.
  const known = await scanPage(asScanned(upstream, send(upstream, 1).id));
  await known.store();
  const { list, store } = await scanPage(asScanned(upstream, send(upstream, 1).id));
  const [{ record, purPrice }] = list.styles;
  decide(list);
  const { localTenantSpuId: id } = record;
  // Somebody else sets 129 after the list was opened and decided upon. This must come after
  // `decide`, or the test wouldn't show which of the two prices wins.
  update('dres_style', Number(id), { stdprice1: 129 }, shop);
  expect((await store())?.val).toBeGreaterThan(0);
  expect(records('dres_style', { id }, shop)[0].stdprice1).toBe(price || 2 * purPrice);
});

test('known goods of an older ticket keep their price, also under a code that was read wrongly', async () => {
  const [upstream] = upstreamsOf(shop, link);
  await (await scanPage(asScanned(upstream, send(upstream, 1).id))).store();
  // Built directly and not by `olderPhotoPage`, because the test needs the list itself to edit the
  // code.
  const list = new OcrStorageStore(
    'sync',
    undefined,
    asPhoto(upstream, send(upstream, 1).id).docId,
  );
  await list.load();
  const [style] = list.styles;
  // Noted before the code is changed, so that the check at the end still looks at the goods that
  // were matched first.
  const id = Number(style.record.localTenantSpuId);
  for (const line of style.lines) if (!line.size) style.changeLine(line, ONE_SIZE);
  style.editCode('读错的款号');
  update('dres_style', id, { stdprice1: 129 }, shop);
  await list.submit();
  expect(records('dres_style', { id }, shop)[0].stdprice1).toBe(129);
});

/** A style of two sizes at two prices, so many pieces of each, and another one. */
function sendMixed() {
  const [upstream] = upstreamsOf(shop, link);
  const there = asUpstream(upstream, shop);
  const skus = records('dres_style_detail', {}, there);
  const [first] = skus;
  // Variants of one style only, three at most, as there is a price for just three places below.
  const same = skus.filter((sku) => sku.tenantSpuId === first.tenantSpuId).slice(0, 3);
  const form = sendingForm(
    same.map((sku) => [sku, 4]),
    buyerAt(upstream, shop),
    there,
  );
  // Four pieces each at 60, 100 and 30 make 240 + 400 + 120 = 760.
  const details = form.details.map((line: SaleFormLine, place: number) => {
    const price = [60, 100, 30][place];
    return { ...line, price, realPrice: price, money: 4 * price };
  });
  const totalMoney = 760;
  // The sums of `sendingForm` don't fit the prices set here, so total and balance are replaced
  // along with the lines. The balance is negative: the whole sum is still owed.
  const whole = { ...form, details, main: { ...form.main, totalMoney }, fin: { balance: -760 } };
  return asScanned(upstream, callAs(there, 'vx-rofa-saveBill', whole).data.val);
}

/**
 * The reallocation takes the number of pieces as `stockNum`, while the rows call it `num`.
 */
const specsOf = ({ rows }: ScanStyle) =>
  rows.map(({ num: stockNum, ...spec }) => ({ ...spec, stockNum }));

test('pieces that are spread over colours and sizes keep their prices, and what was taken off stays so', async () => {
  const { list, store } = await scanPage(sendMixed());
  const { edits, bill } = list;
  const [style] = list.styles;
  // Removing the row of 4 × 30 leaves 8 pieces. The total stays 760, with the 120 shown apart as
  // taken off.
  edits.delSKU(style, style.rows[2]);
  const sums = () => [bill.totalMoney, bill.totalNum, bill.totalDelMoney];
  expect(sums()).toEqual([760, 8, 120]);
  // Spreading the pieces just as they already are must change no sum and leave no edit behind.
  edits.completeMergeReallocation(style, specsOf(style), 8);
  expect([sums(), style.edit]).toEqual([[760, 8, 120], {}]);
  const [one, other] = specsOf(style);
  // Three pieces move from one row to the other and keep their price. With `one` as the row at 60,
  // the goods remain 60 + 3 × 60 + 4 × 100 = 640, plus the 120 taken off. At the rows' own prices
  // they would be 60 + 700 = 760, and the total would grow to 880.
  edits.completeMergeReallocation(
    style,
    [
      { ...one, stockNum: 1 },
      { ...other, stockNum: 7 },
    ],
    8,
  );
  expect(sums()).toEqual([760, 8, 120]);
  const saved = await store();
  expect(ask('vx-rofa-loadOrderDetail', { id: saved?.val }).main).toMatchObject({
    totalNum: 8,
    totalMoney: 760,
  });
});

test('a discount makes no return of a delivery', async () => {
  const { list, store } = await scanPage(sendMixed());
  // Ten times the value of the goods, which would turn the total negative.
  list.setFavorMoney(7600);
  await expect(store()).rejects.toThrow('请输入不大于¥760.00的数值');
  // Sends the same form past the page's own check, to show that the server refuses it too.
  const { jsonParam } = await list.bill.formData(false);
  expect(() => ask('vx-rofa-commitScanData', jsonParam)).toThrow('优惠金额不能大于货品金额');
  // The limit itself is allowed: 760 off 760 leaves a delivery for nothing.
  list.setFavorMoney(760);
  expect((await store())?.totalMoney).toBe(0);
});

/**
 * Asks the list afresh each time, so the state is the one a user would see at that moment.
 */
function stateOf(id: number) {
  const rows: TicketRow[] = ask('vx-rofa-ticketBrief-list', { allDeliveries: 1 }).rows;
  return ticketState(rows.find(({ billId }) => billId === id) as TicketRow);
}

test('a ticket says that its supplier has corrected it since its goods are ordered or in stock', async () => {
  const [upstream] = upstreamsOf(shop, link);
  const ordered = send(upstream, 25);
  const { list, store } = await scanPage(asScanned(upstream, ordered.id));
  // The ticket becomes an order and brings no goods into stock; a later correction must show in
  // this case as well.
  list.setConvertToOrder(true);
  await store();
  send(upstream, 3, { id: ordered.id, ver: ordered.ver });
  expect(stateOf(ordered.id)).toBe('ticketCorrected');

  const { id, ver } = send(upstream, 25);
  await (await scanPage(asScanned(upstream, id))).store();
  expect(stateOf(id)).toBe('ticketStored');
  send(upstream, 3, { id, ver });
  expect(stateOf(id)).toBe('ticketCorrected');
  // The single ticket has to give the same state as its row in the list.
  expect(ticketState(ask('vx-rofa-ticketBrief-getTicketFullV2', { billId: id }).main)).toBe(
    'ticketCorrected',
  );
  // Stored from a scan, corrected, and now taken in through the supplier's list: the ways share
  // one state, which returns to stored.
  await (await distributionPage(upstream, id)).store();
  expect(stateOf(id)).toBe('ticketStored');
});

test('a delivery that was only ordered says so until its goods come', async () => {
  const [upstream] = upstreamsOf(shop, link);
  const { id } = send(upstream, 1);
  expect(stateOf(id)).toBe('ticketOpen');
  const { list, store } = await scanPage(asScanned(upstream, id));
  list.setConvertToOrder(true);
  const { val } = (await store()) ?? {};
  expect(stateOf(id)).toBe('ticketOrdered');
  const { details } = ask('vx-rofa-loadPurOrderDetail', { id: val });
  // Each line becomes a new one, hence no `id`, and points to the order's line from which it
  // comes.
  const lines = details.map((line: SaleFormLine) => ({
    ...line,
    id: undefined,
    relBillDetId: line.id,
  }));
  const totalMoney = details.reduce((sum: number, { money }: SaleFormLine) => sum + money, 0);
  // The purchase names only the order, never the supplier's delivery. That the ticket still counts
  // as stored in the end shows that its state is followed through the order.
  const main = { compId: upstream.suppId, srcType: 2, relBillId: val, totalMoney };
  const bill = { isPend: 0, payways: [], details: lines, fin: { balance: -totalMoney } };
  ask('vx-rofa-savePurchaseBill', { ...bill, main: { ...main, hashKey: 'arrived' } });
  expect(stateOf(id)).toBe('ticketStored');
});

test.each(['名字', ''])('a style is called what was typed in the list: %s', async (typed) => {
  const [upstream] = upstreamsOf(shop, link);
  const known = await scanPage(asScanned(upstream, send(upstream, 1).id));
  const [style] = known.list.styles;
  // Read before the edit, as it is what an emptied field must fall back to.
  const { name: former } = style;
  await known.list.updateProps(
    style,
    'name',
    typed ? { value: typed, showValue: typed } : undefined,
  );
  await known.store();
  const id = Number(style.record.localTenantSpuId);
  expect(records('dres_style', { id }, shop)[0].name).toBe(typed || former);
});

test('who only looks at a delivery leaves no unfinished work', async () => {
  const { list } = await scanPage(sendMixed());
  const { edits, prices, bill, stash } = list;
  const [style] = list.styles;
  // Fields report what they show when they are left.
  list.setFavorMoney(bill.favorMoney);
  list.setOtherCost(bill.otherCost);
  prices.savePrices(style, prices.pricesOf(style));
  // With no rate set, the field shows 0 and reports it. This may not count as a decision about
  // prices.
  prices.setCommonProfit('stdprice1', 0);
  await edits.updateSPUCode(style, style.code);
  await prices.updateGoodsTagPrice(style, prices.getTagPrice(style));
  // No value is passed, as when the choice is left empty.
  await list.updateProps(style, 'season');
  expect(stash.hasUserEditedStashData).toBe(false);
});

test('where prices follow from the class, one that is chosen in the list makes them', async () => {
  await setParameters({ init_price_from_spu_class_price_rule: '1' });
  const [{ id }] = records('dres_style_class', { flag: 1 }, shop);
  update('dres_style_class', id, { calcPriceConfig: '{"stdprice1":3}' }, shop);
  const { list } = await scanPage(sendMixed());
  const [style] = list.styles;
  // The style may be matched to goods of the shop already, so the mark of a strict match is taken
  // off the record before the class is chosen.
  Object.assign(style.record, { isStrictMatch: 0 });
  await list.updateProps(style, 'classId', { value: id, showValue: '上装' });
  // The rule of the class multiplies the purchase price by 3, so goods bought for 60 would sell
  // for 180.
  expect(list.prices.pricesOf(style).stdprice1).toBe(3 * style.purPrice);
  await setParameters({ init_price_from_spu_class_price_rule: '0' });
});

// The bounds of a readable number: below one million, not negative, and with two decimals at most,
// which 1.005 exceeds.
test.each([
  [999999.99, true],
  [1000000, false],
  [1.005, false],
  [-1, false],
])('a ticket can say %d: %s', (num, isReadable) => {
  if (isReadable) expect(readable(num)).toBe(num);
  else expect(() => readable(num)).toThrow('最多可输入');
});
