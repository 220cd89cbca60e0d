import dayjs from 'dayjs';
import { runInAction } from 'mobx';
import { beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { insert } from '../../../server/core/records/record';
import type { FilterBarModel } from '../../components/filter/FilterBarModel';
import { RefreshState } from '../../components/list/RefreshState';
import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { followShopClock, leaveShopClock, shopDayText } from '../../core/numbers/DateUtl';
import { stores } from '../../core/stores';
import { DbSyncSvc } from '../../db/DbSyncSvc';
import { GoodsItem } from '../../db/GoodsItem';
import { GoodsSvc } from '../../db/GoodsSvc';
import { SkuQuery } from '../../db/SkuQuery';
import type { Sku } from '../../db/tables/Sku';
import { GoodsApi } from '../../goods/GoodsApi';
import { PurchaseEditorStore } from '../../purchase/PurchaseEditorStore';
import { ApplyGoodsEditStore } from '../../stock/requisition/ApplyGoodsEditStore';
import { TransfersEditorStore } from '../../stock/shopBills/TransfersEditorStore';
import { BillType } from '../BillType';
import { addScannedGoods } from '../editor/addScannedGoods';
import { BillApiSvc } from '../editor/BillApiSvc';
import { StrideShopStockStore } from '../goodsRecords/StrideShopStockStore';
import { BillDetailEditorStore } from '../grid/BillDetailEditorStore';
import { GroupGoodsSelectionStore } from '../grid/GroupGoodsSelectionStore';
import { SaleEditorStore } from '../sale/SaleEditorStore';
import { ask, openTestShop, setParameters } from '../testShop';
import { pricedVariants, priceSpans } from './cells/stylePrices';
import { GoodsAddStore } from './GoodsAddStore';
import type { ExtraQuery } from './GoodsFilterStore';
import { WrGoodsAddStore } from './WrGoodsAddStore';

const customer = { id: 7, name: '王芳' };

let sale: SaleEditorStore;
let styles: GoodsItem[];

const stockIs = (stockNum: number) =>
  vi.spyOn(GoodsApi, 'fetchGoodsInventory').mockImplementation(async (ids) => {
    const items = await Promise.all(ids.map((id) => GoodsSvc.fetchGoodsItemsWithID(id)));
    return Object.fromEntries(items.flat().map(({ key }) => [key, { stockNum }]));
  });

async function openPicker(billType: BillType = BillType.SALE, extra: ExtraQuery = {}) {
  const picker = new GoodsAddStore(billType, extra);
  await picker.reload();
  await vi.waitFor(() => expect(picker.stockOf(picker.dataSource[0])).toBeDefined());
  return picker;
}

function offer(spuList: { spuId: number }[]) {
  const act = { id: 5, actType: 16, actName: '第二件半价', spuRange: 3, spuList };
  runInAction(() => {
    sale.promotions.acts = { ...sale.promotions.acts, fullReduction: [act] };
  });
}

async function listAll(picker: GoodsAddStore) {
  while (!picker.isLoaded) await picker.loadMore();
  return picker.dataSource;
}

beforeAll(async () => {
  sale = await openTestShop();
  await DbSyncSvc.execTask('dres_style_class', true);
  styles = await GoodsSvc.fetchSPUGoodsItemsWithParams({ filterServGoods: false });
});

beforeEach(async () => {
  vi.restoreAllMocks();
  const parameters = { invinout_checknum: '0', sales_use_lastsaleprice: '0' };
  await setParameters({ ...parameters, merge_color_and_size: '0' });
  sale.reset();
  stores.purchaseEditorStore = new PurchaseEditorStore();
});

const priceOf = ({ price1 }: GoodsItem) => price1;
const day = (item: GoodsItem) => dayjs(item.marketDate).format('YYYY-MM-DD');

test.each<[string, (some: GoodsItem) => object, (item: GoodsItem, some: GoodsItem) => boolean]>([
  [
    'everything',
    () => ({ brandId: -1, priceRange: -1, specialPrice: [], marketDate: {} }),
    () => true,
  ],
  ['what has no season', () => ({ season: -99 }), (item) => !item.seasonId],
  [
    'from a price on',
    (some) => ({ priceRange: { min: String(some.price1) } }),
    (item, some) => priceOf(item) >= priceOf(some),
  ],
  [
    'a single price',
    (some) => ({ priceRange: { min: some.price1, max: some.price1 } }),
    (item, some) => priceOf(item) === priceOf(some),
  ],
  [
    'a brand',
    (some) => ({ brandId: String(some.brandId) }),
    (item, some) => item.brandId === some.brandId,
  ],
  [
    'a season and supplier',
    (some) => ({ season: some.seasonId, suppId: some.suppId }),
    (item, some) => item.seasonId === some.seasonId && item.suppId === some.suppId,
  ],
  [
    'one day on the market',
    (some) => ({ marketDate: { start: day(some), end: day(some) } }),
    (item, some) => day(item) === day(some),
  ],
  [
    'half a span of days',
    (some) => ({ marketDate: { start: day(some) } }),
    (item, some) => day(item) >= day(some),
  ],
  ['special offers', () => ({ specialPrice: ['1'] }), (item) => item.isSpecialPrice],
  ['all but special offers', () => ({ specialPrice: ['0'] }), (item) => !item.isSpecialPrice],
])('the panel finds %s', async (_reason, filter, isWanted) => {
  const some = styles[5];
  const picker = await openPicker();
  picker.slideFilterChanged(filter(some));
  await picker.reload();
  const found = new Set((await listAll(picker)).map(({ spuID }) => spuID));
  const wanted = styles.filter((item) => isWanted(item, some)).map(({ spuID }) => spuID);
  expect(wanted.length).toBeGreaterThan(0);
  expect([...found].sort()).toEqual(wanted.sort());
});

test.each([
  ['Honolulu', 'Pacific/Honolulu', 0],
  ['Berlin', 'Europe/Berlin', 0],
  ['Auckland', 'Pacific/Auckland', 0],
  ['a tablet that is three days behind', undefined, 3],
])('seen from %s, goods have come on the shop’s day', async (_where, zone, daysBehind) => {
  const picker = await openPicker();
  const { TZ: home } = process.env;
  const came = day(styles[5]);
  const wanted = styles.filter((item) => day(item) === came).map(({ spuID }) => spuID);
  const now = dayjs().add(daysBehind, 'day').format('YYYY-MM-DD HH:mm:ss');
  onTestFinished(() => {
    process.env.TZ = home;
    leaveShopClock();
  });
  process.env.TZ = zone ?? home;
  followShopClock(now, Date.now());
  expect(shopDayText(Number(styles[5].marketDate))).toBe(came);
  picker.slideFilterChanged({ marketDate: { start: came, end: came } });
  await picker.reload();
  const found = new Set((await listAll(picker)).map(({ spuID }) => spuID));
  expect([...found].sort()).toEqual(wanted.sort());
});

test.each<[string, BillType, object, boolean, string]>([
  [
    'who sells',
    BillType.SALE,
    {},
    true,
    'marketDate brandId suppId season priceRange specialPrice',
  ],
  [
    'who sells goods priced by size',
    BillType.SALE,
    { price_by_sku: '1' },
    true,
    'marketDate brandId suppId season',
  ],
  [
    'who buys without seeing purchase prices',
    BillType.PURCHASE,
    {},
    false,
    'marketDate season specialPrice',
  ],
])(
  'the panel offers to one %s only what may be seen',
  async (_who, billType, params, sees, keys) => {
    await setParameters({ price_by_sku: '0', ...params });
    vi.spyOn(stores.commonStore, 'hasGeneralPermission').mockReturnValue(sees);
    const picker = new GoodsAddStore(billType);
    expect(picker.slideFilterDataSource.map(({ key }) => key).join(' ')).toBe(keys);
    expect(picker.filterDataSource.at(-1)?.dataSource.some(({ key }) => key === 'priceUp')).toBe(
      sees,
    );
    await setParameters({ price_by_sku: '0' });
  },
);

test('by price, special offers stand where their own price puts them', async () => {
  await setParameters({ enable_multiple_stdprice: '1', sales_special_stdprice: '3' });
  const picker = await openPicker();
  picker.filterChanged({ key: 'orderBy', currentSelectedKey: 'priceUp' } as FilterBarModel);
  await picker.reload();
  const listed = await listAll(picker);
  const typeOf = ({ special }: GoodsItem) => (special === 1 ? 3 : sale.goodsPriceType || 1);
  const prices = listed.map((item) => Number(item[`price${typeOf(item)}` as 'price1']));
  expect(new Set(listed.map(({ special }) => special)).size).toBe(2);
  expect(prices).toEqual([...prices].sort((a, b) => a - b));
  await setParameters({ enable_multiple_stdprice: '0', sales_special_stdprice: '' });
});

test('goods are found by letters, class and activity, in the chosen order', async () => {
  const picker = await openPicker();
  // The drop-down may be open before the classes are read.
  const [classFilter] = picker.filterDataSource;
  await picker.loadClasses();
  const [, top] = classFilter.multiStepDataSource ?? [];
  const classIds = [top.parent, ...top.data].map(({ key }) => key);
  const inClass = styles.filter(({ classId }) => classIds.includes(classId));
  const [{ name }] = inClass;
  const choose = (key: string, currentSelectedKey: number | string) =>
    picker.filterChanged({ key, currentSelectedKey, displayName: '' } as FilterBarModel);

  const { listKey } = picker;
  await picker.reload();
  expect(picker.listKey).toBe(listKey);

  choose('class', top.parent.key);
  choose('orderBy', 'priceDown');
  picker.setSearchText(` ${name} `);
  await picker.reload();
  expect(picker.listKey).not.toBe(listKey);
  const prices = (await listAll(picker)).map(priceOf);
  expect(prices).toEqual([...prices].sort((a, b) => b - a));
  expect(new Set(picker.dataSource.map(({ spuID }) => spuID)).size).toBe(
    inClass.filter((item) => item.name === name).length,
  );

  const spuList = [{ spuId: inClass[0].spuID }];
  offer(spuList);
  choose('act', 5);
  await picker.reload();
  expect(picker.allSPUIds).toEqual([inClass[0].spuID]);
});

test('beside its bill the list follows what is chosen there', async () => {
  const picker = new GoodsAddStore(BillType.SALE);
  const transfer = new TransfersEditorStore();
  const beside = new GoodsAddStore(BillType.TRANSFERS, {}, transfer);
  onTestFinished(() => {
    picker.close();
    beside.close();
  });
  await Promise.all([picker.open(), beside.open()]);
  const { allSPUIds } = picker;
  offer([{ spuId: allSPUIds[0] }]);
  const choice = { key: 'act', currentSelectedKey: 5, displayName: '' };
  picker.filterChanged(choice as FilterBarModel);
  await vi.waitFor(() => expect(picker.allSPUIds).toEqual([allSPUIds[0]]));

  // The sale gets another day, and the transfer a shop that doesn't have everything.
  runInAction(() => {
    sale.promotions.end();
    transfer.exchangedStyles = [allSPUIds[1]];
  });
  await vi.waitFor(() => expect(picker.allSPUIds).toEqual(allSPUIds));
  await vi.waitFor(() => expect(beside.allSPUIds).toEqual([allSPUIds[1]]));
});

test('beside a requisition the stock is that of the shop that is asked', async () => {
  const requisition = new ApplyGoodsEditStore();
  const picker = new GoodsAddStore(BillType.APPLY, {}, requisition);
  const [item] = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 1 });
  const { key } = item;
  // The quantities of a style, or of a line, stay open beside the bill while a shop is chosen there.
  const grid = new GroupGoodsSelectionStore(requisition.newStyle(item), requisition);
  await requisition.addDetailItem(item);
  const line = new BillDetailEditorStore(requisition.detailItems[0], requisition);
  onTestFinished(() => {
    picker.close();
    for (const open of [grid, line]) open.removeObs();
  });
  vi.spyOn(StrideShopStockStore, 'showMultiShopStock', 'get').mockReturnValue(true);
  vi.spyOn(GoodsApi, 'fetchGoodsInventory').mockImplementation(async (_ids, shopId) =>
    shopId ? {} : { [key]: { stockNum: 5 } },
  );
  const shown = () => [
    picker.dataSource.map((listed) => picker.stockOf(listed))[0],
    grid.item.goodsItem.stockNum,
    line.item.goodsItem.stockNum,
  ];
  for (const open of [grid, line]) open.addObs();
  await Promise.all([picker.open(), grid.load(), line.load()]);
  await vi.waitFor(() => expect(shown()).toEqual([5, 5, 5]));
  requisition.setShop({ id: 2, name: '万象城店' });
  await vi.waitFor(() => expect(shown()).toEqual([0, 0, 0]));
});

