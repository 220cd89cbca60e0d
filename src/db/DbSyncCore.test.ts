import { copyFileSync } from 'node:fs';
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { closeDb, openDb } from '../../server/core/records/db';
import { insert, records, update } from '../../server/core/records/record';
import { copyDemoShop } from '../../server/demo/demoShop';
import { demoLogins } from '../../server/demo/seed';
import type { CommonStore } from '../core/CommonStore';
import { EventBus } from '../core/events/EventBus';
import { EventTypes } from '../core/events/EventTypes';
import { loadAgain } from '../core/loading/loadAgain';
import { stores } from '../core/stores';
import type { LoginRecord } from '../net/LoginRecord';
import { NetClient } from '../net/NetClient';
import { NetErrorType } from '../net/NetErrorType';
import { connectTestServer } from '../net/testServer';
import { UserStore } from '../net/UserStore';
import { copied } from './copied';
import { DbSvc } from './DbSvc';
import { DbSyncCore } from './DbSyncCore';
import { DbSyncSvc } from './DbSyncSvc';
import { dbConfigure } from './dbConfigure';
import { syncApi } from './syncApi';
import { Customer } from './tables/Customer';
import type { AnyTable } from './tables/defineTable';
import { Sku } from './tables/Sku';
import { Spu } from './tables/Spu';
import { Staff } from './tables/Staff';
import { syncedTables, type TableType, tableTypes } from './tableTypes';

const { sync } = syncApi;
const shopFile = copyDemoShop(String(process.env.TEST_SHOPS));
const boss = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

const enterShop = (shopId: number) => {
  stores.commonStore = { unitId: 1, shopId, businessParams: {} } as CommonStore;
};

const local = () => DbSvc.getInstance().preDB;
/** Deleted records stay in tables that know their state. */
async function localCount(type: TableType) {
  const { tableName, columns } = syncedTables[type];
  const [{ count }] = await local().query(
    `SELECT COUNT(*) AS count FROM ${tableName} ${'flag' in columns ? 'WHERE flag <> -1' : ''}`,
  );
  return count;
}
const find = async ({ tableName }: AnyTable, id: number) =>
  (await local().query(`SELECT * FROM ${tableName} WHERE id = ?`, [id])).at(0);
const serverCount = (type: TableType) => records(type, {}, boss).length;

beforeAll(async () => {
  openDb(shopFile);
  connectTestServer();
  stores.userStore = new UserStore();
  const [{ account, password }] = demoLogins;
  const { data } = await NetClient.post<LoginRecord>('/api.do', {
    apiKey: 'vx-mdm-rofa-loginByPassword',
    mobile: account,
    password,
    unitId: 1,
  });
  NetClient.setCommonParams({ sessionId: data.sessionId });
  dbConfigure.dataSyncRows = 500;
});

afterEach(() => void vi.restoreAllMocks());

test('the first run brings all tables at once, later ones only what changed', async () => {
  enterShop(11);
  await DbSyncCore.configureDB();
  expect(await DbSyncCore.isWholeSync()).toBe(true);
  await DbSyncCore.syncData();
  expect(await DbSyncCore.isWholeSync()).toBe(false);
  for (const type of tableTypes) {
    expect([type, await localCount(type)]).toEqual([type, serverCount(type)]);
    expect(await DbSyncCore.syncDataWithType(type)).toBe(0);
  }

  const [style] = records('dres_style', {}, boss);
  const [price] = records('dres_shop_sku', {}, boss);
  const [customer] = records('sc_user_cust', {}, boss);
  update('dres_style', style.id, { stdprice1: 88.8 }, boss);
  update('dres_shop_sku', price.id, { flag: -1 }, boss);
  update('sc_user_cust', customer.id, { flag: 0 }, boss);
  const staff = insert('hr_staff', { userName: null, mobile: undefined, code: 7 }, boss);
  const heard = vi.fn();
  EventBus.on(EventTypes.SYNC_GOODS, heard);
  const changed: TableType[] = ['dres_style', 'dres_shop_sku', 'sc_user_cust', 'hr_staff'];
  for (const type of changed) expect(await DbSyncCore.syncDataWithType(type)).toBe(1);
  expect(heard.mock.calls).toEqual([[{ spuIds: [style.id] }], [{ spuIds: [price.tenantSpuId] }]]);
  expect(await find(Spu, style.id)).toMatchObject({ stdprice1: 88.8 });
  expect(await find(Sku, price.id)).toBeUndefined();
  expect(await find(Customer, customer.id)).toMatchObject({ flag: 0 });
  expect(await find(Staff, staff.id)).toMatchObject({ userName: '', mobile: '', code: '7' });
});

test('after a broken connection the next run completes the table', async () => {
  vi.spyOn(syncApi, 'sync').mockImplementationOnce(sync).mockRejectedValueOnce(new Error('gone'));
  await expect(DbSyncCore.syncDataWithTypes(['dres_style_detail'], true)).rejects.toThrow(
    '货品明细数据同步失败，网络恢复后会自动重试',
  );
  expect(await localCount('dres_style_detail')).toBe(500);
  expect(await DbSyncCore.isWholeSync()).toBe(true);
  const asked = vi.spyOn(syncApi, 'sync').mockClear();
  await loadAgain();
  expect(asked.mock.calls[0][0].lastSyncTime).toMatch(/:\d+$/);
  expect(await DbSyncCore.isWholeSync()).toBe(false);
  expect(await localCount('dres_style_detail')).toBe(serverCount('dres_style_detail'));
  expect(await DbSyncSvc.execTask('dres_style_detail')).toBe(0);
});

