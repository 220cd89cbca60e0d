// @vitest-environment jsdom
import { runInAction } from 'mobx';
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import type { Session } from '../../server/core/people/session';
import { addFlows, post, total } from '../../server/core/records/ledger';
import { find, update } from '../../server/core/records/record';
import { logIn } from '../../server/testShop';
import { BillRecordType } from '../bill/BillRecordType';
import { BillSubType } from '../bill/BillSubType';
import { BillType } from '../bill/BillType';
import { BillCopyAsOptions } from '../bill/copyAs/BillCopyAsOptions';
import { copyBillAs } from '../bill/copyAs/copyBillAs';
import type { BillFullRecord } from '../bill/details/BillFullRecord';
import { BillApiSvc } from '../bill/editor/BillApiSvc';
import type { LoadedBill } from '../bill/editor/LoadedBill';
import { GoodsAddStore } from '../bill/goodsPicker/GoodsAddStore';
import type { ColorSizeItem } from '../bill/grid/ColorSizeItem';
import { GroupGoodsSelectionStore } from '../bill/grid/GroupGoodsSelectionStore';
import { BillPayingScreenStore } from '../bill/paying/BillPayingScreenStore';
import { PendingBillSvc } from '../bill/pending/PendingBillSvc';
import { printGoodsTags } from '../bill/success/printGoodsTags';
import { printSavedBill } from '../bill/success/printSavedBill';
import type { SuccessPage } from '../bill/success/SuccessPage';
import { answerWith, ask, openTestShopAs, setParameters } from '../bill/testShop';
import { AppAlert } from '../components/popup/AppAlert';
import { Toast } from '../components/popup/Toast';
import { AppStorage } from '../core/AppStorage';
import { DateUtl } from '../core/numbers/DateUtl';
import { Generals } from '../core/rights/Generals';
import { stores } from '../core/stores';
import { moneyText } from '../core/texts/moneyText';
import { CustomerApiSvc } from '../customer/CustomerApiSvc';
import { tellMoneyChanged } from '../customer/pay/tellMoneyChanged';
import { DbSyncSvc } from '../db/DbSyncSvc';
import { GoodsItem } from '../db/GoodsItem';
import { GoodsSvc } from '../db/GoodsSvc';
import { ProviderQuery } from '../db/ProviderQuery';
import { KZError } from '../net/KZError';
import { NetErrorType } from '../net/NetErrorType';
import { sounds } from '../platform/sounds';
import { BillPrintSvc } from '../print/BillPrintSvc';
import { SkuTagPrintStore } from '../print/labels/SkuTagPrintStore';
import { confirmPurchase } from './confirmPurchase';
import { type PurchaseEditorParams, PurchaseEditorSession } from './PurchaseEditorSession';
import { PurchaseEditorStore } from './PurchaseEditorStore';
import { suspendPurchase } from './suspendPurchase';

/**
 * These three numbers are the logins that openShop takes. The tests below count on their differing
 * rights: the boss sees costs, the receiver may not see prices, and the keeper may not pay
 * suppliers.
 */
const BOSS = '13800000001';
const RECEIVER = '13800000009';
const KEEPER = '13800000008';

/**
 * All tests share this store and the copy of the reference in stores, and openShop puts a new one
 * in both places. Lines that a test leaves on the bill can therefore turn up in the next one,
 * which is why many tests end with a reset or a save.
 */
let store: PurchaseEditorStore;
/** One of each of three suppliers. */
let goods: GoodsItem[];
/**
 * Runs parallel to goods: suppliers[i] is the one that goods[i] comes from. Tests index both with
 * the same number, so the two lists must be filled together.
 */
let suppliers: { id: number; name: string }[];
/**
 * Editors that are still open when a test ends. A test that closes one itself pops it from here
 * first, so that afterEach doesn't close it a second time.
 */
let editors: PurchaseEditorSession[] = [];
/**
 * Every navigation of the fake navigator in its order. An entry's second element is what a real
 * screen would get as its params, so a test can build the store of the next page from it.
 */
let opened: [name: string, params: { store?: PurchaseEditorStore; data?: object }][] = [];

vi.spyOn(sounds, 'play').mockResolvedValue();
/**
 * No button is pressed by itself. A flow that asks a question hangs until the test presses a
 * button through answer or through the recorded call.
 */
const alert = vi.spyOn(AppAlert, 'alert').mockImplementation(() => undefined);

/**
 * Presses the button with the given text on the latest alert, once there is one. The code that
 * raises the alert must already be running without being awaited, or both sides would wait for
 * each other. An alert without a message has its title checked instead.
 */
async function answer(text: string, question?: string) {
  await vi.waitFor(() => expect(alert).toHaveBeenCalled());
  const [title, message, buttons] = alert.mock.calls.at(-1) ?? [];
  if (question) expect(message ?? title).toContain(question);
  // Cleared before the button is pressed, as the press may raise the next alert at once. Clearing
  // afterwards would drop that one, and the next call of answer would wait in vain.
  alert.mockClear();
  buttons?.find((button) => button.text === text)?.onPress?.();
}

/**
 * Opens an editor on a navigator that only records where it is sent, and comes back when the
 * editor is ready, after five seconds at most. The editor works on the shared store, so the tests
 * look at that for the bill and at the editor for its params.
 */
async function open(params?: PurchaseEditorParams) {
  const route = { key: `editor${editors.length}`, name: 'PurchaseBillEditor', params };
  const navigation = {
    isFocused: () => true,
    getState: () => ({ routes: [route], index: 0, key: 'stack' }),
    getId: () => undefined,
    getParent: () => undefined,
    addListener: () => () => undefined,
    // Reads the variable anew at each call, so entries go to the present list even after a test or
    // beforeEach has assigned a new array.
    navigate: (name: string, to: object) => opened.push([name, to]),
    push: (name: string, to: object) => opened.push([name, to]),
    goBack: () => undefined,
    dispatch: () => undefined,
  };
  const editor = new PurchaseEditorSession(navigation as never, route as never);
  editors.push(editor);
  await editor.open();
  await vi.waitFor(() => expect(editor.isReady).toBe(true), 5000);
  return editor;
}

/**
 * Logs in and rebuilds all that depends on the login: synced tables, store, goods and suppliers.
 * The tables are synced first because goods and suppliers are read from them. After a change of
 * login, prices in goods are those that this user may see.
 */
async function openShop(mobile: string) {
  await openTestShopAs(mobile);
  await DbSyncSvc.execTasks(['sc_org_supp', 'dres_style', 'dres_shop_sku'], true);
  store = new PurchaseEditorStore();
  stores.purchaseEditorStore = store;
  const all = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 200, getBarcode: true });
  // Goods without a supplier or with prices by SKU are left out. The map is keyed by supplier, so
  // of several goods from one supplier the last stays, and the first three entries then have three
  // different suppliers.
  const bySupplier = new Map(
    all
      .filter(({ suppId, priceBySku }) => suppId && !priceBySku)
      .map((item) => [item.suppId, item]),
  );
  goods = [...bySupplier.values()].slice(0, 3);
  const known = await ProviderQuery.getProviderItems();
  // The cast hides that find may come back with undefined. The tests that read suppliers[i].id
  // need each of these suppliers to be among those the user may see.
  suppliers = goods.map(({ suppId }) => known.find(({ id }) => id === suppId) as (typeof known)[0]);
}

