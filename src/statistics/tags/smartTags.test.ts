/*
 * Runs the stores of the smart tags against a test server within the same process, from the lists
 * of tags through suggestions and orders to the settings. testControl makes single answers get
 * lost, to prove that a repeated save orders once. The shop is opened once for all tests, so bills
 * and rules of one test are still there in the next, and their order matters: the hot rate of one
 * fifth holds until the settings test saves another.
 */
import '../../core/saving/watchChanges';
import { runInAction } from 'mobx';
import { beforeAll, expect, test } from 'vitest';
import { testControl } from '../../../server/core/testControl';
import { localAdapter } from '../../../server/testShop';
import { ask, openTestShop } from '../../bill/testShop';
import { stores } from '../../core/stores';
import { NetClient } from '../../net/NetClient';
import { ShopManageStore } from '../../staff/shops/ShopManageStore';
import { GoodAnalyseStore } from '../goods/GoodAnalyseStore';
import { SmartTagPurchaseStore } from './SmartTagPurchaseStore';
import { SmartTagSettingStore } from './SmartTagSettingStore';
import type { ReplenishRow } from './SuggestedPurchase';
import { openTags, seenTags } from './smartTagStores';

beforeAll(async () => {
  await openTestShop();
  stores.shopManageStore = new ShopManageStore();
  testControl.start(true);
  NetClient.setRequestConfig({ adapter: localAdapter });
});

/**
 * Asks the server itself and not a store, by a key built like that of keyOfSku. A colour and size
 * without an entry counts as 0.
 */
const stockOf = ({ tenantSpuId, colorId, sizeId }: ReplenishRow): number => {
  const key = [tenantSpuId, colorId, sizeId].join('_');
  return ask('vx-dres-fetchGoodsInventory', { tenantSpuIds: [tenantSpuId] })[key]?.stockNum ?? 0;
};

/**
 * Loads the suggestions anew at each call, so a test can look at them before and after an order.
 */
const suggested = (shops = '11', search = '') => SmartTagPurchaseStore.load('hot', shops, search);

test('the tags begin with the opener’s shops, and lie about what the home says', async () => {
  const home = new GoodAnalyseStore();
  await home.reload();
  const tags = openTags(home.selectedShopIds);
  await Promise.all(tags.map((tag) => tag.reload()));
  const [hot, popular, regular, unsalable] = tags;
  expect(unsalable.total).toBe(home.unsalableSum?.count);
  const all = [hot, popular, regular].reduce((sum, { rowsByKey }) => sum + rowsByKey.size, 0);
  // The standard hot rate of 20 percent is one fifth, rounded up: of 11 goods that sell, 3 would
  // be hot.
  expect(hot.rowsByKey.size).toBe(Math.ceil(all / 5));

  const [{ code, name }] = hot.dataSource;
  // Lower case shows that the search doesn't mind how a code is written.
  hot.updateSearchToken(String(code).toLowerCase());
  expect(hot.dataSource.map((row) => row.name)).toEqual([name]);
  hot.updateSearchToken('');
  // The store begins with this key, descending, so naming it once more turns the order to
  // ascending.
  hot.updateSort('day30salesNum');
  const sold = hot.dataSource.map(({ day30salesNum }) => day30salesNum);
  expect(sold).toEqual(sold.toSorted((a, b) => a - b));
});

test('a tag in which nothing was found is asked again under other rules', async () => {
  const tags = openTags('11');
  const [, , , unsalable] = tags;
  // This store has to be loaded again after a search, unlike the other three, which filter what
  // they have. Those aren't loaded here at all, so they are still unknown and seenTags drops them.
  unsalable.setSearchToken('no such goods');
  await unsalable.reload();
  expect(unsalable.dataSource).toEqual([]);
  expect(seenTags(tags).map(({ mode }) => mode)).toEqual([unsalable.mode]);
});

