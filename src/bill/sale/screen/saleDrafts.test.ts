// @vitest-environment jsdom
import { runInAction } from 'mobx';
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { update } from '../../../../server/core/records/record';
import { AppStorage } from '../../../core/AppStorage';
import { EventBus } from '../../../core/events/EventBus';
import { EventTypes } from '../../../core/events/EventTypes';
import { RoleParamKeys } from '../../../core/parameters/RoleParamKeys';
import { Features } from '../../../core/rights/Features';
import { PermissionSvc } from '../../../core/rights/PermissionSvc';
import { stores } from '../../../core/stores';
import { CustomerQuery } from '../../../db/CustomerQuery';
import { DbSyncSvc } from '../../../db/DbSyncSvc';
import type { GoodsItem } from '../../../db/GoodsItem';
import { GoodsSvc } from '../../../db/GoodsSvc';
import { StaffQuery } from '../../../db/StaffQuery';
import { forgetSession } from '../../../login/logOut';
import { KZError } from '../../../net/KZError';
import { NetErrorType } from '../../../net/NetErrorType';
import { SavedRecordSvc } from '../../../net/SavedRecordSvc';
import { sounds } from '../../../platform/sounds';
import { BillType } from '../../BillType';
import { BillApiSvc } from '../../editor/BillApiSvc';
import { BillModel } from '../../editor/BillModel';
import { notePreviousStaff } from '../../editor/billStaff';
import { StaffItem } from '../../editor/StaffItem';
import { editorTitle } from '../../editorPage/editorTitle';
import { settleSavedBill } from '../../paying/settle/settleBill';
import { PendingBillSvc } from '../../pending/PendingBillSvc';
import { ask, openTestShop, setParameters } from '../../testShop';
import { SaleEditorStore } from '../SaleEditorStore';
import { onBottomButtonClick } from './onBottomButtonClick';
import { answer, openSaleStack, ready, told } from './testSaleStack';

/**
 * Filled once in beforeAll and shared by the tests. Tables of test.each are built before that,
 * which is why their rows hold functions and not the values themselves.
 */
let goods: GoodsItem[];
let customers: { id: number; userName: string }[];
/**
 * A sale with one line of goods[0], read back after saving. Several tests open, copy or change it.
 */
let saved: BillModel;
let stack: ReturnType<typeof openSaleStack>;

vi.spyOn(sounds, 'play').mockResolvedValue();

/**
 * Looks the store up at each call, so that after a restart it tells of the new one.
 */
const codes = () => stores.saleEditorStore.detailItems.map(({ goodsItem }) => goodsItem.code);

/**
 * Reads a saved sale in full, so the bill carries the details and the version that a bill put
 * together by hand would lack.
 */
function load(id: number) {
  const detail = ask('vx-rofa-getBillFull', { id, isPend: 0 });
  const bill = new BillModel(detail.main);
  runInAction(() => bill.applyDetail(detail));
  return bill;
}

/**
 * Drafts live in AppStorage; without this, one test's unfinished sale would be offered to the
 * next.
 */
async function forget() {
  for (const key of await AppStorage.keys('')) await AppStorage.remove({ key });
}

beforeAll(async () => {
  const store = await openTestShop();
  await DbSyncSvc.execTask('hr_staff', true);
  const all = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 40, getBarcode: true });
  // Keeps one item per spuID and leaves out the special ones, so goods[0] to goods[2] are three
  // different styles.
  goods = [...new Map(all.filter((item) => !item.special).map((item) => [item.spuID, item]))]
    .map(([, item]) => item)
    .slice(0, 3);
  customers = await CustomerQuery.getCustomerItems();
  await store.loadEditor(null);
  await store.addDetailItem(goods[0]);
  store.setPayAccounts();
  // The answer to saving holds the new bill's id, by which load reads it back.
  saved = load((await store.save()).data.val);
  store.reset();
});

beforeEach(async () => {
  await forget();
  stack = openSaleStack();
});

afterEach(async () => {
  stack.close();
  // The draft that a closing page still writes belongs to no other test.
  await stores.saleEditorStore.keepDraft();
});

/** The application ends in the middle of its work, and starts again. */
async function restart() {
  // The draft is written before the store is replaced. The new store knows nothing of the old one,
  // so whatever it shows afterwards has come from storage.
  await stores.saleEditorStore.keepDraft();
  stack.end();
  stores.saleEditorStore = new SaleEditorStore();
  stack = openSaleStack();
}

