// @vitest-environment jsdom
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { callAs } from '../../../server/call';
import { sendingForm } from '../../../server/chain/sendingForm';
import { asUpstream, buyerAt, upstreamsOf } from '../../../server/chain/upstreams';
import { total } from '../../../server/core/records/ledger';
import type { Rec } from '../../../server/core/records/record';
import { annotate, dateText, get, records, update } from '../../../server/core/records/record';
import { testControl } from '../../../server/core/testControl';
import { originsOf } from '../../../server/goods/originsOf';
import { localAdapter } from '../../../server/testShop';
import { NEEDS_CONSENT } from '../../bill/saveRefusals';
import { ask, openTestShop, setParameters, stopElsewhere, stopUnheard } from '../../bill/testShop';
import { AppAlert } from '../../components/popup/AppAlert';
import { DateUtl } from '../../core/numbers/DateUtl';
import { plus } from '../../core/numbers/DecimalMath';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { DbSyncSvc } from '../../db/DbSyncSvc';
import { GoodsQuery } from '../../db/GoodsQuery';
import { GoodsSvc } from '../../db/GoodsSvc';
import { MATERIALS } from '../../goods/editor/goodsProperties';
import { IConflictSPUErrorType } from '../../goods/editor/ScanStorageTypes';
import { KZError } from '../../net/KZError';
import { NetClient } from '../../net/NetClient';
import { NetErrorType } from '../../net/NetErrorType';
import { UploadSvc } from '../../net/UploadSvc';
import { SupplierPayment } from '../SupplierPayment';
import type { TicketRow } from '../ticket/TicketApiSvc';
import { BatchImageUpload } from './BatchImageUpload';
import { openScanStorage } from './openScanStorage';
import { ScanStorageApi } from './ScanStorageApi';
import { ScanStorageStore } from './ScanStorageStore';
import { ScanStorageStoreV2 } from './ScanStorageStoreV2';
import type { ScanStyle } from './ScanStyle';
import { submitScanStorage } from './submitScanStorage';
import { SUPPLIER_PROPS } from './supplierProps';

const COMMIT = 'vx-rofa-commitScanData';

/** Presses the buttons with these texts as questions come; any other question stays open. */
let answers: string[] = [];
/**
 * The first button of the question that has a listed text wins, whatever the order of the answers.
 * With '返回修改' added, a question offering '返回修改' and '继续入库' is therefore answered by the former,
 * although the latter is on the list too.
 */
const alert = vi.spyOn(AppAlert, 'alert').mockImplementation((_title, _message, buttons = []) => {
  const pressed = [...answers, '继续入库'];
  buttons.find(({ text }) => pressed.includes(text ?? ''))?.onPress?.();
});

// The shop is opened once for all tests, so bills stored, styles disabled and receipts used up by
// one test are still so in the next. Tests that need a receipt ask for what is waiting at that
// moment instead of counting on a fixed one.
beforeAll(async () => {
  await openTestShop();
  testControl.start(true);
  NetClient.setRequestConfig({ adapter: localAdapter });
  await DbSyncSvc.execTasks(['sc_org_supp'], true);
});
beforeEach(() => {
  // On a slow machine the draft of a former test was kept meanwhile.
  answers = ['直接入库', '不恢复'];
  // Clears the recorded questions but keeps the button-pressing implementation, so a test can
  // count or read the questions asked since its own start.
  alert.mockClear();
});
// Takes away dropped answers, delays and refusals that a test has set, also when it failed
// halfway; otherwise they would hit the requests of the next one.
afterEach(() => testControl.reset());

type Waiting = Required<
  Pick<TicketRow, 'sn' | 'epid' | 'billId' | 'type' | 'totalNum' | 'totalMoney'>
>;

/** Plain sales of the wholesaler that aren't in stock yet. */
const waiting = () =>
  (ask('vx-rofa-ticketBrief-list', { ignoreTicketAlbum: 1, doneFlag: 0 }).rows as Waiting[]).filter(
    ({ type, totalNum }) => type === '1' && totalNum > 5,
  );

/**
 * Needed by tests that remove one style and go on with another, or compare two. The number of
 * styles isn't in the list of receipts, so the details are asked for until one receipt has at
 * least two.
 */
const ofSeveralStyles = () =>
  waiting().find(({ billId, sn, epid }) => {
    const { details } = ask('vx-rofa-loadScanPreData', { sn, targetUnitId: epid, billId });
    return details.length > 1;
  }) as Waiting;

/**
 * Goes through the same opening as the page, including the question about a kept draft, which the
 * current answers decide. It rejects with subCode -4006 if the receipt is stored already, and
 * tests use that to prove that a bill arrived.
 */
async function open({ sn, epid, billId }: Waiting) {
  const store = new ScanStorageStoreV2({ sn, epid, billid: billId });
  await openScanStorage(store, () => true);
  return store;
}

/**
 * Read anew at each call, because unit and shop are known only after the test shop has been
 * opened. It is the identity for reading and changing records directly, past the requests that the
 * app sends.
 */
const boss = () => {
  const { unitId, shopId } = stores.commonStore;
  return {
    id: '',
    unitId: Number(unitId),
    shopId: Number(shopId),
    userId: 101,
    isBoss: true,
    origin: '',
  };
};

/** A receipt whose goods the shop doesn't have. */
function waitingWithNewGoods(isKnown = ({ suppSpuId }: Rec<'dres_style'>) => Boolean(suppSpuId)) {
  // Styles that count as known get flag -1, which makes the shop lack them. This isn't undone, so
  // later tests find fewer goods in stock. A caller can pass its own test for what is known; the
  // default takes styles with a suppSpuId.
  for (const style of records('dres_style', {}, boss())) {
    if (isKnown(style)) update('dres_style', style.id, { flag: -1 }, boss());
  }
  return waiting()[0];
}

const purchases = () => ask('vx-trade-purBill-findBill', {}).total as number;