test('what is offered to be ordered has its tag in the shops of the page, and is ordered for the own one', async () => {
  const [hot] = openTags('-1');
  await hot.reload();
  const [all, own] = await Promise.all([suggested('-1'), suggested()]);
  const ids = ({ dataSource }: SmartTagPurchaseStore) =>
    new Set(dataSource.map(({ tenantSpuId }) => tenantSpuId));
  const [shown, offered] = [
    new Set(hot.dataSource.map(({ tenantSpuId }) => tenantSpuId)),
    ids(all),
  ];
  // Whatever is offered must also be in the list of the tag for the same shops; the reverse
  // needn't hold, as hot goods may need no order.
  expect([...offered].filter((id) => !shown.has(id))).toEqual([]);
  expect(offered).not.toEqual(ids(own));
});

test('whoever has searched among the goods of a tag is offered what he found', async () => {
  const { code, name } = (await suggested()).dataSource[0];
  const { filterDataSource } = await suggested('11', code);
  expect([...new Set(filterDataSource.map((row) => row.name))]).toEqual([name]);
});

test('what is ticked is ordered as it was typed, also while something else is searched for', async () => {
  const store = await suggested();
  const [first, second] = store.dataSource;
  const before = [first, second].map(stockOf);
  store.updatePurchaseAmount(first, 7);
  store.updatePurchaseAmount(second, 5);
  // The 5 ticked the second row and the 0 unticks it, so one line remains. The search then hides
  // the first row, which must be ordered all the same.
  store.updatePurchaseAmount(second, 0);
  store.updateSearchToken(String(second.code));
  expect(store.formData().jsonParam.details).toEqual([
    expect.objectContaining({ num: 7, money: 7 * (first.purPrice as number) }),
  ]);
  // The answer gets lost, and the user presses again.
  testControl.set('vx-rofa-savePurchaseBillBatch', { drop: 'after', times: 1 });
  // The server has booked the purchase although the call fails. The second press must be
  // recognised as the same one: the stock rises by 7, not by 14.
  await expect(store.savePurchaseBill()).rejects.toThrow();
  await store.savePurchaseBill();
  expect([first, second].map(stockOf)).toEqual([before[0] + 7, before[1]]);
});

test('who lost the answer and went away hears what was ordered, and orders it once', async () => {
  const store = await suggested();
  store.updatePurchaseAmount(store.dataSource[0], 2);
  testControl.set('vx-rofa-savePurchaseOrderBillBatch', { drop: 'after', times: 1 });
  await expect(store.savePurchaseOrder()).rejects.toThrow();
  // A new store, as after leaving the page. It can know of the lost save just by what the device
  // has remembered.
  const later = await suggested();
  await expect(later.checkFormer()).rejects.toThrow('采购订单');
  // Once told, the user isn't told again, so this second call must pass.
  await later.checkFormer();
});

test('changed after a lost answer, an order isn’t placed a second time', async () => {
  const store = await suggested();
  const [row] = store.dataSource;
  // Compared with a value from before, since the test above has left an order in the same shop.
  const open = () => ask('vx-rofa-loadPurOrderBills', {}).sum.diffNum ?? 0;
  const before = open();
  store.updatePurchaseAmount(row, 3);
  testControl.set('vx-rofa-savePurchaseOrderBillBatch', { drop: 'after', times: 1 });
  await expect(store.savePurchaseOrder()).rejects.toThrow();
  store.updatePurchaseAmount(row, 4);
  // The number is now 4, but the order of 3 has arrived. The save is refused, and what is open
  // grows by 3, not by 7.
  await expect(store.savePurchaseOrder()).rejects.toThrow();
  expect(open()).toBe(before + 3);
});

test('what is ordered arrives where it is missing, and isn’t suggested again', async () => {
  const store = await suggested();
  store.ticked.toggleAll(store.dataSource);
  expect(store.ticked.size).toBeGreaterThan(0);
  await store.savePurchaseOrder();
  // Rows without a supplier can't be ticked, so they may still be suggested and are left out of
  // the comparison.
  expect((await suggested()).dataSource.filter((row) => store.hasSupplier(row))).toEqual([]);
  // The other shop still needs its own.
  expect(ask('vx-rofa-fetchSpuReplenishmentList', { tagName: 'hot' }).rows).not.toEqual([]);
});