/**
 * Waits until the editor is ready. Where a question comes up on the way, the tests call
 * stack.open, or leave this promise pending until they have answered.
 */
async function open(params?: Parameters<typeof stack.open>[0]) {
  const editor = await stack.open(params);
  await ready(editor);
  return editor;
}

// The change adds goods[1] to the saved goods[0]. A page opened without parameters must have
// neither lines nor an id, while the saved sale, opened again, must show both goods under its old
// id.
test('what was changed of a saved sale comes back with that sale, and never with a new one', async () => {
  await open({ type: 'edit', data: saved });
  await stores.saleEditorStore.addDetailItem(goods[1]);
  await restart();
  const next = await open();
  expect([codes(), stores.saleEditorStore.formData().main.id]).toEqual([[], undefined]);
  next.close();
  stack = openSaleStack();

  await open({ type: 'edit', data: saved });
  // Both sides are sorted, as the order of the lines doesn't matter here.
  expect(codes().sort()).toEqual([goods[0].code, goods[1].code].sort());
  expect(stores.saleEditorStore.formData().main.id).toBe(saved.main.id);
});

// The goods are stashed and not added, so there are no ordinary lines; the stashed total stands
// for them. It is noted before the restart, when the old store still holds it.
test('goods that were only ticked come back with the discount and the remark of their bill', async () => {
  await open();
  const former = stores.saleEditorStore;
  former.stashDetailItem(goods[0]);
  former.updateDiscount(0.8);
  runInAction(() => {
    former.rem = '周五来取';
  });
  const { stashedTotalMoney: money } = former;
  await restart();
  await open();
  const { rem, discount, stashedTotalMoney } = stores.saleEditorStore;
  expect([rem, discount, stashedTotalMoney]).toEqual(['周五来取', 0.8, money]);
});

// Three customers play a part. The first one's sale holds 2 pieces, the second one's begins empty
// after the question is declined, and the third one is offered what is left unfinished.
test('a sale for a customer isn’t another customer’s unfinished one, which is offered by name', async () => {
  const [zhang, wang] = customers;
  const hers = await open();
  await stores.saleEditorStore.buyer.choose({ id: zhang.id, name: zhang.userName });
  await stores.saleEditorStore.addDetailItem(goods[0], 2);
  // Opened without waiting for readiness, since the editor first wants the question answered.
  const his = await stack.open({ custId: wang.id });
  const question = `还有未完成的单据：${zhang.userName}，2件。继续处理吗？`;
  expect(await answer('新开一单')).toBe(question);
  await ready(his);
  expect([codes(), stores.saleEditorStore.customer?.id]).toEqual([[], wang.id]);
  await stores.saleEditorStore.addDetailItem(goods[1]);
  hers.close();

  // Each comes back where it is looked for.
  await restart();
  // Her own draft is found without a question; the empty list of messages at the end confirms it.
  await open({ custId: zhang.id });
  expect([codes(), stores.saleEditorStore.customer?.id]).toEqual([[goods[0].code], zhang.id]);
  // Going on with the offered sale keeps its customer: it stays the second one's, though the page
  // was opened for the third.
  const again = await stack.open({ custId: customers[2].id });
  await answer('继续');
  await ready(again);
  expect([codes(), stores.saleEditorStore.customer?.id]).toEqual([[goods[1].code], wang.id]);
  expect(told()).toEqual([]);
});

// Both rows open a bill that has lines of its own while a new sale with goods[2] is unfinished.
// That sale must turn up among the suspended ones.
test.each([
  ['a change of a saved one', () => ({ type: 'edit' as const, data: saved })],
  ['a copy', () => ({ data: { ...saved, main: { ...saved.main, isFromCopy: true } } as never })],
])(
  '%s doesn’t cost the new sale that was begun before: it is put aside',
  async (_reason, params) => {
    await open();
    await stores.saleEditorStore.addDetailItem(goods[2]);
    await open(params());
    // The opened bill shows its own goods[0], and putting the other aside happens without a
    // message.
    expect([codes(), told()]).toEqual([[goods[0].code], []]);
    await stores.saleEditorStore.startAfresh();
    await restart();
    await open();
    // The next new sale starts empty: what was put aside is no longer a draft, and is reached
    // through the pending list instead.
    expect(codes()).toEqual([]);
    const [{ id }] = await PendingBillSvc.list(BillType.SALE, '');
    await open({ type: 'pending', data: await PendingBillSvc.load(id) });
    expect(codes()).toEqual([goods[2].code]);
  },
);

