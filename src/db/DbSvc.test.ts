import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test, vi } from 'vitest';
import type { CommonStore } from '../core/CommonStore';
import { stores } from '../core/stores';
import { defaultDatabaseDirectory, openDatabaseAsync } from '../platform/nodeSqlite';
import { DbSvc } from './DbSvc';
import { dbConfigure } from './dbConfigure';

const enter = (fields: object) => {
  stores.commonStore = { unitId: 12, shopId: 34, businessParams: {}, ...fields } as CommonStore;
};

test('a file belongs to one unit and shop', () => {
  enter({});
  expect(dbConfigure.dbName).toBe('Quillo-12-34');
  enter({ shopId: 0 });
  expect(() => dbConfigure.dbName).toThrow('dberror: database must init with unitId and shopId!');
});

test.each([
  [undefined, true, true],
  ['', false, false],
  ['0', true, true],
  ['1', false, true],
  ['2', true, false],
])(
  'suppliers with the parameter %j and customers separated %j: %j',
  (text, customers, expected) => {
    enter({ businessParams: { supp_search_diffby_shop: text }, salesDiffClientByinvid: customers });
    expect(dbConfigure.purchaseDiffClientByinvid).toBe(expected);
  },
);

test.each([
  ['first file', 35],
  ['file of the shop that he has changed to', 39],
])('whoever asks before the %s is open is answered once it is', async (_which, shopId) => {
  enter({ shopId });
  await expect(DbSvc.getInstance().query('SELECT id FROM provider', [])).resolves.toEqual([]);
});

test('a file of an earlier version is brought up to date, once', async () => {
  enter({});
  const old = await openDatabaseAsync(dbConfigure.dbName);
  const had = [1616049925340, 1617093465965, 1647221703333, 1676546817987, 1677459871349];
  for (const sql of [
    'CREATE TABLE migrations (id integer PRIMARY KEY AUTOINCREMENT, timestamp bigint, name varchar)',
    ...had.map(
      (time) => `INSERT INTO migrations(timestamp, name) VALUES(${time}, 'update${time}')`,
    ),
    'CREATE TABLE db_sync_schema (unitId integer, shopId integer, "table" varchar, lastSyncTime varchar, PRIMARY KEY(unitId, shopId, "table"))',
    ...['dres_style', 'sc_org_supp', 'hr_staff'].map(
      (table) => `INSERT INTO db_sync_schema VALUES(12, 34, '${table}', '5')`,
    ),
    'CREATE TABLE spu (id integer PRIMARY KEY, code varchar)',
    "INSERT INTO spu VALUES(1, 'A1')",
    'CREATE TABLE provider (id integer PRIMARY KEY)',
    'INSERT INTO provider VALUES(1)',
    'CREATE TABLE peripherals (mac varchar PRIMARY KEY, uuid varchar NOT NULL, name varchar NOT NULL)',
    "INSERT INTO peripherals VALUES('AA', '1', 'scanner')",
  ]) {
    await old.runAsync(sql);
  }
  await old.closeAsync();

  await DbSvc.getInstance().init();
  const { preDB } = DbSvc.getInstance();
  const names = await preDB.query('SELECT name FROM migrations ORDER BY id');
  expect(names.slice(5).map(({ name }: { name: string }) => name)).toEqual([
    'update1684825073453',
    'update1743054991000',
    'update1793577600000',
  ]);
  expect(await preDB.query('SELECT "table" FROM db_sync_schema')).toEqual([{ table: 'hr_staff' }]);
  expect(await preDB.query('SELECT code, gbCode FROM spu')).toEqual([{ code: 'A1', gbCode: null }]);
  expect(await preDB.query('SELECT * FROM provider')).toEqual([]);
  expect(await preDB.query('SELECT mac FROM peripherals')).toEqual([{ mac: 'AA' }]);

  enter({ shopId: 35 });
  await DbSvc.getInstance().init();
  enter({});
  await DbSvc.getInstance().init();
  expect(await DbSvc.getInstance().preDB.query('SELECT name FROM migrations')).toHaveLength(8);
});

test('a file that has lost its content is made and filled anew, and nobody reads SQL', async () => {
  enter({ shopId: 36 });
  stores.userStore = { user: null } as typeof stores.userStore;
  const service = DbSvc.getInstance();
  await service.init();
  service.refill = vi.fn();
  const find = () => service.preDB.query('SELECT * FROM provider');
  expect(await find()).toEqual([]);
  const { source } = service.file;
  await source.query('DROP TABLE provider');
  await source.query('DROP TABLE db_sync_schema');
  await expect(find()).rejects.toThrow('操作失败，请稍后重试');
  await vi.waitFor(async () => expect(await find()).toEqual([]));
  await vi.waitFor(() => expect(service.refill).toHaveBeenCalledOnce());
});

test('a damaged file doesn’t keep a shop from its goods', async () => {
  enter({ shopId: 37 });
  writeFileSync(join(defaultDatabaseDirectory, dbConfigure.dbName), 'x'.repeat(9000));
  const service = DbSvc.getInstance();
  await service.init();
  expect(await service.preDB.query('SELECT * FROM provider')).toEqual([]);
});

test('a file that lacks one table is filled anew from its first row, and one that breaks each time isn’t opened without a pause', async () => {
  enter({ shopId: 38 });
  stores.userStore = { user: null } as typeof stores.userStore;
  vi.useFakeTimers({ toFake: ['Date', 'setTimeout'], now: Date.now() + 120_000 });
  const service = DbSvc.getInstance();
  await service.init();
  const watermarks = () => service.preDB.query('SELECT * FROM db_sync_schema');
  const lose = async () => {
    const { source } = service.file;
    await source.query("INSERT INTO db_sync_schema VALUES(12, 38, 'sc_org_supp', '5')");
    await source.query('DROP TABLE provider');
    await expect(source.query('SELECT * FROM provider')).rejects.toThrow('操作失败，请稍后重试');
  };
  const begun = Date.now();
  const refill = vi.fn(async () => {
    expect(await watermarks()).toEqual([]);
    if (refill.mock.calls.length < 8) await lose();
  });
  service.refill = refill;
  await lose();
  while (refill.mock.calls.length < 8) {
    await new Promise(setImmediate);
    vi.advanceTimersByTime(100);
  }
  expect(Date.now() - begun).toBeGreaterThan(60_000);
  expect(await watermarks()).toEqual([]);
  vi.useRealTimers();
});