test('counted goods are left out, and whole pages of them are skipped', async () => {
  const listed = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 11 });
  const [kept] = listed;
  const counted = listed
    .filter(({ key }) => key !== kept.key)
    .map(({ spuID, colorID, sizeID }) => ({
      tenantSpuId: spuID,
      colorId: colorID ?? 0,
      sizeId: sizeID,
    }));
  const left = counted.map(({ tenantSpuId }) => tenantSpuId);
  const picker = await openPicker(BillType.SALE, { filterSpuItems: counted });
  expect(picker.skusLeftOut).toBeUndefined();
  picker.setShowNotPlan(true);
  expect(picker.skusLeftOut).toEqual(counted);
  await picker.reload();
  expect(picker.dataSource.map(({ key }) => key)).toEqual([kept.key]);
  await picker.loadMore();
  expect(picker.dataSource.length).toBeGreaterThan(1);

  await setParameters({ merge_color_and_size: '1' });
  await picker.reload();
  expect(picker.allSPUIds.filter((id) => left.includes(id))).toEqual([kept.spuID]);
  await setParameters({ merge_color_and_size: '0' });
});

test('goods say what one piece costs today, and the picked ones what they come to on the bill', async () => {
  const picker = await openPicker();
  const [shirt] = picker.dataSource;
  const listed = vi.spyOn(SaleEditorStore.prototype, 'getPrice').mockReturnValue(59.95);
  sale.updateDiscount(0.9);
  expect(priceSpans(sale, shirt, [])).toEqual({ now: [53.96], listed: [59.95] });
  await picker.toggle(shirt);
  picker.changeNum(shirt, 2);
  expect(picker.pickedMoney).toBe(107.92);
  await picker.commit('browse');
  expect(sale.salesMoney).toBe(107.92);
  await setParameters({ merge_color_and_size: '1' });
  sale.typeDiscount(0.8);
  expect([picker.pickedMoney, sale.shownSums.total]).toEqual([95.92, 95.92]);
  sale.typeDiscount();
  await setParameters({ merge_color_and_size: '0' });
  sale.updateDiscount(1);
  listed.mockRestore();
});