// Drafts belong to a user. User 102 gets an empty sale with himself as staff, and the first user's
// goods return when she logs in again.
test('whoever logs in next begins his own sale, and the first one finds hers again', async () => {
  const { user } = stores.userStore;
  const logIn = (next: typeof user) =>
    runInAction(() => {
      stores.userStore.user = next;
    });
  await open();
  await stores.saleEditorStore.addDetailItem(goods[0]);
  await restart();
  logIn({ ...user, userId: 102, userName: '李' } as typeof user);
  const { store } = await open();
  expect([codes(), store.staff?.id]).toEqual([[], 102]);
  await restart();
  logIn(user);
  await open();
  expect(codes()).toEqual([goods[0].code]);
});

test('who is logged out right after a piece finds it on the sale', async () => {
  const { user } = stores.userStore;
  const logIn = (next: typeof user) =>
    runInAction(() => {
      stores.userStore.user = next;
    });
  // Clearing the cache is reduced to taking the user away, and stores.reset to ending the editor's
  // session, so the log-out touches no other state.
  vi.spyOn(stores.userStore, 'clearCache').mockImplementationOnce(async () => logIn(null));
  stores.reset = () => stores.saleEditorStore.endSession();
  const editor = await open();
  await stores.saleEditorStore.addDetailItem(goods[0]);
  // Not awaited at once: the log-out has to fall into the middle of the checks that lead to
  // payment.
  const paying = onBottomButtonClick(editor);
  forgetSession();
  editor.navigation.goBack();
  await paying;
  // After the run has ended, the logged-out editor shows no goods and the checks have raised no
  // message.
  expect([codes(), told()]).toEqual([[], []]);
  logIn(user);
  stack = openSaleStack();
  await open();
  expect(codes()).toEqual([goods[0].code]);
});

// A second SaleEditorStore over the same storage plays the other tab, and the two events tell the
// first one that it is left and returned to.
test('a sale that was paid in another tab isn’t there any more, and the next one is another', async () => {
  const editor = await open();
  const { store } = editor;
  const first = store.hashkey;
  await store.addDetailItem(goods[0]);
  const inOtherTab = async (work: (other: SaleEditorStore) => Promise<unknown>) => {
    EventBus.emit(EventTypes.SHOP_DATA_LEFT);
    const other = new SaleEditorStore();
    // Waits until the draft of the first store has reached storage; reading earlier could find
    // none.
    await vi.waitFor(async () => expect((await other.loadCacheData()).hashKey).toBe(first));
    const { formCacheData } = await other.loadCacheData();
    await other.loadDraft(formCacheData as never);
    await work(other);
    EventBus.emit(EventTypes.SHOP_DATA_BACK);
  };
  // A visit to the other tab that does nothing must leave the sale in place. This sets the bar for
  // the second visit, which does pay.
  await inOtherTab(async () => undefined);
  expect(codes()).toEqual([goods[0].code]);

  await inOtherTab(async (other) => {
    await other.addDetailItem(goods[1]);
    other.setPayAccounts();
    await other.save();
    await other.startAfresh();
  });
  await vi.waitFor(() => expect([editor.isReady, codes()]).toEqual([true, []]));
  // The emptied editor needs a new hashkey, or its next sale would carry that of the paid one.
  expect(store.hashkey).not.toBe(first);
});

// At 0 the owner of the next bill is the user; at 1 it is the other staff member, who was set on
// the bill just saved.
test.each([
  ['0', 'the user'],
  ['1', 'whoever sold the last one'],
])(
  'with "remember the last choice" at %s the next bill on the page is that of %s',
  async (value) => {
    // Somebody other than the user is needed, as otherwise both settings would give the same
    // owner.
    const [other] = (await StaffQuery.getStaffItems('')).filter(
      ({ id }) => id !== stores.commonStore.userId,
    );
    runInAction(() => {
      stores.commonStore.userParams = { sales_is_record_pre_owner: value };
    });
    const { store } = await open();
    store.setStaffs([new StaffItem({ id: other.id, name: other.userName })]);
    await store.addDetailItem(goods[0]);
    store.setPayAccounts();
    await store.save();
    await store.startAfresh();
    await store.addDetailItem(goods[0]);
    const next = value === '1' ? other.id : stores.commonStore.userId;
    await vi.waitFor(() => expect(store.formData().main.ownerId).toBe(next));
  },
);