/** As the boss sees them. */
const costs = new Map<number, number>();
/**
 * For goods that weren't recorded the cost is NaN, which makes any sum with it NaN too, so a wrong
 * item can't pass as one that costs nothing.
 */
const costOf = ({ spuID }: GoodsItem) => costs.get(spuID) ?? Number.NaN;

// Costs are noted while the boss is logged in. They stay valid in the tests that log in as the
// receiver, whose own goods show a purchase price of 0.
beforeAll(async () => {
  await openShop(BOSS);
  for (const item of goods) costs.set(item.spuID, item.purchasePrice);
});

// mockClear forgets the calls but keeps the implementation, so alerts stay silent in the next test
// as well.
beforeEach(() => {
  alert.mockClear();
  opened = [];
});

afterEach(() => {
  for (const editor of editors) editor.close();
  editors = [];
});

/**
 * The ledger keeps a debt to a supplier as a negative balance. With a balance of -60 this gives
 * 60, and a supplier who was paid in advance gives a negative number.
 */
const owed = ({ id }: { id: number }) => -total('balance', id);
const stock = ({ spuID, colorID, sizeID }: GoodsItem) =>
  total('stock', stores.commonStore.shopId, spuID, colorID, sizeID);
/**
 * Passes a spread copy, so the store never holds the very object in suppliers, which later tests
 * compare with.
 */
const setSupplier = (index = 0) => store.setSupplier({ ...suppliers[index] });

/**
 * Does what the paying page would: builds its store from the first recorded navigation, lets it
 * propose amounts, and confirms. It throws if nothing was opened. The result is undefined where
 * the save didn't go through, for example because a question was declined.
 */
async function pay(money?: number) {
  const [[name, params]] = opened;
  expect(name).toBe('BillPayingScreen');
  const page = new BillPayingScreenStore(params as never, () => true);
  await page.refresh();
  // Compared with undefined, since 0 is an amount too: pay(0) means that nothing is paid now,
  // while pay() leaves what the page proposes.
  if (money !== undefined) store.accounts.setAmount(store.accounts.items[0].account, money);
  return page.onPayingConfirm();
}

test('goods that the head office has sent stay as they are on its bill, and the page says so', async () => {
  const [{ spuID: tenantSpuId, colorID: colorId, sizeID: sizeId }] = goods;
  const line = { tenantSpuId, colorId, sizeId, num: 1, price: 5, realPrice: 5, money: 5 };
  // The source type is what locks the goods here; the line itself is an ordinary one with one
  // piece at 5.
  const main = { id: 1, compId: suppliers[0].id, srcType: BillRecordType.AgentBill };
  const editor = await open({ type: 'edit', data: { main, details: [line] } as never });
  const toast = vi.spyOn(Toast, 'show').mockReturnValue();
  expect(editor.mayChangeGoods()).toBe(false);
  expect(toast).toHaveBeenCalledWith(expect.stringContaining('总部配货的货品不能修改'));
  toast.mockRestore();
});

test('goods come in and others go back on one bill, half of it is paid, and the editor is empty', async () => {
  const editor = await open();
  const before = [stock(goods[0]), stock(goods[1]), owed(suppliers[0])];
  setSupplier();
  await store.addDetailItem(goods[0], 10);
  await store.addDetailItem(goods[1], -1);
  // With costs of 20 and 8, this is 10 × 20 - 8 = 192. Paying 96 leaves 96 more owed than before,
  // which is what the ledger must show below.
  const due = 10 * costOf(goods[0]) - costOf(goods[1]);
  // The first call isn't awaited, so the second comes while it is under way, like a double tap.
  // Only one paying page may be opened by the two.
  confirmPurchase(editor);
  await confirmPurchase(editor);
  await vi.waitFor(() => expect(opened).toHaveLength(1));
  const paid = await pay(due / 2);
  expect(paid?.data).toMatchObject({ totalMoney: due, totalSum: due / 2, printTag: true });
  expect([stock(goods[0]), stock(goods[1]), owed(suppliers[0])]).toEqual([
    before[0] + 10,
    before[1] - 1,
    before[2] + due / 2,
  ]);
  expect([store.details.size, store.customer]).toEqual([0, null]);
});

// The bill has 2 pieces and 3 are entered. Added, they make 5; as a correction they replace the 2
// and make 3. Either way the line keeps the 7 that was agreed on it.
test.each([
  ['is added', false, 5],
  ['takes its place where somebody says so', true, 3],
])('what is entered of goods on the bill %s, at the agreed price', async (_case, corrects, num) => {
  await open();
  const [item] = goods;
  await store.addDetailItem(item, 2);
  store.detailItems[0].realPrice = 7;
  const grid = new GroupGoodsSelectionStore(store.newStyle(item), store);
  await grid.load();
  expect(grid.canCorrect).toBe(true);
  if (corrects) grid.correctLines();
  if (corrects) expect(grid.realPrice).toBe(7);
  await grid.updateSPUItem({ spuIds: [item.spuID] });
  // A color is toggled only where none is chosen yet, because toggling one that the grid has
  // already chosen would take it away.
  if (!grid.selectedColors.length) {
    grid.toggleColorItem(grid.colors.find(({ ID }) => ID === item.colorID) as ColorSizeItem);
  }
  const size = grid.sizes.find(({ ID }) => ID === item.sizeID);
  await grid.updateDetailItems(3, size);
  await grid.commit();
  expect(store.detailItems.map((line) => [line.num, line.realPrice])).toEqual([[num, 7]]);
  // Builds a new grid store for each question, so the answer comes from the lines that are on the
  // bill at that moment.
  const mayCorrect = () => new GroupGoodsSelectionStore(store.newStyle(item), store).canCorrect;
  // What comes back has a price of its own.
  await store.addDetailItem(item, -1);
  expect(mayCorrect()).toBe(false);
  // The returned piece has become a second line, at index 1. Once it is gone, one line at one
  // price is left, and correcting is possible again.
  store.deleteDetailItem(store.detailItems[1].key);
  expect(mayCorrect()).toBe(true);
  // So has a free piece beside the others.
  answerWith('只这');
  // The price of 0 is agreed while the piece is still unconfirmed, and then it is committed. Done
  // the other way round, there would be no unconfirmed line to set the price on, and the optional
  // call would silently do nothing.
  store.stashDetailItem(item);
  store.unconfirmedDetails.get(item.key)?.agreePrice(0);
  await store.commitGoodsItemsAsync();
  expect(mayCorrect()).toBe(false);
  store.reset();
});

test('what goes back of two lines of a purchase names both, though they cost the same', async () => {
  await open();
  const { spuID: tenantSpuId, colorID: colorId, sizeID: sizeId } = goods[0];
  const back = { tenantSpuId, colorId, sizeId, num: -1, price: 5, realPrice: 5 };
  // The two lines differ in nothing but boughtLineId. Merged into one line of -2 they would lose
  // which bought line each piece belongs to, so the form must still list 1 and 2.
  const details = [1, 2].map((boughtLineId) => ({ ...back, boughtLineId }));
  const main = { compId: suppliers[0].id };
  await store.loadEditor(null, 'add', { main, details } as unknown as LoadedBill);
  expect(store.formData().details?.map(({ boughtLineId }) => boughtLineId)).toEqual([1, 2]);
  store.reset();
});

