import { beforeEach, expect, test, vi } from 'vitest';
import { stores } from '../core/stores';
import { DbSvcV3 } from './DbSvcV3';
import { DbSyncCore } from './DbSyncCore';
import { syncApi } from './syncApi';
import { Spu } from './tables/Spu';
import { tableTypes } from './tableTypes';

test('trial', async () => {
  Object.assign(stores, {
    commonStore: { unitId: 1, shopId: 2, businessParams: {} },
    userStore: {},
  });
  vi.spyOn(syncApi, 'sync').mockImplementation(async ({ table, lastSyncTime, pageSize }) => {
    const from = Number(lastSyncTime || 0);
    const rows = [];
    for (let i = from + 1; i <= Math.min(5000, from + pageSize); i++)
      rows.push({ id: i, flag: 1, tenantSpuId: i, unitId: 1, name: null });
    return {
      data: { rows, lastSyncTime: String(from + rows.length), more: from + rows.length < 5000 },
    };
  });
  await DbSyncCore.configureDB();
  const t0 = performance.now();
  await DbSyncCore.syncData();
  console.log('sync 8x5000', performance.now() - t0);
  for (const type of tableTypes) expect(await DbSyncCore.syncDataWithType(type)).toBe(0);
  console.log(await DbSvcV3.getInstance().preDB.getRepository(Spu).findOneBy({ id: 4999 }));
  console.log(
    await DbSvcV3.getInstance().preDB.query('select name from sqlite_master'),
    await DbSvcV3.getInstance().preDB.query('select * from migrations'),
  );
});