// The remembered staff member is proposed first and then replaced by another. After the restart
// the draft's own choice must win over the remembered one.
test('a new sale comes back as that of whom it was begun for, whoever sold the last one', async () => {
  const { userId } = stores.commonStore;
  const [last, next] = (await StaffQuery.getStaffItems('')).filter(({ id }) => id !== userId);
  runInAction(() => {
    stores.commonStore.userParams = { sales_is_record_pre_owner: '1' };
  });
  notePreviousStaff(last.id);
  const { store } = await open();
  expect(store.staff?.id).toBe(last.id);
  store.setStaffs([new StaffItem({ id: next.id, name: next.userName })]);
  await store.addDetailItem(goods[0]);
  await restart();
  await open();
  expect(codes()).toEqual([goods[0].code]);
  expect(stores.saleEditorStore.formData().main.ownerId).toBe(next.id);
});

// Walks through the conditions of the proposal one at a time: same user and shop, no right to
// change the owner, another user, another shop. The first alone proposes the other staff member.
test('the salesperson of last time is proposed to whom he was proposed before, in that shop', async () => {
  const { user } = stores.userStore;
  // The changes are laid over the original user, not over the last change. Entering shop 12
  // therefore brings back the original user id, and an empty object restores everything.
  const enter = (changes: object) =>
    runInAction(() => {
      stores.userStore.user = { ...user, ...changes } as typeof user;
    });
  runInAction(() => {
    stores.commonStore.userParams = { sales_is_record_pre_owner: '1' };
  });
  const [other] = (await StaffQuery.getStaffItems('')).filter(({ id }) => id !== user?.userId);
  const proposed = async () => {
    const { store } = await open();
    return store.staff?.id;
  };
  await open();
  const store = stores.saleEditorStore;
  await store.addDetailItem(goods[0]);
  runInAction(() => {
    store.staff = new StaffItem({ id: other.id, name: other.userName });
  });
  store.setPayAccounts();
  await store.save();
  await store.startAfresh();
  expect(await proposed()).toBe(other.id);
  const { commonStore } = stores;
  const { roleParams } = commonStore;
  runInAction(() => {
    // Whoever may not change a bill's owner is proposed himself, even though another name is
    // remembered.
    commonStore.roleParams = { ...roleParams, [RoleParamKeys.MODIFY_SALE_BILL_OWNER]: '0' };
  });
  expect(await proposed()).toBe(user?.userId);
  runInAction(() => {
    commonStore.roleParams = roleParams;
  });
  enter({ userId: 102 });
  expect(await proposed()).toBe(102);
  enter({ shopId: 12 });
  expect(await proposed()).toBe(user?.userId);
  enter({});
});

// Opening alone doesn't count as work; one added piece does.
test('a saved sale that was only looked at is left without a question', async () => {
  const editor = await open({ type: 'edit', data: saved });
  expect(editor.hasUnsavedWork).toBe(false);
  await stores.saleEditorStore.addDetailItem(goods[1]);
  expect(editor.hasUnsavedWork).toBe(true);
});

/** Puts a sale aside, and gives it as the list of suspended ones does. */
async function suspended() {
  const { store } = await open();
  await store.addDetailItem(goods[0]);
  // The answer holds the id of the suspended bill. The store then starts afresh, so that no draft
  // of the same goods competes with it.
  const { val } = (await store.suspend()).data;
  await store.startAfresh();
  stack.close();
  return PendingBillSvc.load(val);
}

type Params = Parameters<typeof stack.open>[0];
/**
 * Marked as a copy and given without a type, as a new sale made from the saved one's data.
 */
const copy = (): Params => ({
  data: { ...saved, main: { ...saved.main, isFromCopy: true } } as never,
});
/**
 * Read again at each call, because a test may have saved this sale meanwhile and so left the
 * shared object behind.
 */