test('beside a bill with an offer stands what the customer pays', async () => {
  await setParameters({ merge_color_and_size: '1' });
  const picker = await openPicker();
  const { unitId, shopId, userId } = stores.commonStore;
  const session = { unitId, shopId, userId, id: '', isBoss: true, origin: '' };
  const execVal = { execType: 22, execOther: [{ num: 40, value: 5 }] };
  const days = { startDate: '2020-01-01 00:00:00', endDate: '2099-12-31 23:59:59' };
  const offer = { shopIds: '-1', actType: 8, spuRange: 1, ruleType: 2, execVal, ...days };
  const { id } = insert('activity', offer, session);
  onTestFinished(() => void ask('vx-act-disable', { id }));
  await sale.promotions.load('fullReduction');
  const [vest] = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 1 });
  await sale.addDetailItem(GoodsItem.copy(vest, { price1: 45 }));
  await sale.promotions.match();
  expect([picker.pickedMoney, sale.shownSums.total]).toEqual([40, 40]);
});

test('who has scrolled on keeps his place while goods are saved at another till', async () => {
  const picker = new GoodsAddStore(BillType.SALE, { goodsSelectionMode: 'SKU' });
  await picker.open();
  await picker.loadMore();
  const shown = picker.dataSource.map(({ key }) => key);
  EventBus.emit(EventTypes.SYNC_GOODS, { spuIds: [] });
  await vi.waitFor(() => expect(picker.page).toBe(0));
  await vi.waitFor(() => expect(picker.page).toBe(2));
  await vi.waitFor(() => expect(picker.refreshState).not.toBe(RefreshState.FooterRefreshing));
  expect(picker.dataSource.map(({ key }) => key)).toEqual(shown);
  await listAll(picker);
  expect(picker.dataSource.length).toBeGreaterThan(shown.length);
  picker.close();
});