test('a screen that needs a table whose run failed gets it', async () => {
  vi.spyOn(syncApi, 'sync').mockRejectedValueOnce(new Error('gone'));
  await expect(DbSyncCore.syncDataWithType('hr_staff')).rejects.toThrow('gone');
  const staff = insert('hr_staff', { userName: '新店员' }, boss);
  expect(await DbSyncSvc.execTasks(['hr_staff'])).toBe(1);
  expect(await find(Staff, staff.id)).toBeDefined();
});

test('a table keeps its rows until those that replace them are there', async () => {
  const count = await localCount('hr_staff');
  vi.spyOn(syncApi, 'sync').mockRejectedValueOnce(new Error('gone'));
  await expect(DbSyncCore.syncDataWithType('hr_staff', true)).rejects.toThrow('gone');
  expect(await localCount('hr_staff')).toBe(count);
  expect(await DbSyncCore.syncDataWithType('hr_staff')).toBe(count);
});

test('a copy that could not be made is no "nothing": its rows are brought first', async () => {
  const read = () => local().query('SELECT * FROM staff');
  const all = await read();
  await local().query('DELETE FROM staff');
  expect(await copied('hr_staff', read)).toEqual([]);
  const gone = new Error('gone');
  vi.spyOn(syncApi, 'sync').mockRejectedValueOnce(gone).mockRejectedValueOnce(gone);
  await expect(DbSyncCore.syncDataWithType('hr_staff', true)).rejects.toThrow('gone');
  await expect(copied('hr_staff', read)).rejects.toThrow('员工');
  expect(await copied('hr_staff', read)).toHaveLength(all.length);
});

test('after a restored backup nothing of the lost data stays', async () => {
  const backup = `${shopFile}.backup`;
  const [style] = records('dres_style', {}, boss);
  closeDb();
  copyFileSync(shopFile, backup);
  openDb(shopFile);
  update('dres_style', style.id, { stdprice1: 5 }, boss);
  const lost = insert('sc_user_cust', { userName: '昨天的客户' }, boss);
  await DbSyncCore.syncData();
  expect(await find(Customer, lost.id)).toBeDefined();

  // The restored shop has gone on, past the numbers that this device knows.
  openDb(backup);
  for (let change = 0; change < 5; change += 1) {
    update('hr_staff', boss.userId, { rem: String(change) }, boss);
  }
  await DbSyncCore.syncData();
  expect(await find(Customer, lost.id)).toBeUndefined();
  expect(await find(Spu, style.id)).toMatchObject({
    stdprice1: style.stdprice1,
  });
  expect(await localCount('sc_user_cust')).toBe(serverCount('sc_user_cust'));
});

test('a shop switch ends the run: nothing lands in the other file, and no row is missed', async () => {
  enterShop(11);
  await DbSyncCore.configureDB();
  vi.spyOn(syncApi, 'sync')
    .mockImplementationOnce(sync)
    .mockImplementationOnce(async (params) => {
      const answer = await sync(params);
      enterShop(13);
      await DbSyncCore.configureDB();
      return answer;
    });
  await expect(DbSyncCore.syncDataWithType('dres_style_detail', true)).rejects.toHaveProperty(
    'type',
    NetErrorType.cancelRequest,
  );
  expect(await localCount('dres_style_detail')).toBe(0);

  enterShop(11);
  await expect(async () => local()).rejects.toHaveProperty('type', NetErrorType.cancelRequest);
  await DbSyncCore.configureDB();
  expect(await DbSyncCore.isWholeSync()).toBe(true);
  await DbSyncCore.syncDataWithType('dres_style_detail');
  expect(await localCount('dres_style_detail')).toBe(serverCount('dres_style_detail'));
});

test('calls during a run share the next one, and a clear waits for its turn', async () => {
  const asked = vi.spyOn(syncApi, 'sync');
  const first = DbSyncCore.syncDataWithType('hr_staff');
  const shared = [true, false].map((clear) => DbSyncCore.syncDataWithType('hr_staff', clear));
  const cleared = DbSyncCore.clearDataWithType('hr_staff');
  expect(await Promise.all([first, ...shared])).toEqual([
    0,
    serverCount('hr_staff'),
    serverCount('hr_staff'),
  ]);
  await cleared;
  expect(asked).toHaveBeenCalledTimes(2);
  expect(await localCount('hr_staff')).toBe(serverCount('hr_staff'));

  const running = DbSyncCore.syncDataWithType('hr_staff');
  const waiting = DbSyncCore.syncDataWithType('hr_staff');
  DbSyncCore.clearSyncQueues();
  await expect(waiting).rejects.toHaveProperty('type', NetErrorType.cancelRequest);
  expect(await running).toBe(0);
  expect(await DbSyncCore.syncDataWithType('dict')).toBe(0);
  expect(asked).toHaveBeenCalledTimes(3);
});
