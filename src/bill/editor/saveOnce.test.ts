/*
 * Runs `saveOnce` with a real purchase store against a test shop, and judges the outcome by the
 * stock in the server's ledger, the editor's rows and the stored draft. Before each test a new
 * store gets two pieces of one item and caches them as a draft, so a bill that is saved once
 * raises the stock by 2. The tests share the shop and its stock, which is why each compares with a
 * figure taken just before.
 */
import { runInAction } from 'mobx';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { total } from '../../../server/core/records/ledger';
import { AppAlert } from '../../components/popup/AppAlert';
import { stores } from '../../core/stores';
import type { GoodsItem } from '../../db/GoodsItem';
import { GoodsSvc } from '../../db/GoodsSvc';
import { registerUnsavedPage } from '../../duo/DuoContextDraft';
import { routeRegistry } from '../../navigation/routeRegistry';
import { TestPurchaseStore } from '../testPurchase';
import { ask, openTestShop } from '../testShop';
import { BillModel } from './BillModel';
import { saveOnce } from './saveOnce';

/**
 * Alerts are swallowed and no button is pressed, unless a test puts in an implementation of its
 * own.
 */
const alert = vi.spyOn(AppAlert, 'alert').mockReturnValue();
let shirt: GoodsItem;
let store: TestPurchaseStore;
let routes: { key: string }[];

beforeAll(async () => {
  await openTestShop();
  [shirt] = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 1 });
});

beforeEach(async () => {
  alert.mockClear();
  routes = [{ key: 'home' }, { key: 'editor' }];
  store = new TestPurchaseStore();
  await store.loadEditor(null);
  await store.addDetailItem(shirt, 2);
  await store.cacheFormData();
});

const stock = () =>
  total('stock', stores.commonStore.shopId, shirt.spuID, shirt.colorID, shirt.sizeID);
const skuOf = ({ spuID: tenantSpuId, colorID: colorId, sizeID: sizeId }: GoodsItem) => ({
  tenantSpuId,
  colorId,
  sizeId,
});
const draft = async () => (await store.loadCacheData()).formCacheData;
/**
 * `getState` reads `routes` at the time of the call, so a page that a test removes during a save
 * is missing when `mayMoveOn` looks for it.
 */
const page = () =>
  ({ navigation: { getState: () => ({ routes }) }, route: { key: 'editor' }, store }) as never;

// `happen` runs when the answer is there but `saveOnce` hasn't got it yet. Popping the last route
// takes away the key `editor`: the bill is still saved and its editor emptied, only `mayMoveOn`
// turns false.
test.each([
  ['leads on', () => undefined, true],
  ['whose page has closed meanwhile moves no other one', () => routes.pop(), false],
])('a saved bill %s, and nothing of it is left to be saved again', async (_what, happen, moves) => {
  const before = stock();
  const saved = await saveOnce(page(), async () => {
    const answer = await store.save();
    happen();
    return answer;
  });
  expect(saved?.answer.data.billNo).toBeTruthy();
  expect(saved?.mayMoveOn()).toBe(moves);
  expect([stock(), store.details.size, await draft()]).toEqual([before + 2, 0, undefined]);
});

test('a bill whose result would cover something half typed waits until that is finished', async () => {
  routeRegistry.GoodsEditScreen = { role: 'plain_editor' } as never;
  const goodsForm = { key: 'form', name: 'GoodsEditScreen' };
  routes.push(goodsForm);
  // Read anew at each attempt through `hasChanges`, so setting it to false is enough to let the
  // second save through.
  let isTyped = true;
  const end = registerUnsavedPage({ route: goodsForm, hasChanges: () => isTyped });
  const before = stock();
  await saveOnce(page(), () => store.save());
  expect(stock()).toBe(before);
  isTyped = false;
  await saveOnce(page(), () => store.save());
  expect(stock()).toBe(before + 2);
  end();
});

test('two presses make one bill', async () => {
  const before = stock();
  // The first call marks the store as saving before it awaits anything, so the second finds the
  // mark and returns undefined without calling `save`.
  const press = () => saveOnce(page(), () => store.save());
  const [first, second] = await Promise.all([press(), press()]);
  expect([Boolean(first), second]).toEqual([true, undefined]);
  expect(stock()).toBe(before + 2);
});

test('money that is still awaited when somebody logs out holds up no later bill', async () => {
  // Not awaited, since this promise never settles and its mark is never cleared. The later save
  // gets through because the mark holds the `hashkey` of the former bill, which is compared with
  // the store's current one.
  saveOnce(page(), async () => {
    await store.startAfresh();
    return new Promise<never>(() => undefined);
  });
  await vi.waitFor(() => expect(store.details.size).toBe(0));
  await store.addDetailItem(shirt, 1);
  expect(await saveOnce(page(), () => store.save())).toBeTruthy();
});

test('a failure is told, keeps the bill, and can be tried again', async () => {
  // Rejects without touching the store, so rows and draft are still there for the next attempt,
  // and the mark is cleared in `finally`.
  const fail = () => Promise.reject(new Error('库存不足'));
  expect(await saveOnce(page(), fail)).toBeUndefined();
  expect(alert.mock.lastCall).toContain('库存不足');
  expect(await draft()).toBeTruthy();
  expect(await saveOnce(page(), () => store.save())).toBeTruthy();
});

test('changes of a bill that was cancelled meanwhile can go on as a new one', async () => {
  const first = await store.save();
  const { val: id, ver } = first.data;
  store.reset();
  const saved = new BillModel({ id, ver, compId: 0 } as never);
  runInAction(() => {
    saved.details = [{ ...skuOf(shirt), num: 2, price: 1, realPrice: 1 } as never];
  });
  await store.loadEditor(saved, 'edit');
  await store.addDetailItem(shirt, 3);
  // Cancels the bill on the server while the editor still holds it with 2 + 3 pieces. The stock is
  // read only after that, so the new bill has to add all 5.
  ask('vx-rofa-cancelPurchaseBill', { id });
  const before = stock();
  alert.mockImplementationOnce((_title, message, buttons) => {
    expect(message).toBe('单据已作废，不能修改\n这里的内容可以转为新单据继续。');
    // Presses the last button, which here agrees to go on with a new bill. The first attempt still
    // returns undefined: it only turns the content into a new bill, and the second one saves it.
    buttons?.at(-1)?.onPress?.();
  });
  expect(await saveOnce(page(), () => store.save())).toBeUndefined();
  expect(store.totalNum).toBe(5);
  const again = await saveOnce(page(), () => store.save());
  expect(again?.answer.data.val).not.toBe(id);
  expect(stock()).toBe(before + 5);
});

test('whoever logs in next hears nothing of it', async () => {
  const { user } = stores.userStore;
  const logIn = (next: typeof user) =>
    runInAction(() => {
      stores.userStore.user = next;
    });
  const saved = await saveOnce(page(), async () => {
    // The user changes while the save is under way, so the error belongs to a session that has
    // ended and is dropped before any alert.
    logIn({ ...user, userId: 102 } as typeof user);
    throw new Error('没有网络');
  });
  // Puts the former user back before the check, so that a failing one doesn't leave the wrong user
  // behind.
  logIn(user);
  expect([saved, alert.mock.calls]).toEqual([undefined, []]);
});