// The last column is the expected bill as pairs of number and price. Starting from 2 pieces: no
// number leaves 2, a correction with 3 gives 3, and 3 without a correction gives 5, each at 37.
test.each([
  ['alone', false, 0, [[2, 37]]],
  ['before the pieces are corrected', true, 0, [[2, 37]]],
  ['with other pieces in their place', true, 3, [[3, 37]]],
  ['with more pieces', false, 3, [[5, 37]]],
])('a price that is typed %s is the one on the bill', async (_when, corrects, num, onBill) => {
  answerWith('全部');
  await open();
  const [item] = goods;
  await store.addDetailItem(item, 2);
  const grid = new GroupGoodsSelectionStore(store.newStyle(item), store);
  await grid.load();
  // Typed before correctLines on purpose: switching to a correction takes over prices from the
  // bill, and the one just typed must survive that.
  grid.updateRealPrice(37);
  if (corrects) grid.correctLines();
  if (!grid.selectedColors.length) {
    grid.toggleColorItem(grid.colors.find(({ ID }) => ID === item.colorID) as ColorSizeItem);
  }
  const size = grid.sizes.find(({ ID }) => ID === item.sizeID);
  // With 0 no pieces are entered at all. The price alone must then count as an entry, or the
  // commit would have nothing to do.
  if (num) await grid.updateDetailItems(num, size);
  expect(grid.hasEntries).toBe(true);
  await grid.commit();
  expect(store.detailItems.map((line) => [line.num, line.realPrice])).toEqual(onBill);
  store.reset();
});

test('goods stay on the bill when their correction is cleared, whatever price was typed', async () => {
  await open();
  const [item] = goods;
  await store.addDetailItem(item, 2);
  const grid = new GroupGoodsSelectionStore(store.newStyle(item), store);
  await grid.load();
  grid.correctLines();
  grid.updateRealPrice(37);
  // Clearing must also drop the typed 37 and the wish to correct. If something still counted as an
  // entry, a correction without pieces could take the goods off the bill.
  grid.clear();
  expect(grid.hasEntries).toBe(false);
  store.reset();
});

test('a price that is typed alone holds for goods that go back to their supplier, too', async () => {
  await open();
  const [item] = goods;
  // Set before the goods are added, so the bill takes returns only. The typed price must change 37
  // and leave the number at -2, without turning the sign.
  store.disablePositiveGoods = true;
  await store.addDetailItem(item, -2);
  const grid = new GroupGoodsSelectionStore(store.newStyle(item), store);
  await grid.load();
  grid.updateRealPrice(37);
  await grid.commit();
  expect(store.detailItems.map((line) => [line.num, line.realPrice])).toEqual([[-2, 37]]);
  store.reset();
});

// With a debt of 1000 the returned piece is set off and 0 is paid back. Without any debt there is
// nothing to set it off against, so the supplier pays for 1 piece.
test.each([
  ['more than that is owed to the supplier: it becomes less', 1000, 0],
  ['the shop owes him less: he pays for it', 0, 1],
])('goods go back, and %s', async (_case, debt, paidPieces) => {
  const editor = await open();
  // Brings the debt to exactly the wanted sum. If 1200 is owed, the balance is -1200; adding 1200
  // - 1000 = 200 makes it -1000.
  addFlows(-1, store.date, [
    { what: 'balance', a: suppliers[0].id, num: owed(suppliers[0]) - debt },
  ]);
  for (const _choice of ['first', 'the same once more']) {
    setSupplier();
    // Choosing the same supplier again must not lose his balance. The "|| 0" turns the -0 that
    // comes of a debt of 0 into 0, as toBe tells the two apart.
    await vi.waitFor(() => expect(store.customer?.balance).toBe(-debt || 0));
  }
  await store.addDetailItem(goods[0], -1);
  confirmPurchase(editor);
  await vi.waitFor(() => expect(opened).toHaveLength(1));
  const page = new BillPayingScreenStore(opened[0][1] as never, () => true);
  await page.refresh();
  expect(store.accounts.total).toBe(paidPieces * costOf(goods[0]));
  const cost = moneyText(costOf(goods[0]));
  expect(store.payTexts).toEqual([debt ? `已抵扣欠款 ${cost}` : `现金 ${cost}`]);
  // Whoever has the money back all the same has it also where no answer comes.
  const [account] = store.accounts.items;
  page.setAmount(account, costOf(goods[0]));
  const timeOut = new KZError(NetErrorType.TimeOut, '请求超时');
  vi.spyOn(BillApiSvc, 'savePurchaseBill').mockRejectedValueOnce(timeOut);
  // Presses the first button at once, and for one alert only, because nobody calls answer while
  // the confirmation below is awaited.
  alert.mockImplementationOnce((_title, _message, buttons) => buttons?.[0].onPress?.());
  expect(await page.onPayingConfirm()).toBeUndefined();
  expect(page.stage).toBe('unclear');
  page.close();
  // A second page on the same params stands for coming back to the payment. The amount lives in
  // the accounts of the store, so it must still be the typed one and not a fresh proposal, which
  // would be 0 in the case with a debt.
  const again = new BillPayingScreenStore(opened[0][1] as never, () => true);
  await again.refresh();
  expect(store.accounts.total).toBe(costOf(goods[0]));
});

test('a purchase that is paid too much speaks of paying, not of what the shop receives', async () => {
  const editor = await open();
  await store.addDetailItem(goods[0]);
  confirmPurchase(editor);
  await vi.waitFor(() => expect(opened).toHaveLength(1));
  const page = new BillPayingScreenStore(opened[0][1] as never, () => true);
  await page.refresh();
  // Pays 900 above the cost while no supplier is chosen. The surplus would have to be kept for
  // somebody, so the save is refused with the request to choose a supplier first.
  page.setAmount(store.accounts.items[0], costOf(goods[0]) + 900);
  expect(page.payingStore.overpaidText).toBe('多付 ¥900.00');
  expect(await page.onPayingConfirm()).toBeUndefined();
  expect(alert.mock.lastCall?.[1]).toMatch(/请先选择供应商$/);
  store.reset();
});

/**
 * Finds the card among the accounts at each call instead of keeping the item, and throws if it is
 * absent, so a test can't go on with undefined.
 */
const onCard = () => {
  const item = store.accounts.items.find(({ account }) => account.name === '银行卡');
  if (!item) throw new Error('No card');
  return item;
};