test('picked goods wait in the bill until the user is done', async () => {
  const picker = await openPicker();
  const [shirt, other, third] = picker.dataSource;
  await picker.toggle(shirt);
  await picker.toggle(other);
  await picker.addGift(shirt);
  expect([picker.pickedNum, picker.pickedMoney]).toEqual([3, sale.stashedTotalMoney]);
  await picker.toggle(other);
  picker.changeNum(shirt, 2);
  expect(sale.details.size).toBe(0);
  await picker.commit('browse');
  expect(sale.detailItems).toMatchObject([{ num: 2, goodsItem: { key: shirt.key } }]);
  expect(sale.hasGift(shirt)).toBe(true);

  await picker.toggle(third);
  runInAction(() => {
    stores.commonStore.maxCountOfBillCommitDetails = 3;
  });
  await expect(picker.toggle(other)).rejects.toThrow('已超过最大行数3行');
  runInAction(() => {
    stores.commonStore.maxCountOfBillCommitDetails = 1000;
  });
  picker.close();
  expect(sale.unconfirmedDetails.size).toBe(0);
  expect(sale.details.size).toBe(1);
});

test.each<[string, BillType, number, string, number | string]>([
  ['as many as there are', BillType.SALE, 3, '1', 3],
  ['more than there are', BillType.SALE, 4, '1', '库存不足'],
  ['more where nobody checks', BillType.SALE, 4, '0', 4],
  ['returned by the customer', BillType.SALE, -5, '1', -5],
  ['bought', BillType.PURCHASE, 9, '1', 9],
  ['sent back to the supplier', BillType.PURCHASE, -3, '1', -3],
  ['more sent back than there are', BillType.PURCHASE, -5, '1', '库存不足'],
])('with three pieces in stock: %s', async (_reason, billType, num, invinout_checknum, outcome) => {
  await setParameters({ invinout_checknum, inv_check_allownegative: '0' });
  stockIs(3);
  const picker = await openPicker(billType);
  const [shirt] = picker.dataSource;
  await picker.toggle(shirt);
  const change = picker.changeNum(shirt, num);
  if (typeof outcome === 'string') {
    await expect(change).rejects.toThrow(outcome);
    await expect(picker.commit()).rejects.toThrow('库存不足');
  } else await change;
  expect(picker.stashDetails.get(shirt.key)?.num).toBe(typeof outcome === 'string' ? 1 : outcome);
});

