/*
 * Runs the statistics stores against the server code of a test shop, and checks what they ask for
 * and what they make of the answers. The set-up opens the shop, names two shops and picks the
 * goods that most tests share. Expected figures come from asking the server directly, and the
 * recorded calls show which requests went out. The last test signs in as someone with fewer
 * rights, so tests that need the full ones must stand before it.
 */
import { beforeAll, expect, test } from 'vitest';
import { testControl } from '../../../server/core/testControl';
import type { Sku } from '../../../server/stock/openGoods';
import { localAdapter } from '../../../server/testShop';
import { ask, openTestShop, openTestShopAs } from '../../bill/testShop';
import type { ListParams } from '../../components/list/ListBaseStore';
import { LocalEventKeys, LocalSettings } from '../../core/parameters/LocalSettings';
import { stores } from '../../core/stores';
import { NetClient } from '../../net/NetClient';
import {
  GoodsStatisticalDetailsStore,
  type StatisticalExtInfo,
} from './GoodsStatisticalDetailsStore';
import { GoodsStatisticalStore } from './GoodsStatisticalStore';
import { StockLayout } from './StockLayout';
import type { RecordFigure } from './statisticalRows';
import { statisticalTiles } from './statisticalTiles';
import {
  type GoodsStatisticalItemModel,
  StatisticalSubType,
  StatisticalType,
} from './statisticalTypes';

const { SALE, PURCHASE, INV, CUSTOMER, TRANSFERS, PROFITS } = StatisticalType;
const { SALE_RETURN, PURCHASE_RETURN, TRANSFERS_IN, TRANSFERS_OUT } = StatisticalSubType;

/**
 * What the route parameters of a cell must hold for its records to be opened.
 */
type OpenedRecords = Pick<GoodsStatisticalDetailsStore, 'subType' | 'extInfo'>;

/** The goods that sold most. */
let tenantSpuId: number;

beforeAll(async () => {
  await openTestShop();
  testControl.start(true);
  NetClient.setRequestConfig({ adapter: localAdapter });
  // Two are the fewest for which shopFilterItem gives a filter at all; 12 is the shop that the
  // cases below open with.
  stores.commonStore.shops = [11, 12].map((id) => ({ id, name: `店${id}` })) as never;
  [{ id: tenantSpuId }] = ask('vx-rofa-fetchSmartTagGoods', { tagName: 'hot' }).rows;
});

type Opening = [StatisticalType, StatisticalSubType?, Partial<StatisticalExtInfo>?];

/**
 * What a case gives is spread last and replaces the default whole: with { default: {} } no shop is
 * left, not shop 12.
 */
const open = ([type, subType, info]: Opening) =>
  new GoodsStatisticalDetailsStore(type, subType, {
    tenantSpuId,
    default: { shopId: '12' },
    ...info,
  });

const OF_SKU: Opening = [SALE, undefined, { colorId: 1, sizeId: 2 }];

// Each case gives the end of the method's name and what is expected beside tenantSpuId. For all
// shops, "-1", no shopId may be sent.
test.each<[reason: string, Opening, method: string, jsonParam: ListParams]>([
  ['stock', [INV], 'InvFlow', { shopId: '12' }],
  ['sales', [SALE], 'SaleDetail', { shopId: '12' }],
  ['returns', [SALE, SALE_RETURN], 'SaleBackDetail', { shopId: '12' }],
  ['purchases', [PURCHASE], 'PurDetail', { shopId: '12' }],
  ['what was sent back', [PURCHASE, PURCHASE_RETURN], 'PurBackDetail', { shopId: '12' }],
  ['all shops', [TRANSFERS, TRANSFERS_OUT, { default: { shopId: '-1' } }], 'MoveOutDetails', {}],
  ['what came in', [TRANSFERS, TRANSFERS_IN], 'MoveInDetails', { shopId: '12' }],
  ['a customer', [CUSTOMER, undefined, { default: {}, compId: 7 }], 'CustDetails', { compId: 7 }],
  ['a colour and size', OF_SKU, 'SaleDetail', { shopId: '12', colorId: 1, sizeId: 2 }],
])('the records of %s are asked for', async (_reason, opening, method, jsonParam) => {
  await open(opening).reload();
  // The last call recorded is the one just made. Its jsonParam travels as text and has to be
  // parsed before it can be compared.
  const { jsonParam: sent } = testControl.calls(`vx-dres-loadGoodsStatistical${method}`).at(-1) as {
    jsonParam: string;
  };
  // The whole object is compared, so a parameter too many fails just as a missing one does.
  expect(JSON.parse(sent)).toEqual({ tenantSpuId, ...jsonParam });
});