test('what was scanned is sold at the next till, and its supplier is owed the sum', async () => {
  const [receipt] = waiting();
  const before = purchases();
  const store = await open(receipt);
  const [style] = store.styles;
  const [row] = style.rows;
  expect([store.bill.totalNum, store.bill.totalMoney]).toEqual([
    receipt.totalNum,
    receipt.totalMoney,
  ]);
  // The calculator is checked before and after the parameter changes on the same open store, so
  // the setting has to be followed live and not just read at the opening.
  expect(store.prices.hasCalculator).toBe(false);
  await setParameters({ enable_profit_margin_calculator: '1' });
  expect(store.prices.hasCalculator).toBe(true);
  store.prices.setCommonProfit('stdprice1', 50);
  // The rate is a share of the sale price, not a surcharge on the cost: with 50, goods that cost
  // 30 sell for 30 / (1 - 0.5) = 60, which is twice the cost.
  const price = style.purPrice * 2;
  expect(store.prices.pricesOf(style).stdprice1).toBe(price);

  // The list has been open for days.
  store.updateProDate('2026-01-02');
  answers.push('改为今天');
  // Both calls start before either has an answer, like a double tap. The first one stores the
  // bill, the second gives undefined, and the count of purchases grows by one.
  const [saved, second] = await Promise.all([submitScanStorage(store), submitScanStorage(store)]);
  expect(saved?.date).toBe(DateUtl.dateStr());
  expect(second).toBeUndefined();
  const { totalNum, totalMoney } = receipt;
  const payway = `未付 ${moneyText(totalMoney)}`;
  expect(saved).toMatchObject({ totalNum, totalMoney, totalSum: 0, payway });
  expect(purchases()).toBe(before + 1);
  // Looks the goods up by barcode as a till would. The price must be the one set in the scan list,
  // and the stock of this colour and size must equal the number in its row.
  const sold = await GoodsSvc.fetchGoodsItemWithBarcode(String(row.barcode));
  expect(sold).toMatchObject({ colorID: row.colorId, sizeID: row.sizeId, price1: price });
  expect(
    total('stock', stores.commonStore.shopId, Number(sold?.spuID), row.colorId, row.sizeId),
  ).toBe(row.num);
  await expect(open(receipt)).rejects.toMatchObject({
    extErrorInfo: { subCode: -4006, data: { val: saved?.val } },
  });
});

// With 'after' the bill is stored and just its answer is lost; with 'before' the request itself
// doesn't get there. The last column is how many commits follow once the user sends again: 0 where
// the stored bill is found, 1 where it has to be sent once more.
test.each([
  ['arrived', 'after' as const, 0],
  ['got lost', 'before' as const, 1],
])(
  'a bill that %s without an answer is there once, after a restart too',
  async (_case, drop, sent) => {
    const [receipt] = waiting();
    const before = purchases();
    const store = await open(receipt);
    const [edited] = store.styles;
    await store.edits.updateCustomPriceEdit(edited, edited.rows[0], 7);
    testControl.set(COMMIT, { drop, times: 1 });
    await expect(submitScanStorage(store)).rejects.toThrow('确认上次提交');

    // A new store stands for the restarted app. It has to know of the unanswered bill and show the
    // price 7 that was typed before sending, so that what is sent again is the same bill and not
    // the receipt as it first came.
    const later = await open(receipt);
    expect(later.submission.hasPendingSubmission).toBe(true);
    expect(later.styles[0].rows[0].price).toBe(7);
    testControl.reset();
    answers = ['重新提交'];
    const saved = await submitScanStorage(later);
    expect(saved?.val).toBeGreaterThan(0);
    expect(purchases()).toBe(before + 1);
    // Counts the commits since the reset above, so the one that lost its answer isn't among them.
    expect(testControl.calls(COMMIT)).toHaveLength(sent);
    await expect(open(receipt)).rejects.toMatchObject({ extErrorInfo: { subCode: -4006 } });
  },
);

test('a stored bill is known by its number also where the server says that as a text', async () => {
  const store = await open(waiting()[0]);
  const commit = vi.spyOn(ScanStorageApi, 'commitScanData');
  // The id comes as the text '987' and must leave as the number 987. The cast is needed since the
  // declared type of the answer doesn't allow a text. Nothing is stored on the test server, so the
  // receipt goes on waiting.
  commit.mockResolvedValueOnce({ code: 0, data: { val: '987', billNo: 'CG1' } as never });
  expect(await submitScanStorage(store)).toMatchObject({ val: 987, billNo: 'CG1' });
  expect(store.submission.hasPendingSubmission).toBe(false);
  commit.mockRestore();
});

test('a refused bill goes back to editing, and a code that is taken gets another one', async () => {
  const [receipt] = waiting();
  const store = await open(receipt);
  const style = store.styles[0];
  const [{ code }] = await GoodsQuery.getGoodsWithCodes(
    ask('vx-syncdata', { table: 'dres_style', pageSize: 1 }).rows.map(
      (row: { code: string }) => row.code,
    ),
  );
  // Somebody else took the code while the list was open.
  Object.assign(style.record, { isStrictMatch: 0, providerStyleCode: code, spuOrigId: -1 });
  testControl.set('vx-rofa-storagePreCheck', { refuse: 'x', times: 0 });
  await expect(store.submission.commit(false)).rejects.toThrow(code);
  // A refusal is a definite answer: the bill isn't stored. Were it left pending, the user would be
  // asked to confirm the last submission instead of being able to correct the code.
  expect(store.submission.hasPendingSubmission).toBe(false);
  expect(store.conflicts.preConflictSPUs).toEqual([style]);

  testControl.reset();
  // Sending again without a change stores nothing and gives undefined, as the style still has the
  // taken code. The batch then gives it a new one, the old code with a hyphen and four digits, say
  // A1 to A1-0427, and the next attempt goes through.
  expect(await submitScanStorage(store)).toBeUndefined();
  await store.plans.generateConflictBatchNew();
  expect(style.code).toMatch(new RegExp(`^${code}-\\d{4}$`));
  expect((await submitScanStorage(store))?.val).toBeGreaterThan(0);
});

