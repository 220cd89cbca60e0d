import { beforeAll, expect, test, vi } from 'vitest';
import { initials } from '../../server/core/places/pinyin';
import type { CommonStore } from '../core/CommonStore';
import { defaultUnit } from '../core/defaultUnit';
import { EventBus } from '../core/events/EventBus';
import { EventTypes } from '../core/events/EventTypes';
import { stores } from '../core/stores';
import { CustomerQuery } from './CustomerQuery';
import { DbSvc } from './DbSvc';
import { DictSvc } from './DictSvc';
import { DictType } from './DictType';
import { GoodsClassQuery } from './GoodsClassQuery';
import type { GoodsItem } from './GoodsItem';
import { GoodsSvc } from './GoodsSvc';
import { ProviderQuery } from './ProviderQuery';
import { StaffQuery } from './StaffQuery';
import { indexRows, saveRows } from './saveRows';
import { syncApi } from './syncApi';
import { syncedTables, type TableType, tableTypes } from './tableTypes';

type Rows = Record<string, unknown>[];

const fill = (type: TableType, rows: Rows) =>
  DbSvc.getInstance().write((db) =>
    saveRows(
      db,
      syncedTables[type] as never,
      rows.map((row) => ({ unitId: 1, shopId: 2, flag: 1, ...row })),
    ),
  );

const entries = (typeId: number, list: Record<number, object>) =>
  Object.entries(list).map(([code, fields], index) => ({
    id: typeId * 100 + Number(code),
    typeId,
    codeValue: Number(code),
    codeName: `${typeId}-${code}`,
    showOrder: index,
    ...fields,
  }));

beforeAll(async () => {
  stores.commonStore = { unitId: 1, shopId: 2, businessParams: {} } as CommonStore;
  defaultUnit.name = '件';
  await DbSvc.getInstance().init();
  // All of it has come from the server before.
  for (const table of tableTypes) {
    await DbSvc.getInstance().query("INSERT INTO db_sync_schema VALUES (1, 2, ?, '1')", [table]);
  }
  const style = { colorIds: '2,1', sizeIds: '7,8', unit: 5, classId: 11, stdprice1: 10 };
  await fill('dres_style', [
    {
      id: 1,
      tenantSpuId: 1,
      code: 'A1',
      name: '100%棉T恤',
      codepy: 'mtx',
      ...style,
      gbCode: '6901',
    },
    {
      id: 2,
      tenantSpuId: 2,
      code: 'A2',
      name: '长裙',
      ...style,
      sizeIds: '',
      classId: 12,
      unit: 0,
    },
    { id: 3, tenantSpuId: 3, code: 'A3', name: '围巾', ...style, colorIds: '', gbCode: '6903' },
    { id: 4, tenantSpuId: 4, code: 'A4', name: '大衣', ...style, priceBySku: 1, special: 1 },
    { id: 5, tenantSpuId: 5, code: 'A5', name: '旧款', ...style, flag: 0 },
    { id: 6, tenantSpuId: 6, code: 'A6', name: '改裤长', ...style, servFlag: 1 },
  ]);
  await fill('sc_dict', [
    ...entries(DictType.color, {
      1: { codeName: '红' },
      2: { props: '{' },
      3: { props: '{"type":"js"}' },
    }),
    ...entries(DictType.size, { 7: {}, 8: {} }),
    ...entries(DictType.unit, { 5: { codeName: '条' } }),
    ...entries(DictType.brand, { 3: {}, 7: {}, 8: { flag: 0 }, 9: {} }),
  ]);
  await fill('dres_shop_sku', [
    { id: 1, tenantSpuId: 4, colorId: 1, sizeId: 8, stdprice1: 30 },
    { id: 2, tenantSpuId: 4, colorId: 99, sizeId: 7, stdprice1: 40 },
  ]);
  await fill('dres_style_detail', [
    { id: 1, tenantSpuId: 1, colorId: 1, sizeId: 7, barcode: '690012345678' },
    { id: 2, tenantSpuId: 4, colorId: 1, sizeId: 8, barcode: '4008' },
    { id: 3, tenantSpuId: 5, colorId: 1, sizeId: 7, barcode: '5007' },
    { id: 4, tenantSpuId: 5, colorId: 1, sizeId: 7, barcode: '4009' },
    { id: 5, tenantSpuId: 1, colorId: 2, sizeId: 7, barcode: '4009' },
    { id: 6, tenantSpuId: 1, colorId: 2, sizeId: 8, barcode: '' },
    { id: 7, tenantSpuId: 3, colorId: 1, sizeId: 7, barcode: '' },
    { id: 8, tenantSpuId: 5, colorId: 1, sizeId: 8, barcode: '4010' },
    { id: 9, tenantSpuId: 4, colorId: 1, sizeId: 7, barcode: '4010', flag: 0 },
  ]);
  await fill('dres_style_class', [
    { id: 11, name: '上衣' },
    { id: 12, name: '裙', parentId: 11 },
    { id: 13, name: '长裙', parentId: 12 },
    { id: 14, name: '吊带长裙', parentId: 13, showOrder: 1 },
  ]);
});