test('only rows with a supplier are ticked, and only those on show by “all”', async () => {
  const rows = [
    { tenantSpuId: 1, colorId: 1, sizeId: 1, name: 'Coat', replenishNum: 2, suppId: 5 },
    { tenantSpuId: 1, colorId: 1, sizeId: 2, name: 'Coat', replenishNum: 2, suppId: 0 },
    { tenantSpuId: 2, colorId: 1, sizeId: 1, name: 'Shirt', replenishNum: 2, hasSupplier: true },
  ];
  // The second row fails for its supplier 0. The third could be ticked, but the search for coats
  // hides it, so the first remains.
  const store = new SmartTagPurchaseStore(rows);
  store.updateSearchToken('coat');
  store.ticked.toggleAll(store.filterDataSource);
  expect(store.selectedDataSource).toEqual([rows[0]]);
});

test('a row that is set to 0 isn’t ordered and doesn’t count, until it is ticked again', () => {
  const row = { tenantSpuId: 1, colorId: 1, sizeId: 1, replenishNum: 2, suppId: 5 };
  const store = new SmartTagPurchaseStore([row, { ...row, sizeId: 2 }]);
  const { ticked, dataSource } = store;
  ticked.toggleAll(dataSource);
  store.updatePurchaseAmount(dataSource[0], 0);
  expect([ticked.size, store.selectedDataSource]).toEqual([1, [dataSource[1]]]);
  // With one row at 0, the other alone makes up "all". The first call therefore unticks it and the
  // second ticks it again, which leaves one.
  ticked.toggleAll(dataSource);
  ticked.toggleAll(dataSource);
  expect([ticked.size, ticked.hasAll(dataSource)]).toEqual([1, true]);
  // The row stands at 0, so toggle writes the suggested 2 back, and that ticks it.
  store.toggle(dataSource[0]);
  expect([ticked.size, store.numOf(dataSource[0])]).toEqual([2, 2]);
});

test('rates that can’t be are refused, and what is changed is saved', async () => {
  const store = new SmartTagSettingStore();
  await store.load();
  // Each value lies just outside its range: the hot rate goes from 1 to 99, the planned days up to
  // 99, and a popular rate must be at least 21 when the hot one is 20.
  for (const wrong of [{ hotRate: 0 }, { hotRate: 100 }, { popularRate: 20 }, { planDays: 100 }]) {
    expect(() => store.change(wrong)).toThrow();
  }
  expect(store.hasChanges).toBe(false);
  store.change({ hotRate: 60 });
  // A hot rate of 60 would overtake the popular 50, so that one moves along and stays 30 above, as
  // it was with 20 and 50.
  expect(store.rule.popularRate).toBe(90);
  store.change({ hotRate: 30 });
  store.changeDays(45);
  await store.save();
  // A device that hasn't heard of it yet.
  runInAction(() => {
    // Puts an old value on the device, so the 45 expected below must come from the server.
    stores.commonStore.businessParams.unsalable_warning_days = '30';
  });
  const again = new SmartTagSettingStore();
  await again.load();
  expect([again.rule.hotRate, again.unsalableWarningDays, store.hasChanges]).toEqual([
    30,
    45,
    false,
  ]);
});

test('goods without a cost make no purchase for nothing: their supplier’s are opened, the others stay ticked', async () => {
  const store = await suggested();
  const [first] = store.dataSource;
  // Has to be of another supplier, because takeUncosted removes all ticked rows of the one whose
  // cost is missing.
  const other = store.dataSource.find(({ suppId }) => suppId !== first.suppId) as ReplenishRow;
  runInAction(() => {
    // A price of 0 counts as unknown just like a missing one.
    first.purPrice = 0;
  });
  for (const row of [first, other]) store.updatePurchaseAmount(row, 20);
  expect(store.takeUncosted()).toMatchObject({
    main: { compId: first.suppId },
    details: [{ tenantSpuId: first.tenantSpuId, num: 20 }],
  });
  expect(store.selectedDataSource).toEqual([other]);
  // What is left has a price, so nothing more is held back and the rest could be saved.
  expect(store.takeUncosted()).toBeUndefined();
});