test('a refusal that has its reasons only beside the styles tells them', async () => {
  const store = await open(waiting()[0]);
  const { providerStyleCode } = store.styles[0].record;
  // The reasons are listed under the supplier's style code, while the refusal itself says no more
  // than '入库失败'. The user must get both reasons, one per line, in the place of that general text.
  const data = { [providerStyleCode]: [{ msg: '款号已存在' }, { msg: '条码已存在' }] };
  const refusal = new KZError(NetErrorType.BusinessError, '入库失败', {
    errorCode: -1,
    extErrorInfo: { code: -1, data },
  });
  const commit = vi.spyOn(ScanStorageApi, 'commitScanData').mockRejectedValueOnce(refusal);
  await expect(store.submission.commit(false)).rejects.toThrow('款号已存在\n条码已存在');
  commit.mockRestore();
});

test('what may be there already is stored once more only by who agrees to it', async () => {
  const store = await open(waiting()[0]);
  const question = new KZError(NetErrorType.BusinessError, '已有3件入库', {
    errorCode: NEEDS_CONSENT,
  });
  // Refuses at every call, so the bill can't slip through while the question is answered with
  // '取消'. Declining rejects with an empty message, which leaves nothing to show, and no submission
  // stays pending.
  const commit = vi.spyOn(ScanStorageApi, 'commitScanData').mockRejectedValue(question);
  answers.push('取消');
  await expect(submitScanStorage(store)).rejects.toMatchObject({ message: '' });
  expect(store.submission.hasPendingSubmission).toBe(false);
  // Removes the standing refusal first, then queues two answers: the question once, and after it
  // the stored bill. The calls use them up in this order, so the second commit is the one that
  // succeeds.
  commit.mockReset().mockRejectedValueOnce(question);
  commit.mockResolvedValueOnce({ code: 0, data: { val: 987, billNo: 'CG1' } });
  // The whole list is replaced, since '取消' from above would still be pressed if it came first
  // among the buttons.
  answers = ['直接入库', '不恢复', '继续'];
  expect(await submitScanStorage(store)).toMatchObject({ val: 987 });
  // The consent is the very text of the question, so the server can tell what the user agreed to.
  // A mere yes would also cover a different number of pieces.
  expect(commit).toHaveBeenLastCalledWith(expect.objectContaining({ consent: '已有3件入库' }));
  commit.mockRestore();
});

test('two styles under one code are marked, however it is written', async () => {
  const store = await open(ofSeveralStyles());
  const [one, other] = store.styles;
  for (const { record } of [one, other]) Object.assign(record, { isStrictMatch: 0 });
  // The two codes differ only in upper and lower case. Both styles have to be marked, in the order
  // of the list, not just the one that was typed last.
  store.edits.updateCustomEdit(one.id, { code: 'Twice-1' });
  store.edits.updateCustomEdit(other.id, { code: 'TWICE-1' });
  expect(store.conflicts.preConflictSPUs).toEqual([one, other]);
});

test('who goes to another shop while his bill is stored leaves no draft of it', async () => {
  const store = await open(waiting()[0]);
  store.updateProDate('2026-01-02');
  await store.stash.stash();
  expect(await store.stash.loadScanStashDataList()).toHaveLength(1);
  const { commonStore } = stores;
  // The copy inherits everything from the real store and replaces the shop alone. The draft was
  // kept for the former shop, so clearing it must not go by the shop that is current at that
  // moment; otherwise the check after switching back would still find it.
  stores.commonStore = Object.create(commonStore, { shopId: { value: 12 } });
  await store.stash.disableStashAfterCommit();
  stores.commonStore = commonStore;
  expect(await store.stash.loadScanStashDataList()).toEqual([]);
});

test('a merged style of which nothing came is asked about once', async () => {
  const store = await open(ofSeveralStyles());
  const [style] = store.styles;
  // The supplier's barcodes have to be switched off before the merge: a merged style that still
  // takes them is refused when the bill is submitted.
  store.edits.updateUseProviderBarcodeState(style, false);
  store.edits.merge(style);
  store.edits.updateCustomEdit(style.id, { mergedQuantity: 0 });
  // Forgets the questions that came up while opening, so the count below covers the two checks
  // alone. The second must give true from the answer already given, without asking again.
  alert.mockClear();
  for (const _press of [1, 2]) {
    expect(await store.submission.confirmZeroMergedQuantity()).toBe(true);
  }
  expect(alert).toHaveBeenCalledOnce();
});

test('goods that are taken off stay in the sum, and the work on the rest is taken up again', async () => {
  const receipt = ofSeveralStyles();
  const store = await open(receipt);
  const [removed, kept] = store.styles;
  store.edits.delSPU(removed);
  await store.edits.updateCustomPriceEdit(kept, kept.rows[0], 1);
  // Removing a style doesn't lower what the bill comes to: its money moves to a sum of its own. In
  // the stored bill, that sum appears as the first of the specials, while the total stays the
  // same.
  expect(store.bill.totalDelMoney).toBe(removed.record.money);
  const { accounts } = store.bill.payment;
  accounts.open();
  const [{ account }] = accounts.items;
  accounts.setAmount(account, 0.5);
  await store.stash.stash();

  // Replaces '不恢复', so the second store takes the draft over. It has to bring back the removed
  // style, the total and the 0.5 on the account, and the bill is then submitted from the restored
  // store, not from the one that was edited.
  answers = ['恢复'];
  const later = await open(receipt);
  expect(later.styles[0].isRemoved).toBe(true);
  expect(later.bill.totalMoney).toBe(store.bill.totalMoney);
  later.bill.payment.accounts.open();
  expect(later.bill.payment.accounts.items).toEqual(accounts.items);
  const saved = await submitScanStorage(later);
  const { main, specials } = ask('vx-rofa-loadOrderDetail', { id: saved?.val });
  expect(main.totalMoney).toBe(store.bill.totalMoney);
  expect(specials[0].money).toBe(removed.record.money);
});