// The last column is what must be paid after the second piece: 30 and 0 stay as they were typed,
// while undefined stands for the whole new total, as only the account was chosen and not an
// amount.
test.each([
  ['a part that was typed', (page: BillPayingScreenStore) => page.setAmount(onCard(), 30), 30],
  [
    'the account that was chosen',
    (page: BillPayingScreenStore) => page.moveTo(onCard()),
    undefined,
  ],
  ['that nothing is paid now', (page: BillPayingScreenStore) => page.clear(), 0],
])('%s stays when a piece is added to a purchase', async (_what, choose, paid) => {
  const editor = await open();
  setSupplier();
  await store.addDetailItem(goods[0]);
  confirmPurchase(editor);
  await vi.waitFor(() => expect(opened).toHaveLength(1));
  const openPage = async () => {
    const page = new BillPayingScreenStore(opened[0][1] as never, () => true);
    await page.refresh();
    return page;
  };
  const page = await openPage();
  choose(page);
  page.close();
  await store.addDetailItem(goods[0]);
  await openPage();
  // "??" replaces undefined but not 0, so the case in which nothing is paid keeps its 0. Comparing
  // the card with the sum of all accounts also shows that no money slipped to another account.
  const money = paid ?? store.totalMoney;
  expect([store.accounts.total, onCard().value]).toEqual([money, money]);
  store.reset();
});

test('what a supplier has got in advance isn’t proposed again, also where the answer to its save is lost', async () => {
  const editor = await open();
  const cost = costOf(goods[0]);
  // Leaves the supplier with 4 pieces paid in advance, whatever was owed before: -owed + owed + 4
  // × cost. Of the 10 pieces then bought, 6 remain to be paid.
  addFlows(-1, store.date, [
    { what: 'balance', a: suppliers[0].id, num: owed(suppliers[0]) + 4 * cost },
  ]);
  setSupplier();
  await store.addDetailItem(goods[0], 10);
  confirmPurchase(editor);
  await vi.waitFor(() => expect(opened).toHaveLength(1));
  const page = new BillPayingScreenStore(opened[0][1] as never, () => true);
  await page.refresh();
  expect([store.accounts.total, page.payingStore.owe]).toEqual([6 * cost, 0]);
  expect(store.payTexts).toEqual([
    `现金 ${moneyText(6 * cost)}`,
    `余额抵扣 ${moneyText(4 * cost)}`,
  ]);
  const { savePurchaseBill } = BillApiSvc;
  // The purchase is really stored and only its answer is lost. The original function was taken out
  // before the spy was set, so this implementation calls the real save and not itself.
  vi.spyOn(BillApiSvc, 'savePurchaseBill').mockImplementationOnce(async (form) => {
    await savePurchaseBill(form);
    throw new KZError(NetErrorType.TimeOut, '请求超时');
  });
  alert.mockImplementationOnce((_title, _message, buttons) => buttons?.[0].onPress?.());
  expect(await page.onPayingConfirm()).toBeUndefined();
  // The ledger has gone from 4 costs in advance, less 10 for the goods, plus 6 paid, to 0.
  expect(total('balance', suppliers[0].id)).toBe(0);
  page.close();
  const again = new BillPayingScreenStore(opened[0][1] as never, () => true);
  await again.refresh();
  // The new page must find out that the purchase was stored. If it proposed a payment again, the
  // supplier would get the 6 costs twice.
  expect([again.stage, total('balance', suppliers[0].id)]).toEqual(['saved', 0]);
});

test('what is owed to the supplier follows a payment that he gets beside his purchase', async () => {
  await open();
  setSupplier();
  const shown = () => expect(store.customer?.balance).toBe(-owed(suppliers[0]));
  await vi.waitFor(shown);
  // Changes the ledger behind the store's back: 60 less is owed, but the store learns of it
  // through tellMoneyChanged. The check reads the ledger each time, so it can't pass with the old
  // balance.
  post(-1, store.date, [{ what: 'balance', a: suppliers[0].id, num: 60 }]);
  tellMoneyChanged('pay', suppliers[0].id);
  await vi.waitFor(shown);
});

test('what a colleague pays the supplier beside a purchase counts when it goes back, or on as a new one', async () => {
  const editor = await open();
  setSupplier();
  const pay = (num: number) =>
    addFlows(-1, store.date, [{ what: 'balance', a: suppliers[0].id, num }]);
  // Leaves exactly 1000 owed. The 400 paid after loadBalance makes it 600, which the store must
  // have read again when it goes on as a new bill.
  pay(owed(suppliers[0]) - 1000);
  await store.loadBalance();
  pay(400);
  await store.goOnAsNew();
  expect(store.customer?.balance).toBe(-600);
  // Now nothing is owed, though the store last saw 600. Only if the balance is read again for the
  // payment page does the returned piece have to be paid for instead of being set off.
  pay(600);
  await store.addDetailItem(goods[0], -1);
  confirmPurchase(editor);
  await vi.waitFor(() => expect(opened).toHaveLength(1));
  await new BillPayingScreenStore(opened[0][1] as never, () => true).refresh();
  expect(store.accounts.total).toBe(costOf(goods[0]));
});

test('a late answer doesn’t change what is known of a supplier’s money since', async () => {
  let answer = () => {};
  const early = new Promise<void>((resolve) => {
    answer = resolve;
  });
  const read = vi.spyOn(CustomerApiSvc, 'fetchScoreAndBalance');
  // The first read, begun by choosing the supplier, is held back and will say 50. The second, from
  // loadBalance, says 5 at once. The older answer then arrives last and must be ignored.
  read.mockReturnValueOnce(early.then(() => ({ data: { balance: 50 } })) as never);
  read.mockResolvedValueOnce({ data: { balance: 5 } } as never);
  setSupplier();
  await store.loadBalance();
  answer();
  await early;
  // Gives the callbacks that hang on the late answer time to run. Without this wait the check
  // could come before the 50 had any chance to be written.
  await new Promise(setImmediate);
  read.mockRestore();
  expect(store.customer?.balance).toBe(5);
});

test.each([
  ['that the bill names', false],
  ['of its goods', true],
])('more goes back than came from the supplier %s: asked, or refused', async (_, isMatched) => {
  // The first parameter turns on the check of returned numbers; the second decides what follows.
  // With '0' the return is refused, with '1' the user is asked and may go on.
  await setParameters({ sales_check_backnum: '1', sales_backmat_expiredays_allowinput: '0' });
  const editor = await open();
  await store.saveAutoMatchSuppConfig(isMatched);
  if (!isMatched) setSupplier(1);
  await store.addDetailItem(goods[1], -500);
  const refused = confirmPurchase(editor);
  // A single button means a refusal, as there is nothing to choose. It still has to be pressed, or
  // the awaited confirmation would not end.
  await vi.waitFor(() => expect(alert.mock.calls.at(-1)?.[2]).toHaveLength(1));
  alert.mock.calls.at(-1)?.[2]?.[0].onPress?.();
  await refused;
  expect(opened).toEqual([]);
  // The refusal must be forgotten here, or answer would take it for the question that is still to
  // come.
  alert.mockClear();
  await setParameters({ sales_backmat_expiredays_allowinput: '1' });
  confirmPurchase(editor);
  await answer('继续', '退货数量超过购买数量');
  await vi.waitFor(() => expect(opened).toHaveLength(1));
  // The parameters and the setting outlast this test, so they are put back for the purchases and
  // returns that follow.
  await setParameters({ sales_check_backnum: '0' });
  await store.saveAutoMatchSuppConfig(false);
});