const keys = (items: GoodsItem[]) => items.map((item) => item.key);

test('a style gives its colours and sizes in the order of the dictionary', async () => {
  const items = await GoodsSvc.fetchGoodsItemsWithParams({ getBarcode: true });
  expect(keys(items)).toEqual(['4_1_8', '2_1_0', '2_2_0', '1_1_7', '1_1_8', '1_2_7', '1_2_8']);
  expect(items[0]).toMatchObject({ skuItem: { stdprice1: 30 }, isSpecialPrice: true });
  expect(items[1]).toMatchObject({ unitName: '件', sizeName: undefined });
  expect(items[3]).toMatchObject({ barcode: '690012345678', unitName: '条', colorName: '红' });
});

test.each([
  ['text in a name', { filterStr: '长' }, ['A2']],
  ['a percent sign stands for itself', { filterStr: '0%棉' }, ['A1']],
  ['no sign stands for any other', { filterStr: 'A_' }, []],
  ['pinyin', { filterStr: 'MTX' }, ['A1']],
  ['words in any order', { filterStr: '恤 a1 ' }, ['A1']],
  ['a class with those below it', { classID: 11 }, ['A4', 'A3', 'A2', 'A1']],
  ['a class at the bottom', { classID: '12' }, ['A2']],
  ['a class among accepted ones', { classID: 12, extraQueryData: { classId: [11, 12] } }, ['A2']],
  ['accepted values', { extraQueryData: { classId: [12], season: [], isMoveGoods: true } }, ['A2']],
  ['only declared columns', { extraQueryData: { 'id) OR (1': [1] }, spuIds: [1] }, ['A1']],
  ['services where they are wanted', { filterServGoods: false, limit: 1 }, ['A6']],
  [
    'the order and conditions of the caller',
    {
      orderBy: { props: 'code', order: 'ASC' } as const,
      brackets: { where: 'spu.special = :s OR spu.id = :i', parameters: { s: 1, i: 2 } },
      spuIds: [1, 2, 4],
    },
    ['A2', 'A4'],
  ],
])('styles are found by %s', async (_reason, filter, codes) => {
  const items = await GoodsSvc.fetchSPUGoodsItemsWithParams(filter);
  expect(items.map((item) => item.code)).toEqual(codes);
});