const change = (): Params => ({ type: 'edit', data: load(Number(saved.main.id)) });
const takeUp = async (): Promise<Params> => ({ type: 'pending', data: await suspended() });

// Each row pairs the sale that is saved but not settled with what is opened after the restart. The
// payment page must come first, and then the thing asked for.
test.each<[string, string, () => Promise<Params>, () => Params]>([
  ['a new sale', 'a new one', async () => undefined, () => undefined],
  ['a suspended sale', 'a new one', takeUp, () => undefined],
  ['a suspended sale', 'one for somebody', takeUp, () => ({ custId: customers[1].id })],
  ['a suspended sale', 'a copy', takeUp, copy],
  ['a copied sale', 'a new one', async () => copy(), () => undefined],
  ['a sale for somebody', 'a new one', async () => ({ custId: customers[0].id }), () => undefined],
  ['a changed sale', 'a new one', async () => change(), () => undefined],
])('without an answer to %s, who opens %s hears first that it is saved', async (...row) => {
  // The first two entries of a row serve the title alone.
  const [, , begin, next] = row;
  await open(await begin());
  let store = stores.saleEditorStore;
  // New sales and those for somebody begin without lines and need a piece; suspended, copied and
  // changed ones bring their own.
  if (!store.details.size) await store.addDetailItem(goods[2]);
  store.setPayAccounts();
  // Saved, but neither settled nor started afresh: the restart that follows leaves the editor in
  // doubt about the outcome.
  await store.save();
  const { hashkey } = store;
  await restart();

  const editor = await open(next());
  await vi.waitFor(() => expect(stack.opened).toHaveLength(1));
  store = stores.saleEditorStore;
  // The same hashkey proves that the earlier sale is being settled and not a new one.
  expect([stack.opened[0][0], store.hashkey]).toEqual(['BillPayingScreen', hashkey]);
  const settlement = { store, billType: BillType.SALE, onSaved: () => undefined };
  expect((await settleSavedBill(settlement))?.data.billNo).toBeTruthy();

  // Then comes what was to be opened.
  EventBus.emit(EventTypes.BILL_AGAIN, true);
  // The row's function is asked again for what to expect: a copy should bring one line, a sale for
  // somebody his customer id and no line.
  const { custId, data } = next() ?? {};
  await vi.waitFor(() =>
    expect([editor.isReady, store.customer?.id, codes().length]).toEqual([
      true,
      custId,
      data ? 1 : 0,
    ]),
  );
  // Once settled, the sale must leave no sent draft behind, or it would come up again at the next
  // opening.
  expect(await store.loadSentDrafts()).toEqual([]);
});

// Having unsaved work usually follows from a change. Here nothing is changed, so the flag can turn
// true just because the sale was sent.
test.each([
  ['a suspended sale', takeUp],
  ['a saved sale', async () => change()],
])(
  '%s that was paid without an answer isn’t left unasked, though nothing on it has changed',
  async (...row) => {
    const editor = await open(await row[1]());
    const { store } = editor;
    expect(editor.hasUnsavedWork).toBe(false);
    store.setPayAccounts();
    await store.save();
    store.resetPay();
    expect(editor.hasUnsavedWork).toBe(true);
    // Leaving is refused, and the payment page opens in its place.
    expect(await editor.mayLeave()).toBe(false);
    expect(stack.opened[0][0]).toBe('BillPayingScreen');

    // Nor is its trace lost with its goods.
    for (const key of store.details.keys()) store.deleteDetailItem(key);
    // With its lines deleted the sale looks empty, yet reopening must lead to the payment a second
    // time.
    await editor.reopen();
    expect(stack.opened).toHaveLength(2);
  },
);

// The lookup of the saved record times out, so the outcome stays open. The editor then has to show
// the old goods under the old hashkey, not an empty sale.
test('while nobody can tell whether a suspended sale is saved, it stands there to be paid, not an empty one', async () => {
  await open(await takeUp());
  const { hashkey } = stores.saleEditorStore;
  stores.saleEditorStore.setPayAccounts();
  await stores.saleEditorStore.save();
  await restart();
  const timeOut = new KZError(NetErrorType.TimeOut, '请求超时');
  const lookup = vi.spyOn(SavedRecordSvc, 'find').mockRejectedValue(timeOut);
  await open();
  expect([codes(), stores.saleEditorStore.hashkey]).toEqual([[goods[0].code], hashkey]);
  // Restored by hand, so that later tests can look records up again.
  lookup.mockRestore();
});