test('profits have no records, and say so', async () => {
  await expect(open([PROFITS]).reload()).rejects.toThrow('没有明细');
});

test('all shops, chosen after one was pressed, are all', async () => {
  const store = open([SALE]);
  const [shop] = store.filterDataSource;
  expect(shop.displayName).toBe('店12');
  // The choice in the filter must win over shop 12, with which the store was opened.
  shop.currentSelectedKey = '-1';
  expect(store.formData().jsonParam).toEqual({ tenantSpuId });
});

/** The number that stands in a place of each row, and where each leads. */
const cells = (groups: readonly GoodsStatisticalItemModel[], place: number) =>
  groups.flatMap(({ items }) => items.map((row) => row.items[place]));

test('each number of a list leads to the records that it is made of', async () => {
  const store = new GoodsStatisticalStore(tenantSpuId);
  await store.reload();
  // Follows the cells at one place in the first three rows: loads all the records that each leads
  // to, adds up one field of them and expects the number that was drawn. Place 0 is the name of
  // the size, so numbers start at 1.
  const sold = async (type: StatisticalType, place: number, field: RecordFigure) => {
    store.openList(type);
    await store.show();
    for (const { value, routerParams } of cells(store.dataSource, place).slice(0, 3)) {
      const { subType, extInfo } = routerParams as OpenedRecords;
      const records = new GoodsStatisticalDetailsStore(type, subType, extInfo);
      // Small pages make it likelier that loadMore has work to do.
      records.pageSize = 5;
      await records.reload();
      // Fewer than five records are right only at the end of the list.
      expect(records.isNoMoreData || records.dataSource.length >= 5).toBe(true);
      while (!records.isNoMoreData) await records.loadMore();
      const sum = records.dataSource.reduce((all, { orgData }) => all + (orgData[field] ?? 0), 0);
      // parseFloat stops at the slash: of "12/340" it reads the 12 pieces and leaves out the
      // money.
      expect(sum).toBe(Number.parseFloat(value));
    }
  };
  await sold(INV, 1, 'num');
  await sold(SALE, 1, 'salesNum');
  await sold(SALE, 2, 'backNum');
  await sold(PURCHASE, 1, 'purNum');
});

test('the tiles leave out pieces that came back or were sent back, as lists of goods do', async () => {
  const sums = (method: string, id: number) => {
    const rows: Record<string, number>[] = ask(method, { tenantSpuId: id }).rows;
    const sumOf = (field: string) => rows.reduce((sum, row) => sum + row[field], 0);
    return { back: sumOf('backNum'), bought: sumOf('purNum') };
  };
  const styles: { id: number }[] = ask('vx-rofa-fetchSmartTagGoods', { tagName: 'hot' }).rows;
  // A style with returns is looked for so that more than the plain case is tried; if there is
  // none, the first style is simply tested twice.
  const returned = styles.find(({ id }) => sums('vx-dres-loadGoodsStatisticalSale', id).back > 0);
  for (const { id } of [styles[0], returned ?? styles[0]]) {
    const [{ salesNumAllShop }] = ask('vx-dres-spu-list', { tenantSpuIds: id }).rows;
    const { back, bought } = sums('vx-dres-loadGoodsStatisticalPur', id);
    const store = new GoodsStatisticalStore(id);
    await store.reload();
    // With 10 pieces bought and 3 sent back, the tile must say 7. The pieces sold must be those
    // that the list of goods gives.
    expect(store.tileSums).toMatchObject({ salesNum: salesNumAllShop, purNum: bought - back });
  }
});