test('what goes back to a wholesaler is his, and never becomes a purchase', async () => {
  const purchase = stores.purchaseEditorStore;
  const [first, second] = [...new Set(styles.map(({ suppId }) => suppId))].filter(Boolean);
  const choose = (id: number) => purchase.setSupplier({ id, name: '' });
  purchase.setKind({ isWr: true });
  choose(first);
  const picker = new WrGoodsAddStore(BillType.PURCHASE);
  await picker.open();
  const suppliers = () => [...new Set(picker.dataSource.map(({ suppId }) => suppId))];
  expect(suppliers()).toEqual([first]);
  await picker.toggle(picker.dataSource[0]);

  choose(second);
  await vi.waitFor(() => expect(suppliers()).toEqual([second]));
  expect(picker.pickedNum).toBe(0);
  const [shirt, other] = picker.dataSource;
  await picker.toggle(shirt);
  await picker.toggle(other);
  await picker.changeNum(other, 3);
  await picker.commit();
  const nums = () => purchase.detailItems.map(({ num }) => num).sort();
  expect(nums()).toEqual([-1, -3]);
  const editor = new BillDetailEditorStore(purchase.detailItems[0], purchase);
  await editor.updateNum(4, async () => true);
  await editor.save();
  expect(nums()).toContain(-4);
  expect(purchase.detailItems.every(({ num }) => num < 0)).toBe(true);
  picker.close();
});

test('the stock counts what the bill holds already, and nothing while it is unknown', async () => {
  await setParameters({ invinout_checknum: '1', inv_check_allownegative: '0' });
  const fetch = stockIs(2);
  const picker = await openPicker();
  const [shirt, other] = picker.dataSource;
  await sale.addDetailItem(shirt, 2);
  await expect(picker.toggle(shirt)).rejects.toThrow('库存不足');
  await picker.changeNum(shirt, -1);
  expect(picker.pickedNum).toBe(-1);

  fetch.mockRejectedValue(new Error('网络异常'));
  const offline = new GoodsAddStore(BillType.SALE);
  await offline.reload();
  await offline.toggle(other);
  await offline.changeNum(other, 50);
  expect(offline.stashDetails.get(other.key)?.num).toBe(50);
});