test.each([
  ['the whole code', '4008', [], '4_1_8', '4008'],
  ['a leading 0 before 12 digits', '0690012345678', [], '1_1_7', '690012345678'],
  ['the first trim length that fits', '400812', [4, 2], '4_1_8', '400812'],
  ['an enabled style before a disabled one', '4009', [], '1_2_7', '4009'],
  ['it also where its size is off the card', '4010', [], '4_1_7', '4010'],
  ['the national code of goods in one colour and size', '6903', [], '3_1_7', '6903'],
  ['nothing by one of goods in several', '6901', [], undefined, undefined],
  ['nothing for a disabled style', '5007', [], undefined, undefined],
  ['nothing when all of the code is cut off', '99', [2, 3], undefined, undefined],
  ['nothing without a code', '', [2], undefined, undefined],
])('a scan finds %s', async (_reason, code, trimLengths, key, barcode) => {
  const item = await GoodsSvc.fetchGoodsItemWithBarcode(code, trimLengths);
  expect([item?.key, item?.barcode]).toEqual([key, barcode]);
});

test('bill lines get their goods in order; what is missing is fetched once', async () => {
  const sync = vi.spyOn(syncApi, 'sync').mockImplementation(async ({ table }) => {
    const rows = table === 'sc_dict' ? entries(DictType.color, { 4: { codeName: '蓝' } }) : [];
    const data = { rows: rows.map((row) => ({ ...row, unitId: 1, flag: 1 })), more: false };
    return { data: { ...data, lastSyncTime: '1' } };
  });
  const lines = [
    { tenantSpuId: 1, colorId: 2, sizeId: 7, unit: 5 },
    { tenantSpuId: '1', colorId: '1', sizeId: 0, unit: null },
  ];
  expect(keys(await GoodsSvc.batchFetchGoodsItem(lines))).toEqual(['1_2_7', '1_1_0']);
  expect(sync).not.toHaveBeenCalled();

  const more = [...lines, { tenantSpuId: 77, colorId: 4, sizeId: 8 }];
  const items = await GoodsSvc.batchFetchGoodsItem(more);
  expect(keys(items)).toEqual(['1_2_7', '1_1_0', '77_4_8']);
  expect(items[2]).toMatchObject({ colorName: '蓝', unitName: '件' });
  expect(sync).toHaveBeenCalledTimes(4);
});

test('the colour list is read anew after a change, also when that comes while it is read', async () => {
  const red = async () =>
    (await DictSvc.getAllColorItemsWithCache()).find(({ codeValue }) => codeValue === 1)?.codeName;
  const rename = (codeName: string) =>
    fill('sc_dict', entries(DictType.color, { 1: { codeName } }));
  expect(await red()).toBe('红');
  await rename('大红');
  expect(await red()).toBe('红');
  EventBus.emit(EventTypes.SYNC_COLOR);
  const reading = red();
  await rename('朱红');
  EventBus.emit(EventTypes.SYNC_COLOR);
  await reading;
  expect(await red()).toBe('朱红');
  expect(await GoodsSvc.getNoColorItem()).toMatchObject({ codeValue: 3 });
  expect(await GoodsSvc.getNoSizeItem()).toEqual({});

  Object.assign(stores.commonStore, { unitId: 9 });
  const other = DictSvc.getAllColorItemsWithCache();
  Object.assign(stores.commonStore, { unitId: 1 });
  await other.catch(() => undefined);
  expect(await red()).toBe('朱红');
});

test.each([
  ['enabled ones in their order', {}, [3, 7, 9]],
  ['by codes', { IDs: '9,8,x' }, [9]],
  ['disabled ones too', { all: true, IDs: '8' }, [8]],
  ['a page', { limit: 1, offset: 1 }, [7]],
  ['descending', { orderBy: 'codeName', isDesc: true }, [9, 7, 3]],
  ['only by declared columns', { orderBy: 'id; DROP TABLE all_dict' }, [3, 7, 9]],
])('dictionary entries: %s', async (_reason, options, codes) => {
  const found = await DictSvc.getItems('brand', options);
  expect(found.map((entry) => entry.codeValue)).toEqual(codes);
});

