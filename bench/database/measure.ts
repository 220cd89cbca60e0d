import { test } from 'vitest';
import type { CommonStore } from '../../src/core/CommonStore';
import { stores } from '../../src/core/stores';
import { DbSyncCore } from '../../src/db/DbSyncCore';
import { DictType } from '../../src/db/DictType';
import { GoodsSvc } from '../../src/db/GoodsSvc';
import { syncApi } from '../../src/db/syncApi';
import { type TableType, tableTypes } from '../../src/db/tableTypes';
import { sqlite } from '../../src/platform/sqlite';

const STYLES = 5000;
const COLORS = [1, 2, 3, 4, 5];
const SIZES = [1, 2, 3, 4];

type Connection = Awaited<ReturnType<typeof sqlite.openDatabaseAsync>>;
type Call = [sql: string, values: never[]];

const own = { unitId: 1, shopId: 1, flag: 1, createdDate: 1, updatedDate: 1 };

const entries = (typeId: number, codes: number[]) =>
  codes.map((codeValue) => ({
    ...own,
    id: typeId * 10_000 + codeValue,
    typeId,
    codeValue,
    codeName: `${typeId}-${codeValue}`,
    showOrder: codeValue,
  }));

const spread = (count: number) => Array.from({ length: count }, (_, index) => index + 1);

/** 100,000 colour-size rows and what belongs to them. */
const shop: Record<TableType, object[]> = {
  dres_style: spread(STYLES).map((id) => ({
    ...own,
    id,
    tenantSpuId: id,
    code: `K${id}`,
    name: `${['修身', '宽松', '经典'][id % 3]}连衣裙${id}`,
    codepy: `lyq${id}`,
    colorIds: COLORS.join(),
    sizeIds: SIZES.join(),
    unit: 1,
    suppId: 1 + (id % 300),
    createdDate: id,
    stdprice1: 199,
  })),
  dres_style_detail: spread(STYLES * COLORS.length * SIZES.length).map((id) => ({
    ...own,
    id,
    tenantSpuId: Math.ceil(id / 20),
    colorId: COLORS[id % 5],
    sizeId: SIZES[Math.floor(id / 5) % 4],
    barcode: String(690_000_000_000 + id),
  })),
  dres_shop_sku: [],
  dres_style_class: spread(50).map((id) => ({ ...own, id, name: `类别${id}` })),
  sc_dict: [
    ...entries(DictType.color, spread(200)),
    ...entries(DictType.size, spread(60)),
    ...entries(DictType.unit, [1]),
  ],
  sc_user_cust: spread(3000).map((id) => ({ ...own, id, userName: `客户${id}` })),
  sc_org_supp: spread(300).map((id) => ({ ...own, id, name: `供应商${id}` })),
  hr_staff: spread(20).map((id) => ({ ...own, id, userName: `员工${id}` })),
};

async function execute(connection: Connection, [sql, values]: Call) {
  const statement = await connection.prepareAsync(sql);
  const result = await statement.executeAsync(values);
  await result.getAllAsync();
  await statement.finalizeAsync();
}

/** Notes every statement that the application runs, so that it can run again without it. */
const calls: Call[] = [];
const { openDatabaseAsync } = sqlite;
sqlite.openDatabaseAsync = async (name) => {
  const connection = await openDatabaseAsync(name);
  const prepareAsync = connection.prepareAsync.bind(connection);
  connection.prepareAsync = async (sql) => {
    const statement = await prepareAsync(sql);
    const executeAsync = statement.executeAsync.bind(statement);
    statement.executeAsync = (async (values: never[]) => {
      calls.push([sql, values]);
      return executeAsync(values);
    }) as typeof statement.executeAsync;
    return statement;
  };
  return connection;
};

async function timeOf(work: () => Promise<unknown>) {
  const start = performance.now();
  await work();
  return performance.now() - start;
}

const middle = (times: number[]) => times.sort((a, b) => a - b)[Math.floor(times.length / 2)];
const text = (ms: number) => `${ms.toFixed(ms < 10 ? 2 : 0)} ms`.padStart(9);

test('database', async () => {
  stores.commonStore = { unitId: 1, shopId: 1, businessParams: {} } as CommonStore;
  syncApi.sync = async ({ table, lastSyncTime, pageSize }) => {
    const start = Number(lastSyncTime);
    const rows = shop[table].slice(start, start + pageSize) as Record<string, unknown>[];
    const end = start + rows.length;
    return { data: { rows, lastSyncTime: String(end), more: end < shop[table].length } };
  };
  const direct = await openDatabaseAsync('direct');

  async function measure(
    what: string,
    times: number,
    work: () => Promise<unknown>,
    limit: (directMs: number) => string,
  ) {
    const appTimes: number[] = [];
    const directTimes: number[] = [];
    for (let time = 0; time < times; time += 1) {
      calls.length = 0;
      appTimes.push(await timeOf(work));
      const same = calls.splice(0);
      directTimes.push(
        await timeOf(async () => {
          for (const call of same) await execute(direct, call);
        }),
      );
    }
    const directMs = middle(directTimes);
    console.log(
      `${what.padEnd(30)}${text(middle(appTimes))}   same SQL directly ${text(directMs)}   ${limit(directMs)}`,
    );
  }

  const timesDirect = (factor: number) => (directMs: number) =>
    `limit ${text(factor * directMs).trim()}`;
  const within100 = () => 'limit 100 ms';

  await measure('opening a new file', 1, DbSyncCore.configureDB, () => '');
  await measure('first sync, 100,000 rows', 1, () => DbSyncCore.syncData(), timesDirect(3));
  await measure(
    'sync after 100 changes',
    9,
    () => {
      const changed = spread(100).map((id) => shop.dres_style[id * 40 - 1]);
      shop.dres_style.push(...changed);
      return DbSyncCore.syncDataWithTypes(tableTypes);
    },
    timesDirect(3),
  );
  let barcode = 690_000_000_000;
  await measure(
    'barcode lookup',
    99,
    () => {
      barcode += 997;
      return GoodsSvc.fetchGoodsItemWithBarcode(String(barcode));
    },
    timesDirect(2),
  );
  await measure(
    'text search',
    9,
    () => GoodsSvc.fetchSPUGoodsItemsWithParams({ filterStr: '裙49', limit: 20 }),
    within100,
  );
  let offset = 0;
  await measure(
    'page of 20 styles, 400 goods',
    9,
    () => {
      offset += 20;
      return GoodsSvc.fetchGoodsItemsWithParams({ limit: 20, offset, getBarcode: true });
    },
    within100,
  );
});
