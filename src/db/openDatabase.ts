import { sqlite } from '../platform/sqlite';
import { LocalDatabase } from './LocalDatabase';
import { type Migration, migrations } from './migrations';
import { DBSyncSchema } from './tables/DBSyncSchema';
import type { AnyTable } from './tables/defineTable';
import { Peripherals } from './tables/Peripherals';
import { syncedTables } from './tableTypes';

const tables: AnyTable[] = [...Object.values(syncedTables), DBSyncSchema, Peripherals];

function createStatement({ tableName, columns }: AnyTable) {
  const parts = Object.entries(columns).map(([name, definition]) => `"${name}" ${definition}`);
  if (tableName === DBSyncSchema.tableName) parts.push('PRIMARY KEY ("unitId", "shopId", "table")');
  return `CREATE TABLE IF NOT EXISTS "${tableName}" (${parts.join(', ')})`;
}

const createMigrations = `CREATE TABLE IF NOT EXISTS "migrations" (
  "id" integer PRIMARY KEY AUTOINCREMENT NOT NULL, "timestamp" bigint NOT NULL, "name" varchar NOT NULL)`;

const noteMigration = (db: LocalDatabase, { name }: Migration) =>
  db.query('INSERT INTO "migrations" ("timestamp", "name") VALUES (?, ?)', [
    Number(name.slice(-13)),
    name,
  ]);

/** A new file gets today's tables and counts as having had every migration. */
const createTables = (file: LocalDatabase) =>
  file.transaction(async (db) => {
    for (const table of tables) await db.query(createStatement(table));
    await db.query(createMigrations);
    for (const migration of migrations) await noteMigration(db, migration);
  });

async function runMigrations(file: LocalDatabase) {
  await file.query(createMigrations);
  const had = await file.query<{ name: string }>('SELECT "name" FROM "migrations"');
  for (const migration of migrations) {
    if (had.some(({ name }) => name === migration.name)) continue;
    await file.transaction(async (db) => {
      await migration.up(db);
      await noteMigration(db, migration);
    });
  }
}

/** A private window of a browser forgets what is in a file, and a device's memory wears out. */
const DAMAGED = /no such table|not a database|malformed/i;
const OUT_OF_REACH = /disk I\/O error/i;

/** Files that lack something or hold what nobody can read: to open them again wouldn't mend them. */
const damaged = new Set<string>();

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
  const connection = await sqlite.openDatabaseAsync(name);
  let isLost = false;
  const file = new LocalDatabase(connection, (error) => {
    const isDamaged = DAMAGED.test(String(error));
    if (isDamaged) damaged.add(name);
    if (isLost || !(isDamaged || OUT_OF_REACH.test(String(error)))) return;
    isLost = true;
    sqlite.giveUp(connection);
  });
  try {
    // A browser has few places for files: none should go to passing ones.
    await file.query('PRAGMA temp_store = MEMORY');
    const [known] = await file.query(
      `SELECT 1 FROM "sqlite_master" WHERE "type" = 'table' AND "name" = 'db_sync_schema'`,
    );
    await (known ? runMigrations : createTables)(file);
    return file;
  } catch (error) {
    await file.close().catch(() => undefined);
    throw error;
  }
}

/** Has the database's own program at hand before the first file is opened. */
export const fetchLibrary = () => sqlite.fetchAhead();

/** Lets go of the files; every database must be closed. */
export const closeFiles = () => sqlite.release();

/** Calls the listener when every open database has to be opened anew. */
export const onFilesLost = (listener: () => void) => sqlite.onLost(listener);