test('goods of three suppliers are saved as one list without a page for the payment', async () => {
  const editor = await open();
  await store.saveAutoMatchSuppConfig(true);
  const before = suppliers.map(owed);
  // Two pieces from each of three suppliers, with no supplier chosen by hand. The single
  // confirmation must raise what is owed to each of them by twice the cost of his own goods.
  for (const item of goods) await store.addDetailItem(item, 2);
  expect(store.namesSuppliers).toBe(true);
  await confirmPurchase(editor);
  expect(opened.map(([name]) => name)).toEqual(['BillSuccessScreen']);
  expect(suppliers.map((supplier, index) => owed(supplier) - before[index])).toEqual(
    goods.map((item) => 2 * costOf(item)),
  );
  await store.saveAutoMatchSuppConfig(false);
});

test('goods that were deleted meanwhile come back with the purchase, if the buyer wants that', async () => {
  const editor = await open();
  setSupplier();
  await store.addDetailItem(goods[0], 1);
  const { spuID } = goods[0];
  const session = { unitId: 1, userId: 101 } as Session;
  const flag = () => find('dres_style', spuID, session)?.flag;
  // Marks the goods as deleted on the server while the store still has them on the bill, so the
  // conflict shows up on saving and not on adding.
  update('dres_style', spuID, { flag: -1 }, session);
  await confirmPurchase(editor);
  const before = stock(goods[0]);
  // Not awaited, because the save stops at the question about the deleted goods until answer has
  // pressed a button. Declining must leave stock and flag alone; the same page can then be
  // confirmed again.
  const declined = pay(0);
  await answer('取消', '已被删除');
  await expect(declined).resolves.toBeUndefined();
  expect([stock(goods[0]), flag()]).toEqual([before, -1]);
  const paid = pay(0);
  await answer('继续', '已被删除');
  await paid;
  expect([stock(goods[0]), flag()]).toEqual([before + 1, 1]);
});

test('an unanswered direct save is sent again and stored once', async () => {
  const editor = await open();
  await store.saveAutoMatchSuppConfig(true);
  await store.addDetailItem(goods[0], 1);
  const before = owed(suppliers[0]);
  const { savePurchaseBill } = BillApiSvc;
  // The first attempt is stored and then reported as timed out, and the second goes through to the
  // real save. The debt must grow by one cost, not two, so the repeated form has to be recognized
  // as the same purchase.
  const save = vi.spyOn(BillApiSvc, 'savePurchaseBill').mockImplementationOnce(async (form) => {
    await savePurchaseBill(form);
    throw new KZError(NetErrorType.TimeOut, 'time-out');
  });
  const saving = confirmPurchase(editor);
  await answer('再次确认');
  await saving;
  save.mockRestore();
  expect(owed(suppliers[0]) - before).toBe(costOf(goods[0]));
  expect(opened.map(([name]) => name)).toEqual(['BillSuccessScreen']);
  await store.saveAutoMatchSuppConfig(false);
});

test('a suspended bill brings its matching back, and one that is edited has its own supplier', async () => {
  await open();
  await store.saveAutoMatchSuppConfig(true);
  await store.addDetailItem(goods[0], 1);
  const { data } = await store.suspend();
  editors.pop()?.close();
  // The setting is switched off before the bill is taken up again, so a true below can only come
  // from the suspended bill.
  await store.saveAutoMatchSuppConfig(false);
  // Suspended sales are none of its list.
  const listed = await PendingBillSvc.list(BillType.PURCHASE, '');
  expect(listed.map(({ id }) => id)).toContain(data.val);
  expect(await PendingBillSvc.list(BillType.SALE, '')).not.toContainEqual(listed[0]);
  const suspended = await PendingBillSvc.load(data.val);
  await open({ type: 'pending', data: suspended });
  expect([store.isAutoMatchProvider, store.customer]).toEqual([true, null]);
  editors.pop()?.close();

  const { val: id } = ask('vx-rofa-savePurchaseBill', {
    isPend: 0,
    main: {
      hashKey: 'to edit',
      compId: suppliers[0].id,
      totalMoney: 0,
      proDate: DateUtl.dateStr(),
    },
    details: [],
    payways: [],
    fin: { balance: 0 },
  });
  const saved = ask('vx-rofa-loadOrderDetail', { id });
  // The snapshot of a bill with matching is put on one that names its supplier. The named supplier
  // must win, hence the flag 0 in the form.
  await open({ type: 'edit', data: { ...saved, paramSnapshot: suspended.paramSnapshot } as never });
  expect(store.formData().main).toMatchObject({ compId: suppliers[0].id, autoMatchSuppFlag: 0 });
  editors.pop()?.close();
  // The next new one matches them again.
  await open();
  expect(store.matchesSuppliers).toBe(true);
  await store.saveAutoMatchSuppConfig(false);
});

// Here the bill names a supplier though matching is switched on. It must come back with him and
// without matching, while the setting itself stays on for the next new bill.
test('a suspended purchase from one supplier leaves the setting that matches suppliers', async () => {
  await open();
  await store.saveAutoMatchSuppConfig(true);
  store.setSupplier({ ...suppliers[0] });
  await store.addDetailItem(goods[0], 1);
  const { data } = await store.suspend();
  editors.pop()?.close();
  await open({ type: 'pending', data: await PendingBillSvc.load(data.val) });
  expect([store.customer?.id, store.matchesSuppliers]).toEqual([suppliers[0].id, false]);
  editors.pop()?.close();
  await open();
  expect(store.matchesSuppliers).toBe(true);
  await store.saveAutoMatchSuppConfig(false);
});

test('a purchase stays in its editor where the server has no list of suspended ones', async () => {
  const editor = await open();
  await store.addDetailItem(goods[0]);
  const refusal = new KZError(NetErrorType.BusinessError, '没有此接口');
  // Fails once. The first attempt to suspend must leave the line in the editor, as it would be
  // stored nowhere else; the second gets a real answer and empties the bill.
  const count = vi.spyOn(PendingBillSvc, 'count').mockRejectedValueOnce(refusal);
  await suspendPurchase(editor);
  expect(store.details.size).toBe(1);
  await suspendPurchase(editor);
  expect(store.details.size).toBe(0);
  count.mockRestore();
});

test('a suspended purchase keeps its day, its other costs and what was wiped off', async () => {
  await open();
  runInAction(() => {
    store.setSupplier({ ...suppliers[0] });
    // A fixed day, so that the date found after reopening can't be just the default of a new bill.
    // The total is compared as well, since other costs and the sum wiped off both enter into it.
    store.date = '2025-12-20';
    store.otherCost = 12;
    store.favorMoney = 2;
  });
  await store.addDetailItem(goods[0], 1);
  const { totalMoney } = store;
  const { data } = await store.suspend();
  editors.pop()?.close();
  await open({ type: 'pending', data: await PendingBillSvc.load(data.val) });
  const { date, otherCost, favorMoney } = store;
  expect([date, otherCost, favorMoney, store.totalMoney]).toEqual([
    '2025-12-20',
    12,
    2,
    totalMoney,
  ]);
});