test('a draft that pays from an account that was stopped meanwhile is stored once another one pays', async () => {
  const receipt = ofSeveralStyles();
  const store = await open(receipt);
  store.bill.payment.accounts.open();
  const [{ account: first }, { account: stopped }] = store.bill.payment.accounts.items;
  store.bill.payment.accounts.setAmount(stopped, store.bill.totalMoney);
  await store.stash.stash();
  await stopElsewhere(stopped.id);
  answers = ['恢复'];
  // The draft is kept again as soon as the page has it.
  for (const reason of [`“${stopped.name}”已停用`, '待分配金额']) {
    const later = await open(receipt);
    await expect(later.bill.formData(true)).rejects.toThrow(reason);
    await later.stash.stash();
  }
  const last = await open(receipt);
  last.bill.payment.accounts.open();
  // Tapping an account gives it the money that waits for one. The whole total then lies on the
  // first account, which leaves a balance of 0.
  last.bill.payment.accounts.tap(first.id);
  const { jsonParam } = await last.bill.formData(true);
  expect(jsonParam).toMatchObject({ payways: [{ accountId: first.id }], fin: { balance: 0 } });
  // Nothing was submitted, so the receipt goes on waiting; its draft is taken away here so that no
  // later test finds it.
  await last.stash.disableStashAfterCommit();
});

test('whoever pays from accounts reads what stays open, or what the supplier gets besides', async () => {
  const { bill } = await open(ofSeveralStyles());
  await bill.payment.begin();
  const [{ account }] = bill.payment.accounts.items;
  // Pays 20 less than the bill, exactly the bill, and 20 more. The first leaves 20 open, the
  // second has nothing to tell, and the third repays 20 of older debt.
  const told = [-20, 0, 20].map((more) => {
    bill.payment.accounts.setAmount(account, bill.totalMoney + more);
    return bill.payment.balanceText;
  });
  expect(told).toEqual(['还有¥20.00未付', undefined, '归还欠款 ¥20.00']);
});

test('goods that go back are off what their supplier is owed, before he gives money', async () => {
  const suppliers = records('sc_org_supp', {}, boss()).map(({ id }) => ({
    id,
    has: total('balance', id),
  }));
  // A negative balance is what the shop owes the supplier, so the sign is turned to get the debt.
  const owed = suppliers.find(({ has }) => has < 0);
  const debt = -(owed?.has ?? 0);
  const payment = new SupplierPayment({
    // The negative total stands for goods that go back, worth 152 more than the debt. With a debt
    // of 100 that is -252: 100 are set off against the debt, and the other 152 are proposed as
    // money coming in on the accounts.
    total: () => -plus(debt, 152),
    said: () => undefined,
    supplierId: () => owed?.id,
    date: () => dateText(),
  });
  await payment.begin();
  const said = `已抵扣欠款 ${moneyText(debt)}`;
  expect([payment.accounts.total, payment.balanceText]).toEqual([152, said]);
  // Taking the money off the accounts leaves the set-off as it is and reports the 152 as not yet
  // refunded, on a second line.
  payment.accounts.payNothing();
  expect(payment.balanceText).toBe(`${said}\n未退 ¥152.00`);
});

test('money on an account that was stopped unheard waits for another one once the purchase is refused', async () => {
  const store = await open(ofSeveralStyles());
  const { bill } = store;
  await bill.payment.begin();
  const [, { account }] = bill.payment.accounts.items;
  bill.payment.accounts.setAmount(account, 1);
  stopUnheard(account.id);
  await expect(submitScanStorage(store, true)).rejects.toThrow('已停用');
  // The test has no promise to wait for until the page knows of the stopped account, so beginning
  // the payment is repeated until it does. The amount of 1 must then be unplaced: neither lost nor
  // still on the old account.
  await vi.waitFor(async () => {
    await bill.payment.begin();
    expect(bill.payment.accounts.unplaced).toBe(1);
  });
});

/** The goods of these bills are in stock, and the next bill has some of them again. */
async function openKnown() {
  // Opens the receipts one by one without storing them and stops at the first that has a strictly
  // matched style. It throws if there is none, so a test fails with that reason and not on an
  // undefined style.
  for (const receipt of waiting()) {
    const store = await open(receipt);
    const known = store.styles.find(({ isStrictMatch }) => isStrictMatch);
    if (known) return { store, known };
  }
  throw new Error('Nothing was delivered twice');
}

test('goods that were disabled meanwhile stop the bill, and are enabled by one tap', async () => {
  const { store, known } = await openKnown();
  const spuRange = { tenantSpuIds: String(known.record.localTenantSpuId) };
  // Disables the goods on the server after the list was opened, so the open store still takes them
  // for sellable. Cancelling stores nothing; '启用并继续' enables them and stores the bill in the same
  // submission.
  ask('vx-dres-spu-disableByWhere', { spuRange });
  answers = ['取消'];
  expect(await submitScanStorage(store)).toBeUndefined();
  answers = ['启用并继续'];
  expect((await submitScanStorage(store))?.val).toBeGreaterThan(0);
});

