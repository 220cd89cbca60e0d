import { EventBus } from '../core/events/EventBus';
import { EventTypes } from '../core/events/EventTypes';
import { DbSvc } from './DbSvc';
import { DictType } from './DictType';
import { dbConfigure } from './dbConfigure';
import { indexRows, removeRows, saveRows } from './saveRows';
import { syncApi } from './syncApi';
import { DBSyncSchema } from './tables/DBSyncSchema';
import { syncedTables, type TableType } from './tableTypes';

interface Announcement {
  /** What listeners are told about the changed rows: each value of this column once. */
  column: string;
  emit(values: number[]): void;
}

const goods: Announcement = {
  column: 'tenantSpuId',
  emit: (spuIds) => EventBus.emit(EventTypes.SYNC_GOODS, { spuIds }),
};

const announcements: Partial<Record<TableType, Announcement>> = {
  dres_style: goods,
  dres_style_detail: goods,
  dres_shop_sku: goods,
  sc_dict: {
    column: 'typeId',
    emit(typeIds) {
      for (const typeId of typeIds) {
        if (typeId === DictType.color) EventBus.emit(EventTypes.SYNC_COLOR);
        else if (typeId === DictType.size) EventBus.emit(EventTypes.SYNC_SIZE);
        else EventBus.emit(`SYNC_DICT_${typeId}`);
      }
    },
  },
  sc_user_cust: { column: 'unitId', emit: () => EventBus.emit(EventTypes.SYNC_CUSTOMER) },
  sc_org_supp: { column: 'unitId', emit: () => EventBus.emit(EventTypes.SYNC_PROVIDER) },
};

const watermarkKey = (type: TableType) => {
  const { unitId, shopId } = DbSvc.getInstance().file;
  return [unitId, shopId, type];
};

const OF_KEY = `"${DBSyncSchema.tableName}" WHERE "unitId" = ? AND "shopId" = ? AND "table" = ?`;

/** Before the watermark of a table whose first synchronisation hasn't come to its end. */
const UNFINISHED = '+';

async function readWatermark(type: TableType) {
  const [known] = await DbSvc.getInstance().preDB.query<DBSyncSchema>(
    `SELECT "lastSyncTime" FROM ${OF_KEY}`,
    watermarkKey(type),
  );
  return known?.lastSyncTime ?? '';
}

export async function isComplete(type: TableType) {
  const watermark = await readWatermark(type);
  return Boolean(watermark) && !watermark.startsWith(UNFINISHED);
}

/** Empties the local table; its next synchronisation fetches every row. */
export async function clearTable(type: TableType) {
  const key = watermarkKey(type);
  await DbSvc.getInstance().write(async (db) => {
    await db.query(`DELETE FROM ${OF_KEY}`, key);
    await removeRows(db, syncedTables[type]);
  });
}

/**
 * Brings one local table up to date and gives the number of changed rows. With `renew` every row
 * comes anew. Each page is kept with its watermark, from which a broken run is continued. Everything
 * is written to the file that was open at the start; after a shop switch the run fails instead.
 */
export async function syncTable(type: TableType, renew: boolean) {
  const database = DbSvc.getInstance();
  const { file } = database;
  const key = watermarkKey(type);
  const table = syncedTables[type];
  // The old rows serve until the first new ones are there.
  if (renew) await database.write((db) => db.query(`DELETE FROM ${OF_KEY}`, key), file);

  let isWhole = await isComplete(type);
  let lastSyncTime = (await readWatermark(type)).replace(UNFINISHED, '');
  let count = 0;
  const announcement = announcements[type];
  const announced = new Set<number>();
  const ask = () => syncApi.sync({ table: type, lastSyncTime, pageSize: dbConfigure.dataSyncRows });
  try {
    let page = ask();
    for (let more = true; more; ) {
      const { data } = await page;
      // Reading a page and writing it are two steps, so that a tap between them is heard.
      await new Promise((resolve) => setTimeout(resolve));
      const isFromStart = !lastSyncTime || data.isFromStart;
      more = data.more;
      lastSyncTime = data.lastSyncTime;
      if (more) {
        // It comes while this one is written; if it can't, its turn will tell.
        page = ask();
        page.catch(() => undefined);
      }
      isWhole = !more || (isWhole && !isFromStart);
      const watermark = isWhole ? lastSyncTime : UNFINISHED + lastSyncTime;
      await database.write(async (db) => {
        if (isFromStart) await removeRows(db, table);
        await saveRows(db, table, data.rows);
        if (!more) await indexRows(db, table);
        await db.query(
          `INSERT OR REPLACE INTO "${DBSyncSchema.tableName}"
           ("unitId", "shopId", "table", "lastSyncTime") VALUES (?, ?, ?, ?)`,
          [...key, watermark],
        );
      }, file);
      count += data.rows.length;
      if (announcement)
        for (const row of data.rows) announced.add(row[announcement.column] as number);
    }
  } finally {
    if (announced.size) announcement?.emit([...announced]);
  }
  return count;
}
