import { DataSource, EntitySchema, type EntitySchemaColumnOptions } from 'typeorm';
import { AppLogger } from '../core/AppLogger';
import type { Json } from '../core/Json';
import { LogTypeEnum } from '../core/LogTypeEnum';
import { sqlite } from '../platform/sqlite';
import { dbConfigure } from './dbConfigure';
import { migrations } from './migrations';
import { DBSyncSchema } from './tables/DBSyncSchema';
import type { Table } from './tables/defineTable';
import { Peripherals } from './tables/Peripherals';
import { syncedTables } from './tableTypes';

const tables: Table<Json>[] = [...Object.values(syncedTables), DBSyncSchema, Peripherals];

const indexes = [
  'CREATE INDEX IF NOT EXISTS "spu_detail_barcode" ON "spu_detail" ("barcode")',
  'CREATE INDEX IF NOT EXISTS "spu_detail_spu" ON "spu_detail" ("tenantSpuId")',
  'CREATE INDEX IF NOT EXISTS "sku_spu" ON "sku" ("tenantSpuId")',
  'CREATE INDEX IF NOT EXISTS "all_dict_code" ON "all_dict" ("typeId", "codeValue")',
];

// A mapper that read "datetime" columns itself would turn their milliseconds into objects.
const MAPPED_TYPES = { datetime: 'integer', boolean: 'integer' } as Record<string, string>;

function mappedColumn(table: Table<Json>, name: string): EntitySchemaColumnOptions {
  const definition: string = table.columns[name];
  const [type] = definition.split(' ');
  return {
    type: (MAPPED_TYPES[type] ?? type) as EntitySchemaColumnOptions['type'],
    primary:
      definition.includes('primary key') || (table === DBSyncSchema && name !== 'lastSyncTime'),
    nullable: !definition.includes('not null'),
  };
}

const entities = tables.map(
  (table) =>
    new EntitySchema({
      name: table.name,
      tableName: table.tableName,
      columns: Object.fromEntries(
        Object.keys(table.columns).map((name) => [name, mappedColumn(table, name)]),
      ),
    }),
);

function createStatement({ tableName, columns }: Table<Json>) {
  const parts = Object.entries(columns).map(([name, definition]) => `"${name}" ${definition}`);
  if (tableName === DBSyncSchema.tableName) parts.push('PRIMARY KEY ("unitId", "shopId", "table")');
  return `CREATE TABLE IF NOT EXISTS "${tableName}" (${parts.join(', ')})`;
}

/** A new file gets today's tables and counts as having had every migration. */
async function createTables(source: DataSource) {
  await source.transaction(async (db) => {
    for (const table of tables) await db.query(createStatement(table));
    await source.runMigrations({ fake: true, transaction: 'none' });
  });
}

const logger = {
  logQuery(query: string) {
    if (dbConfigure.logSqlStatements) AppLogger.log(LogTypeEnum.DataBaseLog, query);
  },
  logQueryError(error: string | Error, query: string) {
    AppLogger.log(LogTypeEnum.DataBaseLog, `${error} in ${query}`);
  },
  logQuerySlow() {},
  logSchemaBuild() {},
  logMigration() {},
  log() {},
};

export async function openDatabase(name: string) {
  const source = new DataSource({
    type: 'expo',
    database: name,
    driver: sqlite,
    entities,
    migrations,
    migrationsTransactionMode: 'each',
    logger,
  });
  await source.initialize();
  try {
    const [known] = await source.query(
      `SELECT 1 FROM "sqlite_master" WHERE "type" = 'table' AND "name" = 'db_sync_schema'`,
    );
    if (known) await source.runMigrations();
    else await createTables(source);
    for (const statement of indexes) await source.query(statement);
    return source;
  } catch (error) {
    await source.destroy();
    throw error;
  }
}