test('a profit rate for the bill follows a corrected cost, also of goods that the shop has', async () => {
  const { store, known } = await openKnown();
  // Without a row, the price is that of the whole style.
  const correct = (price: number) => store.edits.updateCustomPriceEdit(known, undefined, price);
  const price = () => store.prices.pricesOf(known).stdprice1;
  store.prices.setCommonProfit('stdprice1', 50);
  await correct(30);
  // The sale price is worked out anew from the new cost: 30 at a rate of 50 gives 60. The details
  // to be sent must have the same number, and they are in the order of the styles.
  expect([price(), store.bill.genDetails()[store.styles.indexOf(known)].stdprice1]).toEqual([
    60, 60,
  ]);
  store.prices.savePrices(known, { stdprice1: 77 });
  await correct(40);
  // The rate would give 80 for a cost of 40, but 77 was typed for this style, and a typed price
  // goes before the rate.
  expect(price()).toBe(77);
});

test('goods without a sale price are asked about before they go into stock', async () => {
  const store = await open(waiting()[0]);
  const [style] = store.styles;
  // A sale price of 0 counts as none, so the submission has to stop and ask, with the code of the
  // style in the message.
  store.prices.savePrices(style, { stdprice1: 0 });
  answers.push('返回修改');
  expect(await submitScanStorage(store)).toBeUndefined();
  expect(alert.mock.lastCall?.[1]).toContain(style.code);
  const offered = () => alert.mock.lastCall?.[2]?.map(({ text }) => text);
  expect(offered()).toEqual(['返回修改', '继续入库']);
  // The same question comes for an order, but its second button no longer speaks of taking goods
  // into stock. '返回修改' is pressed both times, so neither attempt stores anything.
  store.setConvertToOrder(true);
  expect(await submitScanStorage(store)).toBeUndefined();
  expect(offered()).toEqual(['返回修改', '继续']);
  store.prices.savePrices(style, { stdprice1: 99 });
  expect(store.prices.unpricedStyles).not.toContain(style);
});

// Each case changes an open bill and then submits it. A number is the pieces that must be in the
// stored bill, a text is part of the error that must stop it.
test.each<[string, (store: ScanStorageStoreV2) => void, number | string]>([
  [
    'a merged style goes in as one colour and size, with the number that was typed',
    (store) => {
      const [style] = store.styles;
      store.edits.updateUseProviderBarcodeState(style, false);
      store.edits.merge(style);
      store.edits.updateCustomSkuNumEdit(style, style.rows[0], 50);
    },
    50,
  ],
  [
    'of a merged style with 0 pieces nothing goes in',
    (store) => {
      const [style] = store.styles;
      store.edits.updateUseProviderBarcodeState(style, false);
      store.edits.merge(style);
      store.edits.updateCustomSkuNumEdit(style, style.rows[0], 0);
    },
    '所有货品的数量都是0',
  ],
  [
    'a merged style takes no barcodes of the supplier',
    (store) => store.edits.merge(store.styles[0]),
    '请先关闭取用供应商条码',
  ],
])('%s', async (_case, change, outcome) => {
  // Picks a receipt with one style whose rows all cost the same, so the merged style is the whole
  // bill and the stored details can be compared as a single line.
  const store = await open(
    waiting().find(({ billId, sn, epid }) => {
      const { details } = ask('vx-rofa-loadScanPreData', { sn, targetUnitId: epid, billId });
      const prices = new Set(
        details[0].colorSizeDetails.map(({ price }: { price: number }) => price),
      );
      return details.length === 1 && prices.size === 1;
    }) as Waiting,
  );
  // Changing and submitting share one async function, so an error thrown directly by the merge is
  // a rejection too and meets the same expectation as a refused submission.
  const run = async () => {
    change(store);
    return (await submitScanStorage(store))?.val;
  };
  if (typeof outcome === 'string') return expect(run()).rejects.toThrow(outcome);
  const { main, details } = ask('vx-rofa-loadOrderDetail', { id: await run() });
  expect(main.totalNum).toBe(outcome);
  expect(details).toMatchObject([{ num: outcome, colorId: 1, sizeId: 8 }]);
});

/**
 * Starts changes without waiting for them and returns the promises of those that ask for prices.
 * What comes after such a call inside the function thus happens while the price is still on its
 * way.
 */
type Wait = (
  store: ScanStorageStoreV2,
  style: ScanStyle,
  suppliers: Rec<'sc_org_supp'>[],
) => Promise<unknown>[];

/** The first answer of each kind comes last. The suppliers sell for two and three times what goods cost. */
test.each<[string, Wait, { price?: number; num?: number }]>([
  [
    'another supplier is chosen: his rules count',
    (store, _style, suppliers) =>
      suppliers.map(({ id, name }) => store.updateProvider({ id, name })),
    { price: 3 * 20 },
  ],
  [
    'the price goes on: that of the last one counts',
    ({ edits }, style) =>
      [1, 10, 100].map((price) => edits.updateCustomPriceEdit(style, undefined, price)),
    { price: 2 * 100 },
  ],
  [
    'a number is typed: it stays',
    ({ edits }, style) => {
      const priced = edits.updateCustomPriceEdit(style, undefined, 30);
      edits.updateCustomSpuNumEdit(style, 4);
      return [priced];
    },
    { price: 2 * 30, num: 4 },
  ],
  [
    'a sale price is typed: it stays',
    ({ edits, prices }, style) => {
      const priced = edits.updateCustomPriceEdit(style, undefined, 30);
      prices.savePrices(style, { stdprice1: 77 });
      return [priced];
    },
    { price: 77 },
  ],
  [
    'the style is taken off: it stays so',
    ({ edits }, style) => {
      const priced = edits.updateCustomPriceEdit(style, undefined, 30);
      edits.delSPU(style);
      return [priced];
    },
    { num: 0 },
  ],
])('while prices are worked out, %s', async (_case, change, { price, num }) => {
  await setParameters({ init_price_from_supp_purprice: '1' });
  const suppliers = ask('vx-syncdata', { table: 'sc_org_supp', pageSize: 2 })
    .rows as Rec<'sc_org_supp'>[];
  for (const [index, { id }] of suppliers.entries()) {
    // The factors come from the position: 0 + 2 = 2 for the first supplier and 1 + 2 = 3 for the
    // second. At a cost of 20, the first gives 40 and the second 60, so the result shows whose
    // rule was used.
    update('sc_org_supp', id, { calcPriceConfig: `{"stdprice1":${index + 2}}` }, boss());
  }
  const store = await open(waitingWithNewGoods());
  const style = store.styles.find((one) => store.prices.getGoodsItemCanRefreshPrice(one));
  if (!style) throw new Error('All goods are known');
  await store.updateProvider(suppliers[0] as never);
  await store.edits.updateCustomPriceEdit(style, undefined, 20);
  // Set after the cost of 20 has been worked out, so the delay hits the first request of the
  // change under test. Requests that follow aren't delayed and answer earlier; the late answer
  // must then not overwrite the newer price, a typed price or a typed number.
  testControl.set('vx-dres-spu-autoCalcPrices', { delayMs: 200, times: 1 });
  await Promise.all(change(store, style, suppliers));
  if (price) expect(store.prices.pricesOf(style).stdprice1).toBe(price);
  // Compared with undefined because 0 is an expected number too: the style that was taken off must
  // keep 0 in all its rows when the late price arrives.
  if (num !== undefined) expect(style.rows.every((row) => row.num === num)).toBe(true);
  await setParameters({ init_price_from_supp_purprice: '0' });
});