// Begins with the lookup failing and lets it recover, to see that the editor asks again by itself
// and clears its way to the payment.
test('the next customer’s goods aren’t picked for a sale that turns out to be saved once the line is back', async () => {
  // Just the interval functions are faked. Timeouts stay real, so that waiting for conditions
  // keeps working.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  const { store: lost } = await open();
  await lost.addDetailItem(goods[0]);
  lost.setPayAccounts();
  await lost.save();
  await restart();
  const timeOut = new KZError(NetErrorType.TimeOut, '请求超时');
  const lookup = vi.spyOn(SavedRecordSvc, 'find').mockRejectedValue(timeOut);
  const { store } = await open();
  // The title carries a mark for unfinished while the outcome is unknown; it is gone after the
  // settlement at the end.
  expect([codes(), editorTitle(store, '销售')]).toEqual([[goods[0].code], '未完成：销售']);
  // The page for picking goods now lies over the editor, as it would when the next customer is
  // being served.
  stack.cover('GoodsAddScreenV2');
  // Three seconds with a failing lookup must open nothing; the same span after its recovery brings
  // up the payment page.
  await vi.advanceTimersByTimeAsync(3000);
  expect(stack.opened).toEqual([]);
  lookup.mockRestore();
  await vi.advanceTimersByTimeAsync(3000);
  vi.useRealTimers();
  await vi.waitFor(() => expect(stack.opened.map(([name]) => name)).toEqual(['BillPayingScreen']));
  // The picking page has been closed, so no goods can be added there to the saved sale.
  expect(stack.names()).toEqual(['editor1']);
  const settlement = { store, billType: BillType.SALE, onSaved: () => undefined };
  expect((await settleSavedBill(settlement))?.data.billNo).toBeTruthy();
  expect(editorTitle(store, '销售')).toBe('销售');
});

// Someone else's change is played by a bill with the version raised by one and another remark, but
// the same lines.
test('changes of a sale that somebody else has changed meanwhile don’t replace his unasked', async () => {
  const changed = new BillModel({ ...saved.main, ver: Number(saved.main.ver) + 1, rem: '送货' });
  runInAction(() => Object.assign(changed, { details: saved.details, payways: saved.payways }));
  // Giving up one's changes leaves the 1 saved line, going on keeps both. The version must be the
  // newer one either way, since the sale now builds on the other person's state.
  for (const [button, count, ver] of [
    ['放弃我的修改', 1, changed.main.ver],
    ['继续', 2, changed.main.ver],
  ] as const) {
    await open({ type: 'edit', data: saved });
    await stores.saleEditorStore.addDetailItem(goods[1]);
    runInAction(() => {
      stores.saleEditorStore.rem = '自提';
    });
    await restart();
    const editor = await stack.open({ type: 'edit', data: changed });
    await answer(button);
    await ready(editor);
    expect(codes()).toHaveLength(count);
    expect(stores.saleEditorStore.formData().main.ver).toBe(ver);
    // Closes the pages of this round, so that the second button meets an editor opened anew.
    stack.close();
  }
});

// The draft is stored under a key made of unit and shop, without the user, next to the original
// bill under its own prefix. Such a draft must still be found, and asked about.
test.each([
  ['继续', 2],
  ['新开一单', 0],
])('a draft of before, with a saved sale in it, asks first: %s', async (button, count) => {
  const store = stores.saleEditorStore;
  await store.loadEditor(saved, 'edit');
  await store.addDetailItem(goods[1]);
  const { unitId, shopId } = stores.commonStore;
  const key = ['Sale', unitId, shopId].join('-');
  await AppStorage.save({ key, data: store.formData() });
  await AppStorage.save({ key: `OriginData-${key}`, data: saved });
  // Empties the store, leaving the two stored records as the source of what the editor offers.
  store.reset();
  const editor = await stack.open();
  const question = `对单据${saved.main.billNo}的修改还没有保存，继续修改吗？`;
  expect(await answer(button)).toBe(question);
  await ready(editor);
  expect(codes()).toHaveLength(count);
  // Going on keeps the saved sale's id; a new bill has none, and so can't overwrite it.
  expect(store.formData().main.id).toBe(count ? saved.main.id : undefined);
  await restart();
  await open({ type: 'edit', data: saved });
  // Two lines after either answer: beginning a new bill doesn't throw the changes away, they wait
  // with their sale.
  expect(codes()).toHaveLength(2);
});

