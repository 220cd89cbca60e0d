// @vitest-environment jsdom
import { NavigationContext, NavigationRouteContext } from '@react-navigation/native';
import { renderHook } from '@testing-library/react';
import { createElement, type ReactNode } from 'react';
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { BillSubType } from '../bill/BillSubType';
import { addScannedGoods } from '../bill/editor/addScannedGoods';
import type { BillEditorParams } from '../bill/editor/BillEditorSession';
import { BillModel } from '../bill/editor/BillModel';
import type { CoreBillEditorStore } from '../bill/editor/CoreBillEditorStore';
import { saveOnce } from '../bill/editor/saveOnce';
import { useScannerOverBill } from '../bill/editorPage/useScannerOverBill';
import { GoodsAddStore } from '../bill/goodsPicker/GoodsAddStore';
import { SaleEditorSession } from '../bill/sale/screen/SaleEditorSession';
import { openSaleStack, ready } from '../bill/sale/screen/testSaleStack';
import { ask, openTestShop } from '../bill/testShop';
import { AppStorage } from '../core/AppStorage';
import { stores } from '../core/stores';
import { DbSyncSvc } from '../db/DbSyncSvc';
import type { GoodsItem } from '../db/GoodsItem';
import { GoodsSvc } from '../db/GoodsSvc';
import { StaffQuery } from '../db/StaffQuery';
import { SmartScannerSvc } from '../devices/SmartScannerSvc';
import { sounds } from '../platform/sounds';
import { PurchaseEditorSession } from '../purchase/PurchaseEditorSession';
import { PurchaseEditorStore } from '../purchase/PurchaseEditorStore';
import { CheckBillEditorStore, type CountedPlan } from '../stock/check/CheckBillEditorStore';
import { CheckEditorSession } from '../stock/check/CheckEditorSession';
import { TransfersEditorSession } from '../stock/shopBills/TransfersEditorSession';
import { TransfersEditorStore } from '../stock/shopBills/TransfersEditorStore';

/**
 * Both are filled later: goods once the shop is open, stack by each call of open.
 */
let goods: GoodsItem;
let stack: ReturnType<typeof openSaleStack>;

vi.spyOn(sounds, 'play').mockResolvedValue();

let plans = 0;

/**
 * The running number in rem makes each request differ from the one before, and each call gives a
 * plan with an id of its own.
 */
function newPlan(): CountedPlan {
  plans += 1;
  const { val: id, billNo } = ask('vx-rofa-saveCheckPlan', { checkType: 5, rem: `${plans}` });
  return { id, billNo, scope: { suppIds: [], classIds: [], brandIds: [], seasonIds: [] } };
}

// The order matters: the shop has to be open before staff and goods can be read, and the staff
// table is brought in because a test below looks for a second person in it.
beforeAll(async () => {
  await openTestShop();
  await DbSyncSvc.execTask('hr_staff', true);
  stores.purchaseEditorStore = new PurchaseEditorStore();
  stores.transfersEditorStore = new TransfersEditorStore();
  stores.checkEditorStore = new CheckBillEditorStore();
  [goods] = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 1 });
});

// Bills that wait must come from the test itself, so whatever an earlier one stored is removed
// first.
beforeEach(async () => {
  for (const key of await AppStorage.keys('')) await AppStorage.remove({ key });
});

// Closes the stack that open put into the shared variable. A test that opened two would leave the
// first one open.
afterEach(() => stack.close());

interface Kind {
  Editor: unknown;
  params?: () => object;
  /** What else the same editor makes. */
  other: () => object;
}

/**
 * A function and not a value, because the table below is built while the file loads, before there
 * is a shop to ask. For a count it serves as both params and other: two calls give two plans, and
 * so two different bills.
 */
