import { DataSource, EntitySchema, type EntitySchemaColumnOptions } from 'typeorm';
import { t } from '../core/texts/i18n';
import { AppLogger } from '../core/usage/AppLogger';
import { LogTypeEnum } from '../core/usage/LogTypeEnum';
import { sqlite } from '../platform/sqlite';
import { dbConfigure } from './dbConfigure';
import { keepStatements } from './keepStatements';
import { migrations } from './migrations';
import { DBSyncSchema } from './tables/DBSyncSchema';
import type { AnyTable } from './tables/defineTable';
import { Peripherals } from './tables/Peripherals';
import { syncedTables } from './tableTypes';

const tables: AnyTable[] = [...Object.values(syncedTables), DBSyncSchema, Peripherals];

// A mapper that read "datetime" columns itself would turn their milliseconds into objects.
const MAPPED_TYPES = { datetime: 'integer', boolean: 'integer' } as Record<string, string>;

function mappedColumn(table: AnyTable, name: string): EntitySchemaColumnOptions {
  const definition = table.columns[name];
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

function createStatement({ tableName, columns }: AnyTable) {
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

/** Beyond it a statement only repeats itself, row after row. */
const LOGGED_LENGTH = 500;

const logger = {
  logQuery(query: string) {
    if (!dbConfigure.logSqlStatements) return;
    AppLogger.log(LogTypeEnum.DataBaseLog, query.slice(0, LOGGED_LENGTH));
  },
  logQueryError(error: string | Error, query: string) {
    AppLogger.log(LogTypeEnum.DataBaseLog, `${error} in ${query.slice(0, LOGGED_LENGTH)}`);
  },
  logQuerySlow() {},
  logSchemaBuild() {},
  logMigration() {},
  log() {},
};

/** A private window of a browser forgets what is in a file, and a device's memory wears out. */
const DAMAGED = /no such table|not a database|malformed/i;
const OUT_OF_REACH = /disk I\/O error/i;

/** Files that lack something or hold what nobody can read: to open them again wouldn't mend them. */
const damaged = new Set<string>();

const driver = {
  async openDatabaseAsync(name: string) {
    const db = await sqlite.openDatabaseAsync(name);
    let isLost = false;

    /** Nobody at a till reads SQL: what the database itself says stands in the log, and as the `cause`. */
    const told =
      <Args extends unknown[], Result>(work: (...args: Args) => Promise<Result>) =>
      async (...args: Args) => {
        try {
          return await work(...args);
        } catch (cause) {
          logger.logQueryError(cause as Error, String(args[0]));
          const isDamaged = DAMAGED.test(String(cause));
          if (isDamaged) damaged.add(name);
          if ((isDamaged || OUT_OF_REACH.test(String(cause))) && !isLost) {
            isLost = true;
            sqlite.giveUp(db);
          }
          throw new Error(t('serverRefused'), { cause });
        }
      };

    const prepare = told(db.prepareAsync.bind(db));
    db.prepareAsync = async (query) => {
      const statement = await prepare(query);
      statement.executeAsync = told(
        statement.executeAsync.bind(statement),
      ) as typeof statement.executeAsync;
      return statement;
    };
    keepStatements(db);
    return db;
  },
};

/** A damaged file is made anew: all that it has comes from the server. */
export async function openDatabase(name: string) {
  if (!damaged.has(name)) {
    try {
      return await openFile(name);
    } catch (error) {
      if (!damaged.has(name)) throw error;
    }
  }
  await sqlite.deleteDatabaseAsync(name);
  damaged.delete(name);
  return openFile(name);
}

async function openFile(name: string) {
  const source = new DataSource({
    type: 'expo',
    database: name,
    driver,
    entities,
    migrations,
    migrationsTransactionMode: 'each',
    logger,
  });
  await source.initialize();
  try {
    // A browser has few places for files: none should go to passing ones.
    await source.query('PRAGMA temp_store = MEMORY');
    const [known] = await source.query(
      `SELECT 1 FROM "sqlite_master" WHERE "type" = 'table' AND "name" = 'db_sync_schema'`,
    );
    if (known) await source.runMigrations();
    else await createTables(source);
    return source;
  } catch (error) {
    await source.destroy().catch(() => undefined);
    throw error;
  }
}

/** Has the database's own program at hand before the first file is opened. */
export const fetchLibrary = () => sqlite.fetchAhead();

/** Lets go of the files; every database must be closed. */
export const closeFiles = () => sqlite.release();

/** Calls the listener when every open database has to be opened anew. */
export const onFilesLost = (listener: () => void) => sqlite.onLost(listener);