const session = () => {
  const { unitId, shopId, userId } = stores.commonStore;
  return { unitId, shopId, userId, id: '', isBoss: true, origin: '' };
};
/**
 * Writes straight to the server's record, so the client's own goods data stays as it was until it
 * is synchronised or asks for prices.
 */
const changeGoods = ({ spuID }: GoodsItem, values: object) =>
  update('dres_style', spuID, { priceBySku: 0, ...values }, session());
/**
 * The default sort compares numbers as text: 130 comes before 70, because "1" precedes "7".
 * Expected lists have to be written in that order.
 */
const prices = () => stores.saleEditorStore.detailItems.map(({ realPrice }) => realPrice).sort();

/** A sale of one piece for 130, and of another one for 70 that was agreed by hand. */
async function sellTwo() {
  // The prices are synchronised before the sale begins, so that 130 and 100 are what the goods
  // cost when they are added.
  changeGoods(goods[0], { stdprice1: 130 });
  changeGoods(goods[1], { stdprice1: 100 });
  await DbSyncSvc.execTask('dres_style', true);
  const { store } = await open();
  for (const { spuID } of goods.slice(0, 2)) {
    // Fetched again, as the items in goods still carry the prices from before the change.
    const [sku] = await GoodsSvc.fetchGoodsItemsWithID(spuID);
    await store.addDetailItem(sku);
  }
  runInAction(() => {
    // Lowers the second piece from 100 to 70 and marks the price as typed, which sets it apart
    // from a list price in the tests below.
    store.SPUDetails.get(String(goods[1].spuID))?.costLike({
      num: 1,
      realPrice: 70,
      isTyped: true,
    });
  });
  expect(prices()).toEqual([130, 70]);
}

// The first price rises from 130 to 140, the second from 100 to 110. Taking the new prices gives
// 140 and 70, keeping the old ones 130 and 70; the typed 70 stays in both cases.
test.each([
  ['重新取价', [140, 70]],
  ['保持原价', [130, 70]],
])(
  'prices that changed while a sale waited are told once, and the cashier chooses: %s',
  async (choice, expected) => {
    await sellTwo();
    await restart();
    changeGoods(goods[0], { stdprice1: 140 });
    changeGoods(goods[1], { stdprice1: 110 });
    // Left pending, since opening can't end before the question is answered.
    const opening = open();
    const question = await answer(choice);
    // The pattern allows for a single line of goods, because a dot matches no line break. The
    // piece with the typed price must thus be missing from the question.
    expect(question).toMatch(
      /^以下货品的价格已变化，要按现在的价格销售吗？\n.* ¥130.00 → ¥140.00$/,
    );
    await opening;
    await vi.waitFor(() => expect(prices()).toEqual(expected));
    // A second restart without further changes must raise no question, whichever choice was made.
    await restart();
    await open();
    expect([prices(), told()]).toEqual([expected, []]);
  },
);

// Keeping the old price holds until a customer is named. Then one confirmation covers the step to
// 140, while the typed 70 is left alone.
test('who keeps what a sale had cost is asked once he names its customer, but not for what was agreed', async () => {
  await sellTwo();
  await restart();
  changeGoods(goods[0], { stdprice1: 140 });
  const opening = open();
  await answer('保持原价');
  const { store } = await opening;
  expect(prices()).toEqual([130, 70]);
  // Agrees to whatever is asked and counts the calls, so the test can tell one question from
  // several.
  const confirm = vi.fn(async () => true);
  const { val: id } = ask('vx-mdm-saveCustomer', { userName: '熟客' });
  await store.buyer.choose({ id, name: '' }, confirm);
  expect([prices(), confirm.mock.calls.length]).toEqual([[140, 70], 1]);
});