const plan = () => ({ plan: newPlan() });
const kinds: [string, Kind][] = [
  ['a sale', { Editor: SaleEditorSession, other: () => ({ isOrder: true }) }],
  [
    'a purchase',
    {
      Editor: PurchaseEditorSession,
      other: () => ({ billSubType: BillSubType.PURCHASE_ORDER }),
    },
  ],
  [
    'a transfer',
    { Editor: TransfersEditorSession, other: () => ({ isMoveGoods: true, isChainTransfer: true }) },
  ],
  ['a count', { Editor: CheckEditorSession, params: plan, other: plan }],
];

/**
 * pieces is a function because totalNum changes; a number read here would be out of date after the
 * next goods.
 */
async function open({ Editor }: Kind, params?: object) {
  stack = openSaleStack(Editor as typeof SaleEditorSession);
  const editor = await stack.open(params);
  await ready(editor);
  const store = editor.store as CoreBillEditorStore;
  return { editor, store, pieces: () => store.totalNum };
}

test.each(kinds)(
  '%s waits while another kind of bill is made in its editor',
  async (_what, kind) => {
    // Asked once and kept, since for a count a second call would make another plan and so lead to
    // another bill.
    const params = kind.params?.() ?? {};
    const { editor, store, pieces } = await open(kind, params);
    await store.addDetailItem(goods, 2);
    // The copy has the same contents but is another object, so the editor has to know its bill by
    // what the params say.
    await editor.reopen({ ...params });
    expect(pieces()).toBe(2);
    const other = kind.other();
    await editor.reopen(other);
    // The pieces go 2, then 0 for the other kind, 5 once goods are added there, and back to 2 and
    // 5. Each kind finds its own bill again and neither adds to the other.
    expect(pieces()).toBe(0);
    await store.addDetailItem(goods, 5);
    await editor.reopen({ ...params });
    expect(pieces()).toBe(2);
    await editor.reopen(other);
    expect(pieces()).toBe(5);
  },
);

test.each(kinds)('%s that was changed leaves nothing to the next one', async (_what, kind) => {
  const { userId } = stores.commonStore;
  // Somebody other than the user, as otherwise it couldn't be told whether the seller was set
  // back.
  const seller = (await StaffQuery.getStaffItems('')).find(({ id }) => id !== userId);
  const data = new BillModel({ id: 4711, ver: 1, shopId: 11, ownerId: seller?.id } as never);
  data.details = [{ tenantSpuId: goods.spuID, colorId: 1, sizeId: 1, num: 1 }] as never;
  const params = kind.params?.() ?? {};
  const changing: BillEditorParams = { type: 'edit', data };
  // The params of the kind go along, so that a count keeps its plan while the saved bill is
  // changed.
  const { editor, store } = await open(kind, { ...params, ...changing });
  expect(store.staff?.id).toBe(seller?.id);

  // Whoever begins a new one doesn't go on with the changed one.
  await editor.reopen({ ...params });
  // All three belong together: a type set back to add with the old savedBill or seller still there
  // would carry the changed bill into the new one.
  expect([store.type, store.savedBill, store.staff?.id]).toEqual(['add', undefined, userId]);

  // The changed bill is opened a second time to leave it by the other way, startAfresh, which has
  // to clear the same things.
  await editor.reopen({ ...params, ...changing });
  expect(store.savedBill?.id).toBe(4711);
  await store.startAfresh();
  // Looked at repeatedly, so that the seller may also be set a little after startAfresh has ended.
  await vi.waitFor(() => expect([store.type, store.staff?.id]).toEqual(['add', userId]));
});

test('goods of which more is wanted are offered for the purchase that is open', async () => {
  const { editor, store } = await open({ Editor: PurchaseEditorSession, other: () => ({}) });
  await store.addDetailItem(goods, 2);
  await editor.reopen({ pickGoodsId: goods.spuID } as never);
  // The two pieces show that the purchase was kept and that the wanted goods were only offered,
  // not added.
  expect(store.totalNum).toBe(2);
  expect(stack.opened.at(-1)).toMatchObject([
    'GoodsAddScreenV2',
    { extraQueryData: { id: [goods.spuID] } },
  ]);
});