test('the records of sales come to the money that was sold for', () => {
  const { rows } = ask('vx-dres-loadGoodsStatisticalSale', { tenantSpuId });
  const recorded = rows.map(({ colorId, sizeId }: Sku) =>
    ask('vx-dres-loadGoodsStatisticalSaleDetail', { tenantSpuId, colorId, sizeId, pageSize: 0 })
      .rows.reduce(
        (sum: number, { price, salesNum }: Record<'price' | 'salesNum', number>) =>
          sum + price * salesNum,
        0,
      )
      .toFixed(0),
  );
  // Both sides are rounded to whole units, since adding up prices times pieces can differ from the
  // sum in the last decimals.
  expect(recorded).toEqual(
    rows.map(({ salesMoney }: { salesMoney: number }) => salesMoney.toFixed(0)),
  );
});

test('another list empties the rows, and a late answer of the former one stays away', async () => {
  const store = new GoodsStatisticalStore(tenantSpuId);
  await store.reload();
  store.openList(SALE);
  // Only the next request for sales is held back, so the customers, though asked for later, answer
  // first.
  testControl.set('vx-dres-loadGoodsStatisticalSale', { delayMs: 200, times: 1 });
  const late = store.show();
  store.openList(CUSTOMER);
  // Empty before any answer is there, as openList itself clears the rows.
  expect(store.dataSource).toEqual([]);
  await store.show();
  const customers = store.dataSource;
  // Without waiting for the late answer, the comparison below would prove nothing.
  await late;
  expect(store.dataSource).toEqual(customers);
  expect(customers.length).toBeGreaterThan(0);
});

test('what is sold elsewhere leaves no row out of a list that was scrolled down', async () => {
  const store = new GoodsStatisticalStore(tenantSpuId);
  store.openList(CUSTOMER);
  // Two loads of two make four rows; the reload must bring back all four in their order, not just
  // the first page.
  store.pageSize = 2;
  await store.show();
  await store.loadMore();
  const ids = () => [...store.rowsByKey.keys()];
  const shown = ids();
  expect(shown).toHaveLength(4);
  await store.reload();
  expect(ids()).toEqual(shown);
});

test('a list is shown again without a request within a minute, but a pull asks', async () => {
  const store = new GoodsStatisticalStore(tenantSpuId);
  // Stock is the first tile and so the list that a new store opens with; that is why its calls are
  // counted.
  const asked = () => testControl.calls('vx-dres-loadGoodsStatisticalInv').length;
  await store.reload();
  const first = asked();
  await store.show();
  expect(asked()).toBe(first);
  // The minute is not over, but reload drops the cached answers first, so exactly one more request
  // goes out.
  await store.reload();
  expect(asked()).toBe(first + 1);
});

test('the way in which stock is laid out stays, where the device should remember it', async () => {
  const { rememberGoodsStatInvPresentationMode: remembers } = LocalEventKeys;
  const isInHead = () => new StockLayout().sizesInHead;
  // Nothing is written while the setting is off, so the next layout starts with sizes in rows
  // again.
  new StockLayout().toggle();
  expect(isInHead()).toBe(false);
  await LocalSettings.setLocalSettingByKey(remembers, '1');
  new StockLayout().toggle();
  expect(isInHead()).toBe(true);
  // Put back for the tests that follow; a mode that was kept has no effect while this is off.
  await LocalSettings.setLocalSettingByKey(remembers, '0');
});

test('staff see the tiles that their position opens', async () => {
  expect(statisticalTiles().map(({ type }) => type)).toEqual([
    INV,
    SALE,
    PURCHASE,
    CUSTOMER,
    TRANSFERS,
    PROFITS,
  ]);
  await openTestShopAs('13800000005');
  expect(statisticalTiles()).toEqual([]);
});