// The list price rises by 20, but the sale is already saved: its price stays and the confirmation
// is never called.
test('who names the customer of a saved sale hears nothing of what its goods cost by now', async () => {
  const { val: id } = ask('vx-mdm-saveCustomer', { userName: '补登记' });
  changeGoods(goods[0], { stdprice1: goods[0].price1 + 20 });
  await DbSyncSvc.execTask('dres_style', true);
  const { store } = await open({ type: 'edit', data: saved });
  const before = prices();
  const confirm = vi.fn(async () => true);
  await store.buyer.choose({ id, name: '' }, confirm);
  expect([prices(), confirm.mock.calls.length]).toEqual([before, 0]);
});

test('what comes back brings less since its sale was left: the cashier is told, and it follows', async () => {
  await setParameters({ rofa_return_price_mode: '1' });
  // The return price is supplied by the test, first 100 and then 80, with the sale restarted in
  // between.
  const read = vi.spyOn(BillApiSvc, 'fetchReturnPrice');
  const bring = (val: number) => read.mockResolvedValue({ code: 0, msg: '', data: { val } });
  bring(100);
  const { store } = await open();
  // A quantity of -1 makes the line a return, whose price comes from loadLastPrices.
  await store.addDetailItem(goods[0], -1);
  await store.prices.loadLastPrices();
  expect(prices()).toEqual([100]);
  await restart();
  bring(80);
  const opening = open();
  expect(await answer('重新取价')).toContain('¥100.00 → ¥80.00');
  await opening;
  await vi.waitFor(() => expect(prices()).toEqual([80]));
  read.mockRestore();
  // Put back for the tests that follow, which expect the usual way of pricing returns.
  await setParameters({ rofa_return_price_mode: '0' });
});

// Saving is rejected as if the network were gone, so it is unknown whether the sale arrived.
// Unlike an ordinary draft, it keeps 130 and 70 without a question although the list price is now
// 140.
test('a sale that went out without an answer keeps the prices at which it may have been paid', async () => {
  await sellTwo();
  const { saleEditorStore: store } = stores;
  vi.spyOn(BillApiSvc, 'saveSaleBill').mockRejectedValueOnce(
    new KZError(NetErrorType.NotInternet, ''),
  );
  store.setPayAccounts();
  await expect(store.save()).rejects.toThrow();
  await restart();
  changeGoods(goods[0], { stdprice1: 140 });
  await open();
  expect([prices(), told()]).toEqual([[130, 70], []]);
});

// Without the right to change prices there is no choice: the new price of 140 is applied and a
// message tells of it. The deleted goods are named, and their piece stays on the bill at 70.
test('who may not change prices hears of the new ones, and of goods that are no more', async () => {
  await sellTwo();
  await restart();
  changeGoods(goods[0], { stdprice1: 140 });
  changeGoods(goods[1], { flag: -1 });
  // Grants every right but the one for changing prices, so that nothing else stands in the way of
  // opening.
  const may = vi
    .spyOn(PermissionSvc, 'hasPermission')
    .mockImplementation((right) => right !== Features.sale.modifyPrice);
  await open();
  await vi.waitFor(() => expect(told()).toHaveLength(1));
  may.mockRestore();
  expect(told()[0]).toMatch(
    /^以下货品的价格已变化，本单已按新价格计算：\n.* → ¥140.00\n已删除的货品：/,
  );
  expect(told()[0]).toContain(goods[1].name);
  expect(prices()).toEqual([140, 70]);
  // Brings the deleted goods back for the tests that follow.
  changeGoods(goods[1], { flag: 1 });
});

// The draft has no customer, and the page is opened for one. Going on must give the sale that
// customer together with the discount his new sales begin with.
test('who goes on with a sale of nobody from a customer’s page makes it for him', async () => {
  // The customer's discount is read first from a sale opened for him, then the restart clears the
  // way for one without a customer.
  const { discount = 1 } = await openFor(customers[0].id);
  await restart();
  await open();
  await stores.saleEditorStore.addDetailItem(goods[0], 2);
  await restart();
  const editor = await stack.open({ custId: customers[0].id });
  await answer('继续');
  await ready(editor);
  const { store } = editor;
  expect([codes(), store.customer?.id, store.discount]).toEqual([
    [goods[0].code],
    customers[0].id,
    discount,
  ]);
});

/** What a new sale for him begins with. */
async function openFor(custId: number) {
  await open({ custId });
  return { discount: stores.saleEditorStore.discount };
}