test('goods with a last price wait for it, and another customer has others', async () => {
  await setParameters({ sales_use_lastsaleprice: '1' });
  runInAction(() => {
    sale.customer = customer;
  });
  const fetch = vi.spyOn(BillApiSvc, 'fetchLastPrice').mockRejectedValue(new Error('网络异常'));
  const picker = await openPicker();
  const [shirt] = picker.dataSource.filter(({ isSpecialPrice }) => !isSpecialPrice);
  const priced = (price: number) =>
    fetch.mockResolvedValue({ data: { rows: [{ tenantSpuId: shirt.spuID, price }] } } as never);
  priced(66);
  await expect(picker.toggle(shirt)).rejects.toThrow('正在加载上次价');
  await vi.waitFor(() => expect(picker.lastPriceOf(shirt)).toBe(66));
  await picker.toggle(shirt);
  expect(sale.unConfirmDetailsItems).toMatchObject([{ realPrice: 66 }]);
  picker.drop(shirt);

  fetch.mockResolvedValue({ data: { rows: [] } } as never);
  const opening = picker.open();
  runInAction(() => {
    sale.customer = { id: 8, name: '李娜' };
  });
  expect(picker.lastPriceOf(shirt)).toBeUndefined();
  await opening;
  await vi.waitFor(() => expect(picker.isLastPriceKnown(shirt)).toBe(true));
  await picker.toggle(shirt);
  expect(sale.unConfirmDetailsItems).toMatchObject([{ realPrice: shirt.price1 }]);
  picker.close();

  // No reading that fails for good keeps the shop from selling.
  fetch.mockRejectedValue(new Error('网络异常'));
  const offline = await openPicker();
  await expect(offline.toggle(shirt)).rejects.toThrow('正在加载上次价');
  await vi.waitFor(() => expect(offline.isLastPriceKnown(shirt)).toBe(true));
  await offline.toggle(shirt);
  await offline.commit();
  expect([sale.detailItems.length, sale.formerDeals.areKnown]).toEqual([1, false]);
});

test.each([
  ['a sale', false],
  ['an order', true],
])('goods for %s cost the same whether they are scanned or ticked', async (_bill, isOrder) => {
  await setParameters({ sales_use_lastsaleprice: '1' });
  runInAction(() => {
    Object.assign(sale, { customer, isOrder });
  });
  onTestFinished(() =>
    runInAction(() => {
      sale.isOrder = false;
    }),
  );
  const [shirt, coat] = styles.filter(({ isSpecialPrice }) => !isSpecialPrice);
  const rows = [shirt, coat].map(({ spuID }) => ({ tenantSpuId: spuID, price: 57 }));
  vi.spyOn(BillApiSvc, 'fetchLastPrice').mockResolvedValue({ data: { rows } } as never);
  const [scanned] = await GoodsSvc.fetchGoodsItemsWithID(shirt.spuID);
  await addScannedGoods(sale, scanned, 'add', 'scanner');
  const picker = await openPicker();
  await vi.waitFor(() => expect(picker.lastPriceOf(coat)).toBe(57));
  await picker.toggle(coat);
  await picker.commit();
  expect(sale.detailItems.map(({ realPrice }) => realPrice)).toEqual([57, 57]);
});

test.each([
  ['at the price that was paid for it', undefined, 55],
  ['at the one that was typed while that was asked for', 40, 40],
])('a returned piece goes onto the bill %s', async (_which, typed, price) => {
  await setParameters({ rofa_return_price_mode: '1' });
  const picker = await openPicker();
  const [shirt] = picker.dataSource;
  await picker.toggle(shirt);
  runInAction(() => {
    sale.customer = customer;
  });
  vi.spyOn(BillApiSvc, 'fetchReturnPrice').mockResolvedValue({ data: { val: 55 } } as never);
  picker.changeNum(shirt, -2);
  if (typed) runInAction(() => picker.stashDetails.get(shirt.key)?.agreePrice(typed));
  await picker.commit();
  expect(sale.detailItems).toMatchObject([{ num: -2, realPrice: price }]);
  await setParameters({ rofa_return_price_mode: '0' });
});