test('a changed purchase goes back with its head, and without sums for who may not know costs', async () => {
  const [{ spuID: tenantSpuId, colorID: colorId, sizeID: sizeId }] = goods;
  const { val: id } = ask('vx-rofa-savePurchaseBill', {
    isPend: 0,
    main: { hashKey: 'seen by few', compId: suppliers[0].id, totalMoney: 60 },
    details: [{ tenantSpuId, colorId, sizeId, num: 2, price: 30, realPrice: 30, money: 60 }],
    payways: [],
    fin: { balance: -60 },
  });
  const saved = ask('vx-rofa-loadOrderDetail', { id });
  // Grants every right but the one to see purchase prices. The mock must be in place before the
  // bill is opened, since the editor has to load it without knowing costs.
  const rights = vi
    .spyOn(stores.commonStore, 'hasGeneralPermission')
    .mockImplementation((general) => general !== Generals.purprice);
  await open({ type: 'edit', data: saved as never });
  const save = vi.spyOn(BillApiSvc, 'savePurchaseBill');
  await store.save();
  const [sent] = save.mock.lastCall ?? [];
  const { main, details } = (sent as { jsonParam: BillFullRecord }).jsonParam;
  save.mockRestore();
  rights.mockRestore();
  expect(main).toMatchObject({ billNo: saved.main.billNo, createdDate: saved.main.createdDate });
  // Looks in the raw JSON for any key ending in price or money whose value starts with a digit
  // other than 0. This covers sums at any depth: a 30 or -60 would fail, while 0 passes.
  expect(JSON.stringify([main, details])).not.toMatch(/(price|money)":-?[1-9]/i);
});

test('a shop without cents changes the remark of goods that were sold to it for some, and no price', async () => {
  const { spuID: tenantSpuId, colorID: colorId, sizeID: sizeId } = goods[0];
  const line = { tenantSpuId, colorId, sizeId, num: 5, price: 56.59, realPrice: 56.59 };
  const { val: id } = ask('vx-rofa-savePurchaseBill', {
    main: { hashKey: 'cents', compId: suppliers[0].id, totalMoney: 282.95 },
    details: [{ ...line, money: 282.95 }],
    payways: [],
    fin: { balance: 0 },
  });
  // Prices now have no decimals, but 5 × 56.59 = 282.95 was saved before. Opening and sending the
  // line must not round it to 57 and 285.
  await setParameters({ price_scale: '0' });
  await open({ type: 'edit', data: ask('vx-rofa-loadOrderDetail', { id }) as never });
  const [sent] = store.formData().details;
  expect(sent).toMatchObject({ ...line, money: 282.95 });
  expect(store.totalMoney).toBe(282.95);
  runInAction(() => {
    store.detailItems[0].realPrice = 50.4;
  });
  expect(store.formData().details[0]).toMatchObject({ realPrice: 50, money: 250 });
  await setParameters({ price_scale: '2' });
});

test('a saved return to a supplier that becomes a purchase is paid for', async () => {
  const { spuID: tenantSpuId, colorID: colorId, sizeID: sizeId } = goods[0];
  const accountId = stores.accountsStore.availableAccounts.find(({ name }) => name === '现金')?.id;
  const { val: id } = ask('vx-rofa-savePurchaseBill', {
    main: { hashKey: 'turned', compId: suppliers[0].id, totalMoney: -100 },
    details: [{ tenantSpuId, colorId, sizeId, num: -2, price: 50, realPrice: 50, money: -100 }],
    payways: [{ typeId: 1, accountId, money: -100, payFlag: 1, tallyType: 1 }],
    fin: { balance: 0 },
  });
  await open({ type: 'edit', data: ask('vx-rofa-loadOrderDetail', { id }) as never });
  // The saved bill gave 100 back in cash for 2 pieces. The 9 pieces added turn its total positive,
  // so the payment must be proposed anew with the other sign instead of keeping the old -100.
  await store.addDetailItem(goods[1], 9);
  // Read after the bill was loaded. As the new total is paid in full, the debt must be the same
  // after saving.
  const before = owed(suppliers[0]);
  const page = new BillPayingScreenStore({ store, type: BillType.PURCHASE }, () => true);
  await page.refresh();
  expect(store.accounts.total).toBe(store.totalMoney);
  await page.onPayingConfirm();
  expect([page.stage, owed(suppliers[0])]).toEqual(['saved', before]);
});

test('a return to the wholesaler stays one when it is taken up or changed', async () => {
  await open({ isWr: true });
  runInAction(() => store.setSupplier({ ...suppliers[0] }));
  await store.addDetailItem(goods[0], -1);
  // The same one chosen again.
  runInAction(() => store.setSupplier({ ...suppliers[0] }));
  // Choosing the same supplier again has kept the piece on the bill, while choosing another one
  // would clear the goods, as they go back to the one they came from.
  expect([store.totalNum, store.clearsGoods(suppliers[1])]).toEqual([-1, true]);
  const { data } = await store.suspend();
  editors.pop()?.close();
  const suspended = await PendingBillSvc.load(data.val);
  for (const type of ['pending', 'edit'] as const) {
    const editor = await open({ type, data: suspended });
    expect(store.isWr).toBe(true);
    expect(store.formData().main.srcType).toBe(BillRecordType.WrReturn);
    // So is the next one.
    editor.forgetFormerBill();
    // The type and data of the former bill are gone from the params, but the kind of bill stays,
    // so the next bill begun in this editor is again a return to the wholesaler.
    expect(editor.params).toEqual({ isWr: true });
    editors.pop()?.close();
  }
  await open();
  expect(store.isWr).toBe(false);
});

test('with a return to any supplier taps and scans take back, also when it is taken up or changed', async () => {
  const back = { billSubType: BillSubType.PURCHASE_RETURN };
  // Simulates a scan: registering the observer hands a callback to the scanner's start, and the
  // helper takes that callback from the spy and calls it with the item.
  const scan = async (editor: PurchaseEditorSession, item: GoodsItem) => {
    const start = vi.spyOn(editor.scannerSvc, 'start');
    editor.addSmartScanObserver();
    await start.mock.lastCall?.[0](item);
  };
  const editor = await open(back);
  runInAction(() => store.setSupplier({ ...suppliers[0] }));
  await scan(editor, goods[0]);
  const picker = new GoodsAddStore(BillType.PURCHASE);
  await picker.toggle(goods[0]);
  await picker.commit();
  // One piece was scanned and one tapped in the picker, and each counts as -1 with this kind of
  // bill.
  expect(store.totalNum).toBe(-2);
  // It is another bill than the purchase that is begun meanwhile.
  await editor.reopen({});
  // On the plain purchase the same scan adds a piece. Going back afterwards must bring the -2 and
  // their supplier, so the two kinds keep separate drafts.
  await scan(editor, goods[1]);
  expect(store.totalNum).toBe(1);
  await editor.reopen(back);
  expect([store.totalNum, store.customer?.id]).toEqual([-2, suppliers[0].id]);

  const { data } = await store.suspend();
  editors.pop()?.close();
  const suspended = await PendingBillSvc.load(data.val);
  for (const type of ['pending', 'edit'] as const) {
    const changed = await open({ type, data: suspended });
    await scan(changed, goods[0]);
    expect(store.totalNum).toBe(-3);
    changed.forgetFormerBill();
    expect(changed.params).toEqual(back);
    // Without this the piece scanned here could stay as a draft, and the next round, which expects
    // -2 - 1 = -3 again, might not start from the suspended bill.
    await store.dropDraft();
    editors.pop()?.close();
  }
  await open();
  expect(store.totalNum).toBe(1);
  await store.dropDraft();
});

test('a purchase opened for a supplier is his, though others are matched, and after a restart', async () => {
  await store.saveAutoMatchSuppConfig(true);
  const [{ id: custId }] = suppliers;
  await open({ custId });
  const his = { compId: custId, autoMatchSuppFlag: 0 };
  expect(store.formData().main).toMatchObject(his);
  await store.addDetailItem(goods[0], 1);
  await store.cacheFormData();
  // A new store stands for a restart of the app: whatever it knows must come from the draft that
  // was cached just before. The setting for matching is still on, yet the draft keeps its own
  // supplier.
  store = new PurchaseEditorStore();
  stores.purchaseEditorStore = store;
  await open();
  expect([store.totalNum, store.isAutoMatchProvider]).toEqual([1, true]);
  expect(store.formData().main).toMatchObject(his);

  // Nobody could share what was let off to one supplier.
  runInAction(() => {
    store.favorMoney = 5;
  });
  // Switching to matching removes the supplier and also the 5 that were let off, because one sum
  // can't be divided among several suppliers.
  await store.matchSuppliers(true);
  expect(store.formData().main).toMatchObject({ compId: 0, autoMatchSuppFlag: 1, favorMoney: 0 });
  await store.matchSuppliers(false);
});

test('goods of two suppliers become two bills: both are printed, and all pieces get labels', async () => {
  const editor = await open();
  await store.matchSuppliers(true);
  for (const [index, item] of goods.slice(0, 2).entries()) {
    // The numbers are 2 and 3, so the labels must come to 5. Labels for just one of the two bills
    // would give 2 or 3.
    await store.addDetailItem(item, index + 2);
  }
  await confirmPurchase(editor);
  const [[name, params]] = opened;
  expect(name).toBe('BillSuccessScreen');
  const navigate = vi.fn();
  const page = { route: { params }, navigation: { navigate } } as unknown as SuccessPage;
  const print = vi.spyOn(BillPrintSvc, 'printBill').mockResolvedValue();
  await printSavedBill(page);
  // Each printed id is looked up on the server, which shows that two different bills were printed
  // and which supplier each belongs to.
  const printed = print.mock.calls.map(([{ id }]) => ask('vx-rofa-loadOrderDetail', { id }).main);
  // The goods that were chosen last come first.
  expect(printed.map(({ compId }) => compId)).toEqual([suppliers[1].id, suppliers[0].id]);
  await printGoodsTags(page);
  const labels = new SkuTagPrintStore(navigate.mock.calls[0][1]);
  await labels.load();
  expect(labels.chosen.totalPrintCount).toBe(5);
  await store.matchSuppliers(false);
});

test('an order has a draft of its own, takes nothing back and is paid when its goods have come', async () => {
  const editor = await open({ billSubType: BillSubType.PURCHASE_ORDER });
  expect(store.enableNegativeGoods).toBe(false);
  setSupplier();
  await store.addDetailItem(goods[0], 10);
  const before = stock(goods[0]);
  await confirmPurchase(editor);
  // No amount is passed, so the page's own proposal counts. It must be 0 for an order, and the
  // stock stays as it was until the goods arrive.
  const paid = await pay();
  expect([stock(goods[0]), paid?.data.totalSum]).toEqual([before, 0]);
  const { main } = ask('vx-rofa-loadPurchaseOrderDetails', { id: paid?.data.val });
  expect(main).toMatchObject({ totalNum: 10, doneFlag: 0, compId: suppliers[0].id });

  const order = ask('vx-rofa-loadPurchaseOrderDetails', { id: main.id });
  editors.pop()?.close();
  // The pay helper looks at the first navigation, which would still be the page of the order as it
  // was first saved.
  opened = [];
  const changing = await open({
    billSubType: BillSubType.PURCHASE_ORDER,
    type: 'edit',
    data: order as never,
  });
  await store.addDetailItem(goods[0], 2);
  await confirmPurchase(changing);
  const changed = await pay(0);
  expect(changed?.data).toMatchObject({ val: main.id, totalNum: 12 });
});

// The order is for 10 pieces at 30 with 100 paid, so 200 are open. One more piece makes 330 due
// and 230 open. In both cases nothing new is handed over, and the order still shows 100 paid, not
// 200.
test.each([
  ['stays as it is', 0, { due: 300, given: 0, open: 200, paid: 100 }],
  ['grows by 30', 1, { due: 330, given: 0, open: 230, paid: 100 }],
])('a deposit is counted once when its order is opened again and %s', async (_how, more, right) => {
  setSupplier();
  const { id: accountId } = ask('vx-fin-acct-list-by-tenantReal', { shopId: 11, name: '现金' })
    .rows[0];
  const { spuID: tenantSpuId, colorID: colorId, sizeID: sizeId } = goods[0];
  const { val: id } = ask('vx-rofa-savePurchaseOrder', {
    main: { hashKey: `deposit ${more}`, compId: suppliers[0].id, totalMoney: 300 },
    details: [{ tenantSpuId, colorId, sizeId, num: 10, price: 30, realPrice: 30, money: 300 }],
    payways: [{ typeId: 1, accountId, money: 100, payFlag: 1, tallyType: 1 }],
    fin: { balance: -200 },
  });
  const order = () => ask('vx-rofa-loadPurchaseOrderDetails', { id });
  // Taken after the order with its deposit was stored, so a deposit booked a second time by the
  // change would show as a difference.
  const before = owed(suppliers[0]);
  const editor = await open({
    billSubType: BillSubType.PURCHASE_ORDER,
    type: 'edit',
    data: order() as never,
  });
  if (more) await store.addDetailItem(goods[0], more);
  await confirmPurchase(editor);
  const page = new BillPayingScreenStore(opened[0][1] as never, () => true);
  await page.refresh();
  const { dueMoney, owe } = page.payingStore;
  expect({ due: dueMoney, given: page.handedOver, open: owe }).toMatchObject({
    due: right.due,
    given: right.given,
    open: right.open,
  });
  await page.onPayingConfirm();
  expect(order().fin).toMatchObject({ payMoney: right.paid });
  expect(owed(suppliers[0])).toBe(before);
});

test('who may not pay suppliers orders without a deposit, and leaves one that was paid', async () => {
  await openShop(KEEPER);
  const editor = await open({ billSubType: BillSubType.PURCHASE_ORDER });
  setSupplier();
  await store.addDetailItem(goods[0], 1);
  await confirmPurchase(editor);
  expect(opened.map(([name]) => name)).toEqual(['BillSuccessScreen']);
  editors.pop()?.close();

  // A session of its own for the boss, beside the keeper's login in the app. It stores an order
  // with a deposit, which the keeper may not pay himself.
  const boss = logIn();
  const { id: accountId } = boss.ask('vx-fin-acct-list-by-tenantReal', { shopId: 11, name: '现金' })
    .rows[0];
  const { spuID: tenantSpuId, colorID: colorId, sizeID: sizeId } = goods[0];
  const { val: id } = boss.ask('vx-rofa-savePurchaseOrder', {
    main: { hashKey: 'with deposit', compId: suppliers[0].id, totalMoney: 100 },
    details: [{ tenantSpuId, colorId, sizeId, num: 10, price: 10, realPrice: 10, money: 100 }],
    payways: [{ typeId: 1, accountId, money: 50, payFlag: 1, tallyType: 1 }],
    fin: { balance: 0 },
  });
  const order = () => ask('vx-rofa-loadPurchaseOrderDetails', { id });
  opened = [];
  const changing = await open({
    billSubType: BillSubType.PURCHASE_ORDER,
    type: 'edit',
    data: order() as never,
  });
  await store.addDetailItem(goods[0], 2);
  await confirmPurchase(changing);
  // Unlike the keeper's new order, this one does come to the paying page. Confirming it must
  // change the number to 10 + 2 = 12 and leave the deposit at 50.
  const page = new BillPayingScreenStore(opened[0][1] as never, () => true);
  await page.refresh();
  await page.onPayingConfirm();
  expect(order()).toMatchObject({ main: { totalNum: 12 }, fin: { payMoney: 50 } });
  // Logs the boss in again, as beforeAll runs once and the next tests would otherwise go on with
  // the keeper's rights.
  await openShop(BOSS);
});

test('who may not see prices saves a purchase, and the shop owes the right sum', async () => {
  const [item] = goods;
  await openShop(RECEIVER);
  // The login has fetched goods anew, so the same article is looked up in the new list. Its cost
  // is hidden there, and the one from before the login would carry the boss's price into the bill.
  const own = goods.find(({ spuID }) => spuID === item.spuID) as GoodsItem;
  expect(GoodsItem.copy(own).purchasePrice).toBe(0);
  const editor = await open();
  store.setSupplier({ ...suppliers[0] });
  const before = owed(suppliers[0]);
  await store.addDetailItem(own, 3);
  await confirmPurchase(editor);
  // The receiver's bill can't contain the right sum, so the server has to work it out: 3 pieces at
  // the cost that the boss sees. After one goes back, 2 are owed for.
  expect(owed(suppliers[0]) - before).toBe(3 * costOf(item));
  expect(opened.at(-1)).toMatchObject([
    'BillSuccessScreen',
    { type: BillType.PURCHASE, data: { totalMoney: '***', payway: '***', totalNum: 3 } },
  ]);
  // One of them goes back, and he hears of a return.
  store.setSupplier({ ...suppliers[0] });
  await store.addDetailItem(own, -1);
  await confirmPurchase(editor);
  expect(owed(suppliers[0]) - before).toBe(2 * costOf(item));
  expect(opened.at(-1)).toMatchObject(['BillSuccessScreen', { data: { isReturn: true } }]);

  // He began another one when a device still had one draft for everybody, and the boss goes on with it.
  await store.addDetailItem(own, 2);
  const { unitId, shopId } = stores.commonStore;
  // The key has a unit and a shop but no user. The boss must find this draft, see its 2 pieces
  // with their real cost, and become its staff in place of the receiver.
  await AppStorage.save({ key: `Purchase-${unitId}-${shopId}`, data: store.formData() });
  // A logout ends what the store does by itself.
  store.stopTimer();
  await openShop(BOSS);
  await open();
  expect([store.totalNum, store.totalMoney]).toEqual([2, 2 * costOf(item)]);
  expect(store.staff?.id).toBe(stores.userStore.user?.userId);
});

test('who may not see prices gives a piece back for the price of the purchase on which he chose it', async () => {
  await openShop(RECEIVER);
  const [{ spuID: tenantSpuId, colorID: colorId, sizeID: sizeId }] = goods;
  const [{ id: compId }] = suppliers;
  // Buys through a separate login, because the receiver can't enter prices. The two purchases of
  // the same piece differ in price only.
  const buy = (price: number) =>
    logIn().ask('vx-rofa-savePurchaseBill', {
      isPend: 0,
      main: { hashKey: `for ${price}`, compId, totalMoney: price, proDate: DateUtl.dateStr() },
      details: [{ tenantSpuId, colorId, sizeId, num: 1, price, realPrice: price, money: price }],
      payways: [],
      fin: { balance: 0 },
    });
  const { val: id } = buy(45);
  // The later purchase costs 55. If the return took the latest price instead of that of the chosen
  // bill, the debt would fall by 55 and not by 45.
  buy(55);
  const before = owed(suppliers[0]);
  const bill = ask('vx-rofa-loadOrderDetail', { id }) as BillFullRecord;
  const navigate = vi.fn();
  const { PURCHASE_RETURN } = BillCopyAsOptions;
  await copyBillAs(PURCHASE_RETURN, bill, { navigate } as never, { keepsParty: true });
  // The copy doesn't save anything itself; it navigates with the params for an editor, and these
  // are handed to open as the real screen would get them.
  await confirmPurchase(await open(navigate.mock.lastCall?.[1]));
  expect(owed(suppliers[0]) - before).toBe(-45);
});

test('who may not know the suppliers changes a purchase, which keeps its own', async () => {
  await openShop(RECEIVER);
  const compId = suppliers[0].id;
  const main = { hashKey: 'unnamed', compId, totalMoney: 0, proDate: DateUtl.dateStr() };
  const parts = { details: [], payways: [], fin: { balance: 0 } };
  const { val: id } = ask('vx-rofa-savePurchaseBill', { isPend: 0, main, ...parts });
  const session = { unitId: 1, userId: 101 } as Session;
  // The right is taken away in two places: from the role on the server and from the list in the
  // app. The forced sync that follows then empties the suppliers on the device, though the bill
  // still names one.
  update('role', Number(find('hr_staff', 109, session)?.roleIds), { cols: [] }, session);
  runInAction(() => {
    stores.commonStore.generals = [];
  });
  await DbSyncSvc.execTask('sc_org_supp', true);
  expect(await ProviderQuery.getProviderItems()).toEqual([]);
  await open({ type: 'edit', data: ask('vx-rofa-loadOrderDetail', { id }) as never });
  expect(store.formData().main.compId).toBe(compId);
});

// Goes on with the receiver's login and the rights that the test before took away, as nothing
// restores them between the two. Its place after that test matters.
test('who may not choose a supplier owes the one of the goods, and orders without naming any', async () => {
  const editor = await open();
  expect(store.formData().main).toMatchObject({ compId: 0, autoMatchSuppFlag: 1 });
  const supplier = { id: goods[0].suppId };
  const before = owed(supplier);
  await store.addDetailItem(goods[0], 2);
  await confirmPurchase(editor);
  expect(owed(supplier) - before).toBe(2 * costOf(goods[0]));
  editors.pop()?.close();

  // The order also goes straight to the success page. The list of navigations isn't emptied in
  // between, so the purchase and the order each add one entry.
  const order = await open({ billSubType: BillSubType.PURCHASE_ORDER });
  await store.addDetailItem(goods[0], 3);
  await confirmPurchase(order);
  expect(opened.map(([name]) => name)).toEqual(['BillSuccessScreen', 'BillSuccessScreen']);
});