test('of codes typed one after the other only the last one is looked up', async () => {
  const store = await open(waitingWithNewGoods());
  const style = store.styles.find(({ isManualCodeTarget }) => isManualCodeTarget) as ScanStyle;
  const [{ code }] = ask('vx-syncdata', { table: 'dres_style', pageSize: 1 }).rows;
  // Delays the lookup of the first code, which exists in the shop. Its answer comes after 'FREE-1'
  // was typed and must change neither the code nor the messages of the style.
  testControl.set('vx-dres-spu-getBeanByCode', { delayMs: 200, times: 1 });
  await Promise.all([code, 'FREE-1'].map((typed) => store.edits.updateSPUCode(style, typed)));
  expect([style.code, style.messages]).toEqual(['FREE-1', []]);
});

test('season and fabric come from the supplier for who wants them', async () => {
  const store = await open(waitingWithNewGoods());
  const style = store.styles.find(({ isManualCodeTarget }) => isManualCodeTarget) as ScanStyle;
  // Season isn't sent before the user asks for the supplier's properties. Once they are switched
  // on, the values must be shown as texts and, after storing, be found with the goods themselves.
  expect(store.bill.genDetails()[0].season).toBeUndefined();
  for (const taken of SUPPLIER_PROPS) await store.edits.updateSupplierProp(taken, true);
  const { season, liningId } = style.record.supplierProps ?? {};
  expect([season?.showValue, liningId?.showValue]).toEqual([
    expect.any(String),
    expect.any(String),
  ]);
  const { val } = (await submitScanStorage(store)) ?? {};
  const [{ tenantSpuId }] = ask('vx-rofa-loadOrderDetail', { id: val }).details;
  const { spuExtraDto } = ask('vx-dres-fetchGoodsDetails', { tenantSpuId });
  expect([spuExtraDto.season, spuExtraDto.liningId]).toEqual([season?.value, liningId?.value]);
  // Switched off again, as at the start of the test, so the following ones don't take over
  // properties unasked.
  for (const taken of SUPPLIER_PROPS) await store.edits.updateSupplierProp(taken, false);
});

test('known goods come with the fabric that the shop gave them', async () => {
  const spuProps = records('dres_style', {}, boss())
    .flatMap((style) => style.spuProps ?? [])
    .filter(({ propTypeId }) => Number(propTypeId) === MATERIALS.inmaterial)
    .slice(0, 1);
  // Opened twice on purpose: the first time to learn which goods of the shop the bill will meet,
  // the second time, after the fabric was written to those goods, to see it read. Nothing is
  // stored in between, so the same receipt is met again.
  const { localTenantSpuId } = (await openKnown()).known.record;
  update('dres_style', Number(localTenantSpuId), { spuProps }, boss());
  const { store, known } = await openKnown();
  expect(store.propertyOf(known, 'inmaterial')).toEqual({
    value: String(spuProps[0].propId),
    showValue: expect.stringMatching(/./),
  });
});

test('the older store shows sections, and stores the same bill once', async () => {
  const { sn, epid, billId, totalMoney } = waiting()[0];
  const store = new ScanStorageStore({ sn, epid, billid: billId });
  await store.loadOriginalData();
  expect(store.totalMoney).toBe(totalMoney);
  const [{ header, data }] = store.dataSource;
  // A section is closed at first and has no rows, just its header; the rows appear once the style
  // is expanded.
  expect(data).toEqual([]);
  store.updateUserChange(header.key, { dresName: '秋款' });
  store.current.toggleExpanded(store.current.styles[0]);
  expect(store.dataSource[0].header.dresName).toBe('秋款');
  const [row] = store.dataSource[0].data;
  const spread = { colorId: row.colorId, sizeId: row.sizeId, color: row.color, size: row.size };
  // The entry is matched to the row by colour and size, and its stockNum becomes the number of the
  // row. The header adds up to 3.
  store.updateUserChange(header.key, { allocationInv: [{ ...spread, stockNum: 3 }] });
  expect(store.dataSource[0].header.num).toBe(3);
  expect(await store.onCheckReturnGoodNum()).toEqual([]);
  await store.findShopsWithoutSpuBatch();
  const { val } = await store.save();
  // The id of the stored bill stays in the store, and loading the same receipt once more is
  // refused like in the newer store.
  expect(store.billId).toBe(val);
  await expect(store.loadOriginalData()).rejects.toMatchObject({
    extErrorInfo: { subCode: -4006 },
  });
});