test('figures of a former list are dropped, pictures are asked for by the hundred', async () => {
  const picker = await openPicker();
  const answers: (() => void)[] = [];
  vi.spyOn(GoodsApi, 'fetchGoodsInventory').mockImplementation(
    ([id]) =>
      new Promise((resolve) => {
        answers.push(() => resolve({ [`${id}_0_0`]: { stockNum: answers.length } }));
      }),
  );
  const late = picker.loadInventory([1]);
  await picker.reload();
  for (const answer of answers) answer();
  await late;
  expect(picker.inventory.has('1_0_0')).toBe(false);

  const load = vi.spyOn(getUrlFromAllByHeight, 'loadRealImageUrl').mockImplementation(
    async (ids) =>
      ({
        data: Object.fromEntries(ids.split(',').map((id) => [id, { org: [id] }])),
      }) as never,
  );
  const items = Array.from({ length: 250 }, (_, n) =>
    GoodsItem.copy({ spuID: n + 1, tenantSpuId: n + 1, docId: `b${n},a${n}` }),
  );
  runInAction(() => picker.goodsByKey.replace(items.map((item) => [item.key, item])));
  await picker.loadRealImageUrl();
  await picker.loadRealImageUrl();
  expect(load.mock.calls.map(([ids]) => ids.split(',').length)).toEqual([200, 200, 100]);
  expect(picker.realImagesMap.get('250')).toEqual([{ org: ['b249'] }, { org: ['a249'] }]);
});

test.each<['0' | '1']>([['0'], ['1']])(
  'a transfer lists all goods that are in stock and no others (by style: %s)',
  async (merge_color_and_size) => {
    await setParameters({ merge_color_and_size });
    const skus = (await GoodsSvc.fetchGoodsPage({ filterServGoods: true })).items;
    // Of one style a size was sold twice, so that the whole style comes to nothing.
    const [first, second, other] = skus;
    const last = skus.at(-1) as GoodsItem;
    const stock = { [first.key]: 2, [second.key]: -2, [other.key]: 0, [last.key]: 1 };
    const fetch = vi.spyOn(GoodsApi, 'fetchGoodsInventory');
    fetch.mockRejectedValueOnce(new Error('网络异常'));
    fetch.mockImplementation(async (ids) =>
      Object.fromEntries(
        Object.entries(stock)
          .filter(([key]) => ids.map(String).includes(key.split('_')[0]))
          .map(([key, stockNum]) => [key, { stockNum }]),
      ),
    );
    const picker = new GoodsAddStore(BillType.TRANSFERS, {}, new TransfersEditorStore());
    expect(picker.supportsInStockFilter).toBe(true);
    picker.setInStockFilter(true);
    await picker.reload();
    await picker.loadMore();
    expect(picker).toMatchObject({ stockSearchPaused: true, stockSearchError: '网络异常' });
    expect([picker.dataSource, picker.isLoaded]).toEqual([[], false]);

    await picker.continueStockSearch();
    const found = (await listAll(picker)).map(picker.selectionKey);
    expect(found.sort()).toEqual([first, last].map(picker.selectionKey).sort());
    expect(picker).toMatchObject({ stockSearchPaused: false, stockSearchLoading: false });
    await setParameters({ merge_color_and_size: '0' });
  },
);

test('a long search for goods in stock asks before it goes on where it stopped', async () => {
  vi.spyOn(GoodsApi, 'fetchGoodsInventory').mockResolvedValue({});
  const read = vi
    .spyOn(GoodsSvc, 'fetchGoodsPage')
    .mockImplementation(async ({ limit = 0 }) => ({ items: [styles[0]], styleCount: limit }));
  const picker = new GoodsAddStore(BillType.TRANSFERS, {}, new TransfersEditorStore());
  picker.setInStockFilter(true);
  await picker.reload();
  expect(picker).toMatchObject({ stockSearchPaused: true, stockSearchError: '' });
  const stoppedAfter = read.mock.calls.length;
  await picker.loadMore();
  expect(read).toHaveBeenCalledTimes(stoppedAfter);
  await picker.continueStockSearch();
  const offsets = read.mock.calls.map(([{ offset }]) => offset);
  expect(new Set(offsets).size).toBe(2 * stoppedAfter);
});

test.each([
  ['one price for all', [59, 59], [59]],
  ['several', [89, 59, 59, 70], [59, 89]],
  ['none of its own', [], undefined],
])('a style priced by colour and size shows what it costs: %s', async (_case, prices, shown) => {
  const coat = styles.find(({ priceBySku }) => priceBySku) as GoodsItem;
  const skus = prices.map((stdprice1, sizeId) => ({ colorId: 1, sizeId, stdprice1 }));
  vi.spyOn(SkuQuery, 'getSKUItemsWithSPUId').mockResolvedValue(skus as Sku[]);
  const { now, listed } = priceSpans(sale, coat, await pricedVariants(coat));
  expect([now, listed]).toEqual(Array(2).fill(shown ?? [sale.getPrice(coat)]));
});