test('goods of a class that was stopped are found with those of the class above', async () => {
  const skirts = { id: 12, name: '裙', parentId: 11 };
  await fill('dres_style_class', [{ ...skirts, flag: 0 }]);
  const found = await GoodsSvc.fetchGoodsItemsWithParams({ classID: 11 });
  await fill('dres_style_class', [skirts]);
  expect(keys(found)).toContain('2_1_0');
});

test('a class has its children and grandchildren', async () => {
  expect(await GoodsClassQuery.getChildClassIDs(11)).toEqual([13, 12]);
  expect(await GoodsClassQuery.getGoodsClassItems('吊带')).toMatchObject([
    { id: 14, parent: { id: 13 } },
  ]);
});

test('parties and staff are found in their shop, the last changed first', async () => {
  const people = [
    { id: 1, updatedDate: 5 },
    { id: 2, updatedDate: 5 },
    { id: 3, updatedDate: 9, shopId: 3 },
    { id: 4, updatedDate: 9, flag: 0 },
  ];
  const named = people.map((row) => ({ ...row, name: `李"${row.id}`, userName: `李"${row.id}` }));
  for (const type of ['sc_user_cust', 'sc_org_supp', 'hr_staff'] as const) await fill(type, named);
  const ids = async (found: Promise<{ id: number }[]>) => (await found).map(({ id }) => id);
  expect(await ids(CustomerQuery.getCustomerItems())).toEqual([3, 2, 1]);
  expect(await ids(CustomerQuery.getCustomerItems('"李"', 2, 1, true))).toEqual([3, 2]);
  expect(await CustomerQuery.getCustomerCount()).toBe(3);
  Object.assign(stores.commonStore, { businessParams: { supp_search_diffby_shop: '1' } });
  expect(await ids(ProviderQuery.getProviderItems())).toEqual([2, 1]);
  expect(await ids(StaffQuery.getStaffItems('李"'))).toEqual([2, 1]);
  expect(await ids(StaffQuery.getStaffItems('', false, 1))).toEqual([3]);
  // Old bills name who has left, too.
  expect(await ids(StaffQuery.getFormerToo('李"'))).toEqual([3, 2, 1, 4]);
});

test.each([
  ['small letters, where the name has capitals', 'мария ива', 'Мария Иванова'],
  ['capitals, where it has none', 'МАРИЯ', 'Мария Иванова'],
  ['no accents', 'jose', 'José Núñez'],
  ['the other kana', 'ごーるど', 'ゴールド'],
  ['the last name first, with a blank behind', 'byrne niamh ', 'Niamh Byrne'],
  ['a number as people say it', '085 777 1234', 'Niamh Byrne'],
  ['the beginning of a remark', 'скидка', 'José Núñez'],
])('a customer is found by %s', async (_reason, typed, name) => {
  const people = [
    { userName: 'Мария Иванова' },
    { userName: 'José Núñez', rem: 'Скидка 10 %' },
    { userName: 'ゴールド' },
    { userName: 'Niamh Byrne', mobile: '0857771234' },
  ];
  const rows = people.map((one, at) => ({ ...one, id: 90 + at, namePy: initials(one.userName) }));
  await fill('sc_user_cust', rows);
  const found = await CustomerQuery.getCustomerItems(typed);
  expect(found.map(({ userName }) => userName)).toEqual([name]);
});

test('a code that no goods have is looked up, not compared with every colour and size', async () => {
  const db = DbSvc.getInstance();
  await db.write((tables) => indexRows(tables, syncedTables.dres_style_detail));
  const query = vi.spyOn(db, 'query');
  expect(await GoodsSvc.fetchGoodsItemWithBarcode('0000000000017')).toBeUndefined();
  const asked = [...query.mock.calls];
  query.mockRestore();
  const steps = await Promise.all(
    asked.map(([sql, values]) => db.query(`EXPLAIN QUERY PLAN ${sql}`, values)),
  );
  expect(asked.length).toBeGreaterThan(0);
  expect(steps.flat().filter(({ detail }) => String(detail).startsWith('SCAN detail'))).toEqual([]);
});