test.each(kinds)('after %s the next one begins as its goods were found', async (_what, kind) => {
  const { editor, store } = await open(kind, kind.params?.() ?? {});
  // splice(0) empties the record while reading it, so each call tells only which pages were opened
  // since the last one.
  const pickers = () => stack.opened.splice(0).map(([name]) => name);
  // Drops what opening the editor itself has put on the record.
  pickers();
  // Does what follows a finished bill, emptying the store and going on, and gives the pages that
  // were opened by it.
  const another = () => {
    store.reset();
    editor.goOnPicking();
    return pickers();
  };
  // One that was suspended before, for instance, brings its goods along.
  await store.addDetailItem(goods, 1);
  expect(another()).toEqual(['GoodsAddScreenV2']);
  // From here on goods came from the scanner, so no picker opens. It is asked twice because the
  // habit has to last beyond the first bill that follows.
  await addScannedGoods(store, goods, 'add', 'scanner');
  expect([another(), another()]).toEqual([[], []]);
  await store.addDetailItem(goods, 1);
  // Committing from the picker turns the habit round again, so the next bill begins with the
  // picker.
  await new GoodsAddStore(store.billType).commit();
  expect(another()).toEqual(['GoodsAddScreenV2']);
});

/** A page in front. */
function OnPage({ children }: { children: ReactNode }) {
  // The least that a hook needs to take itself for the page in front: it has the focus, and a
  // listener can be added and removed.
  const navigation = { isFocused: () => true, addListener: () => () => undefined };
  const route = { key: 'goods', name: 'GoodsAddScreenV2' };
  return createElement(
    NavigationContext,
    { value: navigation as never },
    createElement(NavigationRouteContext, { value: route }, children),
  );
}

test.each(kinds)(
  '%s takes codes that are scanned over its goods on a phone',
  async (_what, kind) => {
    const { editor, store } = await open(kind, kind.params?.());
    const picker = renderHook(() => useScannerOverBill(store), { wrapper: OnPage });
    // The editor's own listener is taken away, so the one piece counted below can only have come
    // through the hook.
    editor.removeSmartScanObs();
    const [piece] = await GoodsSvc.fetchGoodsItemsWithID(goods.spuID, true);
    SmartScannerSvc.dispatch(String(piece.barcode));
    await vi.waitFor(() => expect(store.totalNum).toBe(1));
    // Taken down by hand, so that it no longer listens when the next case sends its codes.
    picker.unmount();
  },
);

test.each(kinds)(
  '%s takes no code while it is saved, and the next one does',
  async (_what, kind) => {
    const { editor, store, pieces } = await open(kind, kind.params?.());
    const [piece] = await GoodsSvc.fetchGoodsItemsWithID(goods.spuID, true);
    await store.addDetailItem(goods, 2);
    // Holds a function that does nothing until the save begins and puts the resolver of its
    // promise here. Calling end then finishes the save.
    let end = (_answer?: object) => {};
    const { navigation, routeKey } = editor;
    const page = { navigation, route: { key: routeKey, name: '' }, store } as never;
    const scan = async () => {
      SmartScannerSvc.dispatch(String(piece.barcode));
      // dispatch gives nothing to wait for. An empty task is handed to betweenCodes instead, and
      // the pieces are counted once it is through.
      await editor.scannerSvc.betweenCodes(async () => undefined);
    };
    // The save stays under way for as long as its promise is open, which gives the test time to
    // scan in the middle of it.
    const saved = saveOnce(
      page,
      () =>
        new Promise<object | undefined>((resolve) => {
          end = resolve;
        }),
    );
    await scan();
    expect(pieces()).toBe(2);
    end();
    await saved;
    await scan();
    // 2 + 1 = 3 and not 4: the code scanned during the save is dropped, not made up for
    // afterwards.
    expect(pieces()).toBe(3);
  },
);