test('goods that go back without ever having come are named', async () => {
  const { sn, epid, billId } = waiting()[0];
  const store = new ScanStorageStore({ sn, epid, billid: billId });
  await store.loadOriginalData();
  const [provider] = ask('vx-syncdata', { table: 'sc_org_supp', pageSize: 1 }).rows;
  await store.current.updateProvider(provider);
  const [style] = store.current.styles;
  // Minus 999 is a return of pieces that this supplier hasn't delivered, so the check names the
  // style with its number. An empty list, as in the test before, means that nothing is wrong.
  store.current.edits.updateCustomSkuNumEdit(style, style.rows[0], -999);
  expect(await store.onCheckReturnGoodNum()).toMatchObject([{ code: style.code, num: -999 }]);
});

test('a barcode that was taken meanwhile is left out, and the bill goes through', async () => {
  const store = await open(waiting()[0]);
  const [style] = store.styles;
  const [{ barcode }] = (
    ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 99 })
      .rows as Rec<'dres_style_detail'>[]
  ).filter((sku) => sku.barcode && sku.tenantSpuId !== style.record.localTenantSpuId);
  // Gives the first row a barcode that belongs to other goods of the shop, as if it had been taken
  // while the list was open. The refusal must name the barcode and mark this style; without the
  // supplier's barcodes the bill then goes through.
  style.record.colorSizeDetails[0].barcode = barcode;
  await expect(store.submission.commit(false)).rejects.toThrow(barcode);
  expect(store.conflicts.preConflictSPUs).toEqual([style]);
  store.edits.updateUseProviderBarcodeState(style, false);
  const { val } = (await submitScanStorage(store)) ?? {};
  expect(val).toBeGreaterThan(0);
  // Cancelling the purchase lets its receipt wait again, so later tests still find one.
  ask('vx-rofa-cancelPurchaseBill', { id: val, hashKey: 'barcode' });
});

test('goods that all shops have are no news to them', async () => {
  const store = await open(waitingWithNewGoods());
  expect(await store.bill.queryPublicSyncShops()).not.toEqual([]);
  // Goods without inShops are those that all shops have. As every style of the bill is bound to
  // them, no shop is left to which the goods would be new, and the list turns empty.
  const [known] = records('dres_style', { flag: 1 }, boss()).filter(({ inShops }) => !inShops);
  for (const style of store.styles) {
    store.edits.bindLocal(style, { tenantSpuId: known.id, name: known.name, code: known.code });
  }
  expect(await store.bill.queryPublicSyncShops()).toEqual([]);
});

test('barcodes that the shop uses already are marked as soon as they are to be taken over', async () => {
  const store = await open(waitingWithNewGoods((style) => originsOf(style).length > 0));
  const style = store.styles.find(({ isStrictMatch }) => !isStrictMatch) as ScanStyle;
  // The barcodes are switched off first, because the check is expected when they are switched on
  // again. In between, a barcode of the bill is given to goods of the shop, so there is something
  // to find.
  store.edits.updateUseProviderBarcodeState(style, false);
  const { barcode } = style.record.colorSizeDetails[0];
  const [own] = records('dres_style_detail', { flag: 1 }, boss());
  annotate('dres_style_detail', own.id, { barcode }, boss());
  store.edits.updateUseProviderBarcodeState(style, true);
  // The check asks the server and the switch doesn't wait for it, so the error appears a moment
  // later.
  await vi.waitFor(() =>
    expect(style.errors).toMatchObject([{ type: IConflictSPUErrorType.BARCODE_REPEAT }]),
  );
  // Gives the goods their own barcode back; the clash would otherwise remain in the shared shop
  // for the following tests.
  annotate('dres_style_detail', own.id, { barcode: own.barcode }, boss());
});

test('nobody is asked whether to order what goes back', async () => {
  const [link] = upstreamsOf(boss(), 'link');
  const there = asUpstream(link, boss());
  const [sku] = records('dres_style_detail', {}, there);
  // The wholesaler's side saves a bill with one piece going back, which then comes to the shop as
  // a receipt. It is found by its billId among all receipts, as waiting() leaves out those with 5
  // pieces or fewer.
  const form = sendingForm([[sku, -1]], buyerAt(link, boss()), there);
  const { val: billId } = callAs(there, 'vx-rofa-saveBill', form).data;
  const receipts: Waiting[] = ask('vx-rofa-ticketBrief-list', { doneFlag: 0 }).rows;
  const store = await open(receipts.find((row) => row.billId === billId) as Waiting);
  expect(store.bill.totalNum).toBe(-1);
  expect(alert.mock.calls.map(([, message]) => message)).not.toContain(t('scanChooseKind'));
});

test('an exchange of which the wholesaler lets off more than it costs brings the shop the rest', async () => {
  const [link] = upstreamsOf(boss(), 'link');
  const there = asUpstream(link, boss());
  const [sku] = records('dres_style_detail', {}, there);
  // One piece goes out and the same one comes back, so the goods come to 0. With 5 let off, the
  // bill stands at -5 in the shop's favour.
  const swap = [1, -1].map((num): [typeof sku, number] => [sku, num]);
  const main = { favorMoney: 5, totalMoney: -5 };
  const form = sendingForm(swap, buyerAt(link, boss()), there, main);
  const { val: billId } = callAs(there, 'vx-rofa-saveBill', form).data;
  const receipts: Waiting[] = ask('vx-rofa-ticketBrief-list', { doneFlag: 0 }).rows;
  const store = await open(receipts.find((row) => row.billId === billId) as Waiting);
  const owed = () => total('balance', link.suppId);
  const before = owed();
  const { accounts } = store.bill.payment;
  accounts.open();
  accounts.setAmount(accounts.items[0].account, 2);
  const saved = await submitScanStorage(store, true);
  // Of the 5 that the shop gets, 2 arrive on the account and are stored as a payment of -2. The
  // other 3 go to the supplier's balance, which rises by that much.
  expect(owed() - before).toBe(3);
  expect(ask('vx-rofa-loadOrderDetail', { id: saved?.val }).main).toMatchObject({
    totalMoney: -5,
    payMoney: -2,
  });
});

test('a shop that reckons without cents takes in what a supplier sells with them', async () => {
  await setParameters({ price_scale: '0' });
  const store = await open(waitingWithNewGoods());
  const [style] = store.styles;
  await store.edits.updateCustomPriceEdit(style, undefined, 10.37);
  const { val, totalMoney } = (await submitScanStorage(store)) ?? {};
  await setParameters({ price_scale: '2' });
  const { main } = ask('vx-rofa-loadOrderDetail', { id: val });
  const { goodsMoney } = store.bill;
  // Three pieces at 10.37 make 31.11, for example, and the shop shows 31. The stored bill has 31
  // as well, unless the supplier is linked: then it keeps 31.11, so both sides have the same debt.
  expect(totalMoney).toBe(Math.round(goodsMoney));
  // A linked supplier is owed what his own books say.
  const isLinked = upstreamsOf(boss()).some(({ suppId }) => suppId === main.compId);
  expect(main.totalMoney).toBe(isLinked ? goodsMoney : totalMoney);
});

test('a picture that arrived is there once, and gone when it is taken off', async () => {
  // Holds the function that ends each upload under the address of its photo. The test thus decides
  // which picture arrives when, and can leave one on its way as long as it likes.
  const answers = new Map<string, (docId: string) => void>();
  vi.spyOn(UploadSvc, 'uploadPicture').mockImplementation(
    (uri) => new Promise((resolve) => answers.set(String(uri), resolve)),
  );
  const pictures = new Map<string, string[]>();
  const upload = new BatchImageUpload((saved) => {
    for (const { spuOrigId, docIds } of saved) pictures.set(spuOrigId, docIds);
  });
  const photo = (spuOrigId: string, uri: string) => ({
    spuOrigId,
    asset: { id: uri, uri, width: 1, height: 1 },
  });
  const none = { docIds: [] };
  upload.start(
    [
      { spuOrigId: 'a', ...none },
      { spuOrigId: 'b', ...none },
    ],
    [photo('a', 'a1'), photo('b', 'b1')],
  );
  answers.get('a1')?.('A1');
  await vi.waitFor(() => expect(pictures.get('a')).toEqual(['A1']));
  // The other one is still on its way.
  upload.start([{ spuOrigId: 'a', docIds: ['A1'] }], [photo('a', 'a2')]);
  expect([upload.onWayTo('a').length, upload.onWayTo('b').length]).toEqual([1, 1]);
  answers.get('a2')?.('A2');
  await vi.waitFor(() => expect(upload.isSpuLocked('a')).toBe(false));
  expect(pictures.get('a')).toEqual(['A1', 'A2']);
  // A start without photos still saves the given list. A1 is missing from it, so it must be gone
  // at once and not be brought back from the earlier upload.
  upload.start([{ spuOrigId: 'a', docIds: ['A2'] }], []);
  expect(pictures.get('a')).toEqual(['A2']);
});

test('a bill that somebody has cancelled since its answer got lost isn’t called stored, and goes in anew', async () => {
  // Takes the purchase with the highest id, the last one stored, and returns the number of the
  // cancelled bill, so the caller can check that the next one is higher.
  const cancelNewest = () => {
    const [{ id }] = ask('vx-trade-purBill-findBill', { orderBy: 'id desc', pageSize: 1 }).rows;
    return ask('vx-rofa-cancelPurchaseBill', { id }).val;
  };
  // All receipts have been taken in by now.
  cancelNewest();
  // Counted after the first cancellation. The bill that is stored and then cancelled below doesn't
  // count, so a single purchase more is left at the end.
  const before = purchases();
  const store = await open(waiting()[0]);
  testControl.set(COMMIT, { drop: 'after', times: 1 });
  await expect(submitScanStorage(store)).rejects.toThrow('确认上次提交');
  const cancelled = cancelNewest();
  answers = ['重新提交'];
  // The lookup finds the earlier bill, but cancelled, and says so instead of reporting success.
  // That settles the pending submission, and the next attempt stores a new bill with a higher
  // number.
  await expect(submitScanStorage(store)).rejects.toThrow('已保存，之后已作废');
  expect((await submitScanStorage(store))?.val).toBeGreaterThan(cancelled);
  expect(purchases()).toBe(before + 1);
});

test('what a supplier’s bill says is paid leaves an account, and is no debt', async () => {
  const [{ id }] = ask('vx-trade-purBill-findBill', { orderBy: 'id desc', pageSize: 1 }).rows;
  ask('vx-rofa-cancelPurchaseBill', { id });
  const receipt = waiting()[0];
  const sale = get('sale', receipt.billId, { ...boss(), unitId: receipt.epid });
  // Changes the wholesaler's own sale, hence the unit of the supplier instead of that of the shop.
  // The shop sees the payment when it opens the receipt the next time.
  const paid = (payMoney: number) =>
    update('sale', sale.id, { payMoney }, { ...boss(), unitId: receipt.epid });
  const { totalMoney } = receipt;
  paid(totalMoney - 20);
  const part = await open(receipt);
  expect(part.bill.payment.paidMoney).toBe(totalMoney - 20);
  await part.bill.payment.begin();
  // What the supplier's bill calls paid is proposed on the accounts without any typing, and the 20
  // that are missing show as a balance of -20.
  expect([part.bill.payment.accounts.total, part.bill.payment.balance]).toEqual([
    totalMoney - 20,
    -20,
  ]);
  paid(totalMoney);
  const whole = await open(receipt);
  await whole.bill.payment.begin();
  const owed = total('balance', Number(whole.provider?.id));
  expect((await submitScanStorage(whole, true))?.totalSum).toBe(totalMoney);
  // The bill is paid in full, so storing it must leave the supplier's balance where it was before.
  expect(total('balance', Number(whole.provider?.id))).toBe(owed);
});
